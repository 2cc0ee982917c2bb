/*
 * Draws the common controls and turns touches and keys into changed state and callbacks. A touch
 * runs through press(), hold() and lift(), which alter the control's own fields and then call its
 * action or raise its event. poll() fetches values from the functions given to shows(), and
 * drawOn() paints from whatever the fields hold at that moment. Handlers may destroy or alter the
 * control that calls them, so state is written before a call and a Ref is tested after it. Text
 * entry also shares two variables, the focused Input and whether all its text is chosen.
 */
#include "engine/ui/Controls.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/art/Surfaces.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "engine/ui/Ground.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Typing.h"
#include <SDL2/SDL.h>

namespace {

constexpr float kHeldAfter = 0.2f;     // seconds
constexpr float kPressSeconds = 0.06f, kPressDepth = 4;  // a pressed button sinks by so many units, in so many seconds

void play(const std::string& sound) {
    if (Button::playSound && !sound.empty()) Button::playSound(sound);
}
// Runs an optional action; an empty one does nothing, so callers need no test of their own.
void call(const Component& of, const char* what, const std::function<void()>& action) {
    if (!action) return;
    const std::function<void()> kept = action;  // it may set another, or end its control
    guarded(of.object(), what, kept);
}
// The test has to stay `value < 1`: turned round, 0 / 0 would reach std::max, which gives back its
// first argument, and count as empty.
float share(float value) { return value < 1 ? std::max(0.f, value) : 1; }  // 0 / 0 is not a number, and counts as full

// The shift is multiplied on the right, so x and y are in the units of `at` and turn and scale
// with it.
Affine moved(const Affine& at, float x, float y) { return at * Affine{1, 0, 0, 1, x, y}; }
Paint painted(const Colour& tint, const Paint& inherited) { return Paint{.tint = tint}.under(inherited); }

// Draws a picture with round ends that keep their shape at any height. `at` places the middle of its left edge.
void drawCapsule(Batch& batch, std::string_view name, const Affine& at, float width, float height, const Paint& paint) {
    const Picture picture(name);
    if (!Pictures::ready(picture)) return;
    // The width is divided by the scale that the matrix applies again. A picture 40 high drawn at
    // height 20 has scale 0.5, so a width of 100 is passed as 200.
    const float own = picture.size().y, scale = height / own;
    if (scale > 0) batch.sliced(picture, at * Affine{scale, 0, 0, scale, 0, 0}, {width / scale, own}, {0, 0.5f}, paint);
}

}  // namespace

// ---- Image ------------------------------------------------------------------------------------------------------

void Image::setPicture(std::string_view name) { picture = Picture(name); }
Vec2 Image::wanted() const { return Pictures::ready(picture) ? picture.size() : Vec2{}; }

Image& Image::shows(std::function<std::string()> pictureName) {
    source = std::move(pictureName);
    return *this;
}
// The picture is made anew when the name differs, not at each call. One given by setPicture() in
// between therefore stays until the source answers with another name.
void Image::poll() {
    if (!source) return;
    const std::string name = source();
    if (name != shownName || !picture) picture = Picture(shownName = name);
}

bool Image::covers() const {
    const Vec2 size = sizeOf(object());
    return takesTouches || (size.x >= 240 && size.y >= 120 && isBackdrop(picture));  // smaller ones are plates that lie on other things
}

