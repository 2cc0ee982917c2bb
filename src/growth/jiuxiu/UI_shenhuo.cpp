/*
 * Fragments are traded here for what they forge into, or converted once that product has been
 * forged. The outer screen lends its ItemChooser to the forging page; the chosen item becomes a
 * row of the fragment table, and fresh draws the page from that row and the mode. Forging and
 * converting both end in fresh again, so that counts and buttons follow the new holdings. The
 * second tab changes the backdrop and plays its story until that has been counted.
 */
#include "core/pure/ArrayHelper.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/art/Palette.h"
#include "growth/jiuxiu/ItemChooser.h"
#include "growth/jiuxiu/Jiuxiu.h"
#include "state/Player.h"

using std::to_string;

namespace {

// The forging page: a fragment, an arrow, and what it becomes.
struct UI_shenhuo : Component {
    Ref<Button> btn_selectFragment, btn_forge, btn_switch, tip;  // btn_switch: to converting; tip: "more", not open yet
    Ref<itemRander> fragment, target;
    Ref<Text> text_iconName, text_iconNum, text_targetName, text_targetDesc;
    Ref<Object> img_empty, hint, owned, moreTip;       // the first two while nothing is chosen; "owned already"; about converting
    FIELDS(btn_selectFragment, btn_forge, btn_switch, tip, fragment, target, text_iconName, text_iconNum, text_targetName, text_targetDesc, img_empty,
           hint, owned, moreTip)

    Ref<ItemChooser> ui_shenhuoFragment;
    // Changed by fresh alone, together with isSwitch, so that the page and the action of its
    // button can't drift apart.
    const chipConfig* row = nullptr;                   // of the chosen fragment; null: none
    bool isSwitch = false;                             // the page converts fragments instead of forging them

    void made() override {
        tip->onTap([] { showTips("暂未开放"); });
        btn_selectFragment->onTap([this] { OnClickSelectFragment(); });
        btn_switch->onTap([this] { fresh(row, true); });
        // One button for both trades. It reads isSwitch at the tap, so the handler set here stays
        // right when the mode changes.
        btn_forge->onTap([this] { isSwitch ? convert() : forge(); });
    }

    void OnClickSelectFragment() {
        // The chooser knows item ids, while the page needs table rows. Both lists keep the same
        // order, so an id is turned back by its place: the third fragment has index 2 and belongs
        // to rows[2].
        const List<const chipConfig*> rows = rowsOf(SD::chip_dic);
        const List<int> fragments = ArrayHelper::Select(rows, [](const chipConfig* each) { return each->chipid; });
        // The lists are captured by value because the answer comes after this method has returned.
        // A new choice calls fresh without a mode and so begins with forging, even when the page
        // was converting.
        ui_shenhuoFragment->choose(fragments, [this, rows, fragments](int item) { fresh(rows[fragments.indexOf(item)]); });
    }

    void fresh(const chipConfig* chosen, bool converting = false) {
        row = chosen;
        isSwitch = converting;
        // A product forged already closes forging, not converting. The row is tested first, as it
        // may be null and is looked into last.
        const bool closed = row && !isSwitch && isForgedAlready(*row);
        img_empty->activate(!row);
        hint->activate(!row);
        for (Object* part : {&fragment->object(), target->object().parent(), &btn_forge->object()}) part->activate(row);
        btn_switch->object().activate(closed);
        owned->activate(closed);
        moreTip->activate(closed || isSwitch);
        btn_forge->pressable = !closed;
        btn_forge->label = isSwitch ? "转 化" : "锻 造";
        text_iconName->set(row ? itemRow(row->chipid).name : "");
        // Emptied for the case without a fragment; with one, showTrade writes the count straight
        // after.
        text_iconNum->set("");
        if (row) showTrade();
    }

    // Needs a row, which fresh checks before the call. Converting takes the columns ending in 2
    // for the number needed, the product and its amount; mixing the two sets would show one trade
    // and carry out another.
    void showTrade() {
        const int held = narrow<int>(Wallet::owned(row->chipid)), needed = isSwitch ? row->chipnum2 : row->chipnum;
        const Item& product = itemRow(isSwitch ? row->targetID2 : row->targetID);
        fragment->init(row->chipid, held);
        fragment->onTap([this] { OnClickSelectFragment(); });
        // Held against needed, for instance 7 of 10 in red and 10 of 10 in green.
        text_iconNum->set(Helper::getColorName(to_string(held) + " / " + to_string(needed), held < needed ? "#FF0000" : "#00FF00"));
        target->init(product.id, isSwitch ? row->targetNum2 : row->targetNum);
        text_targetName->set(product.name);
        text_targetDesc->set(wordsOf(product, art::kJade7));
    }

    // The button that leads here is inactive without a row. Words of refusal leave the page as it
    // is; after success fresh asks isForgedAlready again, which may close forging and offer
    // converting.
    void forge() {
        if (const std::string refusal = forgeFragments(*row); !refusal.empty()) return showTips(refusal);
        showReveal({.title = "神火炼成", .tiles = {tileOfItem(row->targetID, row->targetNum)}});
        fresh(row);
    }

    void convert() {
        // The answer is the number of products gained, and below 1 it means that nothing was
        // converted. A gain of 3 is shown as the product's id, a colon and 3.
        const int count = convertFragments(*row);
        if (count < 1) return showTips("材料不足");
        showGetItem(to_string(row->targetID2) + ":" + to_string(count));
        // The mode has to be passed on: by default fresh would fall back to forging.
        fresh(row, true);
    }
};

// The divine fire's screen, with a tab for forging and one for identification.
struct UI_identify_shenhuo : Component {
    Ref<TabBar> tabs;
    Ref<Image> backdrop;
    Ref<UI_shenhuo> panel_shenhuo;
    Ref<ItemChooser> fragmentChooser;
    FIELDS(tabs, backdrop, panel_shenhuo, fragmentChooser)

    void made() override {
        // The chooser belongs to this screen, and the page reaches it through this reference. It
        // must be set before the page's first tap on a fragment.
        panel_shenhuo->ui_shenhuoFragment = fragmentChooser;
        tabs->lockedBy(1, identifyLock);
        tabs->onChosen([this](int page) { page == 0 ? OnClickPage1() : OnClickPage2(); });
    }

    void shown() override { tabs->choose(0); }

    void OnClickPage1() {
        backdrop->setPicture("place_forge_bg");
        // Coming to this tab drops the fragment chosen before and the converting mode.
        panel_shenhuo->fresh(nullptr);
    }

    void OnClickPage2() {
        backdrop->setPicture("place_shrine_bg");
        if (getJuQingEventDoTimes(game, kIdentifyStory) < 1) showJuQing(kIdentifyStory, &object());
    }
};

const Registered<UI_shenhuo> forgingEntry("UI_shenhuo");
const Registered<UI_identify_shenhuo> entry("UI_identify_shenhuo");

}  // namespace
