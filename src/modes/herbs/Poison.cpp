#include "modes/herbs/Poison.h"
#include "core/effects/Voices.h"
#include "modes/herbs/CollectCopyManager.h"

// Poison, and what shelters from it.

using namespace dungeon;

namespace {

enum class PurificationType { Normal, Restore, Plus };  // see PurificationGrass

// A safe zone: it heals, and fills the shield faster. The plant that raises it sets how fast.
class Purification : public Component {
public:
    PurificationType purificationType = PurificationType::Normal;
    FIELDS(purificationType)
    float restoreShieldSpeed = 0, restoreHpSpeed = 0;  // points and percent a second

    // In the square about its circle.
    bool HasPlayer(Vec2 targetPos) const { return object().need<Collider>().bounds().contains(targetPos); }
    void step() override {
        if (!HerbField::current || !HasPlayer(heroPlace()) || hero().HP <= 0) return;
        if (valley().playerShield) valley().playerShield->RestoreSpeedFromPurification(restoreShieldSpeed);
        if ((healing += restoreHpSpeed * Time::delta()) >= 1) hero().RestorePercentHp(std::exchange(healing, 0));
    }

private:
    float healing = 0;                 // percent due: a step's share would be cut to nothing
};
const Registered<Purification> zone("Purification");

// The plant that makes safe zones. The usual one raises a zone and a wall for a while, Restore heals at a stroke, and Plus, the
// great tree, keeps its zone for ever.
class PurificationGrass : public ValleyThing, public Interactable {
public:
    PurificationType purificationType = PurificationType::Normal;
    Ref<Sprite> plant;
    Ref<Object> dir_sr;                                // the arrow that shows to which side the wall will face
    Ref<Object> SavePlayerPos;                         // where the tree brings a fallen hero back
    float restoreShieldSpeed = 50, restoreHpSpeed = 2; // see Purification; Restore heals that percent at once
    float LifeTime = 14, CdTime = 3;                   // s that its zone lasts; s from then until it can be used again
    FIELDS(purificationType, plant, dir_sr, SavePlayerPos, restoreShieldSpeed, restoreHpSpeed, LifeTime, CdTime)

    void Init() override {
        if (purificationType == PurificationType::Plus) raise("Purification_Plus");
    }
    InteractType GetType() const override { return InteractType::Grass; }
    bool canInteract() const override { return ready && purificationType == PurificationType::Normal; }  // by a turret's bolt
    void Interact(Object& caster) override {
        if (!ready) return Log::debug(isCd ? "还处于冷却中" : "已经生成安全区了");
        live(object().position() - caster.position());
    }

    void touched(const Touch& touch) override {
        if (!isHero(touch) || purificationType != PurificationType::Plus) return;
        valley().learnShield();
        valley().savePos = SavePlayerPos->position();
    }

    void step() override {
        const bool offers = purificationType != PurificationType::Plus && ready && heroStandsAt(object()), heals = purificationType == PurificationType::Restore;
        dir_sr->activate(offers && !heals);
        if (offers) dir_sr->setRight(object().position() - heroPlace());
        if (!offers && InteractBtn) InteractBtn->object().parent()->destroy();
        if (!offers || InteractBtn) return;
        InteractBtn = showInteractButton("btn_ui_ziyuanben_danyao_xianglu_1", heals ? "服食" : "结界");
        InteractBtn->onTap([this] { Interact(*fight().player); });
    }

private:
    Ref<Object> raise(std::string_view name) const {
        Object& made = *FactroyManager::CreactFightMapPrefab(name, object().position());
        Purification& safe = made.need<Purification>();
        safe.restoreShieldSpeed = restoreShieldSpeed, safe.restoreHpSpeed = restoreHpSpeed;
        return made;
    }

    Task live(Vec2 way) {              // the wall stands across this direction
        ready = false;
        Voices::play("skill_wood", 0.8f, 0.05f);
        if (purificationType == PurificationType::Restore) {
            const float heal = hero().MaxHP * restoreHpSpeed / 100;
            hero().HP = std::max(hero().HP, std::min(hero().MaxHP, hero().HP + heal));  // levels may have raised him beyond MaxHP
            hero().Piaoxue(toInt(roundEven(heal)));
            hero().freshHPSlider();
        } else {
            Object& wall = *FactroyManager::CreactFightMapPrefab("Purification_Wall", object().position());
            wall.setRight(way);
            FactroyManager::Despawn(wall, LifeTime);
            FactroyManager::Despawn(raise("Purification"), LifeTime);
        }
        co_await seconds(LifeTime);
        isCd = true;
        plant->paint.tint = {0.4f, 0.4f, 0.4f, 1};
        co_await seconds(CdTime);
        plant->paint.tint = kWhite;
        punchScale(plant->object(), {0.2f, 0.2f}, 0.4f);
        ready = true, isCd = false;
    }

    Ref<Button> InteractBtn;
    bool ready = true, isCd = false;   // it can be used; it rests after its zone has gone
};
const Registered<PurificationGrass> grass("PurificationGrass");

enum class TriggerArea { Enter, Exit, Boss };          // where waves of poison begin, where they end, where the boss takes them over

// Where the hero's way crosses it, waves of poison begin or end.
class PoisonTrigger : public ValleyThing {
public:
    TriggerArea curTriggerArea = TriggerArea::Enter;
    List<Ref<PoisonTrigger>> otherTrigger;             // the ways out of an entrance, and the other way round
    PoisonCycle::Poisons poisons;
    PoisonWorkInfo workInfo;
    FIELDS(curTriggerArea, otherTrigger, poisons, workInfo)

