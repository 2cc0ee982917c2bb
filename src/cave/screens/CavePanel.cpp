/*
 * Opens and closes the cave's panels, shows its tips and questions, and lets residents be assigned
 * to buildings. While the cave is loaded, ViewDongFu::instance queues the tips, and the hooks set
 * in `features` lead the common calls for tips and questions to it and to the panel layer. A
 * staffing row opens a chooser, whose cards write the assignment into both the building's record
 * and the resident's, then save. Resident cards and the heads on the bounty board are filled here
 * from the same attributes.
 */
#include "cave/screens/CavePanel.h"
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "config/C.h"
#include "core/widgets/Features.h"
#include "engine/base/Clock.h"
#include "engine/object/Tween.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include <utility>

using std::to_string;

static Object& panelLayer() { return *Ref(Object::findInScene("Canvas/uiPre")); }  // a Ref, as that throws outside the cave

Object& openCavePanel(std::string_view name) {
    if (Object* last = panelLayer().find(name)) last->destroy();
    Object& panel = addCell(name, panelLayer());
    // The template must hold a Window with a btnClose. The handler may keep a plain reference, as
    // the button is part of the panel.
    panel.need<Window>().btnClose->onTap([&panel] { closeCavePanel(panel); });
    return panel;
}

void closeCavePanel(Object& panel) {
    // Touches are shut off at once, or the buttons would still answer during the 0.3 seconds of
    // fading.
    panel.getOrAdd<Group>().takesTouches = false;
    fadeTo(panel, 0, 0.3f).realTime().then([&panel] { panel.destroy(); });
}

namespace {

// The cave's tips: one each half second, and each rises and fades. After a long one, which rises slowly, the next waits
// until it can't overtake it.
struct ViewDongFu : Component {
    static inline Ref<ViewDongFu> instance;
    List<std::string> TipsQueue;
    Task showing;

    void made() override { instance = this; }
    void NewTip(const std::string& tip) {
        // Only a repeat of the last tip still waiting is dropped. One that is already on its bar
        // has left the queue and can be shown again.
        if (TipsQueue.empty() || TipsQueue.back() != tip) TipsQueue.add(tip);
        // One task at a time empties the queue; a new one starts only after the last has run out.
        if (!showing.running()) showing = showQueue();
    }
    Task showQueue() {
        while (!TipsQueue.empty()) {
            Object& bar = addCell("tipsBarPrefab", object());
            Text& words = partOf<Text>(bar, "words");
            words.set(TipsQueue[0]);
            TipsQueue.removeAt(0);
            const float readable = secondsToRead(words.letters(), 1.2f);
            fadeTo(bar, 0, 1).delay(readable).realTime();  // a dialogue stops the game's time
            // A bar lives readable + 1 seconds and the next starts after readable - 0.7, when 1.7
            // are left. With readable at 1.2, the next needs 2.2 seconds for the same 240 units
            // and so stays behind.
            moveYTo(bar, bar.localPosition().y + 240, readable + 1).ease(Ease::Linear).realTime().then([&bar] { bar.destroy(); });
            co_await realSeconds(readable - 0.7f);
        }
    }
};
const Registered<ViewDongFu> viewEntry("ViewDongFu");
const Registered<renZhiRander> staffEntry("renZhiRander");
const Registered<UI_NpcHeadIcon> headEntry("UI_NpcHeadIcon");

void ask(const std::string& question, Features::Action yes) {
    Object& panel = addCell("caveQuestion", panelLayer());
    partOf<Text>(panel, "words").set(question);
    for (const char* no : {"btnClose", "btnCancel"}) partOf<Button>(panel, no).onTap([&panel] { panel.destroy(); });
    partOf<Button>(panel, "btnOK").onTap([&panel, yes] {
        // The question is destroyed before the answer runs, so the answer can open a panel of its
        // own. `yes` may be empty.
        panel.destroy();
        if (yes) yes();
    });
}

// Runs as the program starts, before there is a cave. The hooks therefore look up the instance and
// the layer when called, and inCave has to be asked before the others are used.
[[maybe_unused]] const bool answered = [] {
    features.inCave = [] { return bool(ViewDongFu::instance); };
    features.caveTip = [](const std::string& tip) { ViewDongFu::instance->NewTip(tip); };
    features.caveQuestion = ask;
    features.caveCanvas = [] { return &panelLayer(); };
    return true;
}();

}  // namespace

// ---- Staffing ----------------------------------------------------------------------------------------------------------

script_npc* renZhiRander::worker() const { return building ? building->worker() : nullptr; }

// Texts and visibility are given as functions of worker(), so assigning and releasing don't set
// them by hand.
void renZhiRander::made() {
    name->shows([this] { return worker() ? worker()->npcAttribute->Name : "请指派人手"; });
    status->shows([this] { return worker() ? worker()->getNpcStatus() : ""; }).visibleIf([this] { return worker(); });
    head->shows([this] { return worker() ? worker()->head() : ""; }).visibleIf([this] { return worker(); });
    btnSelect->visibleIf([this] { return !worker(); }).onTap([this] { choose(); });
    btnDelete->visibleIf([this] { return worker(); }).onTap([this] {
        // Held in a Ref of its own, because worker() may no longer give this resident once the
        // post is left.
        const Ref<script_npc> npc = worker();
        // A selected job holds its worker, except for one who was assigned in this same panel.
        if (building->record().selected > 0 && !justAssigned) return showTips("工作中");
        npc->leavePost();
        // Leaving the post comes first; a resident whose target is still this building is then
        // sent to look for other work.
        if (npc->WorkTarget() == &building->object()) npc->FindAvailableWork(false);
        changed();
    });
}

