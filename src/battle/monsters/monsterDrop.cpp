/*
 * Decides what a monster yields where it dies. The entry point at the end branches on the
 * monster's type: ordinary monsters and elites make separate rolls for their rewards, while a boss
 * may hand out its stage's equipment. Most chances are sums of percentages from the monster's row
 * and the hero's bonuses. Copper and score go straight into counters of the shared game state,
 * while other rewards become objects on the ground. The equipment step can end the whole drop
 * early, so its result is passed up to the entry point.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/flow/RoomBag.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/Foe.h"
#include "battle/monsters/monsterStatus.h"
#include "config/C.h"
#include "config/EquipmentPool.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/Owed.h"
#include "state/service/Rewards.h"

// What a dead monster leaves behind.

using shenBinCtrl::hasEquipShenBin;

static charStatus& hero() { return *game.fightCtrl->chinfo; }
static int attribute(int id) { return hero().getAddAttr(id); }
static int weapon(int id) { return toInt(shenBinCtrl::effect1(id)); }  // percent; 0 when it isn't worn
enum : int { kMoreOrbs = 3, kFindsEquipment = 11, kFindsBetter = 14 };  // talents of the equipment tower, percent
// Gives 0 outside the tower, so callers can add or compare it without asking first where the fight
// takes place.
static int talent(int function) { return TowerBonus::current ? TowerBonus::current->getCopyGiftFunctionParam(function).first : 0; }
// The roll starts at 1, so a chance of 0 or less fails, and one that reaches the upper bound
// succeeds. Sums beyond 100 therefore need no clamping.
static bool happens(int chance, int of = 100) { return Global::RDInt(1, of) <= chance; }

// Null when the prefab can't be made, so a caller that goes on to use the item must check for it.
static ItemDrop* drop(dropType type, Vec2 at, int id = 0, ZhuangBeiQuality quality = ZhuangBeiQuality::Huang) {
    Object* made = FactroyManager::CreactUIPrefab("itemDrop");
    if (!made) return nullptr;
    ItemDrop& item = made->need<ItemDrop>();
    item.Init(type, id, quality);
    made->setPosition(at);
    return &item;
}

static void giveRoomCoins(int count) { findInRooms({91000, count}); }  // the room dungeon's own coin

// ---- Ordinary monsters and elites ----------------------------------------------------------------------------------

int chanceOfExperience() {
    // Plain addition of percentages: two of item 91011 add 40 to whatever the rest gives.
    return hero().getExpRate() + talent(kMoreOrbs) + 20 * game.fightCtrl->getZldgItemCount(91011) + attribute(AttrType::ATTR_739912) +
           attribute(AttrType::ATTR_739924) + gift(Gift::OrbChance);
}

static int moneyChance() { return hero().getMoneyRate() + weapon(305) + weapon(337) + weapon(349) + weapon(370) + (hasEquipShenBin(341) ? 20 : 0); }

static bool carriesMoney(const monsterInfo& row) { return row.money >= 1 && !game.fightCtrl->isNetWorkCopyMap(); }  // that pays nothing

// Weapon 349 makes it certain here; what its card tells counts for elites.
int chanceOfCopper() { return moneyChance() + gift(Gift::CertainCopper) + gift(Gift::CopperChance) + (hasEquipShenBin(349) ? 100 : 0); }

static void ordinaryDrops(const monsterInfo& row, Vec2 at) {
    const FightCtrl& fight = *game.fightCtrl;
    // 5 in 1000, half a percent for each ordinary monster; elites and bosses add a fixed 20
    // instead.
    if (game.isInfiModel && happens(5, 1000)) ++game.InfiJifen;
    // With no top bar there is no switch to ask, and the orb drops.
    if (happens(row.exprate + chanceOfExperience()) && (!fight.topUI || fight.topUI->togDropExp->on)) drop(dropType::exp, at);

    if (carriesMoney(row) && happens(row.moneyrate + chanceOfCopper())) {
        if (!TowerBonus::current) game.getMoneyCount += row.money;
        game.getMoneyCount += gift(Gift::MoreCopper);  // this and the next also in the tower
        if (hasEquipShenBin(349)) game.getMoneyCount += 3;
    }
    // The second roll is made only once the first has succeeded, and decides between quality 2 and
    // 1. Both start at 1, so a talent of 0 never passes.
    if (TowerBonus::current && Global::RDFloat(1, 100) <= float(talent(kFindsEquipment)))
        TowerBonus::current->dropRandEquip(Global::RDFloat(1, 100) <= float(talent(kFindsBetter)) ? 2 : 1, 1, at);  // quality, count
    // Out of 1000 here, whereas elites and bosses roll their attributes out of 100: a value of 20
    // means 2% here and 20% there.
    if (const int chance = attribute(AttrType::ATTR_162); fight.isZLDG() && chance >= 1 && happens(chance, 1000)) giveRoomCoins(1);
}

static void eliteDrops(const monsterInfo& row, Vec2 at) {
    if (game.isInfiModel) game.InfiJifen += 20;
    if (!TowerBonus::current) drop(dropType::baoxiang, Helper::MoveInObj(at));

    // Built on moneyChance(), not chanceOfCopper(): the extra 100 of weapon 349 and the
    // CopperChance gift don't count for elites.
    if (carriesMoney(row) && happens(row.moneyrate + moneyChance() + weapon(328) + gift(Gift::CertainCopper)))
        game.getMoneyCount += row.money + gift(Gift::MoreEliteCopper);     // all of it also in the tower
    if (const int chance = attribute(AttrType::ATTR_163); game.fightCtrl->isZLDG() && chance >= 1 && happens(chance)) giveRoomCoins(1);
}

// ---- Equipment of bosses -------------------------------------------------------------------------------------------

static void throwEquipment(int id, ZhuangBeiQuality quality, Vec2 from) {
    const Vec2 to = ItemDrop::GetNewPosition(from + Vec2{Global::RDFloat(-4, 4), Global::RDFloat(-4, 4)});
    if (ItemDrop* item = drop(dropType::zhuangbei, from, id, quality)) ParabolaCtrl::Jump(item->object(), from, to, false, 3, 2, 0.2f);
}

// The player owns each piece at once; what lies there only shows it. False: the day's limit is reached, or the stage has
// none, and nothing else drops either.
static bool dropEquipment(const stage& here, Vec2 at) {
    const int today = getTodayDoNum(game, DayCounter::EquipmentDrops);
    // Tested only before the drop, so one boss may overshoot: at 9 of 10, pieces worth 4 units
    // bring the count to 13, and the next boss gives nothing.
    if (today >= C::getZhuangBeiMaxGetNumberByLV()) return false;
    // A reference to the fight's own list: clearing it forgets the previous drop, and what is
    // added below stays there after the return.
    List<getZhuangBeiInfo>& got = game.fightCtrl->dropZhuangBeilist;
    got.clear();
    if (here.zhuangbei.empty()) return false;

    int units = 0;                     // towards the day's limit: better pieces count for more
    std::string names;
    // An entry "2:1:3" gives one to three pieces of quality 2. All three parts must be there, as
    // they are read by index.
    for (const std::string& triple : text::split(here.zhuangbei, ',')) {  // "quality:least:most"
        const List<std::string> parts = text::split(triple, ':');
        const auto quality = ZhuangBeiQuality(Helper::wholeOf(parts[0]));
        const int count = Global::RDInt(Helper::wholeOf(parts[1]), Helper::wholeOf(parts[2]));
        units += count * C::getZhuangBeiHuangNumberByQuality(quality);
        for (int i = 0; i < count; ++i) {
            const int id = anyCommonEquipment();
            got.add({id, int(quality)});
            names += (names.empty() ? "" : "、") + SD::zhuangbei_Dic.at(id).name;
            addZhuangBei(id, int(quality), 1, 0);
            // Comes after the piece has been credited, so a picture that can't be made costs the
            // player nothing.
            throwEquipment(id, quality, at);
        }
    }
    SaveZhuangBei();
    // The result tells of them, or the next start, if the game ends before it. That of the endless tower does neither.
    if (game.isInfiModel) showTips("获得装备 " + names);
    else owe({.pieces = got});
    setPerDayDoData(game, DayCounter::EquipmentDrops, today + units);
    return true;
}

static bool bossDrops(Vec2 at) {
    if (game.isInfiModel) game.InfiJifen += 20;
    const stage& here = game.fightCtrl->curStage();
    // In other kinds of stage dropEquipment() isn't called at all, and the boss goes on to the
    // coin roll.
    if ((here.type == StageType::Road || here.type == StageType::BossMap) && !dropEquipment(here, at)) return false;
    if (const int chance = attribute(AttrType::ATTR_161); game.fightCtrl->isZLDG() && chance >= 1 && happens(chance)) giveRoomCoins(5);
    return true;
}

// --------------------------------------------------------------------------------------------------------------------

void monsterStatus::monsterDrop(Vec2 deadPostion) {
    if (game.fightCtrl->benmingCopyScene) return;      // the treasure's defence
    switch (monsterConfig->monsterType) {
        case Foe::Ordinary: ordinaryDrops(*monsterConfig, deadPostion); break;
        case Foe::Elite: eliteDrops(*monsterConfig, deadPostion); break;
        case Foe::Boss:
            // Leaves the method rather than the switch, so the orb below is skipped too.
            if (!bossDrops(deadPostion)) return;
            break;
        default: break;
    }
    // Reached by monsters of every type, also those without a case above, as long as the debuff is
    // still on them at death.
    if (buffManager->getBuffNum(BUFF::JIANMO_DEBUFF) > 0) drop(dropType::exp_jianmo, deadPostion);
}
