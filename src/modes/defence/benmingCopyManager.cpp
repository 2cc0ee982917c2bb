#include "modes/defence/benmingCopyManager.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Sect.h"
#include "core/pure/Global.h"
#include "core/pure/Helper.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "engine/object/Time.h"

static const Registered<benmingCopyManager> entry("benmingCopyManager");

namespace {

constexpr float kFirstPause = 60, kPause = 30, kWorkingTime = 90;  // s
constexpr int kDearestStep = 50;                       // that the guide asks for
enum GuideTask { kWorkers = 1, kArt, kMindArt, kFirstWave, kRaise, kLastWave, kDone };

FightCtrl& fight() { return *game.fightCtrl; }
bool isHard() { return game.fightLevel == 2; }
bool allows(const std::string& list, int id) { return list.empty() || Helper::getSplitArray(list).contains(id); }

}  // namespace

void benmingCopyManager::Init(int layer) {
    copyId = std::max(1, layer);
    fight().benmingCopyScene = this;
    NatalBoard::current = (board = object().need<DefenceBoard>()).get();
    fight().chSkillSys->enable(false);
    fight().chinfo->closeDamgeBox();
    protectWall->initHp(float(getCurBmCopy().wallhp), [this] { if (protectWall->HP > 0) sinceHit = 0; });
    protectBaoXiang->initHp(float(getCurBmCopy().baoxianghp), [this] { if (protectBaoXiang->HP > 0) sinceHit = 0; });
    maxBoci = text::split(getCurBmCopy().monsterwave, '|').count();
    sun = getCurBmCopy().kaiju;
    if (copyId == 1) curTaskid = kWorkers;
    else countdown = kFirstPause;
    addCell("benmingTopUI", fight().topUI->object());
}

void benmingCopyManager::hidden() { NatalBoard::current = nullptr; }

void benmingCopyManager::step() {
    if (!board || bGameOver || !game.fightCtrl) return;
    sinceHit += Time::kStep;
    curBMGeZi = board->cellAt(fight().player->position());
    for (const Ref<bmGeZi>& cell : board->listBmGeZi) cell->selected->activate(cell.get() == curBMGeZi.get());
    if (countdown && (*countdown -= Time::kStep) <= 1) StartBoCi();
    if (bStartBoci) runWave();
    watchWall();
    if (!bGameOver && wallBroken && protectBaoXiang->HP <= 0) end(false);
    payWorkers();
}

// ---- Waves

void benmingCopyManager::StartBoCi() {
    if (bStartBoci || curBoci >= maxBoci) return;
    for (const std::string& group : text::split(text::split(getCurBmCopy().monsterwave, '|')[curBoci++], ',')) {
        const List<std::string> parts = text::split(group, ':');
        groups.add({Helper::wholeOf(parts[0]) / 1000, {}});
        for (const std::string& wave : text::split(parts[1], '&')) groups.back().waves.add(Helper::wholeOf(wave));
    }
    bociTick = 0, bStartBoci = true;
    countdown.reset();
}

void benmingCopyManager::runWave() {
    bociTick += Time::kStep;
    if (const auto due = std::ranges::find_if(groups, [this](const Group& one) { return float(one.second) <= bociTick; }); due != groups.end()) {
        const std::string& bonus = getCurBmCopy().GJHPATTON;
        for (const int wave : due->waves) fight().addMonsterWave(wave, isHard() && !bonus.empty() ? Helper::getSplitArray(bonus)[curBoci - 1] : 0, 0, 0);
        groups.erase(due);
    }
    bossStatus = nullptr;
    fight().object().eachChild([this](Object& child) {
        if (monsterStatus* monster = child.active() ? child.get<monsterStatus>() : nullptr; monster && monster->HP > 0 && monster->isBoss()) bossStatus = monster;
    });
    if (groups.empty() && fight().listWaveing.empty() && fight().listallWave.empty() && fight().isAllEnEmyDie()) waveCleared();
}

void benmingCopyManager::waveCleared() {
    showTips("怪物已经都被杀死");
    bStartBoci = false;
    countdown = kPause;
    updateTask(true);
    if (curBoci == maxBoci) end(true);
    else dealt = dealCards(copyId, cardsTaken);
}

void benmingCopyManager::takeCard(DealtCard card) {
    cardsTaken.add(card.id);
    fight().chinfo->addAttr(AttrType(SD::fbfapai_dic.at(card.id).upgradeEffect), toInt(card.amount));
    dealt.clear();
}

void benmingCopyManager::watchWall() {
    if (!wallBroken && protectWall->HP <= 0) {
        wallBroken = true;
        protectWall->object().activate(false);
        whole->activate(false);
        broken->activate(true);
        TileScene& map = *fight().curtilescent;
        map.listRandomTargets = listBaoXiangZhouBian;
        map.bossTarget = map.bossTarget2;
        for (const Ref<Object>& enemy : fight().findScreenRangMonter(100))
            if (monsterStatus* monster = enemy->get<monsterStatus>()) monster->playerUnit = monster->isBoss() ? map.bossTarget2.get() : map.getRandomTarget();
    }
}

