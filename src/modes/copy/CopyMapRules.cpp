/*
 * Settles a finished battle: it books counters, records and rewards in the game and returns a
 * report with what is to be told. settleCopyMap looks up the map's id in kSettlings, calls the
 * function found there, or bossCopy if there is none, and then saves. settleBrokenOff brings a
 * fight that was interrupted down the same path, after recall has restored the fields which the
 * settling functions read. returnRoute stands apart: it books nothing, but chooses the scene or
 * talk that follows.
 */
#include "modes/copy/CopyMapRules.h"
#include "config/Daily.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Reveal.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "modes/challenges/BeastRules.h"
#include "modes/challenges/IllusionRules.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "online/web/Guild.h"
#include "online/web/MyWebRequest.h"
#include "online/web/Ranks.h"
#include "online/web/Reply.h"
#include "state/Counters.h"
#include "state/EventRecord.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/records/Battle.h"
#include "state/service/Rankings.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"
#include "story/board/Model.h"
#include "story/world/Journey.h"
#include <ranges>

namespace {

// 万 and 亿, the units in which damage is written and partly also stored.
constexpr double kWan = 1e4, kYi = 1e8;
constexpr char kNineRealmExact[] = "jiuJieMAXHP";      // the day's best damage there, also beyond what its daily counter can hold

constexpr char kDayIsOver[] = "那一日已过，此战不再计入排行", kRoundIsOver[] = "本期已结束，此战不计入排行";

// The day's best must be uploaded. A weaker fight after that changes nothing.
std::string toBeListed(const std::string& ranking) {
    // Call it after newRecord, or a record just made would be told as none. A weaker fight still
    // gets the reminder while an earlier record waits.
    return recordWaits(ranking) ? "回到排行页点“上传成绩”，方可上榜；过了今日便作废" : "未超过今日最高伤害";
}

std::string damageLine(const std::string& amount) { return "造成BOSS伤害：" + amount; }
bool within(int id, int first, int last) { return id >= first && id <= last; }
constexpr int kFirstSoaring = 401, kLastSoaring = 403;
constexpr int kLastChance = 88002, kLastOfBoard = 88004;  // fights of the story board; who loses the first has to begin the chapter anew
constexpr int kKeeper = 88001, kKeeperRescued = 8888501;  // the fight for the shop's keeper, and the talk after it

// The item is in the bag as soon as this returns; the report's list is for showing, and whoever
// reads it must not add the items again.
void grant(CopyMapReport& report, const ItemInfo& item) {
    addItem(item.itemId, item.itemCount, false);
    report.rewards.add(item);
}
void grant(CopyMapReport& report, const std::string& rewards) {
    // Table cells without a reward are empty and end here.
    if (rewards.empty()) return;
    for (const ItemInfo& item : Helper::AnalyzeReward(rewards)) grant(report, item);
}

// What was picked up in the fight counts only once this is called; a path that returns earlier
// forfeits it.
void keepFinds(GameRuning& game) {
    gain(game.money, game.getMoneyCount);
    gain(game.lingshi, game.getLinShiCount);
}

// ---- Boss copies

// Counts this fight for the day on which it began, and tells how many of boss copies that day has had. The beasts' screen begins each
// day's count, but not all fights start from there.
int countFight(const GameRuning& game) {
    // Without a noted start the present time stands in. A fight from 23:58 to 0:03 belongs to the
    // day on which it began.
    const double began = game.enterCopyMapTick > 0 ? game.enterCopyMapTick : DatetimeHelper::GetUtcMilliseconds();
    const bool newDay = OpenEvent::dayOf(myPlayerPrefs::GetDouble("lastEnterTick_copymap1")) != OpenEvent::dayOf(began);
    // A new day starts again from 0, so its first fight returns 1.
    const int fights = (newDay ? 0 : myPlayerPrefs::GetInt("todayFightTimes_copymap1")) + 1;
    myPlayerPrefs::SetInt("todayFightTimes_copymap1", fights);
    // Written only after the comparison above, which needs the previous fight's time.
    myPlayerPrefs::SetDouble("lastEnterTick_copymap1", began);
    return fights;
}

// The first two fights of a day pay.
void dailyBoss(GameRuning& game, const CopyMapEnd& end, const bossfuben_reward& row, CopyMapReport& report) {
    // To the last digit.
    report.damageLine = damageLine(end.taken() < 100 * kWan ? text::format(end.taken(), "0") : text::format(end.taken() / kYi, "0.########") + "亿");
    report.mourned = !end.isBossDie;
    // Each call adds a fight, so it must be called exactly once per battle, lost ones included.
    const int fights = countFight(game);
    const bool firstKill = end.isBossDie && getTodayDoNum(game, DayCounter::FirstKill) == 0;
    if (firstKill) setPerDayDoData(game, DayCounter::FirstKill, 1);
    // 0 means no win yet today. With 90 s noted, a win in 75 s replaces it and one in 95 s
    // doesn't. A fight of an earlier day is left out, as the counter is today's.
    if (const int fastest = getTodayDoNum(game, end.copymapid + DayCounter::FastestKill); end.isBossDie && !end.isOfEarlierDay && (fastest == 0 || fastest > end.seconds)) {
        setPerDayDoData(game, end.copymapid + DayCounter::FastestKill, end.seconds);
        newRecord(beastRanking(end.copymapid));
    }
    keepFinds(game);
    // Stands behind keepFinds, so an unpaid fight still brings the money and stones found in it.
    if (fights > kPaidFights) return void(report.note = "今日两次奖励已领完");
    // A win pays one fixed reward, whatever the damage; otherwise the damage chooses the row's
    // reward.
    grant(report, end.isBossDie ? row.reward_6 : row.rewardFor(end.damage));
    if (firstKill) grant(report, row.passreward);
}

// Only a win costs stamina. Without one he loses also what he found in the fight.
void illusionBoss(GameRuning& game, const CopyMapEnd& end, const bossfuben_reward& row, CopyMapReport& report) {
    const bool isLord = end.copymapid >= kFirstLord;
    // A loss only earns advice. The first hint that fits is given: the borrowed body, then the
    // realm, then the phantoms not yet beaten.
    if (!end.isBossDie) {
        // Goes through the ids of the lesser bosses, kLesserBosses of them from kFirstLesser on,
        // and counts those not beaten today.
        const auto unbeaten = std::ranges::count_if(std::views::iota(kFirstLesser, kFirstLesser + kLesserBosses), std::not_fn(beatenToday));
        if (!isLord && !end.inBorrowedBody && borrowedBodyHelps()) report.note = "出战前勾选“借幻身出战”，气血与伤害大增";
        else if (game.lv < kIllusionRealm) report.note = "修到" + SD::break_Dic.at(kIllusionRealm).name + "再来，方有胜算";
        else if (isLord && unbeaten > 0) report.note = "还有" + std::to_string(unbeaten) + "处幻影未破，先去击败，今日便能削弱镜花夫人或她的护卫";
        return;
    }
    // Stands after the return for a loss, which is why only a win costs stamina.
    game.huanjingdata.tili -= staminaOfIllusion(end.copymapid);
    grant(report, row.passreward);
    if (isShouTong(game.huanjingdata, end.copymapid)) grant(report, row.firstPassReward);
    keepFinds(game);
    addKillOnToday(game.huanjingdata, end.copymapid);
}

// The fallback for ids without a row in kSettlings. The special cases come first, as each returns
// before a reward row is looked for.
void bossCopy(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr std::pair<int, int> kKillCounters[] = {{9, DayCounter::TurtleKills}, {14, DayCounter::PhoenixKills}, {15, DayCounter::GoatKills}};
    for (const auto& [copy, counter] : kKillCounters)
        if (copy == end.copymapid && end.isBossDie) addPerDayDoData(game, counter, 1);
    // Herb stages are told by the stage's type, not by the copy map's id. The result there names
    // no damage, and nothing is granted here.
    const stage* fought = SD::stage_Dic.find(game.selectStageID);
    if (fought && fought->type == StageType::Herbs) {
        report.damageLine.clear();
        if (!end.isBossDie) report.note = "采得的灵草遗落在了谷中";
        return;
    }
    if (end.copymapid == 0) return;                    // a battle that is no copy map
    const bossfuben_reward* row = SD::bossfuben_reward_Dic.find(end.copymapid);
    // Without a row the fight brings no reward, but its result still appears with the common
    // damage line.
    if (!row) return Log::error("there is no bossfuben_reward row " + std::to_string(end.copymapid));
    // Illusions are told by their data: paid each time, and with a reward for the first win.
    // Otherwise the row is a daily boss.
    const bool isIllusion = row->perTimesGiveAward == 1 && !row->firstPassReward.empty();
    if (isIllusion) illusionBoss(game, end, *row, report);
    else dailyBoss(game, end, *row, report);
}

// ---- Bosses that count damage

// The easy dragons keep the share of their hit points that was taken, the hard ones the damage.
void dragon(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    const int difficulty = game.fightSceneId;          // 1 and 2 are the easy ones
    const auto pearls = [&] { return difficulty <= 2 ? dragonPresents(game.huanjingdata, difficulty) : 0; };  // one is lit for each present
    // Taken before the new result is noted; the difference afterwards is what this fight has lit.
    const int before = pearls();
    // A win over an easy dragon counts as the whole share, 1, whatever damage was measured. Short
    // of that, 30 million of 100 million gives 0.3. For a hard one the divisor 1 leaves the damage
    // as it is.
    if (difficulty <= 2 && end.isBossDie) setFuLongMaxHate(game.huanjingdata, difficulty, 1);
    else if (end.damage > 0) setFuLongMaxHate(game.huanjingdata, difficulty, float(end.damage) / (difficulty > 2 ? 1 : float(end.bossMaxHP)));
    const bool isOver = OpenEvent::isOver(OpenEvent::DragonBoss);
    if (difficulty > 2) report.note = isOver ? kRoundIsOver : "龙神斩之不尽，只争名次。回到排行页可上传最高伤害";
    else if (const int lit = pearls() - before; lit > 0)
        report.note = "新亮起" + std::to_string(lit) + "颗龙珠" + (isOver ? "\n本期已结束，没领的龙珠奖励会留到下期" : "，到“龙珠奖励”里领取");
}

void nineRealms(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr char kRanking[] = "jiuJiePane";
    constexpr int kTilesADay = 10;
    constexpr auto kDamagePerTile = double(6e10f);     // a little above 600亿, as a float holds it
    // Counted in whole 万: 12345678 damage gives 1234. A fight of an earlier day must not touch
    // today's best.
    if (const double best = std::floor(end.damage / kWan); !end.isOfEarlierDay && nineRealmsBest(game) < best) {
        setPerDayDoData(game, DayCounter::NineRealmBest, toInt(best));
        // Goes with the counter above: nineRealmsBest turns to this number when the counter has
        // reached the largest int.
        myPlayerPrefs::SetDouble(kNineRealmExact, best);
        newRecord(kRanking);
    }
    report.note = end.isOfEarlierDay ? kDayIsOver : toBeListed(kRanking);
    const int earned = toInt(end.damage / kDamagePerTile);
    // What is earned is cut to what the day still allows: with 4 earned and 8 already had, 2 are
    // granted. A damage of 150 billion earns 2.
    const int tiles = std::min(earned, kTilesADay - getTodayDoNum(game, DayCounter::NineRealmTiles));
    // Two reasons lead here: the damage was too small, which adds no words, or the day's limit is
    // reached, which is told.
    if (tiles < 1) return void(report.note += earned < 1 ? "" : "\n今日瓦片已得满" + std::to_string(kTilesADay) + "枚");
    addPerDayDoData(game, DayCounter::NineRealmTiles, tiles);
    grant(report, ItemInfo{Currency::EndlessTiles, tiles});
}

// "明日按名次领取镇魔旗，至少10枚"
std::string paidTomorrow(int event, const Dict<int, boss51RankAward>& awards) {
    // A place so far down that its award is the least one, from which the promised minimum is
    // read.
    constexpr int kLastPlace = 99999;
    const ItemInfo least = Helper::AnalyzeReward(rankAwards(awards, kLastPlace)).front();
    // On the event's last day there is no paying tomorrow, so the words name the next round's
    // first day.
    return (OpenEvent::daysLeft(event) == 1 ? "下期首日" : "明日") + ("按名次领取" + itemRow(least.itemId).name) + "，至少" + std::to_string(least.itemCount) + "枚";
}

// Keeps the day's best damage, in 亿, in the preference `key`; the one with "_TICK" behind tells the day. The event's screen
// (EventScreen) reads both.
void bestOfTheDay(int event, const char* ranking, const std::string& key, const Dict<int, boss51RankAward>& awards, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr double kLeast = 0.3;                     // 亿; any fight counts for so much
    // Rounded to hundredths of 亿, then raised to the least: 123456789 gives 1.23, and 20 million
    // gives 0.3 instead of 0.2.
    const double value = std::max(roundEven(end.damage / kYi * 100) / 100, kLeast);
    const std::string written = text::format(value, "0.##");
    report.damageLine = damageLine(written + "亿");
    // Only the damage line is told of such a fight. Past this point it would overwrite today's
    // best.
    if (end.isOfEarlierDay) return void(report.note = kDayIsOver);
    // Must be known before the tick is renewed below, as it also decides whether the old value
    // still counts.
    const bool newDay = !isToday(myPlayerPrefs::GetDouble(key + "_TICK"));
    if (newDay) myPlayerPrefs::SetDouble(key + "_TICK", DatetimeHelper::GetUtcMilliseconds());
    // On a new day any value replaces the old one, even a smaller one. Within the day it must be
    // greater; an equal one is no new record.
    if (newDay || Helper::numberOf(myPlayerPrefs::GetString(key, "0")) < value) myPlayerPrefs::SetString(key, written), newRecord(ranking);
    report.note = OpenEvent::isOver(event) ? kRoundIsOver : toBeListed(ranking) + "\n" + paidTomorrow(event, awards);
}

// ---- Guild

void guildBoss(GameRuning&, const CopyMapEnd& end, CopyMapReport& report) {
    const float ratio = end.guild ? end.guild->GetAttackRatio() : 1;
    // The guild counts in multiples of the boss's hit points, not in end.damage: a ratio of 2.5 on
    // 100 million makes 250 million, shown as 250%. Without guild data the ratio is 1.
    report.guildLine = "造成了" + GetTotalDamageInfo(double(ratio) * end.bossMaxHP) + "伤害（倍率：" + Helper::figure(ratio * 100) + "%）";
    if (end.guild) grant(report, end.guild->fightReward);
    // Goods are proof enough that the fight counted; below stand the reasons why nothing came.
    if (!report.rewards.empty()) return;
    if (!end.isBossDie) report.note = "中途陨落不计成绩，也不扣次数";
    else if (end.guild && !end.guild->isHeard) report.note = "网络不畅，明天之内连上，战绩会自动送到仙盟";
    else report.note = "战绩未获仙盟确认" + (end.guild && !end.guild->refusal.empty() ? "：" + end.guild->refusal : "");
}

const Deal<> questFought("guildQuestFought", saysYesOrNo, [](const std::string& reply) {
    const auto answer = reply::record<GuildQuestCompleteResponse>(reply);
    if (!answer) return;
    showTips(answer->error() ? answer->message : "战斗信息上传成功");
    const std::string merit = reply::rewards(answer->reward).value_or("");
    if (!merit.empty()) showPaidLater(Helper::AnalyzeReward(merit));  // only shown: the server adds it to what it keeps
});

void guildQuest(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    if (!end.isBossDie) {
        report.damageLine = damageLine(GetTotalDamageInfo(end.damage) + "伤害");  // worded unlike all others
    } else if (game.guildData) {
        // Only a win is reported. The answer comes later and is handled by questFought, so the
        // note can merely announce it.
        questFought.ask(MyWebRequest::GetGuildQuestComplete(game.guildData->guildId, game.guildData->missionId), PendingCall().until(patientAsker()));
        report.note = "仙盟若记下此战，贡献随即送到";
    }
}

// ---- Events and stories

const Deal<> yearStageCleared("newYearStage", isScoreAnswer, [](const std::string& reply) {  // "ok", and what a first win earned
    constexpr int kGoldBells = 90101;
    if (!isScoreAccepted(reply)) return showTips(whyScoreRefused(reply));
    const auto parts = text::split(reply, '|');
    // "ok|30" has two parts and brings 30 bells. An accepted answer without the second part is no
    // first win and stays silent.
    if (parts.count() != 2) return;
    // If the result window is gone, a tip tells of the bells instead.
    if (!showPaidLater({{kGoldBells, toInt(text::number(parts[1]).value_or(0))}}))
        showTips("首次通过，获得" + itemRow(kGoldBells).name + " * " + parts[1]);
});
void newYearStage(GameRuning&, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr int kBeforeFirst = 2600;                 // copy map 2601 is the first stage
    if (!end.isBossDie) return;
    // settleBrokenOff sets doneAt while it settles, and to 0 afterwards. So only a fight settled
    // late can be refused here for the event's end.
    const bool wasBrokenOff = AnyDeal::doneAt > 0;
    if (wasBrokenOff && OpenEvent::isTooLateFor(OpenEvent::NewYear, AnyDeal::doneAt)) return void(report.note = "本期已结束，此关不计");
    report.note = "若是首通，贺礼随后送到";
    // The server numbers the stages from 1: copy map 2603 is sent as 3.
    yearStageCleared.ask(MyWebRequest::year2026StageCleared(end.copymapid - kBeforeFirst), {.lost = [] { showMessage("未能连上服务器。此关已胜，明天之内连上便会记为通过，并发放奖励。"); }});
}

// Returns the value of the first pair with this key, else `otherwise`.
int lookUp(int key, std::initializer_list<std::pair<int, int>> pairs, int otherwise) {
    for (const auto& [id, value] : pairs)
        if (id == key) return value;
    return otherwise;
}

// The stages of this festival and the next are in no table at present.
void midAutumnStage(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr int kMooncakes = 902;
    if (!end.isBossDie) return;
    // Stage 30313 brings 50. A stage that isn't listed still brings 10, unlike on the National
    // Day.
    grant(report, ItemInfo{kMooncakes, lookUp(game.selectStageID, {{3030, 30}, {3031, 40}, {30312, 45}, {30313, 50}, {30314, 55}}, 10)});
    --game.huanjingdata.tili_zq;
}

void nationalDayStage(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr int kFlag = 905;
    const int flags = lookUp(game.selectStageID, {{30321, 20}, {30322, 24}, {30323, 28}, {30324, 32}}, 0);
    // For a stage not listed, flags is 0: it brings nothing and costs no stamina.
    if (!end.isBossDie || flags == 0) return;
    grant(report, ItemInfo{kFlag, flags});
    --game.huanjingdata.tili_guoqin;
}

// The step is noted at once, not after the talk that follows: if the game ended in between, the victory would be lost.
void soaringTrial(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) {
    constexpr const char* kWon[] = {"第一重已过。余下两重，仍从修炼页前往", "第二重已过。只剩最后一重，仍从修炼页前往", "三重尽过，仙界已为你而开：到宗门拜入玉虚宫，修习仙界道法"};
    const int trial = end.copymapid - kFirstSoaring;
    // A win adds 1 to the trial's index: map 402 is trial 1, so a win sets step 2 and a loss
    // leaves it at 1.
    game.danyaoSys.curSoarStep = trial + end.isBossDie;
    game.danyaoSys.lastIsFailed = !end.isBossDie;
    if (end.isBossDie) report.note = kWon[trial];
    if (trial > 0) report.damageLine.clear();          // a climb, and ten demons: no boss to hurt
}

void chapter(GameRuning&, const CopyMapEnd& end, CopyMapReport& report) {
    // A victory is only kept here for the story board's model. Of the losses, that of kLastChance
    // alone resets the chapter; the others change nothing.
    if (end.isBossDie) return Model::keepVictory(end.copymapid);
    if (end.copymapid != kLastChance) return;
    Model::resetChapter();
    report.note = "故事就此中断，得到的奖励都归你；再来要从头读起";
}

// noteVictory is asked only after a win. The drops aren't granted here; dropsDue tells the caller
// to do so with grantStoryDrops.
void worldMapFight(GameRuning& game, const CopyMapEnd& end, CopyMapReport& report) { report.dropsDue = end.isBossDie && noteVictory(game.selectStageID); }

// Noted at once, as a soaring trial is: its talk follows the result.
void keeperRescued(GameRuning& game, const CopyMapEnd& end, CopyMapReport&) {
    if (end.isBossDie) addJuQingEvent(game, kKeeperRescued);
}

// Its ids still need their rows: without one they would fall to bossCopy and be looked up among
// the reward rows.
void forItself(GameRuning&, const CopyMapEnd&, CopyMapReport&) {}  // such a fight brings nothing

// The function that settles a copy map, by the map's id. All other copy maps are beasts and illusions.
constexpr struct { int first, last; void (*settle)(GameRuning&, const CopyMapEnd&, CopyMapReport&); } kSettlings[] = {
    {kFirstSoaring, kLastSoaring, soaringTrial},
    {501, 506, guildBoss},
    {kDragonCopy, kDragonCopy, dragon},
    {2000, 2000, nineRealms},
    {2001, 2002, [](auto&, auto& end, auto& report) { bestOfTheDay(OpenEvent::MayDayBoss, "wuyiBoss", "202551MAXHP", SD::boss51rankAward_dic, end, report); }},
    {2601, 2605, newYearStage},
    {2606, 2606, [](auto&, auto& end, auto& report) { bestOfTheDay(OpenEvent::NewYear, "newYear2026Panel", "2026YearMAXHP", SD::year2026RankAward_dic, end, report); }},
    {4000, 4009, guildQuest},
    {kLastChance, kLastOfBoard, chapter},
    {kDummies, kDummies, forItself}, {kKeeper, kKeeper, keeperRescued},
    {90001, 90001, forItself}, {12345678, 12345678, forItself},  // no table has these ids so far
    {888888888, 888888888, midAutumnStage}, {888888889, 888888889, nationalDayStage},
    {kWorldMapFight, kWorldMapFight, worldMapFight},
};

}  // namespace

