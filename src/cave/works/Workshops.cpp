/*
 * Three job classes share one frame: offers() lists what can be done, start() books a choice
 * through startJob(), and advance() compares the elapsed time with what the job needs. The canteen
 * takes finished portions off one after the other and turns them into satiety at once. The furnace
 * clears `selected` when its whole span is over and keeps the batches in the record until
 * collect(). The yards end the job themselves and move its yield to dicItemCanGot, from which
 * collect() takes what the store can hold.
 */
#include "cave/works/JobFunc.h"
#include "cave/rules/GuideTask.h"
#include "core/pure/Global.h"
#include "state/Counters.h"
#include "state/GameRuning.h"

// The canteen, the furnace, the lumber yard and the quarry. Their jobs run by the wall clock.

using std::to_string;

namespace {

cave::Goods times(const cave::Goods& goods, int copies) {
    cave::Goods all;
    for (const auto [item, count] : goods) all.set(item, count * copies);
    return all;
}

// The canteen: each finished portion adds its satiety.
class cookFunc : public JobFunc {
    void made() override { WorkId = Cooking; }
    std::string StateInfoText() const override { return !finished() ? "" : busy() ? "烹制食物中..." : "闲置中..."; }

    List<Offer> offers() const override {
        List<Offer> all;
        for (const int id : model().getItemShipu()) {
            const Item& recipe = itemRow(id);
            // A recipe must be in stock itself. A filling value below 1 is skipped because the
            // portion limit below divides by it.
            if (model().stock(id) < 1 || recipe.funcNum < 1 || recipe.produceTime < 1) continue;
            // The limit is the number of whole portions that fit: with room for 50 and 20 per
            // portion, 50 / 20 = 2. With less room than one portion it is 0.
            all.add({id, recipe.icon, recipe.name, "饱食度+ " + to_string(recipe.funcNum), recipe.MaterialsRequiredDic, recipe.produceTime,
                     model().getLeftNutritiveValue() / recipe.funcNum, skill().shipuDic.has(id)});
        }
        // False sorts before true, so dishes whose materials suffice for one portion come first.
        // The negated value puts the more filling dish on top, 30 before 20, and the id settles
        // ties.
        std::ranges::sort(all, {}, [](const Offer& offer) { return std::tuple(!model().GetLackMat(offer.materials).empty(), -itemRow(offer.id).funcNum, offer.id); });
        return all;
    }

    void start(const Offer& offer, int copies) override {
        if (model().IsExceedStoreLimit(offer.id, 0, true)) return showTips("仓库不存在或者堆叠已达上限");
        // Materials are handed back below only for a job that has really started.
        if (!startJob({.product = offer.id, .copies = copies, .materials = offer.materials, .confirmation = "烹饪任务配布成功"})) return;
        int spared = 0;
        // Each portion draws for itself, and a hit adds 1. If 3 of 10 portions hit, the materials
        // of 3 portions come back. A rate of 0 never hits, as the lowest draw is 1.
        for (int i = 0; i < copies; ++i) spared += Global::RDInt(1, 100) <= skill().rateBackMat1;
        if (spared > 0) model().ResourceChange(offer.materials, true, spared), showTips("返还材料数量：" + to_string(spared));
    }

    // Several portions can be done by one call, so the satiety is multiplied by their number,
    // while the task is reported once. The recipe is looked up before the copies are taken, so the
    // later lines do not depend on what the record holds by then.
    void advance() override {
        const Item& recipe = itemRow(record().ForgingID);
        const int done = takeFinishedCopies(std::max(1, recipe.produceTime));
        if (done < 1) return;
        model().addNutritiveValue(done * recipe.funcNum);
        cave::reportTask(cave::kCookingTask);
    }

