#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacteMotor.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/FightState.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SwordRing.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/widgets/Dialogs.h"

// The hero's own skill, fired by hand: each hero's button does something else. The number behind a function is its hero.

constexpr float kNever = 1200000;      // s, a cooldown longer than any battle

static FightCtrl& fight() { return *game.fightCtrl; }
static CharacterArmatureAnimtion& body(const charStatus& hero) { return *hero.characteAnimation; }

// ---- What a press does -------------------------------------------------------------------------------------------

// The hero gives his life and has it back at once: this counts as no death, and only his stance and his bar follow later.
static void sacrifice(FightTopUI& hud, charStatus& hero) {  // 8995
    constexpr int kMost = 27, kStacks = 15;            // uses in a battle; stacks that one brings
    constexpr float kStandsAfter = 1.2f;               // s
    if (fightState.heroKillSelfTimes >= kMost) return hud.heroSkillCD = kNever, showTips("只能自杀27次");
    ++fightState.heroKillSelfTimes;
    for (int i = 0; i < kStacks; ++i) hero.buffManager->addBuff(BUFF::DAO8995HERO, 0, 0, {}, {});
    hero.HP = float(hero.getMaxHp());
    hero.after(kStandsAfter, [&hero] {
        body(hero).PlayeAnimtion3("stand", Figure::kStored);
        hero.freshHPSlider();
    });
}

static void turnSpiritEater(FightTopUI& hud, charStatus& hero) {  // 18
    hero.isHero18BianSheng = !hero.isHero18BianSheng;
    hud.heroSkillIcon->setPicture(hero.isHero18BianSheng ? "btn_skill_hero_18_2" : "btn_skill_hero_18");
    if (hero.isHero18BianSheng) {
        hud.changeForm("bianshen");
        fightState.lastHero18StartbianShen = float(gameClock.flyTimes);
    } else {
        hero.buffManager->clearBuff(BUFF::SHILINGZHISHANG);
        fightState.lastHero18StartbianShen = fightState.lastHero18BianShenTick = 0;
        if (fight().haveFeiJian) body(hero).yujianAnimation();
        else body(hero).StandAnimation();
    }
    hud.heroSkillCD = 30;
}

static void turnNineteen(FightTopUI& hud, charStatus& hero) {  // 19
    constexpr int kFormSkill = 40202;
    hero.isHero19BianSheng = !hero.isHero19BianSheng;
    hero.sksys->killRuningSkill(kFormSkill);
    hud.changeForm(hero.isHero19BianSheng ? "change1" : "change2");
}

static void turnTwenty(FightTopUI& hud, charStatus& hero) {  // 20
    hero.isHero20BianSheng = !hero.isHero20BianSheng;
    fightState.lastHero20BianShenTick = float(gameClock.flyTimes);
    hud.changeForm(hero.isHero20BianSheng ? "change" : "changeB");
    fight().chMotor->CheckDropItemFullScreen();        // all experience in sight flies to him
}

// The hero darts ahead, out of the player's hands, and not out of the map.
static void dash(charStatus& hero, float distance, float seconds, std::function<void()> then) {
    CharacterArmatureAnimtion& shown = body(hero);
    shown.RemoveDBEventListener();                     // it would bring back his stance after one pass
    shown.PlayeAnimtion2("skill", Figure::kStored);
    Vec2 target = hero.object().position() + fight().getPlayerMoveDir() * distance;
    if (battleField.map) {
        const Vec2 low = battleField.map->low(), high = battleField.map->high();
        target = {clamp(target.x, low.x, high.x), clamp(target.y, low.y, high.y)};
    }
    const Ref<CharacterInput> input = hero.object().get<CharacterInput>();
    if (input) input->isAllowControl = false;
    moveTo(hero.object(), target, seconds).ease(Ease::Linear).then([&hero, input, then = std::move(then)] {
        if (input) input->isAllowControl = true;
        body(hero).setUnLockAnimtion();
        then();
    });
}

static void callSwordsBack(const charStatus& hero) {
    constexpr int kPlantedSwords = 7701;
    const List<skillDo>* casts = hero.sksys->getSkillDoing(kPlantedSwords);
    if (!casts) return;
    const List<skillDo> running = *casts;
    for (const skillDo& cast : running)
        if (cast.skillPre) cast.skillPre->send("FlyBack");  // an error of one ends only that one's call
}

static void dashAndCallSwords(FightTopUI&, charStatus& hero) {  // 6
    constexpr float kHaste = 2.2f;
    hero.closeDamgeBox();
    dash(hero, 7, 0.5f, [&hero] {
        hero.showDamgeBox();
        if (Figure* figure = body(hero).armatureComponent.get()) figure->timeScale = 1;
        body(hero).PlayeAnimtion2(fight().haveFeiJian ? "yujian" : "stand", Figure::kStored);
        callSwordsBack(hero);
    });
    body(hero).setLockAnimtion(0.56f);
    if (Figure* figure = body(hero).armatureComponent.get()) figure->timeScale = kHaste;
}

