#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "state/records/benMingData.h"

// What a natal sword's cell (template benMingRander) gets with "Init", and its screen (feijianInfoPanel) with "show".
struct SwordOnScreen {
    Shared<benMingFeiJian> sword;
    Ref<Object> root;                                  // the equipment screen
};

// The equipment screen: the hero with what he wears, and all swords and pieces that he owns.
class zhuangBeiPanel : public Component {
public:
    enum SortType { sort_lv = 1, sort_quality, sort_postion };
    static List<ZhuangBeiCtrl::Piece> sortedPieces(SortType order);  // all that the player owns, the highest first
    static inline bool swordForged = false;            // a sword was made since the screen was last open: it opens at the swords

    Ref<ListView> listContent;
    Ref<Object> listCaiLiao, UIHeroParent;             // materials of upgrades; where the hero stands
    List<Ref<Object>> imgPostionList;                  // hold the worn cells: slots 1 to 4, the rune stone, the sword
    Ref<Text> allMainAttr1, allMainAttr2;              // attack and hit points of all that is worn
    Ref<Button> btnSort, btnOneKeyHeCheng, chengHaoParent;  // chengHaoParent: the title worn; a tap opens chenghaoPanel
    Ref<Object> chenghaoBG, chenghaoPanel, imgTips;    // that title's place, there once he has any; the panel of all titles; the view of one piece
    FIELDS(listContent, listCaiLiao, UIHeroParent, imgPostionList, allMainAttr1, allMainAttr2, btnSort, btnOneKeyHeCheng,
           chengHaoParent, chenghaoBG, chenghaoPanel, imgTips)

    void showAllZhuangBei();                           // all of it anew
    void showChengHao();                               // the title worn
    void showEquipTipsOnEquipPanel(ZhuangBeiCtrl::Piece piece);
    void showFeiJianInfo(Shared<benMingFeiJian> sword);

    static void messages(auto&& on) {
        on("openedBy", &zhuangBeiPanel::openedBy);
        on("showAllZhuangBei", &zhuangBeiPanel::showAllZhuangBei);
        on("showChengHao", &zhuangBeiPanel::showChengHao);
        on("showEquipTipsOnEquipPanel", &zhuangBeiPanel::showEquipTipsOnEquipPanel);
        on("showFeiJianInfo", &zhuangBeiPanel::showFeiJianInfo);
    }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    struct Owned {                                     // a sword or a piece; the other is none
        Shared<benMingFeiJian> sword;
        ZhuangBeiCtrl::Piece piece;
    };
    void openedBy(Ref<Object> opener) { root = opener; }  // sent by the home screen
    void addCellOf(const Owned& thing, Object& holder);
    void showList();                                   // all swords and pieces
    void toWhatHelps();                                // scrolls the list
    void showWorn();                                   // what is worn, and its sums
    void sortOtherwise();                              // by the next SortType
    void mergeAll();                                   // all merges that the one key does

    Ref<Object> root;                                  // the home screen
    SortType sorttype = sort_lv;
};
