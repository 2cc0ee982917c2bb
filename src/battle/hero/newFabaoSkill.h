#pragma once
#include "engine/object/Object.h"

// A skill that a treasure casts by itself, outside the hero's scheduler.
struct fabaoExSkill {
    int skillid = 0;
    int type = 0;                      // 1 after so many kills, 2 every so many seconds, 3 after so many hits
    float cd = 0;                      // s
    double lastCd = 0;                 // GameManager.flyTimes of the last cast
    int needKill = 0, kills = 0;
    int needHate = 0, hates = 0;

    fabaoExSkill(int id, int type, float cd, int needKill, int needHate);  // counted from now
};

class newFabaoSkill : public Component {
public:
    void addSkill(const fabaoExSkill& skill) { lstFaBaSkill.add(skill); }
    List<fabaoExSkill> takeSkills() { return std::exchange(lstFaBaSkill, {}); }  // none is cast any more
    void addKillMonster();
    void addHate();
    void doSkill(int skillid);         // an id without a row in its tables does nothing
    bool getFaZhengIsDoing(int skillid) const { return dicFaZheng.get(skillid, 0) > 0; }  // the formation stands

    void frame() override;

private:
    template <class Ready> void castIf(int type, Ready&& ready);
    List<fabaoExSkill> lstFaBaSkill;   // one perk taken twice stands here twice
    Dict<int, int> dicFaZheng;         // formations: how many of each stand
};
