#include "battle/companions/INpcSkill.h"
#include "engine/data/FieldList.h"

// Skills 37 to 40, wind escape: the unit turns into wind, which nothing touches, and lands in the last second
// of the row's time. What makes casts longer doesn't delay that.
class HuaFengShuSkillDeployerNpc : public INpcSkill {
public:
    Ref<Object> jump, down, yingzi;    // taking off, the blow, the shadow
    FIELDS(jump, down, yingzi)

private:
    bool away = false;                 // hidden and untouchable

    Task DeploySkill() override {
        down->activate(false);
        vanish(true);
        jump->activate(true);
        yingzi->activate(true);
        co_await seconds(float(row().ContinueTime) / 1000 - 1);

        jump->activate(false);
        yingzi->activate(false);
        down->setPosition(owner().position());
        down->activate(true);
        withTraits(*down);
        co_await seconds(0.4f);
        vanish(false);
    }
    void step() override {
        if (hasUnit()) yingzi->setPosition(owner().position());
    }
    void hidden() override { vanish(false); }          // cut short

    void vanish(bool gone) {
        if (std::exchange(away, gone) == gone || !hasUnit()) return;
        unit().showHeroModel(!gone);
        if (unit().boxcollider2D) unit().boxcollider2D->enable(!gone && unit().HP > 0);
    }
};
static const Registered<HuaFengShuSkillDeployerNpc> wind("HuaFengShuSkillDeployerNpc");

static const NpcRoster roster{{.ids = {37, 38, 39, 40}, .script = script<HuaFengShuSkillDeployerNpc>}};