// Hands goods to the result window if that is in sight. It adds nothing to the bag; false means
// that nobody has seen them, and the caller must tell it otherwise.
bool showPaidLater(const List<ItemInfo>& rewards) {
    Object* result = Object::findInScene("Canvas/copyMapWinUI");
    if (!result || !result->shown()) return false;
    for (const ItemInfo& item : rewards) result->send("paidLater", item);
    return true;
}

std::string shortDamage(double damage) {
    if (damage < 10 * kWan) return text::format(damage, "0");
    if (damage < kYi) return std::to_string(toInt(damage / kWan)) + "万";
    if (damage >= kYi * kYi) return text::format(damage / (kYi * kYi), "#0.0") + "京";
    return text::format(damage / kYi, damage < 100 * kYi ? "0.##" : damage < 1e13 ? "#0.0" : "0") + "亿";
}

double nineRealmsBest(const GameRuning& game) {
    const int counted = getTodayDoNum(game, DayCounter::NineRealmBest);
    // In 万. A counter at the largest int may have been cut off, so the preference is asked too,
    // and the greater of both counts.
    return counted < std::numeric_limits<int>::max() ? counted : std::max<double>(counted, myPlayerPrefs::GetDouble(kNineRealmExact));
}

// How many times its hit points a boss has in all: some of its skills bring it back to life.
static int livesOfBoss(int copy) {
    const copymap* row = SD::copymap_Dic.find(copy);
    const stage* battle = row ? SD::stage_Dic.find(row->stage) : nullptr;
    const monsterInfo* boss = battle ? SD::monster_Dic.find(battle->bossid) : nullptr;
    // Any missing table row on the way to the boss leaves this 1. Skills with 1 and 2 revivals
    // would make 4.
    int lives = 1;
    for (const int skill : Helper::getSplitArray(boss ? boss->skills : "")) lives += SD::monsterSkill_Dic.at(skill).revivals();
    return lives;
}