void renZhiRander::changed() {
    model().SavePlayerData();
    if (changeNpc) changeNpc();
}

void renZhiRander::choose() {
    Object& chooser = openCavePanel("npcSelectPanel");
    // The chooser is a panel apart from this row and may outlast it, hence the Ref to the row.
    partOf<ListView>(chooser, "list").fill(model().NpcTempList, [self = Ref(this), &chooser](Object& card, const Ref<script_npc>& npc) {
        static constexpr const char* kAbilities[] = {"种植", "聚灵", "炼丹", "炼器", "烹饪", "采集", "搬运", "建筑"};  // by Basefunc::Work
        if (!npc) return;
        const Shared<NpcAttribute> own = npc->npcAttribute;
        showResident(card, *npc);
        if (own->owerBuildId >= 1) partOf<Text>(card, "text").set(own->Name + C::getColor("占用", "#e2320f"));
        std::string abilities;
        // Needs eight abilities, in the order of the names. The break after the fourth makes two
        // lines of four.
        for (int i = 0; i < 8; ++i) abilities += kAbilities[i] + ("：" + to_string(own->Abilitys[i])) + (i == 3 ? "\n" : "　");
        partOf<Text>(card, "abilities").set(abilities);
        partOf<Button>(card, "buttonSet").onTap([self, own, &chooser] {
            // Tested at the tap and not when the card is filled, as the resident may have got a
            // post in between.
            if (own->owerBuildId >= 1) {
                const script_build* post = model().GetBuildById(own->owerBuildId);
                return showTips(own->Name + "已经分配了建筑"), showTips("先打开" + (post ? post->row().Name : "那座建筑") + "，点“卸任”");
            }
            showTips("居民分配成功");
            // The assignment is kept on both sides: the building holds the resident's onlyId, the
            // resident the building's SignatureCode. Both must be set before changed() saves.
            self->building->record().npcOnlyid = own->onlyId;
            own->owerBuildId = self->building->record().SignatureCode;
            own->workType = WORKTYPE::SHENCHAN;
            self->justAssigned = true;
            self->changed();
            chooser.destroy();
        });
    });
}

void showResident(Object& card, const script_npc& npc) {
    const NpcAttribute& own = *npc.npcAttribute;
    // getNextLvExp is 0 for who has no experience yet.
    const int level = cave::getLv(own), next = level > 9 ? npcCtrl::npcExps.back() : std::max(cave::getNextLvExp(own), npcCtrl::npcExps[1]);
    partOf<Image>(card, "head").setPicture(npc.head());
    partOf<Text>(card, "text").set(own.Name);
    partOf<Text>(card, "lv").set(npc.disciple() ? realmNameOf(*npc.disciple()) : "");
    // workType is used as an index, so it must stay within the list of pictures.
    partOf<Image>(card, "buttonMore").setPicture(npcCtrl::strWorkType.at(size_t(own.workType)));
    nodeBelow(card, "xiuShiBk").activate(own.Rank > 0);  // a cultivator's background: mortals have 0
    nodeBelow(card, "experience").activate(own.NpcType == cave::kMortal);
    partOf<Text>(card, "san").set("熟练度：" + to_string(level));
    partOf<Text>(card, "san2").set(to_string(own.exp) + "/" + to_string(next));
    // For a resident without experience `next` is npcExps[1] and not 0, which keeps this division
    // defined.
    partOf<Slider>(card, "Spirit_Slider1").set(float(own.exp) / float(next));
}

// The npc must be a disciple, as her realm is read without a test.
void UI_NpcHeadIcon::Init(script_npc& npc, std::function<void()> callBack) {
    curNpc = npc;
    onClick = std::move(callBack);
    npcHeadImage->setPicture(npc.head());
    txtRealm->set(realmNameOf(*npc.disciple()));
    onTap([this] {
        // Returns before the callback is taken out, so a tap while she is away doesn't use it up.
        if (curNpc && curNpc->isAway()) return showTips("这位修士还需要" + to_string(curNpc->GetBackTime()) + "分钟返回");
        // onClick is emptied before the call, because the callback may lead to Init again;
        // emptying it afterwards would wipe the new one.
        if (const auto chosen = std::exchange(onClick, {})) chosen();  // which fills the list, and so this head, anew
    });
}

// The shade goes by the table's time: who is quicker by her attributes is back before it has drained.
void UI_NpcHeadIcon::poll() {
    const OfferDongFu* bounty = curNpc ? SD::OfferDic.find(curNpc->npcAttribute->OfferId) : nullptr;
    outside->object().activate(bounty);
    // The milliseconds since she set out become minutes: 15 of a RequireTime of 60 give 1 - 0.25,
    // a fill of 0.75. Past the table's time the clamp holds it at 0.
    if (bounty) outside->fill = clamp(1 - float(Clock::utcNow() - curNpc->npcAttribute->SetOutTime.utc()) / 60000 / float(bounty->RequireTime), 0.f, 1.f);
}
