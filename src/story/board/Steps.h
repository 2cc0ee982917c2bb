#pragma once
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "story/board/Controller.h"

// The board itself: boxes under their fog, figures, arrows and the hero's piece, which a tap moves. It keeps the piece
// in the middle of the screen.
class Steps : public Component {
public:
    Ref<Object> boxs, arrows, charas, player, playericon, ring;
    FIELDS(boxs, arrows, charas, player, playericon, ring)
    bool arriving = true;              // the piece is on its way

    void lay(Controller& visit);
    Task fallToBox();                  // the entrance
    Task arrive(const BoardBox* box, bool newRecord);
    void frame() override;

private:
    struct Cell {
        const BoardBox* box;
        Ref<Image> tile, mist, prop;
        Ref<Object> arrow;
        float there = 0, clear = 0;    // 0..1; they follow its area and the fog
    };
    struct Piece {
        Ref<Image> image;
        std::string img;
    };
    void addBox(const BoardBox& box);
    void shade(Cell& cell, float step);
    void placeFigures();
    Piece setCharaState(const Controller::Standing& figure);
    void sortByDepth();

    Controller* visit = nullptr;
    List<Cell> cells;
    Dict<int, Piece> pieces;
    Colour fogColour;
};
