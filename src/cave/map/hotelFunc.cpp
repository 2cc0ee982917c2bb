/*
 * Gives residents a home, lets them sleep there and fills the panel in which homes are assigned. A
 * guest room keeps its one owner in npcOnlyid, any other house keeps a list in HotelOwners, and
 * each owner's own record names the building in HotelSignId. Both sides must agree, so a move goes
 * through house(), which writes them together and saves. In the panel, a tap leads from the beds
 * to chooseOwner(), on to house() and back to a fresh list of beds.
 */
#include "cave/map/hotelFunc.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "sect/disciples/Life.h"
#include "sect/screens/DiscipleCells.h"

using std::to_string;

static const Registered<hotelFunc> entry("hotelFunc");

void hotelFunc::InitAction() {
    record().OwnerNumLimit = OwnerNumLimit;            // only for the save
    // A second is a minute of the cave's calendar, so a guest practises once in each such minute.
    if (isGuestRoom()) repeat("cultivate", 1, 1, [this] { cultivate(); });
}

List<Ref<script_npc>> hotelFunc::owners() const {
    List<Ref<script_npc>> all;
    // An id for which getInsideNpc finds nobody is skipped, so the result has no null and may be
    // shorter than the record.
    for (const int id : isGuestRoom() ? List<int>{record().npcOnlyid} : record().HotelOwners)
        if (script_npc* npc = model().getInsideNpc(id)) all.add(npc);
    return all;
}

// A free bed is needed here, whereas house() lets a newcomer replace the owner of a guest room.
bool hotelFunc::hasBedFor(const script_npc& npc) const {
    return owners().count() < OwnerNumLimit && (!isGuestRoom() || npc.npcAttribute->NpcType == cave::kCultivator);
}

// Returns the refusal, or an empty text on success. The limit is tested before anything changes,
// so a refused resident keeps the old home. With a limit of 4, three owners leave room and four do
// not.
std::string hotelFunc::house(script_npc& npc) {
    if (!isGuestRoom() && owners().count() >= OwnerNumLimit) return "只能选择四位凡人或者修士入住";
    if (isGuestRoom() && worker()) worker()->leaveHome();
    // The old homes are given up before the new ids are written, so that leaving cannot undo the
    // new entry.
    npc.leaveHome();
    if (isGuestRoom()) record().npcOnlyid = npc.npcAttribute->onlyId;
    else record().HotelOwners.add(npc.npcAttribute->onlyId);
    npc.npcAttribute->HotelSignId = record().SignatureCode;
    model().SavePlayerData();
    return {};
}

void hotelFunc::ShowEmoji(script_npc& npc) { npc.NewEmoji("shuimian"); }

void hotelFunc::EventAfter(script_npc& npc) {
    npc.npcAttribute->isSleeping = true;
    npc.showBody(false);
}

std::string hotelFunc::StateInfoText() const {
    if (!isGuestRoom()) return "民房已有" + to_string(owners().count()) + "位住客";
    return worker() ? "厢房主人：" + worker()->npcAttribute->Name : "厢房目前无人入住";
}

void hotelFunc::cultivate() {
    // Without an owner, or without a disciple behind the owner, nothing happens. Whether she is in
    // the room just now is not asked.
    if (const Shared<npcInfo> guest = worker() ? worker()->disciple() : nullptr) disciple::practise(*guest);
}

// ---- Its panel ---------------------------------------------------------------------------------------------------------

static void showLodger(Object& cell, const script_npc& npc) {
    const int favour = npc.disciple()->haogan;
    // The limits themselves are still neutral: 100 and -100 give _1, 101 gives _2 and -101 gives
    // _3.
    partOf<Image>(cell, "back").setPicture(favour < -100 ? "img_npc_head_bg_3" : favour > 100 ? "img_npc_head_bg_2" : "img_npc_head_bg_1");
    partOf<Image>(cell, "head").setPicture(npc.head());
    partOf<Text>(cell, "name").set(npc.npcAttribute->Name);
}