// A thing at the hero's waist that goes where the hero goes.
static Object* atWaist(Object* made, const charStatus& hero, float scale = 1) {
    if (!made) return nullptr;
    made->moveTo(&hero.object(), Object::Keep::Local);
    made->setLocalPosition({0, 1});
    made->setLocalScale(scale);
    return made;
}

static int64_t strikeDamage(const charStatus& hero) {
    constexpr int kByRealm[] = {80, 112, 192, 400, 928, 2400, 6720, 20800};
    const int realm = clamp((game.lv - 1) / 10, 0, int(std::size(kByRealm)) - 1);
    const float more = std::min(float(hero.getAddAttr(AttrType::HERO7_SKILL_ADDRATE)) / 100, 5.0f);
    return toLong(double(float(kByRealm[realm]) * (1 + more)));
}

// Unlike hero 6 he can be hit on his way, but loses nothing. An equipment's immunity has the same flag, and ends with the dash.
static void dashAndStrike(FightTopUI&, charStatus& hero) {  // 7
    if (Object* strike = atWaist(FactroyManager::CreactSkill("skill_hero5", {}, 0, true), hero, 1.3f)) {
        strike->setRight(fight().getPlayerMoveDir());
        if (simpleButtleControll* hits = strike->get<simpleButtleControll>()) {
            hits->skillCfg = nullptr;
            hits->throughNumbber = 9999;
            hits->critical = hero.getCritical();
            hits->isHero7SKill = true;
            hits->hate = strikeDamage(hero);
        }
        FactroyManager::Despawn(strike, 0.5f);
    }
    dash(hero, 4, 0.3f, [&hero] {
        fightState.buff57Start = false;
        body(hero).PlayeAnimtion2("stand", Figure::kStored);   // also where he flies on his sword
    });
    body(hero).setLockAnimtion(0.28f);
    fightState.buff57Start = true;
}

// The ring throws enemies back, and takes a share of their hit points (Gift::Noon): both are rules for hits of its skill, whatever
// its damage.
static void ring(FightTopUI&, charStatus& hero) {  // 10
    Object* ring = atWaist(FactroyManager::CreactSkillBullet("mingzuo_10_1", {}, 0, true), hero, 1.5f);
    if (!ring) return;
    if (simpleButtleControll* hits = ring->get<simpleButtleControll>()) {
        hits->skillCfg = SD::skillInfo_Dic.find(50001);
        hits->hate = hits->critical = 0;
        hits->throughNumbber = 9999;
        if (gift(Gift::BloodAura)) {
            for (const int buff : {BUFF::BINGSHUANG, BUFF::ZHUOSHAO, BUFF::LIUXUE, BUFF::ZHONGDU}) hits->listBuffRand.add(buff);
            hits->randBuffTimes = 1;
        }
    }
    if (const Ref<Collider> circle = ring->get<Collider>()) {
        circle->enable(true);
        hero.after(0.5f, [circle, use = Ref<Object>(ring)] { if (use.sameUse()) circle->enable(false); });
    }
    FactroyManager::Despawn(ring, 2);
}

static void changeStance(FightTopUI&, charStatus& hero) {  // 11
    constexpr int kBlades = 6002;
    hero.hero11StatusIsA = !hero.hero11StatusIsA;
    body(hero).StandAnimation();
    if (hero.hero11StatusIsA) return;
    IPlayerSkill* script = castFrom("shenBin6002", kBlades, hero.object().position());
    if (!script) return;
    const Ref<Object> blades = atWaist(&script->object(), hero);
    hero.after(10, [blades] { if (blades.sameUse()) Helper::clearSkillButtle(*blades); });
    FactroyManager::Despawn(blades, 10.2f);
}

static void flyingSwords(FightTopUI&, charStatus& hero) {  // 1
    constexpr int kSwords = 40910;
    fightState.skill40910KillNumberCD = 0;
    const skillConfig& row = SD::skillInfo_Dic.at(kSwords);
    Object* swords = atWaist(FactroyManager::CreactSkill(row.skillPre, {}, 0, true), hero);
    if (!swords) return;
    if (IPlayerSkill* script = scriptOn(*swords, kSwords)) script->DeploySkill(row);
    FactroyManager::Despawn(swords, 3);
}

static void fireSwords(FightTopUI&, charStatus& hero) {  // those that circle the hero
    for (const SkillRef<GuardSwords>* swords : {&hero.shentong110, &hero.shentong4010140})
        if (*swords) swords->object().send("sendSkill");
}

