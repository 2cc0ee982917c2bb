#include "battle/companions/NpcStatus.h"
#include "battle/flow/ResultWindow.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Story.h"
#include "core/Music.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "engine/draw/Camera.h"
#include "modes/rooms/RoomRules.h"
#include "modes/rooms/RoomThings.h"
#include "sect/disciples/npcCtrl.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"

// A run through the room dungeon, as the battle's controller leads it: rooms, meetings with disciples, and its end.

using namespace dungeon;
using namespace rooms;

namespace {

constexpr int kChallenge = 1400, kVictory = 1500, kDefeat = 1600;      // dialogues
enum Find { kOfBoss = 2, kOfDisciple };                                // zldg_reward::type

// Holds a dialogue. `then` hears the step on which it ended, and which option was picked last, from 0; -1: none was. Without an
// event it runs at once, with 0 and -1.
void talk(int event, const Shared<npcInfo>& npc, std::function<void(int story, int option)> then) {
    fight().curSelectTalkId = 0;
    fight().curSelectTalkIndex = -1;
    showJuQing(event, hud().object().parent(), [then] { then(fight().curSelectTalkId, fight().curSelectTalkIndex); }, npc);
}

// Adds one to what a disciple remembers, and saves.
void count(int& times) { ++times, saveNpcData(true); }
void holdSkills(bool held) { fight().chSkillSys->setBeenSkill(held); }
bool inGatheringRoom() { return fight().curZldgStage && fight().curZldgStage->type == kGathering; }
// Whether the room holds no other enemies while the hero meets a disciple.
bool meetsInQuiet() { return fight().curNpcStartType == kWhenCleared || inGatheringRoom(); }

// The ring in which the hero gathers.
void dropRange() { FactroyManager::Despawn(std::exchange(fight().zldg_getrange, nullptr)); }

// The room is done: the hero may gather and go on.
void openRoom(bool gathers = true) {
    FightCtrl& run = fight();
    holdSkills(true);
    run.showSelectArea(true);          // the button that leads on
    if (!gathers || run.zldg_getrange) return;
    run.zldg_getrange = FactroyManager::CreactSkillBullet("zldg_getrange", heroPlace() + Vec2{0, 1}, 0, true);
    run.zldg_getrange->moveTo(run.player.get());
    run.zldg_getrange->setLocalScale(gatheringReach(run));
}

void changeMap(const std::string& name) {
    FightCtrl& run = fight();
    FactroyManager::Despawn(run.curtilescent->object());
    Object* map = FactroyManager::CreactBattleRoomPrefab(name);
    if (!map) throw Failure("there is no map " + name);
    map->moveTo(&run.object());
    run.lstMapName = name;
    run.curtilescent = map->need<TileScene>();
    run.curtilescent->Init();
    run.tilemap = run.curtilescent->tilemap;
    run.oggBGM->StartOggBGM(run.curtilescent->music);
    if (run.curtilescent->spawnPoint) run.player->setPosition(run.curtilescent->spawnPoint->position());
    run.isNoRangeMap = false;
    run.setCameraConfiner(*run.curtilescent->polygonCollider);
    run.cv->size = C::DefCameraDistance;
}

void startWaves(const zldg_stage& room) {
    FightCtrl& run = fight();
    run.listWaveing.clear();
    run.listallWave.clear();
    run.lastEnterZldgMapTick = run.flyTimes;
    if (room.type != kFight || room.wave.empty()) return;
    for (const std::string& spec : text::split(room.wave, ',')) run.listallWave.add(wave(spec, run.flyTimes, room.HPAtton, room.speedAtton, room.hateAtton));
    holdSkills(false);
}

void stockShop() {
    constexpr int kStands = 5;
    FightCtrl& run = fight();
    const bool onMap = run.isZLDG_ZLS();
    const List<int> goods = onMap ? offerEndlessGoods() : offerGoods(run.curDamageVal);
    const auto stand = [&](int i) -> Object& { return nodeBelow(run.curtilescent->object(), "img_zldg_shangdian_dizuo_" + std::to_string(i + 1)); };
    for (int i = 0; i < kStands; ++i) {
        Helper::RemoveAllChildrenPool(stand(i));
        Object* good = i < goods.count() ? Helper::addPrefabitem("shopItem", stand(i)) : nullptr;
        if (!good) continue;
        good->setLocalPosition({0, 1});
        good->need<zldgShopItem>().Init((onMap ? SD::zls_shop_dic : SD::zldg_shop_dic).at(goods[i]));
    }
    run.mmnvLang = FactroyManager::CreactMonsterPrefab("monster_mmnvlang", stand(0).position() - Vec2{0, 5});
    run.mmnvLang->need<zldgMMNvLang>().Init();
}

void sendAway(Ref<NpcStatus>& unit) {
    if (unit.sameUse()) unit->leaveMap();
    unit = nullptr;
}

// The disciple is gone; a gate that she held is free again.
void endMeeting() {
    FightCtrl& run = fight();
    sendAway(run.fightNpcStatus);
    run.curNpc = {};
    if (run.curNpcStartType != kAtTheGate) return;
    if (hud().gateObj) hud().gateObj->activate(true);
    run.chSkillSys->removeAllSkills();
    openRoom(false);
}

// The disciple comes as an enemy, and begins without `enemyhp` percent of her hit points.
void beginDuel(const story& row) {
    FightCtrl& run = fight();
    const Ref<NpcStatus> foe = run.fightNpcStatus = run.freshNpc(run.curNpc, heroPlace().x + 2, heroPlace().y, 0, true, false);
    if (foe && row.enemyhp > 0) foe->HP = std::max(1.0, foe->HP - std::trunc(foe->MAXHP * row.enemyhp / 100));
    count(run.curNpc->fightTimesInZLDG);
    holdSkills(false);
}

void dropFinds(Find type, Vec2 at) {
    const zldg_reward* row = fight().getZLDGReward(type);
    for (int i = 0; row && i < row->hp; ++i)           // here `hp` is the number of finds
        if (const std::optional<ItemInfo> find = drawFind(*row)) {
            fight().curWarnVal += float(row->warnper);
            throwItem(*find, at, at + Helper::GetRandomInCircle(float(Global::RDInt(1, 2))), 0.8f, true);
        }
}

void getUp(float HP) {
    hero().HP = HP;
    hero().isDefeated = false;
    hero().freshHPSlider();
    hero().characteAnimation->PlayeAnimtion3("stand", -1);
    hero().characteAnimation->StandAnimation();        // as his form stands
}

// The fallen hero stands up with so many times his full hit points.
void spare(float share) {
    getUp(std::max(hero().HP, 0.0f) + float(hero().getMaxHp()) * share);
    endMeeting();
    if (meetsInQuiet() || fight().getIsZLDGAllMosterBeenKilled()) openRoom(fight().curNpcStartType != kAtTheGate);
}

// The last guard of the endless map has fallen: the climb is won, and a look at the room soon tells of it.
bool isGateTaken() {
    const FightCtrl& run = fight();
    const bool isGate = run.isZLDG_ZLS() && run.CurZLSStagePointId == kBossPoint && !run.isZLSWuJingModel;
    return isGate && run.listallWave.empty() && run.listWaveing.empty() && run.listGenerateList.empty() && run.isAllEnEmyDie();
}

// A point of the endless map is cleared.
void clearPoint() {
    FightCtrl& run = fight();
    if (run.CurZLSStagePointId != kBossPoint) return run.dicZLSFightMapNum.set(run.CurZLSStagePointId, 1), openRoom();
    if (!run.isZLSWuJingModel) return holdSkills(true), run.onEndZldg(true);
    showTips("已撑过 " + std::to_string(++run.ZLSWujingModelLiveBoCi) + " 波");
    startWaves(SD::zls_stage_dic.at(kEndlessRoom));
}

void clearRoom() {
    FightCtrl& run = fight();
    run.chSkillSys->removeAllSkills();
    if (run.isZLDG_ZLS()) return clearPoint();         // the room stays uncleared: the endless waves come again in it
    run.curNpcStartType2Done = true;
    if (run.curNpc && run.curNpcStartType == kWhenCleared) return talk(run.curNpcEventId, run.curNpc, [](int story, int) { fight().dealZLDGNpcTalk(story); });
    if (run.curNpc && run.helpNpcStatus) {             // the friend takes leave: the step on which she joined names that dialogue
        const story* joined = SD::story_dic.find(run.CurLastNpcStroyId);
        talk(joined ? joined->nextevent : 0, run.curNpc, [](int, int) { sendAway(fight().helpNpcStatus); });
    }
    openRoom();
}

}  // namespace

