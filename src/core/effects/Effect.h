#pragma once
#include "core/effects/Sparks.h"

struct EffectElement;

// How a bullet, blast, zone or buff looks and sounds, as one recipe in its template (docs/effects.md):
//
//     bullet_301 like=bullet : Effect body=skill/sword_jade of=sword grandeur=2
//
// The form says how the body moves. The element brings trail, impact, mark on the ground and sounds; the grandeur says
// how much of them there is. It never touches the rules of the fight.
class Effect : public Drawable {
public:
    // The order counts: flies(), strikes(), lateFrame() and the names in nameToValue go by it.
    enum class Form : uint8_t { Shot, Spin, Upright, Dragon, Beam, Slash, Blast, Wave, Fall, Meteor, Bolt, Rise, Pool, Circle, Shield, Orbit, Aura };

    Form form = Form::Shot;
    Picture body;                      // none: the form's own shape in the element's colour
    const EffectElement* of;           // its element; never null
    int grandeur = 1;                  // 1 a plain skill, 2 a fused or divine one, 3 the greatest
    float width = 0, height = 0;       // units; 0: from the size and proportions of the picture, larger with the grandeur
    float lift = 0;                    // units over its object
    float delay = 0, again = 0;        // s until it strikes, and from one strike to the next; again = 0: it strikes once
    int count = 3;                     // bodies of an orbit
    bool trail = true;                 // false: no ribbon, glow, copies or motes, and its strikes leave no sparks and marks; its hits do
    Picture impact, mark;              // in place of the element's
    std::string sound;                 // played when it appears or strikes, in place of the element's; "none": silent. Hits keep theirs

    // A bullet or zone has hit someone there: shows the impact of the first effect on it or below it.
    static void hit(Object& bullet, Vec2 at);
    static void hitUnit(Object& bullet, const auto& unit) { hit(bullet, (unit.HitFxPos ? *unit.HitFxPos : unit.object()).position()); }

    float strength() const;            // opacity, 0..1: as the player has set it for what the hero's side casts, else 1

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("form", self.form); field("body", self.body); field("of", self.of); field("grandeur", self.grandeur);
        field("width", self.width); field("height", self.height); field("lift", self.lift);
        field("delay", self.delay); field("again", self.again); field("count", self.count); field("trail", self.trail);
        field("impact", self.impact); field("mark", self.mark); field("sound", self.sound);
    }
    Effect();
    void made() override;
    void shown() override;
    void lateFrame() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

private:
    // ---- Effect.cpp: what it does
    bool flies() const { return form <= Form::Dragon; }
    bool strikes() const { return form >= Form::Slash && form <= Form::Rise; }
    bool lies() const { return form == Form::Pool || form == Form::Circle; }
    float age() const;                 // s since it was shown
    float sinceStrike() const;         // s since the last strike; below 0 before the first
    float scale() const;               // of its object
    bool isOfHerosSide() const;
    float reach() const;               // units: about half its width, known without its picture
    Vec2 middle() const { return object().position() + Vec2{0, lift * scale()}; }
    void follow();                     // notes where it is in `path`
    void spark(Sparks::Kind kind, Spark spark) const;  // adds one, as opaque as the effect
    void shed();                       // drops a mote on its way
    void strike();
    void scatter(Vec2 at, int motes, float far) const; // motes that fly off, faster with a larger `far`
    void leaveMark(Vec2 at, float wide) const;
    void announce() const;             // plays its sound

    // ---- EffectForms.cpp: how it is drawn
    struct Brush;

    static constexpr int kPath = 12;
    std::array<Vec2, kPath> path;      // where it is, then where it was
    int passed = 0;                    // how many points of `path` count; 0 before its first frame
    std::array<Picture, 4> dragon;     // head, link, claw, tail
    double born = 0, noted = 0, nextMote = 0;          // game time: when it was shown, when path[1] was noted, when the next mote is due
    int struck = 0;                    // strikes so far
    float phase = 0;                   // 0..1, so that neighbours don't move in step
    bool plain = false;                // its body is one of the white EffectShapes, drawn in the element's colour
};
bool nameToValue(std::string_view text, Effect::Form& form);
bool parseValue(std::string_view text, const EffectElement*& element);
