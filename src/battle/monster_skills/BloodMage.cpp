#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/Thrown.h"
#include "core/pure/Picks.h"

// ---- What lies on the ground ---------------------------------------------------------------------------------------------

// A pool of blood grows, and hurts the hero who stands in it again and again. Its radius is its scale, whatever `radius` says.
// It dries up with its maker.
class BloodPool : public Thrown {
public:
    float checkTime = 1;               // s from one hit to the next
    FIELDS(checkTime)

    void step() override {
        if (!owner.sameUse() || !owner->active() || owner->need<monsterStatus>().isDead) MonsterSkill::giveBack(object());
    }

protected:
    // Grows to `size` in `grows` s, and hurts after `harmless` s. ground: its picture.
    Task spread(float size, float grows, float harmless, const char* ground) {
        object().setLocalScale(1);
        scaleTo(object(), {size, size}, grows).ease(Ease::Linear);
        co_await seconds(harmless);
        MonsterSkill::attach(*MonsterSkill::makeLoose(ground, {}), object()).setLocalScale(1);
        repeat("hurt", checkTime, checkTime, [this] {
            if (!isHeroWithin(object().localScale().x, object().position())) return;
            MonsterSkill::attach(MonsterSkill::show("boss_fashi_s5_1", {}, 2), *game.fightCtrl->player);
            hurtHero(damage(), owner);
        });
    }
};

class bullet_monster_xuedi : public BloodPool {        // a drop
public:
    float waitTime = 1, castTime = 3;  // s that it is harmless, and grows on after that
    float DespawnTime = 50;            // s that it hurts
    FIELDS_AFTER(BloodPool, waitTime, castTime, DespawnTime)

    void StartCast() {
        spread(3, castTime + waitTime, waitTime, "boss_fashi_s2_1");
        MonsterSkill::giveBack(object(), waitTime + DespawnTime);
    }
};

class bullet_monster_xuehai : public BloodPool {       // a circle of the sea
public:
    void StartCast() { spread(5, 5.5f, 0, "boss_fashi_s1_1"); }
};

// The river hurts who steps in, and every two seconds who stays; by the skill's row alone.
class bullet_monster_xuehe : public Thrown {
public:
    float waitTime = 1;                // s until its bed is full
    FIELDS(waitTime)

    Task StartCast() {
        Collider& bed = MonsterSkill::onGround(object()).need<Collider>();
        bed.enable(false);
        MonsterSkill::giveBack(object(), 5);
        repeat("hurt", 2, 2, [this, &bed] {
            if (isHeroInBox(object().position(), bed.size(), object().angle())) hurtHero(skconfig->hate, owner);
        });
        co_await seconds(waitTime);
        bed.enable(true);
        MonsterSkill::attach(*MonsterSkill::makeLoose("boss_fashi_s3_1", {}), object()).setLocalAngle(0);
    }
    void touched(const Touch& touch) override {
        if (touch.object().name() == "Player") hurtHero(skconfig->hate, owner);
    }
};

// ---- The mage ------------------------------------------------------------------------------------------------------------

class MageSkill : public BossSkill {
protected:
    bool isDemon() const { return unit().buffStacks(BUFF::XUEMO) > 0; }
    Vec2 centerPos() const {           // where he became the demon; before that, where he is
        const std::any place = unit().GetParam("centerPos");
        return place.has_value() ? std::any_cast<Vec2>(place) : owner().position();
    }
    // A drop of blood flies there; only to be seen.
    static void blood(Vec2 from, Vec2 to) { moveTo(show("boss_fashi_s5_2", from, 1), to, 1).ease(Ease::Linear); }
};

// By turns the mage becomes the blood demon, and dies to rise again healed by his blood seals and the drops about him.
class monsterSkill_xuemo : public MageSkill {
public:
    float RecoverHpPercent = 3;        // of all hit points, for each seal and drop; 50 in all at most
    FIELDS(RecoverHpPercent)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        if (isDemon()) {
            co_await riseAgain();
            co_return;
        }
        unit().buffManager->addBuff(BUFF::XUEMO, 0, 0, {}, {});
        unit().SetParam("centerPos", owner().position());
        giveBack(hang("boss_fashi_s4_1"), 1.5f);
        co_await play("s3");
    }
    Task riseAgain() {
        const Untouchable dead(unit());
        unit().buffManager->removeBuff(BUFF::XUEMO, 1);
        co_await play("die");
        const int xuediCount = drinkDrops();
        co_await play("fuhuo");
        const float share = std::clamp(RecoverHpPercent * float(unit().buffStacks(BUFF::XUEYIN) + xuediCount) * 0.01f, 0.f, 0.5f);
        unit().HP += double(toLong(unit().MAXHP * double(share)));  // also to more than MAXHP
    }
    int drinkDrops() const {
        List<Ref<Object>> drops;
        for (const Collider* one : Contacts::inCircle(owner().position(), 12, {}))  // on any layer
            if (one->object().get<bullet_monster_xuedi>()) drops.add(one->object());
        for (const Ref<Object>& drop : drops) {
            blood(drop->position(), owner().position());
            giveBack(drop);
        }
        return drops.count();
    }
    void ended() override {            // who has played "die" would play nothing more
        std::string& last = unit().characteAnimation->lastAnimtionName;
        if (last == "die") last = "stand";
    }
};