// ---- Rooms ---------------------------------------------------------------------------------------------------------

void FightCtrl::startRooms() {
    constexpr int kMayAppear = 5, kSteps = 15;         // disciples; sandals, of which each room takes a pair
    if (npcCtrl::getNormalNPCNum() < npcCtrl::MAXNPC_NUM) npcCtrl::createNpc(game.lv, 0);  // a new face to meet
    curZldgNpcList = npcCtrl::getRandNpcList(kMayAppear);
    dicZldgItems = {{kSandals, kSteps}};
    topUI->freshZLDGBeiBao();
    topUI->showselectZldgArea();
}

void FightCtrl::enterZldg(const zldg_stage& room, const Shared<npcInfo>& npc, int starttype, int eventid) {
    ++curZLDGBuShu;
    curNpcStartType2Done = stageType2NpcDone = false;
    curNpc = npc, curNpcStartType = starttype, curNpcEventId = eventid;
    curZldgStage = &room;
    curAreaWarnVal = 0, curSteal = 0;
    topUI->txtZlDGStageName->set(room.stageName);
    topUI->txtLeftMonsterNumber->set("0");
    changeMap(room.mapPre);
    showSelectArea(false);
    dropRange();
    sendAway(helpNpcStatus);
    FactroyManager::Despawn(std::exchange(mmnvLang, nullptr));
    startWaves(room);
    switch (room.type) {
        case kShop: return stockShop(), openRoom(false);
        case kExit: return openRoom(false);
        case kHushed: return chSkillSys->removeAllSkills(), holdSkills(true);
        case kStatue: return;          // it speaks when he touches it
    }
    if (room.type == kGathering && !npc) openRoom();
    if (!npc || starttype != kOnEntering) return;
    stageType2NpcDone = true;          // she doesn't say it twice
    talk(eventid, npc, [this, eventid](int story, int) {
        CurLastNpcStroyId = story;
        eventid == kChallenge ? dealZLDGNpcTalk1400(story) : dealZLDGNpcTalk(story);
    });
}

