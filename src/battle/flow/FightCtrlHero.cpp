#include "battle/companions/NpcSkillSystem.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/flow/Places.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/Growth.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Perks.h"
#include "config/Pets.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "core/FactroyManager.h"
#include "core/HeroFigure.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"
#include "state/EventRecord.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/BenMingCtrl.h"

// Makes the scene's hero object into the player's hero for this battle.

namespace {

constexpr int kWholeMap = 10000;       // reach for drops
constexpr int kGrown = 10;             // level of a pet
constexpr int kThunderDragon = 40501;  // a divine ability

int heroId() { return game.curHero->id; }

// ---- Looks

// In battles of the illusion realm the player has the body of another hero.
int shownHero() {
    constexpr int kOfIllusions = 8785;
    return isHuanJingBuff(game.copymapAttonHeroBuff) ? kOfIllusions : heroId();
}

// One template serves all heroes in the herb valley. What is seen is the hero's own figure there, too: dressHero puts it on.
std::string lookOf(int stageType) { return stageType == StageType::Herbs ? "Armature_hero1_1" : heroModelOf(shownHero()); }

const std::string& petLook() {
    const petRow& pet = SD::pet_Dic.at(game.petData.index);
    return pet.grownPre.empty() || getPetLv(game) < kGrown ? pet.petPre : pet.grownPre;
}

}  // namespace

// ---- Attributes

// Main attributes of the natal sword also raise another attribute by their own value, and some one more by a fixed amount.
void turnAttributes(HeroAttributes& hero) {
    struct Turn {
        AttrType from, to, alsoTo = AttrType::attack;
        int also = 0;
    };
    static const Turn turns[] = {
        {AttrType::ATTR_719947, AttrType::attack, AttrType::critical, 400},
        {AttrType::ATTR_719952, AttrType::attack, AttrType::attack, 888},
        {AttrType::ATTR_729947, AttrType::ATTR_3201, AttrType::ammorange, 400},
        {AttrType::ATTR_759947, AttrType::ATTR_729910, AttrType::defense, 400},
        {719910, AttrType::attack}, {739903, AttrType::attack}, {739933, AttrType::attack}, {749903, AttrType::attack}, {749904, AttrType::attack},
        {749920, AttrType::attack}, {749954, AttrType::attack}, {752501, AttrType::attack}, {759910, AttrType::attack},
    };
    for (const Turn& turn : turns)
        if (const int value = hero.getAddAttr(turn.from); value > 0) {
            hero.addAttr(turn.to, value);
            hero.addAttr(turn.alsoTo, turn.also);
        }
}

void addPetGifts(HeroAttributes& hero) {
    // A percent for each of its levels. The graph was built with as much: it counts twice.
    for (const int raised : {AttrType::MaxHP, AttrType::attack}) hero.addAttr(raised, getPetLv(game));
    const int pet = game.petData.index;
    // The dragon; the cat; two who fetch all drops.
    if (pet == 2) hero.addAttr(AttrType::ammonumber, 2);
    if (pet == 3) hero.addAttr(AttrType::getrange, 180);
    if (pet == 8 || pet == 10) {
        hero.addAttr(AttrType::getrange, kWholeMap);
        hero.addAttr(AttrType::ammonumber, pet == 8 ? 4 : 5);
    }
}

void addReach(HeroAttributes& hero) {
    if (getCurChengHaoId(game) == 5110) hero.addAttr(AttrType::getrange, 50);
    if (const int stone = game.danyaoSys.equipFushiId; stone == 107 || stone == 108) hero.addAttr(AttrType::getrange, kWholeMap);  // magnets
    if (BenMingCtrl::checkFeiJianMainAttr(719910)) hero.addAttr(AttrType::getrange, 300);  // its attack comes with turnAttributes
}

void addConstellationValues(HeroAttributes& hero) {
    if (gift(Gift::PicksUpAll)) hero.addAttr(AttrType::getrange, kWholeMap);
    if (gift(Gift::ThunderMastery)) {
        hero.addAttr(AttrType::ATTR_3201, 800);
        hero.addAttr(AttrType::ammorange, 100);
        hero.addAttr(AttrType::cooldown, 200);
    }
}

