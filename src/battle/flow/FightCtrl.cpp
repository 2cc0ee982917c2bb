#include "battle/flow/FightCtrl.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/HeroLight.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/FightState.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Heroes.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/Layers.h"
#include "core/Music.h"
#include "core/pure/Texts.h"
#include "engine/draw/Camera.h"
#include "state/Saves.h"
#include "state/service/BenMingCtrl.h"

static const Registered<FightCtrl> entry("FightCtrl");

// ---- Asking --------------------------------------------------------------------------------------------------------

const stage& FightCtrl::curStage() const {
    // The result of a first win moves selectStageID on to the next stage, and this with it: the fight is over, and the result keeps
    // its own row. After the road's last stage it names none: then the row of the stage fought stays.
    if (!stageRow || (stageRow->id != game.selectStageID && SD::stage_Dic.has(game.selectStageID))) stageRow = &SD::stage_Dic.at(game.selectStageID);
    return *stageRow;
}

bool FightCtrl::isNetWorkCopyMap() const { return CoopRoom::current && CoopRoom::current->bossStage() == game.selectStageID; }
bool FightCtrl::isDecided() const { return isWon && curStage().type != StageType::Defence; }
bool FightCtrl::isSpeedMode() const { return topUI && topUI->gameSpeed >= 2; }
bool FightCtrl::isHPRecove100ing() const { return game.curHero && game.curHero->id == 4; }
// Skills that find nobody aim where the hero walks. The units of the treasure's defence always face its wall.
Vec2 FightCtrl::getPlayerMoveDir() const { return benmingCopyScene ? Vec2{0, 1} : chMotor->movDir; }

bool FightCtrl::getPlayerIsRight() const { return player && player->need<CharacterArmatureAnimtion>().isRight; }

double FightCtrl::GetBossGoMaxHP() const { return bossGO ? bossGO->need<monsterStatus>().MAXHP : 0; }

static bool isEnemy(const Object& thing) { return thing.tag == "Enemy"; }

int FightCtrl::getEnemyLeftCount() const {
    int count = 0;
    object().eachChild([&](Object& child) { count += isEnemy(child); });
    return count;
}

bool FightCtrl::isAllEnEmyDie() const {
    bool allDead = true;
    object().eachChild([&](Object& child) {
        if (!isEnemy(child)) return;
        if (const monsterStatus* monster = child.get<monsterStatus>(); monster && monster->HP > 0) allDead = false;
        if (const NpcStatus* npc = child.get<NpcStatus>(); npc && npc->HP > 0) allDead = false;
    });
    return allDead;
}

// ---- Small ones ----------------------------------------------------------------------------------------------------

Task FightCtrl::DelayToInvoke(std::function<void()> action, float delaySeconds) {
    co_await seconds(delaySeconds);
    action();
}

void FightCtrl::checkPickDropItem() { freshUI(); }

void FightCtrl::addCharStatusHP(int hp) {
    chinfo->heal(float(hp));
    chinfo->freshHPSlider();
}

void FightCtrl::yujianLeft() {
    if (yujianObj) yujianObj->setLocalScale({-1, 1});
}
void FightCtrl::yujianRight() {
    if (yujianObj) yujianObj->setLocalScale(1);
}

void FightCtrl::freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanager, bool isFromNetSync) {
    if (topUI) topUI->freshBossHPSlider(val, hp, maxhp, bfmanager, isFromNetSync);
}

void FightCtrl::startQingTongZaiTask(Vec2 pos) {
    FactroyManager::Despawn(objQingTongZai);
    topUI->showQingTongZaiTask(pos);
}

// With one effect of equipment a kill raises the attack for a while; kills meanwhile add nothing.
void FightCtrl::addKill() {
    constexpr float kSeconds = 3;
    if (topUI) topUI->addKill();
    if (chinfo->zhuangbeiBuff.has(AttrType::E_OnKill_AddHate) && !fightState.isBuff70Got) {
        fightState.isBuff70Got = true;
        const int more = chinfo->getZhuangBeiAttr(AttrType::E_OnKill_AddHate);
        chinfo->addAttr(AttrType::attack, more);
        after(kSeconds, [this, more] {
            fightState.isBuff70Got = false;
            chinfo->reduceAttr(AttrType::attack, more);
        });
    }
    if (chinfo->fabaoExSys) chinfo->fabaoExSys->addKillMonster();
}

void addLog(std::string_view line) {
    if (!game.fightCtrl || !game.fightCtrl->topUI) return;
    game.listLog.add(Helper::getFromFenAndMiao(toInt(game.fightCtrl->topUI->flytimes)) + " " + std::string(line));
}

// ---- The end -------------------------------------------------------------------------------------------------------

