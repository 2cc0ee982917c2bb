#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"
#include "state/records/zhuangbeiLV.h"

// The cell of a piece of equipment, owned or only shown. Template: ZhuangBeiRander.
// A tap without an owner opens the piece's tip. An owner hears "showEquipTipsOnEquipPanel" with the piece; of a cell among
// a merge's materials "selecetHechengCailiaoZhuangBei" or "UnselecetHechengCailiaoZhuangBei" with the cell, as a Ref.
class zhuangBeiRander : public ItemTile {
public:
    Ref<Image> imgIcon, imgType, imgEquiped, imgStar;  // imgType: its slot; imgEquiped: shown while it is worn
    Ref<Image> imgQiLingQuality, imgQiLingIcon;        // the spirit that resonates with a ring
    Ref<Text> txtLv;
    Ref<RedDot> helps;                                 // there is something to do with it, see ZhuangBeiCtrl::Mark
    FIELDS_AFTER(ItemTile, imgIcon, imgType, imgEquiped, imgStar, imgQiLingQuality, imgQiLingIcon, txtLv, helps)

    void init(Shared<zhuangbeiLV> piece, Object* owner = nullptr, bool isMaterial = false);
    void setQuality(int quality, int stars);           // changes the record itself: only for display copies
    bool getSelected() const { return bhechengSelect; }
    void setSelected(bool picked) { bhechengSelect = picked; }
    const Shared<zhuangbeiLV>& getZhuangBeiLv() const { return zbLv; }

    void made() override;

private:
    void showQuality();
    void showSpirit();

    Shared<zhuangbeiLV> zbLv;
    Ref<Object> root;                                  // the owner
    bool bhechengSelect = false;                       // picked for a merge
    bool isHcCailiaoZhuangBei = false;                 // stands among a merge's materials
};
