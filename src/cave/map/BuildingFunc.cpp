/*
 * Opens and closes the panel of a finished building and decides who may work there. Opening fills
 * the common parts first, then lets the derived class add its own through FuncOpenEvent, and last
 * sees to the help.
 */
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "cave/works/WorkRules.h"
#include "engine/base/Clock.h"

static const Registered<BuildingFunc> entry("BuildingFunc");

script_npc* BuildingFunc::worker() const { return model().getInsideNpc(record().npcOnlyid); }

Basefunc::Answer BuildingFunc::CooperRequire(const script_npc& npc) const { return finished() && npc.isPlayer() ? OpensPanel : Refuses; }

void BuildingFunc::OpenPanelEvent() {
    if (!finished()) return;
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
    // Looked at after FuncOpenEvent, so a derived class can still switch the button off, and with
    // it the help that opens by itself.
    if (!rule || !rule->active()) return;
    // The hall and the warehouses share their help, and so do both yards.
    const int kind = row().Type2, subject = kind == works::Warehouse ? works::Hall : kind == works::Quarry ? works::LumberYard : kind;
    rule->need<Button>().onTap([subject] { OnClickTip(subject); });
    // The first opening shows the help unasked, once for each subject: whoever saw it at the hall
    // is not shown it again at a warehouse.
    if (!model().data.tipDic.has(subject)) model().data.tipDic.set(subject, true), OnClickTip(subject);
}

void BuildingFunc::FuncCloseEvent() {
    if (openPanel) closeCavePanel(*openPanel);
}

bool BuildingFunc::admits(const script_npc& npc) const {
    const NpcAttribute& own = *npc.npcAttribute;
    // Both sides must agree: the building names her, she names the building, and her job is still
    // SHENCHAN.
    const bool assigned = own.onlyId == record().npcOnlyid && own.owerBuildId == record().SignatureCode && own.workType == WORKTYPE::SHENCHAN;
    return finished() && assigned && !isFull() && npc.isFreeFor(WORKTYPE::SHENCHAN, WorkId);
}

// A start that lies ahead of the clock, as after the clock was set back, counts as 0.
int BuildingFunc::secondsOfJob() const { return std::max(0, toInt((Clock::utcNow() - record().startTime.utc()) / 1000)); }