// Templates of battles that the next one may not need: their pools are emptied as a battle ends. Of those that aren't named here idle
// objects stay, which costs only memory.
constexpr const char* kSkillsOfOneFight[] = {
    "tx_fight_zhuangbei_quality1", "tx_fight_zhuangbei_quality2", "tx_fight_zhuangbei_quality3", "tx_fight_zhuangbei_quality4",
    "tx_fight_item_red_1", "tx_fight_item_red_2", "tx_fight_item_caoyao_1", "SKBAGUAHERO8", "shenBin40202",
    "shenBin40201", "shenBin40908", "shenBin40907", "shenBin6002", "skill40910",
};
constexpr const char* kBulletsOfOneFight[] = {
    "bullet_40202", "bullet_40201", "fanghuzhao", "bullet_40301", "bullet_40301_2", "mingzuo_7_2_1", "mingzuo_10_1", "mingzuo_11_2_2",
    "bullet_40302", "bullet_403022", "bullet_40302_NPC", "buff_bingshuang", "buff_bingdong", "longbox", "longzhua", "longbox2", "longzhua2",
    "bullet_41403", "mingzuo_14_2", "mingzuo_14_5", "longbox3", "longzhua3", "bullet_403023", "longbox4", "longzhua4", "bullet_403024",
    "mingzuo_13_2_1_2", "mingzuo_13_2_2_2", "mingzuo_13_2_3_2", "mingzuo_13_2_4_2", "mingzuo_13_2_1_3", "mingzuo_13_2_2_3",
    "mingzuo_13_2_3_3", "mingzuo_13_2_4_3", "mingzuo_13_7_2", "bullet_shenbing120", "bullet_shenbing121", "bullet_monster_8888001_1",
    "bullet_monster_8888001_2", "bullet_monster_8888001_3", "bullet_monster_8888001_4", "bullet_shenbing122", "zldg_getrange", "lang40901",
    "lang40901_2", "tx_zldg_findanything_1", "tx_zldg_findanything_2", "tx_zldg_findanything_3", "tx_zldg_findanything_4",
    "tx_zldg_findanything_5", "bullet_461003_1", "bullet_461001_1", "bullet_461003_2", "bullet_monster_3003", "bullet_monster_3004_1",
    "bullet_monster_3005", "bullet_monster_3002", "bullet_monster_3007", "bullet_monster_3001_1", "bullet_monster_3001_2", "bullet_40907",
    "bullet_40908", "bullet_shenbing123", "bullet_monster_20018_2", "bullet_monster_20019_3", "buff_43603", "buff_36", "bullet_40604_1",
    "bullet_40604_2", "bullet_40604_3", "bullet_601305", "bullet_601305_2", "bullet_601306", "bullet_601306_2", "bullet_601306_2_alpha",
    "bullet_42201", "bullet_42301", "bullet_42401_2", "bullet_40910", "bullet_40910_2", "bullet_40910_3", "bullet_shenbing115",
    "tx_fight_getexp",
};

// By the fragments that give the sword its shape and its colour.
std::string FightCtrl::swordTemplate() {
    const Dict<int, Shared<benMingSuiPian>>& fragments = BenMingCtrl::getFeiJian(game.benMingData.equipOnlyid)->dicSuiPian;
    return SD::benmingfabao_appear.at(fragments.at(4)->swordappear).pre + "_" + std::to_string(fragments.at(3)->swordappear);
}

// Fallen members of a group went to the pool's root without being the pool's own: no clearing by name finds them.
static void clearStrays() {
    GameObjectPool::instance->object().find("Pools")->eachChild([](Object& thing) { if (!thing.shelf) thing.destroy(); });
}

// Bullets that hang on a cast would still hang there at its next use, in the next battle.
static void takeBackShots(GameObjectPool& pool) {
    List<Object*> shots;
    pool.eachPool([&](const std::string& name, int) {
        for (Object* thing : pool.FindActiveObject(name))
            if (thing->layer == On::PlayerSkill || thing->layer == On::EnemySkill) shots.add(thing);
    });
    for (Object* shot : shots) pool.CollectObject(shot);
}

void FightCtrl::clearOnFightEnd() {
    constexpr int kDropsKept = 50;
    game.isFightStop = true;           // some frames pass until the scene is gone: nothing new may begin
    lstDelayAction.clear();            // an action that still waits would look for a map that is gone;
    if (chinfo) chinfo->cancelAll();   // so would the timers of a hero who has fallen
    GameObjectPool& pool = *GameObjectPool::instance;
    pool.Clear(PoolTargetType::fightMap);
    pool.Clear(PoolTargetType::monster);
    clearStrays();
    pool.ClearAndLeft("itemDrop", kDropsKept);
    takeBackShots(pool);
    pool.setAllGameObjectUnActive();
    pool.Clear(PoolTargetType::UI);
    for (const char* name : kSkillsOfOneFight) pool.Clear(PoolTargetType::Skill, name);
    for (const char* name : kBulletsOfOneFight) pool.Clear(PoolTargetType::skillBullet, name);
    if (game.benMingData.equipOnlyid > 0) pool.Clear(PoolTargetType::skillBullet, swordTemplate());
    for (auto [name, coolDown] : game.dicCoolDown)     // what an attribute does now and then is ready for the next battle
        if (name.find("ATTR_") != std::string::npos) coolDown.lastTick = 0;
    fightState.dicJueDoing.clear();    // home shows the hero's values: nothing hastens him there
    game.fightData.reset();
    game.guildData.reset();
    game.isFightStop = true;           // an open talk has let the battle go on as it closed
}
