#pragma once
#include "engine/object/Object.h"

class BulletMove;
class NpcStatus;
class charStatus;
class monsterStatus;
class simpleAreButtleControll;
class simpleButtleControll;
struct monsterSkill;
struct npcSkill;
struct skillConfig;

// What a bullet carries, found once. Only those that the hero shoots have it: they are by far the most.
class BulletInfo : public Component {
public:
    Ref<BulletMove> mv;
    Ref<simpleButtleControll> bc;
    Ref<simpleAreButtleControll> Areabc;

    void made() override;
};

// Gets a bullet from the pool ready: speed, size, damage and side, by who shoots it. Skills add what is special to it
// afterwards.
namespace BulletSetting {

inline int64_t getBulletHate(const charStatus&, const skillConfig&) { return 1; }  // no real damage: the target works that out from the row

void setBullet(Object& go, const skillConfig& skillCFG);                           // shot by the hero
// Armed as the hero's bullet `fromGo` is, but of that one's buffs it gets only those that are drawn at each hit.
void setBullet(Object& go, Object& fromGo);
void setBullet(Object& go, const monsterSkill& skillCFG, monsterStatus& monsterstatus, int throughNumbber);  // hits until it is spent
void setBullet(Object& go, NpcStatus& npc, const npcSkill& skillCFG);
// The same, raised by the hero's level and the disciple's traits: what most scripts shoot.
void setBulletNPC(Object& go, NpcStatus& npc, const npcSkill& skillCFG);
void showSide(Object& go, const NpcStatus& npc);                                   // an enemy's bullet turns red; the two above call this

}  // namespace BulletSetting
