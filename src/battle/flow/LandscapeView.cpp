/*
 * Shows one map's landscape inside a control. Showing another map destroys the old landscape
 * first, so an unknown name leaves the window empty; lay() then fits the new one to the window.
 */
#include "battle/flow/LandscapeView.h"
#include "battle/flow/Landscape.h"
#include "engine/object/Templates.h"

const Registered<LandscapeView> entry("LandscapeView");

// Null when there is no such template, or it is a map of another kind.
static Landscape* makeLandscape(const std::string& map) {
    Object* made = Templates::has(map) ? Templates::make(map) : nullptr;
    Landscape* look = made ? made->get<Landscape>() : nullptr;
    if (made && !look) made->destroy();
    return look;
}

void LandscapeView::show(const std::string& map) {
    if (look && look->object().name() == map) return;
    if (look) look->object().destroy();
    look = makeLandscape(map);
    if (!look) return;
    look->object().moveTo(&object(), Object::Keep::Local);
    lay();
}

Picture LandscapeView::landmarkOf(const std::string& map) {
    const Landscape* look = makeLandscape(map);
    if (!look) return {};
    // Taken before the object is destroyed, since the landscape goes with it.
    const Picture picture = look->landmarkPicture();
    look->object().destroy();
    return picture;
}

void LandscapeView::lay() {
    constexpr Vec2 kAboveFoot{0, 1.9f};
    if (!look) return;
    const Vec2 size = sizeOf(object()), middle = (Vec2{0.5f, 0.5f} - areaOf(object()).pivot) * size;
    // The largest of the three wins, so the piece is never smaller than the window: a width of
    // 2100 needs 2100 / 60 = 35, which overrides a zoom of 28.
    const float scale = std::max({zoom, size.x / Landscape::kSize.x, size.y / Landscape::kSize.y});
    const Vec2 focus = onLandmark ? look->landmarkFoot() + kAboveFoot : Landscape::kSize / 2;
    look->object().setLocalScale(scale);
    look->object().setLocalPosition(middle - focus * scale);
}