void Image::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    if (!Pictures::ready(picture)) return;
    const Paint paint = painted(tint, inherited);
    const Vec2 own = picture.size();
    // The smaller ratio wins, so the whole picture fits: 100 x 50 in a square of 200 gives min(2,
    // 4) = 2 and is drawn 200 x 100.
    if (keepRatio && own.x > 0 && own.y > 0) size = own * std::min(size.x / own.x, size.y / own.y);
    const float shown = share(fill);
    if (shown <= 0) return;
    const bool stretches = picture.margins() != Picture::Margins{};
    // Scenery covers its rectangle without being distorted, and what stands out is cut off evenly
    // on both sides. 100 x 50 in a square of 200 is scaled by max(2, 4) = 4 to 400 x 200; half the
    // width is kept, starting at 0.25.
    if (shown >= 1 && !keepRatio && isScenery(picture)) {
        const Vec2 whole = own * std::max(size.x / own.x, size.y / own.y), cut = {size.x / whole.x, size.y / whole.y};
        return batch.part(picture, at, whole, {0.5f, 0.5f}, {(1 - cut.x) / 2, (1 - cut.y) / 2, cut.x, cut.y}, paint);
    }
    if (shown >= 1) return stretches ? batch.sliced(picture, at, size, {0.5f, 0.5f}, paint) : batch.picture(picture, at, size, {0.5f, 0.5f}, paint);

    const bool upright = fillFrom == Fill::Up || fillFrom == Fill::Down;  // named by the side they start from
    // Where the shown part begins, as a share of the picture. With 0.25 shown, Right and Up begin
    // at 0.75, while the others begin at 0.
    const float from = fillFrom == Fill::Right || fillFrom == Fill::Up ? 1 - shown : 0;
    if (fillFrom == Fill::Round) return batch.fan(picture, at, size, 90, shown, paint);  // clockwise from the top
    if (!stretches) return batch.part(picture, at, size, {0.5f, 0.5f}, upright ? Rect{0, from, 1, shown} : Rect{from, 0, shown, 1}, paint);
    // A picture with margins is drawn smaller instead of being cut, so its far end keeps its
    // border.
    const Vec2 part = upright ? Vec2{size.x, size.y * shown} : Vec2{size.x * shown, size.y};
    // Moves the middle of the smaller part so that the starting edge stays put. With width 200 and
    // 0.25 shown from the left, the part is 50 wide and moves by -75, which leaves its left edge
    // at -100. The other side has no difference and so no shift.
    const float shift = from > 0 ? 0.5f : -0.5f;
    batch.sliced(picture, moved(at, (size.x - part.x) * shift, (size.y - part.y) * shift), part, {0.5f, 0.5f}, paint);
}

bool nameToValue(std::string_view text, Image::Fill& fill) {
    using enum Image::Fill;
    constexpr std::pair<std::string_view, Image::Fill> names[] = {{"whole", Whole}, {"left", Left}, {"right", Right}, {"up", Up}, {"down", Down}, {"round", Round}};
    for (const auto& [name, value] : names)
        if (name == text) return fill = value, true;
    // `fill` is left as it was when the word is unknown.
    return false;
}

// ---- Button -----------------------------------------------------------------------------------------------------

Button& Button::onTap(std::function<void()> action) { return tapAction = std::move(action), *this; }
Button& Button::onDown(std::function<void()> action) { return downAction = std::move(action), *this; }
Button& Button::onHeld(std::function<void()> action) { return heldAction = std::move(action), *this; }
Button& Button::onUp(std::function<void()> action) { return upAction = std::move(action), *this; }
Button& Button::pressableIf(std::function<bool()> newTest) { return test = std::move(newTest), *this; }

// The test is asked only while `pressable` is set, so it can switch a button off but never on.
bool Button::mayPress() const {
    bool may = pressable;
    if (may && test) guarded(object(), "pressableIf", [&] { may = test(); });
    return may;
}

void Button::tap() {
    // The action may destroy this button; `tapped` is a member and may be raised only if the
    // button is still there.
    const Ref<Button> self = this;
    call(*this, "tap", tapAction);
    if (self) tapped.raise();
}

void Button::press(Vec2) {
    // A refused press leaves `down` false, and hold() and lift() then ignore the rest of that
    // touch.
    if (!mayPress()) return;
    down = true;
    // One moment serves two clocks: the wait before hold() reports, and the sinking in depth().
    changed = Time::real();
    call(*this, "down", downAction);
}

void Button::hold(Vec2) {
    if (down && Time::real() - changed > kHeldAfter) call(*this, "held", heldAction);
}

void Button::lift(Vec2, bool over) {
    if (!down) return;
    const Ref<Button> self = this;
    // Cleared before the action runs: if that hides the button, hidden() calls lift() again, which
    // must find nothing left to do.
    down = false;
    changed = Time::real();
    call(*this, "up", upAction);
    // Asked after the up action, because that may have destroyed the button, switched it off or
    // made it unpressable.
    if (!over || !self || !self->running() || !mayPress()) return;
    // Played before tap(), whose handlers may destroy the button and its `sound` with it.
    play(sound);
    tap();
}

