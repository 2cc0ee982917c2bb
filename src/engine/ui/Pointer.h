#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Event.h"

class Control;

struct TouchPoint {                    // the mouse is touch 0
    enum class Phase : uint8_t { Began, Moved, Still, Ended };
    int id = 0;
    Phase phase = Phase::Began;
    Vec2 at, moved;                    // pixels, y down
    bool overControl = false;          // began on a control
};

// A component that wants raw presses and drags of its own rectangle. Positions in canvas units.
// What can be pressed on it keeps its taps; such a press becomes a drag after `from` units.
class DragArea : public Component {
public:
    static constexpr float kDragFrom = 10;             // canvas units; nearer is a tap
    Event<Vec2> begun, dragged, ended;                 // dragged: in each frame in which the finger moved
    Event<> tapped;
    Event<bool> hovered;                               // the mouse came or went
    bool winsOverScroll = true;                        // else a list around it gets what clearly runs along it
    float from = kDragFrom;
    FIELDS(winsOverScroll, from)
};

class Pointer {
public:
    static const List<TouchPoint>& touches();          // of this frame
    static bool overControl(Vec2 pixels);              // any control that takes touches
    static List<Object*> under(Vec2 pixels);           // every control there, front to back
    static float wheel();                              // of this frame, up = 1 a notch
    static bool keyHeld(int code);                     // SDL's key codes; none while the player types
    static bool controlHeld();

    // From the window, or a script. Told to the controls in the next frame; a press lasts one frame at least.
    static void press(int id, Vec2 pixels);
    static void move(int id, Vec2 pixels);
    static void release(int id);
    static void settle();                              // the next press counts wherever it lands, however soon after a tap
    static void roll(float wheel);
    static void type(std::string_view text);
    static void key(int code, bool down);              // SDL's key codes
    static void frame();                               // before the steps: tells controls; runs by itself once there is a canvas

    // While a control is told of a press, it may pass that on to one of those that it covers.
    static void passTo(Object& target);
    // Why a control can't be tapped just now: "hidden", "off the screen", "covered by ...", "not pressable"; "" when it can.
    static std::string refusal(Control& control);
    static Vec2 spotOf(const Object& object);          // where to tap it: its middle, in pixels
    static void clear();                               // forgets all touches
};
