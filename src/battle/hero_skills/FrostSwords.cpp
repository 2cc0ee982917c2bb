#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"

// Swords that freeze monsters and hurt only hostile NPCs: so their row doesn't set them up, as shoot() would.
class FrostSwords : public IPlayerSkill {
protected:
    Object& draw(float angle, float longer) {      // it freezes so many seconds longer than usual
        Object* sword = FactroyManager::CreactSkillBullet(bulletName(), &object(), caster().position(), angle, true);
        if (!sword) throw Failure("a frost sword has no template");
        hits(*sword).setJustBinDong(longer);
        hits(*sword).skillCfg = &row();
        return *sword;
    }
};

// Skill 14: they flash up one after another, anywhere around.
class SkillQingShuangJian : public FrostSwords {
    static constexpr int kMost = 20;
    static constexpr float kFlash = 0.1f;          // s

    Task DeploySkill() override {
        const int swords = row().buttleNum + hero().getAddAttr(AttrType::ammonumber) + hero().getSkillBallisticNum(row().id);
        for (int i = std::min(kMost, swords); i > 0; --i) {
            co_await seconds(kFlash);
            giveBack(draw(float(Global::RDInt(0, 360)), 0), kFlash);
        }
    }
};

// Skill 1401: one that sweeps round in a full circle.
class SkillQingShuangJian_hc : public FrostSwords {
    static constexpr int kWeakening = 32065;       // perk

    Task DeploySkill() override {
        const Ref<Object> sword = draw(0, getattonJustBingDongTimes());
        // Units of the treasure's board get the longer freeze, but nothing else of the perks.
        if (&caster() == &hero().object()) enchant(hits(*sword));
        for (int angle = 6; angle <= 360 && sword.sameUse(); angle += 6) {
            sword->setLocalAngle(float(angle));
            co_await interval();
        }
        Helper::clearSkillButtle(object());
    }

    float getattonJustBingDongTimes() const {
        const int percent = hero().getSkillAddAttr(row().id, AttrType::ATTR_NEWFABAO_ADDXUANBINGTIME);
        return percent > 0 ? float(SD::skillbuff_dic.at(BUFF::BINGDONG).effectTime) * float(percent) / 100 : 0;
    }

    void enchant(simpleButtleControll& hit) const {
        if (level2() == kWeakening && Global::byChance(20)) hit.buff = BUFF::RUOSHUI;
        const int frost = hero().getSkillAddAttr(row().id, AttrType::ATTR_NEWFABAO_ADDBINGSHUANG);
        if (frost < 1) return;
        hit.buff1 = BUFF::BINGSHUANG;
        hit.addbuffLay1 = frost;
    }
};

static const Roster roster{
    {.ids = {14}, .script = script<SkillQingShuangJian>},
    {.ids = {1401}, .script = script<SkillQingShuangJian_hc>},
};
