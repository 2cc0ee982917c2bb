#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/flow/Places.h"
#include "battle/flow/StageMode.h"
#include "battle/flow/TileScene.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/Perks.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/HeroFigure.h"
#include "core/pure/Global.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Figure.h"
#include "state/Player.h"
#include "state/service/StageRules.h"

// The fight begins: once for each stage, when hero, map and templates are ready.

bool FightCtrl::onGuildQuest() const { return curStage().id >= 4000 && curStage().id <= 4009; }

void FightCtrl::startFight() {
    inited = true;                                     // an error below must not begin it again and again
    addLog("切换到战斗场景");
    fixCamra();
    if (game.fightData) {                              // a guild's fight: the experience of its first levels comes at once
        game.curFightExp = 0;
        for (const auto& [lv, row] : SD::fightlvup_Dic)
            if (lv <= game.fightData->initLevel) game.curFightExp += charStatus::getNeedExpToUpFightLv(lv);
        freshUI();
        if (onGuildQuest()) topUI->ShowGameTime();
    }
    game.bAutoSelectEntrie = false;
    std::erase_if(lstDelayAction, [](const DelayAction& one) { return !one.obj; });  // what stands on the map already keeps its actions
    ShenTongCtrl::reset();
    if (loadingPanel) loadingPanel->activate(false);
    if (game.selectStageID == C::START_OPENING_1) return gotoStage(C::START_OPENING_1);  // which plays the prologue
    if (curStage().type != StageType::Herbs) initZhengFa();
    callCompanions();
    useWeapons();
    if (restoreFight()) return;
    startNewFight();
}

void FightCtrl::callCompanions() {
    constexpr int kTalismanEnergy = 10;      // nothing goes by it so far
    charStatus& hero = *chinfo;
    constexpr int kMaidsMaster = 2, kTalismanMaster = 8;  // heroes
    const int id = game.curHero->id;
    if (id == kMaidsMaster) initShiNv();
    else if (gift(Gift::Maid)) init8766ShiNv();
    else
        for (int left = gift(Gift::EmbersAtStart); left > 0; --left) hero.buffManager->addBuff(BUFF::YEJI, 0, 0, {}, {});
    if (id != kTalismanMaster) return;
    if (IPlayerSkill* talisman = castFrom("SKBAGUAHERO8", 8001, player->position() + Vec2{0, 0.6f})) talisman->object().moveTo(player.get());
    hero.setMaxFuNeng(kTalismanEnergy);
}

// ---- Divine weapons ------------------------------------------------------------------------------------------------

// What is seen of a weapon that goes along with the hero.
static void standBeside(charStatus& hero, std::string_view avatar, float scale) {
    Object* made = FactroyManager::CreactMonsterPrefab(avatar);
    if (!made) return;
    made->moveTo(&hero.object(), Object::Keep::Local);
    made->setLocalPosition({});
    made->setLocalScale(scale);
    made->send("standAnim");
}

void FightCtrl::useWeapons() {
    using shenBinCtrl::hasEquipShenBin;
    charStatus& hero = *chinfo;
    if (shenBinCtrl::haveEquipShenBin(101)) {
        standBeside(hero, "JiuYouMingYanDao", 0.65f);
    } else if (shenBinCtrl::haveEquipShenBin(123)) {
        standBeside(hero, "sb123_1", 1);
        standBeside(hero, "sb123_2", 1);
    }
    topUI->showHeroSKill();
    shenBinCtrl::getShenBingList(listShenBingLv, dicShenBingAttr);  // hasEquipShenBin knows them from here on
    if (hasEquipShenBin(339)) learnMissing(40402);     // bamboo archers
    if (hasEquipShenBin(327) && hasEquipShenBin(324)) hero.addAttr(AttrType::attack, 150);  // a pair
    if (gift(Gift::Piercing)) hero.addAttr(AttrType::ammopass, 1);
    if (hasEquipShenBin(325)) hero.buffManager->addBuff(BUFF::XUNLEI, 0, 30, {}, {});  // for 30 s more than usual
    if (const int blades = gift(Gift::BladeSpirits)) addStacks(*hero.buffManager, BUFF::DAO8995HERO, blades);
    if (shenBinCtrl::haveShenBinType(1)) {             // 1: one that attacks
        // Since the player put them on, he may have changed his hero or lost a realm.
        if (shenBinCtrl::costShenShi() <= getShenShi(game)) topUI->showShenBinSkill();
        else showTips("神识不足，神兵无法装备");
    }
    if (shenBinCtrl::getEquipShenBinLv(109)) shenBinCtrl::DeployJianMo();  // the sword demon
}

