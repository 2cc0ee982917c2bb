#pragma once
#include "engine/base/Containers.h"
#include <optional>

// Takes the packed fields of a board's script apart. What is malformed throws.
namespace syntax {
using Words = List<std::string>;

bool has(std::string_view text, std::string_view part);
Words split(std::string_view text, std::string_view at);
std::string argumentOf(const std::string& piece);      // all after the first "："
int whole(const std::string& word);
Colour colourOf(const std::string& argument);

struct Pair { std::string key; int number; };
List<Pair> pairsOf(const std::string& list);           // key：n，key：n
List<Pair> optionsOf(const std::string& choice);       // question|words：id|words：id

struct Case { int id; List<int> needs; };
List<Case> casesOf(const std::string& expression);     // ？id：need，need？id：

enum class Jump { End, Cases, battleInside, battleOutside, levelJudge, skillJudge, posJudge, objJudge, itemJudge, Line, Text };
Jump kindOf(const std::string& expression);

struct Fork { List<int> values; int yes, no; };
Fork forkOf(const std::string& expression);            // test：value：value|yes|no

struct TestEntry { std::string name; int id; bool oneTime; };
List<TestEntry> entriesOf(const std::string& expression);  // of the tests on box, objects and bag
inline constexpr int kNothingHere = 2604;              // the line of a position test that fits no box

enum class Order { unlock, getItem, getOutsideItem, health, clearFog, screenShake, areaAvailable, setHpConstantlyChange, fogColor, End, Unknown };
struct Command { Order order; std::string argument; };
List<Command> commandsOf(const std::string& desc);
}
