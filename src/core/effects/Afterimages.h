#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"

// Copies of what an object shows, left standing behind it while it moves: one group after the other, the last few stay.
// No shipped template has this or Ghost so far.
class AfterImage : public Component {
public:
    int max = 5;                       // groups kept
    float interval = 0.2f;             // s between groups
    FIELDS(max, interval)
    void frame() override;
    void lateFrame() override;
    void hidden() override;

private:
    void DeEffect();                   // leaves one group behind
    List<Ref<Drawable>> renderList;    // what is copied. While it is empty DeEffect only fills it
    List<List<Ref<Object>>> meshGoList;  // oldest first
    int num = 1;                       // number of the next group, part of its copies' names
    float deltaTime = 0;               // s since the last group
};

// Four ever paler ghosts stand where the object was one to four frames ago.
class Ghost : public Component {
public:
    static constexpr int kGhosts = 4;
    void shown() override;
    void lateFrame() override;

private:
    Vec2 offsets[kGhosts];             // its last places, newest first
    List<Ref<Object>> ghosts;
};
