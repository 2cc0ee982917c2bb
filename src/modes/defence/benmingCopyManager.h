#pragma once
#include "battle/flow/protectObject.h"
#include "config/Modes.h"
#include "modes/defence/DefenceBoard.h"

class monsterStatus;

// The treasure's defence: waves march on a wall and then on the chest behind it. The hero only builds.
class benmingCopyManager : public StageMode {
public:
    Ref<protectObject> protectWall, protectBaoXiang;   // wall, chest
    Ref<Object> rubble;                                // what the wall leaves
    Ref<Object> yardLow, yardHigh, viewCentre;         // the hero stays between the first two; the camera on the third
    List<Ref<Object>> listBaoXiangZhouBian;            // where monsters go once the wall is broken
    FIELDS(protectWall, protectBaoXiang, rubble, yardLow, yardHigh, viewCentre, listBaoXiangZhouBian)

    Ref<DefenceBoard> board;
    Ref<Object> hud;
    Ref<bmGeZi> curBMGeZi;                             // where the hero stands
    Ref<monsterStatus> bossStatus;
    int copyId = 1, sun = 0;                           // layer; spirit stones, which pay for units here
    int curBoci = 0, maxBoci = 0;                      // waves begun, and in all
    // The guide's tasks on the first layer, in their order.
    enum Guide { NoTask, HireWorkers, HireArt, HireMindArt, FirstWave, RaiseArt, LastWave, AllDone };
    int curTaskid = NoTask;                            // a Guide
    int wallStatus = 1;                                // 1 whole to 5 broken
    bool bStartBoci = false, bGameOver = false;        // a wave is under way; the battle is over
    std::optional<float> countdown;                    // s to the next wave; none: a wave is under way, or the guide waits
    float sinceHit = 1;                                // s since wall or chest were struck
    List<DealtCard> dealt;                             // bonuses to choose one from; empty: nothing is to be chosen
    List<int> cardsTaken;                              // rows of fbfapai

    void Init(int layer) override;
    void step() override;
    void hidden() override;
    const bmCopy& getCurBmCopy() const { return SD::bmCopy_dic.at(copyId); }
    void StartBoCi();                                  // starts the next wave, unless one is under way or none is left
    void SetBoss(const Ref<monsterStatus>& boss);
    static void messages(auto&& on) { on("SetBoss", &benmingCopyManager::SetBoss); }
    std::string taskText() const;
    bool asksToHire() const { return curTaskid >= HireWorkers && curTaskid <= HireMindArt; }
    UnitKind::Role roleOfTask() const;                 // what the guide wants hired; else arts

    List<UnitKind> offers(UnitKind::Role role, XI element) const;  // element NONE: all
    // On the hero's cell. Both return why not, as a tip; empty: it is done.
    std::string build(UnitKind kind);
    std::string upgrade();
    void remove(bmGeZi& cell);
    void takeCard(DealtCard card);

private:
    struct Group {                                     // monsters that come together
        int second;                                    // after the wave's start
        List<int> waves;                               // rows of stage_wave
    };
    void runWave();
    void waveCleared();
    void watchHero();
    void onWallHit();
    void watchWall();
    void breakWall();
    void showWall(const std::string& looks);           // "wall_1" to "wall_4", or "break_2"
    bool hasAll(UnitKind kind) const;                  // no more of this worker may be hired. All kinds of workers count
    std::string wayToStones() const;                   // advice for a player who lacks spirit stones
    std::string getRandSkin();                         // looks for a new unit's figure
    int priceOfTask() const;
    bool lacksFighter() const;                         // a wave is under way, no art stands, and the guide still asks to hire
    void payWorkers();
    void boardChanged();                               // a unit came, rose or went
    void updateTask(bool isKillAll);                   // isKillAll: a wave has just been beaten
    void end(bool won);

    List<Group> groups;                                // of this wave, still to come
    float bociTick = 0, lastKuangGongTick = 0;         // s since the wave's start, and since workers were last paid
    double lastWallDamgeTick = 0;                      // game seconds, when a hit on the wall was last shown
    List<int> dicHasUserNPCOnlyID;                     // disciples who have lent their looks to a unit
};
