#include "battle/flow/Places.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "core/effects/Voices.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "modes/herbs/CollectCopyManager.h"
#include "state/Player.h"

// The valley's herbs, the monsters that sleep in it, and what stands in the way.

using namespace dungeon;

namespace {

// Ends what still() began; also sets the boss going once it has risen.
void rouse(monsterStatus& unit) {
    unit.object().tag = "Enemy";
    unit.beenSkillControll = unit.bLimitMove = false;
    unit.maxSpeed = unit.initialSpeed;
    unit.OpenBox2D();
    unit.characteAnimation->AddDBEventListener();
    unit.characteAnimation->PlayeAnimtion3("run", -1);
}

// A monster that can't be hit is not aimed at either.
void still(monsterStatus& unit, bool hittable) {
    unit.beenSkillControll = unit.bLimitMove = true;
    unit.maxSpeed = 0;
    unit.object().tag = hittable ? "Enemy" : "Untagged";
    hittable ? unit.OpenBox2D() : unit.CloseBox2D();
}

// On the object of a CollectionPoint or an EnemySpawnPoint: says what happens as their monsters wake and die.
class MonsterActionHelperBase : public Component {
public:
    virtual void OnAwake(monsterStatus&) {}            // of a disguised group only
    virtual void OnDie(monsterStatus&) = 0;
};

// ---- Herbs ---------------------------------------------------------------------------------------------------------

// A herb. The hero gathers it by holding a button. The enemy kinds turn into a monster and the boss kind calls one: such a point
// is finished once that is dead.
class CollectionPoint : public ValleyThing, public Interactable {
public:
    CollectPointType pointType = CollectPointType::Normal;
    Ref<Sprite> model;
    Ref<Object> fx_light, freshPos;    // its glow; where its monster belongs
    int enemyId = 0;                   // the monster; of the boss kind the guard
    int ownerStageId = 0;              // the area that it belongs to
    int storyId = 0;                   // boss kind: the dialogue before the guard comes
    float radius = 1.5f, backDistance = 20;  // units: how far its items leap; how far from `freshPos` its monster goes
    std::string collectItems;          // "item:count,item:count"
    FIELDS(pointType, model, fx_light, freshPos, enemyId, ownerStageId, storyId, radius, backDistance, collectItems)

    void Init() override {
        id = valley().Register(object(), ownerStageId, pointType);
        if (valley().HasCollect(id)) collectCount = collectMaxCount(), UpdateModel();
        valley().OnPlayerDeathEvent.listen(*this, "point", [this] { PlayerDeathHandle(); });
    }
    InteractType GetType() const override { return InteractType::CollectPoint; }
    bool canInteract() const override { return InteractBtn && !isCollect && collectCount < collectMaxCount(); }
    void Interact(Object&) override {                  // the button is held; a turret's bolt does the same while the hero stands here
        if (canInteract()) gathering = gather();
    }
    void SetMonster(monsterStatus& unit) { monster = unit; }

    void step() override {
        if (!heroStandsAt(object())) dropButton();
        else if (!InteractBtn && collectCount < collectMaxCount()) offerButton();
        if (!monster || (monster.sameUse() && monster->HP > 0)) return;
        ShowDropItem(std::exchange(monster, nullptr)->object().position());
        FinishPoint();
    }

private:
    bool hidesEnemy() const { return pointType == CollectPointType::Enemy || pointType == CollectPointType::EnemyPlus; }
    int collectMaxCount() const { return pointType == CollectPointType::Normal || hidesEnemy() ? 1 : 3; }

    void holdHero(bool gathers) const {
        CharacterArmatureAnimtion& figure = *hero().characteAnimation;
        allowControl(!gathers);
        gathers ? figure.RemoveDBEventListener() : figure.AddDBEventListener();
        figure.PlayeAnimtion2(gathers ? "get" : "stand", 0);
    }

