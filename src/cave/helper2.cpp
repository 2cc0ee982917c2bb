/*
 * Helpers shared by the cave's screens and things, each working on what it is given or on the
 * model of the open map. The text functions only turn values into words, the map functions read
 * the grid, the lists and the camera, and the effects start tweens that go on after the call
 * returns. The pool at the end lends out objects of the map by the name of their template and
 * takes them back hidden, so its users must return what they borrow and set its looks anew.
 */
#include "cave/helper2.h"
#include "cave/map/Things.h"
#include "config/C.h"
#include "core/pure/Global.h"
#include "engine/base/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Controls.h"

namespace helper2 {

// ---- Words and times ---------------------------------------------------------------------------------------------------

std::string NumberToChinese(int number) {
    // Built from the right, one place a round: 105 gives 五, then 零五, then 一百零五, while 100 gives
    // 一百. From 10 to 19 the leading 一 is dropped, so 12 is 十二 but 112 is 一百一十二.
    static constexpr const char* kDigits[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    if (number == 0) return kDigits[0];
    if (number >= 10 && number <= 19) return std::string("十") + (number > 10 ? kDigits[number - 10] : "");
    std::string words;
    bool written = false;                              // the digit to the right: zeros at the end are left out, others told once
    for (const char* place : {"", "十", "百", "千", "万"}) {
        if (number <= 0) break;
        const int digit = number % 10;
        if (digit || written) words = std::string(kDigits[digit]) + (digit ? place : "") + words;
        written = digit != 0;
        number /= 10;
    }
    return words;
}

// Ten levels share a name: 1 to 10 give the first, 11 to 20 the second. The clamp keeps 81 with 71
// to 80 in the eighth, and puts levels below 1 in the first.
std::string ConvertRankIdToRankName(int rank) {
    return rank <= 81 ? C::getJinJIeName(std::clamp((rank - 1) / 10, 0, 7) + 1) + "期" : "";
}

int GetPassedTime(const LocalTime& since) { return toInt((Clock::utcNow() - since.utc()) / 60000); }

// Without an underscore rfind gives npos, and the whole input comes back.
std::string GetSubstringBeforeLastUnderscore(std::string_view input) { return std::string(input.substr(0, input.rfind('_'))); }

// ---- The open map ------------------------------------------------------------------------------------------------------

bool IsUseablePos(Vec2 center) {
    // Two crossing lines are tested, not a square, so an obstacle that lies only diagonally goes
    // unnoticed.
    const auto clearAlong = [center](Vec2 half) { return model().grid.isClear(center - half, center + half); };
    return clearAlong({2, 0}) && clearAlong({0, 2});
}

Vec2 GetSpace(Vec2 basePoint, int min, int max) {
    constexpr Vec2 kHalf = ModelDongFu::MapSize / 200;  // half of the map in units, which are 100 pixels
    Vec2 spot;
    for (int tries = 0; tries < 10; ++tries) {
        // This random point of the map gives only the direction; the distance is drawn separately.
        const Vec2 towards{Global::RDFloat(-kHalf.x, kHalf.x), Global::RDFloat(-kHalf.y, kHalf.y)};
        spot = basePoint + (towards - basePoint).unit() * float(Global::RDInt(min, max - 1));
        if (IsUseablePos(spot)) break;
    }
    return spot;
}

List<Ref<Object>> SearchObj(const Object& centerObj, float searchRadius) {
    List<Ref<Object>> found;
    for (const MapThing* thing : model().GetFunctionalObjList())
        if (distanceTo(thing->ground(), centerObj.position()) <= searchRadius) found.add(thing->object());
    return found;
}

// Nothing is reserved: until a building with the number is in the model, the next call gives the
// same one. With 1, 2 and 4 taken it gives 3.
int GetSignatureCode() {
    int code = 1;
    while (model().GetBuildById(code)) ++code;
    Log::debug("新建筑！建筑编号：" + std::to_string(code));
    return code;
}

// A point at (0.75, 0.5) of the view lands at (480, 0) on a canvas of 1920 by 1080.
Vec2 WorldToUI(Vec2 world, const Object& canvasRect) { return (Camera::main()->toViewport(world) - Vec2{0.5f, 0.5f}) * sizeOf(canvasRect); }

// ---- Effects -----------------------------------------------------------------------------------------------------------

void FadingSet(Object& gameObject, bool shown, float time) {
    stopTweens(gameObject);                            // or an older fade out would hide it after all
    Group& group = gameObject.getOrAdd<Group>();
    if (!shown) return void(fadeTo(gameObject, 0, time).then([&gameObject] { gameObject.activate(false); }));
    // A hidden object starts from nothing; one caught halfway through fading out goes on from its
    // present alpha.
    if (!gameObject.active()) group.alpha = 0;
    gameObject.activate(true);
    fadeTo(gameObject, 1, time);
}

Tween DisplayText(Text& textObj, std::string text, float speed) {
    textObj.set(std::move(text));
    textObj.visible = 0;
    const float letters = float(textObj.letters());
    const auto show = [&textObj](float count) { textObj.visible = toInt(count); };
    // At 0.05 seconds a letter, 6 letters take 0.3 seconds, but 20 are squeezed from 1 second into
    // 0.4.
    return numberTo(textObj.object(), "letters", [] { return 0.f; }, letters, std::min(speed * letters, 0.4f), show).ease(Ease::Linear).then([&textObj] { textObj.visible = -1; });
}

}  // namespace helper2

static const Registered<objectPool> entry("objectPool");

// A used object comes back as it was left, apart from its position: the caller resets text, alpha
// and the like.
Object& objectPool::GetObjectFromPool(const std::string& prefab, Vec2 position) {
    List<Ref<Object>>& idle = pool[prefab];
    if (idle.empty()) return makeOnMap(prefab, object(), position);
    Object& thing = *idle.back();
    idle.pop_back();
    thing.setPosition(position);
    thing.activate(true);
    return thing;
}

void objectPool::PushObjectToPool(Object& thing) {
    thing.activate(false);
    // Filed under the object's own name, which must therefore equal the template name that
    // GetObjectFromPool is asked for.
    pool[thing.name()].add(thing);
}
