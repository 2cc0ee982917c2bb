#include "battle/companions/NpcFollow.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/MovePWX.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"

// The trials of the bronze boy (qingtongzai): the hero stands in his circle, picks a task, and plays it amid the battle. All that
// any of them brings is the healing of BronzeCare. The templates of the tasks are qingtongzai1, 2_post, 3 and 5; there is no fourth.
// A wait of one step at the beginning lets the maker place the thing first.

static Object& hero() { return *game.fightCtrl->player; }

static Ref<Object> put(std::string_view name, Vec2 at, Object& parent = game.fightCtrl->object()) {
    Object* made = FactroyManager::CreactFightMapPrefab(name, at);
    if (!made) throw Failure("there is no template " + std::string(name));
    made->moveTo(&parent);
    made->setPosition(at);
    return made;
}
static Ref<Object> putOn(std::string_view name, Object& parent) { return put(name, parent.position(), parent); }

// On a map: where the trial's entrance is. A map without an end is laid many times, but a battle has one trial: the entrance stays
// known when it has gone back to its pool.
class TrialSite : public Component {
    void step() override {
        FightCtrl* fight = game.fightCtrl.get();
        if (fight && fight->inited && !fight->objQingTongZai) fight->objQingTongZai = put("tx_fight_qingtongzai_dig_1", object().position());
    }
};

// ---- Circles that fill while the hero stands in them -----------------------------------------------------------------------

class CircleGauge : public Component {
public:
    std::string gauge = "circleBlood"; // template
    Vec2 gaugeScale{1, 1};
    FIELDS(gauge, gaugeScale)

    void touched(const Touch& touch) override { benter |= isHero(touch); }
    void parted(const Touch& touch) override { benter &= !isHero(touch); }
    void hidden() override { dropGauge(); }

protected:
    // Waits until the gauge is full; what is filled stays when the hero leaves.
    Task fill(float fillTime) {
        if (!bloodUI) makeGauge();
        for (sliderProgress->fill = 0; sliderProgress->fill < 1; co_await seconds(Time::kStep))
            if (benter && !game.isFightStop) sliderProgress->fill += Time::kStep / fillTime;
        sliderProgress->fill = 0;
    }
    void dropGauge() {
        if (bloodUI) bloodUI->destroy();
        benter = false;
    }

private:
    static bool isHero(const Touch& touch) { return touch.object().name() == "Player"; }
    void makeGauge() {
        bloodUI = FactroyManager::CreactUIPrefab(gauge, {}, false);
        bloodUI->moveTo(game.fightCtrl->worldCanvas.get(), Object::Keep::Local);
        bloodUI->setLocalScale(gaugeScale);
        bloodUI->getOrAdd<FollowBlood>().Target = object();
        sliderProgress = bloodUI->find("Image_progressCD")->need<Image>();
    }

    Ref<Object> bloodUI;
    Ref<Image> sliderProgress;
    bool benter = false;               // the hero is inside
};

class qingTongZaiEnter : public CircleGauge {          // the entrance
    void shown() override { wait(); }
    Task wait() {
        co_await seconds(Time::kStep);
        co_await fill(10);
        dropGauge();
        game.fightCtrl->startQingTongZaiTask(object().position());
    }
};

class qingtongzai_zhenyan : public CircleGauge {       // one circle of the array
public:
    bool getZhenisOK() const { return bZhenOK; }

private:
    void shown() override { wake(); }
    Task wake() {
        bZhenOK = false;
        co_await seconds(Time::kStep);
        look("tx_fight_qingtongzai_1");
        co_await fill(5);
        dropGauge();
        look("tx_fight_qingtongzai_2");
        co_await seconds(2);
        look("tx_fight_qingtongzai_3");
        bZhenOK = true;
    }
    void look(const char* effect) {
        FactroyManager::Despawn(zhenyanFX);
        zhenyanFX = putOn(effect, object());
    }
    void hidden() override {
        CircleGauge::hidden();
        if (GameObjectPool::instance) FactroyManager::Despawn(zhenyanFX);  // else the game is closing
    }

    Ref<Object> zhenyanFX;
    bool bZhenOK = false;
};

// ---- The tasks -------------------------------------------------------------------------------------------------------------

constexpr float kRing = 4, kCatches = 1.3f;            // units from the task to its points, and from a point to the hero

// A figure's opening, once its maker has placed it, and then what it does again and again.
static Task appear(Component& /*owner of the task*/, Ref<Object> who, const char* opening, const char* then) {
    co_await seconds(Time::kStep);
    Figure& figure = who->need<Figure>();
    co_await figure.play(opening, 1);
    figure.play(then, 0);
}

static Ref<Object> pointAround(const Object& task) {
    return put("tx_fight_qingtongzai_point_3", task.position() + Vec2::towards(float(Global::RDInt(0, 360))) * kRing);
}
static bool isReached(const Object& point) { return (hero().position() - point.position()).length() <= kCatches; }
static void endPoint(const Ref<Object>& point, bool reached) {
    FactroyManager::Despawn(put(reached ? "tx_fight_qingtongzai_point_3_2" : "tx_fight_qingtongzai_point_3_3", point->position()), reached ? 1 : 2);
    FactroyManager::Despawn(point);
}

