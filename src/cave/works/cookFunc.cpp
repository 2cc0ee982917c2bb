#include "cave/rules/GuideTask.h"
#include "cave/works/JobFunc.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Global.h"

using std::to_string;

namespace {

// The canteen: portions are cooked by the wall clock, and each finished one adds its satiety.
class cookFunc : public RecipeFunc {
    bool isContinuous = true, isAutoSelect = true;     // two switches of its panel; nothing depends on them

    const Item& recipe() const { return itemRow(record().ForgingID); }
    void made() override { WorkId = Cooking; }
    std::string StateInfoText() const override { return !finished() ? "" : busy() ? "烹制食物中..." : "闲置中..."; }
    const char* nothingChosen() const override { return "请选择食谱"; }
    // With room for one portion at most, it says so in place of the dish's name. One can always be cooked: what is too much is lost.
    std::string headline(const Offer& offer) const override {
        if (offer.most < 1) return "饱食度将满，多出的会浪费";
        return offer.most < 2 ? "饱食度只容得下一份 +" + to_string(itemRow(offer.id).funcNum) : offer.name + " 饱食度 +" + to_string(itemRow(offer.id).funcNum);
    }

    void FuncOpenEvent(Object& opened) override {
        RecipeFunc::FuncOpenEvent(opened);
        partOf<Button>(opened, "changeRecipe").onTap([this] { openList(); });
        partOf<Button>(opened, "isAutoSelect").onTap([this] { isAutoSelect = !isAutoSelect; });
        partOf<Button>(opened, "isContinuous").onTap([this] { isContinuous = !isContinuous; });
        freshProgressUI(opened);
    }

    static std::string refusalOf(const Item& recipe) {
        if (model().IsExceedStoreLimit(recipe.id, 0, true)) return "仓库不存在或者堆叠已达上限";  // though no dish is stored
        for (const auto [item, count] : model().GetLackMat(recipe.MaterialsRequiredDic)) return "材料缺失：" + itemRow(item).name + "  数量：" + to_string(count) + "份";
        return {};
    }

    // Dishes that can be cooked now come first, the most filling on top; then the rest, those that the worker knows first.
    List<Offer> offers() const override {
        List<int> ids = model().getItemShipu();
        // The least filling first: below, each that can be cooked goes in front of all before it.
        ArrayHelper::OrderBy(ids, [this](int id) { return std::pair(!skill().shipuDic.has(id), itemRow(id).funcNum); });
        // A dish that replaces the one being cooked also gets the room which that would fill.
        const int room = model().getLeftNutritiveValue() + (busy() ? recipe().funcNum * record().ForgingNum : 0);
        List<Offer> all;
        for (const int id : ids) {
            const Item& dish = itemRow(id);
            const Offer offer{.id = id, .icon = itemRow(dish.ResultDic.keys()[0]).icon, .name = dish.name, .desc = dish.desc,
                              .gain = "饱食度+ " + to_string(dish.funcNum), .materials = dish.MaterialsRequiredDic, .seconds = dish.produceTime,
                              .most = room / dish.funcNum, .gate = &npcwork::shipuDic, .refusal = refusalOf(dish)};
            all.insert(mastered(offer) && offer.refusal.empty() ? all.begin() : all.end(), offer);
        }
        return all;
    }

    void start(const Offer& offer, int copies) override {
        if (!busy()) return cook(offer, copies);
        showConfimPanel("更换食谱后，还没做完的份数不予返还，确定吗？", [self = Ref(this), offer, copies] {
            if (!self) return;
            // Checked before the old job is given up; startJob() checks it only afterwards.
            if (!self->worker()) return showTips(self->needsWorker());
            if (!model().GetLackMat(works::times(offer.materials, copies)).empty()) return showTips("材料不足");
            self->endJob();
            self->cook(offer, copies);
        });
    }

    void cook(const Offer& offer, int copies) {
        if (!startJob({.product = offer.id, .copies = copies, .materials = offer.materials, .confirmation = "烹饪任务配布成功"})) return;
        int spared = 0;                                // copies whose materials come back
        for (int i = 0; i < copies; ++i) spared += Global::RDInt(1, 100) <= skill().rateBackMat1;
        if (spared > 0) model().ResourceChange(offer.materials, true, spared), showTips("返还材料数量：" + to_string(spared));
        choosing = false;
        FuncCloseEvent();
    }

    void advance() override {
        const Item& dish = recipe();
        const int done = takeFinishedCopies(dish.produceTime);
        if (done < 1) return;
        model().addNutritiveValue(done * dish.funcNum);
        cave::reportTask(cave::kCookingTask);
    }

    void freshProgressUI(const Object& panel) override {
        showView(panel, choosing ? "selectNumPanel" : busy() ? "curForge" : "selectForge");
        partOf<Text>(panel, "idleNote").set("洞府饱食度 " + to_string(model().getNutritiveValue()) + "/" + to_string(model().getMaxNutritiveValue()));
        partOf<Button>(panel, "isAutoSelect").label = isAutoSelect ? "自动选择：开启" : "自动选择：关闭";
        partOf<Button>(panel, "isContinuous").label = isContinuous ? "连续烹饪：开启" : "连续烹饪：关闭";
        if (!busy()) return;
        showProgress(panel, recipe().name + " 剩余" + to_string(record().ForgingNum) + "份", "预计需要时间 " + clock(recipe().produceTime - secondsOfJob()),
                     float(secondsOfJob()) / float(recipe().produceTime));
        partOf<GoodsRow>(panel, "forgingMats").show(recipe().MaterialsRequiredDic);
        partOf<GoodsRow>(panel, "forgingItem").show(recipe().ResultDic);
    }
};

const Registered<cookFunc> entry("cookFunc");

}  // namespace
