#pragma once
#include "engine/base/Basics.h"

// The game's colours, "#RRGGBB". The larger the number in a name, the darker the colour.
namespace art {

constexpr std::string_view kInk9 = "#0D181D", kInk8 = "#14242B", kInk7 = "#1F353E", kInk6 = "#33525D";
constexpr std::string_view kJade2 = "#C9F5E8", kJade4 = "#7FD3BC", kJade5 = "#3FA792", kJade7 = "#1F6F62";
constexpr std::string_view kPaper1 = "#F8F1E2", kPaper2 = "#EBDFC6", kPaper3 = "#CDBB97";
constexpr std::string_view kGold2 = "#FBE6AE", kGold4 = "#DDB968", kGold7 = "#8F6A2E";
constexpr std::string_view kRed4 = "#E8604A", kText = "#22303A", kIvory = "#F6EFDD";

struct Quality { std::string_view sign, light, mid, dark; };   // sign: the word for it, and three colours
constexpr Quality kQualities[] = {{"黄", "#EDE3CC", "#A99B80", "#4C4638"}, {"玄", "#C8F2A8", "#56B046", "#1F4A2A"},
                                  {"地", "#B5D6FF", "#3C7FE6", "#173A70"}, {"天", "#F0C2FF", "#B14CE0", "#4B1C69"},
                                  {"破", "#FFEBA6", "#EBA727", "#6E4310"}, {"绝", "#FFC3AE", "#E5402F", "#6B1717"},
                                  {"传", "#FFFFFF", "#F29CB4", "#5A3358"}};
// Of quality 1 to 7. Larger numbers begin anew: 8 looks like 1.
constexpr const Quality& qualityOf(int n) { return kQualities[n < 1 ? 0 : (n - 1) % 7]; }

// What an attack is made of, for its colours. "foe", the last, is none of the hero's.
struct Element { std::string_view name, light, full, dark; };
constexpr Element kElements[] = {{"sword", "#D6FFF3", "#4FE0BE", "#0E4A40"},   {"water", "#E0F4FF", "#4FA6F0", "#123A66"},
                                 {"fire", "#FFE9B0", "#FF6A2C", "#5E1710"},    {"wood", "#EAFFD0", "#6FC24A", "#1F4A1C"},
                                 {"thunder", "#FFFFFF", "#7FC8FF", "#1E4FB8"}, {"breath", "#F6F0FF", "#C9B6FF", "#4A3A86"},
                                 {"talisman", "#FFF6C8", "#F2C23A", "#6E4A10"}, {"foe", "#FFF2C8", "#FF4A2E", "#4A0E12"}};

}  // namespace art
