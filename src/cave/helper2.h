#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"
#include "state/records/PlayerData.h"

class Text;

// Small services of the cave.
namespace helper2 {

// ---- Words and times
std::string NumberToChinese(int number);               // in numerals, up to 99999; empty below 0
std::string ConvertRankIdToRankName(int rank);         // the realm of a player of that level; empty above 81, the highest
std::string GetSubstringBeforeLastUnderscore(std::string_view input);  // "a_b_3" gives "a_b"
int GetPassedTime(const LocalTime& since);             // whole minutes from then to now

// ---- The open map
bool IsUseablePos(Vec2 center);                        // no obstacle within two units up, down, left and right
// A random spot at a whole distance from the base point, from min to max - 1 units. It is usable, unless ten tries found none.
Vec2 GetSpace(Vec2 basePoint, int min, int max);
List<Ref<Object>> SearchObj(const Object& centerObj, float searchRadius);  // buildings, nodes and piles whose ground is that near
int GetSignatureCode();                                // the smallest free number of a building; startPlacing takes getOnlyId() instead
Vec2 WorldToUI(Vec2 world, const Object& canvasRect);  // where it is seen, from the middle of that canvas, which fills the screen

// ---- Effects
void FadingSet(Object& gameObject, bool shown, float time);  // in `time` seconds: fades it in, or out and then switches it off
Tween DisplayText(Text& textObj, std::string text, float speed);  // types it: `speed` seconds a letter, in all 0.4 at most

}  // namespace helper2

// Objects of the map that are used again, such as floating numbers: hidden ones wait here by the name of their template.
class objectPool : public Component {
public:
    static inline Ref<objectPool> instance;
    Object& GetObjectFromPool(const std::string& prefab, Vec2 position);
    void PushObjectToPool(Object& thing);
    void made() override { instance = this; }

private:
    Dict<std::string, List<Ref<Object>>> pool;
};