// The boy throws balls for the hero to catch.
class qingzongTask1 : public Component {
public:
    int successTimes = 0;              // balls caught; unused

private:
    void shown() override { play(); }
    Task play() {
        co_await appear(*this, object(), "start_2", "firing_2");
        for (successTimes = 0;;) {
            const Ref<Object> curTarget = pointAround(object()), ball = put("tx_fight_qingtongzai_ball_1", object().position());
            co_await ball->need<MovePWX>().Curve(object().position(), curTarget->position());
            const bool caught = isReached(*curTarget);
            successTimes += caught;
            endPoint(curTarget, caught);
            FactroyManager::Despawn(ball);
        }
    }
};

// Five guards stand about a circle for three minutes; holding it raises its level twice. Then its gauge stays empty.
class qingzongTask2 : public CircleGauge {
public:
    int lv = 1;                        // of the circle, at last 3; nothing else reads it

private:
    void shown() override {
        callGuards();
        hold();
        after(180, [this] { dismiss(); });
    }
    Task hold() {
        constexpr float needSecond[] = {10, 30};
        co_await seconds(Time::kStep);
        for (lv = 1; lv <= 2; ++lv) {
            co_await fill(needSecond[lv - 1]);
            FactroyManager::Despawn(putOn("tx_fight_qingtongzai_2", object()), 2);
        }
    }
    Task callGuards() {
        co_await seconds(Time::kStep);
        for (int number = 1; number <= 5; ++number) {
            const Ref<Object> guard = FactroyManager::CreactMonsterPrefab("qingtongzai2", object().find("pos" + std::to_string(number))->position());
            guard->moveTo(&game.fightCtrl->object());
            guard->setLocalScale(2);
            listQingTongZai.add(guard);
            co_await appear(*this, guard, "start_4", "stand_4_0");
        }
    }
    void dismiss() {
        for (const Ref<Object>& guard : std::exchange(listQingTongZai, {})) FactroyManager::Despawn(guard);
        object().activate(false);
    }

    List<Ref<Object>> listQingTongZai;
};

// Five circles to wake in any order; then the boy follows the hero.
class qingzongTask3 : public Component {
public:
    bool ballIsActive = false;         // all five circles are awake

private:
    void shown() override { play(); }
    Task play() {
        object().need<NpcFollow>().enable(ballIsActive = false);
        appear(*this, object(), "start_3", "stand_3");
        co_await seconds(Time::kStep);
        List<Ref<Object>> objZhens, objFlags;
        for (int i = 1; i <= 5; ++i) {
            const Vec2 way = Vec2::towards(72 * float(i));
            objZhens.add(put("qingtongzai_zhen", object().position() + way * kRing, object()));
            objFlags.add(put("tx_fight_qingtongzai_power_point_1_2", object().position() + way * 1.2f, object()));
        }
        for (std::array<bool, 5> bactive{}; !ballIsActive; co_await seconds(Time::kStep)) {
            for (int i = 0; i < 5; ++i) {
                if (!objZhens[i]->need<qingtongzai_zhenyan>().getZhenisOK() || std::exchange(bactive[i], true)) continue;
                FactroyManager::Despawn(std::exchange(objFlags[i], put("tx_fight_qingtongzai_power_point_1", objFlags[i]->position(), object())));
            }
            ballIsActive = std::ranges::all_of(bactive, std::identity{});
        }
        co_await appear(*this, object(), "fire_3", "firing_3");
        object().need<NpcFollow>().enable(true);
        putOn("tx_fight_qingtongzai_power", hero());       // only a sign that it is done
        for (const List<Ref<Object>>& things : {objZhens, objFlags})
            for (const Ref<Object>& thing : things) FactroyManager::Despawn(thing);
    }
};

// Whatever the task, the boy heals the hero each second while he is there.
class BronzeCare : public Component {
    void shown() override { repeat("heal", 1, 1, [] { heal(); }); }
    static void heal() {
        charStatus& status = *game.fightCtrl->chinfo;
        if (status.HP <= 0 || game.isFightStop) return;
        status.heal(float(status.getMaxHp()) * 0.02f);
        FactroyManager::Despawn(putOn("tx_fight_qingtongzai_buxue", hero()), 1);
    }
};

// The boy sets points for the hero to run to.
class qingzongTask5 : public Component {
    void shown() override { appear(*this, object(), "start_2", "firing_2"); }
    void step() override {
        if (!touchFx) touchFx = pointAround(object());
        else if (isReached(*touchFx)) endPoint(std::exchange(touchFx, {}), true);
    }

    Ref<Object> touchFx;
};

static const Registered<TrialSite> site("TrialSite");
static const Registered<qingTongZaiEnter> entrance("qingTongZaiEnter");
static const Registered<qingtongzai_zhenyan> circle("qingtongzai_zhenyan");
static const Registered<qingzongTask1> balls("qingzongTask1");
static const Registered<qingzongTask2> guards("qingzongTask2");
static const Registered<qingzongTask3> array("qingzongTask3");
static const Registered<qingzongTask5> errands("qingzongTask5");
static const Registered<BronzeCare> care("BronzeCare");