// The blow that kills may exceed what was left. On a win the sum is therefore cut to all the
// boss's lives: 150 million dealt to one life of 100 million counts as 100. A loss, or unknown hit
// points, leaves it uncut.
double CopyMapEnd::taken() const { return isBossDie && bossMaxHP > 0 ? std::min(damage, bossMaxHP * livesOfBoss(copymapid)) : damage; }

CopyMapReport settleCopyMap(GameRuning& game, const CopyMapEnd& end) {
    // Every settling begins with this line; the functions may replace or clear it.
    CopyMapReport report{.damageLine = damageLine(shortDamage(end.taken()))};
    game.ifBossDie = end.isBossDie;
    forgetSnapshot();
    // The first row whose range holds the id wins, both ends included, so ranges must not overlap.
    const auto own = std::ranges::find_if(kSettlings, [&end](const auto& row) { return within(end.copymapid, row.first, row.last); });
    (own == std::end(kSettlings) ? bossCopy : own->settle)(game, end, report);
    // The settling functions don't call this themselves, so it has to come after them.
    saveData();
    return report;
}

// Puts back what the rules of the battle's result read.
static void recall(GameRuning& game, const BattleSoFar& left) {
    game.selectStageID = left.stage;
    game.fightSceneId = left.fightSceneId;
    game.enterCopyMapTick = left.began;
    game.getMoneyCount = left.money;
    game.getLinShiCount = left.lingshi;
    // Only a guild's quest has a mission; guildQuest does nothing for a win without this.
    // settleBrokenOff removes it again.
    if (left.missionId > 0) game.guildData = GuildFightData{left.guildId, left.missionId};
}