// Ends a press that is still going on: the up action runs, but no tap follows.
void Button::hidden() { lift({}, false); }

float Button::depth() const {
    // Runs from 0 to 1 after each press or lift. 0.03 s after a press it is 0.5, so the depth is 2
    // of 4 units. Before the first press it counts as finished, which gives depth 0.
    const float k = changed < 0 ? 1 : clamp(float(Time::real() - changed) / kPressSeconds, 0.f, 1.f);
    return kPressDepth * (down ? k : 1 - k);
}

// Lowers the place by depth(); drawOn() moves the surface up by the same amount, but not the
// label.
void Button::bend(Affine& place, Paint&) const {
    if (const float depth = this->depth(); depth > 0) place = moved(place, 0, -depth);
}

Vec2 Button::wanted() const {
    if (surface.empty()) return {};    // its Image tells its size
    // Without a label two letter heights stand in for the words: at font 26 that is 48 + 52 = 100
    // wide.
    return {48 + (label.empty() ? 2 * font : Batch::measure(label, {.size = font}).x), 56};
}

void Button::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    if (surface.empty() && label.empty()) return;
    // A button without a surface is never given the grey one, even when it may not be pressed.
    const std::string& look = surface.empty() || mayPress() ? surface : "grey";
    // The pressed surface stands lower in its own picture.
    if (!look.empty()) batch.sliced(Picture("button_" + look + (down ? "_down" : "")), moved(at, 0, depth()), size, {0.5f, 0.5f}, inherited);
    if (label.empty()) return;

    // Dark words and the rim of a label without a surface have the colours that setWordColour() gives.
    const art::ButtonColours& colours = art::buttonColours(look);
    TextStyle style{.size = font, .colour = colours.inkWords && !look.empty() ? Colour::hex(0x22303A) : kWhite};
    if (!colours.inkWords || look.empty()) style.rim = Colour::parse(look.empty() ? "#0D181D" : colours.edge), style.rimWidth = 2;
    const float room = size.x - 20, width = Batch::measure(label, style).x;
    // A label that is too wide gets smaller letters, but no less than half size. On a button 140
    // wide the room is 120, so a label of 160 is scaled by 0.75; one of 300 gets 0.5 and still
    // stands out.
    if (room > 0 && width > room) style.size *= std::max(0.5f, room / width);
    batch.text(label, moved(at, 0, 2), {0.5f, 0.5f}, style, inherited);
}

// ---- Toggle -----------------------------------------------------------------------------------------------------

void Toggle::shown() {
    // `on` is public and can be written without set(), so the mark is brought in line at each
    // showing.
    if (Object* mark = this->mark()) mark->activate(on);
}

void Toggle::set(bool wanted) {
    if (on == wanted) return;
    // Written before the siblings are told, so their handlers already see the new state. A sibling
    // that is set to false doesn't walk the group again, which ends the recursion.
    on = wanted;
    if (Object* mark = this->mark()) mark->activate(on);
    const Ref<Toggle> self = this;
    if (on && !group.empty() && object().parent())
        object().parent()->eachChild([&](Object& sibling) {
            Toggle* other = sibling.get<Toggle>();
            if (other && other != this && other->group == group) other->set(false);
        });
    // Siblings report first, and their handlers may destroy this toggle or set it back. In the
    // second case that inner call has already reported, and this one would be out of date.
    if (self && on == wanted) changed.raise(on);
}

void Toggle::lift(Vec2, bool tapped) {
    // This holds for taps; set(false) from code can still leave a group with none on.
    if (!tapped || (on && !group.empty())) return;  // one of a group stays on until another takes its place
    play(sound);
    set(!on);
}

Vec2 Toggle::wanted() const { return object().get<Image>() ? Vec2{} : Vec2{44, 44}; }  // an Image tells its own size

