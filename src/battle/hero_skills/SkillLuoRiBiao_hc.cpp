/*
 * Each round sends its darts at even angles, and JianKaiMath sets every dart on its spiral. The
 * number of darts is fixed when the cast begins, but the perk is looked up for each dart, so one
 * gained between rounds counts at once.
 */
#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero_skills/JianKaiMath.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"

// Skills 1601 and 40683, the two ways to fuse skill 16: three rounds of darts that whirl outwards.
class SkillLuoRiBiao_hc : public IPlayerSkill {
    enum Perk { Bleeding = 34064, Healing = 34065 };

    Task DeploySkill() override {
        const int darts = row().buttleNum + hero().getAddAttr(AttrType::ammonumber);
        for (int turn = 0; turn < 90; turn += 30) {    // degrees: each round stands askew to the last
            co_await seconds(0.5f);
            // With 6 darts, 60 degrees apart, the second round flies through the gaps of the
            // first, and the third begins at the first one's angles again.
            for (int i = 0; i < darts; ++i) send(float(turn + i * (360 / darts)));
        }
    }

    void send(float angle) {
        const int perk = hero().getPoSkillFabaoLv2Entries(1601);   // also for 40683
        Object& dart = shoot(angle, perk == Bleeding ? "fabao_luoribiao_hc2_2_1_1" : perk == Healing ? "fabao_luoribiao_hc2_2_2_1" : "");
        dart.need<JianKaiMath>().begin(angle, 8);
        simpleButtleControll& hit = hits(dart);
        hit.throughNumbber = 999999;
        if (perk == Bleeding) hit.setSkAtton(XI::QI, 150);
        if (perk == Healing) hit.callback = [] { game.fightCtrl->addCharStatusHP(2); };
        // Darts of 40683 draw from this list and skip the roll for bleeding, but keep the perk's
        // bullet and effect. For 1601, Bleeding with a bonus of 15 makes 55 percent.
        if (row().id == 40683) {
            hit.listBuffRand = {BUFF::BINGSHUANG, BUFF::ZHUOSHAO, BUFF::LIUXUE, BUFF::ZHONGDU, BUFF::YISHANG};
            hit.randBuffTimes = 1;
        } else if (Global::byChance((perk == Bleeding ? 40 : 0) + hero().getSkillAddAttr(1601, AttrType::ATTR_NEWFABAO_ADDLIUXUEONRATE))) {
            hit.buff = BUFF::LIUXUE;
        }
    }
};

static const Roster roster{{.ids = {1601, 40683}, .script = script<SkillLuoRiBiao_hc>}};
