#include "battle/hero/ShenBinSkill.h"
#include "battle/skills/HeroHit.h"
#include "battle/skills/Homing.h"
#include "battle/skills/Permutation.h"
#include "battle/skills/simpleAreButtleControll.h"
#include "battle/weapon_skills/DivineArt.h"
#include "config/C.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Strides.h"
#include "engine/object/Tween.h"

// The main weapons that the battle screen's button lets loose. Which has which script: hero/shenBinSkills.cpp.
namespace {

class Weapon : public Component, public IShenBinSkill {
public:
    static constexpr int rank = Rank::Skills;
    void DeploySkill(const ShenBinCast& given) override { cast.emplace(given), begin(); }

protected:
    std::optional<ShenBinCast> cast;   // the one that runs, or the last

    virtual void begin() = 0;          // the weapon is let loose
    static charStatus& hero() { return *game.fightCtrl->chinfo; }
    void follow(Vec2 lift = {}) { object().setPosition(hero().object().position() + lift); }
    // At once, then at every interval of the cast.
    void everyInterval(std::function<void()> action) { repeat("Timer", 0, float(cast->buttleInterval) / 1000, std::move(action)); }

    // The row's bullet, below the weapon's object, for so many seconds; 0: as long as that is there.
    Object& make(float degrees = 0, float seconds = 0) {
        Object& bullet = DivineArt::hang(cast->row.buttlePre, object(), degrees);
        if (seconds > 0) FactroyManager::Despawn(bullet, seconds);
        return bullet;
    }

    simpleButtleControll& arm(Object& bullet, int64_t hate) const {    // hate: damage of a hit
        simpleButtleControll& hit = bullet.need<simpleButtleControll>();
        hit.throughNumbber = 9999;
        hit.hate = hate;
        hit.shenBinSkillInfo = &cast->row;
        return hit;
    }

    // For 107 and 109. The damage of 109 holds the hero's bonus already: it counts twice.
    int64_t withHerosAttack() const { return hero().getHate() + toLong((float(hero().getAttackAtton()) / 100 + 1) * float(cast->hate)); }
};

// ---- Swords ----------------------------------------------------------------------------------------------------------

class Circling : public Weapon {
    void step() override { follow({0, 1}), DivineArt::spin(object(), float(cast->buttleSpeed)); }
};

// 101 and 106: the blades of its template circle the hero.
class SkillBaGuaShenBin : public Circling {
    void begin() override {
        object().eachBelow<simpleButtleControll>([this](simpleButtleControll& blade) { arm(blade.object(), cast->hate); });
    }
    void hidden() override { lastQuaternion = object().angle(); }      // the next ring begins there; the wheel of 107 leaves it as it is
};
class SkillBaGuaShenBin2 : public SkillBaGuaShenBin {};                // 106 goes by this name

// 107: a wheel that sheds swords to all sides.
class SkillBaGuaShenBin107 : public Circling {
    void begin() override {
        everyInterval([this] {
            for (int i = 0; i < cast->buttleNum; ++i) {
                Object& petal = make(float(Global::RDInt(0, 360)), 2);
                petal.need<BulletMove>().speed = 6;
                arm(petal, withHerosAttack());
            }
        });
    }
};

// 108: fifty swords that wander and make enemies bleed.
class SkillShenBin108 : public Weapon {
    void begin() override {
        for (int i = 0; i < 50; ++i) {
            Object& sword = make(float(Global::RDInt(-90, 90)));
            simpleButtleControll& hit = arm(sword, cast->hate);
            hit.buff = BUFF::LIUXUE;
            sword.need<trace108>().init(object());
        }
    }
};

// 109, the sword demon: it is there for the whole battle. It rests behind the hero for 3 s, rises and strikes one enemy, again and again.
class SkillShenBin109 : public Weapon {
    Ref<Object> bulletObj;
    bool resting = true;
    Task hunt;                         // strike() under way

    void begin() override {
        bulletObj = make();
        simpleButtleControll& hit = arm(*bulletObj, withHerosAttack());
        hit.shenBinSkillInfo = nullptr;                // so a critical hit does no more, and the damage list lacks it
        hit.buff = BUFF::JIANMO_DEBUFF;
        hit.callback = [this] { callback(); };
        callback();
    }

    void callback() {                  // it has struck, or found nobody there
        bulletObj->need<trace109>().binit = false;
        bulletObj->need<Collider>().enable(false);
        bulletObj->setLocalPosition({});
        bulletObj->setAngle(-90);
        resting = true;
        hunt.stop();
        hunt = strike();
    }

    Task strike() {
        co_await seconds(3);
        resting = false;
        Targets near;
        while (near.empty()) {
            moveYTo(*bulletObj, 2, 0.5f);
            co_await seconds(0.52f);
            near = Helper::findTargetCircle(object(), 6);
        }
        bulletObj->need<Collider>().enable(true);
        bulletObj->need<trace109>().init(near[0], [this] { callback(); });
    }

