/*
 * Works out where an object with an area lies in its parent and how large it is, and turns that
 * into points and rectangles on the canvas. Nothing is stored but the area itself: a stretched
 * object asks for its parent's size, which may ask further up the tree. Places reach Object
 * through `areaRule`, set during static initialisation.
 */
#include "engine/ui/Area.h"
#include "engine/ui/Kinds.h"

namespace {

// Relative to the parent's pivot, as all children's places are.
Vec2 localPositionOf(const Object& object) {
    const Area& area = *object.area;
    const Object* parent = object.parent();
    if (!parent || !parent->area) return area.position;
    // With anchors 1,1, a parent of 200 x 100 with its pivot at 0.5,0.5 and position -10,-10, the
    // result is 90,40.
    const Vec2 anchor{mix(area.anchorLow.x, area.anchorHigh.x, area.pivot.x), mix(area.anchorLow.y, area.anchorHigh.y, area.pivot.y)};
    const Vec2 fromPivot = anchor - parent->area->pivot;  // mostly none: then the parent need not be measured
    return area.position + (fromPivot == Vec2{} ? Vec2{} : fromPivot * sizeOf(*parent));
}
[[maybe_unused]] const bool ruled = (areaRule = localPositionOf, true);  // before the program begins

// What anchors that lie apart add to its size.
Vec2 stretched(const Object& object) {
    const Area& area = *object.area;
    if (area.anchorLow == area.anchorHigh || !object.parent()) return {};
    return (area.anchorHigh - area.anchorLow) * sizeOf(*object.parent());
}

}  // namespace

Vec2 givenSize(const Object& object) {
    if (!object.area) return {};
    // Size -20 between anchors 0 and 1 on a parent 300 wide gives 280.
    const Vec2 size = object.area->size + stretched(object);
    return {std::max(0.f, size.x), std::max(0.f, size.y)};
}

Vec2 sizeOf(const Object& object) {
    Vec2 size = givenSize(object);
    if (!object.area || (size.x > 0 && size.y > 0)) return size;
    Vec2 wanted;                       // of the first control that has a size of its own
    const_cast<Object&>(object).eachComponent([&](Component& part) {
        if (wanted == Vec2{} && kindOf(part) == Kind::Control) wanted = static_cast<Control&>(part).wanted();
    });
    // Each side is chosen by itself: a given width stays though the height comes from the control.
    return {size.x > 0 ? size.x : wanted.x, size.y > 0 ? size.y : wanted.y};
}

void setSize(Object& object, Vec2 size) {
    Area& area = areaOf(object);
    const Vec2 own = size - stretched(object);
    // Differences under 0.01 units are dropped, so a layout that repeats itself each frame reports
    // no change.
    if ((own - area.size).squared() < 1e-4f) return;
    area.size = own;
    object.areaChanged();
}

Vec2 cornerOf(const Object& object, Vec2 share) {
    const Vec2 pivot = object.area ? object.area->pivot : Vec2{};
    // An object's own origin is its pivot, hence the subtraction.
    const Vec2 world = object.toWorld((share - pivot) * sizeOf(object));
    const Canvas* canvas = object.getAbove<Canvas>();
    return canvas ? canvas->object().toLocal(world) : world;
}

Rect rectOf(const Object& object) {
    Vec2 low = cornerOf(object, {0, 0}), high = low;
    for (const Vec2 share : {Vec2{1, 0}, Vec2{0, 1}, Vec2{1, 1}}) {
        const Vec2 corner = cornerOf(object, share);
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Area& areaOf(Object& object) {
    if (!object.area) {
        // Read before the area exists, because afterwards the place is derived from anchors.
        const Vec2 at = object.localPosition();
        object.area = std::make_unique<Area>();
        object.setLocalPosition(at);
    }
    return *object.area;
}
