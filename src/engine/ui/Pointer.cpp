#include "engine/ui/Pointer.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"
#include <SDL2/SDL_keycode.h>

namespace {

// ---- What lies under a point ------------------------------------------------------------------------------------

Group* groupOf(const Object& object) {
    Group* group = object.get<Group>();
    return group && group->enabled() ? group : nullptr;
}

// Front to back. `visit` gets each control and drag area there and whether it covers the rest; true ends the walk.
template <class Visit>
bool walk(Object& object, Vec2 world, const Visit& visit) {
    if (!object.shown()) return false;
    if (const Group* group = groupOf(object); group && !group->blocksTouches) return false;  // its own controls take none either
    const Vec2 local = object.toLocal(world);
    bool outside = false;
    eachControl(object, [&](const Control& control) { outside |= control.clips() && !control.hit(local); });
    if (outside) return false;
    for (int i = object.childCount(); i-- > 0;)
        if (Object* child = object.child(i); child && walk(*child, world, visit)) return true;
    bool covers = false, hit = false;
    eachControl(object, [&](const Control& control) {
        if (!control.hit(local)) return;
        hit = true;
        covers |= control.covers();
    });
    if (!covers)
        if (const DragArea* area = object.get<DragArea>(); area && area->enabled()) {
            const Vec2 size = sizeOf(object), fromLow = local + (object.area ? object.area->pivot : Vec2{}) * size;
            covers = hit = Rect{0, 0, size.x, size.y}.contains(fromLow);
        }
    return hit && visit(object, covers);
}

template <class Visit>
void walkAll(Vec2 pixels, const Visit& visit) {
    const List<Ref<Canvas>>& all = Canvas::all();
    for (int i = all.count(); i-- > 0;) {
        if (!all[i] || (all[i]->world && !Camera::main())) continue;
        const Canvas& canvas = *all[i];
        if (walk(canvas.object(), canvas.object().toWorld(canvas.fromScreen(pixels)), visit)) return;
    }
}

Object* coverAt(Vec2 pixels) {
    Object* found = nullptr;
    walkAll(pixels, [&](Object& object, bool covers) { return covers && (found = &object); });
    return found;
}

bool closed(const Object& object) {    // it lies in a group that takes no touches
    for (const Object* at = &object; at; at = at->parent())
        if (const Group* group = groupOf(*at); group && !group->takesTouches) return true;
    return false;
}

// Presses go to what was hit, or to the nearest thing above it that acts on them.
Control* actorOf(Object* hit) {
    for (Object* at = hit; at; at = at->parent()) {
        Control* found = nullptr;
        eachControl(*at, [&](Control& control) {
            if (!found && control.acts()) found = &control;
        });
        if (found) return closed(*at) ? nullptr : found;
        if (at->get<DragArea>()) return nullptr;
    }
    return nullptr;
}

Canvas* canvasOf(const Object& object) {
    Canvas* outer = nullptr;
    for (const Object* at = &object; at; at = at->parent())
        if (Canvas* canvas = at->get<Canvas>()) outer = canvas;
    return outer;
}
Vec2 canvasPoint(const Object& object, Vec2 pixels) {
    const Canvas* canvas = canvasOf(object);
    return canvas ? canvas->fromScreen(pixels) : Vec2{};
}
Vec2 localPoint(const Object& object, Vec2 pixels) {
    const Canvas* canvas = canvasOf(object);
    return canvas ? object.toLocal(canvas->object().toWorld(canvas->fromScreen(pixels))) : Vec2{};
}

// ---- Touches under way ------------------------------------------------------------------------------------------

struct Touching {
    TouchPoint point;
    Vec2 start, last;                  // pixels; last: `at` of the frame before
    Ref<Object> hit;                   // the frontmost thing where it began
    Ref<Control> pressed;              // who is told of the touch: one of these three, or none
    Ref<DragArea> area;
    Ref<Scroll> scroll;
    bool dragged = false;              // went too far for a tap
    bool passedOn = false;             // the press came from a control in front
};
struct Happening {                     // what the window has reported
    enum Kind : uint8_t { Press, Move, Release } kind;
    int id;
    Vec2 at;
};

std::vector<Touching> under;           // by order of pressing
std::vector<Happening> coming;         // for the next frame
List<TouchPoint> told;                 // what touches() returns
Vec2 mouse{-1, -1};                    // pixels; below 0: not seen yet
float rolled = 0, rolledNow = 0;       // notches of the wheel: for the next frame, of this one
List<int> keys;                        // held down
int pressing = -1;                     // the touch whose press is being told
constexpr Vec2 kCorner{1, 1};          // pixels: only what covers the whole screen lies there
constexpr float kForgotten = 10;       // s: too long ago to matter
struct {
    Ref<Object> mask;                  // the control in front that passed the press on; none: it was pressed itself
    Ref<Control> control;
    std::string label;
    Vec2 at;
    float seconds = kForgotten;        // since the tap, as the player has seen it: one long frame shows him nothing
    Ref<Object> ground;                // of the screen that it lay in: what covers the corner
    bool hadGround = false;            // a `ground` that has gone looks like none

