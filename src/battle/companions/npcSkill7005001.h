#pragma once
#include "battle/companions/INpcSkill.h"

// The sword formation: while it stands, ticks of damage may count again. Enough of those lend the hero more bullets and
// harder critical hits, for 5 s at a time.
class npcSkill7005001 : public INpcSkill {
public:
    static void adderWaiHateTimes();           // a tick counted again
    static void reset();                       // at each cast
    static inline int addCricleHate = 0;       // percent on critical hits

    void step() override;
    void hidden() override;

private:
    Task DeploySkill() override;
    static void takeBack();

    static inline int erWaiHateTimes = 0;      // ticks that counted again since the last cast
    static inline int addBulletNum = 0;
    static inline bool hasAdd = false;         // bullets and harder critical hits are lent now
};
