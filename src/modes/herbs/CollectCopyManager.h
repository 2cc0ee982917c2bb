#pragma once
#include "battle/hero/ModeBonuses.h"
#include "battle/monster_skills/MonsterScripts.h"
#include "battle/monsters/monsterStatus.h"
#include "engine/sound/Sound.h"
#include "modes/dungeon/Dungeon.h"
#include "modes/herbs/HerbAreas.h"
#include "modes/herbs/Poison.h"

enum class CollectCopyType { Collect, Battle };
enum class TriggerArea { Enter, Exit, Boss };
enum class InteractType { Grass, Shooter, Gap, Crustacean, CollectPoint };

// What a turret can aim at, and its bolt acts on.
class Interactable {
public:
    virtual ~Interactable() = default;
    virtual void Interact(Object& caster) = 0;
    virtual bool canInteract() const { return true; }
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
    static constexpr float maxShield = 100, restoreBase = 25, RestoreTime = 2;
    float currentShield = maxShield;

    void Init();
    void OnDamageToShield(float damage);
    void StopRestore() { RestoreTimer = 0; }
    void RestoreSpeedFromPurification(float speed) { restoreSpeed = isBeHit ? restoreSpeed : std::max(restoreSpeed, speed); }
    void step() override;

private:
    Ref<Object> look;
    float restoreSpeed = 0, RestoreTimer = 0;
    bool isBeHit = false;
};

// The valley's music: one track under a layer for each area, all playing, and the boss's in their place.
class CollectCopyAudio : public Component {
public:
    Ref<Sound> baseSource;
    List<Ref<Sound>> sources, bossSource;              // the first layer is the usual one; the boss's opening and loop
    float fadeDuration = 2;
    FIELDS(baseSource, sources, bossSource, fadeDuration)

    void Init();
    void SwitchInMusic(int id) { heard = id; }
    void SwitchOutMusic(int id) { heard = heard == id ? 0 : heard; }
    Task BossStart();
    void BossEnd() { Init(); }
    void frame() override;

private:
    int heard = 0;
    bool boss = false;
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
    Event<> OnPlayerDeathEvent;
    bool isComplete = false;

    void Init(int) override;
    bool HasBoss() const override { return bossStatus.sameUse(); }
    void OnPlayerDeath() override { OnPlayerDeathEvent.raise(); }
    void OnGetItem(const ItemInfo& item) override;
    int wavesLeft() const override { return poison.loopNum; }

    int Register(const Ref<Object>& point, int ownerStageId, CollectPointType type);  // its id: the points count in the map's order
    bool HasCollect(int id) const { return CollectPointDic.has(id); }
    void FinishCollectPoint(const CollectionPointData& pointData, const Ref<Object>& go);
    int herbsHere() const { return normalCount + plusCount; }  // of all kinds, still to be collected; also one that became a monster
    void learnShield();
    void OnBossStart() { setBossDoors(true); }
    void OnComplete();
    void OnClickBag() { dungeon::hud().freshCollectBag(itemDic); }
    void OnClickExitCopy();
    void carryHome();
    void step() override { poison.UpdatePoisons(Time::delta()); }
    void lateFrame() override;

private:
    void LoadCopyData();
    Dict<int, ItemInfo> finds() const;
    void SetCopyUI();
    void lightPoison();
    void setBossDoors(bool shut);

    const CollectCopyData* copyData = nullptr;
    Dict<int, CollectionPointData> CollectPointDic;    // finished, on this visit or before
    Dict<int, ItemInfo> itemDic;                       // the bag
    List<Ref<Object>> targets;                         // points of the better kinds still to be found
    Ref<Object> pointer;
    int points = 0, normalCount = 0, plusCount = 0;    // on the map; still to be collected
    bool left = false;
};

namespace dungeon {

inline CollectCopyManager& valley() { return dynamic_cast<CollectCopyManager&>(*HerbField::current); }
inline Vec2 upOf(const Object& thing) { return Vec2::towards(thing.angle() + 90); }

void allowControl(bool allowed);
Ref<Button> showInteractButton(std::string_view picture, std::string words);
monsterStatus& callMonster(int id, Vec2 at);           // after the hero
Wait playOnce(monsterStatus& unit, std::string_view animation);
void swallowBullet(const Touch& touch);                // if it is one of the hero's
Task lookAt(Component& asker, Ref<Object> target, float travel);  // the camera goes there, stays for 2 s and comes back

}  // namespace dungeon
