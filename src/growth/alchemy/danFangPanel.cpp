/*
 * Shows the herb bag and the list of recipes, and lets the player choose or unlock one.
 * danFangPanel fills its list with danFangRander cells, which send the recipe's id upwards when
 * tapped. An open recipe closes the panel and is passed on to the parent; a locked one brings up a
 * question, and its OK button goes through unlockRecipe. The cells read whether a recipe is open
 * only when they are filled, so the list has to be filled again after an unlock.
 */
#include "config/Items.h"
#include "core/pure/Texts.h"
#include "core/widgets/InReach.h"
#include "core/widgets/ScreenKit.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "state/Progress.h"
#include "state/service/Adverts.h"

using std::to_string;

namespace {

// The sixteen herbs, the room for each, and the advert that adds room by itself.
struct MaterialBag : Component {
    int advert = 0;                                    // its ADType; both screens with this bag have their own
    Ref<Object> listItems;
    Ref<Text> txtCaiLiaoNum;                           // room for each herb
    Ref<Button> btnADAddPackage;
    FIELDS(advert, listItems, txtCaiLiaoNum, btnADAddPackage)

    void made() override {
        static const List<int> kHerbs{55001, 55002, 55003, 55004, 987, 988, 989, 990, 991, 992, 993, 994, 995, 996, 997, 998};
        fillList(*listItems, "herbCell", kHerbs, [](Object& cell, int herb) {
            itemRander& tile = partOf<itemRander>(cell, "tile");
            // The tile gets 0 because its number text is given a callback of its own below, which
            // reads the amount from the wallet.
            tile.init(herb, 0);
            // Reads the amount when tapped, not when the list was filled, so the tips show what is
            // held by then.
            tile.onTap([herb] { showItmTips(herb, narrow<int>(Wallet::owned(herb))); });
            tile.txtNum->shows([herb] { return "x" + to_string(Wallet::owned(herb)); }).object().activate(true);
            partOf<Text>(cell, "TextName").set(itemRow(herb).name);
        });
        txtCaiLiaoNum->shows([] { return to_string(game.danyaoSys.cailiaoPackNum); });
        btnADAddPackage->onTap([this] { ShowAD({ADType(advert), 0, object()}); });
    }
};

// One material of a recipe: held and needed.
struct UI_DanfangMaterial : Button {
    Ref<Image> img_icon;
    Ref<Text> text_value;
    std::string conditionColorHex, unconditionColorHex;  // enough; too few
    FIELDS_AFTER(Button, img_icon, text_value, conditionColorHex, unconditionColorHex)

    void Init(int itemId, int64_t needNum) {
        img_icon->setPicture(itemRow(itemId).icon);
        text_value->shows([this, itemId, needNum] {
            const int64_t held = Wallet::owned(itemId);
            // Only the held amount is coloured. With 3 of 5 the 3 takes unconditionColorHex and
            // "/5" stays plain; exactly 5 already counts as enough.
            return Helper::getColorName(to_string(held), held < needNum ? unconditionColorHex : conditionColorHex) + "/" + to_string(needNum);
        });
        onTap([itemId] { showItmTips(itemId, narrow<int>(Wallet::owned(itemId))); });
    }
};

// Serves both the cells of open recipes and the question before an unlock. The amounts are those
// for one pill, the unit that startBatch multiplies by the batch.
void showMaterials(Object& row, const make& recipe) {
    fillList<UI_DanfangMaterial>(row, "UI_DanfangMaterial", Cost(recipe.item).parts,
                                 [](UI_DanfangMaterial& cell, const Cost::Part& part) { cell.Init(part.item, part.count); });
}

// A recipe. A tap sends "selectDanFang" upwards, or "selectOpenDanFang" while it is locked.
struct danFangRander : Button {
    Ref<itemRander> img_icon;
    Ref<Object> panel_info, panel_material, text_unlock, liandanRed;  // text_unlock: its price, while it is locked
    Ref<Text> text_jingjie, text_name, text_desc, text_getValue;  // realm, name, effect, pills held
    FIELDS_AFTER(Button, img_icon, panel_info, panel_material, text_unlock, liandanRed, text_jingjie, text_name, text_desc, text_getValue)