static void addConstellationStacks(charStatus& hero) {
    if (const int stacks = gift(Gift::SwordQiAtStart)) addStacks(*hero.buffManager, BUFF::JIANQI, stacks);
    if (gift(Gift::SwiftThunderAtStart)) addStacks(*hero.buffManager, BUFF::XUNLEI);
}

// ---- Skills --------------------------------------------------------------------------------------------------------

static const entries* perkOf(int skill) {
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.type == PerkKind::GivesSkill && perk.addSkill == skill) return &perk;
    return nullptr;
}

void FightCtrl::learn(int skill) {
    chSkillSys->AddSkill(skill);
    if (const entries* perk = perkOf(skill)) chinfo->addEntrie(perk->id);
}

void FightCtrl::learnMissing(int skill) {
    if (!chSkillSys->getHasSkill(skill)) learn(skill);
}

// The sect's divine abilities come by themselves to some heroes: all that are worn, or one by chance, which a fight draws once.
void FightCtrl::learnDivineAbilities() {
    const List<int> worn = game.zongMenData.dicEquipShentong.keys();
    int& drawn = fightState.drawnAbility;
    const auto learnOne = [&](const List<int>& some) {
        if (drawn < 0) drawn = some.empty() ? 0 : some[Global::RDInt(0, some.count() - 1)];
        if (drawn > 0) learn(drawn);
    };
    if (gift(Gift::LearnsThunderArt)) {
        List<int> thunder;
        for (const int id : worn)
            if (ShenTongCtrl::GetShenTongXi(SD::skillInfo_Dic.find(id)) == XI::LEI) thunder.add(id);
        learnOne(thunder.empty() ? worn : thunder);
    } else if (gift(Gift::LearnsOneArt)) {
        learnOne(worn);
    } else if (gift(Gift::LearnsAllArts)) {
        for (const int id : worn) learn(id);
        if (const int art = gift(Gift::LearnsArt)) learnMissing(art);
    } else if (ShenTongCtrl::hasEquipXinfa(41605)) {
        const bool comes = drawn >= 0 || Global::byChance(toInt(ShenTongCtrl::getEquipXinFaAtton(41605)));
        learnOne(comes ? worn : List<int>());
        fightState.youbeiwuhuanSkillId = perkOf(drawn) ? drawn : 0;    // it strikes harder, if it has a perk
    }
}

// ---- What is seen --------------------------------------------------------------------------------------------------

void FightCtrl::dressHero() {
    constexpr float kScale = 0.75f;
    Object* model = FactroyManager::CreactMonsterPrefab(lookOf(curStage().type));
    if (!model) return Log::error("人物龙骨预制体获取失败！！");
    model->moveTo(player->find("RoleParent"), Object::Keep::Local);
    model->setLocalPosition({});
    model->setLocalAngle(0);
    model->setLocalScale(kScale);
    heroModel = model;
    const int shown = shownHero();
    dressAsHero(*model->getBelow<Figure>(), shown, game.dicHeroSelectSkin.get(shown, 0));
    CharacterArmatureAnimtion* wrapper = player->getBelow<CharacterArmatureAnimtion>();
    if (!wrapper) return Log::error("动画获取失败！！");
    wrapper->armatureComponent = model->getBelow<Figure>();
    wrapper->enable(true);
    wrapper->StandAnimation();
}

void FightCtrl::hangUpBlood() {
    chinfo->bloodSlider = FollowBlood::hangUnder(*player, "green");
    if (chinfo->bloodSlider) chinfo->followBlood = chinfo->bloodSlider->object().get<FollowBlood>();
}

// ---- Who comes along -----------------------------------------------------------------------------------------------

void FightCtrl::callPet() {
    const int level = getPetLv(game), pet = game.petData.index;
    if (level <= 0) return;
    NpcStatus* unit = companionBeside(*chinfo, petLook(), -1.5f, 0);
    if (!unit) return;
    if (pet == 18 && level < kGrown) unit->object().setLocalScale(1);    // other companions are made smaller
    if (pet == 2 && level >= 6 && level < kGrown && unit->characteAnimation)
        unit->characteAnimation->PlayeAnimtion3("2", -1);      // a livelier stance
    if (pet == 1 && unit->object().get<NpcSkillSystem>()) unit->object().get<NpcSkillSystem>()->addSkills("777777");  // it gathers drops
    listAllFollowNpc.add(unit->object());
}