static void slam(FightTopUI&, charStatus& hero) {  // 8783
    constexpr float kScale = 7, kShown = 6.5f;         // of the blow, and of its picture within it
    constexpr float kBetweenHits = 2.4f;               // s, divided by the hero's number of shots
    const skillConfig& row = SD::skillInfo_Dic.at(40906);
    Object* crash = FactroyManager::CreactSkillBullet("skill_boss_changyou_jumpcrash_2", hero.object().position() + Vec2{0, 1}, 0, true);
    if (!crash) return;
    BulletSetting::setBullet(*crash, row);
    crash->setLocalScale(kScale);
    if (simpleAreButtleControll* zone = crash->get<simpleAreButtleControll>())
        zone->checktick = kBetweenHits / float(std::max(1, hero.getBallisticNum()));
    if (Figure* figure = crash->getBelow<Figure>()) {
        figure->object().activate(true);
        figure->play("boom", 1);
        if (&figure->object() != crash) figure->object().setLocalScale(kShown);
    }
    fight().SkillShakeScreen(0.1f);
    FactroyManager::Despawn(crash, 2.5f);
}

// ---- Which hero has which -----------------------------------------------------------------------------------------

namespace {

struct HeroButton {
    int hero;                          // 0: any
    float cooldown;                    // s, from the battle's start or the last press; a press may set another one
    const char* icon;
    void (*press)(FightTopUI& hud, charStatus& hero);
};
constexpr HeroButton kButtons[] = {
    {8995, 0, "btn_skill_hero_8995", sacrifice},      {6, 10, "btn_skill_hero_6", dashAndCallSwords},
    {7, 3, "btn_skill_hero_7", dashAndStrike},        {10, 20, "btn_skill_hero_10", ring},
    {11, 20, "btn_skill_hero_11", changeStance},      {18, 0, "btn_skill_hero_18", turnSpiritEater},
    {19, 10, "btn_skill_hero_19", turnNineteen},      {20, 30, "btn_skill_hero_20_change", turnTwenty},
    {1, 15, "btn_skill_hero_1", flyingSwords},
};
constexpr HeroButton kSwords{0, kNever, "img_skill_shentong_40101", fireSwords};  // ready when they are gathered
constexpr HeroButton kSlam{8783, 60, "img_hero_mingzuo_h8783_7", slam};

const HeroButton* buttonOf(int hero) {
    for (const HeroButton& one : kButtons)
        if (one.hero == hero) return &one;
    if (holdsSwords(*fight().chinfo)) return &kSwords;
    return gift(Gift::Slam) ? &kSlam : nullptr;
}

}  // namespace

void FightTopUI::showHeroSKill() {
    if (gift(Gift::Annihilates)) btnHero20FullKill->object().activate(true);
    const int hero = game.curHero->id;
    const HeroButton* button = buttonOf(hero);
    btnHeroSkill1->object().activate(button);
    if (!button) return;
    heroSkillCD = button->cooldown;
    heroSkillIcon->setPicture(button->icon);
    keepsChoice(*togAutoHeroSkill, "autoHeroSkill" + std::to_string(hero));  // of each hero: the other form of 18 burns his life away
    if (hero == 1) togAutoHeroSkill->set(true);        // his is on at the start of every battle
    if (!gift(Gift::Rebirth)) return;
    hero18MingZuo6->object().activate(true);
    hero18MingZuo6->setPicture("btn_skill_hero_18_3");
    hero18MingZuo6->object().getBelow<Text>()->set("可复活");
}

bool FightTopUI::startHeroButton() {
    if (!btnHeroSkill1->object().active() || buttonOf(game.curHero->id) != &kSwords) return false;
    lastStartHeroSkillTick = -10 * kNever;             // longer ago than that
    return true;
}

void FightTopUI::pressHeroSkill() {
    if (fight().chinfo->isDefeated) return;            // in co-op he lies there until he may return
    heroSkillPowerProgressImage->fill = 0;
    heroSkillOK->object().activate(false);
    heroSkillIcon->object().getOrAdd<Group>().alpha = 0.5f;
    btnHeroSkill1->pressable = false;
    lastStartHeroSkillTick = flytimes;
    if (const HeroButton* button = buttonOf(game.curHero->id)) button->press(*this, *fight().chinfo);
}

// ---- A change of form ---------------------------------------------------------------------------------------------

void FightTopUI::changeForm(const char* animation) {
    CharacterArmatureAnimtion& shown = body(*fight().chinfo);
    shown.RemoveDBEventListener();
    if (!shown.has(animation)) return onBianShengEnd();
    shown.armatureComponent->complete.listen(*this, "form", [this](const std::string&) { onBianShengEnd(); });
    shown.PlayeAnimtion2(animation, 1);
}

void FightTopUI::onBianShengEnd() {
    CharacterArmatureAnimtion& shown = body(*fight().chinfo);
    if (shown.armatureComponent) shown.armatureComponent->complete.drop(*this, "form");
    shown.RemoveDBEventListener();
    if (fight().haveFeiJian) shown.yujianAnimation();
    else shown.StandAnimation();
}
