/*
 * Leaves pale copies of an object's sprites and figures where it has been. Both components build
 * them with copyOf, but use them differently. AfterImage makes new groups on a timer in frame and
 * destroys the oldest in lateFrame; Ghost makes its copies once and moves them through its last
 * places each frame.
 */
#include "core/effects/Afterimages.h"
#include "engine/object/Time.h"

static const Registered<AfterImage> afterImageEntry("AfterImage");
static const Registered<Ghost> ghostEntry("Ghost");

constexpr int kBehind = -1;            // a copy is drawn just behind what it copies
constexpr float kPale = 0.45f;         // opacity of a copy

// Sprites and figures only; null for the rest.
static Object* copyOf(const Drawable& drawable, const std::string& name) {
    // A new object with a part of the same class as the one given.
    const auto make = [&]<class T>(const T&) -> T& { return Object::make(name).add<T>(); };
    Drawable* copy = nullptr;
    if (const auto* figure = dynamic_cast<const Figure*>(&drawable)) {
        Figure& made = make(*figure);
        made.standLike(*figure);
        copy = &made;
    } else if (const auto* sprite = dynamic_cast<const Sprite*>(&drawable)) {
        Sprite& made = make(*sprite);
        made.picture = sprite->picture, made.size = sprite->size, made.pivot = sprite->pivot;
        copy = &made;
    } else {
        return nullptr;
    }
    copy->band = drawable.band, copy->order = drawable.order + kBehind;
    copy->paint = drawable.paint, copy->flipX = drawable.flipX;
    Object& object = copy->object();
    // The copy isn't placed under the original, so its own scale must hold that of all the
    // parents.
    object.setLocalScale(drawable.object().worldScale());
    object.setAngle(drawable.object().angle());
    object.setPosition(drawable.object().position());
    return &object;
}

void AfterImage::frame() {
    // The time is tested before it grows, and the excess is dropped. At 0.06 s a frame, four
    // frames reach 0.24 and the fifth leaves the group.
    if (deltaTime >= interval) {
        DeEffect();
        deltaTime = 0;
    } else {
        deltaTime += Time::delta();
    }
}

void AfterImage::DeEffect() {
    std::erase_if(renderList, [](const Ref<Drawable>& one) { return !one; });
    // Parts that are added later aren't copied until this list has become empty again.
    if (renderList.empty()) return object().eachBelow<Drawable>([&](Drawable& one) { renderList.add(one); }, false);
    List<Ref<Object>> group;
    for (int i = 0; i < renderList.count(); ++i)
        if (Object* copy = copyOf(*renderList[i], "meshName_" + std::to_string(num) + "_" + std::to_string(i))) {
            copy->need<Drawable>().setAlpha(kPale);
            group.add(copy);
        }
    meshGoList.add(std::move(group));
    ++num;
}

void AfterImage::lateFrame() {
    // With `max` 5, the sixth group costs the first. Copies must go before their group does, as it
    // holds the references to them.
    for (; meshGoList.count() > max; meshGoList.removeAt(0))
        for (const Ref<Object>& copy : meshGoList[0])
            if (copy) copy->destroy();
}

void AfterImage::hidden() {
    for (const List<Ref<Object>>& group : std::exchange(meshGoList, {}))
        for (const Ref<Object>& copy : group)
            if (copy) copy->destroy();
    // The parts are gathered anew when it is shown again.
    renderList.clear();
}

void Ghost::shown() {
    // Otherwise the ghosts of an object shown again would start at its former places.
    for (Vec2& place : offsets) place = object().position();
}

void Ghost::lateFrame() {
    if (ghosts.empty()) {
        const Drawable* drawn = object().getBelow<Drawable>(false);
        for (int i = 0; drawn && i < kGhosts; ++i) {
            Object* ghost = copyOf(*drawn, "ghost_" + std::to_string(i + 1));
            if (!ghost) return;
            // Opacities 0.4, 0.31, 0.22 and 0.13.
            ghost->need<Drawable>().setAlpha(0.4f - 0.09f * float(i));
            ghost->moveTo(&object());
            ghosts.add(ghost);
        }
    }
    const Figure* figure = object().getBelow<Figure>(false);  // the first one shown: a ghost's when the object's own is hidden
    for (int i = 0; i < ghosts.count(); ++i) {
        if (!ghosts[i]) continue;
        // Ghosts hang below the object and would move with it, so each is put back every frame.
        ghosts[i]->setPosition(offsets[i]);
        if (Figure* copy = ghosts[i]->get<Figure>(); copy && figure && copy != figure) copy->standLike(*figure);
    }
    // Shifted only after the ghosts are placed, so the first stands where the object was a frame
    // ago. Going backward keeps places from being overwritten before they are copied.
    std::copy_backward(offsets, offsets + kGhosts - 1, offsets + kGhosts);
    offsets[0] = object().position();
}