void FightCtrl::checkRoom() {
    constexpr float kFirstLook = 2, kLooks = 0.5f;     // s after entering; s between two looks
    if (!curZldgStage) return;
    isWon = isGateTaken();
    if (flyTimes - lastCheckZldgNoMonster < kLooks) return;
    lastCheckZldgNoMonster = flyTimes;
    if (!getIsZLDGAllMosterBeenKilled() || flyTimes - lastEnterZldgMapTick < kFirstLook || chinfo->HP <= 0) return;
    if (curZldgStage->type == kFight && !curNpcStartType2Done) {
        lastEnterZldgMapTick = flyTimes;               // on the endless map, where the flag stays down, the next look is 2 s away
        clearRoom();
    } else if (inGatheringRoom() && !std::exchange(stageType2NpcDone, true)) {
        chSkillSys->removeAllSkills();
        if (curNpc) talk(curNpcEventId, curNpc, [this](int story, int) { dealZLDGNpcTalk(story); });
    }
}

// ---- Disciples -----------------------------------------------------------------------------------------------------

void FightCtrl::dealZLDGNpcTalk(int storyId) {
    static const story plain;
    const story& row = SD::story_dic.get(storyId, plain);      // a talk that ends nowhere still opens the room
    if (!row.dggiveitem.empty()) {
        addZldgItem(row.dggiveitem);
        for (const ItemInfo& item : Helper::AnalyzeReward(row.dggiveitem)) topUI->listAllGetItemInZLDG.add(item);
        topUI->freshZLDGBeiBao();
    }
    curSteal = row.steal;
    if (row.gonextstage == 1) return topUI->showselectZldgArea();
    if (row.fight == 1) return beginDuel(row);
    if (row.join == 1) {
        helpNpcStatus = freshNpc(curNpc, heroPlace().x, heroPlace().y, 0, false, false);      // a friend
        return count(curNpc->togterMosterInZLDG);
    }
    if (meetsInQuiet()) openRoom();
}

