#include "battle/monster_skills/BossSkill.h"

// Aims at where the target stands, then runs back and forth through that same spot. The monster's own body is what hurts.
class HomingCharge : public BossSkill {
public:
    float TraceSpeed = 3;              // units a second
    float TraceInternal = 2;           // s that it runs one way before it turns
    FIELDS(TraceSpeed, TraceInternal)

protected:
    struct Manner {
        const char *aims, *runs;       // animations
        float readyTime;               // s that it aims
        float lasts;                   // s from the cast on, also in a freeze, which holds the scheduler's clock
    };
    Task charge(Manner manner) {
        const Hold hold = holdOwner();
        const double ends = Time::now() + manner.lasts;
        const Vec2 spot = targetPlace();
        object().setRight(spot - object().position());
        face(spot);
        animate(manner.aims);
        warnDash("monsterDangerLane", object().right() * (TraceSpeed * TraceInternal), manner.readyTime);
        co_await seconds(manner.readyTime);

        animate(manner.runs);
        while (Time::now() < ends) {
            face(spot);
            const Vec2 way = (spot - owner().position()).unit();
            const double turns = std::min(Time::now() + TraceInternal, ends);
            for (; Time::now() < turns; co_await seconds(Time::kStep)) {
                if (!unit().isBinDong) owner().setPosition(owner().position() + way * (TraceSpeed * Time::kStep));
                object().setPosition(owner().position());
            }
        }
        giveBack(object());            // ends the cast
    }
    float continues() const { return float(row().ContinueTime) / 1000; }
};

class MonsterSkillAaoNiuChongCi : public HomingCharge {
    // The second in which the monster aims comes on top of the row's time.
    Task DeploySkill() override { return charge({"s1_chongci_a", "s1_chongci_b", 1, 1 + continues()}); }
};

class MonsterSkillChongCi : public HomingCharge {
    Task DeploySkill() override {
        TraceSpeed = float(row().buttleSpeed) / 1000;  // thousandths here
        return charge({"run", "run", 0.7f, continues()});
    }
};

static const Registered<MonsterSkillAaoNiuChongCi> entry("MonsterSkillAaoNiuChongCi");
static const Registered<MonsterSkillChongCi> small("MonsterSkillChongCi");
static const MonsterRoster roster{
    {.ids = {1}, .script = script<MonsterSkillAaoNiuChongCi>, .whileHeld = true},
    {.ids = {8}, .script = script<MonsterSkillChongCi>, .whileHeld = true},
};
