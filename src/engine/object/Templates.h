#pragma once
#include "engine/object/Object.h"

// Objects as text. One node a line, its depth by two blanks; what follows ":" are its components.
//
//     itemRander size=90,90 : itemRander
//       icon size=60,60 : Image picture=gourd
//       num at=0,-32 : Text text="99" font=20 align=right
//       red hidden like=redDot at=40,40
//
// Keys of a node: at, size, anchor, pivot, offsets, angle, scale, depth, tag, layer, hidden, like (another template,
// whose nodes and fields this one changes and adds to). A file may hold several templates; each starts at the margin.
class Templates {
public:
    static void addFolder(const std::string& folder, const std::string& bundle);  // every .txt below it
    static void addText(std::string_view text, const std::string& file, const std::string& bundle = {});
    static void dropBundle(const std::string& bundle);

    static bool has(std::string_view name);
    static List<std::string> names(const std::string& bundle);
    // A new tree, `made` run on all its components; it is not shown until it is placed and woken by `wake`.
    // Null when there is no such template.
    static Object* make(std::string_view name);
    static void wake(Object& made, Object* parent, Vec2 position, float angle = 0);

    // For the content check: makes every template once, without showing it, and lists what is wrong:
    // unknown classes and fields, unbound references, unreadable values.
    static List<std::string> check();
};
