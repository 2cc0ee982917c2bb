#pragma once
#include "engine/base/Containers.h"

// A picture by name. Every name gives one: a file of assets/art, or one made by rule from the name, its size included.
class Picture {
public:
    Picture() = default;                               // none: draws nothing
    explicit Picture(std::string_view name);

    explicit operator bool() const { return id != 0; }
    const std::string& name() const;
    Vec2 size() const;                                 // in canvas units; 100 are one world unit
    struct Margins { float left = 0, top = 0, right = 0, bottom = 0; bool operator==(const Margins&) const = default; };
    Margins margins() const;                           // canvas units at its edges that Batch::sliced() leaves unstretched
    Colour tone() const;                               // the mean colour of its middle half, which words on it must stand out from
    bool operator==(const Picture&) const = default;

    uint32_t id = 0;                                   // counted in order of first use; 0 = none

    // Tells what a picture made by rule stands for: the thing's Chinese name picks the sign, its quality (1 to 7, 0 = none) the colour.
    static void describe(std::string_view name, std::string_view chineseName, int quality = 0);
};
bool parseValue(std::string_view text, Picture& picture);  // for templates and tables: its name