    void Init(const make& recipe) {
        // Read once and also captured by the tap handler below, so a cell doesn't notice by itself
        // that its recipe has been unlocked.
        const bool open = isRecipeOpen(recipe.id);
        setAbout(*this, recipe.id);
        img_icon->init(recipe.id, narrow<int>(Wallet::owned(recipe.id)));
        text_name->set(recipe.name);
        text_jingjie->set(realmNameOf(recipe));
        text_desc->set("效果：" + recipe.desc);
        text_getValue->set(to_string(Wallet::owned(recipe.id)));
        liandanRed->activate(CanUnlockNewDanfang(game, recipe.id, game.lv));
        panel_info->activate(open);
        text_unlock->activate(!open);
        // Without a copper price it only says that the recipe is locked; whether a scroll opens it
        // or it can't be bought at all is told by unlockQuestion after the tap.
        partOf<Text>(*text_unlock, "name").set(recipe.sellmoney > 0 ? to_string(recipe.sellmoney) + "铜钱解锁" : "未解锁");
        if (!open) object().need<Image>().tint = {0.82f, 0.82f, 0.8f, 1};
        panel_material->activate(open);
        // A locked recipe hides its materials in the list; selectOpenDanFang shows them next to
        // the question instead.
        if (open) showMaterials(*panel_material, recipe);
        // Sends the id, not the row, and the receiver looks the row up again. The two names must
        // match those in danFangPanel::messages.
        onTap([this, open, id = recipe.id] { open ? object().sendUp("selectDanFang", id) : object().sendUp("selectOpenDanFang", id); });
    }
};

// The recipes, one kind at a time. A child of the alchemy screen, which hears "onSelectDanFang".
struct danFangPanel : Component {
    Ref<TabBar> tabs;
    Ref<ListView> listContent;
    Ref<Object> comfigPanel;                           // asks before a recipe is unlocked
    FIELDS(tabs, listContent, comfigPanel)
    static void messages(auto&& on) {
        on("selectDanFang", &danFangPanel::selectDanFang);
        on("selectOpenDanFang", &danFangPanel::selectOpenDanFang);
    }

    void made() override {
        // Goes back to the top first, so that another kind of recipe doesn't open at the place
        // where the last one was scrolled to.
        tabs->onChosen([this](int) { listContent->rewind(), showAllDanFang(); });
        // Tab 0 lists the recipes of type 1, and so on. Only daily pills can get a red dot.
        tabs->markIf(kDailyPill - 1, [] { return CanUnlockNewDanfang(game, game.lv); });
        partOf<Button>(*comfigPanel, "ButtonCancel").onTap([this] { comfigPanel->activate(false); });
    }

    // The list is filled by the onChosen callback set in made(), so choosing the first tab is all
    // that opening has to do.
    void shown() override { tabs->choose(0); }

    void showAllDanFang() {
        listContent->fill<danFangRander>(recipesOf(tabs->chosen() + 1), [](danFangRander& cell, const make* recipe) { cell.Init(*recipe); });
    }

    void selectDanFang(int dfid) {
        // The panel hides itself before the parent hears of the choice, so the alchemy screen is
        // already uncovered when it shows the recipe.
        object().activate(false);
        object().parent()->send("onSelectDanFang", dfid);
    }

    void selectOpenDanFang(int dfid) {
        const make& recipe = SD::make_Dic.at(dfid);
        // Refuses before the question is shown, so that the player isn't asked to pay for a recipe
        // beyond his realm. unlockRecipe checks the same again when he confirms.
        if (const std::string refusal = recipeRealmRefusal(recipe); !refusal.empty()) return showTips(refusal);
        comfigPanel->activate(true);
        partOf<DetailHead>(*comfigPanel, "head").show(recipe.icon, itemRow(dfid).colorlevel, recipe.name, recipe.desc);
        showMaterials(*comfigPanel->findBelow("herbs"), recipe);
        partOf<Text>(*comfigPanel, "TextQuery").set(unlockQuestion(recipe));
        // The handler is set for the recipe of this question and keeps only its id; the row is
        // fetched when the button is tapped.
        Button& buys = partOf<Button>(*comfigPanel, "ButtonOk").onTap([this, dfid] { unlock(SD::make_Dic.at(dfid)); });
        setAbout(buys, dfid);
    }

    void unlock(const make& recipe) {
        // A refusal, such as too little copper, leaves the question open, and the player can
        // cancel it or try again.
        if (const std::string refusal = unlockRecipe(recipe); !refusal.empty()) return showTips(refusal);
        showSuccess("丹方解锁成功");
        comfigPanel->activate(false);
        // Fills the tab again, which gives the cell its materials and the handler of an open
        // recipe.
        showAllDanFang();
    }
};

// The names under which these components are registered; "UI_DanfangMaterial" is also the one that
// showMaterials passes to fillList.
const Registered<MaterialBag> bagEntry("MaterialBag");
const Registered<UI_DanfangMaterial> materialEntry("UI_DanfangMaterial");
const Registered<danFangRander> recipeEntry("danFangRander");
const Registered<danFangPanel> entry("danFangPanel");

}  // namespace
