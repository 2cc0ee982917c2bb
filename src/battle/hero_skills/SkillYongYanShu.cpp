#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "engine/contact/Collider.h"

// Skill 10: the ground melts under the hero. It burns whoever stands there then, and cools down.
class SkillYongYanShu : public IPlayerSkill {
    Task DeploySkill() override {
        const Ref<Object> lava = shoot();
        lava->need<Collider>().enable(true);           // it may come from the pool cooled down
        co_await seconds(0.3f);
        if (lava.sameUse()) lava->need<Collider>().enable(false);
    }
};

static const Roster roster{{.ids = {10}, .script = script<SkillYongYanShu>}};