    bool changedScreen() const { return ground != coverAt(kCorner) || (hadGround && !ground); }
} lastTap;
struct {
    Ref<Object> window;                // what covers the whole screen, with its dimmer or the like; none: the open scene
    double changed = -1;               // real time at which it came by itself; -1 = it didn't
} front;

Touching* find(int id) {
    for (Touching& touch : under)
        if (touch.point.id == id) return &touch;
    return nullptr;
}

bool stillThere(const Ref<Control>& control) { return control.sameUse() && control->running(); }

std::string labelOf(const Control* control) {
    const Button* button = dynamic_cast<const Button*>(control);
    return button ? button->label : "";
}

// The second tap of an impatient finger is meant for what took the first, as it was then: for nothing that came or lay
// behind it, and for no button that has begun to do something else. Nobody taps on another screen before he sees it.
bool isEcho(const Touching& touch, const Control* actor) {
    constexpr float kSoon = 0.25f, kUnseen = 0.5f;     // s; kUnseen: where the screen has changed since
    constexpr float kNear = 30;            // canvas units
    if (lastTap.seconds > kUnseen || (touch.point.at - lastTap.at).length() > kNear * Canvas::pixelsPerUnit()) return false;
    if (lastTap.seconds > kSoon && !lastTap.changedScreen()) return false;
    if (lastTap.mask && lastTap.mask == touch.hit) return false;  // the mask decides for whom each press is
    return !stillThere(lastTap.control) || lastTap.control != actor || lastTap.label != labelOf(actor);
}

Object* frontWindow() {                // the parent of what covers two opposite corners of the screen
    Object* cover = coverAt(kCorner);
    return cover && coverAt(Canvas::screenSize() - Vec2{1, 1}) == cover ? cover->parent() : nullptr;
}

// Notes a window that the player did not open himself.
void noticeFront() {
    Object* window = frontWindow();
    if (front.window == window) return;
    front = {window, window ? Time::real() : -1};
}
constexpr int kFramesToNotice = 6;     // so rarely while no finger is down: it looks at all that is shown

// A window has just come by itself: the finger was on its way to what was there before.
bool isSurprised() {
    constexpr double kUnread = 0.5;        // s
    noticeFront();
    return front.changed >= 0 && Time::real() - front.changed < kUnread;
}

// What his last tap opened still lacks pictures: he sees the screen before it, and means that. Once a frame was shown, he has seen it.
bool isBlind() { return Pictures::heldBack() && lastTap.seconds <= 0 && lastTap.changedScreen(); }

// It follows the finger that came first. Another one beside it would begin anew, and let go of it for both.
bool isTaken(const DragArea* area) {
    return std::ranges::any_of(under, [&](const Touching& one) { return one.area == area; });
}

void takeArea(Touching& touch, Object* hit) {
    DragArea* area = hit ? hit->getAbove<DragArea>() : nullptr;
    if (!area || !area->enabled() || closed(area->object()) || isTaken(area)) return;
    touch.area = area;
    area->begun.raise(canvasPoint(area->object(), touch.point.at));
}

// A thumb that was put down on a window holds the stick behind it as soon as that has closed. It taps nothing there.
void takeWhatWasCovered(Touching& touch) {
    const bool open = touch.area ? touch.area->running() : touch.hit && touch.hit->shown();
    if (open || touch.pressed || touch.scroll || !touch.point.overControl) return;
    if (const Ref<DragArea> gone = std::exchange(touch.area, nullptr)) gone->ended.raise(canvasPoint(gone->object(), touch.last));
    Object* hit = coverAt(touch.point.at);
    if (actorOf(hit)) return;
    touch.hit = hit;
    touch.dragged = true;
    takeArea(touch, hit);
}

bool haltsList(Object* hit) {
    for (Object* at = hit; at; at = at->parent())
        if (Scroll* scroll = at->get<Scroll>(); scroll && scroll->halt()) return true;
    return false;
}

void press(Touching& touch) {
    Object* hit = coverAt(touch.point.at);
    touch.hit = hit;
    touch.point.overControl = hit;
    Control* actor = actorOf(hit);
    if (isEcho(touch, actor) || (actor && (isSurprised() || isBlind())))
        return void(touch.point.overControl = true);   // so it doesn't drag the map either
    if (Input* input = Input::current(); input && input != actor) input->leave();
    if (haltsList(hit)) return;
    if (actor) {
        touch.pressed = actor;
        pressing = touch.point.id;
        actor->press(localPoint(actor->object(), touch.point.at));
        pressing = -1;
        return;
    }
    takeArea(touch, hit);
}

// A drag goes to the nearest drag area or scroll above what was pressed. Where a list's item can be carried with the finger, the
// list gets only drags that clearly run along it: the item may be carried off at a slant.
void beginDrag(Touching& touch) {
    constexpr float kClearly = 1.5f;   // times as far along the list as across it
    touch.dragged = true;
    if (touch.pressed && touch.pressed->keepsDrag()) return;
    if (touch.area && touch.area->winsOverScroll) return;
    const Vec2 way = touch.point.at - touch.start;
    const float sideways = std::abs(way.x), upright = std::abs(way.y);
    const bool across = sideways > upright, clear = std::max(sideways, upright) > kClearly * std::min(sideways, upright);
    Scroll* scroll = nullptr;
    DragArea* area = nullptr;
    for (Object* at = touch.hit.get(); at && !scroll; at = at->parent()) {
        if (DragArea* found = at->get<DragArea>(); found && found->enabled() && !area) {
            area = found;
            if (area->winsOverScroll) break;
        }
        if (Scroll* found = at->get<Scroll>(); found && found->enabled() && found->moves(across) && (clear || !area)) scroll = found;
    }
    if ((!scroll && !area) || closed(scroll ? scroll->object() : area->object())) return;
    if (touch.pressed) {
        const Ref<Control> pressed = std::exchange(touch.pressed, nullptr);
        if (stillThere(pressed)) pressed->lift(localPoint(pressed->object(), touch.point.at), false);
    }
    if (scroll) {
        if (const Ref<DragArea> before = std::exchange(touch.area, nullptr)) before->ended.raise(canvasPoint(before->object(), touch.last));
        touch.scroll = scroll;
        scroll->grab();
    } else if (!touch.area && !isTaken(area)) {
        touch.area = area;
        area->begun.raise(canvasPoint(area->object(), touch.start));
    }
}

float dragsFrom(const Touching& touch) {  // pixels; nearer is a tap
    const DragArea* ground = touch.pressed && touch.hit ? touch.hit->getAbove<DragArea>() : nullptr;
    return (ground ? ground->from : DragArea::kDragFrom) * Canvas::pixelsPerUnit();
}

void drag(Touching& touch) {
    const Vec2 now = touch.point.at;
    if (!touch.dragged && (now - touch.start).length() > dragsFrom(touch)) beginDrag(touch);
    if (touch.scroll) {
        const Object& object = touch.scroll->object();
        touch.scroll->dragBy(canvasPoint(object, now) - canvasPoint(object, touch.last));
    } else if (touch.area && now != touch.last) {
        touch.area->dragged.raise(canvasPoint(touch.area->object(), now));
    }
    touch.last = now;
}

void release(Touching& touch) {
    drag(touch);
    if (touch.scroll) touch.scroll->letGo();
    if (const Ref<DragArea> area = std::exchange(touch.area, nullptr)) {
        const Vec2 at = canvasPoint(area->object(), touch.point.at);
        area->ended.raise(at);
        if (area && !touch.dragged) area->tapped.raise();
    }
    if (!stillThere(touch.pressed)) return;
    Control& control = *touch.pressed;
    const Vec2 local = localPoint(control.object(), touch.point.at);
    const bool over = touch.passedOn ? control.hit(local) : actorOf(coverAt(touch.point.at)) == &control;
    if (over) {
        Object* ground = coverAt(kCorner);
        lastTap = {.mask = touch.passedOn ? touch.hit : Ref<Object>(), .control = touch.pressed, .label = labelOf(&control),
                   .at = touch.point.at, .seconds = 0, .ground = ground, .hadGround = bool(ground)};
    }
    control.lift(local, over);
}

// Takes in what came since the last frame. A touch tells one beginning or end a frame: what comes after it waits for the next.
void takeIn() {
    using Phase = TouchPoint::Phase;
    std::vector<Happening> later;
    for (const Happening& one : std::exchange(coming, {})) {
        Touching* touch = find(one.id);
        const bool waits = std::any_of(later.begin(), later.end(), [&](const Happening& h) { return h.id == one.id; });
        if (waits || (touch && (touch->point.phase == Phase::Began || touch->point.phase == Phase::Ended))) {
            later.push_back(one);
            continue;
        }
        if (one.id == 0 && one.kind != Happening::Release) mouse = one.at;
        if (one.kind == Happening::Press && !touch) {
            Touching& begun = under.emplace_back();
            begun.point.id = one.id;
            begun.point.at = begun.start = begun.last = one.at;
        } else if (one.kind == Happening::Move && touch) {
            touch->point.moved += one.at - touch->point.at;
            touch->point.at = one.at;
            touch->point.phase = Phase::Moved;
        } else if (one.kind == Happening::Release && touch) {
            touch->point.phase = Phase::Ended;
        }
    }
    coming = std::move(later);
}

void tellControls() {
    using Phase = TouchPoint::Phase;
    for (Touching& touch : under) {
        if (!stillThere(touch.pressed)) touch.pressed = nullptr;
        if (touch.point.phase == Phase::Began) press(touch);
        else if (touch.point.phase == Phase::Ended) release(touch);
        else takeWhatWasCovered(touch), drag(touch);
        if (touch.point.phase != Phase::Ended && stillThere(touch.pressed)) touch.pressed->hold(localPoint(touch.pressed->object(), touch.point.at));
    }
}

void rollUnderMouse() {
    rolledNow = std::exchange(rolled, 0);
    if (rolledNow == 0) return;
    for (Object* at = coverAt(mouse); at; at = at->parent())
        if (Scroll* scroll = at->get<Scroll>(); scroll && scroll->enabled() && (scroll->moves(false) || scroll->moves(true))) return scroll->wheel(rolledNow);
}

}  // namespace

