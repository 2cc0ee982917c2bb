#include "battle/flow/TileScene.h"
#include "battle/hero/BUFF.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/DangerMark.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/EnemyAI.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "engine/draw/Figure.h"

// The dragon: lightning shocks the hero, and charges the water that passes through it. The dragon's aimed strike never misses,
// and grows with each shock.

namespace {

constexpr float kWindUp = 2;           // s
constexpr char kTail[] = "monster_boss_long_wei";

Vec2 heroAt() { return game.fightCtrl->player->position(); }

// What the dragon leaves on the field. It outlasts the cast, but not the dragon.
class DragonBullet : public Component {
public:
    float radius = 2;                                  // reach of its shocks, units
    float CastTime = 0.5f;                             // s between two shocks
    float DespawnTime = 3;                             // s that it lives; lightning: after its wind-up
    Ref<Object> fx;                                    // shown while it shocks
    FIELDS(radius, CastTime, DespawnTime, fx)

    void begin(const monsterSkill& row, monsterStatus& dragon) {
        skconfig = &row, monsterSta = dragon, age = CastTimer = 0;
        fx->activate(false);
    }

protected:
    bool lives(float life) {                           // called in each step; false: its time is up and it has gone
        age += Time::kStep;
        if (age < life && monsterSta.sameUse() && monsterSta->object().active() && game.fightCtrl) return true;
        MonsterSkill::giveBack(object());
        return false;
    }
    void shocks() {                                    // called in each step, shocks when it is time
        if ((CastTimer += Time::kStep) < CastTime) return;
        CastTimer = 0;
        if ((heroAt() - object().position()).squared() >= radius * radius) return;
        hurtHero(skconfig->hate + monsterSta->monsterConfig->hate, monsterSta->object());
        addStacks(*game.fightCtrl->chinfo->buffManager, BUFF::GANDIAN);
    }
    const monsterSkill* skconfig = nullptr;
    Ref<monsterStatus> monsterSta;
    float age = 0, CastTimer = 0;
};

// Lightning: a marker fills for two seconds, then bolts fall into it.
class bullet_long_Lei : public DragonBullet {
public:
    Ref<DangerMark> bullet_aoe;
    Ref<Object> bullet_boom;
    FIELDS_AFTER(DragonBullet, bullet_aoe, bullet_boom)

    static inline List<bullet_long_Lei*> all;
    void shown() override {
        all.add(this);
        bullet_boom->activate(false);
        bullet_aoe->fillGround({radius, radius}, kWindUp);
    }
    void hidden() override { std::erase(all, this); }
    bool isCast() const { return age >= kWindUp; }     // the bolts fall
    void OnHit() { bullet_boom->activate(true); }      // the first bolt's burst: only seen

    void step() override {
        if (!lives(kWindUp + DespawnTime) || !isCast()) return;
        if (!fx->active()) fx->activate(true), OnHit();
        if (CastTime < kWindUp + DespawnTime - age) shocks();  // none in its last CastTime
    }
};

// An orb of water. Lightning that it passes through charges it: from then on it shocks, too.
class bullet_long_Shui : public DragonBullet {
public:
    float moveSpeed = 6;
    bool isFree = true;                                // flies straight; else it steers for the hero
    float FireTime = 0;                                // s between its bursts; 0: none
    FIELDS_AFTER(DragonBullet, moveSpeed, isFree, FireTime)
    Vec2 moveDir;                                      // of any length

    void shown() override { touching = false, FireTimer = 0; }
    void hidden() override {
        for (const Ref<Object>& shot : std::exchange(goList, {}))
            if (shot.sameUse()) MonsterSkill::giveBack(shot);
    }
    void step() override {
        constexpr float kBody = 0.9f;                  // the orb's radius
        if (!lives(DespawnTime) || age < kWindUp) return;
        if (!isFree) moveDir = (moveDir + heroAt() - object().position()) * 0.5f;
        object().setPosition(object().position() + moveDir.unit() * (moveSpeed * Time::kStep));
        if (const bool now = isHeroWithin(kBody, object().position()); now != std::exchange(touching, now))
            hurtHero(skconfig->hate, monsterSta->object());  // at the first touch, and again when it ends
        if (!isCharged() && std::ranges::any_of(bullet_long_Lei::all, [this](auto* strike) { return isIn(*strike); })) fx->activate(true);
        if (isCharged()) shocks();
        if (FireTime > 0 && (FireTimer += Time::kStep) >= FireTime) FireBullet();
    }

private:
    bool isCharged() const { return fx->active(); }
    bool isIn(const bullet_long_Lei& strike) const {   // while its bolts fall
        return strike.isCast() && (strike.object().position() - object().position()).squared() < strike.radius * strike.radius;
    }
    void FireBullet() {
        FireTimer = 0;
        if (FireTime >= DespawnTime - age) return;     // none in its last FireTime
        for (const Vec2 direction : EightDirections::eightDirections) {
            const Ref<Object> shot = MonsterSkill::makeLoose("bullet_long_shui_4", object().position());
            shot->setRight(direction);
            BulletSetting::setBullet(*shot, *skconfig, *monsterSta, 1);
            goList.add(shot);
        }
    }

    bool touching = false;                             // the hero
    float FireTimer = 0;                               // s since its last burst
    List<Ref<Object>> goList;                          // what it has fired
};

// The aimed strike: a line that follows the hero, then the beam along it.
class bullet_long_Fa : public Component {
public:
    Ref<Object> bullet_1, bullet_2;
    FIELDS(bullet_1, bullet_2)
    bool isCast = false;                               // still aims