void Toggle::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    if (mark() || object().get<Image>()) return;
    // 60 x 40 has a ratio of 1.5 and is drawn as a switch; the wanted 44 x 44 gives a check box.
    const bool wide = size.x > size.y * 1.4f;  // a switch
    const Picture picture((wide ? "toggle_" : "check_") + std::string(on ? "2" : "1"));
    if (!Pictures::ready(picture)) return;
    const Vec2 own = picture.size();
    batch.picture(picture, at, own * std::min(size.x / own.x, size.y / own.y), {0.5f, 0.5f}, inherited);
}

// ---- Slider -----------------------------------------------------------------------------------------------------

Slider& Slider::shows(std::function<float()> newSource) {
    source = std::move(newSource);
    return *this;
}

// A bar nobody listens to is only looked at.
bool Slider::acts() const { return draggable && !source && !changed.empty(); }

void Slider::set(float wanted) {
    // Brought into range before the comparison, so dragging on beyond an end raises nothing more.
    wanted = share(wanted);
    if (value == wanted) return;
    value = wanted;
    changed.raise(value);
}

void Slider::hold(Vec2 local) {
    // `local` is measured from the pivot; adding the pivot's share of the size makes it the
    // distance from the low corner.
    const Vec2 size = sizeOf(object()), fromLow = local + areaOf(object()).pivot * size;
    const float end = size.y / 2;      // the knob's middle keeps this far from both ends
    // On a bar of 200 x 20 the knob's middle travels 180 units from x = 10, so a finger at 100
    // gives 90 / 180 = 0.5. A bar that isn't wider than high has no way to travel, and the
    // division would fail.
    if (size.x > size.y) set(clamp((fromLow.x - end) / (size.x - size.y), 0.f, 1.f));
}

void Slider::poll() {
    if (source) value = source();
    // Sources and code that writes `value` directly may go out of range. This correction raises no
    // `changed`.
    value = share(value);
    if (const Object* fill = look.empty() ? object().findBelow("fill") : nullptr) fill->need<Image>().fill = value;
}

void Slider::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    if (look.empty() || size.x <= 0 || size.y <= 0) return;
    const bool moves = acts();
    // A bar that can be dragged is at most 20 high, however tall the area that takes the finger.
    const float height = moves ? std::min(size.y, 20.f) : size.y;
    const float rim = height * 3 / 26, inner = height - 2 * rim;  // 3 of its 26 units, as "bar_frame" is drawn
    drawCapsule(batch, "bar_frame", moved(at, -size.x / 2, 0), size.x, height, inherited);
    const float room = size.x - 2 * rim, filled = room * value;
    // Never shorter than it is high, so that both round ends have room at small shares; at 0
    // nothing is drawn.
    if (value > 0) drawCapsule(batch, "bar_" + look, moved(at, rim - size.x / 2, 0), std::max(inner, filled), inner, inherited);
    if (!moves) return;
    const float knob = clamp(size.y, 34.f, 44.f);
    // The same travel as in hold(), so the knob lies under the finger: on 200 x 20 a value of 1
    // puts it 90 right of the middle, 10 from the end. `knob` changes only how large it looks.
    batch.picture(Picture("slider_knob"), moved(at, (size.x - size.y) * (value - 0.5f), 0), {knob, knob}, {0.5f, 0.5f}, inherited);
}

// ---- Input ------------------------------------------------------------------------------------------------------

namespace {
Ref<Input> typing;                     // what typed text goes to
bool allChosen = false;                // all text of that field: what is typed next takes its place
constexpr int kMost = 1000;            // UTF-16 units where there is no limit: a clipboard may hold any length

// Places in a UTF-8 text, in bytes.
size_t letterBefore(const std::string& text, size_t at) {
    // In UTF-8 the bytes after a letter's first one have the form 10xxxxxx. From the end of a
    // two-byte letter this steps over the second byte and stops on the first. At 0 it stays.
    while (at > 0 && (text[--at] & 0xC0) == 0x80) {}  // bytes within a letter
    return at;
}
size_t letterAfter(const std::string& text, size_t at) {
    if (at < text.size()) text::next(text, at);
    return at;
}

void edit(Input& input, int code) {    // a key that was pressed with Ctrl
    if (code == 'a') allChosen = !input.text.empty();
    // Part of a text can't be chosen, so without Ctrl+A there is nothing to copy or cut.
    if ((code == 'c' || code == 'x') && allChosen) {
        SDL_SetClipboardText(input.text.c_str());
        if (code == 'x') input.set("");
    }
    if (code != 'v') return;
    char* copied = SDL_GetClipboardText();
    // Pasting goes through type(), which drops line breaks, keeps the limit and replaces a chosen
    // text. It makes its own copy, so SDL's memory can be freed right after.
    input.type(copied);
    SDL_free(copied);
}
}  // namespace

