#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// Tabs, of which one is chosen; they count from 0, their nodes are tab1, tab2 and so on.
// Templates: sideTabs (on a sheet's left edge) and rowTabs.
class TabBar : public Control {
public:
    List<std::string> names;
    std::string cell;                                  // template of one tab
    List<Ref<Object>> pages;                           // if given, the chosen tab's is shown and the others are hidden
    FIELDS(names, cell, pages)

    void onChosen(std::function<void(int tab)> action) { chosenAction = std::move(action); }
    int chosen() const { return current; }
    void choose(int index);                            // tells, also when it was chosen already; no lock stops it
    void setNames(List<std::string> names);            // other tabs, without marks and locks
    void markIf(int index, std::function<bool()> test);            // a red dot
    void lockedBy(int index, std::function<std::string()> reason); // a tap tells the reason; empty: open
    Button& tab(int index);

    void made() override;
    void poll() override;

private:
    struct Tab {
        Ref<Button> button;
        std::function<std::string()> lock;
    };
    Tab& tabAt(int index);
    void tapped(int index);
    void showPage();
    List<Tab> tabs;
    int current = 0;
    std::function<void(int)> chosenAction;
};

// How many: less, more (both repeat while held), a slider and "most". Template: amountPicker.
class AmountPicker : public Control {
public:
    int least = 1;
    Ref<Button> btnLess, btnMore, btnMost;
    Ref<Slider> slider;
    Ref<Text> txtAmount;
    FIELDS(least, btnLess, btnMore, btnMost, slider, txtAmount)

    void upTo(std::function<int()> most) { limit = std::move(most); }  // asked each time; below `least` counts as that
    int value() const { return clamp(wanted, least, most()); }
    void set(int amount) { wanted = clamp(amount, least, most()); }

    void made() override;
    void poll() override;

private:
    int most() const { return std::max(least, limit ? limit() : least); }
    void stepsBy(Button& button, int step);
    std::function<int()> limit;
    int wanted = 0;
    double nextRepeat = 0;                             // real time
    bool repeated = false;                             // while a button was held: letting it go is no further step
};
