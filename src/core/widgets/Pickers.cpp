/*
 * Keeps a row of tabs and an amount picker, whose looks are renewed in `poll` from a few fields. A
 * tap on a tab goes through `tapped`, which asks the lock, to `choose`, which stores the index,
 * shows the page and tells the listener. In the picker, buttons and slider write `wanted` through
 * `set`; `value` clamps it again at each reading, so a limit that falls takes effect without a
 * call.
 */
#include "core/widgets/Pickers.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/Lists.h"
#include "engine/object/Time.h"

static const Registered<TabBar> tabsEntry("TabBar");
static const Registered<AmountPicker> amountEntry("AmountPicker");

// ---- Tabs ---------------------------------------------------------------------------------------------------------

void TabBar::made() {
    // Runs again with each `tabAt`: without the test, that would build new tabs and drop the locks
    // already given.
    if (tabs.empty()) setNames(names);
}

void TabBar::setNames(List<std::string> newNames) {
    names = std::move(newNames);
    tabs.clear();
    fillList<Button>(object(), cell, names, [this](Button& button, const std::string& name) {
        // Read before the add below, so it is this tab's own place: 0 for tab1.
        const int index = tabs.count();
        button.object().rename("tab" + std::to_string(index + 1));
        button.onTap([this, index] { tapped(index); });
        partOf<Text>(button.object(), "name").set(name);
        tabs.add({button, {}});
    });
    // With the last of 5 tabs chosen, 3 new names bring `current` from 4 back to 0; `chosenAction`
    // isn't told.
    if (current >= tabs.count()) current = 0;
    showPage();
}

// The screen above is made first and may ask for a tab before `made` has run here.
TabBar::Tab& TabBar::tabAt(int index) {
    made();
    return tabs[index];
}

Button& TabBar::tab(int index) { return *tabAt(index).button; }
void TabBar::markIf(int index, std::function<bool()> test) { partOf<RedDot>(tab(index).object(), "mark").visibleIf(std::move(test)); }
void TabBar::lockedBy(int index, std::function<std::string()> reason) { tabAt(index).lock = std::move(reason); }

void TabBar::tapped(int index) {
    if (index == current) return;
    const std::string reason = tabs[index].lock ? tabs[index].lock() : "";
    if (reason.empty()) choose(index);
    else showTips(reason);
}

void TabBar::choose(int index) {
    tabAt(index);                                      // throws when there is no such tab
    current = index;
    showPage();
    if (chosenAction) chosenAction(index);
}

void TabBar::showPage() {
    for (int i = 0; i < pages.count(); ++i) pages[i]->activate(i == current);
}

void TabBar::poll() {
    for (int i = 0; i < tabs.count(); ++i) {
        const Object& node = tabs[i].button->object();
        const bool locked = tabs[i].lock && !tabs[i].lock().empty();
        nodeBelow(node, "on").activate(i == current);
        nodeBelow(node, "lock").activate(locked);
        partOf<Text>(node, "name").style.colour = Colour::hex(i == current ? 0xFFFDF4 : locked ? 0x8A9A99 : 0xC9D8D4);
    }
}

// ---- Amounts ------------------------------------------------------------------------------------------------------

void AmountPicker::made() {
    stepsBy(*btnLess, -1);
    stepsBy(*btnMore, 1);
    btnLess->pressableIf([this] { return value() > least; });
    for (Button* button : {btnMore.get(), btnMost.get()}) button->pressableIf([this] { return value() < most(); });
    btnMost->onTap([this] { set(most()); });
    // From 1 to 11, a share of 0.34 is 3.4 steps, rounded to 3, and gives 4. A float could not
    // hold large amounts exactly, hence the double.
    slider->changed.listen(*this, "amount", [this](float share) { set(least + toInt(std::round(double(share) * (most() - least)))); });
}

void AmountPicker::stepsBy(Button& button, int step) {
    constexpr double kFirstRepeat = 0.4, kRepeat = 0.06;  // s
    // In 64 bits: the most may be the largest int.
    const auto move = [this, step] { set(narrow<int>(int64_t(value()) + step)); };
    button.onDown([this] {
        nextRepeat = Time::real() + kFirstRepeat;
        repeated = false;
    });
    button.onTap([this, move] { if (!std::exchange(repeated, false)) move(); });
    // The first step of a hold comes after 0.4 s, later ones at least 0.06 s apart and at most one
    // a call.
    button.onHeld([this, move] {
        if (Time::real() < nextRepeat) return;
        nextRepeat = Time::real() + kRepeat;
        repeated = true;
        move();
    });
}

void AmountPicker::poll() {
    txtAmount->set(std::to_string(value()));
    // Where least and most are equal, the share would be 0/0: the slider stands at its end
    // instead.
    slider->value = most() > least ? float(value() - least) / float(most() - least) : 1;
}