Input* Input::current() { return typing.get(); }
bool Input::focused() const { return typing == this; }

void Input::focus() {
    if (focused() || !editable) return;
    // The old field tells `finished` before this one takes over; at no time are two focused.
    if (typing) typing->leave();
    typing = this;
    allChosen = false;
    caret = text.size();
    moved = Time::real();
}

void Input::leave() {
    if (!focused()) return;
    // Cleared before the event, so a handler that hides this field or calls leave() again doesn't
    // tell `finished` twice.
    typing = nullptr;
    finished.raise(text);
}

void Input::hidden() { leave(); }
void Input::lift(Vec2, bool tapped) {
    if (tapped) focus();
}

// All edits made by set(), type() and key() pass through here, so the limit and the telling of
// `changed` are handled in one place.
void Input::change(std::string next) {
    if (limit > 0 && text::length(next) > limit) next = text::cut(next, 0, limit);
    // Also for an unchanged text: key() comes here after merely moving the caret, which should
    // then be visible.
    moved = Time::real();
    if (next == text) return;
    text = std::move(next);
    // A handler that calls set() gets its text stored, but no second event; otherwise it would
    // call itself without end.
    if (telling) return;
    telling = true;
    const Ref<Input> self = this;
    changed.raise(text);
    if (self) telling = false;
}

void Input::set(std::string next) {
    // Worked out before change() replaces the text. With "abcd" and the caret at 2, "abX" begins
    // with "ab" and the caret stays; "Xab" doesn't, and it goes to the end.
    const bool stays = next.starts_with(text.substr(0, caret));  // handlers of `changed` set again what they let pass
    if (focused()) allChosen = false;
    change(std::move(next));
    if (!stays) caret = text.size();
}

void Input::type(std::string_view typed) {
    if (!editable) return;
    const bool instead = focused() && allChosen;  // of the old text
    std::string line(typed), next = instead ? "" : text;
    // Line breaks and tabs go too, as a field has one line. The cast matters: where char is
    // signed, bytes of letters beyond ASCII are negative and would be erased as well.
    std::erase_if(line, [](char c) { return uint8_t(c) < ' '; });
    // With a limit of 10 and 8 units present, 2 more fit. The text may already be longer than the
    // limit for typing, hence the 0.
    const int most = limit > 0 ? limit : kMost, room = std::max(0, most - text::length(next));
    if (text::length(line) > room) {
        line = text::cut(line, 0, room);
        if (onTypedTooMuch) onTypedTooMuch(most);
    }
    // If nothing usable is left, a chosen text remains in place and remains chosen.
    if (line.empty()) return;
    if (instead) allChosen = false;
    caret = std::min(caret, next.size());
    next.insert(caret, line);
    // Moved before change(), so that a handler calling set() compares the text up to the new
    // caret.
    caret += line.size();
    change(std::move(next));
    // The limit or a handler may have made the text shorter than was asked for.
    caret = std::min(caret, text.size());
}

