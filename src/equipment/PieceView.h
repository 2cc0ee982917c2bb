#pragma once
#include "core/widgets/ScreenKit.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"

// The equipment screen's view of one piece: its values, effects and set, and all that can be done with it.
class PieceView : public Component {
public:
    Ref<zhuangBeiRander> cell;
    Ref<Text> txtName, txtLevel, txtMainAttr, txtCompared, txtNote, upgradeNeedMoney, txtNeedCailiaoCount;
    Ref<Image> imgCailiao;
    Ref<TabBar> pages;                                 // effects by quality; set
    Ref<Object> listEntriesContent, root_taozhuang;
    Ref<Button> btnupgrade, btnEquip, btnHeCheng, btnJiangji, btnFenJie;
    Ref<CostButton> btnOneKey;                         // all levels that can be paid, with their price
    Ref<Object> imgHeCheng, imgFeiJian, imgJiangJi;    // the dialogs: merge, dismantle, downgrade
    FIELDS(cell, txtName, txtLevel, txtMainAttr, txtCompared, txtNote, upgradeNeedMoney, txtNeedCailiaoCount, imgCailiao, pages, listEntriesContent,
           root_taozhuang, btnupgrade, btnOneKey, btnEquip, btnHeCheng, btnJiangji, btnFenJie, imgHeCheng,
           imgFeiJian, imgJiangJi)

    void open(ZhuangBeiCtrl::Piece piece);
    void freshCurSelectTips();                         // closes when the piece has left the store

    void made() override;
    void frame() override;

private:
    void showCost();
    void OnClickQuality();
    void OnClickTaozhuang();
    void upgrade(bool oneKey);
    void wearOrTakeOff();

    ZhuangBeiCtrl::Piece curSelectZBLv;
    ZhuangBeiCtrl::Upgrades payable;                   // what btnOneKey would buy now
};
