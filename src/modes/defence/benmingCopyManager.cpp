/*
 * Runs one battle of the treasure's defence, from the first countdown to win or loss. Init() must
 * come first, for step() does nothing without a board; from then on step() keeps the hero in the
 * yard, sends the waves, breaks the wall and pays the workers. Building and upgrading spend the
 * stones that workers bring, then go through boardChanged(), which renews the bonuses and moves
 * the guide on. The guide steers the waves through the countdown alone: while that is empty,
 * step() starts none.
 */
#include "modes/defence/benmingCopyManager.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Npc.h"
#include "config/Sect.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"

static const Registered<benmingCopyManager> entry("benmingCopyManager");

namespace {

constexpr float kFirstPause = 60;                      // s before the first wave; also when the player can't pay for the guide's task
constexpr float kPause = 30;                           // s between waves, and before one that has waited for the guide's tasks
constexpr float kWorkingTime = 90;                     // s of each wave in which workers earn
constexpr int kBroken = 5;                             // state of the wall
constexpr int kWorkersAsked = 3, kLevelAsked = 5;      // the guide's tasks: workers to hire, level to raise an art to. taskText names them, too

FightCtrl& fight() { return *game.fightCtrl; }
bool isHard() { return game.fightLevel == 2; }
// An empty list in the table allows every id.
bool allows(const std::string& list, int id) { return list.empty() || Helper::getSplitArray(list).contains(id); }

}  // namespace

void benmingCopyManager::Init(int layer) {
    copyId = std::max(1, layer);
    fight().benmingCopyScene = this;
    // Lets code that knows only NatalBoard ask this board. hidden() sets it back to null, so that
    // the pointer doesn't outlast the map.
    NatalBoard::current = (board = object().need<DefenceBoard>()).get();
    fight().chSkillSys->enable(false);                 // stops its clock and talisman stone, too; FightCtrl::initHero has forbidden the casts
    fight().chinfo->closeDamgeBox();
    if (fight().cv) fight().cv->target = viewCentre;
    showWall("wall_1");
    protectWall->initHp(float(getCurBmCopy().wallhp), [this] { onWallHit(); });
    // A hit on wall or chest sets sinceHit to 0, and step() counts it up again in seconds.
    protectBaoXiang->initHp(float(getCurBmCopy().baoxianghp), [this] { if (protectBaoXiang->HP > 0) sinceHit = 0; });
    maxBoci = text::split(getCurBmCopy().monsterwave, '|').count();
    sun = getCurBmCopy().kaiju;
    // The first layer sets no countdown here: its first wave waits until updateTask() sets one.
    if (copyId == 1) curTaskid = HireWorkers;
    else countdown = kFirstPause;
    hud = addCell("benmingTopUI", fight().topUI->object());
}

// The map may be cleared away before the scene ends, as under the result of a hero whom his own drain has felled.
void benmingCopyManager::hidden() {
    NatalBoard::current = nullptr;
    if (hud) hud->activate(false);
}

void benmingCopyManager::step() {
    if (!board || bGameOver || !game.fightCtrl) return;
    sinceHit += Time::kStep;
    watchHero();
    // With 60 on the clock the wave starts after about 59 s. StartBoCi() then empties the
    // countdown, and runWave() already runs in this same step.
    if (countdown && (*countdown -= Time::kStep) <= 1) StartBoCi();  // as soon as it shows 0
    if (bStartBoci) runWave();
    watchWall();
    // runWave() may have won the game in this very step, so bGameOver is asked again; else a chest
    // at 0 would call end() twice. The chest's loss counts only once the wall is broken.
    if (!bGameOver && wallStatus == kBroken && protectBaoXiang->HP <= 0) end(false);
    payWorkers();
}

void benmingCopyManager::watchHero() {
    // yardLow must not lie above yardHigh on either axis, or std::clamp has no defined result.
    const Vec2 at = fight().player->position(), low = yardLow->position(), high = yardHigh->position();
    const Vec2 inside{std::clamp(at.x, low.x, high.x), std::clamp(at.y, low.y, high.y)};
    if (inside != at) fight().player->setPosition(inside);
    bmGeZi* cell = board->cellAt(inside);
    // The marks change only when he crosses into another cell. Off the cells this is null: the old
    // mark goes, no new one comes, and build() and upgrade() refuse.
    if (cell == curBMGeZi.get()) return;
    if (curBMGeZi) curBMGeZi->showHeroStaIn(false);
    if ((curBMGeZi = cell)) cell->showHeroStaIn(true);
}

