#include "engine/ui/Canvas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Gathered.h"
#include "engine/object/Guard.h"
#include "engine/object/Loop.h"
#include "engine/object/Tween.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"

namespace {

List<Ref<Canvas>> canvases;            // shown ones that stand in no other canvas; back to front

Colour* colourOf(Object& object) {
    if (Image* image = object.get<Image>()) return &image->tint;
    if (Text* text = object.get<Text>()) return &text->style.colour;
    return nullptr;
}

// What stands on a canvas fades as a whole: a picture or text alone by its own alpha, all else by a Group, added if need be.
float* alphaOf(Object& object) {
    if (Group* group = object.get<Group>()) return &group->alpha;
    if (!object.area) return nullptr;
    Colour* own = object.childCount() || object.get<Button>() ? nullptr : colourOf(object);
    return own ? &own->a : &object.add<Group>().alpha;
}

void joinLoop() {
    static const bool joined = [] {
        Loop::on(Phase::Input, "touches", Pointer::frame);
        Loop::on(Phase::Layout, "layout", Canvas::layoutAll);
        Tweens::findAlpha(alphaOf);
        Screen::add(Screen::kWorld, [](Batch& batch) { Canvas::drawAll(batch, true); });
        Screen::add(Screen::kCanvas, [](Batch& batch) { Canvas::drawAll(batch, false); });
        return true;
    }();
    (void)joined;
}

// By insertion: the list is nearly always in order already.
void sort() {
    std::erase_if(canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    const auto behind = [](const Canvas& a, const Canvas& b) { return a.world != b.world ? a.world : a.order < b.order; };
    for (int i = 1; i < canvases.count(); ++i)
        for (int j = i; j > 0 && behind(*canvases[j], *canvases[j - 1]); --j) std::swap(canvases[j], canvases[j - 1]);
}

}  // namespace

Kind kindOf(const Component& part) {
    static std::vector<Kind> kinds;    // by class
    const size_t id = size_t(part.type().id);
    if (id >= kinds.size()) kinds.resize(id + 1);
    if (kinds[id] == Kind::Unknown) {
        const Component* p = &part;
        kinds[id] = dynamic_cast<const Control*>(p)    ? Kind::Control
                    : dynamic_cast<const Group*>(p)    ? Kind::Group
                    : dynamic_cast<const DragArea*>(p) ? Kind::DragArea
                    : dynamic_cast<const Drawable*>(p) ? Kind::Drawable
                                                       : Kind::Other;
    }
    return kinds[id];
}

// ---- Canvas -----------------------------------------------------------------------------------------------------

Vec2 Canvas::screenSize() { return Screen::size(); }
float Canvas::pixelsPerUnit() { return gathered().unit; }
Vec2 Canvas::room() { return gathered().room(); }

Vec2 Canvas::size() const { return world ? sizeOf(object()) : room(); }

Vec2 Canvas::fromScreen(Vec2 pixels) const {
    if (world) {
        const Camera* camera = Camera::main();
        return object().toLocal(camera ? camera->fromScreen(pixels) : Vec2{});
    }
    const Vec2 fromMiddle = pixels - screenSize() * 0.5f;
    return Vec2{fromMiddle.x, -fromMiddle.y} / pixelsPerUnit();
}

Vec2 Canvas::toScreen(Vec2 point) const {
    if (world) {
        const Camera* camera = Camera::main();
        return camera ? camera->toScreen(object().toWorld(point)) : Vec2{};
    }
    return Vec2{point.x, -point.y} * pixelsPerUnit() + screenSize() * 0.5f;
}

void Canvas::fit() {
    Area& area = areaOf(object());
    if (world) {
        if (!std::exchange(scaled, true) && object().localScale() == Vec2{1, 1}) object().setLocalScale(0.01f);
        return;
    }
    if (area.size == size()) return;
    area = Area{.size = size()};
    object().areaChanged();
}

void Canvas::made() {
    joinLoop();
    areaOf(object());                  // gives it one if it has none
}

void Canvas::shown() {
    fit();
    if (object().parent() && object().parent()->getAbove<Canvas>()) return;  // the outer one draws it and lays it out
    canvases.add(this);
    sort();
}
void Canvas::hidden() { canvases.remove(this); }
const List<Ref<Canvas>>& Canvas::all() { return canvases; }

// ---- Layout: down the tree the sources, up again the containers --------------------------------------------------

namespace {

void poll(Object& object) {
    areaOf(object);                    // gives it one if it has none
    eachControl(object, [&](Control& control) { guarded(object, "shows", [&] { control.poll(); }); });
}

}  // namespace

void Canvas::layout(Object& tree) {
    if (!tree.shown()) return;
    poll(tree);
    tree.eachChild([](Object& child) {
        eachControl(child, [&](Control& control) {
            if (control.shownTest) guarded(child, "visibleIf", [&] { child.activate(control.shownTest()); });
        });
        layout(child);
    });
    if (!tree.shown()) return;
    eachControl(tree, [&](Control& control) {
        guarded(tree, "layout", [&] { control.lay(); });
        // A control's natural size moves what hangs on its edges.
        const Vec2 given = givenSize(tree), wanted = given.x > 0 && given.y > 0 ? Vec2{} : control.wanted();
        if (wanted == control.lastWanted) return;
        control.lastWanted = wanted;
        tree.areaChanged();
    });
}

void Canvas::layoutAll() {
    sort();
    const List<Ref<Canvas>> now = canvases;
    for (const Ref<Canvas>& canvas : now) {
        if (!canvas) continue;
        canvas->fit();
        layout(canvas->object());
    }
}

// ---- Drawing ----------------------------------------------------------------------------------------------------

namespace {

// What a subtree inherits.
struct Pen {
    Batch& batch;
    Affine view;                       // entrances and pressed buttons change it: how things are drawn, not where they are
    Paint paint;
    bool clipped = false;
    bool cells = false;                // the parent holdsCells(): those out of sight are left out
    Rect clip;                         // canvas units
    Control::Fades fades;              // of the clip's edges

