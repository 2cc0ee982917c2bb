/*
 * Choosing a tab turns its index into a kind, gathers the matching buildings from the model and
 * binds each to a row. From then on a row polls its building in frame(), so no building has to
 * report progress to the list. The set of rows is gathered anew just when a tab is chosen. Model
 * and last tab are kept in statics, which outlive the panel.
 */
#include "cave/works/JobFunc.h"

// The work overview: the buildings of one kind, and what each is doing. It changes nothing.

namespace {

// A row: one building.
struct UI_BuildWorkItem : Button {
    Ref<Object> Not_progressUI, progressUI;
    Ref<Image> BuildSprite;
    Ref<Text> BuildName, BuildNotProgressDes, BuildProgressDes, BuildProgressTip;
    Ref<Slider> BuildProgressSlider;
    Ref<GoodsRow> baseItemRoot, extraItemRoot;
    FIELDS_AFTER(Button, Not_progressUI, progressUI, BuildSprite, BuildName, BuildNotProgressDes, BuildProgressDes, BuildProgressTip,
                 BuildProgressSlider, baseItemRoot, extraItemRoot)
    Ref<JobFunc> cur_build;

    void SetBuildInfo(const Ref<JobFunc>& build) {
        cur_build = build;
        BuildSprite->setPicture(build->row().IconImage);
        BuildName->set(build->row().Name);
        onTap([this] { OnClickItem(); });
        UpdateProgress();
    }
    void OnClickItem() const {
        if (cur_build) cur_build->OpenPanelEvent();    // does nothing while it is being built
    }
    void frame() override { UpdateProgress(); }

    // Three cases: a finished building with a job shows its progress; a finished one without a job
    // shows the idle text plus any goods to collect; one still being built shows its own state
    // text. overview() is not asked for in the last case.
    void UpdateProgress() {
        if (!cur_build) return;
        const std::optional<JobFunc::Progress> job = cur_build->finished() ? cur_build->overview() : std::nullopt;
        progressUI->activate(job.has_value());
        Not_progressUI->activate(!job);
        job ? UpdateProgressUI(*job) : BuildNotProgressDes->set(cur_build->finished() ? "建筑空闲中" + whatWaits() : cur_build->StateInfoText());
    }
    std::string whatWaits() const {
        const std::string names = namesOf(cur_build->waiting());
        return names.empty() ? "" : "，待收取 " + names;
    }

    void UpdateProgressUI(const JobFunc::Progress& job) {
        BuildProgressTip->set(job.tip);
        BuildProgressDes->set(job.words);
        BuildProgressSlider->set(job.share);
        baseItemRoot->show(job.products);
        extraItemRoot->show(job.extras);
        nodeBelow(object(), "hourly").activate(!cur_build->row().speedDic.empty());
    }
};

// buildType: a works::Kind.
List<Ref<JobFunc>> buildingsOf(int buildType) {
    List<Ref<JobFunc>> all;
    // Buildings still under construction are included, so callers that need working ones test
    // finished() themselves.
    for (const auto& one : model().BuildTempList)
        if (one->row().Type2 == buildType) all.add(Ref(one->object().need<JobFunc>()));
    return all;
}

// The list of rows.
struct UI_BuildWorkInfo : Component {
    void SetAllItem(int buildType) {
        ListView& list = object().need<ListView>();
        list.rewind();
        list.fill<UI_BuildWorkItem>(buildingsOf(buildType), [](UI_BuildWorkItem& item, const Ref<JobFunc>& build) { item.SetBuildInfo(build); });
    }
};

struct UI_BuildWork : Component {
    // The position in this array is the tab's index, so its order has to match the tabs of the
    // bar.
    static constexpr int kTabs[] = {works::Field, works::LumberYard, works::Quarry, works::Furnace};  // without the canteen
    Ref<TabBar> tabs;
    Ref<UI_BuildWorkInfo> infoPanel;
    FIELDS(tabs, infoPanel)
    static inline int DefaultIndex = 0;                // the tab that was chosen last
    static inline Ref<ModelDongFu> visit;              // the visit in which it was chosen

    void shown() override {
        // A new model instance means a new visit, which opens on the first tab again; within one
        // visit the last choice is kept.
        if (visit != ModelDongFu::instance) visit = ModelDongFu::instance, DefaultIndex = 0;
        // The handler has to be in place before choose() below, since nothing else in shown()
        // fills the list.
        tabs->onChosen([this](int tab) { infoPanel->SetAllItem(kTabs[DefaultIndex = tab]); });
        for (int tab = 0; tab < int(std::size(kTabs)); ++tab)
            tabs->markIf(tab, [type = kTabs[tab]] {
                // The mark looks the buildings up anew at each call; `type` is captured by value
                // because the loop variable is gone by then.
                return std::ranges::any_of(buildingsOf(type), [](const auto& one) { return one->finished() && !one->waiting().empty(); });
            });
        tabs->choose(DefaultIndex);
    }
};

const Registered<UI_BuildWorkItem> rowEntry("UI_BuildWorkItem");
const Registered<UI_BuildWorkInfo> listEntry("UI_BuildWorkInfo");
const Registered<UI_BuildWork> entry("UI_BuildWork");

}  // namespace
