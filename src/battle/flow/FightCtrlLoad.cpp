#include "battle/flow/HeroLight.h"
#include "battle/flow/Lessons.h"
#include "battle/flow/ScrollMap.h"
#include "battle/flow/Waves.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "config/C.h"
#include "config/SD.h"
#include "config/StageType.h"
#include "core/SceneController.h"
#include "core/effects/Elements.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"
#include "state/service/StageRules.h"

// From the opening of the scene "Main" until hero, map and templates are ready.

void FightCtrl::made() {
    SD::InitConfig();
    scrollMap = object().get<ScrollMap>();
    battleField = {};
    Time::setScale(1);
    game.isFightStop = false;
    game.fightCtrl = this;
    Pictures::inBackground(true);
    if (Pictures::mayLag) prepareEffects();
}

void FightCtrl::destroyed() {
    battleField = {};
    Pictures::inBackground(false);
}

void FightCtrl::started() {
    if (game.selectHeroAB) game.selectHeroAB.unload();  // the hero's screens; the way home opens it again
    if (!SD::stage_Dic.has(game.selectStageID)) return giveUp("没有这个关卡");
    Log::debug("开始加载战斗");
    buildWaves();
    loadAB();
}

void FightCtrl::giveUp(const std::string& why) {
    constexpr float kTimeToRead = 1.5f;
    Log::error("the fight on stage " + std::to_string(game.selectStageID) + " can't begin: " + why);
    Pictures::inBackground(false);     // the loading screen gives way to the tip
    showTips(why);
    after(kTimeToRead, [] { SceneController::GoToSceneByName("Stage"); });  // leaveBattle would forget a battle that is paid for
}

// The endless tower, and a stage without waves of its own, go from minute to minute, counted from 1.
void FightCtrl::buildWaves() {
    listallWave.clear();
    listWaveing.clear();
    const auto add = [this](std::string_view waves, int minute, double HPAtton, int speedAtton, int hateAtton) {
        if (waves.empty()) return;
        for (const std::string& one : text::split(waves, ',')) listallWave.add(wave(one, minute, HPAtton, speedAtton, hateAtton));
    };
    const stage& row = curStage();
    if (!game.isInfiModel && !row.wave.empty()) return add(row.wave, 0, row.HPAtton, row.speedAtton, row.hateAtton);
    for (const auto& [id, part] : SD::stage_infi_Dic)
        if (part.stage == row.id) add(part.wave, part.time - 1, part.HPAtton, part.speedAtton, part.hateAtton);
}

// ---- Bundles -------------------------------------------------------------------------------------------------------

// A monster with several templates keeps one look for the whole battle.
static void drawLooks() {
    for (auto [id, monster] : SD::monster_Dic) {
        const List<std::string> looks = text::split(monster.monsterPre, ',');
        monster.curMonsterPre = looks[Global::RDInt(0, looks.count() - 1)];
    }
}

// The bundles come one after the other, hero and map as soon as theirs is there. They stay open for the next battles.
Task FightCtrl::loadAB() {
    struct Part {
        const char* path;
        Bundle GameRuning::*kept;
    };
    static constexpr Part kParts[] = {
        {C::AB_UI_FIGHT, &GameRuning::fightUIAB}, {C::AB_MONSTER, &GameRuning::monsterAB}, {C::AB_FIGHTMAP, &GameRuning::fightMapAB},
        {C::AB_SKILL, &GameRuning::skillAB}, {C::AB_BULLET, &GameRuning::bulletAB},
    };
    constexpr float kMoment = 0.01f, kFade = 0.2f;     // hero and map come in calls of their own: an error there is told below

    drawLooks();
    for (const Part& part : kParts) {
        if (!(game.*part.kept)) {
            const Bundle bundle = Bundle::open(part.path);
            if (!co_await bundle.loading()) co_return giveUp("战斗资源加载失败");
            game.*part.kept = bundle;
            if (part.kept == &GameRuning::skillAB) addLog("skillAB AB ok");
            if (part.kept == &GameRuning::bulletAB) addLog("bulletAB AB ok");
        }
        if (part.kept == &GameRuning::fightUIAB) topUI->loadUIAssert();
        if (part.kept == &GameRuning::monsterAB) after(kMoment, [this] { initHero(); });
        if (part.kept == &GameRuning::fightMapAB) after(kMoment, [this] { initFightMap(); });
    }
    loadFightMustResource();
    topUI->object().activate(true);
    topUI->object().getOrAdd<Group>().alpha = 0.1f;
    co_await fadeTo(topUI->object(), 1, kFade);
    if (!initHeroed || !initMap) co_return giveUp("战斗加载失败");
    if (tellsHowToPlay(*this)) {
        topUI->gameObjInfo->activate(true);
        topUI->gameObjYaoGan->activate(true);
    }
    while (Pictures::lagging()) co_await nextFrame();  // behind the loading screen
    Pictures::inBackground(false);
    initAB = true;
    Log::debug("战场ab包加载完成");
}