void FightCtrl::callDisciples() {                      // at most one has `isFight`
    const auto callFrom = [this](const List<Shared<npcInfo>>& disciples) {
        for (const Shared<npcInfo>& one : disciples)
            if (one->isFight) curFightNpc = freshFightNpc(one, player->position() + Vec2{2, 0});
    };
    callFrom(game.NPCData.listNpc);
    callFrom(game.NPCData.listNpcDongFu);
}

// ---- What the player's growth makes of it --------------------------------------------------------------------------

void growHero(FightCtrl& fight) {
    charStatus& hero = *fight.chinfo;
    hero.HPRecove = float(SD::break_Dic.at(game.lv).HPRecover) / 10;
    hero.hate = float(game.curHero->addAttack);
    const bool inValley = fight.curStage().type == StageType::Herbs;
    if (!inValley) hero.initXinFaNum();
    fightState.zhuangBeiTotalLv = 0;           // the graph counts the pieces
    hero.initAttrGraph();
    if (!inValley) turnAttributes(hero);       // after the graph, which builds the added attributes anew
    addPetGifts(hero);
    if (const int buff = std::exchange(game.copymapAttonHeroBuff, 0); buff > 0) {
        addStacks(*hero.buffManager, buff);
        if (isHuanJingBuff(buff)) hero.addAttr(AttrType::addMaxHP, getCurJingJieHuanJingBuff().addHp);
    }
    addConstellationValues(hero);
    addConstellationStacks(hero);
}

// ---- All of it, in this order ---------------------------------------------------------------------------------------

void FightCtrl::initHero() {
    ZhuangBeiBuffInfo::reset();
    takeUpLimits();
    Log::debug("开始加载角色");
    const int type = curStage().type;
    myPlayerPrefs::SetInt("selectHeroid", heroId());
    myPlayerPrefs::SetInt("selectSkillid", game.curSkill->id);
    chMotor = player->get<CharacteMotor>();
    chinfo = player->get<charStatus>();
    chSkillSys = player->get<simpleSkillSystem>();
    if (type == StageType::Defence) chSkillSys->bBeenSkill = true;      // only its units fight there
    charStatus& hero = *chinfo;
    dressHero();
    addLog("开始加载战斗场景!!!");
    addLog("创建主角血条!!!");
    hangUpBlood();

    addLog("设置主角属性以及技能!!!");
    growHero(*this);

    constexpr int kCenser = 21;
    if (type == StageType::Herbs) learn(kCenser);              // in place of the hero's own treasure
    else if (!gift(Gift::BladeSpirits)) learn(game.curSkill->id);  // who has the spirits gives up treasures
    if (gift(Gift::GooseSword)) chSkillSys->AddSkill(7701);    // no perk goes with it
    addReach(hero);
    learnDivineAbilities();
    if (hero.getAddAttr(AttrType::ATTR_729942) > 0) learnMissing(kThunderDragon);
    chSkillSys->AttonFuFaSkill();

    player->setPosition(heroStart(curStage()));
    callPet();
    callDisciples();
    constexpr int kTeachesDragon = 7101004;                    // an art of disciples
    if (curFightNpc && curFightNpc->thisNpc && curFightNpc->thisNpc->dicShenTong.has(kTeachesDragon)) learnMissing(kThunderDragon);
    if (isNetWorkCopyMap()) {
        netWorkPlayer->activate(true);
        CoopRoom::current->placeHeroes();
    }

    hero.MaxHP = hero.HP = float(hero.getMaxHp());
    hero.baseSpeed += float(game.curHero->addSpeed) / 10;
    fightState.dicBuffContiueTime.clear();             // durations that were asked for before all values were known
    hero.freshHPSlider();
    hero.initHP = hero.getMaxHp();
    initHeroed = true;
}
