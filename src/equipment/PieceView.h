#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"

// The equipment screen's view of one piece: its values, effects and set, and all that can be done with it.
class PieceView : public Component {
public:
    Ref<zhuangBeiRander> cell;
    Ref<Text> txtName, txtLevel, txtMainAttr;
    Ref<Text> txtCompared, txtNote;                    // with what is worn in its slot; the heading over the price of a level
    Ref<Text> upgradeNeedMoney, txtNeedCailiaoCount;   // that price: coins, material
    Ref<Image> imgCailiao;                             // the material
    Ref<TabBar> pages;                                 // effects by quality; set
    Ref<Object> listEntriesContent, root_taozhuang;    // the lines of the page; the pieces of the set
    Ref<Button> btnupgrade, btnEquip, btnHeCheng, btnJiangji, btnFenJie;
    Ref<CostButton> btnOneKey;                         // buys all levels that can be paid
    Ref<Object> imgHeCheng, imgFeiJian, imgJiangJi;    // the dialogs: merge, dismantle, downgrade
    FIELDS(cell, txtName, txtLevel, txtMainAttr, txtCompared, txtNote, upgradeNeedMoney, txtNeedCailiaoCount, imgCailiao, pages,
           listEntriesContent, root_taozhuang, btnupgrade, btnOneKey, btnEquip, btnHeCheng, btnJiangji, btnFenJie, imgHeCheng, imgFeiJian,
           imgJiangJi)

    void open(ZhuangBeiCtrl::Piece piece);
    void freshCurSelectTips();                         // shows all anew, or closes when the player no longer owns the piece

    void made() override;
    void frame() override;

private:
    void showCost();                                   // of a level
    void OnClickQuality();                             // shows the page of effects
    void OnClickTaozhuang();                           // shows the page of the set
    void upgrade(bool oneKey);                         // oneKey: all levels that can be paid
    void wearOrTakeOff();

    ZhuangBeiCtrl::Piece curSelectZBLv;
    ZhuangBeiCtrl::Upgrades payable;                   // what btnOneKey would buy now
};