    // Time and bar concern the portion now cooking; the count and the products cover all portions
    // still to come.
    Progress progressOfJob() const override {
        const Item& recipe = itemRow(record().ForgingID);
        return {"烹制食物中...", timeLeft(recipe.produceTime - secondsOfJob()) + copiesLeft(record().ForgingNum),
                float(secondsOfJob()) / float(std::max(1, recipe.produceTime)), times(recipe.ResultDic, record().ForgingNum)};
    }
};

// The furnace: all batches are ready together, and wait until they are collected.
class forgeFunc : public JobFunc {
    static constexpr int kFormula = 1, kPassTask = 11;
    void made() override { WorkId = Alchemy; }
    std::string StateInfoText() const override { return !finished() ? "" : isRunning() ? "炼制中..." : "闲置中..."; }
    cave::Goods products() const { return times(itemRow(record().ForgingID).ResultDic, record().ForgingNum); }
    // A job that is busy but no longer running is finished and uncollected. Its goods are worked
    // out from the record, not stored, so formula and batch count must stay there until collect().
    cave::Goods waiting() const override { return busy() && !isRunning() ? products() : cave::Goods{}; }
    int satietyOf(const Offer& offer) const { return cave::getNeedBaoShiDu(row().type3, offer.seconds); }  // however many batches

    List<Offer> offers() const override {
        List<Offer> all;
        for (const int id : row().allowDic.keys()) {
            const Item& formula = itemRow(id);
            if (formula.funcType != kFormula || model().stock(id) < 1) continue;
            // A cut of 50 percent makes 300 s out of 600. The result is at least 1 s, even for a
            // cut of 100 percent.
            const int seconds = std::max(1, toInt((1 - float(skill().timecut2) / 100) * float(formula.produceTime)));
            all.add({id, formula.icon, formula.name, namesOf(formula.ResultDic), formula.MaterialsRequiredDic, seconds, 99, skill().danfangDic.has(id)});
        }
        return all;
    }

    std::string terms(const Offer& offer, int copies) const override { return JobFunc::terms(offer, copies) + "\n饱食度：" + to_string(satietyOf(offer)); }

    // The batches form one span: 3 of 600 s are booked as 1800 s. Satiety is charged for a single
    // batch.
    void start(const Offer& offer, int copies) override {
        if (!startJob({.product = offer.id, .copies = copies, .materials = offer.materials, .satiety = satietyOf(offer),
                       .seconds = float(copies * offer.seconds), .confirmation = "炼制任务配布成功"})) return;
        // Only a worker with an id above 9 gets materials back; 0 stands for no return and keeps
        // the division below from running. With 5 pieces a batch and one in 4 returned, (5 + 3) /
        // 4 = 2 come back per batch. A material of which a batch takes one piece returns nothing.
        const int oneIn = skill().id > 9 ? skill().rateBackMat2 : 0;
        for (const auto [item, count] : offer.materials)
            if (oneIn > 0 && count >= 2) model().ResourceChange({{item, (count + oneIn - 1) / oneIn}}, true, copies);
    }

    void advance() override {
        // Once `selected` is cleared, later calls stop here, so the partners are released and the
        // game is saved once per job.
        if (!isRunning() || secondsOfJob() < toInt(MaxProgressNum())) return;
        // ForgingID and ForgingNum stay as they are, because products() needs them; the partners
        // are free from now on, not just after collecting.
        record().selected = 0;
        releasePartners();
        model().SavePlayerData();
    }

    // Goods, pass task and teaching all read the record, so endJob() has to come last. The pass
    // task counts once for each batch, however many pills it gives.
    void collect() override {
        model().ResourceChange(products(), true, 1, true);
        for (int i = 0; i < record().ForgingNum; ++i) countPassTask(game, kPassTask);
        teach(toInt(record().naturaProgressNum));
        endJob();
    }

    Progress progressOfJob() const override {
        // The span is divided evenly again: 1800 s for 3 batches are 600 s each. After 700 s, 1
        // batch is done, the bar stands at 100 / 600, and 3 - 1 - 1 = 1 batch follows the current
        // one.
        const int total = toInt(MaxProgressNum()), batch = std::max(1, total / std::max(1, record().ForgingNum)), elapsed = secondsOfJob();
        const int done = elapsed > batch ? elapsed / batch : 0;
        return {"正在炼丹..", timeLeft(total - elapsed) + copiesLeft(std::max(0, record().ForgingNum - done - 1)), float(elapsed - done * batch) / float(batch), products()};
    }
};

// The lumber yard and the quarry: so much an hour, and what the worker's level finds besides.
class yardFunc : public JobFunc {
    static constexpr int kLumberYard = 15, kMostHours = 12;
    bool isLumber() const { return row().Type2 == kLumberYard; }
    const cave::Goods& finds() const { return isLumber() ? skill().linchangDic : skill().shichangDic; }
    int satietyOf(int hours) const { return cave::getNeedBaoShiDu2(row().type3, hours); }

