#pragma once
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/figure/Cast.h"

namespace figures {

// One drawing as it can be posed: its parts with their joints and extents. Drawing units, y down, feet at 0.
class Rig {
public:
    struct Part {
        std::string id;
        int parent = -1;
        Vec2 pivot;
        Rect box;                                      // of what is drawn, without rim
        float line = -1;                               // width of its own thin rim; below 0 = as the others
        float share = 1;                               // how much of the motions it takes
    };
    using Stance = std::vector<Bend>;                  // of each part, then of the whole
    struct Move { size_t part; const Track* track; float behind, share; };
    using Moves = std::vector<Move>;

    static const Rig& of(std::string_view drawing);    // any thread; throws when there is no such drawing
    static void readAhead();                           // all of them, on worker threads: measuring one takes some 6 ms

    Moves moves(const Motion& motion) const;
    void stand(const Moves& moves, float phase, Stance& stance) const;
    void place(const Stance& stance, std::vector<Affine>& places) const;  // of each part
    Rect bounds(const std::vector<Affine>& places) const;
    int find(std::string_view part) const;             // -1 = none
    bool isBelow(int part, int ancestor) const;

    std::string drawing, family, ink;
    float height = 2;                                  // world units
    float tall = 600;                                  // the same in drawing units
    float shadow = 0;                                  // half its width
    bool small = false;                                // a small monster: whole frames are drawn once
    std::vector<Part> parts;                           // in drawing order

private:
    explicit Rig(std::string_view drawing);
    void addMoves(const std::vector<Track>& tracks, Moves& moves) const;
    std::vector<size_t> parentsFirst;
    Stance rest;
};

}  // namespace figures