void Input::key(int code) {
    // Escape keeps what was written, just like Enter; neither restores the earlier text.
    if (!editable || code == SDLK_RETURN || code == SDLK_KP_ENTER || code == SDLK_ESCAPE) return leave();
    if (Pointer::ctrlHeld()) return edit(*this, code);
    if (allChosen && (code == SDLK_BACKSPACE || code == SDLK_DELETE)) return set("");
    caret = std::min(caret, text.size());
    std::string next = text;
    if (code == SDLK_BACKSPACE && caret > 0) {
        // Removes a whole letter, not a byte: a two-byte letter before a caret at 3 begins at 1,
        // so two bytes go and the caret becomes 1.
        const size_t from = letterBefore(text, caret);
        next.erase(from, caret - from);
        caret = from;
    } else if (code == SDLK_DELETE) {
        next.erase(caret, letterAfter(text, caret) - caret);
    } else if (code == SDLK_LEFT) {
        caret = letterBefore(text, caret);
    } else if (code == SDLK_RIGHT) {
        caret = letterAfter(text, caret);
    } else if (code == SDLK_HOME) {
        caret = 0;
    } else if (code == SDLK_END) {
        caret = text.size();
    } else {
        // Returns before allChosen is cleared; otherwise the key of a letter would undo the choice
        // before type() could replace the text.
        return;                                        // a letter comes by type(), after its key
    }
    allChosen = false;
    change(std::move(next));
}

void Input::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    constexpr float kEdge = 14;
    if (!object().get<Image>()) batch.sliced(Picture("input"), at, size, {0.5f, 0.5f}, inherited);
    const bool paper = !object().get<Image>() || groundUnder(object()) != Ground::Ink;
    const bool empty = text.empty();
    // On ink and on paper: the text, as setWordColour() has it, and the hint.
    constexpr uint32_t kColours[2][2] = {{0xF6EFDD, 0x9FB0AE}, {0x22303A, 0x8A8672}};
    // The first index is 1 on paper, the second is 1 for the hint.
    TextStyle style{.size = font, .colour = Colour::hex(kColours[paper][empty])};

    // The end of a text that is too long stays in sight while it is written.
    std::string_view shown = empty ? hint : text;
    const float room = size.x - 2 * kEdge;
    size_t skipped = 0;
    const size_t end = std::min(caret, text.size());
    // Drops letters from the front until everything up to the caret fits. Text behind the caret
    // isn't measured here; the next loop cuts it at the right edge.
    while (!empty && focused() && Batch::measure(shown.substr(skipped, end - std::min(end, skipped)), style).x > room)
        skipped = letterAfter(text, skipped);
    shown = shown.substr(skipped);
    size_t fits = shown.size();
    while (fits > 0 && Batch::measure(shown.substr(0, fits), style).x > room) fits = letterBefore(std::string(shown), fits);
    // The `::` is needed: inside Input the member `moved` hides the function.
    const Affine start = ::moved(at, kEdge - size.x / 2, 0);
    if (focused() && allChosen)
        batch.picture(Picture("white"), start, {Batch::measure(shown.substr(0, fits), style).x, font * 1.2f}, {0, 0.5f}, painted(Colour::hex(0x23796A, 0.3f), inherited));
    batch.text(shown.substr(0, fits), start, {0, 0.5f}, style, inherited);

    // Visible for the first half of each second, counted from the last change.
    if (!focused() || std::fmod(Time::real() - moved, 1.0) > 0.5) return;  // the caret blinks
    // The caret counts from the start of the whole text, so the bytes skipped in front are taken
    // off.
    const float x = empty ? 0 : Batch::measure(shown.substr(0, end - skipped), style).x;
    batch.picture(Picture("white"), ::moved(start, x + 1, 0), {2, font * 1.2f}, {0.5f, 0.5f}, painted(Colour::hex(0x23796A), inherited));
}

// ---- Choice -----------------------------------------------------------------------------------------------------

void Choice::set(int index) {
    if (index == chosen) return;
    // Any index is taken. One outside the options, such as -1, makes drawOn() show an empty label.
    chosen = index;
    changed.raise(chosen);
}

void Choice::lift(Vec2 local, bool tapped) {
    const Ref<Choice> self = this;
    Button::lift(local, tapped);
    // Button::lift() comes first and runs the tap's handlers, which may destroy, hide or disable
    // this control; so everything is asked again before the list opens.
    if (tapped && self && running() && mayPress()) open();
}

void Choice::hidden() {
    Button::hidden();
    // The list hangs on the canvas, not below this control, so it has to be removed by hand.
    if (list) list->destroy();
}

