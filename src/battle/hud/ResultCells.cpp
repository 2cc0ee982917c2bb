/*
 * Fills and animates the small cells of the result windows. A found piece of equipment and a newly
 * opened perk each set their picture and answer a tap with a description, while popUp staggers the
 * entry of whatever cell it is given by its place in the list.
 */
#include "battle/hud/ResultCells.h"
#include "config/Equipment.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTips.h"
#include "engine/object/Tween.h"
#include "state/service/HeroChoice.h"

static const Registered<zbRander> equipmentEntry("zbRander");
static const Registered<newOpenRander> perkEntry("newOpenRander");

void zbRander::made() {
    onTap([this] { ShowEquip(id, quality); });
}

void zbRander::init(int pieceId, int pieceQuality) {
    id = pieceId;
    quality = pieceQuality;
    imgIcon->setPicture(SD::zhuangbei_Dic.at(id).icon);
    // A find shows its picture and quality alone.
    for (const Ref<Image>& part : {imgType, imgEquiped, imgStar}) part->object().activate(false);
    txtLv->object().activate(false);
}

void newOpenRander::Init(int type, int id) {
    if (type != 1) return;
    const entries& perk = SD::entries_Dic.at(id);
    typeFlage->setPicture("img_result_unlock_xinfabao");
    icon->setPicture(perk.icon);
    // The perk is captured by reference, so the tap relies on its row staying in SD::entries_Dic.
    // A perk without a skill in the table shows its own text.
    onTap([&perk] {
        const skillConfig* given = SD::skillInfo_Dic.find(perk.addSkill);
        showMessage(perk.name + "\n" + (given ? describe(game, *given) : perk.desc));
    });
}

void popUp(Object& cell, int place) {
    constexpr float kGrow = 0.25f, kFirst = 0.2f, kApart = 0.09f, kNothing = 0.01f;
    cell.setLocalScale(kNothing);
    // Place 0 starts after 0.2 s and place 5 after 0.2 + 5 * 0.09 = 0.65 s; until then the cell
    // stays at a hundredth of its size.
    scaleTo(cell, {1, 1}, kGrow).delay(kFirst + kApart * float(place)).ease(Ease::OutBack).realTime();
}