    // One step. The next needs the button to be let go first.
    Task gather() {
        constexpr float kSeconds = 1;
        Log::debug("开始交互");
        isCollect = true;
        holdHero(true);
        shakePosition(model->object(), kSeconds, 0.08f, 20);
        const Ref<Image> progress = partOf<Image>(*InteractBtn->object().parent(), "progress");
        for (float spent = 0; spent < kSeconds; spent += Time::kStep) {
            progress->fill = spent / kSeconds;
            co_await seconds(Time::kStep);
        }
        gathering = {};                                // the step is done: letting go breaks nothing off any more
        progress->fill = 0;
        holdHero(false);
        Voices::play("hit_wood", 0.8f, 0.05f);
        ++collectCount;
        Log::debug("当前采集次数" + std::to_string(collectCount));
        if (collectCount < collectMaxCount()) ShowDropItem(object().position());
        else gathered();
    }

    void CancelInteract() {
        isCollect = false;
        if (!gathering.running()) return;
        gathering.stop();
        if (game.fightCtrl) holdHero(false);
        if (InteractBtn) partOf<Image>(*InteractBtn->object().parent(), "progress").fill = 0;
    }

    void offerButton() {
        InteractBtn = showInteractButton("btn_ui_ziyuanben_danyao_caiyao_1", "按住采集");
        InteractBtn->onHeld([this] { Interact(*fight().player); }).onUp([self = Ref(*this)] { if (self) self->CancelInteract(); });
    }

    void dropButton() {
        CancelInteract();
        if (const Ref<Button> button = std::exchange(InteractBtn, nullptr)) button->object().parent()->destroy();
    }

    void gathered() {
        dropButton();
        UpdateModel();
        if (hidesEnemy()) return void(turnIntoEnemy());
        if (pointType != CollectPointType::Boss) return ShowDropItem(object().position()), FinishPoint();
        showJuQing(storyId, hud().object().parent(), [this] {
            ShowDropItem(object().position());
            ShowEnemy(freshPos->position());           // the guard, who only calls the boss
        });
    }

    monsterStatus& ShowEnemy(Vec2 at) {
        monsterStatus& unit = callMonster(enemyId, at);
        unit.SetBackPoint(freshPos, backDistance);
        if (const Ref<MonsterActionHelperBase> action = object().get<MonsterActionHelperBase>())
            unit.dieEndAction = [action](monsterStatus& dead) { action->OnDie(dead); };
        return unit;
    }

    Task turnIntoEnemy() {
        monster = ShowEnemy(object().position());
        still(*monster, false);
        co_await playOnce(*monster, "change");
        if (monster) rouse(*monster);
    }

    // A monster that outlived the hero goes back into its herb as soon as it is free to move.
    Task PlayerDeathHandle() {
        const auto lives = [this] { return monster.sameUse() && monster->HP > 0; };
        co_await until([=, this] { return !lives() || !monster->beenSkillControll; });
        if (!lives()) co_return;
        FactroyManager::Despawn(std::exchange(monster, nullptr)->object());
        collectCount = 0;
        UpdateModel();
    }

    void UpdateModel() {
        const bool spent = collectCount >= collectMaxCount();
        model->object().activate(!spent || !hidesEnemy());
        model->paint.tint = spent ? Colour{0.35f, 0.35f, 0.3f, 0.6f} : kWhite;
        fx_light->activate(!spent);
    }

    void ShowDropItem(Vec2 from) const {
        for (const ItemInfo& item : Helper::AnalyzeReward(collectItems)) throwItem(item, from, Helper::RandomCircle(from, radius), 0.8f, true);
    }
    void FinishPoint() { valley().FinishCollectPoint({id, ownerStageId, pointType}, object()); }

    Ref<monsterStatus> monster;                        // whose death finishes it
    Ref<Button> InteractBtn;
    Task gathering;
    int id = -1;                       // its number on the map
    int collectCount = 0;              // steps done
    bool isCollect = false;                            // a step has begun, and the button has not been let go since
};
const Registered<CollectionPoint> point("CollectionPoint");

// The slain guard burrows to the middle of the glade and calls the mushroom king up.
class MonsterActionFreshBoss1_1 : public MonsterActionHelperBase {
public:
    int monsterID = 0, storyId = 0;    // the boss; the dialogue after its death
    PoisonCycle::Poisons bossPoisons;  // those that it calls
    FIELDS(monsterID, storyId, bossPoisons)

