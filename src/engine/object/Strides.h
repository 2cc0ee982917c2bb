#pragma once
#include "engine/object/Object.h"

// Makes movement look even. Things move in steps of fixed length, but frames come at other moments: so a frame draws each
// thing between its places after the last two steps, up to one step late. The rules never see these drawn places.
// A stride is what the last step changed of an object's position, scale and angle. What leapt or turned too far in one step,
// or has just appeared, is drawn where it is.
class Strides {
public:
    // For a component's frame(): puts an object where its leader is, `lift` away (world units), and draws both equally late.
    static void follow(Object& object, const Object& leader, Vec2 lift = {});

    // While one of these exists, every object stands where it is drawn. Its end puts all back.
    class Drawn {
    public:
        Drawn();
        ~Drawn();
        Drawn(const Drawn&) = delete;
        Drawn& operator=(const Drawn&) = delete;
        void put(Object& object, Vec2 position);   // draws this one at a place of the caller's choice
    };

    // ---- For the loop and for objects
    static void begin();                       // a step begins
    static void end() { stepNow = 0; }
    static void since(double seconds);         // tells how much scaled time has passed since the last step
    // Whether a change of the object's place belongs to its stride: only in a step, and not after it was settled in that step.
    // The first change in a step begins a new stride.
    static bool counts(Object& object) {
        if (!stepNow || object.stride.settled == stepNow) return false;
        if (object.stride.moved != stepNow) beginStride(object);
        return true;
    }
    static void settle(Object& object) {       // it appeared or got another parent: drawn where it is until the next step
        object.stride.by = object.stride.grown = {}, object.stride.turned = 0;
        object.stride.settled = lastStep;
    }
    static void forgetDead();                  // before destroyed objects are freed

private:
    friend class Object;
    static void beginStride(Object& object);
    static Vec2 moveOf(const Object& object);         // how far the last step moved it, in its parent's measure
    static Vec2 moveInWorld(const Object& object);    // the same in the world's, with the moves of all its parents
    static Vec2& placeOf(Object& object);             // its local position
    static inline uint32_t lastStep = 0, stepNow = 0; // numbers from 1; stepNow: the step under way, 0 between steps
};
