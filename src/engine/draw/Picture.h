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
    Margins margins() const;                           // what a stretched picture leaves unstretched; all 0 = stretch whole
    Colour tone() const;                               // the mean of its middle: what words on it must stand out from
    bool operator==(const Picture&) const = default;

    uint32_t id = 0;

    // A table row may name the picture of an item or skill by its Chinese name, which picks the icon.
    static void describe(std::string_view name, std::string_view chineseName, int quality = 0);
};
bool parseValue(std::string_view text, Picture& picture);