    void OnDie(monsterStatus& guard) override { callBoss(guard); }

private:
    Task callBoss(Ref<monsterStatus> guard) {
        const Vec2 spawnBossPos = bossStart(fight().curStage()), way = spawnBossPos - guard->object().position();
        valley().OnBossStart();
        co_await playOnce(*guard, "die");
        guard->characteAnimation->PlayeAnimtion3("move_underground", -1);
        if (way.x != 0) way.x > 0 ? guard->characteAnimation->SkillLookatRight() : guard->characteAnimation->SkillLookatLeft();
        co_await moveTo(guard->object(), spawnBossPos, way.length() / guard->initialSpeed).ease(Ease::Linear).pending();
        valley().copyAudio->BossStart();
        co_await playOnce(*guard, "call_boss");
        FactroyManager::Despawn(guard->object());

        const Ref<monsterStatus> boss = valley().bossStatus = callMonster(monsterID, spawnBossPos);
        boss->buffManager->addBuff(BUFF::MONSTER_BATI, 0, 0, {}, {});
        boss->SetParam("Poisons", bossPoisons);
        boss->dieEndAction = [this](monsterStatus& dead) { end(dead); };
        object().need<CollectionPoint>().SetMonster(*boss);
        hud().showBossSlider();
        co_await playOnce(*boss, "out-to-ground");
        if (boss->HP > 0) rouse(*boss);
    }

    void end(monsterStatus& boss) const {
        if (const std::any patch = boss.GetParam("weakPoison"); patch.has_value()) FactroyManager::Despawn(std::any_cast<Ref<Object>>(patch));
        valley().bossStatus = nullptr;
        valley().poison.CancelCurrentPoison();
        valley().OnComplete();
        valley().copyAudio->BossEnd();
        valley().savePos = boss.object().position();
        showJuQing(storyId, hud().object().parent());
        hud().closeBossSlider();
        hero().showDamgeBox();                         // he can be hit again, if something kept him from it
        boss.DieHandle();
    }
};
const Registered<MonsterActionFreshBoss1_1> entrance("MonsterActionFreshBoss1_1");

// A tree demon's gaze lies on the hero as long as it is awake.
class MonsterActionShuyao : public MonsterActionHelperBase {
    void OnAwake(monsterStatus& unit) override { hero().buffManager->addBuff(BUFF::TONGGUANG, 0, 0, {}, unit); }
    void OnDie(monsterStatus& unit) override {
        hero().buffManager->removeBuffFromMonster(BUFF::TONGGUANG, unit);
        unit.DieHandle();
    }
};
const Registered<MonsterActionShuyao> gaze("MonsterActionShuyao");

// ---- Sleepers ------------------------------------------------------------------------------------------------------

// A group of monsters that sleeps.
class EnemySpawnPoint : public ValleyThing {
public:
    // Hit: all wake once one is hit. Enter: each wakes when the hero is near it. TriggerAll: all wake when he is near their middle.
    enum class TriggerCondition { Hit, Enter, TriggerAll };
    TriggerCondition condition = TriggerCondition::Enter;
    List<int> enemyIdList;
    List<Ref<Object>> spawnPoint;      // their places, in turn; none: within the radius
    float checkTick = 0.2f;            // s between two looks at who wakes
    float radius = 3, backDistance = 20;  // units; how far one goes from its place, if the group has an action
    float triggerRadius = 5;           // units: how near the hero may come
    float broadcastRadius = 4;         // units: how near sleepers of any group are woken by one that wakes
    bool disguised = false;            // they change as they wake, and sleep again when the hero falls
    FIELDS(condition, enemyIdList, spawnPoint, checkTick, radius, backDistance, triggerRadius, broadcastRadius, disguised)