// ---- Waves

// A wave is "1000:61020&61021,16000:61023": the ms at which groups of monsters come.
void benmingCopyManager::StartBoCi() {
    // Does nothing while a wave runs or after the last one, so two waves never share the list of
    // groups.
    if (bStartBoci || curBoci >= maxBoci) return;
    // curBoci moves on here, so during a wave it is that wave's number from 1, and its place in a
    // table list is curBoci - 1.
    for (const std::string& group : text::split(text::split(getCurBmCopy().monsterwave, '|')[curBoci++], ',')) {
        const List<std::string> parts = text::split(group, ':');
        // The example above becomes two groups: second 1 with waves 61020 and 61021, second 16
        // with wave 61023.
        groups.add({Helper::wholeOf(parts[0]) / 1000, {}});
        for (const std::string& wave : text::split(parts[1], '&')) groups.back().waves.add(Helper::wholeOf(wave));
    }
    bociTick = 0, bStartBoci = true;
    countdown.reset();
}

void benmingCopyManager::runWave() {
    bociTick += Time::kStep;
    // At most one group comes a step; a second one due at the same moment follows in the next. The
    // groups needn't be in order of time.
    if (const auto due = std::ranges::find_if(groups, [this](const Group& one) { return float(one.second) <= bociTick; }); due != groups.end()) {
        const std::string& bonus = getCurBmCopy().GJHPATTON;  // of hit points, in percent, for each wave
        // The bonus list needs an entry for each wave: in wave 3 its third one is read. Off hard,
        // or with an empty list, the bonus is 0.
        for (const int wave : due->waves) fight().addMonsterWave(wave, isHard() && !bonus.empty() ? Helper::getSplitArray(bonus)[curBoci - 1] : 0, 0, 0);
        groups.erase(due);
    }
    if (bossStatus && (!bossStatus.sameUse() || bossStatus->HP <= 0)) bossStatus = nullptr;
    // The wave is over only when no group is still to come, the fight's own queues are empty and
    // no enemy lives. Killing the group of second 1 by second 10 doesn't end it while that of
    // second 16 waits.
    if (groups.empty() && fight().listWaveing.empty() && fight().listallWave.empty() && fight().listGenerateList.empty() && fight().isAllEnEmyDie()) waveCleared();
}

void benmingCopyManager::SetBoss(const Ref<monsterStatus>& boss) {
    bossStatus = boss;
    // breakWall() turns only the monsters that are there at the time, so a boss who comes later
    // gets his target here.
    if (wallStatus == kBroken) boss->playerUnit = fight().curtilescent->bossTarget2.get();
}

void benmingCopyManager::waveCleared() {
    showTips("怪物已经都被杀死");
    bStartBoci = false;
    // Must stand before updateTask(), which may take the countdown away again to hold the next
    // wave back.
    countdown = kPause;
    updateTask(true);
    if (curBoci == maxBoci) end(true);
    else dealt = dealCards(copyId, cardsTaken);
}

void benmingCopyManager::takeCard(DealtCard card) {
    // The ids taken go into the next dealCards(). The bonus is added to the hero at once, and
    // emptying dealt withdraws the other cards.
    cardsTaken.add(card.id);
    fight().chinfo->addAttr(AttrType(SD::fbfapai_dic.at(card.id).upgradeEffect), toInt(card.amount));
    dealt.clear();
}

// ---- The wall

static Object* effectOn(Object& wall, const std::string& name, bool pooled) {
    Object* effect = FactroyManager::CreactFightMapPrefab("tx_map_ziyuanben_benmingfabao_wall_" + name, {}, pooled);
    // There may be no such effect; then null is returned and nothing is moved. The position is set
    // after the move, so that it counts from the wall.
    if (effect) effect->moveTo(&wall), effect->setLocalPosition({});
    return effect;
}

void benmingCopyManager::showWall(const std::string& looks) {
    Helper::RemoveAllChildren(protectWall->object());
    effectOn(protectWall->object(), looks, false);
}

