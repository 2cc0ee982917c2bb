#pragma once
#include "engine/draw/Batch.h"
#include "engine/object/Object.h"

// What is seen in the world. Bands are drawn one after the other; figures by their foot, lower ones in front.
class Drawable : public Component {
public:
    enum class Band : uint8_t { Ground, Danger, Drops, Figures, Shots, Numbers, Top };

    Band band = Band::Figures;
    int order = 0;                     // within a band; then depth, then y, then making
    Paint paint;
    bool flipX = false;

    virtual void draw(Batch& batch) = 0;
    virtual Rect extent() const = 0;   // in the world, for leaving out what is off screen
    void setAlpha(float alpha) { paint.tint.a = alpha; }

    void shown() override;
    void hidden() override;
    Drawable();

protected:
    static void drawableFields(auto& self, auto&& field) {
        field("band", self.band);
        field("order", self.order);
        field("tint", self.paint.tint);
        field("add", self.paint.add);
        field("flipX", self.flipX);
    }

private:
    friend void drawWorld(Batch& batch, const Rect& view);
    struct Rank {                      // lower ones are drawn first
        uint64_t first, second;
        auto operator<=>(const Rank&) const = default;
    };
    Rank rank() const;
    uint32_t born;                     // order of making
    int listed = -1;                   // its place among the shown ones
};
bool nameToValue(std::string_view text, Drawable::Band& band);

class Sprite : public Drawable {
public:
    Picture picture;
    Vec2 size;                         // world units; 0 = the picture's own
    Vec2 pivot{0.5f, 0.5f};
    float fill = 1;                    // share shown, from the left

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("picture", self.picture);
        field("size", self.size);
        field("pivot", self.pivot);
        field("fill", self.fill);
    }
    void draw(Batch& batch) override;
    Rect extent() const override;
};

// Text standing in the world: names, damage numbers. Texts may hold <color>, <size>, <b> and <sprite=N> tags.
class WorldText : public Drawable {
public:
    std::string text;
    TextStyle style;                   // size in hundredths of a world unit
    Vec2 pivot{0.5f, 0.5f};

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("text", self.text);
        field("font", self.style.size);
        field("colour", self.style.colour);
        field("foot", self.style.foot);
        field("rim", self.style.rim);
        field("rimWidth", self.style.rimWidth);
        field("numbers", self.style.numbers);
        field("pivot", self.pivot);
    }
    void draw(Batch& batch) override;
    Rect extent() const override;
};

class Line : public Drawable {
public:
    List<Vec2> points;                 // world, or local
    bool local = false;
    float widthFrom = 0.1f, widthTo = 0.1f;

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("points", self.points);
        field("local", self.local);
        field("widthFrom", self.widthFrom);
        field("widthTo", self.widthTo);
    }
    void draw(Batch& batch) override;
    Rect extent() const override;
};

// A line that follows its object and fades behind it.
class Trail : public Drawable {
public:
    float seconds = 0.3f, width = 0.2f;
    bool leaving = true;               // a trail behind it, from now on
    void clear() { marks.clear(); }

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("seconds", self.seconds);
        field("width", self.width);
    }
    void shown() override;
    void frame() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    struct Mark { Vec2 at; double time; };
    std::vector<Mark> marks;
};

// Many small pictures from one point.
class Particles : public Drawable {
public:
    Picture picture;
    float rate = 20;                   // a second
    int burst = 0;                     // at once when it starts
    float life = 0.6f, speed = 1, spread = 360, size = 0.2f, sizeEnd = 0, gravity = 0, seconds = 0;  // seconds 0 = endless
    Colour from{1, 1, 1, 1}, to{1, 1, 1, 0};
    bool playOnShown = true;

    void play();
    void stop(bool clear = false);     // those on their way live on unless cleared
    bool playing() const;
    int alive() const { return int(live.size()); }

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("picture", self.picture);
        field("rate", self.rate);
        field("burst", self.burst);
        field("life", self.life);
        field("speed", self.speed);
        field("spread", self.spread);
        field("particle", self.size);
        field("particleEnd", self.sizeEnd);
        field("gravity", self.gravity);
        field("seconds", self.seconds);
        field("from", self.from);
        field("to", self.to);
        field("playOnShown", self.playOnShown);
    }
    void shown() override;
    void frame() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    void emit(int count);
    struct Spark { Vec2 at, velocity; float age, life; };
    std::vector<Spark> live;
    float due = 0, age = 0;
    bool emitting = false;
};
