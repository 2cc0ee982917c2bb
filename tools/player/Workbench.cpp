#include "core/PoolManager.h"
#include "core/pure/Picks.h"
#include "engine/data/FieldList.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"

// The scene Workbench: scripts that try out named pools and three pieces of motion. They touch nothing of the game.

namespace {

// True in the frame in which something goes down.
struct Press {
    bool held = false;
    bool operator()(bool now) { return !std::exchange(held, now) && now; }
};

// Q makes the pool with 22 balls, a click takes a ball for 15 s, a second finger or R gives it back, T destroys five idle ones.
class MyPoollTest : public Component {
public:
    std::string resGo = "Sphere";      // template, and the name of its pool
    Ref<Object> go;                    // the ball taken last

    void frame() override {
        if (q(Pointer::keyHeld('q')) && !PoolManager::ContainsPool(resGo)) PoolManager::CreatePool(resGo, resGo, 22, true, 33);
        if (!PoolManager::ContainsPool(resGo)) return;
        NamedPool& pool = *PoolManager::GetPool(resGo);
        if (click(Pointer::touches().count() == 1) && (go = pool.Spawn(resGo))) pool.Despawn(go, 15);
        if (back(Pointer::touches().count() > 1 || Pointer::keyHeld('r')) && go) pool.Despawn(go);
        if (t(Pointer::keyHeld('t'))) pool.DetroyPrefabCount(resGo, 5);
    }

private:
    Press q, t, click, back;
};

// Circles its centre; the space key strews a ring of a hundred balls.
class CodingLikeAGod : public Component {
public:
    std::string spherePrefab = "Sphere";
    Ref<Object> center;
    float insideRadius = 5, radius = 10;               // units: of the hole, and from there to the outer edge
    FIELDS(spherePrefab, center)

    void frame() override {
        const Vec2 off = object().position() - center->position();
        object().setPosition(center->position() + Vec2::towards(off.degrees() + 90 * Time::delta()) * off.length());
        if (space(Pointer::keyHeld(' '))) CreateSphere();
    }
    void CreateSphere() const {
        for (int i = 0; i < 100; ++i) {
            const Vec2 point = Helper::GetRandomInCircle(radius);
            Templates::wake(*Templates::make(spherePrefab), object().parent(), point.unit() * (point.length() + insideRadius));
        }
    }

private:
    Press space;
};

// An arrow under gravity, which points where it flies.
class SimulateArrow : public Component {
public:
    float Power = 10, Angle = 45, Gravity = -10;       // units a second, degrees, units a second squared
    FIELDS(Power, Angle, Gravity)

    void step() override {
        dTime += Time::kStep;
        const Vec2 speed = Vec2::towards(Angle) * Power + Vec2{0, Gravity * dTime};
        object().setPosition(object().position() + speed * Time::kStep);
        object().setAngle(std::atan(speed.y / speed.x) * 57.29578f);  // backwards for one that flies to the left
    }

private:
    float dTime = 0;                   // s in flight
};

// A throw from one point that reaches another in a given time.
class TestSpeed : public Component {
public:
    float time = 3, g = -10;           // s; units a second squared
    Ref<Object> pointA, pointB;
    FIELDS(time, g, pointA, pointB)

    void started() override {
        object().setPosition(pointA->position());
        speed = (pointB->position() - pointA->position()) / time - Vec2{0, 0.5f * g * time};
    }
    void step() override {
        dTime += Time::kStep;
        object().setPosition(object().position() + (speed + Vec2{0, g * dTime}) * Time::kStep);
    }

private:
    Vec2 speed;                        // at the start
    float dTime = 0;                   // s in flight
};

const Registered<MyPoollTest> pools("MyPoollTest");
const Registered<CodingLikeAGod> ring("CodingLikeAGod");
const Registered<SimulateArrow> arrow("SimulateArrow");
const Registered<TestSpeed> lob("TestSpeed");

}  // namespace