    // Behind the hero while it rests, else always to his left.
    void step() override { follow({resting && !game.fightCtrl->getPlayerIsRight() ? 1.f : -1.f, 1}); }
};

// 114: seven stars about the hero shoot at what is in front of him.
class ShenBin8001 : public Weapon {
    void begin() override {
        for (const float angle : Permutation::BulletPermutation360Data(7, 360, false)) make(angle).moveAlong(2.5f);
        repeat("volley", 0.1f, 0.1f, [this] {
            const List<Ref<Object>> ahead = Helper::findTargetByDir(object(), 8, DivineArt::walking(), 70);
            for (int i = 0; i < object().childCount(); ++i) {
                const Vec2 from = object().child(i)->position();
                Object& arrow = DivineArt::show("bullet_shenbing114_2", from, 1.2f);
                arrow.setRight(ahead.empty() ? from - object().position() : ahead[i % ahead.count()]->position() - from);
                arrow.need<BulletMove>().speed = 30;
                arm(arrow, cast->hate);
            }
        });
    }

    void step() override { follow({0, 1}); }
};

// 105: knives where the hero walks.
class SkillFeiDaoShenBin : public Weapon {
    void begin() override {
        everyInterval([this] {
            Object& knife = make(DivineArt::walking().degrees(), 2.6f);
            knife.setPosition(hero().object().position() + Global::aside());
            knife.need<BulletMove>().speed = float(cast->buttleSpeed) / 1000;  // given in thousandths of a unit a second
            arm(knife, cast->hate);
        });
    }
};

// 123: 36 swords close in on where the hero stood. Who presses the button again is brought back there.
class shenBing123 : public Weapon {
    List<Ref<Object>> listHuiCheng;    // those still on their way

    void begin() override {
        for (const float angle : Permutation::BulletPermutation360Data(36, 360, false)) {
            Object& sword = DivineArt::show("bullet_shenbing123", object().position() + Vec2::towards(angle) * float(Global::RDInt(20, 25)));
            sword.setAngle(angle + 180);
            sword.need<BulletMoveJiaSuDu>().setSpeed(20);
            arm(sword, cast->hate);
            listHuiCheng.add(sword);
        }
    }

    // A sword is gone when it has reached the middle.
    void step() override {
        std::erase_if(listHuiCheng, [this](const Ref<Object>& sword) {
            return (object().position() - sword->position()).dot(sword->right()) < 0.5f && (FactroyManager::Despawn(sword), true);
        });
    }

    void endSkill(bool byHand) override {
        if (byHand) hero().object().setPosition(object().position());
        for (const Ref<Object>& sword : std::exchange(listHuiCheng, {})) FactroyManager::Despawn(sword);
    }
};

// ---- Strikes and areas -----------------------------------------------------------------------------------------------

// 102: thunder anywhere in view.
class SkillShanDianShenBin : public Weapon {
    void begin() override {
        everyInterval([this] {
            Object& strike = make(0, 2.6f);
            strike.setPosition(Helper::randInScreen());
            arm(strike, cast->hate);
            strikeBetween(strike, 0.4f, 0.5f);
        });
    }
};

// 104: lava bursts under the hero.
class SkillYongYanShuShenBin : public Weapon {
    void begin() override {
        everyInterval([this] {
            follow();
            Object& lava = make(0, 1);
            lava.setLocalScale(2);
            arm(lava, cast->hate);
            strikeBetween(lava, 0, 0.3f);
        });
    }
};

// Something that goes with the hero.
class AboutHero : public Weapon {
protected:
    void step() override { follow(); }

    void spread(int buff, float scale = 1) {           // a zone that lays that buff
        Object& area = make();
        area.setLocalScale(scale);
        simpleAreButtleControll& zone = area.need<simpleAreButtleControll>();
        zone.hate = cast->hate;
        zone.buff = buff;
        zone.radiusLen = scale * zone.baseRadiusLen;
        zone.shenBinSkillInfo = &cast->row;
    }
};

// 110: frost far and wide; the camera draws back for it.
class shenBing110 : public AboutHero {
    virtual int buff() const { return BUFF::BINGSHUANG; }

    void begin() override {
        game.fightCtrl->setCameraDistance(game.fightCtrl->usualDistance + 1, 0.2f);
        spread(buff());
    }