// The beds of the panel, with those who have them.
static void showFanRenList(const hotelFunc& home, Object& panel) {
    partOf<Button>(panel, "Button_SelectNpc").label = home.record().npcOnlyid > 0 ? "更换居住者" : "选择居住者";
    List<Ref<script_npc>> beds = home.owners();
    // Fills up with null entries, which become the vacant beds: two owners and a limit of 4 give
    // two cells with a figure and two without.
    beds.resize(size_t(home.OwnerNumLimit));
    fillList(nodeBelow(panel, "panel1"), "HotelCurHeadIcon", beds, [&panel](Object& cell, const Ref<script_npc>& npc) {
        nodeBelow(cell, "head").activate(bool(npc));
        nodeBelow(cell, "vacant").activate(!npc);
        if (npc) showLodger(cell, *npc);
        else partOf<Text>(cell, "name").set("空床");
        // These functions run after this one has returned, so each keeps its own copy of the Ref
        // and tests it again.
        partOf<Text>(cell, "status").shows([npc] { return npc ? npc->getNpcStatus() : ""; });
        partOf<Image>(cell, "sleep").visibleIf([npc] { return npc && npc->isSleeping(); });
        cell.need<Button>().onTap([npc, &panel] {
            if (npc) showNpcInfo(npc->disciple(), &panel);
            else partOf<Button>(panel, "Button_SelectNpc").tap();
        });
    });
}

static void chooseOwner(const Ref<hotelFunc>& home, const Ref<Object>& panel) {
    Object& chooser = openCavePanel("hotelSelectNPCPanelPrefab");
    List<Ref<script_npc>> candidates = model().NpcTempList;
    // house() does not check this rule, so the choice must be narrowed here.
    std::erase_if(candidates, [&](const auto& npc) { return home->isGuestRoom() && npc->npcAttribute->NpcType != cave::kCultivator; });
    nodeBelow(chooser, "preview").activate(!candidates.empty());
    const float besideList = candidates.empty() ? 32 : 464;  // what an empty one says stands in the middle
    areaOf(nodeBelow(chooser, "list")).stretch(32, 32, besideList, 60);
    const auto show = [home](Object& cell, const Ref<script_npc>& npc) {
        if (!npc) return;
        showLodger(cell, *npc);
        nodeBelow(cell, "flag").activate(npc->home());
        partOf<Text>(cell, "flagWords").set(home == npc->home() ? "住此处" : "有住处");
    };
    ListView& list = partOf<ListView>(chooser, "list");
    list.fill(candidates, show, [home, panel, &chooser](const Ref<script_npc>& npc) {
        if (!npc) return;
        Button& move = partOf<Button>(chooser, "btnConfirm");
        const bool livesHere = npc->home() == home;
        move.label = livesHere ? "已住此处" : "入住";
        move.pressable = !livesHere;
        const npcInfo& disciple = *npc->disciple();
        Figure& figure = partOf<Figure>(chooser, "ImageNpc");
        figure.figure = npc->npcAnime->figure, figure.skin = npc->npcAnime->skin;
        figure.play("stand");
        partOf<Text>(chooser, "txtWho").set(disciple.name + " · " + realmNameOf(disciple));
        partOf<Image>(chooser, "heart").setPicture(favourBadge(disciple));
        partOf<Text>(chooser, "ImageHaoGan").set("好感 " + to_string(disciple.haogan));
        move.onTap([=, &chooser] {
            // A refusal leaves the chooser open for another choice.
            if (const std::string refusal = home->house(*npc); !refusal.empty()) return showTips(refusal);
            showTips("入住成功");
            // The panel beneath may be gone by now, hence the test.
            if (panel) showFanRenList(*home, *panel);
            chooser.destroy();
        });
    });
    // The first candidate without a home is chosen in advance; if the first two have one, that is
    // index 2. When all are housed, nobody is chosen here.
    const auto homeless = std::ranges::find_if(candidates, [](const auto& npc) { return !npc->home(); });
    if (homeless != candidates.end()) list.choose(int(homeless - candidates.begin()));
}

void hotelFunc::FuncOpenEvent(Object& opened) {
    partOf<Text>(opened, "buildDesc").set(isGuestRoom()
        ? "虚荒商会的制式洞府产品，可供一位修士居住的厢房，可供修士修炼与恢复灵气，每小时恢复6点。"
        : "虚荒商会的制式洞府产品，最基础的住所，最多能够容纳四位居民，使其能够通过睡眠恢复精力值，但不能修炼或恢复灵气，每小时恢复6点。");
    partOf<Button>(opened, "Button_SelectNpc").onTap([this] { chooseOwner(this, openPanel); });
    // Later changes among the residents rebuild the beds; the direct call below fills them the
    // first time.
    model().residentsListed.listen(opened, "owners", [this, &opened] { showFanRenList(*this, opened); });
    showFanRenList(*this, opened);
}
