/*
 * Runs the furnace as a cycle of states kept in the building's record: ForgingID holds the
 * formula, ForgingNum the batches, and `selected` tells whether they still brew. start() books the
 * batches as one span of time, advance() clears `selected` when it is over, and GetProduct() hands
 * the goods over and ends the job. The panel and the overview derive what they show from the same
 * record.
 */
#include "cave/works/JobFunc.h"
#include "config/ItemKind.h"
#include "core/pure/ArrayHelper.h"
#include "core/widgets/Remedies.h"
#include "state/Counters.h"
#include "state/GameRuning.h"

using std::to_string;

namespace {

// The product's use: the first sentence of its text, without the last clause, which has no room here. For a pill that is
// too strong for the player, the realm that it waits for.
std::string useOf(const Item& product) {
    if (const std::string wait = product.type == ItemKind::Pill ? useWaitsFor(product) : ""; !wait.empty()) return wait + "方可服用";
    // A text "A，B，C。D" becomes "A，B，C" here and "A，B" below. If a mark is missing, the search
    // gives npos and substr() keeps the whole text.
    const std::string use = product.desc.substr(0, product.desc.find("。"));
    return use.substr(0, use.rfind("，"));
}

// The furnace: all batches are ready together, by the wall clock, and wait until they are collected.
class forgeFunc : public RecipeFunc {
    static constexpr int FuncType = 1;                 // of the items that are its formulas

    const Item& formula() const { return itemRow(record().ForgingID); }
    bool brews() const { return record().selected != 0; }  // false: idle, or finished and not collected yet
    bool forgeCompleted() const { return busy() && !brews(); }
    int total() const { return toInt(MaxProgressNum()); }  // s of all batches
    int satietyOf(const Offer& offer) const { return cave::getNeedBaoShiDu(row().type3, offer.seconds); }  // of one batch alone
    // Worked out from the record at each call, so it has to be read before endJob().
    cave::Goods yield() const { return works::times(formula().ResultDic, record().ForgingNum); }

    void made() override { WorkId = Alchemy; }
    std::string StateInfoText() const override { return !finished() ? "" : brews() ? "炼制中..." : "闲置中..."; }
    const char* nothingChosen() const override { return "请选择丹方"; }
    std::string headline(const Offer& offer) const override { return offer.name + "　饱食度：" + to_string(satietyOf(offer)); }
    cave::Goods waiting() const override { return forgeCompleted() ? yield() : cave::Goods{}; }
    void bubbleTapped() override { GetProduct(); }

    void FuncOpenEvent(Object& opened) override {
        RecipeFunc::FuncOpenEvent(opened);
        partOf<Button>(opened, "speedUp").onTap([] { showTips("暂不开放"); });
        partOf<Button>(opened, "receive").onTap([this] { GetProduct(); });
        freshProgressUI(opened);
    }

    List<Offer> offers() const override {
        List<Offer> all;
        for (const int id : row().allowDic.keys()) {
            const Item& known = itemRow(id);
            // A formula without a result is left out, because the first key of its products is
            // read below. The formula itself must be in stock.
            if (known.funcType != FuncType || known.result.empty() || model().stock(id) < 1) continue;
            std::string lack;
            // The lack is that of one batch. Such a formula is still listed, with the lack as its
            // refusal.
            for (const auto [item, count] : model().GetLackMat(known.MaterialsRequiredDic)) lack += itemRow(item).name + ":" + to_string(count) + "个 ";
            all.add({.id = id, .icon = known.icon, .name = known.name, .desc = useOf(itemRow(known.ResultDic.keys()[0])), .gain = namesOf(known.ResultDic),
                     .materials = known.MaterialsRequiredDic, .seconds = works::shortened(known.produceTime, skill().timecut2),
                     .faster = skill().timecut2 != 0, .gate = &npcwork::danfangDic, .refusal = lack.empty() ? "" : "材料缺失:" + lack});
        }
        // False sorts first, so formulas that the worker has mastered lead, each group in order of
        // id.
        ArrayHelper::OrderBy(all, [this](const Offer& offer) { return std::pair(!mastered(offer), offer.id); });
        return all;
    }