// Over everything on its canvas; a press beside the list closes it.
void Choice::open() {
    Canvas* canvas = object().getAbove<Canvas>();
    if (!canvas || options.empty()) return;
    if (list) list->destroy();
    constexpr float kEdge = 10, kGap = 4;
    const Rect own = rectOf(object());
    // One gap less than there are rows, plus both edges: three options 56 high need 60 * 3 - 4 +
    // 20 = 196.
    const float height = (own.height + kGap) * float(options.count()) - kGap + 2 * kEdge;

    Object& cover = Object::make("choices", &canvas->object());
    list = cover;
    areaOf(cover).stretch();
    // A button without surface or sound, as large as the canvas, catches presses beside the list.
    // It holds its own Ref to the list and needs nothing of this Choice.
    cover.add<Button>().onTap([list = list] { if (list) list->destroy(); }).sound.clear();

    Object& panel = Object::make("panel", &cover);
    // Canvas heights count from the middle. On a canvas 900 high a control whose lower edge is at
    // -100 has room for 196 below, as -296 > -450; at -300 it has not, and the list stands on its
    // upper edge.
    const bool below = own.y - height > -canvas->size().y / 2;
    areaOf(panel) = {.pivot = {0.5f, below ? 1.f : 0.f}, .position = {own.centre().x, below ? own.y : own.high().y}, .size = {own.width + 2 * kEdge, height}};
    panel.add<Image>().setPicture("tooltip");
    Layout& rows = panel.add<Layout>();
    rows.gap = {0, kGap};
    rows.padding = kEdge;
    // The panel keeps the size worked out above, which assumes rows exactly as high as this
    // control.
    rows.grow = false;
    rows.cell = {own.width, own.height};
    for (int i = 0; i < options.count(); ++i) {
        Button& option = Object::make("option_" + std::to_string(i + 1), &panel).add<Button>();
        option.surface = i == chosen ? "jade" : "paper";
        option.label = options[i];
        option.font = font;
        // The action destroys the list that holds its own button. It can still go on, because
        // call() runs a copy with its own `self` and `i`.
        option.onTap([self = Ref<Choice>(this), i] {
            if (!self) return;
            if (self->list) self->list->destroy();
            // Last, since handlers of `changed` may destroy this control.
            self->set(i);
        });
    }
}

void Choice::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    // Taken anew at each drawing, so `options` and `chosen` may be written directly.
    label = chosen >= 0 && chosen < options.count() ? options[chosen] : "";
    Button::drawOn(batch, at, size, inherited);
    const Vec2 arrow[] = {{-7, 4}, {7, 4}, {0, -5}};
    batch.shape(arrow, 3, Colour::hex(0x5E6A6A, inherited.tint.a), ::moved(at, size.x / 2 - 24, 2));
}

// ---- Red dot, entrance ------------------------------------------------------------------------------------------

void RedDot::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    constexpr float kPulse = 1.2f;     // seconds
    // The remainder is taken in double before the cast, since a long running time would lose its
    // fractions in a float. After 0.3 s, a quarter of the pulse, the sine is 1 and the dot is 1.1
    // times as large.
    const float scale = 1 + 0.1f * std::sin(float(std::fmod(Time::real(), kPulse)) / kPulse * 6.2831853f);
    batch.picture(Picture("red_dot"), at, size * scale, {0.5f, 0.5f}, inherited);
}

void Entrance::shown() { since = Time::real(); }

// The panel grows, and never fades in: between two windows that follow each other that would blink.
void Entrance::bend(Affine& place, Paint&) const {
    // Share of the entrance that has passed; from 1 on, the place is left untouched.
    const float k = float(Time::real() - since) / kSeconds;
    if (k >= 1) return;
    // Starts at 0.92 of full size and ends at 1, scaled about the origin of `place`.
    const float scale = mix(0.92f, 1, eased(Ease::OutBack, k));
    place = place * Affine{scale, 0, 0, scale, 0, 0};
}

const Registered<Image> imageEntry("Image");
const Registered<Button> buttonEntry("Button");
const Registered<Toggle> toggleEntry("Toggle");
const Registered<Slider> sliderEntry("Slider");
const Registered<Input> inputEntry("Input");
const Registered<Choice> choiceEntry("Choice");
const Registered<RedDot> redDotEntry("RedDot");
const Registered<Entrance> entranceEntry("Entrance");