// ---- A new fight ---------------------------------------------------------------------------------------------------

void FightCtrl::startNewFight() {
    onInitialize();
    openTalk([fight = Ref<FightCtrl>(this)] { fight->offerFirstPerks(); });
    if ((game.curcopymapid == 88001 || game.curcopymapid == 88002) && !game.isInfiModel) {
        selectUI->object().activate(false);            // these duels begin with five perks, in place of the star's one
        topUI->showNPCFightSelectEntries();
    }
    game.reduceBossHP = 0;
    Log::debug("主角与地图与AB加载完毕");
    if (game.curHero->id == 8989) showHero8090Armature();
    if (curStage().type == StageType::BossMap) startBossStage();
    else setUpMode();
}

// Talks lie beside the hud, and cover all of it.
static Object* talkRoot(const FightCtrl& fight) { return fight.topUI->object().parent(); }

void FightCtrl::openTalk(std::function<void()> then) {
    const stage& row = curStage();
    if (!game.isInfiModel && row.startEvent >= 1) showGuideTalk1(row.startEvent, std::move(then));
    else if (!game.isInfiModel && row.startStory >= 1) showNpcEvent({}, row.startStory, talkRoot(*this), std::move(then));
    else then();
}

// After the opening talk: a run through rooms begins; in other battles star 16 gives a perk before the first monster comes.
void FightCtrl::offerFirstPerks() {
    constexpr int kPerkOfStar = 16;
    constexpr int kInsteadOfPerk = 40904;              // a divine ability: who wears it is offered no perk
    const stage& row = curStage();
    if (row.type == StageType::Rooms) return startRooms();
    if (getGongFaValue(game, kPerkOfStar) < 1 || game.zongMenData.dicEquipShentong.has(kInsteadOfPerk)) return;
    if (game.curcopymapid == kDummies || row.type == StageType::Defence || row.type == StageType::GuildBoss) return;
    if (onGuildQuest() && !game.isInfiModel) return;
    selectUI->object().activate(true);
    selectUI->show(true);
}

// The hero's inner self has the hero's own looks, a shade darker.
static void meetOneself(FightCtrl& fight) {
    constexpr int kInnerSelf = 88805;
    constexpr Colour kShade{0.62f, 0.58f, 0.78f, 1};
    const Object& place = fight.curtilescent->spawnPoint ? *fight.curtilescent->spawnPoint : *fight.player;
    Object* self = fight.freshNPCMonsterOnPostion({}, kInnerSelf, place.position(), nullptr);
    if (!self) return;
    Figure& figure = *self->getBelow<Figure>();
    dressAsHero(figure, game.curHero->id, game.dicHeroSelectSkin.get(game.curHero->id, 0));
    figure.paint.tint = kShade;
}

void FightCtrl::onInitialize() {
    constexpr int kInnerSelfStage = 401, kThunderCloud = 112100102;
    struct Ascension {
        int stage, talk, afterFailure;                 // afterFailure: so much further on is the talk of who failed last time
    };
    static constexpr Ascension kAscensions[] = {{kInnerSelfStage, 4100001, 4000}, {402, 4110001, 3000}, {403, 4120001, 3000}};
    const int id = curStage().id;
    for (const Ascension& one : kAscensions) {
        if (one.stage != id) continue;
        if (id == kInnerSelfStage) meetOneself(*this);
        const int talk = one.talk + (game.danyaoSys.lastIsFailed ? one.afterFailure : 0);
        showNpcEvent({}, talk, talkRoot(*this), [fight = Ref<FightCtrl>(this), id] {
            if (id != kInnerSelfStage) return void(fight->freshMonsterOnPostion(nullptr, kThunderCloud, {-30, -30}, fight->player.get()));
            for (const char* name : {"tx_map_feisheng_s1_1", "tx_map_feisheng_s1_2"})
                if (Object* effect = FactroyManager::CreactSkillBullet(name, {}, 0, false)) effect->moveTo(&fight->curtilescent->object());
        });
    }
}

