#pragma once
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
class DragArea : public Component {
public:
    Event<Vec2> begun, dragged, ended;
    Event<> tapped;
    bool winsOverScroll = true;
};

class Pointer {
public:
    static const List<TouchPoint>& touches();          // of this frame
    static bool overControl(Vec2 pixels);              // any control that takes touches
    static List<Object*> under(Vec2 pixels);           // front to back
    static float wheel();

    // From the window, or a script.
    static void press(int id, Vec2 pixels);
    static void move(int id, Vec2 pixels);
    static void release(int id);
    static void roll(float wheel);
    static void type(std::string_view text);
    static void key(int code, bool down);
    static void frame();                               // before the steps: tells controls

    // Why a control can't be tapped just now: "hidden", "covered by ...", "not pressable"; "" when it can.
    static std::string refusal(Object& control);
};
