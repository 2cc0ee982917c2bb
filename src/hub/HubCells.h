#pragma once
#include "config/Heroes.h"
#include "core/widgets/GetItemPanel.h"
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// A hero or a treasure that can be chosen and may be locked. A tap sends its id to the objects above, by a message.
class ChoiceCell : public Button {
public:
    Ref<Image> icon;
    Ref<Object> selectIcon, lockIcon;
    Ref<Burst> armature;                               // breaks the lock
    int id = 0;                                        // of the hero or the skill

    void setSelect(bool selected) { selectIcon->activate(selected); }
    int getid() const { return id; }
    void showUnlockAnimi(std::function<void()> call = {});  // then runs `call`; a hidden cell runs it at once
    FIELDS_AFTER(Button, icon, selectIcon, lockIcon, armature)
};

class heroIconRander : public ChoiceCell {             // sends "selectHero"
public:
    static constexpr const char* kTemplate = "heroIcon";
    void init(int heroid);
    void made() override;
};

class skillIconRander : public ChoiceCell {            // sends "selectSkill"
public:
    static constexpr const char* kTemplate = "skillIcon";
    void init(int skillid);
    void made() override;
};

// Fills the list with such cells, in place of what it held. like: their template.
template <class Cell>
void fillWith(Object& list, const List<int>& ids, const char* like = Cell::kTemplate);
template <class Cell>
Cell* cellOf(Object& list, int id) {                   // null when there is none
    for (int i = 0; i < list.childCount(); ++i)
        if (Cell& cell = list.child(i)->need<Cell>(); cell.id == id) return &cell;
    return nullptr;
}
template <class Cell>                                  // scrolls to that cell
void bringIntoSight(Object& list, int id) {
    Cell* cell = cellOf<Cell>(list, id);
    if (Scroll* scroll = list.getAbove<Scroll>(); cell && scroll) scroll->toShow(cell->object());
}
template <class Cell>
void markChosen(Object& list, int id) {                // and brings it into sight
    list.eachChild([&](Object& one) { one.need<Cell>().setSelect(one.need<Cell>().id == id); });
    bringIntoSight<Cell>(list, id);
}
List<int> heroesToChoose(bool advancedToo);            // hero ids in the order of the table; advancedToo: with the advanced forms

// Asks whether the player wants to unlock `name` at this price; on a yes `buy` takes it. Who can't pay isn't asked: `buy` runs at
// once, and has to tell him so. currency: its item.
void askToBuy(const std::string& name, int currency, int amount, std::function<void()> buy);
void askForHero(const heroInfo& hero, std::function<void(int id)> bought);  // the same for a hero; buys him, saves and runs `bought`

// Places round buttons: in one row from the left, or in columns from the right. Hidden ones leave no gap; where a row is
// too short for all that may come, they stand closer and are smaller.
class MedalRow : public Control {
public:
    int rows = 1;                                      // 1: one row from the left; else columns of so many buttons
    int most = 0;                                      // buttons that one row must have room for; 0: they never stand closer
    Vec2 pitch{94, 98};                                // from one button's middle to the next one's, across and down
    FIELDS(rows, most, pitch)
    void lay() override;
};

// Moves its object to and fro, to draw the eye to a place.
class Beckon : public Control {
public:
    Vec2 way{1, -0.5f};                                // how far, in tens of units
    void bend(Affine& place, Paint& paint) const override;
};