static CopyMapReport settleLate(GameRuning& game, const BattleSoFar& left) {
    // A rule for the stage's type replaces the whole settling below, which is why the snapshot is
    // forgotten here too.
    if (LateWin::Settle* own = LateWin::rules.find(SD::stage_Dic.at(left.stage).type)) {
        forgetSnapshot();
        return {.damageLine = (*own)(left)};
    }
    // The counter is today's, so minutes of an earlier day are left out. Only whole ones count:
    // 150 s make 2.
    if (isToday(left.at) && returnRoute(game, left.copymapid, left.isBossDie).countsMinutes)
        addPerDayDoData(game, DayCounter::BattleMinutes, left.seconds / 60);
    CopyMapReport report = settleCopyMap(game, {.copymapid = left.copymapid, .isBossDie = left.isBossDie, .damage = left.damage,
                                                .bossMaxHP = left.bossMaxHP, .seconds = left.seconds, .isOfEarlierDay = !isToday(left.at)});
    // There is no later step here that would grant the drops. It relies on the stage that recall
    // has put back.
    if (report.dropsDue)
        for (const ItemInfo& item : grantStoryDrops(game)) report.rewards.add(item);
    return report;
}

void settleBrokenOff(GameRuning& game) {
    const BattleSoFar left = FileDataStorageHelper::LoadData<BattleSoFar>(BattleSoFar::saveString).value_or(BattleSoFar());
    // No saved battle gives an empty record, whose stage is 0: nothing to settle.
    if (left.stage == 0) return;
    // recall overwrites the stage that the player has selected now; it is put back after the
    // settling.
    const int chosen = game.selectStageID;
    recall(game, left);
    AnyDeal::doneAt = left.at;                         // an event may have ended since, and a day's one try is that day's
    const CopyMapReport report = settleLate(game, left);
    // Left set, it would make later battles look broken off, and newYearStage might refuse them.
    AnyDeal::doneAt = 0;
    game.selectStageID = chosen;
    game.guildData.reset();

    std::string told = "上次" + SD::stage_Dic.at(left.stage).stageName + "一战" + (left.isBossDie ? "已经得胜。" : "意外中断，已按当时的战果结算。");
    for (const std::string& line : {report.damageLine, report.note})
        if (!line.empty()) told += "\n" + line;
    inTurn([told] { showMessage(told); });
    // The rewards are already in the bag; the reveal that follows only shows them.
    if (report.rewards.empty()) return;
    Reveal reveal{.title = "战斗奖励补发"};
    for (const ItemInfo& item : report.rewards) reveal.tiles.add(tileOfItem(item.itemId, item.itemCount));
    inTurn([reveal] { showReveal(reveal); });
}

