/*
 * Runs two crop buildings on top of the shared job code. The field is a state machine over the
 * saved PlantPhase: 0 sowing, 1, 3 and 5 growing alone, 2 and 4 watering, 6 mature, 7 breeding.
 * Work ticks end the worked phases and natural ticks the growing ones, and each change goes
 * through enter(), which also calls or releases workers and saves. The farmland has no phases: its
 * job is a number of copies, and advance() takes out those whose time is up.
 */
#include "cave/works/JobFunc.h"
#include "cave/map/script_npc.h"

// The field, which is sown and watered by hand, and the farmland, which grows batches by the wall clock.

using std::to_string;

namespace {

class CropFunc : public JobFunc {
protected:
    const plant& crop() const { return SD::plantDic.at(record().ForgingID); }
    static cave::Goods yieldOf(const plant& sown, bool seeds) { return pairsOf(seeds ? sown.result2 : sown.result); }
    void showStage(const char* suffix) { build().pic->picture = Picture(row().BuildPic + suffix); }

    List<Offer> seedsInStore(bool breeding) const {
        List<Offer> all;
        for (const auto& [id, sown] : SD::plantDic) {
            const cave::Goods yield = yieldOf(sown, breeding);
            // Empty yields must be dropped before the next line, which takes the yield's first
            // item for the icon. A seed with no breeding yield is thus missing from the breeding
            // list only.
            if (model().stock(id) < 1 || yield.empty() || sown.produceTime < 1) continue;
            all.add({id, itemRow(yield.keys()[0]).icon, itemRow(id).name, "收获 " + namesOf(yield), pairsOf(sown.materialsRequired), sown.produceTime, 1});
        }
        return all;
    }

    // Throws out the yield of so many copies in piles; of each copy, one piece may have mutated.
    void dropYield(const plant& sown, bool seeds, int copies) {
        const std::string& mutation = seeds ? sown.resultBianyi2 : sown.resultBianyi;
        int mutated = 0;
        // Each copy rolls once, and what the rolls add up to is taken off the plain yield, so
        // mutants replace pieces instead of adding to them. With 3 pieces a copy, 5 copies and two
        // rolls of 1, 15 - 2 = 13 plain pieces and 2 mutated ones fall.
        for (int i = 0; i < copies && !mutation.empty(); ++i) mutated += Helper::getindexByRate(mutation);
        for (const auto [item, count] : yieldOf(sown, seeds)) dropPiles(item, count * copies - mutated);
        if (mutated > 0) dropPiles(pairsOf(mutation).keys()[0], mutated);
    }

    // The gain of a tick of work: the first array in reach that can pay for it makes it more.
    float drawSpirit() {
        const float cost = float(row().LingqiDecreaseNum);
        for (const auto& array : model().BuildTempList) {
            // An array must hold more than the cost, so paying can't empty it: at a cost of 5, one
            // with 5 is passed over and one with 6 keeps 1. A cost of 0 leaves the gain at 1.
            if (cost <= 0 || !array->finished() || !array->feeds(build()) || array->ProgressNum() <= cost) continue;
            array->buildAttribute->_progressNum -= cost;
            return float(row().Gain);
        }
        return 1;
    }
};

// The field. Its even phases and breeding are worked; in the others the crop grows by itself, while the cave is open.
class plantFunc : public CropFunc {
    static constexpr int kMature = 6, kBreeding = 7, kAwaitsChoice = 10000;
    float NaturalGrowthCount = 0;                      // s towards the next natural tick

    int phase() const { return record().PlantPhase; }
    bool growsAlone() const { return phase() % 2 == 1 && phase() < kMature; }
    bool wantsWorker() const override { return busy() && !growsAlone() && phase() != kMature; }
    cave::Goods waiting() const override { return busy() && phase() == kMature ? yieldOf(crop(), false) : cave::Goods{}; }
    List<Offer> offers() const override { return seedsInStore(false); }
    std::string terms(const Offer& offer, int) const override { return "种植 " + namesOf(offer.materials); }
    void InitAction() override { showStage(phase() < 1 ? "" : phase() < 3 ? "_2" : phase() < kMature ? "_3" : "_4"); }
    void EventAfter(script_npc& npc) override { npc.startWork(phase() == 0 ? "zhongtian" : "jiaoshui", Alchemy); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji(phase() == 0 ? "bozhong" : "jiaoshui"); }

