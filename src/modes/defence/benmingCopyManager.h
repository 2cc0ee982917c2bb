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
    int copyId = 1, sun = 0;                           // layer; what units are paid with
    int curBoci = 0, maxBoci = 0;                      // waves begun, and in all
    enum Guide { NoTask, HireWorkers, HireArt, HireMindArt, FirstWave, RaiseArt, LastWave, AllDone };
    int curTaskid = NoTask;                            // of the guide
    int wallStatus = 1;                                // 1 whole to 5 broken
    bool bStartBoci = false, bGameOver = false;        // a wave is under way; the battle is over
    std::optional<float> countdown;                    // s to the next wave
    float sinceHit = 1;                                // s since wall or chest were struck
    List<DealtCard> dealt;                             // to choose from
    List<int> cardsTaken;

    void Init(int layer) override;
    void step() override;
    void hidden() override;
    const bmCopy& getCurBmCopy() const { return SD::bmCopy_dic.at(copyId); }
    void StartBoCi();                                  // the next wave
    void SetBoss(const Ref<monsterStatus>& boss);
    static void messages(auto&& on) { on("SetBoss", &benmingCopyManager::SetBoss); }
    std::string taskText() const;
    bool asksToHire() const { return curTaskid >= HireWorkers && curTaskid <= HireMindArt; }
    UnitKind::Role roleOfTask() const;                 // what the guide wants hired; else arts

    List<UnitKind> offers(UnitKind::Role role, XI element) const;  // element NONE: all
    // On the hero's cell. These give the reason when they refuse.
    std::string build(UnitKind kind);
    std::string upgrade();
    void remove(bmGeZi& cell);
    void takeCard(DealtCard card);

private:
    struct Group {
        int second;
        List<int> waves;
    };
    void runWave();
    void waveCleared();
    void watchHero();
    void onWallHit();
    void watchWall();
    void breakWall();
    void showWall(const std::string& looks);
    bool hasAll(UnitKind kind) const;                  // as many as he may hire
    std::string wayToStones() const;                   // advice for a player who lacks spirit stones
    std::string getRandSkin();
    int priceOfTask() const;
    bool lacksFighter() const;                         // while the guide still speaks of others
    void payWorkers();
    void boardChanged();
    void updateTask(bool isKillAll);
    void end(bool won);

    List<Group> groups;                                // of this wave, still to come
    float bociTick = 0, lastKuangGongTick = 0;
    double lastWallDamgeTick = 0;                      // game seconds
    List<int> dicHasUserNPCOnlyID;                     // disciples who have lent their looks to a unit
};
