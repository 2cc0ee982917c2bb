/*
 * Fills sample screens with fixed values and hands the widgets functions to ask for prices, marks,
 * locks and claims. Bindings that last are made in made(), while lists and goods are filled in
 * shown(). State that changes, such as the chosen tab, the amount or the steps claimed, is read
 * inside those functions, so an answer follows it whenever a widget asks.
 */
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/widgets/ScreenKit.h"

// The gallery's scene of frames and widgets, and the shortest example of each: scenes/galleryKit.txt has their templates, each
// with the component of its name. Nothing here changes the player.

namespace {

constexpr int kHerb = 55001, kPill = 55101;  // items; more pills follow

struct GalleryKit : Component {
    Ref<Object> frames;
    Ref<Button> btnDraw, btnBreak;
    FIELDS(frames, btnDraw, btnBreak)

    void made() override {
        // Each button must be named after the screen it opens.
        frames->eachChild([](Object& button) { button.need<Button>().onTap([name = button.name()] { openScreen(name); }); });
        btnDraw->onTap(draw);
        btnBreak->onTap([] {
            showReveal({.title = "突破成功", .picture = "place_meditator", .caption = "筑基初期",
                        .numbers = {{"气血", 1860, 2100}, {"攻击", 412, 468}, {"防御", 12, 13, "%"}}});
        });
    }

    // Hands itself to the reveal as `again`, so that the same draw can be repeated from there.
    // Being static, it needs no component to run.
    static void draw() {
        showReveal({.title = "寻得宝物", .tiles = tilesOf("1:3000,2:60,55001:12,55101:5,7:2,8:5,99105:1,99101:1,7700:3,80006:1"),
                    .againLabel = "再来一次", .again = draw});
    }
};

struct GalleryScene : Component {
    Ref<Object> values;
    Ref<Price> needs;
    Ref<Countdown> txtLeft;
    Ref<CostButton> btnGo;
    Ref<TabBar> tabs;
    FIELDS(values, needs, txtLeft, btnGo, tabs)

    void made() override {
        struct Value { const char* name; int now, next; };
        // The last row has the same value before and after, to show a line without a change.
        fillList<BeforeAfter>(*values, "beforeAfter", List<Value>{{"气血", 1860, 2100}, {"攻击", 412, 468}, {"神识", 48, 48}},
                              [](BeforeAfter& line, const Value& value) { line.show(value.name, value.now, value.next); });
        needs->shows([] { return Cost(kHerb, 6).add(kPill, 2).add(Currency::Copper, 300); });
        txtLeft->endsAt(Countdown::nextDay);
        btnGo->costs([] { return Cost(Currency::Copper, 300); });
        tabs->markIf(1, [] { return true; });
        // The text is the reason for the lock. It is returned whatever the state, so this tab
        // stays locked.
        tabs->lockedBy(2, [] { return "通关第15关后开启"; });
    }
};

struct GalleryList : Component {
    Ref<TabBar> tabs;
    Ref<ListView> list;
    Ref<Image> detail;
    Ref<DetailHead> head;
    Ref<Text> txtDesc;
    FIELDS(tabs, list, detail, head, txtDesc)

    void made() override {
        // The list goes back to its start before it is filled with the new tab's items.
        tabs->onChosen([this](int) { list->rewind(), refresh(); });
        tabs->markIf(1, [] { return true; });
        detail->visibleIf([this] { return list->chosen() >= 0; });
    }
    void shown() override { refresh(); }

    void refresh() {
        constexpr int kKinds[] = {0, ItemKind::Pill, ItemKind::Weapon, -1};  // by tab; 0: all, -1: none
        List<const Item*> items = rowsOf(SD::Item_Dic);
        // Kind 0 skips the filter and keeps every row. What is erased are pointers in this list,
        // not rows of the table. A tab beyond the fourth would read past kKinds.
        if (const int kind = kKinds[tabs->chosen()]) std::erase_if(items, [kind](const Item* item) { return item->type != kind; });
        list->fill<itemRander>(items, [](itemRander& tile, const Item* item) { tile.init(item->id, 1); }, [this](const Item* item) {
            head->showItem(item->id);
            txtDesc->set(item->desc);
        });
    }
};

struct GalleryShelf : Component {
    Ref<ListView> list;
    int claimed = 1;                   // steps whose gift is taken
    FIELDS(list)

    void shown() override {
        list->fill(List<int>{1, 2, 3, 4, 5, 6, 7}, [this](Object& card, int step) {
            partOf<Text>(card, "txtName").set("第" + std::to_string(step) + "重");
            partOf<itemRander>(card, "goods").init(kPill + step, step);
            // With claimed at 1, step 1 is taken, 2 is ready, 3 is open but not yet due, and 4 to
            // 7 are locked. Taking step 2 raises claimed to 2, which makes 3 ready and unlocks 4.
            // The count lives in this component alone.
            partOf<ClaimButton>(card, "claim").claims([this, step] { return step <= claimed ? Claim::Claimed : step == claimed + 1 ? Claim::Ready : Claim::NotYet; },
                                                      [this] { ++claimed; });
            partOf<Locked>(card, "locked").lockedBy([this, step] { return step > claimed + 2 ? "先领取第" + std::to_string(step - 2) + "重" : ""; });
        });
    }
};

struct GalleryDialog : Component {
    Ref<itemRander> goods;
    Ref<AmountPicker> amount;
    Ref<CostButton> btnBuy;
    FIELDS(goods, amount, btnBuy)

    void made() override {
        amount->upTo([] { return 20; });
        // The price is worked out from the picker's present value: 4 pieces cost 60 stones, the
        // full 20 cost 300.
        btnBuy->costs([this] { return Cost(Currency::Stones, 15) * amount->value(); });
    }
    void shown() override { goods->init(kPill, 1); }
};

const Registered<GalleryKit> kitEntry("GalleryKit");
const Registered<GalleryScene> sceneEntry("GalleryScene");
const Registered<GalleryList> listEntry("GalleryList");
const Registered<GalleryShelf> shelfEntry("GalleryShelf");
const Registered<GalleryDialog> dialogEntry("GalleryDialog");

}  // namespace
