#pragma once
#include "engine/draw/Batch.h"
#include "engine/object/Object.h"

// What is seen in the world. Bands are drawn one after the other; within one, what stands lower is in front.
class Drawable : public Component {
public:
    enum class Band : uint8_t { Ground, Danger, Drops, Figures, Shots, Numbers, Top };

    Band band = Band::Figures;
    int order = 0;                     // within a band, higher in front. Of equal ones: less depth, then the lower, then the later made
    Paint paint;
    bool flipX = false;                // mirrored: looks left instead of right

    virtual void draw(Batch& batch) = 0;
    virtual Rect extent() const = 0;   // in the world, for leaving out what is off screen
    void setAlpha(float alpha) { paint.tint.a = alpha; }

    void shown() override;
    void hidden() override;
    Drawable();

protected:
    bool onCanvas() const;             // a canvas draws it, not drawWorld()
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
    int listed = 0;                    // its place among the shown ones, while it is one
};
bool nameToValue(std::string_view text, Drawable::Band& band);  // for templates: "Shots"

// All shown drawables that reach into the view, back to front.
void drawWorld(Batch& batch, const Rect& view);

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
    TextStyle style;                   // sizes in hundredths of a world unit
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
    List<Vec2> points;
    bool local = false;                // the points are in its object's own measure, not the world's
    float widthFrom = 0.1f, widthTo = 0.1f;            // world units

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
    float seconds = 0.3f;              // after which a place is left out: it makes the trail's length
    float width = 0.2f;                // world units, at the object; its other end is a point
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
    std::vector<Mark> marks;           // where it was and when, the oldest first
};

// A burst of small pictures, flying from its object to all sides each time it is shown.
class Particles : public Drawable {
public:
    Picture picture;
    int burst = 0;                     // how many
    float life = 0.6f;                 // seconds; some live shorter
    float speed = 1;                   // world units a second; some are slower
    float size = 0.2f, sizeEnd = 0;    // width of one, at first and at the end of its life, before the object's scale
    Colour from{1, 1, 1, 1}, to{1, 1, 1, 0};           // its colour, likewise

    void play();                       // bursts again
    bool playing() const { return !live.empty(); }
    int alive() const { return int(live.size()); }

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("picture", self.picture);
        field("burst", self.burst);
        field("life", self.life);
        field("speed", self.speed);
        field("particle", self.size);
        field("particleEnd", self.sizeEnd);
        field("from", self.from);
        field("to", self.to);
    }
    void shown() override;
    void frame() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    struct Spark { Vec2 at, velocity; float age, life; };  // life: seconds it is given
    std::vector<Spark> live;
};