// ---- From the window --------------------------------------------------------------------------------------------

void Pointer::press(int id, Vec2 pixels) { coming.push_back({Happening::Press, id, pixels}); }
void Pointer::move(int id, Vec2 pixels) { coming.push_back({Happening::Move, id, pixels}); }
void Pointer::release(int id) { coming.push_back({Happening::Release, id, {}}); }
void Pointer::roll(float notches) { rolled += notches; }
void Pointer::type(std::string_view text) {
    if (Input* input = Input::current()) input->type(text);
}
void Pointer::key(int code, bool down) {
    keys.remove(code);
    if (down) keys.add(code);
    if (Input* input = Input::current(); input && down) input->key(code);
}

const List<TouchPoint>& Pointer::touches() { return told; }
bool Pointer::ctrlHeld() { return keys.contains(SDLK_LCTRL) || keys.contains(SDLK_RCTRL); }
bool Pointer::keyHeld(int code) { return !Input::current() && keys.contains(code); }
float Pointer::wheel() { return rolledNow; }
bool Pointer::overControl(Vec2 pixels) { return coverAt(pixels); }

List<Object*> Pointer::under(Vec2 pixels) {
    List<Object*> all;
    walkAll(pixels, [&](Object& object, bool) { return all.add(&object), false; });
    return all;
}

