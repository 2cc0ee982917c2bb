#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/CharacterInput.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "modes/herbs/CollectCopyManager.h"

// The valley's turrets, and the shelled flower that only they can open.

using namespace dungeon;

namespace {

// A turret's bolt; it flies along its up axis.
class CollectShooter_bullet : public Component {
public:
    float moveSpeed = 22, LifeTime = 3;
    FIELDS(moveSpeed, LifeTime)

    void Init(const Ref<Object>& shooter) {
        owner = shooter;
        object().need<Body>().velocity = upOf(object()) * moveSpeed;
        FactroyManager::Despawn(object(), LifeTime);
    }
    void touched(const Touch& touch) override {
        Interactable* thing = touch.object().get<Interactable>();
        if (!thing || &touch.object() == owner.get() || !thing->canInteract()) return;
        thing->Interact(object());
        showEffect("tx_ziyuanben_danyao_paotai_bullet_2", object().position(), 2);
        FactroyManager::Despawn(object());
    }

private:
    Ref<Object> owner;
};
const Registered<CollectShooter_bullet> bolt("CollectShooter_bullet");

bool isBolt(const Object& thing) { return thing.get<CollectShooter_bullet>(); }

// A turret that the hero turns and fires while he stands at it.
class CollectShooter : public Component, public Interactable {
public:
    float CDTime = 3, LookDuration = 1;  // s: until the next bolt; that the camera travels to the target
    Ref<Object> aim, bow;              // the first turns, and its up axis is the aim
    Ref<Sprite> line;
    FIELDS(CDTime, LookDuration, aim, bow, line)

    InteractType GetType() const override { return InteractType::Shooter; }
    bool canInteract() const override { return !isCD; }
    void Interact(Object&) override {
        if (!isCD && !looking.running()) Fire();
    }

    void step() override {
        if (const bool here = heroStandsAt(object()); here != bool(uiShoot)) here ? offerButtons() : uiShoot->destroy();
        line->object().activate(uiShoot && !isCD);
        if (line->object().active()) takeAim();
    }

private:
    void offerButtons() {
        uiShoot = addCell("CollectShooterBtn", hud().object());
        uiShoot->moveToIndex(hud().btnBagCollect->object().index());   // below the panels
        for (const auto& [name, side] : {std::pair("LeftBtn", 1.0f), {"RightBtn", -1.0f}})
            partOf<Button>(*uiShoot, name).onTap([this, side] { turn(side); }).onHeld([this, side] { turn(side); });
        partOf<Button>(*uiShoot, "LookBtn").onTap([this] { LookObject(); }).pressableIf([this] { return target && !isCD; });
        partOf<Button>(*uiShoot, "FireBtn").onTap([this] { Interact(*fight().player); }).pressableIf([this] { return !isCD; });
    }

    void turn(float side) const {
        constexpr float kDegrees = 50;                 // a second
        if (!isCD) aim->setAngle(aim->angle() + side * kDegrees * Time::delta());
    }

    // The first thing on the line that can be acted on: the bolt is shot at its middle, and the line's colour tells its `InteractType`.
    // On purpose the line has the same colour for a herb as for nothing.
    void takeAim() {
        constexpr Colour kNothing{1, 1, 1, 0.7f}, kFlower{1, 0.5f, 0, 0.7f}, kKinds[] = {{0, 1, 0, 1}, {0, 0, 1, 1}, kFlower, kFlower, kNothing};
        target = nullptr;
        line->paint.tint = kNothing;
        for (const RayHit& hit : Contacts::ray(object().position(), upOf(*aim), 2000, Layers::of({On::Interact}))) {
            const Interactable* thing = hit.collider->object().get<Interactable>();
            if (!thing || thing == this || !thing->canInteract()) continue;
            target = hit.collider->object();
            line->paint.tint = kKinds[int(thing->GetType())];
            return;
        }
    }

