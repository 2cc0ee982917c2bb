#pragma once
#include "battle/hero/ModeBonuses.h"
#include "modes/dungeon/Dungeon.h"

using pickEquip = getZhuangBeiInfo;    // a piece picked up in this battle

// One layer of the equipment tower: waves, elites at their posts, traps, and the boss once the elites are dead.
class equipCopyManager : public TowerBonus {
public:
    List<Ref<Object>> listJingyingPostion, listBombPostion;  // posts of the elites, and of the traps
    Ref<Object> bossPostion;
    FIELDS(listJingyingPostion, listBombPostion, bossPostion)
    List<pickEquip> listPickEquip;

    void Init(int equipCopyLayer) override;
    std::pair<int, int> getCopyGiftFunctionParam(int funcId) const override { return equipCopyGiftFunctionParamDic.get(funcId, {}); }
    void addGotEquips(int id, int quality) override { listPickEquip.add({id, quality}); }
    List<getZhuangBeiInfo> spoils() const override;
    bool hasAllBossIsDie() const override;             // at once when the last one dies, before checkAllBossDie() has run
    void dropRandEquip(int quality, int count, Vec2 from) override;
    int getLayer() const { return layer; }
    const equipCopy& row() const { return SD::equipCopy_Dic.at(layer); }
    Ref<Object> createTrap(Vec2 postion);
    void dropEquips(const monsterStatus& dead, std::string_view drops);  // drops: written as equipCopy::bossDrops
    void TimerSpeed();                 // the slowing aura
    void step() override;
    void lateFrame() override;

private:
    struct Guard {                     // an elite or a boss, with what points to it
        Ref<monsterStatus> unit;
        EnemyPointer pointer;
        bool waits = false;            // until it is hit
        bool alive() const;
    };
    int x(int function) const { return getCopyGiftFunctionParam(function).first; }  // values of a talent's function; 0 without it
    int y(int function) const { return getCopyGiftFunctionParam(function).second; }
    // moreHP, moreHate: percent of hit points and damage, beyond what the layer's row adds.
    Guard callGuard(int id, Vec2 at, int moreHP, int moreHate, const std::string& drops);
    void dropLoot(const monsterStatus& dead);          // once for each guard
    void callElites();
    void callBosses();
    void useGifts();                   // the talents that the player has unlocked for the tower
    void learnAbility();
    void dropLevels();
    void Timer();                      // drops a healing herb beside the hero
    void layGiftTraps();               // in place of those laid before
    void wakeElites();
    void checkAllBossDie();

    Dict<int, std::pair<int, int>> equipCopyGiftFunctionParamDic;  // by function: both of its values, summed over the talents
    List<Guard> listJingYingMonster, listBossMonster;
    Dict<const monsterStatus*, std::string> loot;      // equipment of the guards that have not dropped it yet
    List<Ref<Object>> listGiftTrap;
    int layer = 0;                     // from 1
    bool hasFreshBoss = false, won = false;            // hasFreshBoss: the boss has appeared
};
