#include "cave/map/script_npc.h"
#include "cave/works/JobFunc.h"
#include "core/pure/ArrayHelper.h"
#include "engine/object/Time.h"

// The field, which is sown and watered by hand, and the farmland, which grows batches by the wall clock.

using std::to_string;
using works::kBreeding, works::kMature;

namespace {

// What field and farmland share.
class CropFunc : public RecipeFunc {
protected:
    const plant& crop() const { return SD::plantDic.at(record().ForgingID); }
    const char* nothingChosen() const override { return "请先选择需要播种的种子"; }
    std::string headline(const Offer& offer) const override { return "种植 " + to_string(offer.materials.get(offer.id, 1)) + " " + offer.name; }
    std::string wordsOfNeed(int item, int count) const override { return "消耗 " + to_string(count) + "　库存 " + to_string(model().stock(item)); }
    void callWorker() override { CallOwenNpcHere(build(), true); }  // the tip names her, unlike in other workshops
    void InitAction() override { RefreshPic(); }
    virtual const char* stageOfPicture() const = 0;    // what the picture's name ends with
    void RefreshPic() { build().pic->picture = Picture(row().BuildPic + stageOfPicture()); }

    void showPicture(const Object& panel) const {
        for (Object* node : {&nodeBelow(panel, "centrepiece"), &nodeBelow(nodeBelow(panel, "buildPreview"), "icon")})
            node->need<Image>().setPicture(build().pic->picture.name());
    }

    List<Offer> seedsInStore(works::Crop kind) const {
        List<Offer> all;
        for (const auto& [id, sown] : SD::plantDic) {
            const cave::Goods yield = works::yieldOf(sown, kind), seeds = pairsOf(sown.materialsRequired);
            if (model().stock(id) < 1 || yield.empty()) continue;
            all.add({.id = id, .icon = itemRow(yield.keys()[0]).icon, .name = itemRow(id).name, .desc = sown.desc, .gain = "收获 " + namesOf(yield),
                     .materials = seeds, .most = 1, .refusal = model().GetLackMat(seeds).empty() ? "" : "种子库存不足"});
        }
        return all;
    }

    // Pays spirit for a tick of work from the first array in reach that holds more than that, and tells how many times that tick
    // then counts.
    float drawSpirit() {
        const float price = float(row().LingqiDecreaseNum);
        if (price <= 0) return 1;
        for (const auto& array : model().BuildTempList) {
            if (!array->finished() || !array->feeds(build()) || array->ProgressNum() <= price) continue;
            array->buildAttribute->_progressNum -= price;  // the record itself, as the array looks the same after it
            return float(row().Gain);
        }
        return 1;
    }
};

// The field. Its phases: 0 is sown, 2 and 4 are watered and 7 bred, all by a worker; in 1, 3 and 5 the crop grows by itself,
// while the cave is open; in 6 it is ripe, and the player chooses between its fruit and its seeds.
class plantFunc : public CropFunc {
    static constexpr int kAwaitsChoice = 10000;        // value of plantSelectType
    float NaturalGrowthCount = 0;                      // s towards the next natural tick
    Ref<Object> sawItRipen;                            // the panel, if open as phase 5 began: until it is closed it shows the crop to come

    int phase() const { return record().PlantPhase; }
    bool growsAlone() const { return phase() % 2 == 1 && phase() < kMature; }
    bool wantsWorker() const override { return busy() && !growsAlone() && phase() != kMature; }
    const char* needsWorker() const override { return nullptr; }
    cave::Goods waiting() const override { return phase() == kMature ? works::yieldOf(crop(), works::Planting) : cave::Goods{}; }
    List<Offer> offers() const override { return seedsInStore(works::Planting); }
    const char* stageOfPicture() const override { return phase() < 2 ? "" : phase() < 4 ? "_2" : phase() < kMature ? "_3" : "_4"; }
    void EventAfter(script_npc& npc) override { npc.startWork(phase() == 0 ? "zhongtian" : "jiaoshui", Alchemy); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji(phase() == 0 ? "bozhong" : "jiaoshui"); }

    std::string StateInfoText() const override {
        if (!finished()) return "";
        if (!busy()) return "空空如也的田地";
        if (growsAlone()) return "作物正在自然生长着";
        if (phase() == kMature) return PartnerList.empty() ? "作物已经成熟" : "收获中";
        if (phase() == 0) return "播种中";
        if (phase() == kBreeding) return "育种中";
        return PartnerList.empty() ? "需要灌溉" : "灌溉中";
    }

