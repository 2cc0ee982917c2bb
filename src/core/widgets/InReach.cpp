/*
 * Finds the frontmost control that a name points to and that the player could press now.
 * frontmost() walks the shown objects and serves the search for windows as well as that for names;
 * isNamed() judges the name, with the row that setAbout() has left on the object. lastInReach()
 * tries the steps of a way one by one through inReach().
 */
#include "core/widgets/InReach.h"
#include "core/widgets/Pickers.h"
#include "core/widgets/Window.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Kinds.h"

namespace {
struct About : Component {
    int row = 0;
};
}  // namespace

void setAbout(Control& control, int row) { control.object().getOrAdd<About>().row = row; }

static bool isAbout(const Object& object, std::string_view row) {
    const About* about = object.get<About>();
    return about && std::to_string(about->row) == row;
}

// "Shop btnBuy#3" fits an object whose path ends in /btnBuy and passes through /Shop/, and whose
// About holds row 3. The added slashes make whole names count, so "Buy" does not fit btnBuy. The
// end may itself be a piece of path, such as "List/btnBuy".
bool isNamed(const Object& object, std::string_view name) {
    if (const size_t mark = name.find('#'); mark != name.npos) return isNamed(object, name.substr(0, mark)) && isAbout(object, name.substr(mark + 1));
    const size_t blank = name.find(' ');
    const std::string end(name.substr(blank + 1));     // without a blank this is the whole name: npos + 1 is 0
    if (!end.ends_with(object.name())) return false;   // spares most objects the making of their path
    const std::string path = "/" + object.path();
    return path.ends_with("/" + end) && (blank == name.npos || path.find("/" + std::string(name.substr(0, blank)) + "/") != path.npos);
}

bool canBePressed(Control& control) { return control.acts() && Pointer::refusal(control).empty(); }

// The last one that is shown and passes: what comes later lies in front.
Control* frontmost(const std::function<bool(Control&)>& wanted, Object* below) {
    Control* found = nullptr;
    const auto search = [&](auto& self, Object& object) -> void {
        // A hidden object ends the search of its whole branch.
        if (!object.shown()) return;
        eachControl(object, [&](Control& control) { found = wanted(control) ? &control : found; });
        object.eachChild([&](Object& child) { self(self, child); });
    };
    if (below) search(search, *below);
    else for (int i = 0; i < World::roots().count(); ++i) search(search, *World::roots().at(i));
    return found;
}

Control* frontWindow() { return frontmost([](Control& control) { return dynamic_cast<Modal*>(&control); }); }

bool isInFront(const Object& screen) {
    if (!screen.area) return true;                     // it is no part of the screen, such as a service
    const Control* window = frontWindow();
    // A window does not cover a screen that holds it or lies within it.
    return screen.shown() && (!window || window->object().isBelow(screen) || screen.isBelow(window->object()));
}

// The button that a red dot is on; any other control itself.
static Control& marked(Control& control) {
    Button* button = dynamic_cast<RedDot*>(&control) ? control.object().getAbove<Button>() : nullptr;
    return button ? *button : control;
}

Control* inReach(std::string_view name) {
    // The name is tested on the control itself, but the press on what marked() gives: the name of
    // a red dot yields its button.
    Control* found = frontmost([name](Control& control) { return isNamed(control.object(), name) && canBePressed(marked(control)); });
    return found ? &marked(*found) : nullptr;
}

bool isOpenTab(const Control& control) {
    TabBar* tabs = control.object().parent() ? control.object().parent()->get<TabBar>() : nullptr;
    return tabs && &tabs->tab(tabs->chosen()) == &control;
}

Control* lastInReach(std::string_view way, bool* isFirst) {
    const List<std::string> steps = text::split(std::string(way), ',');
    // Goes from the end, so the furthest step in reach wins. For "btnBag,tabGems,btnMerge" with
    // btnMerge out of reach and tabGems already open, btnBag is returned and isFirst becomes true.
    // When nothing is found, isFirst is left untouched.
    for (int i = steps.count() - 1; i >= 0; --i)
        if (Control* control = inReach(steps[i]); control && !isOpenTab(*control)) {
            if (isFirst) *isFirst = i == 0;
            return control;
        }
    return nullptr;
}
