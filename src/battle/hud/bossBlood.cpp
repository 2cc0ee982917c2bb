/*
 * Binds a bar to the boss that arrives with the message "setBoss", then reads his health in each
 * frame and his buffs at intervals. The bar hides itself once that boss is dead or his object no
 * longer serves the same use.
 */
#include "battle/hero/BuffManager.h"
#include "battle/hud/BattleCells.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

namespace {

// A bar that follows one boss by itself, with his buffs under it: for battles that have several.
class bossBlood : public Component {
public:
    Ref<Slider> hpSlider;
    Ref<Text> txtName, txtBlood;
    Ref<Object> listBossBuff;
    FIELDS(hpSlider, txtName, txtBlood, listBossBuff)
    static void messages(auto&& on) { on("setBoss", &bossBlood::Init); }

    void Init(Ref<monsterStatus> boss) {
        // The boss is stored first because freshBossBuff reads him from bossSta; he must be valid
        // here, as his name is read at once.
        bossSta = boss;
        txtName->set(boss->monsterConfig->name);
        freshBossBuff();
    }
    void frame() override {
        constexpr double kBuffsEvery = 1.5;            // s
        // sameUse() is asked before HP is read, so the bar neither follows a missing boss nor
        // shows the health of another one in the same object.
        if (!bossSta.sameUse() || bossSta->HP <= 0) return object().activate(false);
        hpSlider->set(float(bossSta->HP / bossSta->MAXHP));
        txtBlood->set(hitPointsText(bossSta->HP, bossSta->MAXHP));
        // Health is renewed in each frame, the icons only after more than 1.5 s, so a new buff may
        // show that much later.
        if (Time::now() - lastFreshBossBuffTick > kBuffsEvery) freshBossBuff();
    }

private:
    void freshBossBuff() {
        lastFreshBossBuffTick = Time::now();
        showBuffIcons(*bossSta->buffManager, *listBossBuff, dicBossBuffRander);
    }

    Ref<monsterStatus> bossSta;
    double lastFreshBossBuffTick = 0;
    Dict<int, Ref<buffRander>> dicBossBuffRander;      // by buff
};

const Registered<bossBlood> entry("bossBlood");

}  // namespace
