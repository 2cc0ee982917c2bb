#pragma once
#include <string>
#include <string_view>

// One-colour drawings in a square of 512, painted in "currentColor": those of assets/art/signs and of the game-icons package.
namespace art {

// SVG text without its <svg> tag. An unknown name gives another drawing, the same each time.
std::string iconBody(std::string_view name);
bool hasIcon(std::string_view name);

}  // namespace art
