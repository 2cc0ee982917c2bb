/*
 * Decides what becomes of a battle when the game ends during it, and checks the two records this
 * rests on. `game.recoveing` lets a battle be built up again, while a stored `BattleSoFar` holds
 * what is needed to settle one that can't be. Entering a battle writes a bare snapshot, and
 * forgetting it clears both records. Two save rules check loaded data and blank a record that
 * doesn't fit the tables.
 */
#include "state/Snapshot.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"

// An unknown stage or a copy map from 1 up is refused before the stage's type is looked at, so a
// road stage fought as copy map 3 gives a reason too. `isWon` matters for guided stages alone.
const char* whyNotGoneOnWith(int stageid, int copymapid, bool isWon) {
    constexpr const char* kCopyMap = "副本不恢复！！！！";
    const stage* row = SD::stage_Dic.find(stageid);
    if (!row || copymapid >= 1) return kCopyMap;
    switch (row->type) {
        case StageType::Guided: return isWon ? nullptr : "新手副本不恢复！！！！";
        case StageType::Tower: return "装备副本不恢复！！！！";
        case StageType::Defence: return "本命副本不恢复！！！！";
        case StageType::BossMap: case StageType::Rooms: case StageType::Herbs: case StageType::Trial: case StageType::GuildBoss: return kCopyMap;
        default: return nullptr;
    }
}

// Which ends of a fight count the damage done: only a win, also his fall, or even leaving.
static int countsFrom(int copymapid) { return SD::copymap_Dic.has(copymapid) ? SD::copymap_Dic.at(copymapid).counts : copymap::OnlyWon; }
bool isSettledWhenLeft(int copymapid) { return countsFrom(copymapid) == copymap::Left; }

// One of the three grounds is enough. A copy map that counts from `copymap::Left` doesn't qualify
// by that alone, so a caller that means both cases must ask `isSettledWhenLeft` as well, as the
// check of `BattleSoFar` does.
bool countsWhenHeFalls(int stageid, int copymapid) {
    const stage* row = SD::stage_Dic.find(stageid);
    const bossfuben_reward* beast = SD::bossfuben_reward_Dic.find(copymapid);
    const bool paysForDamage = beast && !beast->stage_1.empty();
    return (row && row->type == StageType::Trial) || countsFrom(copymapid) == copymap::Fallen || paysForDamage;
}

void keepBattle(const BattleSoFar& now) { FileDataStorageHelper::SaveData(BattleSoFar::saveString, now); }

// The first boss that falls ends a battle of the road; in the endless tower they fall all the time.
bool hasLostItsBoss() { return !game.recoveing.isInfiModel && game.recoveing.curKillBossNumber > 0; }

void noteEntry() {
    // Replaces the whole snapshot, so nothing of the battle before, such as its coins or its count
    // of fallen bosses, carries over.
    game.recoveing = {.stageid = game.selectStageID, .isInfiModel = game.isInfiModel};
    saveRecoveing();
}

void forgetSnapshot() {
    game.recoveing.stageid = game.recoveing.getMoneyCount = 0;  // 0: there is none; its coins go, too
    // The stored result has to go with the snapshot, or the next start would still find a battle
    // to settle.
    FileDataStorageHelper::DeleteSavedData(BattleSoFar::saveString);
    if (game.selectStageID == kFirstBattle) myPlayerPrefs::SetInt("new9999", 1);  // fought; one that is broken off begins anew
    saveRecoveing();
}

