/*
 * Turns wishes such as opening a building into presses on the screen. Controls are looked up by
 * name below the canvas, things on the map by a visible spot of their body, and both end in
 * `Player::press`; a building is moved by `Player::drag`. A tap on a control waits for panels to
 * fade before it returns, so calls can follow one another directly. The state in `model()` then
 * tells whether a selection or a placing worked.
 */
#include "player/CaveHands.h"
#include "cave/map/script_npc.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "engine/ui/CameraDrag.h"
#include "player/Player.h"
#include <utility>

using std::to_string;

namespace hands {
namespace {

constexpr double kFade = 0.4;                          // s that a panel takes to come or go

// A direct child of that name comes first; then the search goes down from the last child to the
// first, as later ones are drawn in front. Hidden branches are skipped whole.
Object* shownBelow(const Object& root, std::string_view name) {
    if (Object* child = root.find(name); child && child->shown()) return child;
    for (int i = root.childCount() - 1; i >= 0; --i)
        if (Object* found = root.child(i)->shown() ? shownBelow(*root.child(i), name) : nullptr) return found;
    return nullptr;
}

void lookAt(Vec2 place) {
    Camera::main()->object().need<CameraDrag>().lookAt(place);
    Player::frame();
}

// Another thing takes the tap there: what stands lower on the map is in front.
bool isHiddenAt(const MapThing& thing, Vec2 at) {
    // Of two things at the same height, each can hide the other.
    const auto hides = [&](const auto& other) {
        return &other->object() != &thing.object() && other->body().contains(at) && other->object().position().y <= thing.object().position().y;
    };
    using std::ranges::any_of;
    return any_of(model().BuildTempList, hides) || any_of(model().ResourceTempList, hides) || any_of(model().ItemDroppedTempList, hides);
}

// Where on the screen a finger meets that thing, in pixels. While a building is being placed, it lies over all others.
std::optional<Vec2> spotOn(const MapThing& thing) {
    const Rect body = thing.body(), screen{0, 0, Canvas::screenSize().x, Canvas::screenSize().y};
    // Twelve spots are tried, low in the middle first. For a body 2 wide and 4 high that is 1 from
    // the left and 0.8 from the bottom.
    for (const float up : {0.2f, 0.5f, 0.05f, 0.9f})   // shares of its height and width
        for (const float across : {0.5f, 0.1f, 0.9f}) {
            const Vec2 at = body.low() + Vec2{body.width * across, body.height * up}, spot = Camera::main()->toScreen(at);
            if (screen.contains(spot) && !Pointer::overControl(spot) && (model().placing || !isHiddenAt(thing, at))) return spot;
        }
    return {};
}

// The free ground nearest to the middle, with a way around it and out of the other buildings' shade.
std::optional<Vec2> groundFor(const script_build& building) {
    const auto isFree = [&](Vec2 at) {
        const auto grown = [&](Vec2 by) {
            const Vec2 size = building.footprint + by * 2;
            return Rect{at.x - size.x / 2, at.y - size.y / 2, size.x, size.y};
        };
        const Rect own = grown({0.8f, 0.8f}), yard = grown({1.6f, 2.6f});  // units on each side
        const auto lies = [&](const auto& thing) { return thing->ground().overlaps(own); };
        using std::ranges::none_of;
        // The building itself is left out of the last test, or its present place would count
        // against it.
        return !own.contains(model().Player->object().position()) && model().kGround.contains(own.low()) && model().kGround.contains(own.high()) &&
               none_of(model().ResourceTempList, lies) &&
               none_of(model().ItemDroppedTempList, lies) && none_of(model().obstacles, [&](const Rect& area) { return area.overlaps(own); }) &&
               none_of(model().BuildTempList, [&](const auto& other) { return other != &building && other->ground().overlaps(yard); });
    };
    std::optional<Vec2> best;
    const Vec2 low = model().kGround.low(), high = model().kGround.high();
    // Tries a grid in steps of one unit. The cheap test of the distance from (0, 0) comes before
    // `isFree`, which walks through the lists.
    for (float y = low.y; y <= high.y; ++y)
        for (float x = low.x; x <= high.x; ++x)
            if (const Vec2 at{x, y}; (!best || at.squared() < best->squared()) && isFree(at)) best = at;
    return best;
}

// Scrolls through the list until a cell holds a Part that fits; taps that, or the cell's button of this name. False: none fits.
template <class Part>
bool tapInList(std::string_view path, std::string_view button, auto fits) {
    Object* node = shown(path);
    ListView* list = node ? node->get<ListView>() : nullptr;
    for (int i = 0; list && i < list->count(); ++i) {
        // A frame passes after the scrolling before the cell is looked up; a row without a cell is
        // passed over.
        list->scrollTo(i);
        Player::frame();
        Object *cell = list->cellAt(i), *found = nullptr;
        if (cell) cell->eachBelow<Part>([&](Part& part) { if (!found && fits(part)) found = &part.object(); });
        if (found) return tap(button.empty() ? *found : nodeBelow(*cell, button)), true;
    }
    return false;
}

}  // namespace

Object* shown(std::string_view path) {
    Object* at = Object::findInScene("Canvas");
    // There is no step back: when the frontmost match of one name lacks the next name, the result
    // is null, even if a match further back has it.
    for (const std::string& name : text::split(path, '/'))
        if (at) at = shownBelow(*at, name);
    return at;
}

void tap(Object& control) {
    Button* button = control.get<Button>();            // none: a picture or words, and what lies below takes the tap
    if (const std::string refusal = button ? Pointer::refusal(*button) : ""; !refusal.empty()) throw Failure(control.path() + " is " + refusal);
    Player::press(Pointer::spotOf(control));
    pass(kFade);
}

void tap(std::string_view path) {
    if (!tapIfThere(path)) throw Failure("there is no " + std::string(path) + " to tap");
}

bool tapIfThere(std::string_view path) {
    Object* control = shown(path);
    if (control) tap(*control);
    return control;
}

void pass(double seconds) {
    const double usual = std::exchange(Player::frameSeconds, Time::kStep * Time::kMostSteps);
    Player::waitReal(seconds);
    Player::frameSeconds = usual;
}

void closePanels() {
    if (shown("RevealPanel")) pass(3), tap("RevealPanel/btnClose");  // a tap before that only hurries it
    tapIfThere("ItemInStoreTips/ButtonClose");
    // Panels can lie on one another, so this goes on until none is left; `tap` gives each time to
    // go before the next look.
    while (tapIfThere("uiPre/btnClose")) {}
}

bool tapRow(std::string_view list, const std::string& words, std::string_view button) {
    return tapInList<Text>(list, button, [&](const Text& text) { return text.text == words; });
}

bool tapTile(std::string_view list, int item) {
    return tapInList<itemRander>(list, {}, [item](const itemRander& tile) { return tile.itemid == item; });
}

void chooseAmount(int amount) {
    const Object* node = shown("uiPre/amount");
    if (!node) return;
    const AmountPicker& picker = node->need<AmountPicker>();
    const auto press = [](const Ref<Button>& button) { Player::press(Pointer::spotOf(button->object())); };
    press(picker.btnMost);
    // Counts down from the most allowed: with 99 allowed, 60 takes 39 presses, and 200 takes none,
    // which leaves 99. An amount below 1 becomes 1.
    for (int over = picker.value() - std::max(1, amount); over > 0; --over) press(picker.btnLess);
}

bool select(MapThing& wanted) {
    // Frames run during the steps below and the thing may vanish in them, so the Ref is tested
    // again afterwards.
    const Ref<MapThing> thing = wanted;
    lookAt(thing->object().position());
    if (const std::optional<Vec2> spot = thing ? spotOn(*thing) : std::nullopt) Player::press(*spot);
    pass(kFade);
    // Asks the game which thing is chosen now, as the tap may have met another.
    return thing && model().NearOBJ() == &thing->object();
}

bool open(script_build& building) {
    if (!select(building) || !tapIfThere("interactivePanel/openPanel")) return false;
    if (shown("TipView")) pass(kFade), tap("TipView/btnClose");
    return true;
}

bool place(const BuiltDongFu& row) {
    tap("editModeButton");
    tap("editModePanel/tabs/tab" + to_string(row.Type1));
    tapRow("editModePanel/list", row.Name);
    const Ref<script_build> building = model().placing;
    if (!building) throw Failure("the build menu does not give " + row.Name);
    const std::optional<Vec2> ground = groundFor(*building), grip = spotOn(*building);
    if (ground && grip) {
        // The grip moves by as many pixels as the building has to. If that must go from (400, 300)
        // to (520, 260), a grip at (410, 330) is let go at (530, 290).
        Player::drag(*grip, *grip + Camera::main()->toScreen(*ground) - Camera::main()->toScreen(building->object().position()));
        lookAt(*ground);
        tap("pair/set");
    }
    // A building still in hand was refused or found no ground; cancelling gives it back, so that
    // the placing ends either way.
    const bool placed = !model().placing;
    if (!placed) tap("pair/cancel");
    pass(1);                                           // the map takes no tap right after a drag
    return placed;
}

void study(int node) {
    const std::string cell = "treeContent/node" + to_string(node);
    tap("TreePanelButton");
    for (int tab = 1; tab <= 3 && !shown(cell); ++tab) tap("treePanelPrefab/tabs/tab" + to_string(tab));
    // Ends when the cell shows, or with the throw of `tap` when there is no further tab.
    for (int tab = 1; !shown(cell); ++tab) tap("subtype/tab" + to_string(tab));  // which only the third tab has
    tap(cell);
    tap("panelkejiBuy/btn");
    closePanels();
}

}  // namespace hands
