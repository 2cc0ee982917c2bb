#include "battle/monster_skills/BossSkill.h"
#include "core/FactroyManager.h"
#include "engine/draw/Figure.h"

// A giant fish bursts out of the ground where the hero stood.
class FishSkill : public BossSkill {
public:
    float radius = 2.2f;               // of a strike
    FIELDS(radius)

protected:
    Task strikeAt(Vec2 at, const char* animation) {
        constexpr float kWarns = 1.6f, kRises = 0.1f;  // the fish is seen a little before its blow
        markedBlow(at, radius, kWarns, 0.2f, row().buttlePre);
        co_await seconds(kWarns - kRises);
        const Ref<Object> datouyuSkill = FactroyManager::CreactMonsterPrefab("datouyuSkill", at);
        keep(datouyuSkill);            // from the pool of monsters, which is cleared after a battle
        datouyuSkill->setLocalScale(5);
        const Pending leap = datouyuSkill->need<Figure>().play(animation, 1);
        co_await seconds(kRises);
        shake(0.2f);
        co_await leap;
        giveBack(datouyuSkill);
    }
    Task strikeOnce(const char* animation) {
        const Hold hold = holdOwner();
        walkOn();
        strikeAt(heroPlace(), animation);
        co_await untilEnded();
    }
};

class MonsterSkill21 : public FishSkill {
    Task DeploySkill() override { return strikeOnce("s1"); }
};

class MonsterSkill23 : public FishSkill {
    Task DeploySkill() override { return strikeOnce("s2"); }
};

// A pattern of strikes about the hero's spot, one after the other.
class MonsterSkill22 : public FishSkill {
public:
    List<Vec2> listSon;                // from the spot
    FIELDS_AFTER(FishSkill, listSon)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        walkOn();
        const Vec2 tracePostion = heroPlace();
        for (const Vec2 offset : listSon) {
            strikeAt(tracePostion + offset, "s1");
            co_await seconds(interval());
        }
        co_await untilEnded();
    }
};

static const Registered<MonsterSkill21> burst("MonsterSkill21");
static const Registered<MonsterSkill22> pattern("MonsterSkill22");
static const Registered<MonsterSkill23> breach("MonsterSkill23");
static const MonsterRoster roster{
    {.ids = {21}, .script = script<MonsterSkill21>},
    {.ids = {22}, .script = script<MonsterSkill22>},
    {.ids = {23}, .script = script<MonsterSkill23>},
};
