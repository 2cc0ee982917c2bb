/*
 * Carries an object with the finger and, on release, leaves it there or sends it home. The
 * object's DragArea drives this: `begun` notes the press, `dragged` lifts the object once the
 * finger has gone far enough and then moves it, `ended` settles the drop. `carrying` and
 * `interrupted` link these steps: hiding the object midway makes the drop fail.
 */
#include "engine/ui/DragDrop.h"
#include "engine/ui/Area.h"
#include "engine/ui/Canvas.h"

static const Registered<DropTarget> targetEntry("DropTarget");
static const Registered<Draggable> draggableEntry("Draggable");

namespace {

// The outermost canvas: drags are told in its units.
Object& canvasOf(Object& object) {
    Object* outer = &object;
    for (Object* at = &object; at; at = at->parent())
        if (at->get<Canvas>()) outer = at;
    return *outer;
}

bool covers(const Object& object, Vec2 world) {
    const Vec2 size = sizeOf(object), pivot = object.area ? object.area->pivot : Vec2{};
    // Local points count from the pivot; adding pivot * size makes them count from the rectangle's
    // low corner.
    return Rect{0, 0, size.x, size.y}.contains(object.toLocal(world) + pivot * size);
}

}  // namespace

void Draggable::made() {
    DragArea& area = object().getOrAdd<DragArea>();
    area.winsOverScroll = false;
    area.begun.listen(*this, "carry", [this](Vec2 point) { pressedAt = point; });
    area.dragged.listen(*this, "carry", [this](Vec2 point) { carryTo(point); });
    area.ended.listen(*this, "carry", [this](Vec2 point) { letGo(point); });
}

void Draggable::lift() {
    // Noted before the move below, and only while there is no home yet: a later lift still leads
    // back to the first place.
    if (!home.parent) home = {object().parent(), object().index(), object().localPosition(), object().localScale()};
    if (layer) object().moveTo(layer.get());
    object().toFront();
}

void Draggable::putBack() {
    carrying = interrupted = false;
    if (!home.parent) return;
    object().moveTo(home.parent.get(), Object::Keep::Local);
    // Siblings may have gone meanwhile. The object is a child again by now, so among 3 children a
    // home index of 4 becomes 2.
    object().moveToIndex(std::min(home.index, home.parent->childCount() - 1));
    object().setLocalScale(home.scale);
    object().setLocalPosition(home.position);
}

void Draggable::carryTo(Vec2 point) {
    if (!running() || interrupted) return;
    if (!carrying) {
        if ((point - pressedAt).length() <= DragArea::kDragFrom) return;
        lift();
        carrying = true;
        lifted.raise();
    }
    const Vec2 pivot = object().area ? object().area->pivot : Vec2{};
    const Vec2 middle = object().toWorld((Vec2{0.5f, 0.5f} - pivot) * sizeOf(object()));
    object().setPosition(object().position() + canvasOf(object()).toWorld(point) - middle);
    moved.raise();
}

void Draggable::letGo(Vec2 point) {
    // `ended` also comes after a tap, or when a list takes over the drag: nothing was lifted then,
    // so nothing is dropped.
    if (!std::exchange(carrying, false)) return;
    DropTarget* target = targetAt(point);
    const bool accepted = !interrupted && (accepts ? accepts(target) : target != nullptr);
    if (!accepted) putBack();
    dropped.raise(accepted);
}

DropTarget* Draggable::targetAt(Vec2 point) const {
    Object& canvas = canvasOf(object());
    DropTarget* front = nullptr;
    canvas.eachBelow<DropTarget>([&](DropTarget& target) {
        // A target inside the carried object moves along with it and doesn't count.
        if (target.running() && !target.object().isBelow(object()) && covers(target.object(), canvas.toWorld(point))) front = &target;
    });
    return front;
}

Vec2 SnapGrid::snap(Vec2 pieceMiddle, Vec2 cells) const {
    // Where the piece's middle is while it lies in the top left corner; `nearest` counts the cells from there.
    const Vec2 first = middle + Vec2{cells.x - float(columns), float(rows) - cells.y} * (pitch / 2);
    // Halves round down. With 4 columns of pitch 10 around 0 and a piece 2 cells wide, first.x is
    // -10; a middle at 5 lies 1.5 cells on, which gives 1, so x becomes 0.
    const auto nearest = [this](float way, int count) { return std::clamp(std::ceil(way / pitch - 0.5f), 0.f, float(count - 1)); };
    return first + Vec2{nearest(pieceMiddle.x - first.x, columns), -nearest(first.y - pieceMiddle.y, rows)} * pitch;
}
