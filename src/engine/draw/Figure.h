#pragma once
#include "engine/draw/Drawable.h"
#include "engine/object/Event.h"
#include "engine/object/Pending.h"

// An animated figure: drawn parts on bones. A name without a drawing of its own is shown by a generic one that
// accepts any animation name, gives it a length and tells its events; each such name is logged once.
class Figure : public Drawable {
public:
    static constexpr int kStored = -1;                 // as often as the animation itself says; "stand" and "run": endless

    std::string figure;                                // which drawing: "hero", "wolf", "monster_5_Armature"...
    std::string skin;                                  // the colours it wears; "" = its own
    float timeScale = 1;                               // pace of its animations; 0 freezes it, without events
    float height = 0;                                  // world units; 0 = the drawing's own
    bool ticking = true;                               // false freezes it too, whatever its pace
    bool shadow = true;                                // on the ground, under its feet

    bool has(std::string_view animation) const;
    // Plays an animation so many times (0 = endless) in the lowest layer; "" = what was stopped goes on.
    // A new one replaces that of the same layer. What is returned ends with `complete`, or is cut when replaced or stopped.
    Pending play(std::string_view animation, int times = kStored);
    // One played over those of lower layers (play() uses 0): only the bones from `bone` on ("" = all) follow it. startAt: seconds.
    Pending playOver(std::string_view animation, int layer, std::string_view bone, int times = kStored, float startAt = 0);
    void stop(std::string_view animation = {});        // it stays in its pose; "" = all
    const std::string& playing() const;                // the lowest layer's, also when it has stopped or ended
    bool isPlaying(std::string_view animation) const;
    bool completed(std::string_view animation) const;  // all passes done, and nothing has replaced it
    float length(std::string_view animation) const;    // seconds, one pass
    // Shows a part otherwise: as that of another drawing or skin ("maid/snow-plum"), as a picture, or not at all ("").
    void setSlot(std::string_view slot, std::string_view picture);
    Vec2 partPosition(std::string_view part) const;    // of its joint, in the world
    void prepare(std::string_view name);               // has the pictures drawn ahead that it needs as that figure
    void standLike(const Figure& other);               // its looks and its pose of this moment, frozen and without shadow
    void strike(Vec2 way);                             // shows a blow in that direction (length 1); its object stays where it is

    // Told after the animations of a frame have moved. Each carries the animation's name.
    Event<std::string> complete;                       // all passes done; never for endless or replaced ones
    Event<std::string> loopComplete;                   // each pass, also the last
    Event<std::string, std::string> frameEvent;        // animation, event ("start", "hit", "bump1"...)

    static void fields(auto& self, auto&& field) {
        drawableFields(self, field);
        field("figure", self.figure);
        field("skin", self.skin);
        field("height", self.height);
        field("timeScale", self.timeScale);
        field("shadow", self.shadow);
    }
    void made() override;
    void shown() override;
    void hidden() override;
    void destroyed() override;
    void draw(Batch& batch) override;
    Rect extent() const override;

    static void advanceAll(float seconds);             // once a frame
    // A figure's face, as a picture for tiles.
    static Picture face(std::string_view figure, std::string_view skin = {});
    Figure();
    ~Figure() override;

private:
    struct Pose;
    std::unique_ptr<Pose> pose;
};