    void Init() override {
        action = object().get<MonsterActionHelperBase>();
        for (int i = 0; i < enemyIdList.count(); ++i) {
            const Ref<Object> back = spawnPoint.empty() ? Ref(object()) : spawnPoint[i % spawnPoint.count()];
            const Vec2 post = back->position() + (spawnPoint.empty() ? placeInCircle(i) : Vec2{});
            monsters.add({callMonster(enemyIdList[i], post), post, FactroyManager::CreactFightMapPrefab("valleySleep", post)});
            lull(monsters.back());
            if (!action) continue;                     // the others may go anywhere
            monsters.back().unit->SetBackPoint(back, backDistance);
            monsters.back().unit->dieEndAction = [action = action](monsterStatus& dead) { action->OnDie(dead); };
        }
        valley().OnPlayerDeathEvent.listen(*this, "group", [this] { OnPlayerDeath(); });
        repeat("check", checkTick, checkTick, [this] { check(); });
    }

private:
    struct EnemyTrigger {
        Ref<monsterStatus> unit;
        Vec2 post;                     // where it sleeps
        Ref<Object> snore;             // over the sleeper
        bool isAwake = false;
        bool alive() const { return unit.sameUse() && unit->HP > 0; }
        bool sleepsWithin(float distance, Vec2 place) const { return !isAwake && alive() && (post - place).length() < distance; }
    };

    // Each has a sector of its own, so that no two lie on each other.
    Vec2 placeInCircle(int index) const {
        return Vec2::towards((float(index) + Global::RDFloat(0, 0.4f)) * 360 / float(enemyIdList.count())) * (radius * Global::RDFloat(0.6f, 1));
    }

    void lull(EnemyTrigger& one) const {
        one.isAwake = false;
        still(*one.unit, condition == TriggerCondition::Hit);
        one.unit->characteAnimation->RemoveDBEventListener();
        one.unit->characteAnimation->PlayeAnimtion3("stand", -1);
    }

    void check() {
        const bool hit = std::ranges::any_of(monsters, [](const EnemyTrigger& one) { return !one.alive() || one.unit->lastBehatePlayer > 0; });
        const bool all = condition == TriggerCondition::Hit ? hit : condition == TriggerCondition::TriggerAll && (heroPlace() - object().position()).length() < triggerRadius;
        const float near = condition == TriggerCondition::Enter ? triggerRadius : 0;
        for (const EnemyTrigger& one : monsters) one.snore->activate(!one.isAwake && one.alive());
        for (int i = 0; i < monsters.count(); ++i)
            if (monsters[i].sleepsWithin(all ? 1e6f : near, heroPlace())) OnAwakeHandle(i);
    }

    Task OnAwakeHandle(int index) {
        EnemyTrigger& one = monsters[index];           // the list stays as it is
        one.isAwake = true;
        if (disguised) {
            if (action) action->OnAwake(*one.unit);
            co_await playOnce(*one.unit, "change");
        }
        if (!one.alive() || !one.isAwake) co_return;
        rouse(*one.unit);
        if (disguised) co_return;                      // these wake no neighbours
        co_await seconds(0.6f);                        // its first steps wake the neighbours
        valley().object().eachBelow<EnemySpawnPoint>([&](EnemySpawnPoint& group) {
            for (int i = 0; i < group.monsters.count(); ++i)
                if (group.monsters[i].sleepsWithin(broadcastRadius, one.post)) group.OnAwakeHandle(i);
        });
    }

    void OnPlayerDeath() {
        for (EnemyTrigger& one : monsters) {
            if (!disguised || !one.isAwake || !one.alive()) continue;
            if (one.unit->skillSystem) one.unit->skillSystem->removeAllSkill();
            one.unit->object().setPosition(one.post);
            one.unit->HP = one.unit->MAXHP;
            one.unit->lastBehatePlayer = 0;
            lull(one);
        }
    }

    List<EnemyTrigger> monsters;
    Ref<MonsterActionHelperBase> action;
};
const Registered<EnemySpawnPoint> group("EnemySpawnPoint");

// ---- On the way ----------------------------------------------------------------------------------------------------

// Brambles in the way: the hero's skills wear them down.
class CollectCopyObstacle : public Component {
public:
    int hitNumMax = 6, limit_lv = 0;   // hits that it bears; the player's level that it takes
    Ref<Object> go_life, go_mid, go_destory;           // its looks: whole, half worn down, broken
    FIELDS(hitNumMax, limit_lv, go_life, go_mid, go_destory)

