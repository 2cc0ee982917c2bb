#pragma once
#include "engine/object/Object.h"

// Things move in steps, frames come at other moments. So all is drawn between its places after the last two steps: evenly,
// and one step late. The rules never see that. What leapt, was placed or has just appeared is drawn where it is.
class Strides {
public:
    // From a frame hook: puts it there, to be drawn as late as the leader.
    static void follow(Object& object, const Object& leader, Vec2 lift = {});

    // While it lives, everything stands where it is drawn.
    class Drawn {
    public:
        Drawn();
        ~Drawn();
        Drawn(const Drawn&) = delete;
        Drawn& operator=(const Drawn&) = delete;
        void put(Object& object, Vec2 position);   // this one there
    };

    // ---- For the loop and for objects
    static void begin();                       // of a step
    static void end();
    static void since(double seconds);         // that time has passed since the last step
    static void moves(Object& object) {        // is about to
        if (step && object.stride.moved != step) remember(object);
    }
    static void settle(Object& object) {       // it was placed
        object.stride.by = {}, object.stride.turned = 0;
        object.stride.settled = step;
    }
    static void forgetDead();

private:
    friend class Object;
    static void remember(Object& object);
    static Vec2 inWorld(const Object& object); // its last stride, with those of what it hangs on
    static Vec2& placeOf(Object& object);
    static inline uint32_t step = 0;           // the one under way; 0 = none
};