// ---- Bosses and modes ----------------------------------------------------------------------------------------------

static void dropExperience(Vec2 at) {
    if (Object* drop = FactroyManager::CreactUIPrefab("itemDrop", at)) drop->need<ItemDrop>().Init(dropType::exp);
}

// Some heroes find experience about them soon after the start. The number is asked then, as it may still change.
void FightCtrl::dropSoon(std::function<int()> count) {
    constexpr float kSoon = 3;
    after(kSoon, [this, count] {
        for (int i = 0; i < count(); ++i)
            dropExperience(player->position() + Vec2{float(Global::RDInt(-2, 2)), float(Global::RDInt(-2, 2))});
    });
}
static int experienceGift() { return game.fightCtrl->chinfo->getAddAttr(AttrType::ATTR_149); }  // orbs
static int experienceForBlades() { return 2350; }      // who has blade spirits in place of treasures

static void moveToStart(FightCtrl& fight) {
    if (const Ref<Object>& start = fight.curtilescent->spawnPoint) fight.player->setPosition(start->position());
}

// The map's own manager takes over. False: it has none.
static bool startManager(FightCtrl& fight) {
    StageMode* manager = fight.curtilescent->object().get<StageMode>();
    if (manager) manager->Init(game.fightSceneId);
    return manager;
}

void FightCtrl::startBossStage() {
    const stage& row = curStage();
    const monsterInfo* boss = SD::monster_Dic.find(row.bossid);
    const bool hiddenBar = boss && boss->disableBossHP == 1;
    if (!hiddenBar && row.bossTimeToFreshForType2Sec >= 1) {  // the boss comes later, unless it has no bar
        addDelayAction(float(row.bossTimeToFreshForType2Sec), [fight = Ref<FightCtrl>(this)] {
            fight->topUI->showBossSlider();
            fight->freshBossAndShowBossHP();
        });
        startManager(*this);
        moveToStart(*this);
        if (gift(Gift::BladeSpirits)) dropSoon(experienceForBlades);
        dropSoon(experienceGift);
        dropSoon(experienceGift);      // these stages give it twice
        return;
    }
    if (!hiddenBar) topUI->showBossSlider();
    switch (row.id) {
        case 9: case 90001: case 90002:                    // no boss stages have these numbers so far
            freshNPCMonsterOnPostion({}, row.bossid, bossStart(row), nullptr);
            if (experienceGift() >= 1) dropSoon(experienceGift);
            return;
        case 401: case 402: case 403: return setUpMode();  // onInitialize brings their foes
        case 88001: case 88104: freshNPCMonsterOnPostion({}, row.bossid, bossStart(row), nullptr); return;  // duels
        case 88002: freshMonsterOnPostion(nullptr, row.bossid, bossStart(row), player.get()); return;
    }
    freshBossAndShowBossHP();
    setUpMode();
}

void FightCtrl::setUpMode() {
    using namespace StageType;
    constexpr float kWideView = 10, kGuideSeconds = 60;
    const int type = curStage().type;
    if (type == Guided)
        for (int i = 0; i < 8; ++i) dropExperience(player->position() + Vec2{float(Global::RDInt(4, 7)), float(Global::RDInt(-2, 2))});
    if (gift(Gift::BladeSpirits)) dropSoon(experienceForBlades);
    if (experienceGift() >= 1) dropSoon(experienceGift);      // by what he has at the start
    if (type == Tower || type == Defence) moveToStart(*this);
    if (type == Trial) {
        freshBossAndShowBossHP();
        topUI->showBossSlider();
        AddBossBuffs(game.bossBuffs);
        if (bossGO) bossGO->need<monsterStatus>().InitializationComplete();  // some affixes tick
    }
    if (type < Tower || type == Trial) return;         // their maps have no manager
    if (!startManager(*this)) Log::error("the map of stage " + std::to_string(curStage().id) + " has no StageMode");
    else if (type == Herbs || type == GuildBoss) cv->size = usualDistance = kWideView;
    if (type == Tower) topUI->showEquipGuide(kGuideSeconds);
}
