#pragma once
#include "battle/hero/BUFF.h"
#include "battle/skills/HeroHit.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

// A zone that strikes everyone inside its circle again and again. Whoever made it ends it.
class simpleAreButtleControll : public Component {
public:
    static constexpr int rank = Rank::Movers;

    std::string skillBulletLayer = "Player";   // side: "Player" hits enemies, "Enemy" the hero's side
    float checktick = 0;               // s from one strike to the next; 0: every step
    // s that it has been out in all its uses: now, and at the last strike. So one taken anew may strike at once.
    float flyTimes = 0, lastCheckTick = 0;
    Ref<Collider> circleCollider2D;    // none: it never strikes
    float baseRadiusLen = 0;           // units, at scale 1
    float radiusLen = 0;               // units now
    int64_t hate = 0;                  // damage; of the hero's zones 1: the target works it out from the row
    int critical = 0;                  // chance in percent; counts for skills of the sword element alone
    const skillConfig* skillCfg = nullptr;
    const npcSkill* npcSkillCfg = nullptr;
    Ref<monsterStatus> monsterSta;     // the monster whose zone it is
    Ref<NpcStatus> npcSta;             // or the NPC
    // Percent that each enemy it strikes gets slower, again with every strike. A monster that thaws has its full speed again.
    int reduceMoveSpeed = 0;
    int buff = BUFF::NONE;             // for each enemy it strikes; the hero's side gets none
    int buffHate = 0;                  // kept with the buff; used by no rule
    const shenbing_skillInfo* shenBinSkillInfo = nullptr;
    float lastCallBackTick = 0;        // engine time
    float callBackInterval = 0;        // s between two calls of callback; 0: every hit
    std::function<void()> callback;    // it has hit somebody
    skillAtton skAtton;                // extra element damage; on monsters only of the extra hits

    void setSkAtton(XI xi, float atton) { skAtton = {xi, atton}; }
    void doAttack();                   // strikes everyone inside now
    void CheckMonster(Vec2 centerpos, float radiusLen);        // the same within another radius; centerpos changes nothing
    int getHeroCritical() const;       // chance, percent
    FIELDS(skillBulletLayer, checktick, circleCollider2D, baseRadiusLen, radiusLen, hate, reduceMoveSpeed, buff, buffHate)
    void made() override;
    void shown() override;
    void step() override;

private:
    template <class Unit> void strike(Unit& unit);     // damage
    template <class Unit> void afflict(Unit& unit);    // buffs, ice and slowing
    void tellListener();
    void strikeEnemies(float radius);
    void strikeHeroSide(float radius);

    struct Made {                      // as its template made it
        std::string side;
        float checktick = 0, radiusLen = 0;
        int64_t hate = 0;
        int reduceMoveSpeed = 0, buff = 0, buffHate = 0;
    };
    Made asMade;
    uint32_t use = ~0u;                // the number of its object's use to which this state belongs
};
