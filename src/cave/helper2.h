#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"
#include "state/records/PlayerData.h"

class Text;

// Small services of the cave. Delays are Component::after, countdowns the widget Countdown.
namespace helper2 {

// ---- Words and times
std::string NumberToChinese(int number);               // up to 99999
std::string ConvertRankIdToRankName(int rank);         // the realm of a level
std::string GetSubstringBeforeLastUnderscore(std::string_view input);  // "a_b_3" gives "a_b"
int GetPassedTime(const LocalTime& since);             // whole minutes

// ---- The open map
bool IsUseablePos(Vec2 center);                        // no obstacle within two units
Vec2 GetSpace(Vec2 basePoint, int min, int max);       // a usable spot at a whole distance below max, if ten tries find one
List<Ref<Object>> SearchObj(const Object& centerObj, float searchRadius);  // buildings, nodes and piles whose ground is that near
int GetSignatureCode();                                // the smallest number that no building has
Vec2 WorldToUI(Vec2 world, const Object& canvasRect);  // from the middle of one that fills the screen

// ---- Effects
void FadingSet(Object& gameObject, bool shown, float time);  // fades it in from nothing, or out and then switches it off
Tween DisplayText(Text& textObj, std::string text, float speed);  // typed at so many seconds a letter, within 0.4 s

}  // namespace helper2

// What is shown on the map again and again, by the name of its template. It ends with the scene.
class objectPool : public Component {
public:
    static inline Ref<objectPool> instance;
    Object& GetObjectFromPool(const std::string& prefab, Vec2 position);
    void PushObjectToPool(Object& thing);
    void made() override { instance = this; }

private:
    Dict<std::string, List<Ref<Object>>> pool;
};