    std::string StateInfoText() const override {
        if (!finished()) return "";
        if (!busy()) return "空空如也的田地";
        if (growsAlone()) return "作物正在自然生长着";
        return phase() == 0 ? "播种中" : phase() == kMature ? "作物已经成熟" : phase() == kBreeding ? "育种中" : PartnerList.empty() ? "需要灌溉" : "灌溉中";
    }

    void FuncOpenEvent(Object& opened) override {
        JobFunc::FuncOpenEvent(opened);
        const auto mature = [self = Ref(this)] { return self && self->phase() == kMature; };
        partOf<Button>(opened, "btn2").visibleIf(mature).onTap([this] { breed(); });
        partOf<Button>(opened, "btn3").visibleIf(mature).onTap([this, mature] {
            // Asked again on confirmation, because the crop may have been collected or put to
            // breeding while the question was open.
            showConfimPanel("  销毁将损失之前的材料，确定放弃吗？", [this, mature] { if (mature()) clear(); });
        });
    }

    void start(const Offer& offer, int) override {
        if (!model().take(offer.materials)) return;
        // ForgingID has to be set before enter(0): on an idle field wantsWorker() is false, and
        // enter() would release the workers instead of calling one.
        record().ForgingID = offer.id, record().ForgingNum = 1, record().naturaProgressNum = 0;
        setMaxProgressNum(float(offer.seconds));
        enter(0);
        showTips(worker() ? "种植任务配布成功" : "请先指派居民");
    }

    void enter(int next) {
        record().PlantPhase = next;
        record().plantSelectType = next == kMature ? kAwaitsChoice : next == kBreeding ? 1 : 0;
        // Surplus work isn't carried over: with a maximum of 30, a tick that lifts 28 to 33 ends
        // the phase, and the next begins at 0. The worked phases share the maximum that start()
        // set.
        setProgressNum(0);
        InitAction();
        wantsWorker() ? CallOwenNpcHere(build(), next == 0) : releasePartners();
        model().SavePlayerData();
    }

    void clear() {
        // With the ID gone first, enter(0) finds the field idle, releases the workers and shows
        // the bare picture.
        record().ForgingID = record().ForgingNum = 0;
        enter(0);
    }

    void collect() override { dropYield(crop(), false, 1), clear(); }

    void breed() {
        if (phase() != kMature) return;
        crop().result2.empty() ? showTips("变异种子无法继续育种") : enter(kBreeding);
    }

    void UpdateProgress(int num) override {
        if (!wantsWorker()) return;
        setProgressNum(ProgressNum() + float(num) * drawSpirit());
        if (FillAmount() < 1) return;
        if (phase() != kBreeding) return enter(phase() + 1);
        dropYield(crop(), true, 1);
        clear();
    }

    // The natural time at which this stage begins, and its length. That time runs on during the watering.
    std::pair<float, float> stage() const {
        // With growth times of 100, 50 and 80 the stages end at 100, 150 and 230. If the first
        // watering takes 20 natural ticks, the second stage has 30 left; if it takes 60, that
        // stage ends at its first tick. Ask only in a growing phase: whatever isn't 1 or 3 gets
        // the third stage.
        const float first = float(crop().growTime1), second = float(crop().growTime2);
        return phase() == 1 ? std::pair(0.f, first) : phase() == 3 ? std::pair(first, second) : std::pair(first + second, float(crop().growTime3));
    }

    void advance() override {
        if (phase() < 1 || (NaturalGrowthCount += Time::delta()) <= 1) return;
        // The remainder is dropped, so a natural tick lasts slightly over a second, and a long
        // frame still counts as one.
        NaturalGrowthCount = 0;
        const float grown = ++record().naturaProgressNum;
        if (growsAlone() && grown >= stage().first + stage().second) enter(phase() + 1);
    }

