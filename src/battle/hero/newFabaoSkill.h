#pragma once
#include "engine/object/Object.h"

// A skill that a treasure casts by itself, outside the hero's scheduler.
struct fabaoExSkill {
    enum Trigger { ByKills = 1, ByTime, ByHits };  // so far all go by time

    int skillid = 0;
    int type = 0;                      // Trigger
    float cd = 0;                      // ByTime: s between two casts
    double lastCd = 0;                 // ByTime: the last cast, on the game clock (s)
    int needKill = 0, kills = 0;       // ByKills: needed for a cast, and counted since the last
    int needHate = 0, hates = 0;       // ByHits: the same

    fabaoExSkill(int id, int type, float cd, int needKill, int needHate);  // the first cast comes after a whole cd
};

// On the hero: casts the extra skills of its treasures. Some only lay a formation, which rules ask for by its id.
class newFabaoSkill : public Component {
public:
    void addSkill(const fabaoExSkill& skill) { lstFaBaSkill.add(skill); }
    List<fabaoExSkill> takeSkills() { return std::exchange(lstFaBaSkill, {}); }  // returns and forgets them
    void addKillMonster();             // counts a kill
    void addHate();                    // counts a hit; nobody calls it yet
    void doSkill(int skillid);         // casts it now
    bool getFaZhengIsDoing(int skillid) const { return dicFaZheng.get(skillid, 0) > 0; }  // this formation stands

    void frame() override;

private:
    template <class Ready> void castIf(fabaoExSkill::Trigger type, Ready&& ready);
    List<fabaoExSkill> lstFaBaSkill;   // of a perk taken twice: two, which are both cast
    Dict<int, int> dicFaZheng;         // formations: how many of each stand
};
