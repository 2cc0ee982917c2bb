#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "engine/base/Clock.h"

static const Registered<BuildingFunc> entry("BuildingFunc");

script_npc* BuildingFunc::worker() const { return model().getInsideNpc(record().npcOnlyid); }

Basefunc::Answer BuildingFunc::CooperRequire(const script_npc& npc) const { return finished() && npc.isPlayer() ? OpensPanel : Refuses; }

void BuildingFunc::OpenPanelEvent() {
    if (!finished()) return;
    if (panel.empty()) return showTips("此处尚未开放");
    Object& opened = openCavePanel(panel);
    openPanel = opened;
    opened.need<Window>().title = row().Name;
    if (const Object* preview = opened.findBelow("buildPreview")) {
        partOf<Image>(*preview, "icon").setPicture(build().pic->picture.name());
        partOf<Text>(*preview, "desc").set(row().Name);
    }
    if (auto* staff = opened.getBelow<renZhiRander>()) staff->building = this;
    FuncOpenEvent(opened);
    Object* rule = opened.findBelow("ButtonRule");
    if (!rule || !rule->active()) return;
    const int subject = row().Type2 == 11 ? 1 : row().Type2 == 16 ? 15 : row().Type2;  // warehouses share their help, and the yards
    rule->need<Button>().onTap([subject] { OnClickTip(subject); });
    if (!model().data.tipDic.has(subject)) model().data.tipDic.set(subject, true), OnClickTip(subject);
}

void BuildingFunc::FuncCloseEvent() {
    if (openPanel) closeCavePanel(*openPanel);
}

bool BuildingFunc::admits(const script_npc& npc) const {
    const NpcAttribute& own = *npc.npcAttribute;
    const bool assigned = own.onlyId == record().npcOnlyid && own.owerBuildId == record().SignatureCode && own.workType == WORKTYPE::SHENCHAN;
    return finished() && assigned && !isFull() && npc.isFreeFor(WORKTYPE::SHENCHAN, WorkId);
}

bool BuildingFunc::startJob(const Job& job) {
    const auto refuse = [](const char* why) { return showTips(why), false; };
    if (record().selected != 0) return refuse("工作中");
    if (!worker()) return refuse("请指派修士或者凡人");
    if (!job.mastered) return refuse("熟练度不够");
    if (model().getNutritiveValue() < job.satiety) return refuse("当前洞府饱食度不足");
    if (job.copies < 1 || !model().take(job.materials, job.copies)) return refuse("材料不足");
    if (job.satiety > 0) model().addNutritiveValue(-job.satiety);
    BuildAttribute& own = record();
    own.ForgingID = job.product, own.ForgingNum = job.copies, own.selected = job.kind;
    own.startTime = LocalTime::now();
    own.MaxProgressNum = job.seconds;
    own.naturaProgressNum = float(job.satiety);
    CallAllNpcHere(object(), true);
    if (!job.confirmation.empty()) showTips(job.confirmation);
    model().SavePlayerData();
    return true;
}

void BuildingFunc::endJob() {
    record().ForgingID = record().ForgingNum = record().selected = 0;
    releasePartners();
    model().SavePlayerData();
}

int BuildingFunc::secondsOfJob() const { return std::max(0, toInt((Clock::utcNow() - record().startTime.utc()) / 1000)); }