// Drops fall about the arena's centre and the hero: one more for each blood seal.
class monsterSkill_xuedi : public MageSkill {
public:
    float bloomPercent = 0.5f;         // chance of a new seal, 0 to 1
    float GroundRadius = 8;            // around the centre, where drops fall
    FIELDS(bloomPercent, GroundRadius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const int drops = row().buttleNum + unit().buffStacks(BUFF::XUEYIN);
        if (Global::RDFloat(0, 1) < bloomPercent && isDemon()) unit().buffManager->addBuff(BUFF::XUEYIN, 0, 0, {}, {});
        CreateFx(drops);
        rain(drops);
        co_await play("s1");
    }
    Task CreateFx(int drops) {
        for (int i = 0; i < drops; ++i) {
            const Vec2 from = owner().position() + Vec2{Global::RDFloat(-1, 1), 2 + Global::RDFloat(-1, 1)};
            blood(from, from + Vec2{0, 5});
            co_await seconds(0.2f);
        }
    }
    Task rain(int drops) {
        for (int i = 0; i < drops; ++i) {
            co_await seconds(interval());
            const bool central = Global::RDFloat(0, 1) < 0.5f;
            bullet_monster_xuedi& drop = Thrown::from<bullet_monster_xuedi>(row(), owner(), 1);
            drop.object().setPosition((central ? centerPos() : heroPlace()) + anyWay() * Global::RDFloat(0, central ? GroundRadius : 5));
            drop.StartCast();
        }
        Log::debug("血滴结束");
    }
};

// Once in the mage's life, when he is weak and no demon: circles on a ring about the centre.
class monsterSkill_xuehai : public MageSkill {
public:
    int castNum = 4, randomNum = 8;    // circles, and places for them
    float radius = 6;                  // of the ring
    FIELDS(castNum, randomNum, radius)

private:
    Task DeploySkill() override {
        if (isDemon() || hpShare() > 0.4f || unit().GetParam("xuehai").has_value()) {
            giveBack(object());        // ends the cast
            co_return;
        }
        const Hold hold = holdOwner();
        unit().SetParam("xuehai", true);
        List<int> angles;
        for (int i = 0; i < randomNum; ++i) angles.add(i * (360 / randomNum));
        Helper::Shuffle(angles);
        for (int i = 0; i < std::min(castNum, randomNum); ++i) CreateFx(centerPos() + Vec2::towards(90 + float(angles[i])) * radius);
        co_await play("s1");
    }
    Task CreateFx(Vec2 at) {
        co_await seconds(0.5f);
        bullet_monster_xuehai& circle = Thrown::from<bullet_monster_xuehai>(row(), owner(), 1);
        keep(circle.object());
        circle.object().setPosition(at);
        circle.StartCast();
    }
};

class monsterSkill_xuehe : public MageSkill {
public:
    float radius = 2;                  // from the hero to the river's middle
    FIELDS(radius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const Vec2 way = anyWay();
        bullet_monster_xuehe& river = Thrown::from<bullet_monster_xuehe>(row(), owner(), 1);
        river.object().setPosition(heroPlace() + way * radius);
        river.object().setRight(way * -1);
        river.StartCast();
        co_await play("stand");
        Log::debug("血河结束");
    }
};

class monsterSkill_xuejian : public MageSkill {        // arrows, one after the other
public:
    float angel = 30;                  // of their spread, degrees
    FIELDS(angel)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        animate("s2");
        for (int i = 0; i < row().buttleNum; ++i) {
            co_await seconds(interval());
            const Vec2 from = owner().position() + Vec2{0, 2};
            shoot(row().buttlePre, from, Vec2::towards((heroPlace() - from).degrees() + Global::RDFloat(-angel / 2, angel / 2)));
        }
        Log::debug("血箭结束");
    }
};

static const Registered<bullet_monster_xuedi> drop("bullet_monster_xuedi");
static const Registered<bullet_monster_xuehai> circle("bullet_monster_xuehai");
static const Registered<bullet_monster_xuehe> riverBed("bullet_monster_xuehe");
static const Registered<monsterSkill_xuemo> demon("monsterSkill_xuemo");
static const Registered<monsterSkill_xuedi> drops("monsterSkill_xuedi");
static const Registered<monsterSkill_xuehai> sea("monsterSkill_xuehai");
static const Registered<monsterSkill_xuehe> river("monsterSkill_xuehe");
static const Registered<monsterSkill_xuejian> arrows("monsterSkill_xuejian");
static const MonsterRoster roster{
    {.ids = {1020}, .script = script<monsterSkill_xuemo>},
    {.ids = {1021}, .script = script<monsterSkill_xuedi>},
    {.ids = {1022}, .script = script<monsterSkill_xuehe>},
    {.ids = {1023}, .script = script<monsterSkill_xuejian>},
    {.ids = {1024}, .script = script<monsterSkill_xuehai>},
};
