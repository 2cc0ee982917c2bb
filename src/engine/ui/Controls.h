#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Canvas.h"

class Image : public Control {
public:
    enum class Fill : uint8_t { Whole, Left, Right, Up, Down, Round };  // Round: clockwise from the top
    Picture picture;
    Colour tint{1, 1, 1, 1};
    Fill fillFrom = Fill::Whole;       // the side that `fill` starts from; Whole: the left
    float fill = 1;                    // share of the picture that is shown; not a number (from 0 / 0) = all
    bool keepRatio = false;            // fits into its rectangle instead of filling it

    void setPicture(std::string_view name);
    Image& shows(std::function<std::string()> pictureName);  // asked each frame
    Image& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }

    FIELDS(picture, tint, fillFrom, fill, keepRatio, takesTouches)
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void poll() override;
    bool covers() const override;      // panels and sceneries keep touches from what lies behind, also without takesTouches

private:
    std::function<std::string()> source;               // given to shows()
    std::string shownName;                             // its last answer
};
bool nameToValue(std::string_view text, Image::Fill& fill);  // from a template's word; false when it is unknown

// Texts with <color>, <size>, <b> and <sprite=N> tags.
// A white style without a rim means no colour of its own: words are dark on paper, light on ink, rimmed on scenery.
class Text : public Control {
public:
    enum class Align : uint8_t { Left, Middle, Right };
    enum class Stand : uint8_t { Top, Middle, Bottom };
    std::string text;
    TextStyle style;
    Align align = Align::Middle;       // without a width: the side that stands at its position
    Stand stand = Stand::Middle;
    bool wrap = true;                  // where it has a width
    bool shrink = false;               // smaller letters, down to half, until it fits
    float lead = 1.3f;                 // line distance in letter heights
    int visible = -1;                  // letters shown, tags not counted; -1 = all

    void set(std::string text) { this->text = std::move(text); }
    Text& shows(std::function<std::string()> source);  // asked each frame
    Text& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }
    int lines() const;                                 // how many, once wrapped
    std::string line(int index) const;                 // from 0; without tags
    Vec2 measured() const;                             // of all lines, in its own units
    Rect ink() const;                                  // what the letters take, on the canvas
    float widthOf(std::string_view part) const;        // of such words on one line, in its style
    int letters() const;                               // how many, tags not counted

    static void fields(auto& self, auto&& field) {
        field("text", self.text);
        field("font", self.style.size);
        field("colour", self.style.colour);
        field("foot", self.style.foot);
        field("rim", self.style.rim);
        field("rimWidth", self.style.rimWidth);
        field("numbers", self.style.numbers);
        field("align", self.align);
        field("stand", self.stand);
        field("wrap", self.wrap);
        field("shrink", self.shrink);
        field("lead", self.lead);
    }
    void made() override;
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void poll() override;
    Text();
    ~Text() override;

private:
    struct Laid;                                       // the text as it is laid out: lines, pieces, colours
    const Laid& laid() const;                          // anew if anything has changed
    mutable std::unique_ptr<Laid> layout;
    std::function<std::string()> source;
};
bool nameToValue(std::string_view text, Text::Align& align);
bool nameToValue(std::string_view text, Text::Stand& stand);

// Presses count when the finger is lifted over the control it pressed. Held longer than 0.2 s it reports each frame.
class Button : public Control {
public:
    bool pressable = true;
    std::string surface;               // "jade", "gold", "paper", "red", "grey": drawn by rule; "" = an Image does it
    std::string label;
    float font = 26;                   // letter height, units
    std::string sound = "common_clickA";  // of a tap; "" = none

    Button& onTap(std::function<void()> action);       // replaces the one set before
    Button& onDown(std::function<void()> action);
    Button& onHeld(std::function<void()> action);      // each frame, after 0.2 s; goes on if it is no longer pressable
    Button& onUp(std::function<void()> action);        // also when it is switched off while held
    Button& pressableIf(std::function<bool()> test);
    Button& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }
    void tap();                        // what a tap sets off, from code: also while hidden or not pressable; without its sound
    bool held() const { return down; }
    bool mayPress() const;             // `pressable`, and the test of pressableIf() agrees
    Event<> tapped;                    // for others than the screen that set onTap()
    static inline void (*playSound)(std::string_view name) = nullptr;  // the game sets it
    FIELDS(surface, label, font, pressable, sound)
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void hidden() override;
    void bend(Affine& place, Paint& paint) const override;
    bool acts() const override { return true; }
    void press(Vec2 local) override;
    void hold(Vec2 local) override;
    void lift(Vec2 local, bool tapped) override;
    Button() { takesTouches = true; }

private:
    float depth() const;               // how far it is pressed in, units
    std::function<void()> tapAction, downAction, heldAction, upAction;
    std::function<bool()> test;        // given to pressableIf()
    bool down = false;
    double changed = -1;               // Time::real() of the last press or lift; -1 = none yet
};

class Toggle : public Control {
public:
    bool on = false;
    std::string group;                 // of a parent's toggles with the same group only one is on
    std::string markPath = "mark";     // the node shown while it is on; without one, and without an Image, it draws a box
    std::string sound = "common_clickA";
    void set(bool on);                 // tells `changed` when it differs
    Event<bool> changed;

    static void fields(auto& self, auto&& field) { field("on", self.on); field("group", self.group); field("mark", self.markPath); }
    void shown() override;
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    bool acts() const override { return true; }
    void lift(Vec2 local, bool tapped) override;
    Toggle() { takesTouches = true; }

private:
    Object* mark() const { return object().findBelow(markPath); }
};

