/*
 * Turns what is visible on the canvases into a table of hashes, so that moments can be compared
 * without keeping the screen itself. The constructor goes down the object trees with `add`, which
 * files each object's place, opacity and controls under running numbers; `changedSince` then sets
 * three such tables against each other.
 */
#include "player/check/Sight.h"
#include "core/widgets/Readouts.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"

namespace {

template <class... Parts>
size_t hashOf(const Parts&... parts) {
    // The factor makes the order of the parts matter, and the + 1 lets a part count whose hash is
    // 0.
    size_t sum = 0;
    ((sum = sum * 0x9E3779B97F4A7C15 + std::hash<Parts>{}(parts) + 1), ...);
    return sum;
}
size_t hashOf(const Colour& colour) { return hashOf(colour.r, colour.g, colour.b, colour.a); }

// Hash of what a control shows. Clocks, and bars that nobody can drag, count as always the same: they go on by themselves.
size_t looksOf(const Control& control) {
    if (const Text* text = dynamic_cast<const Text*>(&control)) return dynamic_cast<const Countdown*>(text) ? 0 : hashOf(text->text, hashOf(text->style.colour));
    if (const Image* image = dynamic_cast<const Image*>(&control)) return hashOf(image->picture.id, image->fill, hashOf(image->tint));
    if (const Button* button = dynamic_cast<const Button*>(&control)) return hashOf(button->label, button->surface, button->mayPress());
    if (const Toggle* toggle = dynamic_cast<const Toggle*>(&control)) return hashOf(toggle->on);
    if (const Slider* slider = dynamic_cast<const Slider*>(&control)) return slider->acts() ? hashOf(slider->value) : 0;
    if (const Input* input = dynamic_cast<const Input*>(&control)) return hashOf(input->text, input->focused());
    return 0;
}

// Whether a text shows all its letters. They may appear one by one, which counts as one change.
bool isWritten(const Control& control) {
    const Text* text = dynamic_cast<const Text*>(&control);
    // Below 0 counts as whole. Of ten letters, 3 shown and then 4 both give false; only the tenth
    // gives true.
    return !text || text->visible < 0 || text->visible >= text->letters();
}

}  // namespace

Sight::Sight() {
    for (const Ref<Canvas>& canvas : Canvas::all()) add(canvas->object());
}

void Sight::add(Object& object) {
    const Group* group = object.get<Group>();
    // Returning here leaves out all that is below the object too, so hiding a window makes `seen`
    // smaller.
    if (!object.shown() || (group && group->alpha < 0.01f)) return;
    const Vec2 at = object.toWorld({}), size = sizeOf(object);
    int which = 0;
    seen[{&object, which++}] = hashOf(at.x, at.y, size.x, size.y);
    seen[{&object, which++}] = hashOf(group ? group->alpha : 1);
    eachControl(object, [&](const Control& control) { seen[{&object, which++}] = looksOf(control), seen[{&object, which++}] = isWritten(control); });
    object.eachChild([&](Object& child) { add(child); });
}

bool Sight::changedSince(const Sight& before, const Sight& earlier) const {
    // Finds what has gone, which the search below can't: it goes only through what is there now.
    if (seen.size() != before.seen.size()) return true;
    return std::ranges::any_of(seen, [&](const auto& entry) {
        const auto was = before.seen.find(entry.first), first = earlier.seen.find(entry.first);
        if (was == before.seen.end()) return true;
        // 5 in `earlier`, 5 in `before` and 7 now is a change; 3, 5 and 7 isn't, nor is a new
        // value in an aspect that `earlier` lacks.
        return was->second != entry.second && first != earlier.seen.end() && first->second == was->second;
    });
}
