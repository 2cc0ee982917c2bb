// Two divine abilities of swords that change their way at each hit, and the blast of a revival.
#include "battle/weapon_skills/DivineArt.h"

// Divine ability 40107: swords that fly anywhere and bounce off enemies and the edges of the view.
class SkillShenBin112 : public DivineArt {
    Task DeploySkill() override {
        const int maxButtleNum = row().buttleNum + countOf(art(kMoreSwords)) + attr(AttrType::ammonumber);
        for (int i = 0; i < maxButtleNum; ++i) {
            Object& sword = readied(shoot(float(Global::RDInt(0, 360))));
            sword.need<BulletMove>().speed = speed() * byArt(kFasterSwords);
            hits(sword).setIsReflex();
            hits(sword).setIsWindowReflex(true);
        }
        co_return;
    }
};

// The swords of hero 19's sweep: they appear one after the other, each in its place in the template.
class buttle_40202Bianxing : public Component {
public:
    List<Ref<Object>> listObj;         // the swords
    FIELDS(listObj)

    Task startPlay(std::function<void(Object&)> sharpen) {             // sharpen: readies a sword
        for (const Ref<Object>& sword : listObj) sword->activate(false);
        for (const Ref<Object>& sword : listObj) {
            sword->activate(true);
            sharpen(*sword);
            co_await seconds(0.05f);
        }
    }
};
static const Registered<buttle_40202Bianxing> sweepingSwords("buttle_40202Bianxing");

// Divine ability 40202: a ring of ice swords about the hero. Each hit turns it the other way, and for two seconds faster. Hero 19 in its
// other form sweeps with them instead.
class ShenBin40202 : public TurningRing {
    static constexpr float kRadius = 4.8f;             // units
    static constexpr float kFast = 400, kSlow = 84;    // degrees a second
    bool bLeftRot = true;              // turns clockwise
    float fastFor = 0;                 // s left in which it is fast
    bool sweeps = false;               // hero 19 does

    Task DeploySkill() override {
        bLeftRot = true;
        fastFor = 0;
        sweeps = hero().isHero19BianSheng;
        for (; sweeps; co_await seconds(3)) sweep();   // until the cast ends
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
    int getBulletNum() const {         // at most three, as its card says; only the room dungeon's sword cases add more
        const int number = row().buttleNum + hero().getAddAttr(AttrType::ammonumber) + countOf(DivineArt::art(DivineArt::kMoreFrostSwords));
        return std::min(number + ShenTongCtrl::getShenBinAttonBulletNum(row()), 3) + DivineArt::swordCases();
    }

    void sharpen(Object& sword) {
        simpleButtleControll& hit = hits(sword);
        BulletSetting::setBullet(sword, row());
        hit.throughNumbber = 9999999;
        hit.shenbin40202 = *this;      // calls changeRot()
        if (DivineArt::wears(DivineArt::kOftenFrost) && Global::RDInt(1, 100) > 30) frost(hit, 1);
        if (DivineArt::wears(DivineArt::kAlwaysFrost)) frost(hit, 2);
        if (gift(Gift::IceAndThunder)) frost(hit, 7);
        DivineArt::enlarge(sword, DivineArt::byArt(DivineArt::kLargerFrost));
        hit.callback = [this] {
            if (shenBinCtrl::hasEquipShenBin(317)) hero().buffManager->addBuff(BUFF::JIANQI, 0, 0, {}, {});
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
        object().setLocalPosition({0, 0.8f});          // it hangs below its caster (Casts.cpp)
        const float speed = (fastFor > 0 ? kFast : kSlow) * DivineArt::byArt(DivineArt::kFasterFrost);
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
