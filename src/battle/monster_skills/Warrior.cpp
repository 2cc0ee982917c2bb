#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monster_skills/Thrown.h"
#include "battle/skills/MovePWX.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Figure.h"

static bool isHero(const Touch& touch) { return touch.object().name() == "Player"; }
static BuffManager& heroBuffs() { return *game.fightCtrl->chinfo->buffManager; }

// On a boss with a second shape: the same figure in another skin. Each life begins in the first.
class SecondShape : public Component {
public:
    std::string coat;                  // the second skin
    FIELDS(coat)

    void change() { figure().skin = coat; }
    void made() override { first = figure().skin; }
    void shown() override {
        change();                      // loads its pictures now, not in the middle of the fight
        figure().prepare(figure().figure);
        figure().skin = first;
    }

private:
    Figure& figure() const { return *object().getBelow<Figure>(); }
    std::string first;                 // skin
};

class WarriorSkill : public BossSkill {
protected:
    // In his second shape the warrior's animations have "_X" in their names. A cast keeps to the shape in which it began.
    void noteShape() { isBianshen = unit().buffStacks(BUFF::HUSHEN) > 0; }
    std::string shaped(std::string name, std::string_view end = {}) const { return name + (isBianshen ? "_X" : "") + std::string(end); }

private:
    bool isBianshen = false;
};

// ---- Charges with a shadow behind ----------------------------------------------------------------------------------------

constexpr float kShadow = 2;           // width of the shadow's lane, units
constexpr float kAims = 1.1f;          // s that the warrior and his shadow aim, each

// The shadow: it dashes along the same line a little later.
class bullet_monster_chongfeng : public Thrown {
public:
    Task ReadyXuli(Vec2 Dir, float chongfengDistance, float chongfengTime) {
        Figure& figure = object().need<Figure>();
        object().need<Collider>().enable(false);
        figure.flipX = Dir.x <= 0;
        co_await figure.play("s1_2_2_fs", 1);

        const Ref<Object> lane = carry("boss_warn_1", Dir);
        lane->need<DangerMark>().fillLane({chongfengDistance + kShadow / 2, kShadow}, kAims);
        figure.play("s1_a_fs", 1);
        co_await seconds(kAims);

        lane->moveTo(nullptr);         // it stays there as the shadow leaves
        MonsterSkill::giveBack(lane, chongfengTime);
        carry("boss_zhanshi_s1_1", Dir);
        figure.play("s1_b_fs");
        object().need<Collider>().enable(true);
        co_await moveTo(object(), object().position() + Dir * chongfengDistance, chongfengTime).ease(Ease::Linear).pending();
        MonsterSkill::giveBack(object());
    }
    void touched(const Touch& touch) override {
        if (isHero(touch)) hurtHero(damage(), owner);
    }

private:
    Ref<Object> carry(const char* name, Vec2 direction) {
        Object& thing = MonsterSkill::attach(*MonsterSkill::makeLoose(name, {}), object());
        thing.setRight(direction);
        return thing;
    }
};

// The warrior blinks aside, aims and dashes, some times. The cast's own collider rides on him and throws the hero aside.
class monsterSkill_chongfeng : public WarriorSkill {
public:
    float radius = 7;                  // units that a blink goes
    float chongfengDistance = 10, chongfengTime = 1.2f;        // of a dash: units, s
    int charge = 1030;                 // the skill whose row gives a charge's damage, also that of monsterSkill_zhuisha
    FIELDS(radius, chongfengDistance, chongfengTime, charge)

    void touched(const Touch& touch) override {
        if (!isHero(touch)) return;
        const Vec2 left{-chongfengDir.y, chongfengDir.x};
        hurtHero(unit().dashHate.value_or(unit().hate), object());     // not from the owner: nothing strikes back at him
        pushHero(left.dot(heroPlace() - owner().position()) >= 0 ? left : left * -1, Ease::OutBack);
        if (Camera* camera = Camera::main()) camera->shake(0.5f, 0.3f);
    }

protected:
    Task charges() {
        for (int castIndex = 0; castIndex < row().buttleNum; ++castIndex) {
            co_await play(shaped("s1_2_1"));
            owner().setPosition(owner().position() + anyWay() * radius);
            face(heroPlace());
            co_await play(shaped("s1_2_2"));

            const Ref<Object> dirObj = warnDash("boss_warn_1", toHero() * chongfengDistance, kAims);
            Task aiming = turnToHero(dirObj);
            co_await playFor(shaped("s1_a"), kAims);
            aiming.stop();
            giveBack(dirObj, chongfengTime);
            co_await chongfeng();
        }
    }

