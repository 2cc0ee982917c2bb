#pragma once
#include "engine/object/Object.h"

class monsterStatus;

// What the hero's rules ask of the skills and effects around it, whatever their scripts are. A script also derives from
// what it can do and puts itself into the hero's field:
//
//     class SkillShenBin110 : public IPlayerSkill, public GuardSwords { ... hero().shentong110 = this; ... };

// Swords that each stop a hit: skills 41904, 110 and 4010140.
class GuardSwords {
public:
    virtual ~GuardSwords() = default;
    int nCurJianNumber = 0;            // left
    virtual void reduceJian() = 0;     // one sword less, never below 0
};

// Armour that breaks in place of a monster's touch: skill 140101.
class TouchArmour {
public:
    virtual ~TouchArmour() = default;
    virtual bool checkKuiJia(monsterStatus& monster) = 0;  // false: the armour isn't up
};

// Answers a hit with a burst: skill 111.
class HitAnswer {
public:
    virtual ~HitAnswer() = default;
    virtual void doSkill() = 0;
};

// Formation of burning shots: skill 6001.
class FireFormation {
public:
    virtual ~FireFormation() = default;
    virtual void addBullet() = 0;
};

// Formation that spends fallen orbs: skill 6002.
class OrbFormation {
public:
    virtual ~OrbFormation() = default;
    virtual void addBullet(int orb) = 0;  // once for each kind
    virtual void creatLongBo() = 0;       // a dragon's wave
};

// The hero's maid, who fights for a moment in another shape.
class Maid {
public:
    virtual ~Maid() = default;
    virtual void HuaXing() = 0;        // at most every ten seconds
};

// An effect that stands for some seconds and acts again and again. Numbers that its maker doesn't set stand in its template.
class StandingEffect {
public:
    virtual ~StandingEffect() = default;
    virtual void StartSkillEffect() = 0;
};

// An effect that shows how many there are of something.
class BuffPre {
public:
    virtual ~BuffPre() = default;
    virtual void fresh(int num) = 0;
};

// Keeps a script by what it can do; none once it is destroyed.
template <class Skill>
class SkillRef {
public:
    SkillRef() = default;
    SkillRef(std::nullptr_t) {}
    SkillRef(Skill* skill) : script(dynamic_cast<Component*>(skill)), skill(skill) {}
    SkillRef(Skill& skill) : SkillRef(&skill) {}

    explicit operator bool() const { return bool(script); }
    Skill* operator->() const { return static_cast<void>(*script), skill; }  // on none it throws
    Object& object() const { return script->object(); }

private:
    Ref<Component> script;
    Skill* skill = nullptr;
};
