#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"

// The dialogs over the view of a piece. After a change they have the equipment screen above them show all anew.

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
    void showResult();
    void showMaterials();
    void pick(Ref<zhuangBeiRander> cell);
    void putBack(Ref<zhuangBeiRander> cell);
    void merge();

    ZhuangBeiCtrl::Piece base;
    List<ZhuangBeiCtrl::Piece> listHcSelect;           // by slot; none: empty
};

// Shows what comes back when a merge or all levels are undone, and does it.
class UndoDialog : public Component {
public:
    Ref<zhuangBeiRander> cell;
    Ref<Object> listContent;
    Ref<Button> btnOk;
    FIELDS(cell, listContent, btnOk)

    void dismantle(const ZhuangBeiCtrl::Piece& piece);
    void downgrade(const ZhuangBeiCtrl::Piece& piece);

private:
    void open(const ZhuangBeiCtrl::Piece& piece, const List<ZhuangBeiCtrl::Piece>& results, std::function<std::string()> undo);
    void showRefund(const List<int>& refund);
};