    Vec2 chongfengDir;                 // of the dash; zero before the first: a hero whom he touches then stays where he is

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        noteShape();
        chongfengDir = {};
        co_await charges();
        giveBack(object());            // with its collider: the cast's time is not up yet
    }

    Task chongfeng() {
        const monsterSkill& own = SD::monsterSkill_Dic.at(charge);
        chongfengDir = toHero();
        animate(shaped("s1_b"));
        Thrown::from<bullet_monster_chongfeng>(own, owner(), 0).ReadyXuli(chongfengDir, chongfengDistance, chongfengTime);
        const Ref<Object> trail = hang("boss_zhanshi_s1_1", chongfengDir);
        co_await rush(owner().position() + chongfengDir * chongfengDistance, chongfengTime, own.hate + unit().monsterConfig->hate);
        giveBack(trail);
        face(heroPlace());
    }
};

// A cage of spears with the reach `radius`. It holds the hero until a second before it goes.
class bullet_monster_laolong : public Thrown {
public:
    Task Create(int segments, float lifeTime) {
        for (int i = 0; i < segments; ++i)
            MonsterSkill::attach(*MonsterSkill::makeLoose("boss_zhanshi_s2_1", {}), object(), Vec2::towards(360.f * float(i) / float(segments)) * radius);
        hold(true);
        MonsterSkill::giveBack(object(), lifeTime);
        co_await seconds(lifeTime - 1);
        hold(false);
    }

private:
    void hold(bool on) { object().eachBelow<Collider>([on](Collider& box) { box.enable(on); }); }
};

// The warrior runs the hero down, raises the cage about them both, and charges.
class monsterSkill_zhuisha : public monsterSkill_chongfeng {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        noteShape();
        chongfengDir = {};
        speed = unit().initialSpeed;
        InitSpeedDir = toHero();
        animate(shaped("s2"));
        const Ref<Object> ZhuishaFx = hang("boss_zhanshi_s2_3", InitSpeedDir);
        while ((heroPlace() - owner().position()).length() > 1.5f) {
            ZhuishaFx->setRight(toHero());
            co_await stride();
        }
        giveBack(ZhuishaFx);

        rushing = true;
        unit().dashHate = damage();
        play(shaped("s2_2", "_a"));
        for (float left = length(shaped("s2_2", "_a")); left > 0; left -= Time::kStep) co_await stride();
        BossSkill::ended();            // the touch hurts as usual again
        giveBack(make("boss_zhanshi_s2_2"), 1);
        Thrown::from<bullet_monster_laolong>(row(), owner(), 10).Create(40, 6);    // radius, spears, s
        co_await play(shaped("s2_2", "_b"));
        co_await charges();
        giveBack(object());
    }
    // One step: ever faster (buttleSpeed is an acceleration here), but slower while he turns.
    Wait stride() {
        face(heroPlace());
        speed += Time::kStep * float(row().buttleSpeed) / 100;
        InitSpeedDir = InitSpeedDir + (toHero() - InitSpeedDir) * (2 * Time::kStep);
        owner().setPosition(owner().position() + InitSpeedDir * (speed * Time::kStep));
        return seconds(Time::kStep);
    }
    void ended() override {            // his touch does the row's damage from now on, also when he never reached the hero
        BossSkill::ended();
        unit().hate = unit().monsterConfig->hate;
    }

    Vec2 InitSpeedDir;                 // his heading
    float speed = 0;
};

// ---- The warrior's second shape ------------------------------------------------------------------------------------------

// The domain about the warrior marks the hero who is in it. The mark is only shown: on the hero no rule asks for it.
class bullet_monster_hushenlingyu : public Component {
    void touched(const Touch& touch) override {
        if (isHero(touch) && game.fightCtrl) heroBuffs().addBuff(BUFF::HUSHEN, 0, 0, {}, {});
    }
    void parted(const Touch& touch) override {
        if (isHero(touch) && game.fightCtrl) heroBuffs().removeBuff(BUFF::HUSHEN, 1);
    }
};

