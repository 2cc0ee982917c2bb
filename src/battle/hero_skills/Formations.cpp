#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "engine/base/Log.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Formations that stand about single heroes for a whole battle.

// A ring that turns about the hero while it fills.
class GatheringRing : public IPlayerSkill {
protected:
    void turn(float degreesASecond) {
        if (!fightHero()) return;
        follow({0, 0.8f});             // also while they fly off: they go along with him
        if (!sending) object().setAngle(object().angle() + degreesASecond * Time::kStep);
    }
    bool sending = false;              // full: what it gathered flies off
};

// Hero 6: each explosion of a burn adds a flame. Fifteen fly off together.
class SkillBaGua6001 : public GatheringRing, public FireFormation {
    static constexpr int kFull = 15;
    List<Ref<Object>> listbullets;

    Task DeploySkill() override {
        listbullets.clear();
        sending = false;
        hero().skill6001 = this;
        co_return;
    }
    void step() override { turn(160); }

    void addBullet() override {
        if (sending) return;
        Object& flame = shoot(-168 + 24 * float(listbullets.count()));     // 15 fill the ring
        flame.moveAlong(3);
        flame.setLocalScale(flame.localScale() * (1 + ShenTongCtrl::getEquipXinFaAtton(41309) / 100));
        setFlying(flame, false);
        hits(flame).buff = BUFF::ZHUOSHAO;
        listbullets.add(flame);
        if (listbullets.count() == kFull) sendBullet();
    }

    Task sendBullet() {
        sending = true;
        co_await seconds(1);
        const Targets near = Helper::findTargetCircle(hero().object(), 6);
        for (const Ref<Object>& flame : listbullets) {
            flame->setRight(near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - flame->position());
            setFlying(*flame, true);
        }
        co_await seconds(4);
        Helper::RemoveAllChildrenPool(object());
        listbullets.clear();
        sending = false;
    }
    void setFlying(Object& flame, bool flies) const {      // else it hangs in the ring and hurts nobody
        flame.need<BulletMove>().speed = flies ? float(row().buttleSpeed) / 100 : 0;
        flame.need<Collider>().enable(flies);
    }
};
static const Registered<SkillBaGua6001> burning("SkillBaGua6001");

// Heroes 13 and 131: four different orbs burst into a hundred stacks of sword qi, and much sword qi calls a dragon.
class SkillBaGua6002 : public GatheringRing, public OrbFormation {
    struct Orb { const char *marker, *burst; float angle; };
    static constexpr Orb kOrbs[] = {{"mingzuo_13_2_1_2", "mingzuo_13_2_1_3", 135}, {"mingzuo_13_2_2_2", "mingzuo_13_2_2_3", 45},
                                    {"mingzuo_13_2_3_2", "mingzuo_13_2_3_3", -45}, {"mingzuo_13_2_4_2", "mingzuo_13_2_4_3", -135}};
    List<int> dicHZLHGot;              // kinds of orbs gathered: 1 to 4
    int dragons = 0;                   // under way

    Task DeploySkill() override {
        dicHZLHGot.clear();
        sending = false;
        dragons = 0;
        hero().skill6002 = this;
        co_return;
    }
    void step() override { turn(40); }

    void addBullet(int hzlhid) override {
        if (sending || hzlhid < 1 || hzlhid > 4 || dicHZLHGot.contains(hzlhid)) return;
        const Orb& orb = kOrbs[hzlhid - 1];
        Log::debug(std::string("strhzlhdrop=") + orb.marker);
        show(orb.marker, orb.angle, 3);
        dicHZLHGot.add(hzlhid);
        if (dicHZLHGot.count() == 4) burst();
    }
    void show(std::string_view name, float angle, float distance) {
        if (Object* made = FactroyManager::CreactSkillBullet(name, &object(), object().position(), angle, true)) made->moveAlong(distance);
    }

    Task burst() {
        sending = true;
        Helper::RemoveAllChildrenPool(object());
        for (const Orb& orb : kOrbs) show(orb.burst, orb.angle, 1.8f);
        co_await seconds(1);
        Helper::RemoveAllChildrenPool(object());
        hero().buffManager->addBuff(BUFF::JIANQI, 0, 0, {}, {}, 100);
        dicHZLHGot.clear();
        sending = false;
    }

    void creatLongBo() override {
        if (dragons < 3) dragon();
    }
    Task dragon() {
        const Ref<IPlayerSkill> wave = castSkill(403022, object().position());
        if (!wave) co_return;
        ++dragons;
        co_await seconds(float(SD::skillInfo_Dic.at(403022).ContinueTime / 1000));  // whole seconds
        --dragons;
        if (wave) endCast(wave->object());
    }
};
static const Registered<SkillBaGua6002> orbs("SkillBaGua6002");

// Hero 8: a talisman circles him, on whom this object hangs. Each hit sends it back the other way, fast, and charges his other talismans.
class SkillBaGuaHero8 : public TurningRing {
public:
    Ref<Object> objFu;                 // the talisman
    FIELDS(objFu)

private:
    bool bLeftRot = true;              // clockwise
    float fastFor = 0;                 // s left

    Task DeploySkill() override {
        bLeftRot = true;
        fastFor = 0;
        simpleButtleControll& hit = hits(*objFu);
        hit.throughNumbber = 99999;
        hit.hero8Skill = *this;        // hears of its hits: changeRot
        for (;; co_await seconds(2)) hit.hate = damage();      // real damage, as no row strikes; it grows with the battle level
    }
    int64_t damage() const {
        constexpr int kByRealm[] = {5, 7, 12, 25, 58, 150, 420, 1300};      // a realm is ten levels
        const int64_t hate = game.fightCtrl->attonHateByFightLv(kByRealm[clamp((game.lv - 1) / 10, 0, int(std::size(kByRealm)) - 1)]);
        // The effect gives a fifth more, as to all talismans (setHits in fufaCtrl.cpp).
        return hero().zhuangbeiBuff.has(AttrType::E_HP_MORE50_AddHate) && hero().HP > float(hero().getMaxHp()) / 2 ? hate * 6 / 5 : hate;
    }

    void changeRot() override {
        bLeftRot = !bLeftRot;
        fastFor = 2;
        hero().sksys->addFuNeng(20);   // percent of the energy that each has now
    }
    void step() override {
        const float speed = fastFor > 0 ? 1000 : 200;
        fastFor -= Time::kStep;
        object().setLocalAngle(object().localAngle() + (bLeftRot ? -speed : speed) * Time::kStep);
    }
};
static const Registered<SkillBaGuaHero8> talisman("SkillBaGuaHero8");
