/*
 * Runs the alchemy screen: choosing a recipe, picking the size of a batch, watching the furnaces
 * and collecting the pills. The chosen recipe comes from danFangPanel by message and is kept in
 * recipe; start() leads to the amount picker or to an advert for materials, and confirm() hands
 * the batch to startBatch. The furnace rows keep no brewing state and read it anew in poll().
 * Finished adverts return through onAdvert. The material list is a snapshot, so showCurDanFang has
 * to follow what changes recipe or materials.
 */
#include "config/C.h"
#include "config/Items.h"
#include "core/pure/DatetimeHelper.h"
#include "core/widgets/InReach.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ScreenKit.h"
#include "engine/object/Tween.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "state/Progress.h"
#include "state/service/Adverts.h"

using std::to_string;

namespace {

// "Ten minutes faster", or by as many seconds as are left.
std::string hasteText(int remaining) {
    constexpr int kMinute = 60;
    // 1500 seconds left give 600 and so 10 minutes, 150 give 2 whole minutes, and 45 are told in
    // seconds. An idle or finished furnace gives 0 or less, which becomes 1 second, but its button
    // is hidden.
    const int saved = std::min(remaining, kHaste);
    return "快" + (saved < kMinute ? to_string(std::max(saved, 1)) + "秒" : to_string(saved / kMinute) + "分");
}

// One furnace: locked, idle, counting down or ready.
struct FurnaceRow : Control {
    Ref<ItemTile> tile;
    Ref<Image> imgIcon;
    Ref<Text> TextDanFangName, txtIdle, txtTime;
    Ref<Slider> progress;
    Ref<Button> ButtonAdd10min, ButtonOpen;
    FIELDS(tile, imgIcon, TextDanFangName, txtIdle, txtTime, progress, ButtonAdd10min, ButtonOpen)
    int slot = 0;

    void poll() override {
        const std::string lock = furnaceLock(slot);
        // A locked slot is treated as empty, so the lines below need only recipe and lock to tell
        // the four states apart.
        const Brew brew = lock.empty() ? brewIn(slot) : Brew{};
        const make* recipe = brew.recipe;
        tile->quality = recipe ? itemRow(recipe->id).colorlevel : 0;
        picture(recipe ? recipe->icon : lock.empty() ? "place_furnace_cold" : "lock");
        // On a locked furnace this line shows what opens it, since furnaceLock returns that text.
        txtIdle->set(recipe ? "" : lock.empty() ? "空闲的丹炉" : lock);
        TextDanFangName->set(recipe ? recipe->name + C::getFontSize("(" + realmNameOf(*recipe) + ")", 25) + " X" + to_string(brew.pills) : "");
        txtTime->set(brew.running() ? DatetimeHelper::timeLeft(brew.remaining) : brew.finished() ? "丹已炼成" : "");
        progress->object().activate(brew.running());
        // The share already done: with 80 of 180 seconds left the bar stands at about 0.56.
        if (brew.running()) progress->set(1 - float(brew.remaining) / float(brew.seconds));
        ButtonAdd10min->object().activate(brew.running());
        ButtonAdd10min->label = hasteText(brew.remaining);
        ButtonOpen->object().activate(brew.finished());
    }

    void picture(std::string_view name) {
        // poll() asks for a picture on each run, so it is set only when the name has changed.
        if (imgIcon->picture.name() != name) imgIcon->setPicture(name);
    }
};

// The alchemy screen.
struct lianDanPanel : Component {
    Ref<Image> imgLuZi;                                // the great furnace
    Ref<TabBar> pages;                                 // furnaces; herbs
    Ref<Object> listLuZi, listCaiLiao, selectDanFangPanel, selectDanNumberPanel, danyaoPanel;
    Ref<Text> txtDanFang, txtCost, txtTipsNoEnough;    // the recipe; time for one pill; what to do about missing materials
    Ref<RedDot> liandanRed;
    Ref<Button> btnSelectDanFang, btnDanYaoPackage, btnStart, btnConfimOK;
    Ref<AmountPicker> amount;
    Ref<Price> batchPrice;
    Ref<Text> txtBatchTime;
    FIELDS(imgLuZi, pages, listLuZi, listCaiLiao, selectDanFangPanel, selectDanNumberPanel, danyaoPanel, txtDanFang, txtCost, txtTipsNoEnough,
           liandanRed, btnSelectDanFang, btnDanYaoPackage, btnStart, btnConfimOK, amount, batchPrice, txtBatchTime)
    static void messages(auto&& on) {
        on("onSelectDanFang", &lianDanPanel::onSelectDanFang);
        on("onAdvert", &lianDanPanel::onAdvert);
    }

