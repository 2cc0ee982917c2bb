#pragma once
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/figure/Cast.h"

namespace figures {

// One drawing as it can be posed: its parts with their joints and extents. Drawing units, y down, feet at 0.
// moves() says which parts a motion moves, stand() how the parts stand at one moment of it, place() where that puts them.
class Rig {
public:
    struct Part {
        std::string id;
        int parent = -1;                               // index of the part that it hangs on; -1 = none
        Vec2 pivot;                                    // the joint that it turns about
        Rect box;                                      // of what is drawn, without the rim of ink that Look adds
        float share = 1;                               // how much of the motions it takes, 0 to 1
    };
    using Stance = std::vector<Bend>;                  // of each part, and last of the whole figure
    struct Move { size_t part; const Track* track; float behind, share; };  // part: index in a stance; behind: see Track::value
    using Moves = std::vector<Move>;

    static const Rig& of(std::string_view drawing);    // any thread; throws when there is no such drawing
    static void readAhead();                           // all of them, on worker threads: measuring one takes some 6 ms

    Moves moves(const Motion& motion) const;           // they point into `motion`
    void stand(const Moves& moves, float phase, Stance& stance) const;  // phase: share of the pass, 0 to 1
    void place(const Stance& stance, std::vector<Affine>& places) const;  // of each part: from its drawing to the posed figure
    Rect bounds(const std::vector<Affine>& places) const;
    int find(std::string_view part) const;             // its index; -1 = none
    bool isBelow(int part, int ancestor) const;        // hangs on it, directly or not; a part is below itself

    std::string drawing, family;                       // its name ("wolf"), and whose motions it has ("beast")
    std::string ink;                                   // colour of its outlines: "#101C22"
    float height = 2;                                  // world units
    float tall = 600;                                  // the same height in drawing units
    float shadow = 0;                                  // half its width, in drawing units
    bool small = false;                                // a small monster: shown as whole frames drawn beforehand, not part by part
    std::vector<Part> parts;                           // in drawing order

private:
    explicit Rig(std::string_view drawing);
    void addMoves(const std::vector<Track>& tracks, Moves& moves) const;
    std::vector<size_t> parentsFirst;                  // indices of the parts, each after the one it hangs on
    Stance rest;                                       // while nothing moves
};

}  // namespace figures
