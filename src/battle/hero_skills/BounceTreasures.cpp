#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Roster.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"

// Treasures of the bouncing fangs, skill 1201. Their third step is lightning: SkillShanDian.cpp.

// Four fangs that go with the hero and shuttle between the edges of the view, two across, two up and down.
class Skill120101 : public TreasureSkill {
    Task DeploySkill() override {
        follow({0, 0.9f});
        const Vec2 low = battleField.view.low(), high = battleField.view.high(), middle = battleField.view.centre();
        float angle = 0;               // they begin some way in from the edges
        for (const Vec2 at : {Vec2{middle.x, high.y - 8}, Vec2{low.x + 10, middle.y}, Vec2{middle.x, low.y + 10}, Vec2{high.x - 6, middle.y}}) {
            Object& fang = shoot(std::exchange(angle, angle + 90));
            fang.setPosition(at);
            hits(fang).setIsWindowReflex(false);       // straight back, not a little askew
        }
        replaces(1201);
        co_return;
    }
    void step() override { follow({0, 0.9f}); }
};

// One great fang with the force of all, which throws off a shard at each hit.
class Skill120102 : public TreasureSkill {
    Task DeploySkill() override {
        replaces(1201);
        const Ref<Object> bulletObject = shoot(Global::anyAngle());
        hits(*bulletObject).callback2 = [](simpleButtleControll& hit) { shard(hit.object().position()); };
        for (; bulletObject.sameUse(); co_await seconds(5)) {  // as strong as the hero is by now
            BulletSetting::setBullet(*bulletObject, row());
            hits(*bulletObject).setIsWindowReflex(true);
            hits(*bulletObject).setSkAtton(XI::QI, float(20 * count()));
        }
    }
    static void shard(Vec2 at) {
        const skillConfig& row = SD::skillInfo_Dic.at(1201021);
        Object* made = FactroyManager::CreactSkillBullet(row.buttlePre, at, Global::anyAngle(), true);
        if (!made) return;
        BulletSetting::setBullet(*made, row);
        giveBack(made, 1.5f);
    }
};

static const Roster roster{
    {.ids = {120101}, .script = script<Skill120101>},
    {.ids = {120102}, .script = script<Skill120102>},
};
