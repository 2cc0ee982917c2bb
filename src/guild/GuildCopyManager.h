#pragma once
#include "battle/hero/ModeBonuses.h"
#include "guild/Formations.h"
#include "modes/copy/CopyMapRules.h"
#include "state/records/Battle.h"

class monsterStatus;

// On the map of a hunt: a race for damage on a boss that can't fall. When its time is up, the score goes to the server.
class GuildCopyManager : public GuildBonus, public GuildSpoils {
public:
    FormationData formationData;
    Ref<monsterStatus> bossStatus;

    void Init(int fightSceneId) override;
    void step() override;
    static void receive(const std::string& text);      // the server's answer to a score: grants what the fight has earned

    double GetTotalDamage() const override { return totalDamage; }
    float GetAttackRatio() const override { return formationData.attackFinalRatio.GetValue(); }
    float GetDamageRatio() const override { return formationData.damageRatio.GetValue(); }
    float GetDotRatio() const override { return formationData.dotRatio.GetValue(); }
    float GetDotComboChance() const override { return formationData.dotComboChance.GetValue(); }
    float GetShenbingExtraTime() const override { return formationData.shenbingTime.GetValue(); }
    float GetSwordRatio() const override { return formationData.swordRatio.GetValue(); }
    float GetWaterRatio() const override { return formationData.waterRatio.GetValue(); }
    float GetFireRatio() const override { return formationData.fireRatio.GetValue(); }
    float GetWoodRatio() const override { return formationData.woodRatio.GetValue(); }
    float GetLightningRatio() const override { return formationData.lightningRatio.GetValue(); }

private:
    void BossStatus_OnDamageEvent(double damage);
    void showScore();
    void upload();
    void end();

    FightData fightData;               // the terms of this fight
    double totalDamage = 0;            // without the formations' factor of the score
    double fightTime = 0;              // s left
    float lastUpdateTime = 0;          // s on the battle clock when the score was last shown
    bool running = false;              // the time runs; false once the score is sent
    bool isEnd = false;                // the result is open
};
