/*
 * Turns one perk into a card and reports a tap on it to the panel above. Init clears what an
 * earlier perk may have left, then one of two paths fills the card, for a treasure's step or for
 * all other perks, and at last the card is animated in. The texts depend on how often the hero has
 * taken the perk in this fight. The card keeps only a pointer to the perk, so the perk's row must
 * outlive it.
 */
#include "battle/hud/entrieRander.h"
#include "battle/flow/EntriesCtrl.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "config/Amounts.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/pure/Packed.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/service/HeroChoice.h"

using namespace PerkKind;

static const Registered<entrieRander> entry("entrieRander");

constexpr std::string_view kStrong = "#A82E28";        // what a card brings
constexpr int kFusion = 6;                 // 2401 to 2405 are the steps of skill perk 24, 2406 fuses it

// Outside a fight there is no fightCtrl, and each perk counts as not taken.
static int timesTaken(int id) { return game.fightCtrl ? game.fightCtrl->chinfo->GetEntrieGetCount(id) : 0; }

// Only for perks whose addSkill is in the skill table, since at() doesn't accept a missing key;
// qualityOf asks it for ImprovesSkill alone.
static bool isFusion(const entries& perk) { return SD::skillInfo_Dic.at(perk.addSkill).ishecheng == 1; }

// The card's colour.
static int qualityOf(const entries& perk) {
    // The number picks the background picture: a treasure's step of type 1 gives 5, thus
    // img_citiao_bg_5.
    if (perk.entriesType != 0) return 4 + perk.type;   // a treasure's
    switch (perk.type) {
        case GivesSkill: return perk.isshentong == 1 ? 4 : 3;
        case ImprovesSkill: return isFusion(perk) ? 5 : 3;
        case RaisesDamage: case RaisesOther: return 2;
        default: return 1;
    }
}

void entrieRander::made() {
    constexpr double kComesIn = 0.3;       // s in which a second tap would take a card that was not read yet
    btnOk->onTap([this] {
        AudioManager::StopNormalAudioSource(2);
        AudioManager::playUISound("heroUpagrad", false, 2);
        object().sendUp("selectEntries", thisEntries);
    });
    // shownAt already includes the card's delay, so later cards open later: the third, at index 2,
    // can be pressed 0.14 + 0.3 = 0.44 s after it was filled.
    btnOk->pressableIf([this] { return Time::real() - shownAt >= kComesIn; });
}

// All optional signs are switched off and the fusion words emptied before the perk is shown,
// because the two show methods only switch on what they need. Without this a refilled cell would
// keep signs of its last perk.
void entrieRander::Init(const entries& perk) {
    thisEntries = &perk;
    id = perk.id;
    for (const Ref<Image>& part : {newFaBaoEdge, jiBanIcon, jiBanIcon2, img3and4, imgNew}) part->object().activate(false);
    guid->activate(false);
    imgbk->setPicture("img_citiao_bg_" + std::to_string(qualityOf(perk)));
    imgType->setPicture("img_ui_fight_skillbg_type_1");
    txtName->set(perk.name);
    txtLv->set("");
    tellFusion("", "");
    if (perk.entriesType != 0) showTreasure(perk);
    else showOrdinary(perk);
    enter();
}

// Cards come in one after the other, also while the battle stands still.
void entrieRander::enter() {
    constexpr float kFaded = 0.2f, kUnseen = 0.005f, kFade = 0.4f, kSmall = 0.9f, kGrow = 0.3f, kApart = 0.07f, kBelow = 46;
    const float after = kApart * float(object().index());
    // The button's object is moved, not the cell, so the animation doesn't fight with the list's
    // layout.
    Object& card = btnOk->object();        // all that is seen; the list places the cell itself
    shownAt = Time::real() + double(after);
    card.getOrAdd<Group>().alpha = object().index() ? kUnseen : kFaded;  // not 0: the first frame waits for all pictures, and none later
    card.setLocalScale(kSmall);
    // The card starts 46 below its place and ends at the zero position of its cell.
    card.setLocalPosition({0, -kBelow});
    fadeTo(card, 1, kFade).delay(after).realTime();
    scaleTo(card, {1, 1}, kGrow).delay(after).ease(Ease::OutBack).realTime();
    moveLocalTo(card, {}, kGrow).delay(after).ease(Ease::OutBack).realTime();
}

static void show(const Ref<Image>& image, const std::string& picture) {
    image->object().activate(true);
    image->setPicture(picture);
}
// An id without a skill leaves the image hidden, as Init left it.
static void showSkill(const Ref<Image>& image, int id) {
    if (const skillConfig* skill = SD::skillInfo_Dic.find(id)) show(image, skill->icon);
}
static std::string equipmentIcon(int id) { return "img_item_zhuangbei_" + std::to_string(id); }