    Progress progressOfJob() const override {
        const float share = growsAlone() ? (record().naturaProgressNum - stage().first) / std::max(1.f, stage().second) : FillAmount();
        return {StateInfoText(), wantsWorker() && !worker() ? "请先指派居民" : crop().desc, share, yieldOf(crop(), phase() == kBreeding)};
    }
};

// The farmland. Finished copies come out while its panel is open.
class farmlandFunc : public CropFunc {
    static constexpr int kBreeding = 1, kPlanting = 2;
    int curSelected = kPlanting;

    // A plantSpeed of 50 turns 60 s into 30 s. At least 1 s remains, because isRunning() and
    // progressOfJob() divide by the period.
    int periodOf(const plant& sown) const { return std::max(1, toInt((1 - float(row().plantSpeed) / 100) * float(sown.produceTime))); }
    bool breeds() const { return record().selected == kBreeding; }
    bool isRunning() const override { return busy() && secondsOfJob() / periodOf(crop()) < record().ForgingNum; }
    std::string StateInfoText() const override { return !finished() ? "" : !busy() ? "空空如也的田地" : breeds() ? "育种中" : "农田种植中"; }
    void InitAction() override { showStage(busy() ? "_2" : ""); }
    void EventAfter(script_npc& npc) override { npc.startWork("jiaoshui", Alchemy); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji("jiaoshui"); }
    void UpdateProgress(int) override { drawSpirit(); }

    void FuncOpenEvent(Object& opened) override {
        curSelected = kPlanting;
        JobFunc::FuncOpenEvent(opened);
        Button& kind = partOf<Button>(opened, "type1");
        kind.visibleIf([self = Ref(this)] { return self && !self->busy(); }).onTap([this, &kind] {
            curSelected = curSelected == kPlanting ? kBreeding : kPlanting;
            kind.label = curSelected == kPlanting ? "改为育种" : "改为种植";
            listOffers();
        });
    }

    List<Offer> offers() const override {
        List<Offer> all = seedsInStore(curSelected == kBreeding);
        for (Offer& offer : all) {
            offer.seconds = periodOf(SD::plantDic.at(offer.id));
            offer.most = 99;
            offer.mastered = (curSelected == kBreeding ? skill().yuzhongDic : skill().zhongzhiDic).has(offer.id);
        }
        return all;
    }

    void start(const Offer& offer, int copies) override {
        if (!worker()) return showTips("请先指派居民");
        startJob({.product = offer.id, .copies = copies, .kind = curSelected, .materials = offer.materials, .confirmation = "种植任务配布成功"});
        InitAction();
    }

    void advance() override {
        if (!openPanel) return;
        const plant& sown = crop();
        // Seed and kind are read before the copies are taken: the last copy ends the job, which
        // sets ForgingID and selected to 0.
        const bool seeds = breeds();
        const int done = takeFinishedCopies(periodOf(sown));
        if (done < 1) return;
        dropYield(sown, seeds, done);
        teach(done * sown.ex);
        InitAction();
    }

    Progress progressOfJob() const override {
        // With a period of 30 s, 70 s gone and 5 copies, 2 are done and the third is 10 s old: 20
        // s and 2 further copies are left, and the bar stands at a third. At exactly 30 s `done`
        // is still 0, so the bar is seen full.
        const int period = periodOf(crop()), elapsed = secondsOfJob(), done = elapsed > period ? elapsed / period : 0, into = elapsed - done * period;
        return {breeds() ? "正在育种.." : "正在种植..", timeLeft(period - into) + copiesLeft(record().ForgingNum - done - 1), float(into) / float(period), yieldOf(crop(), breeds())};
    }
};

const Registered<plantFunc> field("plantFunc");
const Registered<farmlandFunc> farmland("farmlandFunc");

}  // namespace