void benmingCopyManager::onWallHit() {
    if (protectWall->HP <= 0) return;
    // Stands before the limit below: each hit that leaves the wall standing counts as one, even if
    // it shows no effect.
    sinceHit = 0;
    // Under a hail of blows the effect appears again only after more than 1 on the fight's clock.
    // It is gone after 0.9, before the next.
    if (gameClock.flyTimes - lastWallDamgeTick <= 1) return;
    lastWallDamgeTick = gameClock.flyTimes;
    FactroyManager::Despawn(effectOn(protectWall->object(), "break_1", true), 0.9f);
}

// The wall breaks by one state a step, each a quarter of its hit points.
void benmingCopyManager::watchWall() {
    const float left = protectWall->getHPRate();
    // State 1 ends below 75%, state 2 below 50%, state 3 below 25%, and state 4 at 0. A blow that
    // takes all from a whole wall still shows walls 2, 3 and 4 in three steps and breaks it in the
    // fourth.
    if (wallStatus == kBroken - 1 && left <= 0) breakWall();
    else if (wallStatus < kBroken - 1 && left < 1 - 0.25f * float(wallStatus)) showWall("wall_" + std::to_string(++wallStatus));
}

void benmingCopyManager::breakWall() {
    // From here on watchWall() changes nothing more, SetBoss() sends bosses to their new target
    // and step() looks at the chest.
    wallStatus = kBroken;
    showWall("break_2");
    rubble->activate(true);
    AudioManager::PlayUISound("bom1");
    // Set at once, so that the map already has the new places when the delayed part asks it for a
    // random target.
    fight().curtilescent->listRandomTargets = listBaoXiangZhouBian;
    // The broken wall stays in sight for a second. Then it goes, and the monsters on the map turn
    // to new targets: bosses to one fixed place, the others each to a random one.
    after(1, [this] {
        Helper::RemoveAllChildren(protectWall->object());
        const TileScene& map = *fight().curtilescent;
        for (const Ref<Object>& enemy : fight().findScreenRangMonter(100))  // all on the map
            if (monsterStatus* monster = enemy->get<monsterStatus>()) monster->playerUnit = monster->isBoss() ? map.bossTarget2.get() : map.getRandomTarget();
    });
}

// ---- Workers, and the end

void benmingCopyManager::payWorkers() {
    // The tick moves only while they work, so a part of a second left at the end of a wave counts
    // in the next. A wave of 120 s pays for its first 90.
    const bool working = bStartBoci && bociTick < kWorkingTime, due = working && (lastKuangGongTick += Time::kStep) >= 1;
    if (due) lastKuangGongTick = 0;
    for (const Ref<bmGeZi>& cell : board->listBmGeZi) {
        if (cell->unit.role != UnitKind::Worker) continue;
        cell->setHeroDongHua(working ? "wakuang" : "lay");
        // Each worker adds his own income in the same step: two with 5 and 8 bring 13.
        if (due) sun += cell->unit.income(cell->studyLV);
    }
}

void benmingCopyManager::end(bool won) {
    const bmCopy& row = getCurBmCopy();
    // Stops step() from its next call on, so neither waves nor wall go on under the result.
    bGameOver = true;
    // The two pairs of columns below are the ones that bmCopyUI shows before the fight; change
    // them together.
    if (!won) fight().showBenMingCopyWin(false, "", "");
    else if (isHard()) fight().showBenMingCopyWin(true, row.GJdrop, row.GJdrop2);
    else fight().showBenMingCopyWin(true, row.drop, row.drop3);
}

// ---- Building

List<UnitKind> benmingCopyManager::offers(UnitKind::Role role, XI element) const {
    // Workers are listed whatever the element and however many stand on the board, for one kind
    // may be hired again. Their limit is left to hasAll().
    if (role == UnitKind::Worker) {
        List<UnitKind> workers;
        for (const int id : SD::fbqita_dic.keys()) workers.add({role, id});
        return workers;
    }
    const bool art = role == UnitKind::Art;
    List<UnitKind> kinds;
    for (const int id : art ? SD::fbshentong_dic.keys() : SD::fbxinfa_dic.keys()) {
        const UnitKind kind{role, id};
        const bool known = kind.isCommon() || (art ? game.zongMenData.dicShentong : game.zongMenData.dicXinFa).has(id);
        // An art or mind art already on the board isn't offered twice. NONE as element lets all
        // through; any other leaves out the common ones, whose own element is NONE.
        if (known && !board->holds(kind) && (element == XI::NONE || kind.element() == element) && allows(art ? getCurBmCopy().yunxuJN : getCurBmCopy().yunxuXF, id))
            kinds.add(kind);
    }
    return kinds;
}

