#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Event.h"

class Control;

struct TouchPoint {                    // the mouse is touch 0
    enum class Phase : uint8_t { Began, Moved, Still, Ended };
    int id = 0;
    Phase phase = Phase::Began;
    Vec2 at, moved;                    // pixels, y down; moved: since the last frame
    bool overControl = false;          // began on something that takes touches
};

// A component that wants raw presses and drags of its own rectangle. Its events tell the finger's place in canvas units.
// Controls that lie on it keep their taps; a press on one of them becomes a drag of the area after `from` units.
class DragArea : public Component {
public:
    static constexpr float kDragFrom = 10;             // canvas units; nearer is a tap
    Event<Vec2> begun, dragged, ended;                 // begun: where it was pressed; dragged: in each frame in which the finger moved
    Event<> tapped;                                    // after `ended`, when the finger was not dragged
    bool winsOverScroll = true;                        // else a list around it gets what clearly runs along it
    float from = kDragFrom;
    FIELDS(winsOverScroll, from)
};

class Pointer {
public:
    static const List<TouchPoint>& touches();          // of this frame
    static bool overControl(Vec2 pixels);              // something there takes touches
    static List<Object*> under(Vec2 pixels);           // the objects there that have a control or a DragArea, front to back
    static float wheel();                              // notches that the mouse wheel turned in this frame; above 0: up
    static bool keyHeld(int code);                     // SDL's key codes; none while the player types
    static bool ctrlHeld();                            // also while he types

    // From the window, or a script. Told to the controls in the next frame; a press lasts one frame at least.
    static void press(int id, Vec2 pixels);
    static void move(int id, Vec2 pixels);
    static void release(int id);
    static void roll(float notches);                   // the mouse wheel; above 0: up
    static void type(std::string_view text);
    static void key(int code, bool down);              // SDL's key codes
    // A press right after a tap, or after a window opened by itself, can be a mistake and is ignored. This lets the next one count.
    static void settle();
    static void frame();                               // tells the controls; the loop calls it before the steps, once there is a canvas

    // While a control is told of a press, it may pass that on to one of those that it covers. It hears no more of it itself.
    static void passTo(Object& target);
    // Why a control can't be tapped just now: "hidden", "off the screen", "covered by ...", "not pressable"; "" when it can.
    static std::string refusal(Control& control);
    static Vec2 spotOf(const Object& object);          // where to tap it: its middle, in pixels; below 0: on no canvas
    static void clear();                               // forgets all touches and keys; for tests
};
