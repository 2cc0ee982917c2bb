#include "battle/flow/FightCtrl.h"
#include "battle/hero/ShieldData.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/SkillObject_Base.h"
#include "battle/skills/simpleButtleControll.h"
#include "engine/data/FieldList.h"

// Skills 1701 and 40685, the two ways to fuse skill 17. The hero rides the wind: nothing touches him, and he is faster, until he
// lands with an explosion.
class HuaFengShuSkillDeployer_hc : public IPlayerSkill {
public:
    Ref<Object> jump, down, yingzi;    // taking off, landing, the shadow
    FIELDS(jump, down, yingzi)

private:
    enum Perk { EyeWind = 36064, FollowWind = 36065, WindRing = 36066 };

    Ref<charStatus> status;            // who flies
    float speed = 0;                   // his, on the ground
    float drawnBack = 0;               // how much farther than usual the camera was before he took off

    Task DeploySkill() override {
        // Percent; the bonus for all skills counts a quarter.
        const int longer = hero().getSkillBallisticTime(row().id) + hero().getBallisticTime() / 4 + attribute(AttrType::ATTR_NEWFABAO_ADDFLYTIME);
        const float duration = float(row().ContinueTime) / 1000 * float(100 + longer) / 100;
        const int perk = level2();
        show(nullptr);
        if (perk == WindRing) {        // he stays on the ground
            callWind("SkillObject_WindRing", 5);
            co_return;
        }
        takeOff();
        if (perk == EyeWind) callWind("SkillObject_EyeWind", duration);
        if (perk == FollowWind) callWind("SkillObject_FollowWind", duration);
        co_await seconds(duration - 1);

        show(down.get());
        down->setPosition(caster().position());
        bringViewBack();
        co_await seconds(0.4f);
        explode(perk == EyeWind ? 2 : 1);
        land();
    }
    void step() override {
        if (!yingzi->active()) return;
        yingzi->setPosition(caster().position());
        if (status) status->closeDamgeBox();   // each step: FightCtrl::setWuDi opens it again some time after a choice of perks
    }
    void hidden() override {           // cut short
        bringViewBack();
        land();
    }

    int attribute(AttrType type) const { return hero().getSkillAddAttr(row().id, type); }
    void show(const Object* phase) {
        for (const Ref<Object>& one : {jump, down, yingzi}) one->activate(one.get() == phase);
    }
    void callWind(std::string_view name, float lifeTime) {
        SkillObject_Base::make(name, caster().position()).SetLifeTime(lifeTime).castBy(row()).StartSkillEffect();
    }

    void takeOff() {
        show(yingzi.get());
        jump->activate(true);
        if (&caster() != &hero().object()) return;     // a unit of the board leaves hero and camera alone
        status = hero();
        speed = status->baseSpeed;
        status->baseSpeed = speed * (1.5f + float(attribute(AttrType::ATTR_NEWFABAO_ADDFLYSPEED)) / 100);
        status->closeDamgeBox();
        FightCtrl& fight = *game.fightCtrl;
        drawnBack = std::max(0.f, fight.getCVOrthographicSize() - fight.usualDistance);
        fight.setCameraDistance(fight.usualDistance + drawnBack + 1.2f, 0.2f);
    }
    void bringViewBack() const {
        if (status && game.fightCtrl) game.fightCtrl->setCameraDistance(game.fightCtrl->usualDistance + drawnBack, 0.1f);
    }
    void land() {
        if (!status) return;
        status->baseSpeed = speed;
        status->showDamgeBox();
        status = nullptr;
    }

    void explode(int hate) {
        Object& burst = place(down->position(), "huafengshu_hc_2");
        simpleButtleControll& hit = hits(burst);
        hit.throughNumbber = 999999999;
        hit.hate = hate;               // the damage comes from the row; only few rules ask for this (Hit::brought)
        if (row().id == 40685) hit.buff = BUFF::JIYUN;
        giveBack(burst, 3);
        if (const int percent = attribute(AttrType::ATTR_NEWFABAO_ADDFLYENDADDHUDUN); percent > 0)
            hero().AddShield(ShieldData(float(percent) / 100 * float(hero().getMaxHp()), 3, AttrType::ATTR_NEWFABAO_ADDFLYENDADDHUDUN));
    }
};
static const Registered<HuaFengShuSkillDeployer_hc> wind("HuaFengShuSkillDeployer_hc");

static const Roster roster{{.ids = {1701, 40685}, .script = script<HuaFengShuSkillDeployer_hc>}};