bool benmingCopyManager::hasAll(UnitKind kind) const { return kind.role == UnitKind::Worker && board->count(kind.role) >= SD::fbqita_dic.at(kind.id).max; }

// Only workers bring stones, and only while a wave is under way.
std::string benmingCopyManager::wayToStones() const {
    // The first worker in the table is the measure, so the table must have at least one.
    const UnitKind worker = offers(UnitKind::Worker, XI::NONE).front();
    if (sun >= worker.cost() && !hasAll(worker) && board->count(UnitKind::None) > 0) return "多请几位灵石工，灵石来得更快";
    return board->count(UnitKind::Worker) > 0 ? "妖物来袭时，灵石工会采来灵石" : "没有灵石工，灵石不会再来，下次先招募一位";
}

std::string benmingCopyManager::build(UnitKind kind) {
    // Returns what stands in the way, or an empty text once the unit is built. The tests take kind
    // as one from offers(): whether it is learnt or allowed on this layer isn't asked here.
    if (!curBMGeZi || curBMGeZi->npcHero) return "请站到空格上";
    if (hasAll(kind)) return kind.name() + "建造数已经达到上限";
    if (sun < kind.cost()) return advise(wayToStones()), "资源不足无法建造";
    // Only a sect's mind art has rivals; one of them on the board is enough to refuse it.
    if (const zongmen_xinfa* art = kind.role == UnitKind::MindArt && !kind.isCommon() ? SD::zongmen_xinfa_dic.find(kind.id) : nullptr; art && !art->huchi.empty())
        for (const int rival : Helper::getSplitArray(art->huchi))
            if (board->hasEquipXinfa(rival)) return "同类型心法与残卷只能装备一本";
    // Made before the stones are taken, so that a missing figure costs nothing.
    Object* figure = FactroyManager::CreactMonsterPrefab("benMing_Npc_Pre");
    if (!figure) return Log::error("怪物预制体找不到:benMing_Npc_Pre"), "无法招募";
    sun -= kind.cost();
    figure->need<CharacterArmatureAnimtion>().changeSlot(getRandSkin());
    curBMGeZi->setNpcHero(*figure, kind);
    AudioManager::PlayUISound("builder_selectB");
    boardChanged();
    return "";
}

// Each of the player's own people lends his looks to one unit; then come strangers.
std::string benmingCopyManager::getRandSkin() {
    // A copy: adding and erasing below leave the player's own lists as they are. The first list
    // may be null.
    List<Shared<npcInfo>> people = game.NPCData.listNpcDongFu ? *game.NPCData.listNpcDongFu : List<Shared<npcInfo>>();
    for (const Shared<npcInfo>& one : game.NPCData.listNpc) people.add(one);
    std::erase_if(people, [this](const Shared<npcInfo>& one) { return dicHasUserNPCOnlyID.contains(one->id); });
    if (!people.empty()) {
        const npcInfo& one = *people[Global::RDInt(0, people.count() - 1)];
        // Marked before his looks are found. If he has none in the table, the unit gets a
        // stranger's and he isn't drawn again.
        dicHasUserNPCOnlyID.add(one.id);
        if (const npc_pifu* skin = SD::npc_pifu_Dic.find(one.npcpic)) return skin->desc;
    }
    return SD::npc_pifu_Dic.at(SD::npc_pifu_Dic.keys()[Global::RDInt(0, SD::npc_pifu_Dic.count() - 1)]).desc;
}

std::string benmingCopyManager::upgrade() {
    // No price comes from three cases: no cell, an empty cell, or a unit at its last level. All
    // are refused below like too few stones.
    const auto cost = curBMGeZi && curBMGeZi->npcHero ? curBMGeZi->unit.upgradeCost(curBMGeZi->studyLV) : std::nullopt;
    if (!cost || sun < *cost) return advise(wayToStones()), "资源不足无法升级";
    sun -= *cost;
    curBMGeZi->upgrade();
    AudioManager::PlayUISound("heroUpagrad");
    boardChanged();
    return "";
}