    void shown() override { aims(true); }
    void step() override {
        if (!isCast || !game.fightCtrl) return;
        const Vec2 way = heroAt() - object().position();
        object().setRight(way);
        for (const Ref<Object>& part : {bullet_1, bullet_2}) part->setLocalScale({std::max(1.f, way.length()) / kDrawn, 1});
    }
    void Attack() { aims(false); }

private:
    static constexpr float kDrawn = 10;                // the length of both in their template
    void aims(bool still) { isCast = still, bullet_1->activate(still), bullet_2->activate(!still); }
};

class DragonSkill : public BossSkill {
protected:
    void playTail(std::string_view animation, int times = 1) const {
        if (const Object* tail = owner().findBelow(kTail)) tail->need<Figure>().play(animation, times);
    }
    void ended() override { playTail("stand", Figure::kStored); }

    // Anywhere in the arena; on a map without one, in a field of the usual size around the hero.
    struct Arena {
        Vec2 low, high;
        Vec2 anywhere() const { return {between(low.x, high.x), between(low.y, high.y)}; }
    };
    static float between(float least, float most) { return least + (most - least) * float(Global::RDInt(0, 1000)) / 1000; }
    static Arena arena() {
        const auto& map = game.fightCtrl->curtilescent;
        if (!map || !map->topleft || !map->downright) return {heroPlace() - Vec2{24, 16}, heroPlace() + Vec2{24, 16}};
        const Vec2 a = map->topleft->position(), b = map->downright->position();
        return {{a.x, b.y}, {b.x, a.y}};
    }
};

// The opening: the dragon grows its tail, a figure of its own, and can't be hit meanwhile.
class monsterSkill_long_Start : public DragonSkill {
    Task DeploySkill() override {
        constexpr int kGodRealm = 17;                  // a map; the cap on critical hits is for it alone
        const Hold hold = holdOwner();
        const Untouchable safe(unit());
        if (!owner().findBelow(kTail)) growTail();
        addStacks(*unit().buffManager, BUFF::MONSTER_BATI);  // it can't be moved
        if (game.curcopymapid == kGodRealm) addStacks(*unit().buffManager, BUFF::MONSTER_AVOID_BAOSHANG);  // critical hits are capped
        playTail("start");
        co_await play("start");
    }
    void growTail() {
        Figure& body = *owner().getBelow<Figure>();
        attach(*makeLoose(kTail, owner().position()), body.object()).need<Figure>().skin = body.skin;
    }
};

class monsterSkill_long_Lei : public DragonSkill {
    Task DeploySkill() override {
        for (int i = 0; i < row().buttleNum; ++i) makeLoose(row().buttlePre, arena().anywhere())->need<bullet_long_Lei>().begin(row(), unit());
        co_return;
    }
};

class monsterSkill_long_Shui : public DragonSkill {
public:
    float offsetRadius = 4;                            // the orbs aim up to so far beside the hero
    FIELDS(offsetRadius)

private:
    Task DeploySkill() override {
        const Arena box = arena();
        for (int i = 0; i < row().buttleNum; ++i) {
            const Vec2 from{Global::RDInt(0, 1) ? box.low.x : box.high.x, box.anywhere().y};
            const Vec2 way = heroPlace() + anyWay() * between(0, offsetRadius) - from;
            auto& orb = makeLoose(row().buttlePre, from)->need<bullet_long_Shui>();
            orb.begin(row(), unit());
            orb.moveDir = way.unit();
        }
        co_return;
    }
};

class monsterSkill_long_Fa : public DragonSkill {
    Task DeploySkill() override {
        constexpr float kAims = 1.2f;                  // s
        const Hold hold = holdOwner();
        const Ref<Object> bullet = make(row().buttlePre);
        playTail("s1shang");
        co_await playFor("s1shang", kAims);
        bullet->need<bullet_long_Fa>().Attack();
        show("bullet_long_fa_3", heroPlace(), 1);
        hurtHero(int64_t(row().hate) * hero().buffManager->getBuffNum(BUFF::GANDIAN) + unit().monsterConfig->hate, owner());
        shake(0.1f);
        playTail("s1xia");
        co_await play("s1xia");
        giveBack(object());            // ends the cast: its row leaves time for the blow also at the greatest haste
    }
};

// A roar: only seen and heard.
class monsterSkill_long_Nu : public DragonSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        make("bullet_long_nu");
        playTail("s1");
        co_await play("s1");
    }
};

class monsterSkill_long_Jv : public BossSkill {        // makes all the dragon's skills come faster, each time a little more
    Task DeploySkill() override {
        unit().skillSystem->CDTick = std::min(unit().skillSystem->CDTick + 10, 800.f);  // 800: in a ninth of the time
        Log::debug("加速");
        co_return;
    }
};

const Registered<bullet_long_Lei> strike("bullet_long_Lei");
const Registered<bullet_long_Shui> orb("bullet_long_Shui");
const Registered<bullet_long_Fa> beam("bullet_long_Fa");
const Registered<monsterSkill_long_Shui> water("monsterSkill_long_Shui");
const MonsterRoster roster{
    {.ids = {1050}, .script = script<monsterSkill_long_Start>},
    {.ids = {1051, 10511}, .script = script<monsterSkill_long_Lei>},
    {.ids = {1052, 10521, 10522}, .script = script<monsterSkill_long_Shui>},
    {.ids = {1053, 1055, 1056, 10561}, .script = script<monsterSkill_long_Fa>},
    {.ids = {1054}, .script = script<monsterSkill_long_Jv>},
    {.ids = {1057}, .script = script<monsterSkill_long_Nu>},
};

}  // namespace
