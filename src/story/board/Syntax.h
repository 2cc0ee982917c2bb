#pragma once
#include "engine/base/Containers.h"
#include <optional>

// Takes the packed fields of a board's script apart. What is malformed throws.
namespace syntax {
using Words = List<std::string>;

bool has(std::string_view text, std::string_view part);
Words split(std::string_view text, std::string_view at);  // keeps empty parts
std::string argumentOf(const std::string& piece);      // all after the first "："; without one, the whole piece
int whole(const std::string& word);
Colour colourOf(const std::string& argument);          // r，g，b，a from 0 to 255

struct Pair { std::string key; int number; };
List<Pair> pairsOf(const std::string& list);           // key：n，key：n
List<Pair> optionsOf(const std::string& choice);       // question|words：id|words：id

struct Case { int id; List<int> needs; };              // a line, and the lines that must have been read before it
List<Case> casesOf(const std::string& expression);     // ？id：need，need？id：

// Where the talk goes on: `next` of a line.
enum class Jump { End, Cases, battleInside, battleOutside, levelJudge, skillJudge, posJudge, objJudge, itemJudge, Line, Text };
Jump kindOf(const std::string& expression);

struct Fork { List<int> values; int yes, no; };        // what is tested, and the lines for each answer; 0: none
Fork forkOf(const std::string& expression);            // test：value：value|yes|no

struct TestEntry { std::string name; int id; bool oneTime; };  // a box, object or item; its line; which is read only once
List<TestEntry> entriesOf(const std::string& expression);  // of posJudge, objJudge and itemJudge
inline constexpr int kNothingHere = 2604;              // the line of a position test that fits no box; each board's script has it

// The commands in the words of a line.
enum class Order { unlock, getItem, getOutsideItem, health, clearFog, screenShake, areaAvailable, setHpConstantlyChange, fogColor, End, Unknown };
struct Command { Order order; std::string argument; };
List<Command> commandsOf(const std::string& desc);
}
