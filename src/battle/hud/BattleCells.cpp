/*
 * Fills the small cells of the battle's lists from the config tables and the running fight. Each
 * init sets pictures and words for that moment; a cell doesn't follow later changes, so its owner
 * must call init again or rebuild the list. The two functions at the end serve a boss's display:
 * one words its hit points, the other matches a row of icons to its current buffs.
 */
#include "battle/hud/BattleCells.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "config/Equipment.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/widgets/Cells.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Text.h"
#include "online/web/Guild.h"

static const Registered<equipBuffRander> effectEntry("equipBuffRander");
static const Registered<equipIconRander> perkEntry("equipIconRander");
static const Registered<HateRecodeRander> recordEntry("HateRecodeRander");
static const Registered<hateManager> managerEntry("hateManager");

void equipBuffRander::Init(int id, int num) {
    this->id = id;
    // Without a row the picture's name is built from the id: 1000 gives "img_equip_1000".
    const zhuangbei* row = SD::zhuangbei_Dic.find(id);  // 1000, 2000 and 3000 are pictures without a piece of equipment
    Init(row ? row->icon : "img_equip_" + std::to_string(id), num);
}
void equipBuffRander::Init(const std::string& icon, int num) {
    imgBuff->setPicture(icon);
    txtNum->set(num >= 2 ? "x" + std::to_string(num) : "");
}

// ---- Perks -------------------------------------------------------------------------------------------------------

void equipIconRander::made() {
    // The id is read at the tap, so a cell that was given another perk shows the tips of the new
    // one.
    if (btnClick) btnClick->onTap([this] { showFaBaoTips(id); });
}

void equipIconRander::init(int id) {
    constexpr int kMostLevels = 100;   // of a skill: it can rise on, but beyond this "满级" is all that is told
    this->id = id;
    const entries* row = id != 0 ? SD::entries_Dic.find(id) : nullptr;
    // An id of 0, or one that the table lacks, hides the icon and ends here.
    imgIconn->object().activate(row);
    if (!row) return;
    const bool ofSkill = row->type == PerkKind::GivesSkill || row->type == PerkKind::ImprovesSkill;
    imgIconn->setPicture(ofSkill ? SD::skillInfo_Dic.at(row->addSkill).icon : "img_item_zhuangbei_" + std::to_string(id));
    // Without a hero there is no level to ask for, so the picture alone is set.
    if (!game.fightCtrl || !game.fightCtrl->chinfo) return;
    const charStatus& hero = *game.fightCtrl->chinfo;
    if (row->type == PerkKind::RaisesDamage || row->type == PerkKind::RaisesOther) {
        const int taken = hero.GetEntrieGetCount(id);
        // The level is how often the perk was taken: with a maxGet of 5, the fifth time reads
        // "满级".
        showLevel(taken, taken >= row->maxGet);
    } else if (row->type == PerkKind::GivesSkill) {
        const int level = hero.getFaBaoLv(row->addSkill);
        // Level 100 is still told as a number; 101 is the first to read "满级".
        showLevel(level, level > kMostLevels);
    }
}

void equipIconRander::showLevel(int level, bool most) {
    txtLv->set(most ? "满级" : std::to_string(level) + "级");
    txtLv->style.colour = most ? Colour::hex(0xFFC334) : kWhite;
}

// ---- Damage ------------------------------------------------------------------------------------------------------

// The first moment counts as a whole one: nothing is divided by no time.
static double perSecond(const hateRecode& hate) {
    const float seconds = game.fightCtrl->flyTimes - hate.hitTime;
    // Damage of 5000 with a hitTime of 10 and a flyTimes of 12.5 gives 2000 a second.
    return seconds > 0 ? hate.hate / double(seconds) : hate.hate;
}

void HateRecodeRander::init(int type, int id, const hateRecode& hate, int64_t count) {
    this->type = type;
    this->id = id;
    hateInfo = hate;
    // The three tables have different row types and picture fields, so the caller passes the field
    // as a member pointer. An id without a row is shown as its bare number.
    const auto show = [&](const auto* row, auto picture) {
        if (!row) return textName->set(std::to_string(id));
        if (!(row->*picture).empty()) icon->setPicture(row->*picture);
        textName->set(row->name + (count >= 1 ? std::to_string(count) : ""));  // how often it was cast
    };
    if (type == Skill) show(SD::skillInfo_Dic.find(id), &skillConfig::icon);
    else if (type == Weapon) show(SD::shenbing_skillInfo_Dic.find(id), &shenbing_skillInfo::icon_info);
    else show(SD::skillbuff_dic.find(id), &skillbuff::icon);
    // The choice between total and rate is read here, so switching it shows once the cell is
    // initialised anew.
    textHate->set(GetTotalDamageInfo(ZhuangBeiBuffInfo::isAllHate ? hate.hate : perSecond(hate)));
}

std::string hitPointsText(double hp, double maxhp) {
    constexpr double kReadable = 1e10, kYi = 1e8, kJing = 1e16;
    // Rounding up keeps a boss with 0.3 hit points left from reading 0. Above this limit both
    // figures take their unit from maxhp: 5e9 of 2e10 reads "50.0亿/200.0亿".
    if (maxhp < kReadable) return text::format(std::ceil(hp), "F0") + "/" + text::format(maxhp, "F0");
    const double unit = maxhp < kJing ? kYi : kJing;
    const std::string word = maxhp < kJing ? "亿" : "京";
    return text::format(hp / unit, "0.0") + word + "/" + text::format(maxhp / unit, "0.0") + word;
}

// The first pass renews the number on icons whose buff lasts and despawns the others. The second
// adds icons for buffs that the first didn't note in cells, so a lasting buff keeps its icon
// instead of gaining a second one.
void showBuffIcons(BuffManager& buffs, Object& parent, Dict<int, Ref<buffRander>>& cells) {
    cells.clear();
    parent.eachChild([&](Object& child) {
        buffRander& icon = child.need<buffRander>();
        const int number = buffs.getBuffNum(icon.getBuffId());
        if (number < 1) return FactroyManager::Despawn(child);
        icon.setNum(number);
        cells.set(icon.getBuffId(), icon);
    });
    buffs.getAllBuff().each([&](const Stacks& stacks) {
        const skillbuff* row = SD::skillbuff_dic.find(stacks.id);
        if (stacks.count() < 1 || !row || row->icon.empty() || cells.has(stacks.id)) return;
        if (Object* icon = Helper::addPrefabitem("buffRander", parent)) icon->need<buffRander>().Init(stacks.id, buffs.getBuffNum(stacks.id));
    });
}