// A challenge leads to a fight or to nothing.
void FightCtrl::dealZLDGNpcTalk1400(int storyId) {
    if (const story* row = SD::story_dic.find(storyId); row && row->fight == 1) beginDuel(*row);
}

void FightCtrl::onNPCDieInZLDG(NpcStatus& unit) {
    enum { kLetGo, kRob, kKill };      // the options of that dialogue, in their order
    if (!curNpc || &unit != fightNpcStatus.get()) return;      // a summoned creature, or a friend
    fightNpcStatus = nullptr;
    talk(kVictory, curNpc, [this, npc = curNpc, at = unit.object().position()](int, int option) {
        const bool kills = option == kKill, robs = option == kRob;
        count(kills ? npc->killTimes : robs ? npc->suoYaoTimes : npc->fangguoTimes);
        const int event = npcCtrl::getEventinZLDG(*npc, kills ? npcCtrl::killNpc : robs ? npcCtrl::suoyaoNpcItem : npcCtrl::fangGuoNpc);
        talk(event, npc, [=, this](int, int) {
            if (kills || robs) dropFinds(kOfDisciple, at);
            if (kills) npcCtrl::removeNpc(npc), curZldgNpcList.remove(npc);
            endMeeting();
        });
    });
    if (meetsInQuiet()) openRoom();
}

void FightCtrl::onCharDieInZLDG(bool inDuel) {
    enum { kBeg, kAskToDie };          // the options of that dialogue, in their order
    const bool sheStands = fightNpcStatus.sameUse() && fightNpcStatus->HP > 0;
    if (isGateTaken() || (inDuel && !sheStands)) return getUp(1);      // the guard, or she, fell after him
    chinfo->isDefeated = true;         // until he is spared
    if (!curNpc || !sheStands) return onEndZldg(false);
    count(curNpc->killPlayerInZLDG);
    talk(kDefeat, curNpc, [this, npc = curNpc](int, int option) {
        if (option != kBeg && option != kAskToDie) return onEndZldg(false);
        const bool begs = option == kBeg;
        count(begs ? npc->fangGuoPlayerTimes : npc->killPlayerTimes);
        const int event = npcCtrl::getEventinZLDG(*npc, begs ? npcCtrl::playerQiuRaoToNpc : npcCtrl::playerQiuSiToNpc);
        talk(event, npc, [=, this](int last, int) {
            const story* row = SD::story_dic.find(last);
            if (row ? row->die == 1 : !begs) return onEndZldg(false);     // without a talk he gets what he asked for: life or death
            if (begs) halveBag(dicZldgItems), topUI->freshZLDGBeiBao();
            spare(event > 0 ? 1 / 3.33f : 1 / 0.33f);  // 0.3 times after a talk, 3 times without one
        });
    });
}

// ---- Spoils and the end --------------------------------------------------------------------------------------------

const zldg_reward* FightCtrl::getZLDGReward(int type) const {
    for (const auto& [id, row] : SD::zldg_reward_dic)
        if (row.type == type && row.warnrate == curDamageVal) return &row;
    return nullptr;
}

void FightCtrl::dropNpc(NpcStatus& npc) { dropFinds(kOfDisciple, npc.object().position()); }

void FightCtrl::onBossDieInZlDG(monsterStatus& monster) {
    topUI->closeBossSlider();          // the run goes on
    if (!isZLDG_ZLS()) dropFinds(kOfBoss, monster.object().position());
}

void FightCtrl::saveZLDGItem() { bringHome(carriedOut(*this)); }

void FightCtrl::onEndZldg(bool bwin) {
    if (!result.empty()) return;       // a run is paid once
    result = bwin ? "won" : "lost";
    forgetBattle();
    if (bwin && !isZLDG_ZLS()) saveZLDGItem();
    Object* window = ZLDGWinUI.get();
    if (isZLDG_ZLS()) window = &addCell(isZLSWuJingModel ? "zlsLeaveWuJingPanel" : "zlsLeavePanel", *topUI->object().parent());
    if (!window) return;
    window->activate(true);
    window->need<ResultWindow>().open({.isWin = bwin});
}