    void touched(const Touch& touch) override {
        if (touch.object().layer != On::PlayerSkill) return;
        const Vec2 at = touch.other.closest(object().position());
        // Brambles don't hold up the skills of a hero below their level.
        if (game.lv < limit_lv) return void(showEffect("tx_ziyuanben_danyao_zhangai_break_2", at, 1));
        if (Time::now() - time > 0.1) time = Time::now(), showEffect("tx_ziyuanben_danyao_zhangai_break_1", at, 1);
        const bool broken = ++curHitNum >= hitNumMax, worn = curHitNum >= hitNumMax / 2;
        go_life->activate(!worn);
        go_mid->activate(worn && !broken);
        go_destory->activate(broken);
        swallowBullet(touch);
        if (broken) touch.mine.enable(false);
    }

private:
    int curHitNum = 0;
    double time = 0;                   // of the last splinters
};
const Registered<CollectCopyObstacle> obstacle("CollectCopyObstacle");

// A gate to the deeper part of a map that two areas share.
class CollectCopyDoor : public ValleyThing {
public:
    Ref<Object> door;
    int limitLevel = 0, limitStage = 0;  // shut below this level of the player, and on visits to an earlier area
    FIELDS(door, limitLevel, limitStage)
    void Init() override { door->activate(game.lv < limitLevel || game.selectStageID < limitStage); }
};
const Registered<CollectCopyDoor> gate("CollectCopyDoor");

// Stands on a story trigger, and says what follows its dialogue.
class StoryActionBase : public Component {
public:
    virtual void StoryAction() = 0;
};

// Nothing follows the talk about the shield: the shield itself is learnt under the tree.
class StotyAction_StudyShield : public StoryActionBase {
    void StoryAction() override {}
};
const Registered<StotyAction_StudyShield> shieldTalk("StotyAction_StudyShield");

// Stops the hero for a dialogue, once in his life; the camera may show him something first.
class StoryTrigger : public Component {
public:
    int storyId = 0;
    List<Ref<Object>> target;          // what the camera shows: none or one
    FIELDS(storyId, target)

    void step() override {
        if (heroStandsAt(object()) && getJuQingEventDoTimes(game, storyId) < 1 && !std::exchange(isTrigger, true)) tell();
    }

private:
    Task tell() {
        const float size = fight().getCVOrthographicSize();
        allowControl(false);
        if (!target.empty()) {
            fight().setCamaraDistanceTween(5, 1.5f, Ease::OutCirc);
            fight().setCVFollow(target[0], 1.5f);
            co_await seconds(1.5f);
        }
        const auto goOn = [size, looked = !target.empty(), storyAction = Ref<StoryActionBase>(object().get<StoryActionBase>())] {
            allowControl(true);
            if (storyAction) storyAction->StoryAction();
            if (!looked) return;
            fight().setCVFollow(fight().followCM, fight().player, 1);
            fight().setCamaraDistanceTween(size, 3, Ease::OutCirc);
        };
        showJuQing(storyId, hud().object().parent(), goOn, {}, true, goOn);  // also when it breaks off: else he could never walk on
    }
    bool isTrigger = false;
};
const Registered<StoryTrigger> story("StoryTrigger");

// An area with music of its own.
class MusicTrigger : public Component {
public:
    int musicId = 0;                   // place in CollectCopyAudio::sources
    FIELDS(musicId)
    void touched(const Touch& touch) override {
        if (isHero(touch) && HerbField::current) valley().copyAudio->SwitchInMusic(musicId);
    }
    void parted(const Touch& touch) override {
        if (isHero(touch) && HerbField::current) valley().copyAudio->SwitchOutMusic(musicId);
    }
};
const Registered<MusicTrigger> music("MusicTrigger");

}  // namespace