    // Names one missing material, where the list names all.
    std::string refusalAtStart(const Offer& offer) const override {
        // Expects that at least one material is short, as it reads the first key of the lack.
        const cave::Goods lack = model().GetLackMat(offer.materials);
        return "材料缺失：" + itemRow(lack.keys()[0]).name + " * " + to_string(lack.at(lack.keys()[0]));
    }

    void start(const Offer& offer, int batches) override {
        // 4 batches of 300 s are booked as one span of 1200 s, with the satiety of one batch.
        if (!startJob({.product = offer.id, .copies = batches, .materials = offer.materials, .satiety = satietyOf(offer),
                       .seconds = batches * offer.seconds, .confirmation = "炼制任务配布成功"})) return;
        // formula() reads the record, so the refund can be worked out only after startJob() has
        // entered the new job.
        model().ResourceChange(works::refundOf(formula(), skill(), batches), true);
        // Reset so that the panel does not return to choosing a number once this job is gone.
        choosing = false;
        FuncCloseEvent();
    }

    void advance() override {
        // The first test makes the change happen once; afterwards the job stays busy without
        // brewing until it is collected.
        if (!brews() || secondsOfJob() < total()) return;
        record().selected = 0;
        releasePartners();
        model().SavePlayerData();
    }

    void GetProduct() {
        constexpr int kPassTask = 11;                  // of the season pass: brew pills
        // Both the button and the bubble lead here. Idle or brewing furnaces give nothing, and a
        // second tap finds the job already ended.
        if (!forgeCompleted()) return;
        for (int i = 0; i < record().ForgingNum; ++i) countPassTask(game, kPassTask);
        model().ResourceChange(yield(), true, 1, true);
        teach(toInt(record().naturaProgressNum));
        // Comes last: the pass task, the goods and the teaching above all take their numbers from
        // the record.
        endJob();
    }

    void freshProgressUI(const Object& panel) override {
        // The order of the tests matters: a brewing furnace is also busy, so testing busy() first
        // would offer goods that are not ready.
        showView(panel, brews() ? "curForge" : busy() ? "receiveItem" : choosing ? "selectNumPanel" : "selectForge");
        partOf<Image>(panel, "centrepiece").setPicture(brews() ? "img_liandan_bg_1" : "place_furnace_cold");
        // An idle furnace has no formula to look up, so the fields below are filled for a job
        // alone.
        if (!busy()) return;
        showProgress(panel, formula().name, "完成全部需要时间 " + clock(total() - secondsOfJob()), float(secondsOfJob()) / float(std::max(1, total())));
        partOf<GoodsRow>(panel, "forgingMats").show(works::times(formula().MaterialsRequiredDic, record().ForgingNum));
        partOf<GoodsRow>(panel, "forgingItem").show(yield());
        partOf<GoodsRow>(panel, "gotItem").show(yield());
        partOf<Text>(panel, "gotName").set(namesOf(yield()));
    }

    std::optional<Progress> overview() const override {
        // Finished batches give no progress either; the work overview then shows the building as
        // idle and names the goods from waiting().
        if (!brews()) return {};
        // 1200 s for 4 batches are 300 s each. After 650 s, 2 are finished and 50 s are spent on
        // the third, so the bar shows 50 / 300 and 4 - 2 - 1 = 1 batch follows. The products are
        // those of one batch, like the bar.
        const int batch = std::max(1, total() / record().ForgingNum);
        const works::Run run = works::runOf(secondsOfJob(), batch);
        return Progress{"正在炼丹..", timeLeft(total() - secondsOfJob()) + copiesLeft(std::max(0, record().ForgingNum - run.finished - 1)),
                        float(run.into) / float(batch), formula().ResultDic};
    }
};

const Registered<forgeFunc> entry("forgeFunc");

}  // namespace
