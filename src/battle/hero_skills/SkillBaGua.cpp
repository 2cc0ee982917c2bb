#include "battle/hero_skills/SkillBaGua.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/SceneHelper.h"
#include "core/Targets.h"
#include "core/pure/Global.h"
#include "engine/object/Time.h"

void CirclingBullets::lay(int number, float distance, std::string_view bullet) {
    for (const float angle : ring(number)) shoot(angle, bullet).moveAlong(distance);
}

void CirclingBullets::turn(float degreesASecond) {
    follow({0, 1});
    object().setAngle(object().angle() + degreesASecond * Time::delta());
}

float CirclingBullets::quicker() const {
    return 1 + float(hero().getBallisticSpeed() + hero().getSkillBallisticSpeed(row().id)) / 100;
}

void SkillBaGua::begin(int number, int energy) {
    follow({0, 1});
    object().setAngle(lastQuaternion);
    lay(number, 3);
    hero().setMaxFuNeng(energy);
}

Task SkillBaGua::DeploySkill() {
    begin(count(), 10);
    co_return;
}

// Six circling bullets in place of the returning rings.
class SkillBaGua70101 : public SkillBaGua {
    Task DeploySkill() override {
        replaces(701);
        begin(6, 10);
        co_return;
    }
};

// Skill 801, the great wheel. It takes in new bullets while it turns.
class SkillBaGua_hc : public SkillBaGua {
    bool swift = false;                // a treasure perk: twice as fast

    int wanted() const { return row().buttleNum + hero().getBallisticNum(); }

    Task DeploySkill() override {
        swift = level2() == 25064;
        follow({0, 1});
        object().setAngle(lastQuaternion);
        hero().setMaxFuNeng(20);
        for (int number = 0;; co_await seconds(0.5f)) {
            if (number == wanted()) continue;
            number = wanted();
            Helper::RemoveAllChildrenPool(object());
            lay(number, 4, swift ? "fabao_qiankunfu_hc2_2_1" : "");
        }
    }
    void step() override { turn(float(row().buttleSpeed) * (swift ? 2 : 1)); }     // its row holds degrees a second; no bonus adds to them
};

// A wheel that stops after a moment, stands as harmless marks, and goes off.
class skill80102 : public SkillBaGua {
    bool turning = false;

    Task DeploySkill() override {
        replaces(801);
        turning = true;
        begin(row().buttleNum + hero().getBallisticNum(), 20);
        object().eachChild([](Object& bullet) { hits(bullet).throughNumbber += 2; });
        co_await seconds(0.6f);

        turning = false;
        swap("fabao_qiankunfu_hc2_2_3_2");
        co_await seconds(1.5f);
        swap("fabao_qiankunfu_hc2_2_3_3");
        co_await seconds(1.5f);
        Helper::RemoveAllChildrenPool(object());
    }
    void step() override { turn(turning ? 260 * quicker() : 0); }

    // Bullets of another kind take the places of those that are there.
    void swap(std::string_view bullet) {
        List<Ref<Object>> old;
        object().eachChild([&](Object& child) { old.add(child); });
        for (const Ref<Object>& before : old) {
            Object& next = shoot(before->localAngle(), bullet);
            next.setLocalPosition(before->localPosition());
            giveBack(before);
        }
    }
};

// A burst of talismans at one enemy, a boss before others. With nobody near a single one flies anywhere.
class skill80101 : public IPlayerSkill {
    Task DeploySkill() override {
        replaces(801);
        hero().setMaxFuNeng(20);
        const Targets near = Helper::findTargetCircleJustBoss(object(), 12);
        const Ref<Object> target = near.empty() ? Ref<Object>() : near[0];
        for (int left = near.empty() ? 1 : row().buttleNum + hero().getBallisticNum(); left > 0; --left) {
            createButtle(target);
            co_await seconds(0.03f);
        }
    }

    void createButtle(const Ref<Object>& target) {
        Object& shot = shoot(float(Global::RDInt(0, 360)));
        shot.setLocalPosition({Global::RDFloat(-1, 1), Global::RDFloat(-1, 1)});
        if (target) shot.setRight(target->position() - shot.position());
        giveBack(shot, 1.9f);
    }
};

static const Roster roster{
    {.ids = {8}, .script = script<SkillBaGua>},
    {.ids = {70101}, .script = script<SkillBaGua70101>},
    {.ids = {801}, .script = script<SkillBaGua_hc>},
    {.ids = {80101}, .script = script<skill80101>},
    {.ids = {80102}, .script = script<skill80102>},
};