class monsterSkill_hushen : public WarriorSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        Wait changed = play("bianshen");
        co_await seconds(std::min(0.8f, length("bianshen")));
        if (SecondShape* shape = owner().get<SecondShape>()) shape->change();
        show("boss_zhanshi_s2_2", owner().position(), 1);
        co_await changed;
        unit().buffManager->addBuff(BUFF::HUSHEN, 0, 0, {}, {});
        attach(*make(row().buttlePre), owner(), unit().HitFxPos->localPosition());
    }
};

// ---- The blade -----------------------------------------------------------------------------------------------------------

class bullet_monster_xueren : public Thrown {
    void touched(const Touch& touch) override {
        if (isHero(touch)) hurtHero(damage(), owner);
    }
};

class monsterSkill_xueren : public WarriorSkill {
public:
    Vec2 band{6, 2};                   // length and width
    FIELDS(band)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const Vec2 dir = toHero();
        noteShape();
        face(heroPlace());
        const Ref<Object> dirObj = warnLane("bullet_monster_yujing", owner().position(), dir, band, kAims);
        co_await playFor(shaped("s3_a"), kAims);

        giveBack(dirObj);
        const Ref<Object> blade = hangOn(Thrown::from<bullet_monster_xueren>(row(), owner(), 0).object(), dir);
        keep(blade);
        blade->need<Collider>().setSize(band);
        onGround(*blade, {band.x / 2, 0});
        co_await play(shaped("s3_b"));
        giveBack(blade);
    }
};

// ---- Blood that the warrior sheds when he is hit. The hero who touches it is cleansed -------------------------------------

class Prefab_JingXue : public Component {
public:
    float lifeTime = 10;
    FIELDS(lifeTime)

private:
    void shown() override { after(lifeTime, [this] { MonsterSkill::giveBack(object()); }); }
    void touched(const Touch& touch) override {
        if (!isHero(touch)) return;
        // No more than he has: else none would go.
        heroBuffs().removeBuff(BUFF::WUXUE, std::min(Global::RDInt(1, 4), heroBuffs().getBuffNum(BUFF::WUXUE)));
        MonsterSkill::attach(MonsterSkill::show("boss_zhanshi_s5_3", {}, 5), touch.object());
        MonsterSkill::giveBack(object());
    }
};

class monsterSkill_jingxue : public BossSkill {
public:
    float radius = 4;                  // half the side of the square in which it lands
    FIELDS(radius)

private:
    Task DeploySkill() override {
        for (;; co_await seconds(Time::kStep)) {
            if (unit().lastBehatePlayer - lastCastTime <= row().CD / 1000.0) continue;
            lastCastTime = unit().lastBehatePlayer;
            CreateJingXue(owner().position() + Vec2{Global::RDFloat(-radius, radius), Global::RDFloat(-radius, radius)});
        }
    }
    Task CreateJingXue(Vec2 lands) {
        const Ref<Object> blood = make("boss_zhanshi_s5_1", unit().HitFxPos->position());
        co_await blood->need<MovePWX>().Curve(blood->position(), lands);
        giveBack(blood);
        makeLoose(row().buttlePre, lands);
    }

    double lastCastTime = 0;           // of the hit that made the last drop; kept from cast to cast
};

static const Registered<SecondShape> shapes("SecondShape");
static const Registered<bullet_monster_chongfeng> shadow("bullet_monster_chongfeng");
static const Registered<bullet_monster_laolong> cage("bullet_monster_laolong");
static const Registered<bullet_monster_hushenlingyu> domain("bullet_monster_hushenlingyu");
static const Registered<bullet_monster_xueren> edge("bullet_monster_xueren");
static const Registered<Prefab_JingXue> drop("Prefab_JingXue");
static const Registered<monsterSkill_chongfeng> charge("monsterSkill_chongfeng");
static const Registered<monsterSkill_zhuisha> pursuit("monsterSkill_zhuisha");
static const Registered<monsterSkill_xueren> blade("monsterSkill_xueren");
static const Registered<monsterSkill_jingxue> bleeding("monsterSkill_jingxue");
static const MonsterRoster roster{
    {.ids = {1030, 10301}, .script = script<monsterSkill_chongfeng>, .place = CastPlace::OnOwner},
    {.ids = {1031, 10311}, .script = script<monsterSkill_zhuisha>, .place = CastPlace::OnOwner},
    {.ids = {1032, 10321}, .script = script<monsterSkill_xueren>},
    {.ids = {1033}, .script = script<monsterSkill_hushen>},
    {.ids = {1034}, .script = script<monsterSkill_jingxue>},
};