List<ItemInfo> grantStoryDrops(GameRuning& game) {
    // Reads the stage from the game, so it must be called before another one is selected.
    const stage& row = SD::stage_Dic.at(game.selectStageID);
    CopyMapReport got;
    grant(got, row.dropItems);
    // Each item has its own roll, so several may drop at once, or none.
    if (!row.randDropItems.empty())
        for (const auto& [item, percent] : Helper::AnalyzeRewardAndChance(row.randDropItems))
            if (Global::byChance(percent)) grant(got, item);
    // Needed although settleCopyMap saves: these drops are granted after it has returned.
    saveData();
    return got.rewards;
}

// ---- The way back ------------------------------------------------------------------------------------------------------

// Each choice in the festival's story that leads to a fight has a talk of its own after the victory.
static ReturnRoute afterMidAutumn(const GameRuning& game) {
    // The last story told shows which choice led to the fight. 0 means that no talk belongs to it,
    // and then arrive leaves the story's progress alone.
    const int story = lookUp(game.huanjingdata.lastStroyid, {{409150121, 409150122}, {409150212, 409150123}, {409150278, 409150279}, {409150256, 409150257}}, 0);
    return {.story = story, .tip = "物品存入乾坤袋", .arrive = [story](GameRuning& game) {
                if (story > 0) game.huanjingdata.lastStroyid = game.curSelectTalkId;
            }};
}

