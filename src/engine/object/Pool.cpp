#include "engine/object/Pool.h"
#include "engine/object/Templates.h"

Object* Pool::idle(const std::string& name) {
    List<Ref<Object>>* known = things.find(name);
    if (!known) return nullptr;
    std::erase_if(*known, [](const Ref<Object>& thing) { return !thing; });
    for (const Ref<Object>& thing : *known)
        if (!thing->active()) return thing.get();
    return nullptr;
}

Object* Pool::take(const std::string& name, Vec2 position, float angle, const Make& make) {
    if (Object* thing = idle(name)) {
        thing->takenAnew();
        thing->setPosition(position);
        thing->setAngle(angle);
        thing->activate(true);
        return thing;
    }
    Object* thing = make();
    if (!thing) return nullptr;
    thing->pooled = true;
    things[name].add(thing);
    Templates::wake(*thing, &root, position, angle);
    return thing;
}

void Pool::fill(const std::string& name, int count, const Make& make) {
    int idle = 0;
    if (const auto* known = things.find(name))
        for (const Ref<Object>& thing : *known) idle += thing && !thing->active();
    for (; idle < count; ++idle) {
        Object* thing = make();
        if (!thing) return;
        thing->pooled = true;
        thing->activate(false);
        things[name].add(thing);
        thing->moveTo(&root);
    }
}

void Pool::giveBack(Object* thing) {
    if (!thing || thing->gone() || (!thing->active() && thing->parent() == &root)) return;
    thing->activate(false);
    thing->moveTo(&root);
}

void Pool::giveBack(Object* thing, float after) {
    if (!thing || thing->gone()) return;
    timer().after(after, [this, kept = Ref<Object>(thing)] {
        if (kept.sameUse()) giveBack(kept.get());
    });
}

Component& Pool::timer() {
    struct Timer : Component {};
    return root.getOrAdd<Timer>();
}

List<Ref<Object>>* Pool::all(const std::string& name) { return things.find(name); }

void Pool::clear(const std::string& name) {
    if (!things.has(name)) return;
    const List<Ref<Object>> doomed = *things.find(name);
    things.remove(name);
    for (const Ref<Object>& thing : doomed)
        if (thing) thing->destroy();
}
