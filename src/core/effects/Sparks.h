#pragma once
#include "engine/draw/Drawable.h"

// A small picture that flies, grows and fades by itself, and outlives the bullet that left it.
struct Spark {
    Picture picture;
    Vec2 at, velocity;                 // it slows down to a halt
    float rise = 0;                    // units that it drifts up in its life; below 0 it falls
    float life = 0.4f;                 // s
    float from = 1, to = 1;            // width at first and at last, in units
    float angle = 0, spin = 0;         // degrees: at first, and how far it turns in its life
    bool lies = false;                 // on the ground: two thirds as high
    Colour tint;
    double born = 0;                   // game time; add() sets it
};

// All sparks of one kind in a scene, in a ring of fixed size: when it is full new ones are left out, so a thousand
// bullets cost no more to draw than a hundred. A scene without one shows none of that kind.
class Sparks : public Drawable {
public:
    enum Kind : uint8_t { Marks, Motes, Impacts };  // left on the ground; bits that drift; flashes of hits
    Kind kind = Motes;
    int most = 100;                    // at a time

    static void add(Kind kind, const Spark& spark);
    int alive() const;                 // how many are shown now

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("kind", self.kind);
        field("most", self.most);
    }
    void shown() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    std::vector<Spark> ring;
    size_t oldest = 0;
};
bool nameToValue(std::string_view text, Sparks::Kind& kind);

constexpr float kLying = 2.f / 3;      // height of a circle on the ground, as a share of its width

float heightOf(const Picture& picture, float width);   // in its own proportions; 0 while it is not drawn yet