// ---- A treasure's limit is broken ----------------------------------------------------------------------------------

void entrieRander::showTreasure(const entries& perk) {
    // The treasure's name replaces the step's name as the title, and the step's own name moves to
    // the level text. If no treasure is found, the step's name stands in both.
    if (const entries* treasure = SD::entries_Dic.find(Helper::wholeOf(perk.need))) txtName->set(treasure->name);
    txtLv->set(perk.name);
    txtDesc->set(perk.desc);
    if (perk.type == 1) imgType->setPicture("img_ui_fight_skillbg_type_2");
    else show(newFaBaoEdge, "img_ui_fight_fabao_hc2_edge_" + std::to_string(perk.type));
    icon->setPicture(perk.icon);
}

// ---- All others ------------------------------------------------------------------------------------------------------

void entrieRander::showOrdinary(const entries& perk) {
    // The card describes what taking it would bring, so it counts one further: an attribute taken
    // twice is worded for, and labelled as, level 3.
    const int taken = timesTaken(perk.id);
    txtDesc->set(wordsOf(perk, taken + 1, kStrong));
    const auto isNew = [this] {
        txtLv->set("全新");
        imgNew->object().activate(true);
    };
    switch (perk.type) {
        case RaisesDamage: case RaisesOther: {
            imgType->setPicture("img_ui_fight_skillbg_type_2");
            icon->setPicture(equipmentIcon(perk.id));
            if (taken) txtLv->set(std::to_string(taken + 1) + "级");
            else isNew();
            // There is room for two partners, so further ones aren't shown. The words around the
            // icons appear if there is at least one.
            const List<int> partners = EntriesCtrl::partnersOf(perk);
            if (partners.count() > 0) showSkill(jiBanIcon, partners[0]);
            if (partners.count() > 1) showSkill(jiBanIcon2, partners[1]);
            if (!partners.empty()) tellFusion("可助", "融合");
            break;
        }
        case Once: icon->setPicture(equipmentIcon(perk.id)); break;
        case GivesSkill:
            isNew();
            img3and4->object().activate(true);
            icon->setPicture(SD::skillInfo_Dic.at(perk.addSkill).icon);
            // Replaces the words set before the switch with the description of the skill itself.
            txtDesc->set(describe(game, SD::skillInfo_Dic.at(perk.addSkill)));
            // Skill perk 24 leads to 24 * 100 + 6 = 2406, the perk that fuses it.
            if (perk.isshentong != 1) showFusion(perk.id * 100 + kFusion);
            break;
        case ImprovesSkill: {
            const skillConfig& skill = SD::skillInfo_Dic.at(perk.addSkill);
            img3and4->object().activate(true);
            txtLv->set(std::to_string(perk.levelname) + "级");
            icon->setPicture(skill.icon);
            guid->activate(isFusion(perk));
            // The skill's own text goes in front of the perk's words, which were set before the
            // switch and so must still be there.
            if (isFusion(perk)) txtDesc->set(skill.desc + txtDesc->text);
            // A step finds its fusion by its tens: 2403 / 10 * 10 + 6 = 2406, where the
            // whole-number division drops the last digit.
            if (perk.isshentong != 1) showFusion(isFusion(perk) ? perk.id : perk.id / 10 * 10 + kFusion);  // a second fusion has its own id
            break;
        }
    }
}

// The attribute that the skill needs to merge.
void entrieRander::showFusion(int fusion) {
    // Without a matching attribute the card stays as Init left it: no words about fusion, and the
    // tall description.
    const entries* gear = EntriesCtrl::gearFor(fusion);
    if (!gear) return;
    tellFusion("融合需", gear->name);
    show(jiBanIcon, equipmentIcon(gear->id));
}

// Also sets the height of the description, since the fusion row takes room from it: an empty
// second text gives 130, any other 92. The row is found as the parent of jiBanIcon and must have
// the children "need" and "partner", each with a Text.
void entrieRander::tellFusion(const std::string& before, const std::string& after) {
    constexpr float kAboveFusion = 92, kWithoutFusion = 130;  // height of the description
    const Object& row = *jiBanIcon->object().parent();
    row.find("need")->need<Text>().set(before);
    row.find("partner")->need<Text>().set(after);
    setSize(txtDesc->object(), {sizeOf(txtDesc->object()).x, after.empty() ? kWithoutFusion : kAboveFusion});
}
