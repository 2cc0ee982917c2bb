#include "modes/rooms/RoomRules.h"
#include "battle/hero/shenBinCtrl.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "engine/base/Clock.h"
#include "modes/dungeon/Dungeon.h"
#include "sect/disciples/npcCtrl.h"
#include "state/SaveRules.h"
#include "state/service/CaiLiaoCtrl.h"

namespace rooms {

// ---- Entering ------------------------------------------------------------------------------------------------------

static const SaveRule<GameRuning> fits([](GameRuning& saved) { bound(saved.NPCData.ZLDGTili, 0, kMostStamina); });

static double msForAPoint() { return double(C::zldg_TILI_CD) * 1000; }

void creditStamina() {
    npcData& saved = game.NPCData;
    const double now = Clock::utcNow();
    if (saved.lastZLDGTiliTick == 0) saved.ZLDGTili = kMostStamina, saved.lastZLDGTiliTick = now;
    saved.lastZLDGTiliTick = std::min(saved.lastZLDGTiliTick, now);    // after the clock was put back the wait begins anew
    const double periods = std::trunc((now - saved.lastZLDGTiliTick) / msForAPoint());
    saved.ZLDGTili = toInt(std::min<double>(saved.ZLDGTili + periods, kMostStamina));
    saved.lastZLDGTiliTick += periods * msForAPoint();
    saveNpcData(true);
}

double nextStaminaAt() { return game.NPCData.lastZLDGTiliTick + msForAPoint(); }

std::string realmGate(int lv) { return game.lv >= lv ? "" : "境界达到 " + dungeon::realmName(lv) + " 方可进入"; }

std::string gateOf(int difficulty) {
    constexpr int kJadeVoidPalace = 11;
    if (difficulty == 3) return game.zongMenData.zmid == kJadeVoidPalace ? "" : "需要加入玉虚宫方可进入";
    return realmGate(difficulty == 1 ? 21 : 41);
}

std::string payEntry(int difficulty) {
    npcData& saved = game.NPCData;
    if (const std::string why = gateOf(difficulty); !why.empty()) return why;
    if (saved.ZLDGTili < 1) return "体力值不够";
    if (saved.ZLDGTili-- == kMostStamina) saved.lastZLDGTiliTick = Clock::utcNow();
    saveNpcData(true);
    return {};
}

// ---- Choosing a room -----------------------------------------------------------------------------------------------

const zldg_stage& exitRoom() {
    for (const auto& [id, room] : SD::zldg_stage_dic)
        if (room.lv == game.zldkLevel && room.type == kExit) return room;
    throw Failure("no room leads out of difficulty " + std::to_string(game.zldkLevel));
}

// The statue's story goes on after the last of its tokens that the player has carried out. Its rooms and tokens are numbered
// alike: token 100101 leads to room 100102.
static const zldg_stage& nextStatue() {
    constexpr int kFirst = 100101, kLast = 100104;
    int id = kLast;
    while (id > kFirst && CaiLiaoCtrl::getCaiLiaoNum(id - 1) < 1) --id;
    return SD::zldg_stage_dic.at(id);
}

// Rooms by their weight at the danger level, which the run calls `curDamageVal`. After kLongestRun rooms only the way out is offered.
static List<rateStu> drawRooms(FightCtrl& run) {
    constexpr int kOffers = 3, kLongestRun = 20;
    List<const zldg_stage*> candidates;
    List<int> weights;
    for (const auto& [id, room] : SD::zldg_stage_dic)
        if (const int weight = weightAt(room.rate, run.curDamageVal); weight != 0 && room.lv == game.zldkLevel && room.type != kHushed && room.type != kStatue)
            candidates.add(&room), weights.add(weight);
    // Only at a run's first choice, and until the disciple in the statue is free.
    if (game.zldkLevel == 1 && !npcCtrl::getSpecNpc(npcCtrl::NPC_YUREN) && !std::exchange(run.hasFlashYuRen, true))
        candidates.add(&nextStatue()), weights.add(1);
    List<rateStu> offers;
    List<int> taken;
    while (offers.count() < kOffers) {                 // where the table has too few rooms, the way out fills the gap
        const int place = run.curZLDGBuShu >= kLongestRun ? -1 : Helper::pickByWeight(weights, [&](int one) { return !taken.contains(one); });
        taken.add(place);
        offers.add({.stage = place < 0 ? &exitRoom() : candidates[place]});
    }
    return offers;
}

// Puts a meeting with that disciple into the room, if the table has one that fits room, disciple and hero. An item that he carries
// can lead to another dialogue, which begins on entering.
static void confimNpc(const FightCtrl& run, rateStu& offer, const Shared<npcInfo>& npc) {
    const int hp = toInt(run.chinfo->HP / float(run.chinfo->getMaxHp()) * 100);
    List<const zldg_event*> fitting;
    for (const auto& [id, event] : SD::zldg_event_dic)
        if (event.stagetype == offer.stage->type && event.xingge == npc->xingge && event.haogan1 <= npc->haogan && npc->haogan <= event.haogan2 &&
            event.playerhp1 <= hp && hp <= event.playerhp2)
            fitting.add(&event);
    if (fitting.empty()) return;
    const zldg_event& event = *fitting[Global::RDInt(0, fitting.count() - 1)];
    offer = {offer.stage, npc, event.starttype, event.eventid};
    if (event.zldgitem.empty()) return;
    const auto [item, otherEvent] = Helper::AnalyzeReward(event.zldgitem)[0];
    if (run.getZldgItemCount(item) >= 1) offer = {offer.stage, npc, kOnEntering, otherEvent, item};
}

List<rateStu> drawOffers(FightCtrl& run) {
    List<rateStu> offers = drawRooms(run);
    // Percent, for danger levels 1 to 10; one attribute of the hero brings more meetings, the other fewer.
    const int chance = npcCtrl::npcFreshRank[size_t(std::clamp(run.curDamageVal, 1, 10) - 1)] + run.chinfo->getAddAttr(AttrType::ATTR_155) -
                       run.chinfo->getAddAttr(AttrType::ATTR_160);
    bool spent = false;                // only one item is used up for all three offers
    for (rateStu& offer : offers) {
        if (offer.stage->type == kShop || !Global::byChance(chance) || run.curZldgNpcList.empty()) continue;
        confimNpc(run, offer, ListExtensions::Shuffle(run.curZldgNpcList)[0]);
        if (offer.beenChangedByItemId == 0 || std::exchange(spent, true)) continue;
        run.reduceZldgItem(offer.beenChangedByItemId);
        Log::debug("事件被改变beenChangedByItemId = " + std::to_string(offer.beenChangedByItemId));
    }
    return offers;
}

std::string payRoom(FightCtrl& run, const zldg_stage& room) {
    if (room.needkey == 1) {
        if (run.getZldgItemCount(kKey) < 1) return "地宫钥匙不足";
        run.reduceZldgItem(kKey);
    }
    if (run.getZldgItemCount(kSandals) >= 1) return run.reduceZldgItem(kSandals), "";
    charStatus& hero = *run.chinfo;    // without sandals he loses 30 % of his full hit points, but not the last one
    hero.HP = std::max(hero.HP - 0.3f * float(hero.getMaxHp()), 1.0f);
    hero.freshHPSlider();
    return {};
}

// ---- Shop ----------------------------------------------------------------------------------------------------------

std::string buyGood(FightCtrl& run, const zldg_shop& good) {
    constexpr int kSwordCase = 91012, kWhetstone = 91013, kAwl = 91014;
    if (run.getZldgItemCount(kCoins) < good.price) return "地宫刀币不足";
    run.addZldgItem(kCoins, -good.price);
    run.addZldgItem(good.id, 1);
    charStatus& hero = *run.chinfo;
    switch (good.id) {                 // all others work as long as the bag holds them
        case kHerb: hero.onAddYao(); break;
        case kSwordCase: hero.addAttr(AttrType::ammonumber, 1); break;
        case kWhetstone: hero.addAttr(AttrType::attack, 1); break;
        case kAwl: hero.addAttr(AttrType::ammopass, 1); break;
    }
    return {};
}

// ---- Finds ---------------------------------------------------------------------------------------------------------

std::optional<ItemInfo> drawFind(const zldg_reward& row, bool coinsOnly) {
    // Read as "item:count:weight".
    const auto entries = Helper::AnalyzeRandomCountReward(game.zldkLevel == 2 ? row.item2 : game.zldkLevel == 3 ? row.item3 : row.item1);
    int sum = 0;
    for (const auto& [item, count, weight] : entries) sum += weight;
    int roll = Global::RDInt(0, sum);  // both ends of a range count, as in pickByWeight
    for (const auto& [item, count, weight] : entries) {
        if (roll >= 0 && roll <= weight && (!coinsOnly || item == kCoins)) return item < 1 ? std::nullopt : std::optional(ItemInfo{item, count});
        roll -= weight;
    }
    return {};
}

float gatheringReach(const FightCtrl& run) {
    constexpr int kBell = 333, kLamp = 334;            // weapons that widen it, too
    return (100 + 20 * float(run.getZldgItemCount(kLongHoe)) + shenBinCtrl::effect1(kBell) + shenBinCtrl::effect1(kLamp)) / 100;
}

void halveBag(Dict<int, int>& bag) {
    for (const auto& [id, count] : Dict<int, int>(bag)) {
        if (count == 1) bag.remove(id);
        else bag[id] -= count / 2;
    }
}

List<ItemInfo> carriedOut(const FightCtrl& run) {
    constexpr int kIdentification = 65001;
    const int more = run.chinfo->getAddAttr(AttrType::ATTR_143);       // percent
    List<ItemInfo> goods;
    for (const auto& [id, held] : run.dicZldgItems)
        if (id < kCoins || id > kLastOfRun) goods.add({id, id == kIdentification && more >= 1 ? toInt((float(more) / 100 + 1) * float(held)) : held});
    return goods;
}

}  // namespace rooms
