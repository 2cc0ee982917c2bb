#pragma once
#include "engine/draw/Pixels.h"
#include <span>

// A figure's drawing: each top-level <g> of its file is a part. Drawing units: y down, feet at 0, facing right.
// It paints the still pictures of screens. In the world figures move, and figures::Look paints them.
class FigureSvg {
public:
    struct Part {
        std::string id, parent;        // no parent = hangs on the root
        Vec2 pivot;                    // turns about this point, then with its parents
        float line = -1;               // width of its own thin rim; below 0 = as the figure's others
        std::string body;              // SVG text
    };
    // How one part of a pose stands, seen from how it is drawn.
    struct Bend {
        std::string_view part;
        float degrees = 0;             // clockwise, about its pivot
        Vec2 move;                     // drawing units
        Vec2 scale{1, 1};
    };
    struct Inking {
        float rim = 5, inner = 2.6f;   // drawing units: the ink around the whole, the thin rim around each part
        std::string_view ink = "#101C22";
    };

    std::string figure;                // the drawing's file: "hero", "wolf"...
    std::string defs;                  // its <defs>: gradients that the bodies use
    Rect box;                          // of the whole drawing; x, y = its upper left corner
    Rect face{-116, -630, 248, 248};   // the square that shows its face: the file's data-face, or that of people
    std::vector<Part> parts;           // in drawing order

    // A drawing by its own name ("hero"). Any other name gets one by its words: "monster_5_Armature" a small monster, "..boss.."
    // a large one, the rest people. Cast::role() knows more: who is cast by hand. The skin picks colours: "snow-plum" those of
    // hair and robe, other words a coat of assets/art/cast, or any colours, the same each time.
    static FigureSvg of(std::string_view name, std::string_view skin = {});
    static bool drawn(std::string_view name);          // has a drawing of its own
    static FigureSvg read(std::string_view text);      // from the text of its file; throws when it has no parts

    const Part* find(std::string_view id) const;
    std::string svg(std::span<const Bend> pose, const Inking& inking) const;  // the posed figure, for document()

    // The same SVG text in one colour, its lines wider by `width`: it reaches out half as far on each side. Drawn below the body
    // it is the body's rim.
    static std::string silhouette(std::string_view body, std::string_view colour, float width);
    // A whole <svg> of `body`, which may use these defs. `shown`: what it covers, in drawing units.
    std::string document(std::string_view body, const Rect& shown) const;
    // The posed figure as an image; `scale` = pixels a drawing unit.
    Pixels draw(const Rect& shown, float scale, std::span<const Bend> pose, const Inking& inking) const;
    Pixels draw(const Rect& shown, float scale) const { return draw(shown, scale, {}, {}); }
};
