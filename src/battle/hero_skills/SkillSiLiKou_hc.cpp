#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"

// Skill 1501: crosses of short sparks about the hero, straight and slanting in turn.
class SkillSiLiKou_hc : public IPlayerSkill {
    static constexpr int kSeeking = 33064;         // perk: sparks turn to an enemy that is nearly ahead
    Targets near;                                  // enemies for seeking sparks, looked for once a second

    Task DeploySkill() override {
        near = {};
        follow({0, 0.9f});
        for (int burst = 0;; ++burst) {
            co_await seconds(0.2f);
            if (hero().HP <= 0) continue;          // he has fallen: they rest until he is up again
            if (burst % 5 == 0 && level2() == kSeeking) near = enemiesWithin(6);
            for (int angle = burst % 2 * 45; angle < 360; angle += 90) send(float(angle));
        }
    }
    void step() override {
        if (hero().HP > 0) follow({0, 0.9f});
    }

    void send(float angle) {
        Object& spark = shoot(angle);
        spark.moveAlong(1);
        giveBack(spark, 0.3f);
        for (const Ref<Object>& enemy : near) {
            const Vec2 way = enemy.sameUse() ? enemy->position() - spark.position() : Vec2{};
            if (way == Vec2{} || std::abs(way.turned(-angle).degrees()) > 15) continue;
            return spark.setRight(way);
        }
    }
};

static const Roster roster{{.ids = {1501}, .script = script<SkillSiLiKou_hc>}};