    void use() const {
        batch.view(view);
        useClip();
    }
    void useClip() const { batch.clip(clipped ? &clip : nullptr, fades.low, fades.high); }
    void narrow(const Rect& to, const Control::Fades& soft);
};

Rect boundsOf(const Affine& at, Vec2 size) {  // `at` places the middle
    const Vec2 half{(std::abs(at.a) * size.x + std::abs(at.c) * size.y) / 2, (std::abs(at.b) * size.x + std::abs(at.d) * size.y) / 2};
    return {at.tx - half.x, at.ty - half.y, half.x * 2, half.y * 2};
}

Rect common(const Rect& a, const Rect& b) {
    const Vec2 low{std::max(a.x, b.x), std::max(a.y, b.y)}, high{std::min(a.high().x, b.high().x), std::min(a.high().y, b.high().y)};
    return {low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y)};
}

// Clips to `to` as well. The inner one of two edges counts, with its fade.
void Pen::narrow(const Rect& to, const Control::Fades& soft) {
    const Vec2 end = clip.high(), toEnd = to.high();
    if (!clipped || to.x > clip.x) fades.low.x = soft.low.x;
    if (!clipped || to.y > clip.y) fades.low.y = soft.low.y;
    if (!clipped || toEnd.x < end.x) fades.high.x = soft.high.x;
    if (!clipped || toEnd.y < end.y) fades.high.y = soft.high.y;
    clip = clipped ? common(clip, to) : to;
    clipped = true;
    useClip();
}

// Figures and particles draw themselves by their place in the world.
void drawInWorld(Drawable& drawable, const Pen& pen) {
    const Paint own = drawable.paint;
    drawable.paint = own.under(pen.paint);
    guarded(drawable.object(), "draw", [&] { drawable.draw(pen.batch); });
    drawable.paint = own;
}

// What a control's bend() hides is drawn all the same, and can't be seen: so its pictures and letters are there once it appears.
constexpr float kUnseen = 0.0001f;

void draw(Object& object, const Pen& outer) {
    if (!object.shown()) return;
    Pen pen = outer;
    pen.cells = false;
    Affine bent;                       // what its controls' bend() add up to
    bool seen = false, clips = false;
    Control::Fades fades;
    float alpha = 1;                   // of its groups
    object.eachComponent([&](Component& part) {
        if (!part.enabled()) return;
        const Kind kind = kindOf(part);
        if (kind == Kind::Group) alpha *= clamp(static_cast<Group&>(part).alpha, 0.f, 1.f);
        if (kind == Kind::Control) static_cast<Control&>(part).bend(bent, pen.paint);
        seen |= kind == Kind::Control || kind == Kind::Drawable;
    });
    if (alpha < 0.004f) return;        // less than one shade of 255
    pen.paint.tint.a = std::max(pen.paint.tint.a * alpha, kUnseen);
    // Controls shift and scale it, but never turn it.
    const bool changesView = bent.a != 1 || bent.d != 1 || bent.tx != 0 || bent.ty != 0;
    if (changesView) {
        pen.view = pen.view * object.world() * bent * object.world().inverse();
        pen.use();
    }

    if (seen) {
        const Vec2 size = sizeOf(object), pivot = object.area ? object.area->pivot : Vec2{};
        Affine at = object.world();
        const Vec2 middle = at((Vec2{0.5f, 0.5f} - pivot) * size);
        at.tx = middle.x, at.ty = middle.y;
        const Rect bounds = boundsOf(at, size);
        if (outer.cells && pen.clipped && size.x > 0 && size.y > 0) {  // marks may stand out of a cell a little
            const Vec2 more = size / 2;
            const Rect near{pen.clip.x - more.x, pen.clip.y - more.y, pen.clip.width + size.x, pen.clip.height + size.y};
            if (!near.overlaps(bounds)) return changesView ? outer.use() : void();
        }
        object.eachComponent([&](Component& part) {
            if (!part.enabled()) return;
            const Kind kind = kindOf(part);
            if (kind == Kind::Drawable) drawInWorld(static_cast<Drawable&>(part), pen);
            if (kind != Kind::Control) return;
            Control& control = static_cast<Control&>(part);
            guarded(object, "draw", [&] { control.drawOn(pen.batch, at, size, pen.paint); });
            if (control.clips()) clips = true, fades = control.fades();
            pen.cells |= control.holdsCells();
        });
        if (clips) {
            const Vec2 scale{bounds.width / std::max(1.f, size.x), bounds.height / std::max(1.f, size.y)};
            pen.narrow(bounds, {fades.low * scale, fades.high * scale});
        }
    }
    object.eachChild([&](Object& child) { draw(child, pen); });
    if (changesView) outer.use();
    else if (clips) outer.useClip();
}

// From units to -1..1 across the screen, as the graphics chip wants it.
Affine viewOf(bool world) {
    const Vec2 units = Canvas::room();
    Rect seen{-units.x / 2, -units.y / 2, units.x, units.y};
    if (world && Camera::main()) seen = Camera::main()->view();
    const Vec2 scale{2 / seen.width, 2 / seen.height}, middle = seen.centre();
    return {scale.x, 0, 0, scale.y, -middle.x * scale.x, -middle.y * scale.y};
}

}  // namespace

void Canvas::drawAll(Batch& batch, bool world) {
    const Affine view = viewOf(world);
    for (const Ref<Canvas>& canvas : canvases)
        if (canvas && canvas->world == world) draw(canvas->object(), Pen{.batch = batch, .view = view});
}

// ---- Control ----------------------------------------------------------------------------------------------------

bool Control::hit(Vec2 local) const {
    const Vec2 size = sizeOf(object()), pivot = object().area ? object().area->pivot : Vec2{};
    const Vec2 fromLow = local + pivot * size;
    return fromLow.x >= 0 && fromLow.y >= 0 && fromLow.x <= size.x && fromLow.y <= size.y;
}

Control& Control::visibleIf(std::function<bool()> test) {
    shownTest = std::move(test);
    return *this;
}

const Registered<Canvas> canvasEntry("Canvas");
const Registered<Control> controlEntry("Control");
const Registered<Group> groupEntry("Group");
const Registered<DragArea> dragAreaEntry("DragArea");
