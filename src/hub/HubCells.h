#pragma once
#include "config/Heroes.h"
#include "core/widgets/GetItemPanel.h"
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// A picture that can be chosen and may be locked. A tap tells the object and all above it.
class ChoiceCell : public Button {
public:
    Ref<Image> icon;
    Ref<Object> selectIcon, lockIcon;
    Ref<Burst> armature;                               // breaks the lock
    int id = 0;

    void setSelect(bool selected) { selectIcon->activate(selected); }
    int getid() const { return id; }
    void showUnlockAnimi(std::function<void()> call = {});  // `call` follows it, at once where nobody sees the cell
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

// A list of such cells, in place of what it held.
template <class Cell>
void fillWith(Object& list, const List<int>& ids, const char* like = Cell::kTemplate);
template <class Cell>
Cell* cellOf(Object& list, int id) {                   // null when there is none
    for (int i = 0; i < list.childCount(); ++i)
        if (Cell& cell = list.child(i)->need<Cell>(); cell.id == id) return &cell;
    return nullptr;
}
template <class Cell>
void bringIntoSight(Object& list, int id) {
    Cell* cell = cellOf<Cell>(list, id);
    if (Scroll* scroll = list.getAbove<Scroll>(); cell && scroll) scroll->toShow(cell->object());
}
template <class Cell>
void markChosen(Object& list, int id) {                // and brings it into sight
    list.eachChild([&](Object& one) { one.need<Cell>().setSelect(one.need<Cell>().id == id); });
    bringIntoSight<Cell>(list, id);
}
List<int> heroesToChoose(bool advancedToo);            // in the order of the table

// Asks before a dear purchase. Who can't pay isn't asked: `buy` tells him so at once.
void askToBuy(const std::string& name, int currency, int amount, std::function<void()> buy);
void askForHero(const heroInfo& hero, std::function<void(int id)> bought);

// Places round buttons: in one row from the left, or in columns from the right. Hidden ones leave no gap; where a row is
// too short for all that may come, they stand closer and are smaller.
class MedalRow : public Control {
public:
    int rows = 1, most = 0;                            // most: buttons that must find room in a row; 0 = any
    Vec2 pitch{94, 98};
    FIELDS(rows, most, pitch)
    void lay() override;
};

// Points at something: moves to and fro.
class Beckon : public Control {
public:
    Vec2 way{1, -0.5f};
    void bend(Affine& place, Paint& paint) const override;
};
