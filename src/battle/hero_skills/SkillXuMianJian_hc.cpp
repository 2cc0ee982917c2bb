#include "battle/hero/charStatus.h"
#include "battle/skills/Homing.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/SkillObject_Base.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"

// Skill 2001, void swords: wave upon wave leaves the hero crosswise and turns to the enemies around.
class SkillXuMianJian_hc : public IPlayerSkill {
    enum Perk { Vortex = 37064, Numbing = 37065, FarReaching = 37066 };
    int perk = 0;

    Task DeploySkill() override {
        perk = level2();
        if (perk == FarReaching) hero().addSkillAttr(row().id, AttrType::ammorange, 100);  // more with each cast
        for (;;) {
            if (perk == Vortex) CreateSkillObject();
            else sendWave();
            co_await seconds(perk == Vortex ? 10 : 0.8f);
        }
    }

    void sendWave() {
        Helper::clearSkillButtle(object());            // what is left of the last wave
        const Targets near = Helper::findTargetCircle(caster(), 6);
        if (near.empty()) return;
        for (int i = 0; i < row().buttleNum; ++i)
            createTraceButtle(near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)], float(i % 4 * 90));
    }

    void createTraceButtle(const Ref<Object>& target, float angle) {
        Object& sword = shoot(angle);
        sword.setPosition(caster().position());
        simpleButtleControll& hit = hits(sword);
        hit.throughNumbber = 1;        // a bonus on piercing makes far-reaching swords stronger instead
        hit.setSkAtton(XI::QI, perk == FarReaching ? float(hero().getBalllisticPass() * 50 + 200) : perk == Numbing ? 200 : 0);
        if (perk == Numbing) {
            hit.buff = Global::byChance(15) ? BUFF::MABI : BUFF::NONE;
            hit.addbuffLay = 1;
        }
        // Slowest and fastest: 20 units a second. The three zeros have no effect.
        if (TraceBulletControll* hunt = sword.get<TraceBulletControll>()) hunt->init(20, 20, 0, 0, 0, target, bulletName());
    }

    void CreateSkillObject() {
        const Object* nearest = Helper::findTargetCircleJustOne(caster(), 6);
        SkillObject_Base::make("SkillObject_Xumie", (nearest ? *nearest : caster()).position()).castBy(row()).StartSkillEffect();
    }
};

static const Roster roster{{.ids = {2001}, .script = script<SkillXuMianJian_hc>}};
