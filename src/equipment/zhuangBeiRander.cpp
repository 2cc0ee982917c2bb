/*
 * Draws one piece of equipment as a cell and passes taps on it to whoever owns the cell. init()
 * ties the cell to a shared record and an owner, then fills pictures, level, red dot, stars and
 * spirit from that record. setQuality() writes to the same record and redraws only what depends on
 * quality.
 */
#include "equipment/zhuangBeiRander.h"
#include "config/Equipment.h"
#include "core/widgets/ItemTips.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/spirits/qLingRander.h"
#include "state/Progress.h"

static const Registered<zhuangBeiRander> entry("zhuangBeiRander");

void zhuangBeiRander::made() {
    onTap([this] {
        // Owner and flags are read at the time of the tap, so this one handler serves each later
        // init(). It needs a record, so init() must come before the first tap. bhechengSelect
        // isn't flipped here; setSelected() does that.
        if (!root) ShowEquip(zbLv->id, zbLv->quality, zbLv->lv);
        else if (!isHcCailiaoZhuangBei) root->send("showEquipTipsOnEquipPanel", zbLv);
        else if (bhechengSelect) root->send("UnselecetHechengCailiaoZhuangBei", Ref<zhuangBeiRander>(this));
        else root->send("selecetHechengCailiaoZhuangBei", Ref<zhuangBeiRander>(this));
    });
}

void zhuangBeiRander::init(Shared<zhuangbeiLV> piece, Object* owner, bool isMaterial) {
    zbLv = std::move(piece);
    root = owner;
    isHcCailiaoZhuangBei = isMaterial;
    const zhuangbei& row = SD::zhuangbei_Dic.at(zbLv->id);
    imgIcon->setPicture(row.icon);
    imgType->setPicture("img_equip_type_" + std::to_string(row.Position));
    imgEquiped->object().activate(zbLv->equiped == 1);
    txtLv->set(std::to_string(zbLv->lv) + "级");
    helps->object().activate(root && !isMaterial && ZhuangBeiCtrl::markOf(zbLv) != ZhuangBeiCtrl::Mark::None);
    showQuality();
    showSpirit();
}

void zhuangBeiRander::setQuality(int quality, int stars) {
    zbLv->quality = quality;
    zbLv->quality2 = stars;
    showQuality();
}

void zhuangBeiRander::showQuality() {
    quality = zbLv->quality;
    const int stars = ZhuangBeiCtrl::starsOf(*zbLv);
    imgStar->object().activate(stars > 0);
    if (stars > 0) imgStar->setPicture("img_equip_star_" + std::to_string(stars));
}

void zhuangBeiRander::showSpirit() {
    constexpr int kRing = 4;
    // Only a piece in position 4 is looked up by its onlyid; for other positions the spirit stays
    // null and its frame is hidden.
    const Shared<QILingData> spirit = SD::zhuangbei_Dic.at(zbLv->id).Position == kRing ? hasQiLingGongMing(game, zbLv->onlyid) : nullptr;
    imgQiLingQuality->object().activate(bool(spirit));
    if (!spirit) return;
    imgQiLingQuality->setPicture("tile_" + std::to_string(qLingRander::colourOf(*spirit)));
    imgQiLingIcon->setPicture("img_qiling_head_" + std::to_string(spirit->id));  // also once it is transformed
}
