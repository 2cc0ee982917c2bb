#pragma once
#include "engine/object/Object.h"

// Things move in steps, frames come at other moments. So all is drawn between its places after the last two steps: evenly,
// and one step late. The rules never see that. What leapt, was placed or has just appeared is drawn where it is.
class Strides {
public:
    // From a frame hook: puts an object where its leader is, and draws both equally late.
    static void follow(Object& object, const Object& leader, Vec2 lift = {});

    // While it lives, everything stands where it is drawn.
    class Drawn {
    public:
        Drawn();
        ~Drawn();
        Drawn(const Drawn&) = delete;
        Drawn& operator=(const Drawn&) = delete;
        void put(Object& object, Vec2 position);   // draws this one at another place
    };

    // ---- For the loop and for objects
    static void begin();                       // of a step
    static void end() { step = 0; }
    static void since(double seconds);         // that time has passed since the last step
    // Whether what the object does now belongs to its stride. Its first move in a step begins a new stride.
    static bool counts(Object& object) {
        if (!step || object.stride.settled == step) return false;
        if (object.stride.moved != step) remember(object);
        return true;
    }
    static void settle(Object& object) {       // it was placed, and is drawn where it is
        object.stride.by = object.stride.grown = {}, object.stride.turned = 0;
        object.stride.settled = steps;
    }
    static void forgetDead();

private:
    friend class Object;
    static void remember(Object& object);
    static Vec2 last(const Object& object);    // how far its last stride took it, under its parent
    static Vec2 inWorld(const Object& object); // its last stride, with those of what it hangs on
    static Vec2& placeOf(Object& object);
    static inline uint32_t steps = 0, step = 0;  // the last one, and the one under way; 0 = none
};
