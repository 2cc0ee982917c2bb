#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"

// The dialogs that the view of a piece opens. After a change they have the equipment screen show all anew.

// The player picks the two materials of a merge.
class MergeDialog : public Component {
public:
    Ref<zhuangBeiRander> hechengZhuangBeiLeftRander, hechengZhuangBeiRight;  // before and after
    Ref<Object> materials;                             // the two slots
    Ref<ListView> alllistHeChengCaiLiaoContent;        // what may be picked
    Ref<Text> txtHeName, txtNeeds, txtEndAddEntries;
    Ref<BeforeAfter> lvLimit, mainAttr;
    Ref<Button> btnHechengOk;
    FIELDS(hechengZhuangBeiLeftRander, hechengZhuangBeiRight, materials, alllistHeChengCaiLiaoContent, txtHeName, txtNeeds,
           txtEndAddEntries, lvLimit, mainAttr, btnHechengOk)

    void open(ZhuangBeiCtrl::Piece piece);

    static void messages(auto&& on) {
        on("selecetHechengCailiaoZhuangBei", &MergeDialog::pick);
        on("UnselecetHechengCailiaoZhuangBei", &MergeDialog::putBack);
    }
    void made() override;

private:
    void showResult();                                 // what the merge makes of the base
    void showMaterials();                              // the two slots, and what else may be picked
    void pick(Ref<zhuangBeiRander> cell);
    void putBack(Ref<zhuangBeiRander> cell);
    void merge();

    ZhuangBeiCtrl::Piece base;                         // the piece that is raised
    List<ZhuangBeiCtrl::Piece> listHcSelect;           // the materials picked: always two, null for an empty slot
};

// Shows what comes back when the last merge or all levels of a piece are undone, and undoes them.
class UndoDialog : public Component {
public:
    Ref<zhuangBeiRander> cell;                         // the piece
    Ref<Object> listContent;                           // what comes back
    Ref<Button> btnOk;
    FIELDS(cell, listContent, btnOk)

    void dismantle(const ZhuangBeiCtrl::Piece& piece);
    void downgrade(const ZhuangBeiCtrl::Piece& piece);

private:
    // undo: changes the piece once the player agrees, and returns the tip to show.
    void open(const ZhuangBeiCtrl::Piece& piece, const List<ZhuangBeiCtrl::Piece>& results, std::function<std::string()> undo);
    void showRefund(const List<int>& refund);          // as JiangjiCaiLiao() returns it
};