// ---- What the first seconds need, made ahead -----------------------------------------------------------------------

// The monster that a wave makes one by one, in a ring or in a square; 0 for the other patterns.
static int monsterOf(const stage_wave& row) {
    if (row.spec == 3) return Helper::wholeOf(row.enemy);
    return row.spec <= 1 ? Helper::wholeOf(text::split(row.enemy, ':')[0]) : 0;
}

static void addMonster(List<fightResource>& list, const std::string& waveid, int count) {
    const std::optional<int64_t> id = text::whole(waveid);
    const stage_wave* row = id ? SD::stage_wave_Dic.find(int(*id)) : nullptr;
    if (!row) return Log::error("****waveid不存在:" + waveid);
    const int monster = monsterOf(*row);
    if (monster < 1) return;
    if (const monsterInfo* info = SD::monster_Dic.find(monster)) list.add({PoolTargetType::monster, info->curMonsterPre, count});
    else Log::error("****waveid:" + waveid + "怪物id:" + std::to_string(monster) + "不存在");
}

// About as many as the first minutes need at once.
static List<fightResource> mustHave(const FightCtrl& fight) {
    using enum PoolTargetType;
    List<fightResource> list = {
        {UI, "FightNum", 300}, {UI, "FightNumBuff", 30}, {skillBullet, "tx_fight_hit", 50}, {UI, "itemDrop", 2000},
        {Skill, "tx_fight_item_red_1", 2}, {Skill, "tx_fight_item_red_2", 2},
        {Skill, "tx_fight_item_caoyao_1", 2},
    };
    addMonster(list, "20000", 50);
    list.add({monster, "monster_5_Armature", 40});     // though no row has this template
    if (const int boss = fight.curStage().bosswave; boss > 0) addMonster(list, std::to_string(boss), 1);
    for (const Shared<wave>& coming : fight.listallWave)
        for (const std::string& waveid : coming->listWave) addMonster(list, waveid, 1);
    list.add({skillBullet, "yongyanshu_1", 1});
    list.add({skillBullet, "caifengjian", 3});
    if (game.selectStageID == kFirstBattle) list.add({Skill, "HorizontalSkill_HuoFeng", 1});
    list.add({Skill, "SKFUHUO", 1});
    return list;
}

Task FightCtrl::loadFightMustResource() {
    const Ref<Object> speed = &topUI->btnSpeed->object();
    speed->activate(false);                            // until the pools are full
    const List<fightResource> list = mustHave(*this);
    for (const fightResource& one : list) {
        FactroyManager::InitPrefabsPoollNumber(one.pooltype, one.strPreName, one.num);
        co_await nextFrame();
    }
    Log::debug("战场必须资源加载完成");
    speed->activate(curStage().type != StageType::Herbs);  // the herb valley has one speed
}

Task FightCtrl::createMonsterPrePool(std::string monsterPre, int initCount) {
    createMonsterPrePooling = true;
    for (int ready = 1; ready <= initCount; ++ready) {
        FactroyManager::InitPrefabsPoollNumber(PoolTargetType::monster, monsterPre, ready);
        co_await nextFrame();
    }
    createMonsterPrePooling = false;
}

// ---- Another stage within the scene: a scripted one, no fight begins there ------------------------------------------

void FightCtrl::gotoStage(int stageid) {
    inited = initMap = initAB = false;
    game.selectStageID = stageid;
    listWaveing.clear();
    playerLight->enable(false);
    topUI->object().activate(false);
    chinfo->hideBloodSlider();
    GameObjectPool::instance->setAllGameObjectUnActive();  // the map that lies there, and who stands on it
    scrollMap->resetCurMap();
    initFightMap();
    stopTasks();
    player->setPosition({15, 9});                      // above the actors: the scene moves it down to them, and the view with it
    cv->object().setPosition(player->position());      // at once: around the old place there is no ground any more
    setCVFollow(player, 0.5f);                         // it rests for so long first
    cv->size = C::DefCameraDistance;
    player->activate(false);
    if (stageid == C::START_OPENING_1) playPrologue();
}
