/*
 * Fills a panel with a perk's icon, name and description, and with the bonds it has with other
 * perks or equipment. Init works from the perk's number and passes its row, or null, to showJiBan,
 * which first clears what the last perk left and then shows icons and words by the perk's type.
 * Closing only deactivates the panel, so its contents stay until the next Init.
 */
#include "battle/hero/FaBaoTips.h"
#include "battle/flow/EntriesCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "config/Amounts.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/SceneHelper.h"
#include "state/service/HeroChoice.h"

static const Registered<FaBaoTips> entry("FaBaoTips");

void FaBaoTips::made() {
    if (btnClose) btnClose->onTap([this] { object().activate(false); });
}

void FaBaoTips::Init(int id) {
    const entries* perk = SD::entries_Dic.find(id);
    showJiBan(perk);
    AudioManager::PlayUISound("OpenUI");
    // The icon cell is made once; later calls find it as the first child and just send it the new
    // number.
    Object* cell = itmRander->child(0);
    if (!cell) cell = Helper::addPrefabitem("equipEntriesIcon", *itmRander);
    if (cell) cell->send("init", id);
    // Without a row the bonds are already cleared, but name and description keep their former
    // text.
    if (!perk) return;
    if (perk->type == PerkKind::GivesSkill) {
        const skillConfig& skill = SD::skillInfo_Dic.at(perk->addSkill);
        txtName->set(skill.name);
        txtDesc->set(describe(game, skill));
    } else {
        txtName->set(perk->name);
        txtDesc->set(wordsOf(*perk, game.fightCtrl ? game.fightCtrl->chinfo->GetEntrieGetCount(id) : 0));
    }
}

// ---- Bonds -------------------------------------------------------------------------------------------------------

static void show(const Ref<Image>& icon, const std::string& picture) {
    icon->object().activate(true);
    icon->setPicture(picture);
}
// An id without a skill row leaves the icon hidden.
static void showSkill(const Ref<Image>& icon, int id) {
    if (const skillConfig* skill = SD::skillInfo_Dic.find(id)) show(icon, skill->icon);
}

// "needs X to merge", "helps X merge"
static void tellBond(const Ref<Image>& icon, const std::string& before, const std::string& after) {
    const Object& row = *icon->object().parent();
    row.find("before")->need<Text>().set(before);
    row.find("after")->need<Text>().set(after);
}

// Both icons are hidden and the words emptied before any return, so a perk without bonds shows
// none. A null perk is allowed.
void FaBaoTips::showJiBan(const entries* en) {
    for (const Ref<Image>& icon : {jiBanIcon1, jiBanIcon2}) icon->object().activate(false);
    tellBond(jiBanIcon1, "", "");
    if (!en || en->isshentong == 1) return;
    if (en->type == PerkKind::RaisesDamage || en->type == PerkKind::RaisesOther) {
        const List<int> partners = EntriesCtrl::partnersOf(*en);
        if (partners.count() > 0) showSkill(jiBanIcon1, partners[0]);
        if (partners.count() > 1) showSkill(jiBanIcon2, partners[1]);
        // The words stand in the first icon's row and are set once, even for two partners.
        if (!partners.empty()) tellBond(jiBanIcon1, "可助", "融合");
        return;
    }
    if (en->type != PerkKind::GivesSkill && en->type != PerkKind::ImprovesSkill) return;
    // The perk that fuses a skill has the number of the skill's other perks, with a 6 at the end. It needs one that raises an attribute.
    const int fusion = en->type == PerkKind::GivesSkill ? en->id * 100 + 6 : en->id / 10 * 10 + 6;
    // Perk 123 that gives a skill leads to 12306 (123 * 100 + 6), and so does 12303 that improves
    // it (1230 * 10 + 6).
    const entries* gear = EntriesCtrl::gearFor(fusion);
    if (!gear) return;
    // Outside a battle nothing counts as merged, so the words name the gear as still needed.
    const bool merged = game.fightCtrl && game.fightCtrl->chinfo->GetEntrieGetCount(fusion) > 0;
    tellBond(jiBanIcon1, merged ? "已融合" : "融合需", gear->name);
    show(jiBanIcon1, "img_item_zhuangbei_" + std::to_string(gear->id));
}