    void endSkill(bool) override {     // also called as the scene closes
        if (game.fightCtrl && game.fightCtrl->running()) game.fightCtrl->setCameraDistance(game.fightCtrl->usualDistance, 0.1f);
    }
};

// 113: the same with poison.
class shenBing113 : public shenBing110 {
    int buff() const override { return BUFF::ZHONGDU; }
};

// 111: dew that heals after half a second, and then for a while.
class shenBing111 : public AboutHero {
    void begin() override {
        make(0, 3);
        after(0.5f, [this] {
            if (cast->attrval > 0) hero().buffManager->addBuff(BUFF::ZHILIAO, 0, 0, {}, {}, cast->attrval);
            hero().heal(0.15f * float(hero().getMaxHp()));
            hero().freshHPSlider();
        });
    }
};

// 112: a lamp whose light sets on fire; its touch itself does only the template's damage, next to none.
class shenBing112 : public AboutHero {
    void begin() override {
        simpleButtleControll& hit = make().need<simpleButtleControll>();
        hit.shenBinSkillInfo = &cast->row;
        hit.buff = BUFF::ZHUOSHAO;
    }
};

// 115 and 119: a cover in which enemies grow weak. Weapon 115 widens both.
class shenBing115 : public AboutHero {
    void begin() override { spread(BUFF::YINGRUO, 1 + shenBinCtrl::effect1(115) / 100); }
};
class shenBing119 : public shenBing115 {};

// 88002, the formation of hero 8989: a field of swords goes with him, and every 6 s lightning falls.
class shenBinWuJingJianZhi : public IPlayerSkill {
    static constexpr int kLightning = 13;              // skill
    Ref<Object> skillYuJianShuPo;      // the last lightning

    Task DeploySkill() override {
        shoot();
        repeat("lightning", 3, 6, [this] {
            endCast(skillYuJianShuPo);
            if (IPlayerSkill* lightning = castFrom("SK88002_lightning", kLightning, object().position())) skillYuJianShuPo = lightning->object();
        });
        co_return;
    }

    void step() override { follow({0, 0.8f}); }
};
const Roster roster{{.ids = {88002}, .script = script<shenBinWuJingJianZhi>}};

// ---- What is seen of a weapon ----------------------------------------------------------------------------------------

// Keeps its object at the hero.
class SkillShenBinGuangHuan : public Component {
public:
    float offsetY = 0;                 // units above his feet
    FIELDS(offsetY)

    void lateFrame() override {
        if (const charStatus* hero = fightHero()) Strides::follow(object(), hero->object(), {0, offsetY});
    }
};

// The weapon itself, afloat beside the hero. It shoots up and is away while its skill runs.
class shenbinArmatureAnimtion : public Component {
public:
    Ref<Object> armature;
    FIELDS(armature)
    static void messages(auto&& on) {
        on("standAnim", &shenbinArmatureAnimtion::standAnim);
        on("attackAnim", &shenbinArmatureAnimtion::attackAnim);
        on("endAnim", &shenbinArmatureAnimtion::endAnim);
    }

private:
    static constexpr float kFlight = 0.3f;             // s
    float height = 0;                  // at rest, units above its object

    void made() override { height = armature->localPosition().y; }
    void standAnim() { moveYTo(*armature, height + 0.3f, 1).ease(Ease::InOutSine).loops(-1); }

    void attackAnim() {
        moveYTo(*armature, height + 6, kFlight).ease(Ease::InBack);
        once([this] { armature->activate(false); });
    }

    void endAnim() {
        armature->activate(true);
        moveYTo(*armature, height, kFlight);
        once([this] { standAnim(); });
    }

    // Forgets what was to come, and does this after the flight.
    void once(std::function<void()> afterFlight) { cancelAll(), stopTasks(), after(kFlight, std::move(afterFlight)); }
};

const Registered<SkillBaGuaShenBin> weapon101("SkillBaGuaShenBin");
const Registered<SkillShanDianShenBin> weapon102("SkillShanDianShenBin");
const Registered<SkillYongYanShuShenBin> weapon104("SkillYongYanShuShenBin");
const Registered<SkillFeiDaoShenBin> weapon105("SkillFeiDaoShenBin");
const Registered<SkillBaGuaShenBin2> weapon106("SkillBaGuaShenBin2");
const Registered<SkillBaGuaShenBin107> weapon107("SkillBaGuaShenBin107");
const Registered<SkillShenBin108> weapon108("SkillShenBin108");
const Registered<SkillShenBin109> weapon109("SkillShenBin109");
const Registered<shenBing110> weapon110("shenBing110");
const Registered<shenBing111> weapon111("shenBing111");
const Registered<shenBing112> weapon112("shenBing112");
const Registered<shenBing113> weapon113("shenBing113");
const Registered<ShenBin8001> weapon114("ShenBin8001");
const Registered<shenBing115> weapon115("shenBing115");
const Registered<shenBing119> weapon119("shenBing119");
const Registered<shenBing123> weapon123("shenBing123");
const Registered<SkillShenBinGuangHuan> follower("SkillShenBinGuangHuan");
const Registered<shenbinArmatureAnimtion> avatar("shenbinArmatureAnimtion");

}  // namespace
