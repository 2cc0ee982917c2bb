/*
 * Shows how far a disciple is from her next level, lets her break through or take a pill, and
 * reveals what such a step has brought her. fresh puts her state on the widgets and starts her
 * practice; the texts and the slider that were given lambdas go on reading her afterwards.
 * breakThrough copies her, lets the rules in disciple change her, and gives both states to
 * showGrowth, which finds the news by comparing them. The copy must therefore be taken before the
 * change.
 */
#include "config/Items.h"
#include "config/Npc.h"
#include "core/AudioManager.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/DiscipleScreens.h"
#include "sect/techniques/TechniqueCells.h"

using std::to_string;

namespace {

// Never below 0: an endTime 61000 ms ahead gives 61, one in the past gives 0, and showPills then
// leaves the pill out.
int secondsLeft(const DanYaoEating& pill) { return std::max(0, toInt((pill.endTime - DatetimeHelper::GetUtcMilliseconds()) / 1000)); }

// A disciple's way to her next level.
struct npcBreakPanel : DisciplePanel {
    Ref<Figure> figure;
    Ref<Text> txtLv, txtExpNeed, txtGasSpeed;
    Ref<Slider> sliderExp;
    Ref<ListView> listDanYaoBuff;
    Ref<Button> btnAddDanYao, btnTuPo;
    FIELDS(figure, txtLv, txtExpNeed, txtGasSpeed, sliderExp, listDanYaoBuff, btnAddDanYao, btnTuPo)
    static void messages(auto&& on) { on("freshNpcInfo", &npcBreakPanel::fresh); }

    bool atTop() const { return thisNpc->lv >= npcCtrl::kTopLevel; }
    // Of the cultivation for the next level, from 0; above 1 when she has more.
    float share() const { return atTop() ? 1 : float(thisNpc->gas) / float(std::max<int64_t>(disciple::needOf(*thisNpc), 1)); }

    void fresh() override {
        const std::optional<float> speed = disciple::cultivationSpeed(*thisNpc);
        dressAs(*figure, *thisNpc);
        txtLv->set(realmNameOf(*thisNpc));
        txtGasSpeed->set(speed ? "修为+" + text::format(*speed, "#0.0") + "/分钟" : "无厢房无法修炼");
        txtExpNeed->shows([this] { return atTop() ? "已达最高境界" : Helper::progress(thisNpc->gas, disciple::needOf(*thisNpc)); });
        // Each reading covers 15% of the way left: from 0.2 towards 1 it goes to 0.32, then to
        // 0.422. The target is capped because share() passes 1 when she has more than she needs.
        sliderExp->shows([this] { return std::lerp(sliderExp->value, std::min(share(), 1.f), 0.15f); });  // glides there
        btnTuPo->visibleIf([this] { return disciple::canBreakThrough(*thisNpc); }).onTap([this] { breakThrough(); });
        btnAddDanYao->visibleIf([this] { return !disciple::canBreakThrough(*thisNpc); }).onTap([this] { showFood(thisNpc, object()); });
        showPills();
        // Comes before the test of speed, so that a disciple who has lost her speed stops
        // practising. The lambda below holds its own npc and stays with her whatever thisNpc
        // becomes.
        cancel("practice");
        if (speed) repeat("practice", 0, 1, [npc = thisNpc] { disciple::practise(*npc); });
    }

    void showPills() {
        List<DanYaoEating> working;
        for (const auto& [id, pill] : thisNpc->eating)
            if (secondsLeft(pill) > 0) working.add(pill);
        listDanYaoBuff->fill(working, [](Object& row, const DanYaoEating& pill) {
            partOf<Image>(row, "ImageIcon").setPicture(itemRow(pill.danYaoId).icon);
            partOf<Text>(row, "TextDanFangName").set(itemRow(pill.danYaoId).name);
            // pill is copied, since this text is still read when the local list working is gone.
            partOf<Text>(row, "TextDanFangNum").shows([pill] { return Helper::getFromShiAndFenAndMiao(secondsLeft(pill)); });
        });
    }

    void breakThrough() {
        const npcInfo before = *thisNpc;
        if (const std::string refusal = disciple::breakThrough(*thisNpc); !refusal.empty()) return showTips(refusal);
        AudioManager::PlayUISound("breakA");
        fresh();
        // A new level within the same realm gets only the sound and fresh figures.
        if (realmOf(thisNpc->lv) > realmOf(before.lv)) showGrowth(before, *thisNpc);
    }
};

const Registered<npcBreakPanel> entry("npcBreakPanel");

}  // namespace

void showBreakthrough(const Shared<npcInfo>& npc, Object& card) { openScreen("npcBreakPanel")->need<npcBreakPanel>().Init(npc, card); }

void showGrowth(const npcInfo& before, const npcInfo& now) {
    const bool rose = now.lv > before.lv;
    Reveal reveal{.title = rose ? "突破成功" : "领悟神通", .quality = 5, .caption = now.name + " · " + realmNameOf(now)};
    const List<int> traits = now.listNitianGaiMing.value_or(List<int>());
    // A missing list counts as empty. Only the last trait gets a tile: a list grown from 1 to 3
    // still shows one.
    if (traits.size() > before.listNitianGaiMing.value_or(List<int>()).size()) {
        const npc_buff& trait = SD::npc_buff_dic.at(traits.back());
        reveal.tiles.add({.icon = itemRow(disciple::kFateItem).icon, .quality = frameOfGrade(trait.value), .name = trait.name});
    }
    for (const auto& [id, quality] : now.dicShenTong)
        if (!hasXinFa(before, id)) reveal.tiles.add({.icon = SD::npcShenTong_Dic.at(id).icon, .quality = frameOfGrade(quality), .name = SD::npcShenTong_Dic.at(id).name});
    if (rose) reveal.numbers = {{"气血", disciple::hitPoints(before), disciple::hitPoints(now)}};
    // Food that only added to gas changes neither level nor arts, so nothing is revealed.
    if (rose || !reveal.tiles.empty()) showReveal(std::move(reveal));
}