static ReturnRoute afterSoaring(int trial, bool won) {  // trial: 0 to 2
    // Both lists are indexed by the trial; a lost trial has its talk as well.
    constexpr int kAfterWin[] = {4101001, 4111001, 4121001}, kAfterLoss[] = {4103001, 4112001, 4122001};
    return {.story = won ? kAfterWin[trial] : kAfterLoss[trial]};
}

// Changes nothing itself; what has to change on the way back is in the route's arrive. The first
// case that fits decides, so narrow ones stand before the ranges that contain them.
ReturnRoute returnRoute(const GameRuning& game, int copymapid, bool won) {
    const int id = game.selectStageID;
    const stage* row = SD::stage_Dic.find(id);
    // Only a victory leads to a story, and a negative id in the table counts as none.
    const int story = won && row ? std::max(row->successStory, 0) : 0;

    if (id == kKeeper) return {.event = won ? kKeeperRescued : 0, .countsMinutes = true};
    // Must precede the next line, whose range contains this id and would lead back to the board.
    if (id == kLastChance && !won) return {};
    if (within(id, kLastChance, kLastOfBoard)) return {.scene = "1"};  // the story board
    // Mid-autumn, then the National Day.
    if (id == 3030 || id == 3031) return won ? afterMidAutumn(game) : ReturnRoute{};
    if (within(id, 30315, 30320) && story > 0)
        return {.story = story, .tip = "物品存入乾坤袋", .arrive = [](GameRuning& game) { game.huanjingdata.lastStroyid_guoQin = game.curSelectTalkId; }};
    // Takes what the case above has left: losses, wins without a story, and the stages 30321 to
    // 30324.
    if (within(id, 30315, 30324)) return {};
    if (within(copymapid, kFirstSoaring, kLastSoaring)) return afterSoaring(copymapid - kFirstSoaring, won);
    // Told by the copy map, as many stages of the world map can share it.
    if (copymapid == kWorldMapFight) return {.scene = "story", .story = story, .arrive = [](GameRuning&) { victoryTold(); }};
    // The common case: no talk and no scene of its own. settleLate reads countsMinutes to add the
    // battle's time to the day.
    return {.countsMinutes = true};
}