namespace {

constexpr double kFarthest = 1e5, kFastest = 1e3, kLongest = 1e6;  // units, units a second, s
constexpr int kMostOfOnePerk = 1000, kMostMonsters = 10'000;

// NaN compares false with everything, so it is refused here without a test of its own.
bool within(double value, double least, double most) { return value >= least && value <= most; }
bool isPlace(float x, float y) { return within(x, -kFarthest, kFarthest) && within(y, -kFarthest, kFarthest); }

bool isSound(const recoveMonster& one) {
    return SD::monster_Dic.has(one.monsterId) && isPlace(one.x, one.y) && within(one.maxSpeed, 0, kFastest) && one.MAXHP > 0;
}

bool isSound(const RecoveWaving& one) { return SD::stage_wave_Dic.has(one.waveid) && one.speedAtton <= kFastest * 100; }  // percent
bool isSound(const fabaoEnteriesSelect& one) { return SD::fabaoEntries_Dic.has(one.id) && within(one.cnt, 0, kMostOfOnePerk); }

template <class T>
bool allSound(const List<T>& list) {
    // An empty list passes.
    return std::all_of(list.begin(), list.end(), [](const T& one) { return isSound(one); });
}

// Every row that it names is there, and no number is beyond what a fight can reach.
bool isSound(const recoveFightStage& saved) {
    for (const List<int>& perks : {saved.offered.cards, saved.offered.chest})
        for (const int id : perks)
            if (!SD::entries_Dic.has(id) && !SD::fabaoEntries_Dic.has(id)) return false;
    for (const auto& [id, count] : saved.selectEntriesDic)
        if (!SD::entries_Dic.has(id) || !within(count, 0, kMostOfOnePerk)) return false;
    for (const auto& [base, taken] : saved.PoSkillfabaoEntriesDic)
        if (!allSound(taken)) return false;
    for (const auto& [buff, stacks] : saved.marks)
        if (!SD::skillbuff_dic.has(buff) || !within(stacks, 0, kMostSavedStacks)) return false;
    if (!within(saved.once.hero18CanJing, 0, 3)) return false;
    if (saved.once.drawnAbility > 0 && !SD::skillInfo_Dic.has(saved.once.drawnAbility)) return false;
    // If the rows end at 99, level 100 passes through row 99 and 101 is refused. Level 0 needs no
    // row.
    for (const int level : {saved.lv, saved.curFightLv})
        if (level != 0 && !SD::fightlvup_Dic.has(level) && !SD::fightlvup_Dic.has(level - 1)) return false;  // the last level has no row
    for (const int stacks : {saved.buffJIANQILay, saved.buffLVXINGZHELay, saved.buff50overLay, saved.buff53OverLay, saved.buff65OverLay})
        if (!within(stacks, 0, kMostSavedStacks)) return false;
    for (const int count : {saved.getMoneyCount, saved.getLinShiCount, saved.curKillNumber, saved.curJingNumber, saved.curKillBossNumber,
                            saved.AdReliveTime, saved.freeRedraws, saved.redrawsOfChoice})
        if (count < 0) return false;
    // The monsters are counted before they are walked, so an overlong list is refused without
    // looking at each.
    return isPlace(saved.posX, saved.posY) && within(saved.flyTimes, 0, kLongest) && std::isfinite(saved.HP) &&
           std::isfinite(saved.curShenBinPower) && saved.listaAllMonster.count() <= kMostMonsters && allSound(saved.listaAllMonster) &&
           allSound(saved.listWaveing);
}

// One value that doesn't fit drops the whole snapshot, as a battle can't be built up from half of
// it. With `stageid` 0 there is no battle to check. The parameter hides the global `game`, so the
// rule works on the player it is given.
const SaveRule<GameRuning> rule([](GameRuning& game) {
    if (game.recoveing.stageid > 0 && !isSound(game.recoveing)) game.recoveing = {};
});

bool isSound(const BattleSoFar& saved) {
    if (!SD::stage_Dic.has(saved.stage) || !std::isfinite(saved.damage) || !std::isfinite(saved.bossMaxHP)) return false;
    if (saved.seconds < 0 || saved.money < 0 || saved.lingshi < 0) return false;
    if (saved.copymapid == kDragonCopy && !within(saved.fightSceneId, 0, 3)) return false;  // the dragon's difficulty
    // A result is worth keeping only if it can be settled: the copy map counts on leaving, the
    // boss is dead, or the damage counts once he has fallen.
    return isSettledWhenLeft(saved.copymapid) || saved.isBossDie || countsWhenHeFalls(saved.stage, saved.copymapid);
}

// The stage is filled in first, since `isSound` refuses a battle whose stage has no row. Pieces
// are sifted last and one by one, so an unknown piece costs only itself and not the battle.
const SaveRule<BattleSoFar> settledRule([](BattleSoFar& saved) {
    const copymap* copy = SD::copymap_Dic.find(saved.copymapid);
    if (saved.stage == 0 && copy) saved.stage = copy->stage;  // earlier versions kept only the copy map
    if (!isSound(saved)) saved = {};
    keepIf(saved.pieces, [](const getZhuangBeiInfo& piece) { return SD::zhuangbei_Dic.has(piece.id) && piece.quality > 0; });
});

}  // namespace
