#pragma once
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "story/board/Controller.h"

// The board itself: boxes under their fog, figures, arrows and the hero's piece, which a tap moves. It keeps the piece
// in the middle of the screen.
class Steps : public Component {
public:
    Ref<Object> boxs, arrows, charas, player, playericon, ring;  // playericon turns and hops upon player; ring marks the box he stands on
    FIELDS(boxs, arrows, charas, player, playericon, ring)
    bool lock_click = true;            // until the entrance is over
    bool arriving = false;             // the piece is on its way

    void lay(Controller& visit);       // makes the board of that visit
    Task fallToBox();                  // the entrance
    void refresh(bool newRecord);      // the piece has landed
    void fogColor(Colour colour, float time);  // s; 0: at once
    Task arrive(const BoardBox* box, bool newRecord);  // moves the piece there; newRecord: the record tells the box's name
    void frame() override;

private:
    struct Cell {
        const BoardBox* box;
        Ref<Image> tile, mist, prop;
        Ref<Object> arrow;
        float there = 0, clear = 0;    // 0..1: how thick its mist is at most, and how far the box shows through it
    };
    struct Piece {                     // a figure, and the picture that it shows
        Ref<Object> node;
        std::string img;
    };
    void addBox(const BoardBox& box);
    void tapped(const BoardBox& box);
    Task playerMoveT0(Vec2 spot);
    void refreshArrows();
    void clearArrows();
    void shade(Cell& cell, bool mayAppear);
    void placeFigures();
    Piece setCharaState(const placedNpcRecord& figure);
    void sortByDepth();

    Controller* visit = nullptr;
    List<Cell> cells;
    Dict<int, Piece> pieces;           // by character
    Colour fogColour;
};