    void FuncOpenEvent(Object& opened) override {
        CropFunc::FuncOpenEvent(opened);
        const auto ifMature = [self = Ref(this)](void (plantFunc::*act)()) {
            return [self, act] { if (self && self->phase() == kMature) (self.get()->*act)(); };
        };
        partOf<Button>(opened, "btn1").onTap(ifMature(&plantFunc::harvest));
        partOf<Button>(opened, "btn2").onTap(ifMature(&plantFunc::breed));
        partOf<Button>(opened, "btn3").onTap([ifMature] { showConfimPanel("  销毁将损失之前的材料，确定放弃吗？", ifMature(&plantFunc::clear)); });
        freshProgressUI(opened);
    }

    void start(const Offer& offer, int) override {
        if (busy() || !model().take(offer.materials)) return;
        record().ForgingID = offer.id, record().ForgingNum = 1, record().naturaProgressNum = 0;
        NaturalGrowthCount = 0;
        choosing = false;
        setMaxProgressNum(float(crop().produceTime));
        ChangePlantPhase(0);
        callWorker();
        confirmSoon("种植任务配布成功");
    }

    void ChangePlantPhase(int next) {
        record().PlantPhase = next;
        record().plantSelectType = next == kMature ? kAwaitsChoice : next == kBreeding ? 1 : 0;  // only for the save
        sawItRipen = next == kMature - 1 ? openPanel : nullptr;
        setProgressNum(0);
        RefreshPic();
        if (!wantsWorker()) releasePartners();
        // For the sowing, start() calls her.
        else if (next > 0) after(1, [this] { if (wantsWorker() && PartnerList.empty()) CallOwenNpcHere(build(), false); });
        model().SavePlayerData();
    }

    void clear() {
        record().ForgingID = record().ForgingNum = 0;
        ChangePlantPhase(0);
    }
    void harvest() { harvested(works::harvestOf(crop(), works::Planting, 1)), clear(); }
    void breed() { crop().result2.empty() ? showTips("变异种子无法继续育种") : ChangePlantPhase(kBreeding); }

    void UpdateProgress(int num) override {
        if (!wantsWorker()) return;
        setProgressNum(ProgressNum() + float(num) * drawSpirit());
        if (FillAmount() < 1) return;
        if (phase() != kBreeding) return ChangePlantPhase(phase() + 1);
        harvested(works::harvestOf(crop(), works::Breeding, 1));
        clear();
    }

    // How far the crop has grown in phase 1, 3 or 5; 1 is all the way. Its time runs on during the watering.
    float naturalShare() const {
        const int naturaStep[] = {crop().growTime1, crop().growTime2, crop().growTime3};
        float grown = record().naturaProgressNum;      // s since the sowing was done
        for (int stage = 0; stage < phase() / 2; ++stage) grown -= float(naturaStep[stage]);
        return grown / float(std::max(1, naturaStep[phase() / 2]));
    }

    float shareOfPhase() const { return phase() == kMature ? 1 : growsAlone() ? naturalShare() : FillAmount(); }

    // Counts seconds from the end of the sowing on. What a frame brings beyond a whole one is dropped.
    void advance() override {
        if (phase() < 1 || (NaturalGrowthCount += Time::delta()) <= 1) return;
        NaturalGrowthCount = 0;
        ++record().naturaProgressNum;
        if (growsAlone() && naturalShare() >= 1) ChangePlantPhase(phase() + 1);
    }

    const char* viewNow() const {
        if (phase() == kMature) return "selectPlantType";
        if (sawItRipen) return "receiveItem";
        if (busy()) return "curForge";
        return choosing ? "selectNumPanel" : "selectForge";
    }

    void freshProgressUI(const Object& panel) override {
        showView(panel, viewNow());
        showPicture(panel);
        if (!busy()) return;
        const cave::Goods fruit = works::yieldOf(crop(), works::Planting), seeds = works::yieldOf(crop(), works::Breeding);
        showProgress(panel, phase() == kBreeding ? "培育种子中" : StateInfoText(), wantsWorker() && !worker() ? "请先指派居民" : crop().name, shareOfPhase());
        partOf<GoodsRow>(panel, "forgingMats").show(pairsOf(crop().materialsRequired));
        partOf<GoodsRow>(panel, "forgingItem").show(phase() == kBreeding ? seeds : fruit);
        for (const char* row : {"cropItem", "gotItem"}) partOf<GoodsRow>(panel, row).show(fruit);
        partOf<Text>(panel, "gotName").set(crop().name + " 即将成熟");
        partOf<GoodsRow>(panel, "zhongziItem").show(seeds);
        partOf<Text>(panel, "cropName").set(namesOf(fruit));
        partOf<Text>(panel, "seedName").set(seeds.empty() ? "变异种子无法继续育种" : namesOf(seeds));
    }