void Pointer::settle() {
    lastTap.seconds = kForgotten;
    front = {frontWindow()};
}

void Pointer::clear() {
    lastTap.seconds = kForgotten;
    front = {};
    ::under.clear();
    coming.clear();
    told.clear();
    keys.clear();
    mouse = {-1, -1};
    rolled = rolledNow = 0;
}

void Pointer::frame() {
    using Phase = TouchPoint::Phase;
    constexpr float kLongestFrame = 0.05f;  // s
    std::erase_if(::under, [](const Touching& touch) { return touch.point.phase == Phase::Ended; });
    for (Touching& touch : ::under) touch.point.phase = Phase::Still, touch.point.moved = {};
    takeIn();
    lastTap.seconds += std::min(Time::realDelta(), kLongestFrame);
    if (Time::frames() % kFramesToNotice == 0) noticeFront();
    tellControls();
    // What opens while a finger is down, the player has opened. One that drags, as on the stick, opens nothing before it lifts.
    const auto mayOpen = [](const Touching& touch) { return !touch.dragged || touch.point.phase == Phase::Ended; };
    if (std::ranges::any_of(::under, mayOpen)) front.window = frontWindow();
    rollUnderMouse();
    told.clear();
    for (const Touching& touch : ::under) told.add(touch.point);
}

