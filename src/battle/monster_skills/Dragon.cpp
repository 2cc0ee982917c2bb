#include "battle/flow/TileScene.h"
#include "battle/hero/BUFF.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/HeroSteps.h"
#include "battle/hero/charStatus.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "engine/draw/Figure.h"

// The dragon: lightning shocks the hero and charges the water that passes through it; his aimed strike never misses,
// and grows with each shock.

namespace {

constexpr float kWindUp = 2;           // s
constexpr char kTail[] = "monster_boss_long_wei";

Vec2 heroAt() { return game.fightCtrl->player->position(); }

// What the dragon leaves on the field. It outlasts the cast, but not him.
class DragonBullet : public Component {
public:
    float radius = 2, CastTime = 0.5f, DespawnTime = 3;  // of its shocks: reach, interval; its life
    Ref<Object> fx;                                    // shown while it shocks
    FIELDS(radius, CastTime, DespawnTime, fx)

    void begin(Object& dragon, int ownDamage, int shockDamage) {
        owner = dragon, touch = ownDamage, shock = shockDamage, age = CastTimer = 0;
        fx->activate(false);
    }

protected:
    bool lives(float life) {                           // each step
        age += Time::kStep;
        if (age < life && owner && owner->active() && game.fightCtrl) return true;
        MonsterSkill::giveBack(object());
        return false;
    }
    void shocks() {                                    // each step
        if ((CastTimer += Time::kStep) < CastTime) return;
        CastTimer = 0;
        if ((heroAt() - object().position()).squared() >= radius * radius) return;
        hurtHero(shock, owner);
        addTimedStacks(*game.fightCtrl->chinfo->buffManager, BUFF::GANDIAN);
    }
    Ref<Object> owner;
    int touch = 0, shock = 0;
    float age = 0, CastTimer = 0;
};

class bullet_long_Lei : public DragonBullet {
public:
    static inline List<bullet_long_Lei*> all;
    void shown() override { all.add(this); }
    void hidden() override { std::erase(all, this); }
    bool isCast() const { return age >= kWindUp; }

    void step() override {
        if (!lives(kWindUp + DespawnTime) || !isCast()) return;
        fx->activate(true);
        if (CastTime < kWindUp + DespawnTime - age) shocks();
    }
};

class bullet_long_Shui : public DragonBullet {
public:
    float moveSpeed = 6;
    FIELDS_AFTER(DragonBullet, moveSpeed)
    Vec2 moveDir;

    void shown() override { touching = false; }
    void step() override {
        constexpr float kBody = 0.9f;
        if (!lives(DespawnTime) || age < kWindUp) return;
        object().setPosition(object().position() + moveDir * (moveSpeed * Time::kStep));
        if (const bool now = isHeroWithin(kBody, object().position()); now != std::exchange(touching, now)) hurtHero(touch, owner);  // coming and going
        for (const bullet_long_Lei* strike : bullet_long_Lei::all)
            if (strike->isCast() && (strike->object().position() - object().position()).squared() < strike->radius * strike->radius) fx->activate(true);
        if (fx->active()) shocks();
    }

private:
    bool touching = false;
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

class monsterSkill_long_Start : public DragonSkill {
    Task DeploySkill() override {
        constexpr int kGodRealm = 17;
        const Hold hold = holdOwner();
        const Untouchable safe(unit());
        if (!owner().findBelow(kTail)) attach(*makeLoose(kTail, owner().position()), owner().getBelow<Figure>()->object());
        addTimedStacks(*unit().buffManager, BUFF::MONSTER_BATI);
        if (game.curcopymapid == kGodRealm) addTimedStacks(*unit().buffManager, BUFF::MONSTER_AVOID_BAOSHANG);
        playTail("start");
        co_await play("start");
    }
};

class monsterSkill_long_Lei : public DragonSkill {
    Task DeploySkill() override {
        for (int i = 0; i < row().buttleNum; ++i) makeLoose(row().buttlePre, arena().anywhere())->need<bullet_long_Lei>().begin(owner(), row().hate, damage());
        co_return;
    }
};

class monsterSkill_long_Shui : public DragonSkill {
public:
    float offsetRadius = 4;
    FIELDS(offsetRadius)

private:
    Task DeploySkill() override {
        const Arena box = arena();
        for (int i = 0; i < row().buttleNum; ++i) {
            const Vec2 from{Global::RDInt(0, 1) ? box.low.x : box.high.x, box.anywhere().y};
            const Vec2 way = heroPlace() + anyWay() * between(0, offsetRadius) - from;
            auto& orb = makeLoose(row().buttlePre, from)->need<bullet_long_Shui>();
            orb.begin(owner(), row().hate, damage());
            orb.moveDir = way.squared() > 1e-10f ? way * (1 / std::sqrt(way.squared())) : Vec2{};
        }
        co_return;
    }
};

class monsterSkill_long_Fa : public DragonSkill {
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        playTail("s1shang");
        co_await play("s1shang");
        show(row().buttlePre, heroPlace(), 1);
        hurtHero(int64_t(row().hate) * hero().buffManager->getBuffNum(BUFF::GANDIAN) + unit().monsterConfig->hate, owner());
        shake(0.1f);
        playTail("s1xia");
        co_await play("s1xia");
    }
};

class monsterSkill_long_Jv : public BossSkill {
    Task DeploySkill() override {
        unit().skillSystem->CDTick = std::min(unit().skillSystem->CDTick + 10, 800.f);
        Log::debug("加速");
        co_return;
    }
};

const Registered<bullet_long_Lei> strike("bullet_long_Lei");
const Registered<bullet_long_Shui> orb("bullet_long_Shui");
const Registered<monsterSkill_long_Start> opening("monsterSkill_long_Start");
const Registered<monsterSkill_long_Lei> lightning("monsterSkill_long_Lei");
const Registered<monsterSkill_long_Shui> water("monsterSkill_long_Shui");
const Registered<monsterSkill_long_Fa> aimed("monsterSkill_long_Fa");
const Registered<monsterSkill_long_Jv> haste("monsterSkill_long_Jv");
const MonsterRoster roster{
    {.ids = {1050}, .script = script<monsterSkill_long_Start>},
    {.ids = {1051, 10511}, .script = script<monsterSkill_long_Lei>},
    {.ids = {1052, 10521}, .script = script<monsterSkill_long_Shui>},
    {.ids = {1053, 1055, 1056, 10561}, .script = script<monsterSkill_long_Fa>},
    {.ids = {1054}, .script = script<monsterSkill_long_Jv>},
};

}  // namespace
