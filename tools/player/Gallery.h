#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"

// All that the engine draws, page by page: to be looked at. Pages are templates; each button of the bar is named after
// the one it opens. A page tagged "full" takes the whole screen; an arrow leads back from it.
class Gallery : public Component {
public:
    void open(const std::string& name);
    FIELDS(page, bar, leave, back)
    void made() override;
    void started() override;

private:
    Ref<Object> page, bar;             // the open page is a child of the one; the other holds the buttons
    Ref<Object> leave, back;           // the way out of the gallery; the arrow of a full page, to the first one
};

// Fills a layout with one cell for each picture, made like the template `cell`.
class GalleryPictures : public Component {
public:
    List<std::string> pictures;        // names; empty: all that are drawn by name (engine/draw/art/Named.h)
    std::string cell;                  // has children `picture` and `name`
    FIELDS(pictures, cell)
    void made() override;
};

// Fills a layout with items: "QUALITY ICON", then a count, or a level such as "+3".
class GalleryItems : public Component {
public:
    List<std::string> items;
    std::string cell;
    int chosen = 0;                    // which one has the ring of a chosen item, from 1; 0 = none
    FIELDS(items, cell, chosen)
    void made() override;
};

// On a figure: plays this motion for ever.
class GalleryPlays : public Component {
public:
    std::string motion;
    FIELDS(motion)
    void made() override;
};

// One figure in all its motions; the faces beside them choose whose.
class GalleryMotions : public Component {
public:
    std::string cell;                                  // template for one motion
    void look(const std::string& figure);              // shows that one's motions
    FIELDS(faces, motions, cell)
    void made() override;

private:
    Ref<Object> faces, motions;                        // buttons named after figures; layout of the cells
};

// On a button: opens a scene.
class SceneWay : public Component {
public:
    std::string to;
    FIELDS(to)
    void made() override;
};