void benmingCopyManager::remove(bmGeZi& cell) {
    // No stones come back. The recount that follows lowers the numbers in the guide's task.
    cell.DestroyMySelf();
    boardChanged();
}

void benmingCopyManager::boardChanged() {
    // Works from the whole board, so it has to follow each change to a unit, a removal as well.
    board->updateGeZiAttr();
    updateTask(false);
}

// ---- The guide of the first layer. It holds the waves back while it asks for something.

void benmingCopyManager::updateTask(bool isKillAll) {
    const auto goOn = [this](Guide task) {
        curTaskid = task;
        // During a wave no countdown is set; waveCleared() does that when the wave ends.
        if (!bStartBoci) countdown = kPause;
    };
    const bool hired = curTaskid == HireWorkers && board->count(UnitKind::Worker) >= kWorkersAsked;
    // Both tests of isKillAll stand before the calls of goOn(), so that one cleared wave counts
    // once. With an art at level 5 already, the first clear leads through RaiseArt to LastWave in
    // one call, and not on to AllDone.
    if (curTaskid == LastWave && isKillAll) curTaskid = AllDone;
    // Takes back the 30 s that waveCleared() has just set: the next wave waits for the art.
    if (curTaskid == FirstWave && isKillAll) curTaskid = RaiseArt, countdown.reset();
    if (hired) curTaskid = HireArt;
    // Tasks met beforehand are passed in the same call: the third worker, with an art but no mind
    // art on the board, leads from HireWorkers straight to HireMindArt.
    if (curTaskid == HireArt && board->count(UnitKind::Art) >= 1) curTaskid = HireMindArt;
    // Who has a mind art before the last worker needn't hire an art.
    if ((hired || curTaskid == HireMindArt) && board->count(UnitKind::MindArt) >= 1) goOn(FirstWave);
    if (curTaskid == RaiseArt && board->getGuideShengTongLV() >= kLevelAsked) goOn(LastWave);
    // Nothing is earned between waves: who can't pay for the task may go on without it.
    if (!bStartBoci && !countdown && sun < priceOfTask()) countdown = kFirstPause;
}

// The price of the next step of the guide's task.
int benmingCopyManager::priceOfTask() const {
    constexpr int kNever = std::numeric_limits<int>::max();
    // Prices the first art on the board, row by row; with none there, the cheapest on offer
    // counts. An art at its last level gives kNever, which no sum of stones reaches, so
    // updateTask() lets the waves go on.
    if (curTaskid == RaiseArt)
        for (const Ref<bmGeZi>& cell : board->listBmGeZi)
            if (cell->unit.role == UnitKind::Art) return cell->unit.upgradeCost(cell->studyLV).value_or(kNever);
    int least = kNever;
    for (const UnitKind& kind : offers(roleOfTask(), XI::NONE)) least = std::min(least, kind.cost());
    return least;
}

bool benmingCopyManager::lacksFighter() const { return bStartBoci && asksToHire() && board->count(UnitKind::Art) == 0; }

UnitKind::Role benmingCopyManager::roleOfTask() const {
    // A wave without a fighter comes before the task itself: price and text then both ask for an
    // art.
    if (lacksFighter()) return UnitKind::Art;
    return curTaskid == HireWorkers ? UnitKind::Worker : curTaskid == HireMindArt ? UnitKind::MindArt : UnitKind::Art;
}

std::string benmingCopyManager::taskText() const {
    // Counts who stands on the board now, so the number falls again when a unit is removed.
    const auto number = [this](UnitKind::Role role) { return std::to_string(board->count(role)); };
    if (lacksFighter()) return "妖物来袭，快招募神通修士";
    switch (curTaskid) {
        case HireWorkers: return "招募3个灵石工（" + number(UnitKind::Worker) + "/3）";
        case HireArt: return "招募1名神通修士（" + number(UnitKind::Art) + "/1）";
        case HireMindArt: return "招募一名心法修士（" + number(UnitKind::MindArt) + "/1）";
        case FirstWave: return "抵御第一波怪物";
        case RaiseArt: return "提升神通等级（" + std::to_string(board->getGuideShengTongLV()) + "/5）";
        case LastWave: return "抵御猛烈妖兽潮";
        case AllDone: return "演示关卡全部完成";
        default: return "";
    }
}