    Task Fire() {
        isCD = true;
        punchScale(*bow, {-0.25f, 0.15f}, 0.3f);
        co_await seconds(0.2f);
        const Vec2 dir = target ? target->position() - object().position() : upOf(*aim);
        Object& shot = *FactroyManager::CreactSkillBullet("CollectShooter_bullet", object().position(), 0, true);
        shot.setUp(dir);
        shot.need<CollectShooter_bullet>().Init(object());
        showEffect("tx_ziyuanben_danyao_paotai_1", object().position(), 2);
        bow->need<Sprite>().paint.tint = {0.4f, 0.4f, 0.4f, 1};
        co_await seconds(CDTime);
        bow->need<Sprite>().paint.tint = kWhite;
        isCD = false;
    }

    void LookObject() {
        if (target && !isCD && fight().player->need<CharacterInput>().isAllowControl) looking = lookAt(*this, target, LookDuration);
    }

    Ref<Object> target;                // what the line met last; a shot set off by another turret's bolt goes there, too
    Ref<Object> uiShoot;               // its buttons, while the hero stands here
    Task looking;
    bool isCD = false;
};
const Registered<CollectShooter> shooter("CollectShooter");

// ---- The flower ----------------------------------------------------------------------------------------------------

// A piece of shell: it swallows the hero's bullets.
class Shell : public Component, public Interactable {
public:
    InteractType GetType() const override { return InteractType::Crustacean; }
    void touched(const Touch& touch) override { swallowBullet(touch); }
};

// Second phase: the shell covers the flower's lower side, and turns that to the hero. A bolt makes it close up and stand still.
class monster_CrustaceanFlower_2 : public Shell {
public:
    float rotationSpeed = 70;          // degrees a second
    float StopTime = 20, RestoreCanStopTime = 10;      // s: closed; then until it can be closed again
    Ref<Object> crustacean_stand, crustacean_bihe, crustacean_notBihe;  // its looks: open, closed, and not to be closed
    FIELDS(rotationSpeed, StopTime, RestoreCanStopTime, crustacean_stand, crustacean_bihe, crustacean_notBihe)

    void shown() override { canStop = true, setClosed(false), crustacean_notBihe->activate(false); }
    void Interact(Object& caster) override {
        if (isBolt(caster) && std::exchange(canStop, false)) closeUp();
    }
    void shatter() {                   // as the flower falls
        stopTasks();
        showEffect("tx_ziyuanben_danyao_hudun_1_2", object().position(), 3);
        object().eachChild([](Object& piece) { piece.activate(false); });
    }
    void step() override {
        if (isStopRotate || !game.fightCtrl) return;
        const float off = std::remainder((heroPlace() - object().position()).degrees() + 90 - object().angle(), 360.0f), most = rotationSpeed * Time::delta();
        object().setAngle(object().angle() + std::clamp(off, -most, most));
    }

private:
    monsterStatus& unit() const { return object().needAbove<monsterStatus>(); }
    void setClosed(bool closed) {
        isStopRotate = closed;
        crustacean_stand->activate(!closed);
        crustacean_bihe->activate(closed);
    }

    Task change(bool closed) {
        setClosed(closed);
        unit().SetParam("bihe", closed);               // mayStart() (StartGates.cpp) asks: the vines need it closed, seeds and needles open
        unit().beenSkillControll = true;
        co_await playOnce(unit(), closed ? "bihe" : "bihe_end");
        unit().beenSkillControll = false;
        unit().characteAnimation->PlayeAnimtion2(closed ? "bihe_stand" : "stand", -1);
    }

    Task closeUp() {
        showEffect("tx_ziyuanben_danyao_hudun_2_2", object().position(), 2);
        showTips("甲壳僵住了，绕到背后去！");
        change(true);
        co_await seconds(StopTime);
        change(false);
        crustacean_notBihe->activate(true);
        co_await seconds(RestoreCanStopTime);
        crustacean_notBihe->activate(false);
        canStop = true;
    }

