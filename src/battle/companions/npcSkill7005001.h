#pragma once

// The sword formation of companions, as far as the hero's other rules share in it: ticks of damage that counted again
// lend the hero more bullets and harder critical hits, for 5 s at a time.
class npcSkill7005001 {
public:
    static void adderWaiHateTimes();           // a tick counted again
    static void reset();                       // at each cast
    static inline int addCricleHate = 0;       // percent on critical hits

private:
    static inline int erWaiHateTimes = 0;      // such ticks since the last cast
    static inline int addBulletNum = 0;
    static inline bool hasAdd = false;         // it is lent
};
