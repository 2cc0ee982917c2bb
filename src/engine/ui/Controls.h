#pragma once
#include "engine/ui/Canvas.h"

class Image : public Control {
public:
    enum class Fill : uint8_t { Whole, Left, Right, Up, Down, Round };
    Picture picture;
    Colour tint{1, 1, 1, 1};
    Fill fillFrom = Fill::Whole;
    float fill = 1;                    // 0..1
    bool keepRatio = false;

    void setPicture(std::string_view name);
    void nativeSize();                 // takes the picture's size
    Image& shows(std::function<std::string()> pictureName);  // asked each frame

    static void fields(auto& self, auto&& field) {
        field("picture", self.picture);
        field("tint", self.tint);
        field("fillFrom", self.fillFrom);
        field("fill", self.fill);
        field("keepRatio", self.keepRatio);
        field("takesTouches", self.takesTouches);
    }
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void frame() override;

private:
    std::function<std::string()> source;
};
bool nameToValue(std::string_view text, Image::Fill& fill);

// Texts with <color>, <size>, <b>, <sprite=N> and <a href=..> tags; wrapped by measure, widths known after layout.
class Text : public Control {
public:
    enum class Align : uint8_t { Left, Middle, Right };
    enum class Stand : uint8_t { Top, Middle, Bottom };
    std::string text;
    TextStyle style;
    Align align = Align::Middle;
    Stand stand = Stand::Middle;
    bool wrap = true;
    bool shrink = false;               // smaller letters, down to half, until it fits
    float lead = 1.3f;                 // line distance in letter heights
    int visible = -1;                  // letters shown, tags not counted; -1 = all

    void set(std::string text) { this->text = std::move(text); }
    Text& shows(std::function<std::string()> source);  // asked each frame
    int lines() const;
    Vec2 measured() const;
    float widthOf(std::string_view part) const;
    int letters() const;
    Event<std::string> linkTapped;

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
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void frame() override;
    Text();
    ~Text() override;

private:
    struct Laid;
    const Laid& laid() const;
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
    float font = 26;
    std::string sound = "common_clickA";

    Button& onTap(std::function<void()> action);       // replaces the one set before
    Button& onDown(std::function<void()> action);
    Button& onHeld(std::function<void()> action);      // each frame
    Button& onUp(std::function<void()> action);        // also when it is switched off while held
    Button& pressableIf(std::function<bool()> test);
    void tap();                        // as if pressed, from code; also while hidden
    bool held() const { return down; }
    Event<> tapped;                    // for those besides the owner

    static void fields(auto& self, auto&& field) {
        field("surface", self.surface);
        field("label", self.label);
        field("font", self.font);
        field("pressable", self.pressable);
        field("sound", self.sound);
    }
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Vec2 wanted() const override;
    void frame() override;
    void hidden() override;
    Button() { takesTouches = true; }

private:
    friend class Pointer;
    std::function<void()> tapAction, downAction, heldAction, upAction;
    std::function<bool()> test;
    bool down = false;
    double downSince = 0;
};

class Toggle : public Control {
public:
    bool on = false;
    std::string group;                 // of one parent's toggles with the same name one is on
    Ref<Object> mark;                  // shown while it is on
    void set(bool on);                 // tells `changed` when it differs
    Event<bool> changed;

    static void fields(auto& self, auto&& field) { field("on", self.on); field("group", self.group); field("mark", self.mark); }
    void shown() override;
    Toggle() { takesTouches = true; }
};

class Slider : public Control {
public:
    float value = 0;                   // 0..1
    bool draggable = true;
    std::string look = "jade";         // colour of the bar; "" = only its handle and fill nodes
    void set(float value);             // kept within 0..1; tells `changed` when it differs
    Slider& shows(std::function<float()> source);
    Event<float> changed;

    static void fields(auto& self, auto&& field) { field("value", self.value); field("draggable", self.draggable); field("look", self.look); }
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    void frame() override;
    Slider() { takesTouches = true; }

private:
    std::function<float()> source;
};

class Input : public Control {
public:
    std::string text, hint;
    int limit = 0;                     // UTF-16 units; 0 = none
    float font = 24;
    void set(std::string text);        // tells `changed` when it differs; a set inside the handler does not loop
    Event<std::string> changed, finished;

    static void fields(auto& self, auto&& field) { field("text", self.text); field("hint", self.hint); field("limit", self.limit); field("font", self.font); }
    void drawOn(Batch&, const Affine&, Vec2, const Paint&) override;
    Input() { takesTouches = true; }
};

// Lays out its shown children each time something changed. Callers put cells at position 0 and scale 1.
class Layout : public Control {
public:
    enum class Way : uint8_t { Down, Across, Grid };
    Way way = Way::Down;
    Vec2 gap{14, 14};
    Vec2 cell;                         // 0 = each child's own size
    int columns = 0;                   // of a grid; 0 = as many as fit
    float padding = 0;
    bool grow = true;                  // its own size follows what it holds
    bool centred = false;
    void layNow();

    static void fields(auto& self, auto&& field) {
        field("way", self.way);
        field("gap", self.gap);
        field("cell", self.cell);
        field("columns", self.columns);
        field("padding", self.padding);
        field("grow", self.grow);
        field("centred", self.centred);
    }
};
bool nameToValue(std::string_view text, Layout::Way& way);

// Shows a part of its first child, which can be dragged and wheeled; clips what stands out.
class Scroll : public Control {
public:
    bool across = false, down = true;
    void toStart();
    void toEnd();
    void toShow(Object& cell);
    float share() const;               // 0 start .. 1 end
    void setShare(float share);

    static void fields(auto& self, auto&& field) { field("across", self.across); field("down", self.down); }
    void frame() override;
    Scroll() { takesTouches = true; }

private:
    friend class Pointer;
    Vec2 speed;
};
