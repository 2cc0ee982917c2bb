#include "battle/hero/HeroScripts.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/SwordRing.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "engine/data/FieldList.h"
#include "state/GameClock.h"

// Mind art 41904: shield swords circle the hero for the whole battle. Each stops a hit; every few seconds there is one more.
class SkillXf41904 : public IPlayerSkill, public GuardSwords {
public:
    List<Ref<Object>> jians;           // what is seen of them: there may be more

    void reduceJian() override { nCurJianNumber = std::max(0, nCurJianNumber - 1); }
    FIELDS(jians)

private:
    float timeIntalnvl = 0;                        // ms between two new ones
    double nextTime = 0;                           // ms, of the next

    Task DeploySkill() override {
        nCurJianNumber = 0;
        nextTime = 0;
        timeIntalnvl = ShenTongCtrl::getEquipXinFaAtton(41904) * 1000;
        hero().xf41904 = this;
        co_return;
    }
    void step() override {
        follow({0, 1});
        circleSwords(jians, nCurJianNumber < 4 ? 40 : 400, nCurJianNumber);    // fast once four are up
        if (gameClock.serverTime < nextTime) return;
        nextTime = gameClock.serverTime + timeIntalnvl;
        ++nCurJianNumber;
    }
};

static const Registered<SkillXf41904> entry("SkillXf41904");
static const Roster roster{{.ids = {41904}, .script = script<SkillXf41904>}};