void benmingCopyManager::payWorkers() {
    const bool working = bStartBoci && bociTick < kWorkingTime, due = working && (lastKuangGongTick += Time::kStep) >= 1;
    if (due) lastKuangGongTick = 0;
    for (const Ref<bmGeZi>& cell : board->listBmGeZi) {
        if (cell->unit.role != UnitKind::Worker) continue;
        cell->setHeroDongHua(working ? "wakuang" : "lay");
        if (due) sun += cell->unit.income(cell->studyLV);
    }
}

void benmingCopyManager::end(bool won) {
    const bmCopy& row = getCurBmCopy();
    bGameOver = true;
    Time::setScale(0);
    fight().showBenMingCopyWin(won, !won ? "" : isHard() ? row.GJdrop : row.drop, !won ? "" : isHard() ? row.GJdrop2 : row.drop3);
}

// ---- Building

List<UnitKind> benmingCopyManager::offers(UnitKind::Role role, XI element) const {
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
        if (known && !board->holds(kind) && (element == XI::NONE || kind.element() == element) && allows(art ? getCurBmCopy().yunxuJN : getCurBmCopy().yunxuXF, id))
            kinds.add(kind);
    }
    return kinds;
}

std::string benmingCopyManager::build(UnitKind kind) {
    constexpr int kLooks = 6;
    if (!curBMGeZi || curBMGeZi->npcHero) return "请站到空格上";
    if (kind.role == UnitKind::Worker && board->count(kind.role) >= SD::fbqita_dic.at(kind.id).max) return kind.name() + "建造数已经达到上限";
    if (sun < kind.cost()) return "资源不足无法建造";
    if (const zongmen_xinfa* art = kind.role == UnitKind::MindArt && !kind.isCommon() ? SD::zongmen_xinfa_dic.find(kind.id) : nullptr; art && !art->huchi.empty())
        for (const int rival : Helper::getSplitArray(art->huchi))
            if (board->hasEquipXinfa(rival)) return "同类型心法与残卷只能装备一本";
    sun -= kind.cost();
    curBMGeZi->setNpcHero(kind, "benMing_Npc_" + std::to_string(Global::RDInt(1, kLooks)));
    boardChanged();
    return "";
}

std::string benmingCopyManager::upgrade() {
    const auto cost = curBMGeZi && curBMGeZi->npcHero ? curBMGeZi->unit.upgradeCost(curBMGeZi->studyLV) : std::nullopt;
    if (!cost || sun < *cost) return "资源不足无法升级";
    sun -= *cost;
    curBMGeZi->upgrade();
    boardChanged();
    return "";
}

void benmingCopyManager::remove() {
    if (curBMGeZi) curBMGeZi->DestroyMySelf();
    boardChanged();
}

void benmingCopyManager::boardChanged() {
    board->updateGeZiAttr();
    updateTask(false);
}

// ---- The guide of the first layer. It holds the waves back while it asks for something.

void benmingCopyManager::updateTask(bool isKillAll) {
    if (curTaskid == kLastWave && isKillAll) curTaskid = kDone;
    if (curTaskid == kFirstWave && isKillAll) curTaskid = kRaise, countdown.reset();
    if (curTaskid == kWorkers && board->count(UnitKind::Worker) >= 3) curTaskid = kArt;
    if (curTaskid == kArt && board->count(UnitKind::Art) >= 1) curTaskid = kMindArt;
    if (curTaskid == kMindArt && board->count(UnitKind::MindArt) >= 1) curTaskid = kFirstWave, countdown = kPause;
    if (curTaskid == kRaise && board->getGuideShengTongLV() >= 5) curTaskid = kLastWave, countdown = kPause;
    // Nothing is earned between waves: who has spent what the task needs may go on without it.
    if (curTaskid != 0 && !bStartBoci && !countdown && sun < kDearestStep) countdown = kFirstPause;
}

std::string benmingCopyManager::taskText() const {
    const auto number = [this](UnitKind::Role role) { return std::to_string(board->count(role)); };
    switch (curTaskid) {
        case kWorkers: return "招募3个灵石工（" + number(UnitKind::Worker) + "/3）";
        case kArt: return "招募1名神通修士（" + number(UnitKind::Art) + "/1）";
        case kMindArt: return "招募一名心法修士（" + number(UnitKind::MindArt) + "/1）";
        case kFirstWave: return "抵御第一波怪物";
        case kRaise: return "提升神通等级（" + std::to_string(board->getGuideShengTongLV()) + "/5）";
        case kLastWave: return "抵御猛烈妖兽潮";
        case kDone: return "演示关卡全部完成";
        default: return "";
    }
}