    const make* recipe = nullptr;                      // the chosen one; null: none yet

    void made() override {
        // A finished batch keeps its entry until it is collected, so the great furnace stays lit
        // until the last one is emptied.
        imgLuZi->shows([] { return game.danyaoSys.Making.empty() ? "place_furnace_cold" : "img_liandan_bg_1"; });
        // These slots have to agree with kFurnaces, up to which startBatch searches; a furnace
        // without a row here could be filled but not opened.
        fillList<FurnaceRow>(*listLuZi, "furnaceRow", List<int>{1, 2, 3, 4}, [this](FurnaceRow& row, int slot) {
            row.slot = slot;
            row.ButtonAdd10min->onTap([this, slot] { hasten(slot); });
            row.ButtonOpen->onTap([this, slot] { collect(slot); });
        });
        liandanRed->visibleIf([] { return CanUnlockNewDanfang(game, game.lv); });
        btnSelectDanFang->onTap([this] { selectDanFangPanel->activate(true); });
        btnDanYaoPackage->onTap([this] { danyaoPanel->activate(true); });
        btnStart->onTap([this] { start(); });

        // The limit is a function because it depends on the recipe chosen and the materials held;
        // without a recipe it is 1.
        amount->upTo([this] { return recipe ? largestBatch(*recipe) : 1; });
        batchPrice->shows([this] { return recipe ? Cost(recipe->item) * amount->value() : Cost{}; });
        // The same product that brewIn uses for the whole batch: 3 pills of 60 seconds take 180.
        txtBatchTime->shows([this] { return recipe ? "丹药耗时   " + DatetimeHelper::timeLeft(recipe->time * amount->value()) : ""; });
        btnConfimOK->onTap([this] { confirm(); });
    }

    void shown() override {
        // Opening the screen drops the earlier choice, so the functions below must allow for a
        // null recipe.
        recipe = nullptr;
        pages->choose(0);
        showCurDanFang();
    }

    void onSelectDanFang(int dfid) {
        recipe = &SD::make_Dic.at(dfid);
        showCurDanFang();
    }

    void showCurDanFang() {
        // A recipe is either payable now, or can be topped up by an advert, or has to wait for
        // herbs the player gathers himself. Only the last hides the start button and shows the
        // hint.
        const bool complete = recipe && Wallet::canPay(recipe->item), mustGather = recipe && !complete && !canBeToppedUp(*recipe);
        for (Button* begins : {&*btnStart, &*btnConfimOK}) setAbout(*begins, recipe ? recipe->id : 0);
        txtDanFang->set(recipe ? recipe->name + C::getFontSize(" " + realmNameOf(*recipe), 20) : "请选择丹方");
        txtCost->set(recipe ? "丹药耗时   " + DatetimeHelper::timeLeft(recipe->time) : "");
        txtCost->object().parent()->activate(recipe);
        txtTipsNoEnough->set(mustGather ? "请先收集炼丹材料，并注意 材料袋 容量是否充足" : "");
        btnStart->object().activate(recipe && !mustGather);
        btnStart->label = complete ? "炼 制" : "广告补齐";
        // Without a recipe an empty list is passed, which leaves no materials of an earlier choice
        // on show.
        fillList(*listCaiLiao, "recipeMaterial", recipe ? Cost(recipe->item).parts : List<Cost::Part>{}, [](Object& cell, const Cost::Part& part) {
            const int64_t held = Wallet::owned(part.item);
            partOf<itemRander>(cell, "tile").init(part.item, narrow<int>(held));
            partOf<Text>(cell, "TextCaiLiaoName").set(itemRow(part.item).name);
            Text& count = partOf<Text>(cell, "TextCaiLiaoNum");
            count.set(to_string(held) + "/" + to_string(part.count));
            // Sets the colour in both cases, so that a cell once marked as lacking turns white
            // again when there is enough.
            count.style.colour = held < part.count ? Colour{1, 0.5f, 0.42f, 1} : kWhite;
        });
    }

