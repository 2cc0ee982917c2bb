#include "battle/flow/FightCtrl.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Homing.h"
#include "battle/skills/IPlayerSkill.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleButtleControll.h"
#include "core/pure/Global.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

// Skills 16 and 40907, bouncing darts: one at each enemy near, the rest anywhere.
class SkillFeiBiao : public IPlayerSkill {
    Task DeploySkill() override {
        const Targets near = enemiesWithin(6);
        for (int i = 0; i < count(); ++i) {
            Object& dart = i < near.count() ? shootAt(*near[i]) : shoot(float(Global::RDInt(0, 360)));
            hits(dart).setIsReflex();
            hits(dart).setIsWindowReflex(true);
        }
        co_return;
    }
};

// Skill 20, hunting darts: they rise from the hero, then each turns to its enemy.
class SkillFeiDao2 : public IPlayerSkill {
    Task DeploySkill() override {
        const Targets near = enemiesWithin(5);
        if (near.empty()) co_return;
        for (int i = 0; i < std::max(1, count()); ++i) createTraceButtle(near[i < near.count() ? i : Global::RDInt(0, near.count() - 1)]);
    }

    void createTraceButtle(const Ref<Object>& target) {
        Object& dart = shoot(float(Global::RDInt(30, 60)));
        hits(dart).throughNumbber = 1;
        // 14 to 15 units a second; the three numbers after that have no effect.
        if (TraceBulletControll* hunt = dart.get<TraceBulletControll>()) hunt->init(14, 15, 0, 90, 0, target, bulletName());
    }
};

class SkillFeiDao2_hc : public SkillFeiDao2 {};   // the same under other names; no skill casts them yet
class SkillFeiDao3 : public SkillFeiDao2 {};
static const Registered<SkillFeiDao2_hc> hunting("SkillFeiDao2_hc");
static const Registered<SkillFeiDao3> huntingToo("SkillFeiDao3");

// A stream of darts from around the hero. No skill casts it yet: a template may carry it.
class SkillFeiDao : public IPlayerSkill {
    Task DeploySkill() override {
        const Targets near = enemiesWithin(6);
        const Vec2 sendDir = near.empty() ? game.fightCtrl->getPlayerMoveDir() : near[0]->position() - object().position();
        for (int i = 0; i < count(); ++i) {
            co_await interval();
            shootTo(sendDir).setPosition(hero().object().position() + Global::aside());
        }
    }
};
static const Registered<SkillFeiDao> stream("SkillFeiDao");

// ---- Side swords -------------------------------------------------------------------------------------------------

// Blades that dart out of one place, one after another.
class CiShiZhengSon : public Component {
public:
    static constexpr int rank = Rank::Movers;
    List<Ref<Object>> list;            // the blades

    void Init(const skillConfig& row) {
        skconfig = &row;
        curIndex = 0;
        for (const Ref<Object>& blade : list) blade->activate(false);
    }
    FIELDS(list)
    void made() override {
        for (const Ref<Object>& blade : list) places.add(blade->localPosition());
    }
    void step() override {
        flytimes += Time::kStep;       // a blade goes at every second step
        if (flytimes <= Time::kStep || !skconfig || curIndex >= list.count()) return;
        flytimes = 0;
        Object& blade = *list[curIndex];
        blade.moveTo(&object());       // a spent blade was taken out of it
        blade.setLocalPosition(places[curIndex++]);
        blade.setLocalAngle(0);
        blade.activate(true);
        BulletSetting::setBullet(blade, *skconfig);
    }

private:
    List<Vec2> places;                 // where each begins
    const skillConfig* skconfig = nullptr;
    int curIndex = 0;                  // the next to go
    float flytimes = 0;                // s since the last
};
static const Registered<CiShiZhengSon> blades("CiShiZhengSon");

// Skill 2: swords to the side that the hero faces and to the other, in turn.
class SkillCiShiZheng : public IPlayerSkill {
    Task DeploySkill() override {
        for (int i = 0; i < count(); ++i) {
            // A unit of the treasure board strikes up and down, along the wall.
            const bool onWall = &caster() != &hero().object(), first = i % 2 == 0;
            const bool forward = onWall ? first : first == game.fightCtrl->getPlayerIsRight();
            Object& sword = shoot((onWall ? 90 : 0) + (forward ? 0 : 180));
            sword.setLocalScale(1);    // its blades grow with the range, and would grow twice
            if (CiShiZhengSon* son = sword.get<CiShiZhengSon>()) son->Init(row());
            co_await seconds(0.3f);
        }
    }
};

// Skill 201: four rings of waves about the hero, each wider than the one before. A wave hurts as it rises.
class SkillCiShiZheng_hc : public IPlayerSkill {
    static constexpr int kStunning = 20066;        // perk
    static constexpr float kRising = 0.1f;         // s

    Task DeploySkill() override {
        int ring = 0;
        for (const int waves : {10, 16, 24, 30}) {
            const List<Ref<Object>> risen = rise(waves, ring++);
            co_await seconds(kRising);
            for (const Ref<Object>& wave : risen)
                if (wave.sameUse()) wave->need<Collider>().enable(false);
            co_await seconds(std::max(float(row().buttleInterval) / 1000 - kRising, Time::kStep));
        }
    }

    List<Ref<Object>> rise(int waves, int ring) {
        const bool stuns = Global::byChance(29) && level2() == kStunning;
        List<Ref<Object>> risen;
        for (const float angle : fan(waves, 360)) {
            Object& wave = shoot(angle);
            wave.moveAlong(1.5f * float(ring + 1));
            wave.setLocalScale(2 + 0.2f * float(ring));
            wave.need<Collider>().enable(true);
            simpleButtleControll& hit = hits(wave);
            hit.throughNumbber = 999;
            if (stuns) hit.buff = BUFF::XUANYUN2;
            risen.add(wave);
        }
        return risen;
    }
};

static const Roster roster{
    {.ids = {2}, .script = script<SkillCiShiZheng>},
    {.ids = {16, 40907}, .script = script<SkillFeiBiao>},
    {.ids = {20}, .script = script<SkillFeiDao2>},
    {.ids = {201}, .script = script<SkillCiShiZheng_hc>},
};
