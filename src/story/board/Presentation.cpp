/*
 * Animates text and panels with tweens. The callbacks hold references to the text, object or
 * panel, which therefore has to outlive its tween. closeUi() destroys its panel at the end, so a
 * caller must not use it afterwards.
 */
#include "story/board/Presentation.h"
#include "engine/object/Tween.h"

float helper::displayText(Text& textObj, const std::string& text) {
    constexpr float speed_textPlay = 0.05f, kLongest = 0.4f, kRest = 0.1f;  // s; the first is for one letter
    // An earlier typing that still runs would go on changing visible under the new text.
    stopTweens(textObj.object());
    textObj.set(text);
    textObj.visible = 0;
    // Four letters take 0.2 s; from eight on it stays at 0.4 s, so the result is at most 0.5 s.
    const float letters = float(textObj.letters()), time = std::min(speed_textPlay * letters, kLongest);
    numberTo(textObj.object(), "typing", [] { return 0.f; }, letters, time, [&textObj](float typed) { textObj.visible = int(typed); })
        .ease(Ease::Linear)
        .then([&textObj] { textObj.visible = -1; });  // all letters
    return time + kRest;
}

void helper::fadingSet(Object& object, bool show, float time) {
    Group& group = object.need<Group>();
    stopTweens(object);
    // An object that is already active keeps its alpha, so a fade reversed halfway goes on from
    // there without a jump.
    if (!object.active()) group.alpha = 0;
    group.takesTouches = group.blocksTouches = show;
    if (show) object.activate(true);
    // Hiding waits for the fade, since an inactive object couldn't be seen fading.
    fadeTo(object, show, time).then([&object, show] { object.activate(show); });
}

void helper::openUi(Object& panel) {
    constexpr float kSeconds = 0.15f;
    panel.need<Group>().alpha = 0;
    panel.setLocalScale({1, 0.01f});
    fadeTo(panel, 1, kSeconds).ease(Ease::OutSine);
    scaleYTo(panel, 1, kSeconds).ease(Ease::OutSine);
}

void helper::closeUi(Object& panel) {
    constexpr float kSeconds = 0.1f;
    panel.need<Group>().takesTouches = false;
    fadeTo(panel, 0, kSeconds).ease(Ease::OutSine);
    scaleYTo(panel, 0.01f, kSeconds).ease(Ease::OutSine).then([&panel] { panel.destroy(); });
}