    void start() {
        if (!recipe) return showTips("请先选择丹方");
        // Not even one pill can be paid for, so the picker would have nothing to offer.
        if (largestBatch(*recipe) < 1) return askForMaterials();
        selectDanNumberPanel->activate(true);
        amount->set(kLargestBatch);                    // or as many as the materials allow
    }

    void askForMaterials() {
        // Checks the daily limit before the advert, so that nobody watches one that isn't
        // rewarded. The callers have made sure that recipe isn't null.
        if (const std::string refusal = topUpRefusal(); !refusal.empty()) return showTips(refusal);
        // The recipe's id travels with the advert and comes back as paid.val, so the reward fits
        // this recipe even if another is chosen meanwhile.
        ShowAD({ADType::getAllDanYaoCailiao, recipe->id, object()});
    }

    void confirm() {
        if (!recipe) return showTips("请先选择丹方");
        if (largestBatch(*recipe) < 1 && canBeToppedUp(*recipe)) return askForMaterials();  // again, though start() has asked before
        // startBatch checks furnace and materials itself; if it refuses, the picker stays open
        // with its amount.
        if (const std::string refusal = startBatch(*recipe, amount->value()); !refusal.empty()) return showTips(refusal);
        selectDanNumberPanel->activate(false);
        pages->choose(0);                              // the furnaces
        shakeScale(imgLuZi->object(), 0.5f, 0.04f);
        // The batch has used up materials, so the amounts and the start button must be worked out
        // again.
        showCurDanFang();
    }

    void hasten(int slot) {
        // An idle furnace has 0 remaining and a finished one less, so neither leads to an advert
        // that would save no time.
        if (brewIn(slot).remaining > 0) ShowAD({ADType::reduceLianDan10Min, slot, object()});
    }

    void collect(int slot) {
        // Taken before collectBatch, which removes the entry; afterwards brewIn would no longer
        // know the recipe.
        const make* made = brewIn(slot).recipe;
        const int pills = collectBatch(slot);
        // An idle or unfinished furnace gives 0, and returning here also keeps a null made from
        // being used below.
        if (pills < 1) return;
        // Asked after collecting, because bringsCultivation counts the pills that are in the bag.
        if (bringsCultivation(made->id)) advise("在丹药袋里服下，便添修为");
        showTips("获得丹药 " + itemRow(made->id).name + " x" + to_string(pills));
        partOf<Burst>(object(), "burst").play(itemRow(made->id).colorlevel, 0, Burst::kAtOnce);
    }

    void onAdvert(AdvertPaid paid) {
        // The meaning of paid.val depends on the type: here it is the slot that hasten() sent,
        // below the recipe's id. A slot emptied in the meantime is no trouble, as hastenBatch then
        // moves no start time.
        if (paid.type == ADType::reduceLianDan10Min) hastenBatch(paid.val);
        if (paid.type == ADType::getAllDanYaoCailiao) topUpMaterials(SD::make_Dic.at(paid.val));
        showCurDanFang();
    }
};

// "FurnaceRow" is the registered component; the "furnaceRow" that made() passes to fillList is a
// separate name, spelt with a small letter.
const Registered<FurnaceRow> rowEntry("FurnaceRow");
const Registered<lianDanPanel> entry("lianDanPanel");

}  // namespace