    bool isStopRotate = false, canStop = true;
};
const Registered<monster_CrustaceanFlower_2> second("monster_CrustaceanFlower_2");

// A patch over the shell's open side, until 2 s after a bolt has struck it.
class monster_TempGap : public Shell {
    void Interact(Object& caster) override {
        if (!isBolt(caster)) return;
        showEffect("tx_ziyuanben_danyao_hudun_3_3", object().need<Collider>().centre(), 2);
        FactroyManager::Despawn(object(), 2);
    }
};
const Registered<monster_TempGap> patch("monster_TempGap");

// First phase: the one weak spot. Only a bolt that comes head-on counts.
class monster_CrustaceanFlower_Gap : public Component, public Interactable {
public:
    Event<> OnBehitGap;
    InteractType GetType() const override { return InteractType::Gap; }
    void Interact(Object& caster) override {
        if (!isBolt(caster)) return;
        const float angle = std::abs(std::remainder(caster.angle() - object().angle(), 360.0f));
        Log::debug("点积结果：" + text::plain(upOf(caster).dot(upOf(object()))));
        Log::debug("夹角角度：" + text::plain(angle));
        if (angle >= 175) OnBehitGap.raise();
    }
};
const Registered<monster_CrustaceanFlower_Gap> weakSpot("monster_CrustaceanFlower_Gap");

// The sleeping flower's shell turns its gap to one turret after the other; when each has hit, the flower itself comes out.
class monster_CrustaceanFlower : public ValleyThing {
public:
    Ref<monster_CrustaceanFlower_Gap> gap;
    Ref<Object> hudunRoot, model, vines;               // the shell that turns; the sleeping flower; what withers when it is dead
    List<Ref<Object>> shooters;
    float LookDuration = 1;            // s that the camera travels to it
    int monsterID = 0;                 // the flower that comes out
    std::string collectItems;          // what it leaves: "item:count,item:count"
    FIELDS(gap, hudunRoot, model, vines, shooters, LookDuration, monsterID, collectItems)

    void Init() override {
        if (valley().isComplete) return object().activate(false);
        gap->OnBehitGap.listen(*this, "flower", [this] { RotateNextShoot(); });
        face(1);
    }
    void touched(const Touch& touch) override {
        if (isBolt(touch.object())) Log::debug("p1击中甲壳了"), FactroyManager::Despawn(touch.object());
        else swallowBullet(touch);
    }

private:
    // The gap lies on the shell's up axis.
    void face(float seconds) const { turnTo(*hudunRoot, (shooters[index]->position() - object().position()).degrees() - 90, seconds).ease(Ease::Linear); }

    void RotateNextShoot() {
        showEffect("tx_ziyuanben_danyao_hudun_1_2", object().position(), 3);
        LookMonster();
        if (++index >= shooters.count()) return breakOpen();
        shakePosition(*model, 0.6f, 0.25f, 30);
        after(1, [this] { face(1.5f); });
        valley().savePos = heroPlace();
    }

    Task LookMonster() {
        hero().closeDamgeBox();
        co_await lookAt(*this, object(), LookDuration);
        hero().showDamgeBox();
    }

    // The flower isn't made `bossStatus`: a hero who falls to it comes back and fights on.
    void breakOpen() {
        hudunRoot->activate(false);
        model->activate(false);
        object().need<Collider>().enable(false);
        callMonster(monsterID, model->position()).dieEndAction = [vines = vines, goods = collectItems](monsterStatus& dead) {
            const Vec2 at = dead.object().position();
            for (const ItemInfo& item : Helper::AnalyzeReward(goods)) throwItem(item, at, Helper::RandomCircle(at, 2), 0.8f, true);
            valley().OnComplete();
            valley().copyAudio->BossEnd();
            hud().closeBossSlider();
            if (Object* shell = dead.object().find("shell")) shell->need<monster_CrustaceanFlower_2>().shatter();
            dead.DieHandle();
            scaleTo(*vines, {0, 0}, 2);
        };
        valley().copyAudio->BossStart();
        hud().showBossSlider();
    }

    int index = 0;                     // of the turret that it faces
};
const Registered<monster_CrustaceanFlower> first("monster_CrustaceanFlower");

}  // namespace