void Pointer::passTo(Object& target) {
    Touching* touch = find(pressing);
    Control* actor = touch ? actorOf(&target) : nullptr;
    if (!actor || touch->pressed == actor) return;
    touch->pressed = actor;
    touch->passedOn = true;
    actor->press(localPoint(actor->object(), touch->point.at));
}

// ---- For the play driver ----------------------------------------------------------------------------------------

Vec2 Pointer::spotOf(const Object& object) {
    const Canvas* canvas = canvasOf(object);
    if (!canvas) return {-1, -1};
    const Vec2 pivot = object.area ? object.area->pivot : Vec2{};
    return canvas->toScreen(canvas->object().toLocal(object.toWorld((Vec2{0.5f, 0.5f} - pivot) * sizeOf(object))));
}

std::string Pointer::refusal(Control& control) {
    const Object& object = control.object();
    if (!control.running() || !canvasOf(object)) return "hidden";
    for (const Object* at = &object; at; at = at->parent())
        if (const Group* group = groupOf(*at); group && group->alpha < 0.01f) return "hidden";

    const Vec2 spot = spotOf(object), screen = Canvas::screenSize();
    if (spot.x < 0 || spot.y < 0 || spot.x >= screen.x || spot.y >= screen.y) return "off the screen";
    for (const Object* at = object.parent(); at; at = at->parent())
        if (const Scroll* scroll = at->get<Scroll>(); scroll && !scroll->hit(localPoint(*at, spot))) return "off the screen";

    if (closed(object)) return "not pressable";
    if (const Button* button = dynamic_cast<Button*>(&control); button && !button->mayPress()) return "not pressable";
    Object* hit = coverAt(spot);
    if (actorOf(hit) == &control || hit == &object) return "";
    return hit ? "covered by " + hit->path() : "not pressable";
}
