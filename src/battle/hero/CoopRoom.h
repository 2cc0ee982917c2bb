#pragma once
#include "engine/base/Containers.h"

// What a co-op battle tells the other players of this hero. The online part puts its connection here while a room is
// open; without one the battle is the player's own.
class CoopRoom {
public:
    virtual ~CoopRoom() = default;
    virtual void sendHeroHP_netSync(float hp, float maxhp) = 0;
    virtual void sendReduceHeroHP_netSync(int reduceHP) = 0;
    virtual void sendWalk_netSync(Vec2 target, float facing) = 0;  // kStopped: the hero stands. Below 0 he faces right
    virtual bool sendHeroDie(int maxHP) = 0;                       // with so many he rises again; false: nobody was reached
    virtual void sendBossReduceHp_netSync(double) {}               // damage done to the shared boss since the fight began
    virtual int bossStage() const { return 0; }                    // where the room's boss is fought; 0: nowhere
    virtual float secondsBefore() const { return 0; }              // s of the battle before the player came back to it; 0: he never left
    virtual void placeHeroes() {}                                  // the battle is set up: the others join
    virtual void pickBossSkill(int) {}                             // boss skill 10 or 11 is due: the room's owner aims it and tells all
    virtual void sendEndFight() {}                                 // the player leaves the won battle
    virtual void LeaveRoom() {}

    struct Member { std::string openid, nickname; int hero = 0; };
    virtual List<Member> members() const { return {}; }            // all players of the room, this one too

    static constexpr Vec2 kStopped{-100000, -100000};
    static inline CoopRoom* current = nullptr;
};
