#include "cave/works/JobFunc.h"

// The work overview: the buildings of one kind, and what each is doing.

namespace {

struct UI_BuildWorkItem : Component {
    Ref<JobFunc> building;

    void frame() override {
        if (!building) return;
        const bool running = building->finished() && building->isRunning();
        const JobFunc::Progress job = running ? building->progressOfJob() : JobFunc::Progress{building->finished() ? "建筑空闲中" : "等待建设中"};
        partOf<Text>(object(), "BuildProgressTip").set(job.title);
        partOf<Text>(object(), "BuildProgressDes").set(job.words);
        partOf<Slider>(object(), "BuildProgressSlider").set(job.share);
        partOf<GoodsRow>(object(), "baseItemRoot").show(job.products);
    }
};

struct UI_BuildWork : Component {
    static inline int DefaultIndex = 0;                // the tab that was chosen last

    void made() override {
        TabBar& tabs = partOf<TabBar>(object(), "tabs");
        tabs.onChosen([this](int tab) { SetAllItem(DefaultIndex = tab); });
        tabs.choose(DefaultIndex);
    }

    void SetAllItem(int tab) {
        constexpr int kKinds[] = {5, 15, 16, 3};       // Type2 of fields, lumber yards, quarries and furnaces
        List<Ref<JobFunc>> buildings;
        for (const auto& one : model().BuildTempList)
            if (one->row().Type2 == kKinds[tab]) buildings.add(Ref(one->object().need<JobFunc>()));
        partOf<ListView>(object(), "list").fill<UI_BuildWorkItem>(buildings, [](UI_BuildWorkItem& item, const Ref<JobFunc>& building) {
            if (!building) return;
            item.building = building;
            partOf<Image>(item.object(), "BuildSprite").setPicture(building->row().IconImage);
            partOf<Text>(item.object(), "BuildName").set(building->row().Name);
            item.object().need<Button>().onTap([building] { if (building) building->OpenPanelEvent(); });
            item.frame();
        });
    }
};

const Registered<UI_BuildWorkItem> rowEntry("UI_BuildWorkItem");
const Registered<UI_BuildWork> entry("UI_BuildWork");

}  // namespace
