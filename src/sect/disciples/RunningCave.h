#pragma once
#include "state/records/Shared.h"
#include "state/service/CaiLiaoCtrl.h"

struct NpcAttribute;
struct npcInfo;

// What the disciples' rules need of the cave while its scene runs: it then has its own copy of its file and would
// overwrite what is written there. The cave's model is one, and stands in `open` as long as it is active.
class RunningCave {
public:
    static inline RunningCave* open = nullptr;

    virtual List<int> buildingKinds() const = 0;       // of each building on the map
    virtual List<Shared<NpcAttribute>> residents() const = 0;
    // Makes her agent from that template, dresses it, sends it to work and saves the cave.
    virtual void moveIn(const Shared<NpcAttribute>& resident, const std::string& figure) = 0;
    // Frees her work place and her bed, removes her agent, saves the cave and lists the residents anew.
    virtual void moveOut(int onlyId) = 0;
    virtual bool hasOwnRoom(int onlyId) const = 0;     // a guest room for one
    virtual List<needCaiLiao> store() const = 0;
    virtual void takeFromStore(int item, int count) = 0;  // and saves the cave
    virtual void residentsChanged() = 0;               // a realm or an art: its lists show them

protected:
    ~RunningCave() = default;
};

bool hasOwnRoom(const npcInfo& npc);                   // in the open cave, else in the saved one
void letResidentsPractise();                           // those with such a room, while the cave is closed
Shared<NpcAttribute> residentOf(npcInfo& npc);         // a newcomer's record; draws her traits if she has none yet
