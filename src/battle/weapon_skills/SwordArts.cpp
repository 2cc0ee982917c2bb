#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/BulletMove.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Divine ability 40107: swords that fly anywhere and bounce off enemies and the edges of the view.
class SkillShenBin112 : public IPlayerSkill {
    Task DeploySkill() override {
        const int maxButtleNum = row().buttleNum + countOf(ShenTongCtrl::getEquipXinFaAtton(41108)) + hero().getAddAttr(AttrType::ammonumber);
        for (int i = 0; i < maxButtleNum; ++i) {
            Object& sword = shoot(float(Global::RDInt(0, 360)));
            sword.need<BulletMove>().speed = float(row().buttleSpeed) / 100 * (1 + ShenTongCtrl::getEquipXinFaAtton(41109) / 100);
            simpleButtleControll& hit = hits(sword);
            hit.throughNumbber = row().buttleThroughNum;
            hit.setIsReflex();
            hit.setIsWindowReflex(true);
            ShenTongCtrl::setBullet(hero(), row(), sword, &hit, nullptr);
        }
        co_return;
    }
};

// Swords that appear one after the other, each in its place in the template.
class buttle_40202Bianxing : public Component {
public:
    List<Ref<Object>> listObj;         // the swords
    FIELDS(listObj)

    Task startPlay(std::function<void(Object&)> sharpen) {
        for (const Ref<Object>& sword : listObj) sword->activate(false);
        for (const Ref<Object>& sword : listObj) {
            sword->activate(true);
            sharpen(*sword);
            co_await seconds(0.05f);
        }
    }
};
static const Registered<buttle_40202Bianxing> sweepingSwords("buttle_40202Bianxing");

// Divine ability 40202: a ring of ice swords about the hero. Each hit whirls it the other way. Hero 19 in its other form
// sweeps with them instead.
class ShenBin40202 : public TurningRing {
    static constexpr float kRadius = 4.8f, kFast = 400, kSlow = 84;    // units, degrees a second
    bool bLeftRot = true;
    float fastFor = 0;                 // s left
    bool sweeps = false;

    Task DeploySkill() override {
        bLeftRot = true;
        fastFor = 0;
        sweeps = hero().isHero19BianSheng;
        for (; sweeps; co_await seconds(3)) sweep();
        for (int number = -1;; co_await seconds(2)) {
            if (number != getBulletNum()) {
                number = getBulletNum();
                Helper::RemoveAllChildrenPool(object());
                for (const float angle : ring(number)) shoot(angle).moveAlong(kRadius);
            }
            object().eachChild([this](Object& sword) { sharpen(sword); });
        }
    }
    void sweep() {
        Object* swords = FactroyManager::CreactSkillBullet("buttle_hero19_40202_bianXing", &object(), object().position(), 0, true);
        if (!swords) return;
        swords->setRight(game.fightCtrl->getPlayerMoveDir2D());
        swords->need<buttle_40202Bianxing>().startPlay([this](Object& sword) { sharpen(sword); });
        giveBack(swords, 2.5f);
    }
    int getBulletNum() const {
        const int number = row().buttleNum + hero().getAddAttr(AttrType::ammonumber) + countOf(ShenTongCtrl::getEquipXinFaAtton(41212));
        return std::min(number + ShenTongCtrl::getShenBinAttonBulletNum(row()), 3) + game.fightCtrl->getZldgItemCount(91012);
    }

    void sharpen(Object& sword) {
        simpleButtleControll& hit = hits(sword);
        BulletSetting::setBullet(sword, row());
        hit.throughNumbber = 9999999;
        hit.shenbin40202 = *this;
        if (ShenTongCtrl::hasEquipXinfa(41204) && Global::RDInt(1, 100) > 30) frost(hit, 1);
        if (ShenTongCtrl::hasEquipXinfa(41208)) frost(hit, 2);
        if (gift(Gift::IceAndThunder)) hit.buff = BUFF::BINGSHUANG, hit.addbuffLay = 7;
        sword.setLocalScale(sword.localScale() * (1 + ShenTongCtrl::getEquipXinFaAtton(41209) / 100));
        hit.callback = [this] {
            if (shenBinCtrl::hasEquipShenBin(317))
                hero().buffManager->addBuff(BUFF::JIANQI, 0, 0, {}, {});
        };
    }
    static void frost(simpleButtleControll& hit, int stacks) {
        hit.buff = BUFF::BINGSHUANG;
        hit.addbuffLay = stacks;
    }

    void changeRot() override {
        bLeftRot = !bLeftRot;
        fastFor = 2;
    }
    void step() override {
        if (sweeps) return;
        object().setLocalPosition({0, 0.8f});
        const float speed = (fastFor > 0 ? kFast : kSlow) * (1 + ShenTongCtrl::getEquipXinFaAtton(41210) / 100);
        fastFor -= Time::delta();
        object().setLocalAngle(object().localAngle() + (bLeftRot ? -speed : speed) * Time::delta());
    }
};

// Skill 99: the blast of a revival. It ends by itself.
class SkillRelive : public IPlayerSkill {
    Task DeploySkill() override {
        BulletSetting::setBullet(object(), row());
        Collider& circle = object().need<Collider>();
        circle.enable(true);
        co_await seconds(0.3f);
        circle.enable(false);
        co_await seconds(0.3f);
        giveBack(object());
    }
};

static const Roster roster{
    {.ids = {99}, .script = script<SkillRelive>},
    {.ids = {40107}, .script = script<SkillShenBin112>},
    {.ids = {40202}, .script = script<ShenBin40202>},
};