// A bar that shows a share. It can be dragged only while somebody listens to `changed` and no shows() sets it.
class Slider : public Control {
public:
    float value = 0;                   // 0..1
    bool draggable = true;
    std::string look = "jade";         // colour of the bar; "" = draws none: an Image named "fill" below it shows the share
    void set(float value);             // kept within 0..1, not a number = 1; tells `changed` when it differs
    Slider& shows(std::function<float()> source);
    Slider& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }
    Event<float> changed;
    FIELDS(value, draggable, look)
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    void poll() override;
    bool covers() const override { return acts(); }
    bool acts() const override;
    bool keepsDrag() const override { return true; }
    void press(Vec2 local) override { hold(local); }
    void hold(Vec2 local) override;
    Slider() { takesTouches = true; }

private:
    std::function<float()> source;
};

class Input : public Control {
public:
    std::string text, hint;            // hint: shown while there is no text
    int limit = 0;                     // UTF-16 units; 0 = none for set(), 1000 for what is typed
    float font = 24;                   // letter height, units
    bool editable = true;
    void set(std::string text);        // tells `changed` when it differs; a set inside the handler does not loop
    void focus();                      // typed text goes here
    void leave();                      // ends that; tells `finished`
    bool focused() const;
    Input& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }
    Event<std::string> changed, finished;
    FIELDS(text, hint, limit, font)
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    void hidden() override;
    bool acts() const override { return true; }
    void lift(Vec2 local, bool tapped) override;
    Input() { takesTouches = true; }

    static Input* current();           // the focused one; null = none
    void type(std::string_view typed);                 // at the caret
    void key(int code);                                // SDL's key codes

private:
    void change(std::string text);
    size_t caret = 0;                  // its place in `text`, bytes
    bool telling = false;              // `changed` is being told
    double moved = 0;                  // Time::real() of the last change: the caret's blinking begins anew, so it shows at once
};

// One of several texts; a tap opens the list.
class Choice : public Button {
public:
    List<std::string> options;
    int chosen = 0;                    // index of the option, from 0
    void set(int index);               // tells `changed` when it differs
    Event<int> changed;
    FIELDS(options, chosen, font, pressable)
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    void hidden() override;
    void lift(Vec2 local, bool tapped) override;
    Choice() { surface = "paper"; }

private:
    void open();
    Ref<Object> list;                  // none while it is closed
};

// Places its active children one after another, in each frame. Their scale isn't counted.
class Layout : public Control {
public:
    enum class Way : uint8_t { Down, Across, Grid };
    Way way = Way::Down;
    Vec2 gap{14, 14};                  // units between children
    Vec2 cell;                         // size given to each child, 0 on one side = as what it shows; 0,0 = each keeps its own
    int columns = 0;                   // of a grid; 0 = as many as fit
    float padding = 0;                 // units left free along its edges
    bool grow = true;                  // its own size follows what it holds: down, or across for Way::Across
    bool centred = false;              // each line stands in the middle
    FIELDS(way, gap, cell, columns, padding, grow, centred)
    void lay() override;
    bool holdsCells() const override { return true; }

private:
    bool widthFree = false, heightFree = false;        // the template left this side at 0: it follows what it holds, whatever `grow` says
    bool known = false;                                // the two above are set, by the first layout
};
bool nameToValue(std::string_view text, Layout::Way& way);

// Shows a part of its first child, which can be dragged and wheeled; clips what stands out. Where there is more to see it
// fades towards the edge, so that no line looks cut off.
// A first child named "Viewport", as large as this one, is looked through: the content is that one's first child.
class Scroll : public Control {
public:
    bool across = false, down = true;
    void toStart() { setShare(0); }
    void toEnd() { setShare(1); }
    void toShow(Object& cell);         // as little as needed until the cell is in sight
    float share() const;               // 0 start .. 1 end
    void setShare(float share);
    FIELDS(across, down)
    void lay() override;
    bool clips() const override { return true; }
    Fades fades() const override;
    Scroll() { takesTouches = true; }

    // ---- For the pointer
    bool moves(bool across) const;     // there is more than it shows; across: sideways, else up and down
    bool halt();                       // tells whether it ran, so that a touch was meant for this
    void grab();
    void dragBy(Vec2 distance);        // canvas units, y up
    void letGo() { grabbed = false; }
    void wheel(float notches);         // up is above 0
    Object* content() const;

private:
    Vec2 room() const;                 // the largest offset
    Vec2 place() const;                // where the offset puts the content
    void put();                        // moves it there
    void settle();
    Vec2 offset;                       // how far the view has moved from the start, right and down; units
    Vec2 speed;                        // of the offset, units a second
    Vec2 putAt;                        // the content's Area::position after put(); if it differs, somebody has moved the content
    bool grabbed = false;              // by a finger
    bool begun = false;                // laid out before, so `putAt` holds
    uint64_t movedIn = 0;              // number of the frame in which it was last laid out
};

// The red mark on what wants the player.
class RedDot : public Control {
public:
    RedDot& visibleIf(std::function<bool()> test) { return Control::visibleIf(std::move(test)), *this; }
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override { return {22, 22}; }
};

// A panel's entrance, played at each showing, also while the game stands still.
class Entrance : public Control {
public:
    static constexpr float kSeconds = 0.18f;
    void shown() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    double since = 0;                  // Time::real() of the last showing
};

// For what was laid out on a wide screen: shrinks it on narrower ones, so that all of it is seen.
class FitsWidth : public Control {
public:
    float width = 1600;                // canvas units that it wants
    FIELDS(width)
    void lay() override;
};
