#include "battle/flow/FightCtrl.h"
#include "battle/flow/HeroLight.h"
#include "battle/flow/ScrollMap.h"
#include "battle/flow/TileScene.h"
#include "battle/flow/Waves.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Bosses.h"
#include "config/C.h"
#include "config/StageType.h"
#include "core/Music.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Figure.h"

// The battle's map, and what it remembers about the fight.

static bool isAny(int value, std::initializer_list<int> some) { return std::find(some.begin(), some.end(), value) != some.end(); }

void FightCtrl::initFightMap() {
    using namespace StageType;
    const stage& row = curStage();
    Log::debug("开始加载地图 selectStageID" + std::to_string(row.id));
    lstMapName = game.isInfiModel ? "map6" : row.mapPre;   // the endless tower is fought on stage 1, but has a map of its own
    constexpr int kCopies = 5;         // maps without end lay one beside the other; most others have them ready, too
    FactroyManager::InitPrefabsPoollNumber(PoolTargetType::fightMap, lstMapName, isAny(row.type, {Herbs, GuildBoss}) ? 0 : kCopies);
    Object* map = FactroyManager::CreactBattleRoomPrefab(lstMapName);
    if (!map) throw Failure("there is no map " + lstMapName);
    map->moveTo(&object());
    curtilescent = &map->need<TileScene>();
    curtilescent->Init();
    tilemap = curtilescent->tilemap;

    // The treasure's defence is not among the maps with an end: nothing holds its camera, or its drops, within the map.
    if (isAny(row.type, {BossMap, Rooms, Tower, Herbs, Trial, GuildBoss})) isNoRangeMap = false;
    if (row.type == BossMap)           // a part that only boss fights show, if the map has one
        if (Object* box = map->find("box")) box->activate(true);
    if (curtilescent->polygonCollider) setCameraConfiner(*curtilescent->polygonCollider);
    const bool scrolls = isAny(row.type, {Road, Guided});
    if (scrolls) oggBGM->StartOggBGM();
    else oggBGM->StartOggBGM(curtilescent->music);
    cv->size = usualDistance = curtilescent->DefCameraDistance > 0 ? curtilescent->DefCameraDistance : C::DefCameraDistance;
    if (curtilescent->playerLight > 0) playerLight->falloffIntensity = curtilescent->playerLight;
    if (scrolls) {
        scrollMap->enable(true);
        scrollMap->setCurMap({.x = 0, .y = 0, .width = row.mapW, .height = row.mapH, .mapPre = map});
    }
    initMap = true;
    Log::debug("地图加载完成");
}

// An actor of the opening scene: it neither moves nor fights. Without a template its place in the cast stays empty.
Object* FightCtrl::InitStartMonster(std::string_view monsterPrade, Vec2 pos, bool isRight) {
    Object* actor = FactroyManager::CreactMonsterPrefab(monsterPrade);
    listStartMonster.add(actor);
    if (!actor) {
        Log::error("怪物预制体找不到:" + std::string(monsterPrade));
        return nullptr;
    }
    actor->moveTo(&object());
    actor->setPosition(pos);
    if (monsterStatus* unit = actor->get<monsterStatus>()) {
        unit->initialSpeed = unit->maxSpeed = 0;
        unit->playerUnit = player;
        unit->monsterConfig = nullptr;
        unit->enable(false);
    }
    if (Figure* figure = actor->getBelow<Figure>()) figure->ticking = true;
    if (CharacterArmatureAnimtion* wrapper = actor->getBelow<CharacterArmatureAnimtion>()) {
        wrapper->PlayeAnimtion3("stand", -1);
        if (isRight) wrapper->LookatLeft();            // towards the others
    }
    return actor;
}

// ---- More waves ----------------------------------------------------------------------------------------------------

void FightCtrl::addMonsterWave(std::string_view waveIds, int HPAtton, int speedAtton, int hateAtton) {
    if (waveIds.empty()) return;
    for (const std::string& one : text::split(waveIds, ',')) listallWave.add(wave(one, 0, HPAtton, speedAtton, hateAtton));
}

void FightCtrl::addMonsterWave(int waveId, int HPAtton, int speedAtton, int hateAtton) {
    listallWave.add(wave(std::to_string(waveId), 0, HPAtton, speedAtton, hateAtton));
}

// ---- Boss ----------------------------------------------------------------------------------------------------------

void FightCtrl::AddBossBuffs(std::string_view strBuffs) {
    for (const int id : Helper::getSplitArray(strBuffs)) bossBuffDic.set(SD::bossBuffDic.at(id).type, id);
}

const bossBuff* FightCtrl::getBossBuff(int type) const {
    const int* id = bossBuffDic.find(type);
    return id ? &SD::bossBuffDic.at(*id) : nullptr;
}

// Each report tells all the damage since the fight began, so a lost one does no harm.
void FightCtrl::accrualReduceBOSSHPperSeconde(double reduceDamage) {
    if (!isNetWorkCopyMap()) return;
    reduceBossHP_PER_SECOND += reduceDamage;
    if (lastReduceBossHPPerSecondTick < 1) return;
    lastReduceBossHPPerSecondTick = 0;
    CoopRoom::current->sendBossReduceHp_netSync(reduceBossHP_PER_SECOND);
}
