#include "battle/monster_skills/BossSkill.h"
#include "battle/monster_skills/MonsterSkillSpecInfo.h"
#include "battle/skills/simpleAreButtleControll.h"

// The black turtle grows with every quarter of its hit points that it loses. Its roar and its slams grow with it, its meteors don't.
class XuanGuiBoss : public Component {
public:
    float enlargeaViewRate = 1;        // its size now, in times of its first

    void shown() override { vecInitLocalScalse = object().localScale(); }
    void hidden() override {           // its next life begins small
        stopTweens(object());
        object().setLocalScale(vecInitLocalScalse);
        enlargeaViewRate = 1;
    }
    void step() override {
        constexpr float kGrows = 3;    // s
        constexpr std::pair<float, float> kStages[] = {{0.75f, 1.25f}, {0.5f, 1.5f}, {0.25f, 2}};  // below that share of hit points: size
        const monsterStatus& xuangui = object().need<monsterStatus>();
        if (xuangui.HP <= 0 || xuangui.isBinDong) return;
        for (const auto& [below, size] : kStages) {
            if (float(xuangui.HP) / float(xuangui.MAXHP) >= below || enlargeaViewRate >= size) continue;
            enlargeaViewRate = size;
            scaleTo(object(), vecInitLocalScalse * size, kGrows);  // of several at once the last, and largest, counts
            MonsterSkill::shake(kGrows);
        }
    }

private:
    Vec2 vecInitLocalScalse{1, 1};
};

class TurtleSkill : public BossSkill {
protected:
    float growth() const {
        const XuanGuiBoss* turtle = owner().get<XuanGuiBoss>();
        return turtle ? turtle->enlargeaViewRate : 1;
    }
    // Turns the turtle to the hero, and tells where that part of it is then. Only the picture turns: the nodes of the parts
    // stay where they are when it looks to the right.
    Vec2 turnPart(Ref<Object> MonsterSkillSpecInfo::* part) const {
        face(heroPlace());
        const MonsterSkillSpecInfo* parts = owner().get<MonsterSkillSpecInfo>();
        const Vec2 off = parts ? (parts->*part)->position() - owner().position() : Vec2{};
        return owner().position() + Vec2{off.x * heroSide(), off.y};
    }
};

// A roar about the turtle's head that hurts again and again.
class xuanGuiNuHou : public TurtleSkill {
public:
    float baseRadiusLen = 3;           // reach before the turtle has grown
    FIELDS(baseRadiusLen)

private:
    Task DeploySkill() override {
        constexpr float kGathers = 3;
        const Hold hold = holdOwner();
        const Vec2 head = turnPart(&MonsterSkillSpecInfo::head);
        animate("s2_yuhou");
        shake(float(row().ContinueTime) / 1000);
        const Ref<Object> ready = warn(head, baseRadiusLen * growth(), kGathers);
        co_await seconds(kGathers);

        giveBack(ready);
        Object& houjiao = shoot(row().buttlePre, head, {1, 0});
        houjiao.setLocalScale(baseRadiusLen * growth());
        onGround(houjiao);
        simpleAreButtleControll& zone = houjiao.need<simpleAreButtleControll>();
        zone.radiusLen = baseRadiusLen * growth();
        zone.monsterSta = nullptr;     // its hits come from nobody: nothing strikes back at the turtle
        co_await untilEnded();
    }
};

// Two slams where the turtle's horn is.
class xuanGuiDuoJiao : public TurtleSkill {
public:
    float radius = 3;                  // before the turtle has grown
    FIELDS(radius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        const Vec2 horn = turnPart(&MonsterSkillSpecInfo::jiao);
        for (const float wait : {2.95f, 1.55f}) {
            windUp("s4_bengshan", wait);
            co_await markedBlow(horn, radius * growth(), wait, 0.5f, row().buttlePre);
            shake(0.2f);
        }
        co_await untilEnded();
    }
};

// The turtle draws into its shell, and meteors fall all over the view.
class xuanGuiYunShi : public TurtleSkill {
public:
    int meteors = 8;
    float radius = 2.2f;
    FIELDS(meteors, radius)

private:
    Task DeploySkill() override {
        const Hold hold = holdOwner();
        animate("s3_suoshi");
        for (int i = 0; i < meteors; ++i) {
            co_await seconds(0.5f);
            fall(Helper::randInScreen());
        }
        co_await untilEnded();
    }
    Task fall(Vec2 at) {
        markedBlow(at, radius, 2.3f, 0.2f);
        co_await seconds(2);           // the meteor is seen shortly before its blow
        giveBack(make(row().buttlePre, at), 1);
    }
};

static const Registered<XuanGuiBoss> turtle("XuanGuiBoss");
static const Registered<MonsterSkillSpecInfo> parts("MonsterSkillSpecInfo");
static const Registered<xuanGuiNuHou> roar("xuanGuiNuHou");
static const Registered<xuanGuiDuoJiao> slam("xuanGuiDuoJiao");
static const Registered<xuanGuiYunShi> shower("xuanGuiYunShi");
static const MonsterRoster roster{
    {.ids = {16}, .script = script<xuanGuiNuHou>},
    {.ids = {17}, .script = script<xuanGuiDuoJiao>},
    {.ids = {18}, .script = script<xuanGuiYunShi>},
};
