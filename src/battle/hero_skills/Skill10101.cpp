#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SkillBaGua.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletParts.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"

// Treasures of the explosive charms, skill 101.

// Six marks about the hero that go off after a while, whatever became of the cast.
class FlameMarks : public IPlayerSkill {
protected:
    // After so many seconds each becomes a burst of that bullet, with `qi` percent of qi damage on top.
    void lay(float seconds, const char* bullet, float qi, int buff = BUFF::NONE) {
        List<Ref<Object>> marks;
        for (const float angle : ring(6))
            marks.add(FactroyManager::CreactSkillBullet(bulletName(), object().position() + Vec2::towards(angle) * 5, 0, true));
        game.fightCtrl->addDelayAction(seconds, [=, id = row().id] {
            for (const Ref<Object>& mark : marks) {
                if (!mark.sameUse()) continue;
                const Vec2 at = mark->position();
                giveBack(mark);
                burst(bullet, at, id, qi, buff);
            }
        });
    }
};
class Skill10101 : public FlameMarks {
    Task DeploySkill() override {
        replaces(101);
        lay(2, "fabao_yanbaoshu_hc2_2_1_2", 150);
        co_return;
    }
};
class Skill10104 : public FlameMarks {                 // beside skill 101: those hit are easily hurt
    Task DeploySkill() override {
        lay(3, "fabao_yanbaoshu_hc2_3_1_2", 100, BUFF::YISHANG);
        co_return;
    }
};

// One fire that splits into six where it hits.
class Skill10102 : public IPlayerSkill {
    Task DeploySkill() override {
        replaces(101);
        if (enemiesWithin(9).empty()) co_return;
        simpleButtleControll& fire = hits(shootTo(aim(9)));
        fire.throughNumbber = 1;
        fire.callback2 = [this](simpleButtleControll& hit) { split(hit.object().position()); };
    }

    void split(Vec2 at) {
        burst("fabao_yanbaoshu_hc2_2_2_2", at, row().id, 150);
        for (const float angle : ring(6)) {
            Object& spark = place(at);
            spark.setAngle(angle);
            giveBack(spark, 2);
        }
    }
};

// Fires that circle the hero, each until it touches an enemy.
class Skill10103 : public CirclingBullets {
public:
    static void messages(auto&& on) { on("onTriggerEnemy2", &Skill10103::onTriggerEnemy2); }

private:
    Task DeploySkill() override {
        replaces(101);
        follow({0, 1});
        lay(hero().getAddAttr(AttrType::ammonumber) + 3, 3);
        object().eachChild([this](Object& fire) { tellTouches(fire, object()); });
        co_return;
    }
    void step() override { turn(160 * quicker()); }

    void onTriggerEnemy2(const triggerEnemy& touch) {
        giveBack(touch.playerBullet);
        burst("fabao_yanbaoshu_hc2_2_1_2", touch.target->position(), row().id, 200);
    }
};

static const Roster roster{
    {.ids = {10101}, .script = script<Skill10101>},
    {.ids = {10102}, .script = script<Skill10102>},
    {.ids = {10103}, .script = script<Skill10103>},
    {.ids = {10104}, .script = script<Skill10104>},
};
