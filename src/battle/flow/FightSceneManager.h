#pragma once
#include "battle/flow/StageMode.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"

class FightSceneManager;
class monsterStatus;

// One phase of a scripted fight, on a node of its map.
class PartData : public Component {
public:
    int dataIndex = 0;                 // row of fightSceneData; the manager sets its own in all

    virtual void OnStart(FightSceneManager&) {}
    virtual void OnUpdate(FightSceneManager&) {}                   // each frame until it ends
    virtual void OnEnd(FightSceneManager&) {}
    virtual bool Condition(FightSceneManager&) { return true; }    // it may end
};

// A boss fight in phases, beside the map's TileScene. A phase ends when its least time is over and its `Condition` holds.
// It starts on a boss stage whose boss comes late (bossTimeToFreshForType2Sec).
class FightSceneManager : public StageMode {
public:
    int fightSceneID = 0;              // row of fightSceneData; the map's own counts when `Init` is given none
    List<int> PartTime;                // least s of each phase
    List<Ref<PartData>> PartDatas;     // the phases, in their order
    Ref<monsterStatus> bossStatus;     // null until the boss has come
    Ref<Collider> sceneBox;            // the arena; nothing reads it
    Dict<std::string, std::any> Params;  // unused
    int currentPartIndex = 0;
    float lastPartTime = 0;            // battle clock at the start of this phase
    bool isStart = false;              // a phase is under way
    int bossHold = 0;                  // number of the skill system's hold on the boss while it is out of reach
    FIELDS(fightSceneID, PartDatas, sceneBox)

    static float PartTimer();          // the battle clock, s
    void Init(int fightSceneId) override;
    void SetBoss(Ref<monsterStatus> boss) { bossStatus = boss; }

    static void messages(auto&& on) { on("SetBoss", &FightSceneManager::SetBoss); }
    void frame() override;
    void hidden() override { isStart = false; }
};
