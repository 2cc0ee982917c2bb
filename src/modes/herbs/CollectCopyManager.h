#pragma once
#include "battle/hero/ModeBonuses.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monsters/monsterStatus.h"
#include "engine/sound/Sound.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/herbs/HerbAreas.h"
#include "modes/herbs/Poison.h"

enum class CollectCopyType { Collect, Battle };        // an area is explored when its better herbs are gathered, or when its boss is dead
// A plant that makes a safe zone, a turret, the flower's weak spot, its shell, a herb.
enum class InteractType { Grass, Shooter, Gap, Crustacean, CollectPoint };

// What a turret can aim at, and its bolt acts on. Some also react to the hero himself.
class Interactable {
public:
    virtual ~Interactable() = default;
    virtual void Interact(Object& caster) = 0;         // caster: the bolt, or the hero
    virtual bool canInteract() const { return true; }  // false: the turret's aim and its bolt pass over it
    virtual InteractType GetType() const = 0;
};

// A thing of the valley that wants to know when a visit begins.
class ValleyThing : public Component {
public:
    virtual void Init() = 0;
};

// Takes the poison before the hero's hit points do, and fills up again after a rest.
class CollectCopyShield : public Component {
public:
    static constexpr float maxShield = 100;            // points
    static constexpr float restoreBase = 25;           // points a second
    static constexpr float RestoreTime = 2;            // s of rest after a hit, before it fills up
    float currentShield = maxShield;

    void Init();
    void OnDamageToShield(float damage);
    void StopRestore() { RestoreTimer = 0; }           // the rest begins anew: the poison still harms the hero
    // In a safe zone; it goes on filling up so fast until the next hit.
    void RestoreSpeedFromPurification(float speed) { if (!isBeHit) restoreSpeed = std::max(restoreSpeed, speed); }
    void step() override;

private:
    Ref<Object> look;
    float restoreSpeed = 0, RestoreTimer = 0;          // points a second; s of rest so far
    bool isBeHit = false;                              // from a hit until the rest is over
};

// The valley's music: one track under a layer for each area, all playing, and the boss's in their place.
class CollectCopyAudio : public Component {
public:
    Ref<Sound> baseSource;
    List<Ref<Sound>> sources, bossSource;              // the first layer is the usual one; the boss's opening and loop
    float fadeDuration = 2;                            // s
    FIELDS(baseSource, sources, bossSource, fadeDuration)

    void Init();
    void SwitchInMusic(int id) { heard = id; }         // the hero comes into the area of that layer of `sources`
    void SwitchOutMusic(int id) { heard = heard == id ? 0 : heard; }  // and leaves it
    Task BossStart();
    void BossEnd() { Init(); }
    void frame() override;

private:
    int heard = 0;                                     // place in `sources`
    bool boss = false;                                 // his music plays
};

// One visit to the herb valley. Only leaving by the exit keeps anything of it.
class CollectCopyManager : public HerbField, public BossLoops {
public:
    Ref<CollectCopyAudio> copyAudio;
    FIELDS(copyAudio)
    static void messages(auto&& on) { on("OnClickExitCopy", &CollectCopyManager::OnClickExitCopy), on("OnClickBag", &CollectCopyManager::OnClickBag); }

    PoisonCycle poison;
    Ref<CollectCopyShield> playerShield;
    Ref<monsterStatus> bossStatus;
    Event<> OnPlayerDeathEvent;                        // the hero has fallen: poison, gathering and fights break off
    bool isComplete = false;                           // the area is explored: its exit is open

    void Init(int) override;
    bool HasBoss() const override { return bossStatus.sameUse() && bossStatus->HP > 0; }
    void OnPlayerDeath() override { OnPlayerDeathEvent.raise(); }
    void OnGetItem(const ItemInfo& item) override;
    int wavesLeft() const override { return poison.loopNum; }

    // For each herb as a visit begins. ownerStageId: its area, as two may share a map. Returns its id, counted from 0 in the map's order.
    int Register(const Ref<Object>& point, int ownerStageId, CollectPointType type);
    bool HasCollect(int id) const { return CollectPointDic.has(id); }
    void FinishCollectPoint(const CollectionPointData& pointData, const Ref<Object>& go);
    int herbsHere() const { return normalCount + plusCount; }  // of all kinds, still to be collected; also one that became a monster
    void learnShield();                                // the hero gets his shield, if he has none yet
    void OnBossStart() { setBossDoors(true); }
    void OnComplete();                                 // the area is explored
    void OnClickBag() { dungeon::hud().freshCollectBag(itemDic); }
    void OnClickExitCopy();                            // asks first, when the bag at home can't hold all
    void carryHome();                                  // saves what was found, and leaves
    void step() override { poison.UpdatePoisons(Time::delta()); }
    void lateFrame() override;

private:
    void LoadCopyData();
    Dict<int, ItemInfo> finds() const;                 // by item: the bag, and what still lies about
    void SetCopyUI();
    void lightPoison();
    void setBossDoors(bool shut);

    const CollectCopyData* copyData = nullptr;
    Dict<int, CollectionPointData> CollectPointDic;    // finished, on this visit or before
    Dict<int, ItemInfo> itemDic;                       // by item: the bag of this visit
    List<Ref<Object>> targets;                         // points of the better kinds still to be found
    Ref<Object> pointer;                               // the arrow to the nearest of them
    int points = 0;                                    // registered so far
    int normalCount = 0, plusCount = 0;                // herbs still to be collected: usual ones, and those of better kinds
    bool left = false;
};

namespace dungeon {

inline CollectCopyManager& valley() { return dynamic_cast<CollectCopyManager&>(*HerbField::current); }
inline Vec2 upOf(const Object& thing) { return Vec2::towards(thing.angle() + 90); }  // its up axis in the world

void allowControl(bool allowed);                       // whether the player can steer the hero
bool heroStandsAt(const Object& thing);                // within its collider: also while nothing can touch him, as after a choice of perks
Ref<Button> showInteractButton(std::string_view picture, std::string words);  // destroy its parent to take it away
monsterStatus& callMonster(int id, Vec2 at);           // it hunts the hero
Wait playOnce(monsterStatus& unit, std::string_view animation);  // until it has played; "appear" in place of one that the figure lacks
void swallowBullet(const Touch& touch);                // if one of the hero's bullets touches, it goes
// The camera goes there within `travel` seconds, stays for 2 and comes back; so long the hero stands. The task ends with `asker`.
Task lookAt(Component& asker, Ref<Object> target, float travel);

}  // namespace dungeon