    void Init() override { valley().OnPlayerDeathEvent.listen(*this, "poison", [this] { CancelPoison(); }); }
    void step() override {
        if (!heroStandsAt(object())) return;
        const bool leaves = curTriggerArea == TriggerArea::Exit;
        if (leaves && isEnable) CancelPoison();
        if (leaves || isEnable || poisons.empty()) return;
        ChangeTriggerArea(true);
        if (curTriggerArea == TriggerArea::Boss) valley().poison.SetCurrentPoisonsFromBoss(poisons);
        else valley().poison.SetCurrentPoisons(poisons, workInfo);
    }

private:
    void CancelPoison() { valley().poison.CancelCurrentPoison(), ChangeTriggerArea(false); }
    void ChangeTriggerArea(bool result) {              // `isEnable` here and at the partners
        isEnable = result;
        for (const Ref<PoisonTrigger>& other : otherTrigger) other->isEnable = result;
    }
    bool isEnable = false;             // its waves have been started, and not ended by an exit or a death
};
const Registered<PoisonTrigger> trigger("PoisonTrigger");

const Layers kWalls = Layers::of({On::PurificationWall});

}  // namespace

static const Registered<Poison> entry("Poison");

// Stretches a sheet of the template over that part of the zone: units from its object.
void Poison::cover(std::string_view name, float from, float to) const {
    Object* sheet = object().find(name);
    if (!sheet) return;
    sheet->activate(to > from);
    sheet->setLocalPosition({from, OffsetY});
    sheet->setLocalScale({std::max(to - from, 0.01f), Width});
}

void Poison::StartWarnWind() {
    cover("warmWind", 0, MaxLength);
    showTips("毒风将至，快寻避处");
}
void Poison::StopWarnWind() { cover("warmWind", 0, 0); }

void Poison::CreatePoisonWind() {
    nearEnd = farEnd = 0;
    Voices::play("skill_wind", 1, 0.05f);
}

void Poison::PoisonAddBox() {
    if (farEnd <= MaxLength) farEnd += Time::kStep * MoveSpeed;
}

// The near end comes up to the far one, with at least 50 units a second.
void Poison::PoisonReduceBox(float reduceTime) { nearEnd = std::min(farEnd, nearEnd + std::max(farEnd / reduceTime, 50.0f) * float(Time::kStep)); }

void Poison::StartWeakPoison() {
    after(3, [this] { armed = true; });
}

bool Poison::contains(Vec2 place) const {
    const Vec2 local = object().toLocal(place);
    if (poisonType == PoisonType::Weak) return armed && local.length() <= Width / 2;
    return local.x > nearEnd && local.x < farEnd && std::abs(local.y - OffsetY) <= Width / 2;
}

// Any safe zone keeps a weak poison off; a strong one only a wall upwind, or the tree's zone.
bool Poison::isSheltered(Vec2 place) const {
    const bool weak = poisonType == PoisonType::Weak;
    for (const Collider* one : Contacts::inCircle(place, 1, Layers::of({On::Default})))
        if (const Purification* safe = one->object().get<Purification>(); safe && safe->HasPlayer(place) && (weak || safe->purificationType == PurificationType::Plus))
            return true;
    if (weak) return false;
    const bool walled = !Contacts::inBox(object().toWorld({(nearEnd + farEnd) / 2, OffsetY}), {farEnd - nearEnd, Width}, object().angle(), kWalls).empty();
    return !Contacts::ray(place, object().right() * -1, walled ? 200 : 10, kWalls).empty();  // a wall outside the poison shelters only close behind it
}

void Poison::countHero(bool inside) {
    if (std::exchange(hasHero, inside) != inside && game.fightCtrl && fight().chinfo) hero().InPoisonCount += inside ? 1 : -1;
}

void Poison::step() {
    if (!HerbField::current || game.isFightStop) return;
    countHero(contains(heroPlace()));
    if (!hasHero || isSheltered(heroPlace())) return;
    const Ref<CollectCopyShield> shield = valley().playerShield;
    if (shield && shield->currentShield > 0) return shield->OnDamageToShield(Time::delta() * DamageBase);
    if (shield) shield->StopRestore();
    // A step's share would be cut to nothing on a weak hero, so it is dealt in whole percents.
    if ((harm += Time::delta() * DamageHpBase) < 1) return;
    hero().OnDamagePerSecond(std::exchange(harm, 0));
    hud().onHeroDamage(0.01f);         // the share of his hit points, more or less
}

// Puffs drift down the wind, as far as it has come.
void Poison::frame() {
    constexpr int kPuffs = 90;
    Object* puffs = object().find("puffs");
    if (!puffs) return;
    cover("cloud", nearEnd, farEnd);
    puffs->activate(farEnd > nearEnd);
    if (!puffs->active()) return;
    while (puffs->childCount() < kPuffs) addCell("Particle_Wind", *puffs);
    for (int i = 0; i < kPuffs; ++i) {
        const float along = std::fmod(float(Time::now()) * (7 + float(i * 7 % 11) / 2) + float(i * i % 97) * 3.7f, MaxLength), across = (float(i) + 0.5f) / kPuffs - 0.5f;
        Object& puff = *puffs->child(i);
        puff.activate(along > nearEnd && along < farEnd);
        puff.setLocalPosition({along, OffsetY + across * Width});
    }
}