    std::optional<Progress> overview() const override {
        if (!busy()) return {};
        const works::Crop grown = phase() == kBreeding ? works::Breeding : works::Planting;
        return Progress{grown == works::Breeding ? "正在育种.." : "正在种植..", StateInfoText(), shareOfPhase(), works::yieldOf(crop(), grown)};
    }
};

// The farmland. It grows by the clock alone. Finished copies come out only while its panel is open, and the worker's ticks have no
// effect, though they pay spirit if its row asks for any.
class plantFuncEx : public CropFunc {
    works::Crop curSelected = works::Planting;         // what the list is for; the job's own is kind()

    works::Crop kind() const { return record().selected == works::Breeding ? works::Breeding : works::Planting; }
    int periodOf(const plant& sown) const { return works::shortened(sown.produceTime, row().plantSpeed); }
    const char* needsWorker() const override { return "请先指派居民"; }
    const char* stageOfPicture() const override { return busy() ? "_2" : ""; }
    void EventAfter(script_npc& npc) override { npc.startWork("jiaoshui", Alchemy); }
    void ShowEmoji(script_npc& npc) override { npc.NewEmoji("jiaoshui"); }
    void UpdateProgress(int) override { drawSpirit(); }

    std::string StateInfoText() const override {
        if (!finished()) return "";
        if (!busy()) return "空空如也的田地";
        return kind() == works::Breeding ? "育种中" : "农田种植中";
    }

    cave::Goods waiting() const override {
        const int ripe = busy() ? std::min(works::runOf(secondsOfJob(), periodOf(crop())).finished, record().ForgingNum) : 0;
        return ripe > 0 ? works::times(works::yieldOf(crop(), kind()), ripe) : cave::Goods{};
    }

    void FuncOpenEvent(Object& opened) override {
        CropFunc::FuncOpenEvent(opened);
        for (const works::Crop wanted : {works::Breeding, works::Planting})
            partOf<Button>(opened, "type" + to_string(wanted)).onTap([this, wanted] { curSelected = wanted, openList(); });
        freshProgressUI(opened);
    }

    List<Offer> offers() const override {
        List<Offer> all = seedsInStore(curSelected);
        // What the worker can plant comes first, also among the seeds to breed.
        ArrayHelper::OrderBy(all, [this](const Offer& offer) { return !skill().zhongzhiDic.has(offer.id); });
        for (Offer& offer : all) {
            std::ranges::replace(offer.desc, '|', ' '); // which may part the text in the table
            offer.seconds = periodOf(SD::plantDic.at(offer.id));
            offer.most = works::kMostSown;
            offer.faster = row().plantSpeed != 0;
            offer.gate = curSelected == works::Breeding ? &npcwork::yuzhongDic : &npcwork::zhongzhiDic;
        }
        return all;
    }

    void start(const Offer& offer, int copies) override {
        if (!startJob({.product = offer.id, .copies = copies, .kind = curSelected, .materials = offer.materials, .confirmation = "种植任务配布成功"})) return;
        for (const auto [item, count] : offer.materials) showTips("消耗了" + itemRow(item).name + " * " + to_string(count * copies));
        choosing = false;                              // the panel stays open, as copies come out only while it is
        RefreshPic();
    }

    void advance() override {
        if (!openPanel) return;
        const plant& sown = crop();
        const works::Crop grown = kind();
        const int done = takeFinishedCopies(periodOf(sown));
        if (done < 1) return;
        harvested(works::harvestOf(sown, grown, done));
        teach(done * sown.ex);
        RefreshPic();
    }

    void freshProgressUI(const Object& panel) override {
        showView(panel, busy() ? "curForge" : choosing ? "selectNumPanel" : "selectForge");
        showPicture(panel);
        if (!busy()) return;
        const int period = periodOf(crop());
        // The copies left are those behind the one that grows. The canteen's count takes in the one that cooks.
        showProgress(panel, (kind() == works::Breeding ? "育种中 剩余" : "作物成长中 剩余") + to_string(record().ForgingNum - 1) + "份",
                     "预计需要时间 " + clock(period - secondsOfJob()), float(secondsOfJob()) / float(period));
        partOf<GoodsRow>(panel, "forgingMats").show(pairsOf(crop().materialsRequired));
        partOf<GoodsRow>(panel, "forgingItem").show(works::yieldOf(crop(), kind()));
    }

    std::optional<Progress> overview() const override {
        const int period = busy() ? periodOf(crop()) : 1;
        if (!busy() || secondsOfJob() / period >= record().ForgingNum) return {};  // all is ripe, and comes out when the panel opens
        const works::Run run = works::runOf(secondsOfJob(), period);
        return Progress{kind() == works::Breeding ? "正在育种.." : "正在种植..", timeLeft(period - run.into) + copiesLeft(record().ForgingNum - run.finished - 1),
                        float(run.into) / float(period), works::yieldOf(crop(), kind())};
    }
};

const Registered<plantFunc> field("plantFunc");
const Registered<plantFuncEx> farmland("plantFuncEx");

}  // namespace
