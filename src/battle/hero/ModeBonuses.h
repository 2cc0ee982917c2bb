#pragma once
#include "battle/flow/StageMode.h"
#include "battle/hero/Attributes.h"
#include "core/pure/Goods.h"
#include "engine/object/Object.h"

struct skillConfig;

// What the modes add to the hero's formulas and rules. A mode's manager is one of these and stands here while it runs.

// The board of the natal-treasure defence: its cells take the place of the player's own mind arts.
class NatalBoard : public Component {
public:
    virtual bool hasEquipXinfa(int id) const = 0;
    virtual int getEquipXinFaNumber(XI xi) const = 0;  // how many of that element
    virtual int getFuZhuFaBaoAttr(int skillid, AttrType attribute) const = 0;  // of the cell that holds the skill; else 0

    static inline Ref<NatalBoard> current;
};

// The guild's formation.
class GuildBonus : public StageMode {
public:
    void Init(int) override { current = this; }
    virtual float GetShenbingExtraTime() const = 0;  // factor of a divine weapon's time
    virtual double GetTotalDamage() const = 0;       // done to the guild's boss
    virtual float GetDotComboChance() const { return 0; }  // 0..1: a tick of a buff's damage counts twice
    virtual float GetDamageRatio() const { return 1; }     // factors of hits and of lasting damage
    virtual float GetDotRatio() const { return 1; }
    virtual float GetSwordRatio() const { return 0; }      // added to an element's factor
    virtual float GetWaterRatio() const { return 0; }
    virtual float GetFireRatio() const { return 0; }
    virtual float GetWoodRatio() const { return 0; }
    virtual float GetLightningRatio() const { return 0; }

    static inline Ref<GuildBonus> current;
};

// The equipment tower.
class TowerBonus : public StageMode {
public:
    void Init(int) override { current = this; }
    virtual std::pair<int, int> getCopyGiftFunctionParam(int funcId) const = 0;  // both values of a talent's function; zeros without it
    virtual void addGotEquips(int id, int quality) = 0;  // a piece was picked up
    virtual List<getZhuangBeiInfo> spoils() const = 0;  // what he has picked up, and what still lies about
    virtual bool hasAllBossIsDie() const = 0;        // of this floor
    virtual void dropRandEquip(int quality, int count, Vec2 from) = 0;  // thrown around that place

    static inline Ref<TowerBonus> current;
};

// The herb valley.
class HerbField : public StageMode {
public:
    void Init(int) override { current = this; }
    Vec2 savePos;                                    // where a fallen hero comes back
    virtual bool HasBoss() const = 0;                // one is alive
    virtual void OnPlayerDeath() = 0;
    virtual void OnGetItem(const ItemInfo& item) = 0;

    static inline Ref<HerbField> current;
};
