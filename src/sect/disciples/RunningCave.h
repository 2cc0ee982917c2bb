#pragma once
#include "state/records/Shared.h"
#include "state/service/CaiLiaoCtrl.h"

struct NpcAttribute;
struct npcInfo;

// What the disciples' rules ask of the cave while its scene runs. The scene then holds the cave's data in memory and will write
// its file anew, so a change to the file itself would be lost. ModelDongFu implements this.
class RunningCave {
public:
    static inline RunningCave* open = nullptr;         // null while the cave's scene doesn't run

    virtual List<int> buildingKinds() const = 0;       // for each building on the map, its row of BuiltDic
    virtual List<Shared<NpcAttribute>> residents() const = 0;
    // Puts her on the map, sends her to work and saves the cave. figure: template with her look, "npcAppear1" but for a rare disciple.
    virtual void moveIn(const Shared<NpcAttribute>& resident, const std::string& figure) = 0;
    virtual void moveOut(int onlyId) = 0;              // frees her work place and her bed, takes her off the map and saves the cave
    virtual bool hasOwnRoom(int onlyId) const = 0;     // she lives in a guest room, not in a house that four share
    virtual List<needCaiLiao> store() const = 0;       // the goods in the cave's store
    virtual void takeFromStore(int item, int count) = 0;  // and saves the cave
    virtual void residentsChanged() = 0;               // call it when a resident's realm or arts change: the cave's screens show them

protected:
    ~RunningCave() = default;
};

bool hasOwnRoom(const npcInfo& npc);                   // the same, in the open cave or else in the saved one
void letResidentsPractise();                           // credits cultivation to all with an own room; for use while the cave is closed
Shared<NpcAttribute> residentOf(npcInfo& npc);         // the cave's record of a disciple who moves in; draws her traits if she has none yet
