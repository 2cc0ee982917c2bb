#pragma once
#include "battle/companions/INpcSkill.h"

// The sword formation of the disciple at the hero's side: while it stands, ticks of lasting damage may count again. With a mind art
// of hers, enough of those lend the hero more bullets and harder critical hits for 5 s.
class npcSkill7005001 : public INpcSkill {
public:
    static void adderWaiHateTimes();           // a tick counted again
    static void reset();                       // at each cast
    static inline int addCricleHate = 0;       // lent: percent on critical hits

    void step() override;
    void hidden() override;

private:
    Task DeploySkill() override;
    static void takeBack();                    // what is lent

    static inline int erWaiHateTimes = 0;      // ticks that counted again since the last cast
    static inline int addBulletNum = 0;        // lent: bullets
    static inline bool hasAdd = false;         // something is lent now: no tick counts meanwhile
};