    void made() override { WorkId = Gathering; }
    std::string StateInfoText() const override { return !finished() ? "" : busy() ? "工作中..." : "闲置中..."; }
    // The pile is separate from the job, so goods can wait here while the yard is idle or already
    // at work again.
    cave::Goods waiting() const override { return record().dicItemCanGot; }

    List<Offer> offers() const override {
        std::string extra;
        // Names the finds without their chances; they are shown only when there is a worker, since
        // they depend on his skill.
        for (const int item : finds().keys()) extra += " " + itemRow(item).name;
        // The one offer takes no materials and lasts 3600 s a copy, so the number of copies is the
        // number of hours.
        return {{1, itemRow(row().speedDic.keys()[0]).icon, isLumber() ? "伐木" : "采石",
                 "每小时 " + namesOf(row().speedDic) + (worker() ? "\n另可寻得" + extra : ""), {}, 3600, kMostHours}};
    }

    std::string terms(const Offer&, int hours) const override {
        return to_string(hours) + "小时　饱食度：" + to_string(satietyOf(hours)) + "\n" + namesOf(row().speedDic, hours);
    }

    void start(const Offer& offer, int hours) override {
        // There is no recipe to name, so the hours are passed as the product, too, and not the id
        // of the offer. 8 hours are booked as 8 * 3600 = 28800 s.
        startJob({.product = hours, .copies = hours, .satiety = satietyOf(hours), .seconds = float(hours * offer.seconds),
                  .confirmation = isLumber() ? "林场产出任务配布成功" : "石场产出任务配布成功"});
    }

    // A find is certain until its node of research is open for study; from then on it comes by its chance.
    static bool isFound(int item, int chance) {
        static const Dict<int, int> nodes{{1002, 31}, {1004, 32}, {1005, 33}, {1012, 49}, {1014, 51}, {1015, 53}};
        const int* node = nodes.find(item);
        return !node || !cave::canStudyTreePoint(model().data, *node) || Global::RDInt(1, 100) <= chance;
    }

    // Nothing is added before the last hour is over; then the yield of the whole job is entered at
    // once. The finds are drawn anew for each hour, so one item can turn up several times.
    void advance() override {
        if (secondsOfJob() < toInt(MaxProgressNum())) return;
        cave::Goods& pile = record().dicItemCanGot;
        for (int hour = 0; hour < record().ForgingNum; ++hour) {
            // Added to what is there, so an uncollected pile from an earlier job is kept: 20 left
            // over and 3 hours of 10 make 50.
            for (const auto [item, count] : row().speedDic) pile[item] += count;
            for (const auto [item, chance] : finds())
                if (isFound(item, chance)) ++pile[item];
        }
        teach(toInt(record().naturaProgressNum));
        setMaxProgressNum(0);
        endJob();
    }

    // What does not fit stays here: a long job can make more than the store holds.
    void collect() override {
        cave::Goods fits, rest;
        for (const auto [item, count] : record().dicItemCanGot) {
            // With room for 30 and 50 in the pile, 30 are taken and 20 stay. If the room is
            // negative, nothing is taken.
            const int taken = clamp(model().storelimitLeft(item), 0, count);
            fits.set(item, taken);
            if (taken < count) rest.set(item, count - taken);
        }
        // Replaced after the loop, which still reads the old pile, and before saving, so the save
        // does not hold the taken goods twice.
        record().dicItemCanGot = rest;
        model().ResourceChange(fits, true, 1, true);
        model().SavePlayerData();
        if (!rest.empty()) showTips("资源超过仓库上限，无法领取");
    }

    Progress progressOfJob() const override {
        return {"正在工作..", timeLeft(toInt(MaxProgressNum()) - secondsOfJob()), float(secondsOfJob()) / std::max(1.f, MaxProgressNum()), times(row().speedDic, record().ForgingNum)};
    }
};

const Registered<cookFunc> canteen("cookFunc");
const Registered<forgeFunc> furnace("forgeFunc");
// One class serves both names; Type2 of the building's row decides between wood and stone at run
// time.
const Registered<yardFunc> lumberYard("linChangFunc"), quarry("shiChangFunc");

}  // namespace
