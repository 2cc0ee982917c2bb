#pragma once
#include "engine/object/Object.h"

// Objects as text. One node a line, its depth by two blanks; what follows a ":" is a component with its fields.
//
//     itemRander size=90,90 : itemRander
//       icon size=60,60 : Image picture=gourd
//       num at=0,-32 size=80,24 : Text text="99" font=20 align=right
//       red like=redDot at=40,40 hidden
//
// Keys of a node:  at=x,y  size=w,h  pivot=x,y  angle  scale  depth  tag  layer  hidden
//   anchor=left|right|top|bottom|middle, joined by "+"; wide, high or stretch: as wide as its parent, as high, or both.
//     Or the shares of the parent's rectangle themselves: 0,0,1,1 is stretch. Stretched, `size` is what it is larger than that.
//   offsets=left,bottom,right,top: stretched, with its edges so far inside its parent's. It stands after a pivot.
//     What is made like such a node gives offsets of its own, not an anchor or a size.
//   like=TEMPLATE: takes that template's node, then changes and adds to it: the same component again sets only the
//   fields it names, a child of the same name is changed, others are added.
// A node is on a canvas when it has a size, a pivot, an anchor or offsets, or when its parent is on one.
// A file may hold several templates; each starts at the margin. "#" starts a comment line.
class Templates {
public:
    // A bundle is a named set of templates that can be dropped again; no name: they stay.
    static void addFolder(const std::string& folder, const std::string& bundle = {});  // every .txt below it
    static void addText(std::string_view text, const std::string& file, const std::string& bundle = {});  // file: for the log
    static void dropBundle(const std::string& bundle);
    static void clear();

    static bool has(std::string_view name);
    static List<std::string> names(const std::string& bundle);
    // A new tree, `made` run on all its components, standing nowhere yet; null when there is no such template.
    static Object* make(std::string_view name);
    // Puts a tree from make() at a place in the scene, below the parent if there is one, and shows it if it is active.
    // On a canvas {0, 0} means: where its template has it.
    static void wake(Object& made, Object* parent, Vec2 position);

    // Builds every template without running its hooks and lists what is wrong: unknown classes and fields,
    // unbound references, values that do not fit, missing templates.
    static List<std::string> check();

    // The layer of that name. Contacts::setLayers sets this function.
    static Layer (*layerNamed)(std::string_view name);
};
