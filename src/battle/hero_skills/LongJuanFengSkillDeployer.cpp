/*
 * Spreads the cast's bullets evenly about the object and hands each to JianKaiMath, which moves it
 * from then on. What a hit does is set here, from the cast and the hero.
 */
#include "battle/hero/ShenBinSkill.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/JianKaiMath.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"

// Divine weapon 103: tornadoes that spiral outwards from where the hero stood.
class LongJuanFengSkillDeployer : public Component, public IShenBinSkill {
    void DeploySkill(const ShenBinCast& cast) override {
        for (int i = 0; i < cast.buttleNum; ++i) {
            Object* tornado = FactroyManager::CreactSkillBullet(cast.row.buttlePre, &object(), object().position(), 0, true);
            if (!tornado) return;
            // Whole-number division: 7 tornadoes stand 51 degrees apart, with 54 between the last
            // and the first.
            tornado->need<JianKaiMath>().begin(float(i * (360 / cast.buttleNum)), 5);
            simpleButtleControll& hit = tornado->need<simpleButtleControll>();
            hit.throughNumbber = 9999;
            hit.hate = cast.hate;
            hit.critical = fightHero()->getCritical();
            hit.shenBinSkillInfo = &cast.row;
        }
    }
};
static const Registered<LongJuanFengSkillDeployer> entry("LongJuanFengSkillDeployer");
