#include "cave/map/Things.h"
#include "cave/map/script_npc.h"
#include "cave/screens/CavePanel.h"
#include "config/C.h"
#include "core/SceneController.h"
#include "engine/object/Time.h"
#include "online/web/Asking.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CloudUpload.h"
#include "state/service/Wallet.h"

// The lists of those who live in the cave: the one inside it, and that of the home screen.

using std::to_string;

namespace {

void chooseJob(script_npc& npc, WORKTYPE job) {
    const script_build* post = model().GetBuildById(npc.npcAttribute->owerBuildId);
    if (post && post->buildAttribute->selected > 0) return showTips("这位NPC还在工作中..");
    npc.leavePost();
    npc.npcAttribute->workType = job;
    if (npc.IsWorkCounting) npc.FindAvailableWork(true);  // at once; who carries a pile or is still on her way finishes that first
    model().SavePlayerData();
    model().residentsChanged();
}

void showJobs(const Ref<script_npc>& npc) {
    Object& dialog = openCavePanel("npcJobPanel");
    showResident(dialog, *npc);
    const npcwork& can = SD::npcworkDic.at(cave::getLv(*npc->npcAttribute));
    // rateBackMat2 means one in so many, but is shown as a percentage: its only value but 0 is 10, which is both.
    const List<std::string> figures{"工作熟练度 " + to_string(can.id), "可用食谱数 " + to_string(can.shipuDic.count()),
                                    "食材返还率 " + to_string(can.rateBackMat1) + "%", "可用丹方数 " + to_string(can.danfangDic.count()),
                                    "炼丹时间减少 " + to_string(can.timecut2) + "%", "炼丹药材返还率 " + to_string(can.rateBackMat2) + "%",
                                    "可种植植物数 " + to_string(can.zhongzhiDic.count()), "可育种植物数 " + to_string(can.yuzhongDic.count())};
    fillList<Text>(nodeBelow(dialog, "figures"), "attrInfo", figures, [](Text& line, const std::string& words) { line.set(words); });
    // The choices stand in the order of WORKTYPE.
    nodeBelow(dialog, "select").eachChild([&](Object& choice) {
        choice.need<Button>().onTap([npc, &dialog, job = WORKTYPE(choice.index())] {
            dialog.destroy();
            if (npc) chooseJob(*npc, job);
        });
    });
}

// Inside the cave: its residents.
struct dongFuNpcUI : Component {
    Ref<TabBar> tabs;                                  // all, then by NpcAttribute::NpcType
    Ref<ListView> list;
    Ref<Button> help;
    FIELDS(tabs, list, help)

    void shown() override {
        tabs->onChosen([this](int) { list->rewind(), init(); });
        tabs->markIf(cave::kCultivator, disciple::someoneRises);
        help->onTap([] { OnClickTip(kJobsHelp); });
        model().residentsListed.listen(*this, "list", [this] { init(); });
        // The residents feel the hour only after this event.
        model().OnHourChange.listen(*this, "needs", [this](int) { after(0.1f, [this] { init(); }); });
        init();
    }

    void init() {
        List<Ref<script_npc>> shown = model().NpcTempList;
        std::erase_if(shown, [this](const auto& npc) { return tabs->chosen() != 0 && npc->npcAttribute->NpcType != tabs->chosen(); });
        list->fill(shown, [this](Object& card, const Ref<script_npc>& npc) { if (npc && npc->disciple()) showCard(card, npc); });
    }

    void showCard(Object& card, const Ref<script_npc>& npc) {
        constexpr int kFavourOfAHeart = 4000, kFullStamina = 120;
        const Shared<npcInfo> disciple = npc->disciple();
        const Shared<NpcAttribute> own = npc->npcAttribute;
        const script_build* post = model().GetBuildById(own->owerBuildId);
        showResident(card, *npc);
        nodeBelow(card, "fighting").activate(disciple->isFight);
        partOf<RedDot>(card, "rises").visibleIf([disciple] { return disciple::risesInCave(*disciple); });
        partOf<Text>(card, "workInBuild").set((post ? post->title() : "") + (npc->home() ? "" : C::getColor(post ? " 没有住处" : "没有住处", "#C8362E")));
        partOf<Text>(card, "status").shows([npc] { return npc ? npc->getNpcStatus() : ""; });
        partOf<Text>(card, "txtSan").shows([own] { return "精力 " + to_string(toInt(own->San)); });
        partOf<Slider>(card, "stamina").set(own->San / kFullStamina);
        nodeBelow(card, "listHaoGan").eachChild([&](Object& heart) { heart.activate(disciple->haogan >= kFavourOfAHeart * (heart.index() + 1)); });
        partOf<Button>(card, "btnNpcInfo").onTap([this, disciple] { showNpcInfo(disciple, &object()); });
        partOf<Button>(card, "buttonMore").onTap([npc] { if (npc) showJobs(npc); });
        partOf<Button>(card, "btnHelper").onTap([] { OnClickTip(kWorkLevelHelp); });
    }
};

// At home: the residents, three candidates for copper, and the way in.
struct dongFuUI : Component {
    Ref<ListView> listConten;                          // the residents
    Ref<Text> txtNpcNum;
    Ref<Object> objZhaoHuan, objZhaoHuanSelect, listContentZh;  // the offer to recruit; the candidates' page, and their row
    // btnZhaoShow opens the offer; 1 calls cultivators, 2 mortals; btnHanYiPi calls other candidates.
    Ref<Button> btnZhaoShow, btnZhaoHuan1, btnZhaoHuan2, btnHanYiPi, btnEnterDongFu, btnGiveUp, btnBack;
    FIELDS(listConten, txtNpcNum, objZhaoHuan, objZhaoHuanSelect, listContentZh, btnZhaoShow, btnZhaoHuan1, btnZhaoHuan2, btnHanYiPi,
           btnEnterDongFu, btnGiveUp, btnBack)
    static constexpr int kForCopper = 0;               // key of these candidates in npcData::candidates
    static Cost price() { return {Currency::Copper, 20000}; }
    double lastTick = -3;                              // s, of the last cloud save; there is one in 3 s at most

    static void messages(auto&& on) {
        on("selectNpc", &dongFuUI::selectNpc);
        on("showAllNpc", &dongFuUI::showAllNpc);
        on("zhaoShouNpc", &dongFuUI::zhaoShouNpc);
    }
    void selectNpc(Shared<npcInfo> npc) { showNpcInfo(npc, &object()); }

    void made() override {
        btnZhaoShow->onTap([this] { objZhaoHuan->activate(true); });
        btnBack->onTap([this] { objZhaoHuan->activate(false); });
        for (const Ref<Button>& summon : {btnZhaoHuan1, btnHanYiPi}) summon->onTap([this] { askToSummon(); });
        btnZhaoHuan2->onTap([] { showTips("暂不开放招收凡人"); });
        btnGiveUp->onTap([this] { showConfimPanel("  确定放弃本次召唤吗？", [this] { giveUp(); }); });
        btnEnterDongFu->onTap([] { SceneController::GoToSceneByName("0"); });
    }
    void shown() override { zhaoShouNpc(); }

    // Lists all anew; a candidate's card sends it once she is taken in. The cave reads the same list at each entry.
    void zhaoShouNpc() {
        showCandidates();
        showAllNpc();
    }
    // Candidates stay until one is taken or all are sent away, even when the game ends before.
    void showCandidates() {
        const List<Shared<npcInfo>> waiting = game.NPCData.candidates.get(kForCopper, {});
        // As it is first shown, a card draws past and fate by the seed that its candidate was made with; later the seed does nothing.
        // `false` tells Init that the cave isn't open.
        int seed = game.NPCData.zhaoMuTimes * 100;
        fillList<npcZhaoHuanRander>(*listContentZh, "npcZhaoHuanRander", waiting,
                                    [&](npcZhaoHuanRander& card, const Shared<npcInfo>& npc) { card.Init(npc, object(), false, seed++); });
        objZhaoHuan->activate(false);
        objZhaoHuanSelect->activate(!waiting.empty() && !isFull());
    }
    void giveUp() {
        game.NPCData.candidates.remove(kForCopper);
        saveNpcData(true);
        showCandidates();
    }
    void showAllNpc() {
        listDisciples(*listConten, game.NPCData.listNpcDongFu, object());
        txtNpcNum->set(to_string(game.NPCData.listNpcDongFu.count()) + "/" + to_string(C::DONGFU_MAX_NUM));
    }

    static bool isFull() { return game.NPCData.listNpcDongFu.count() >= C::DONGFU_MAX_NUM; }

    void askToSummon() {
        if (isFull() || !Wallet::canPay(price())) return zhaoHuan();  // which tells why not
        showConfimPanel("  确定花费20000铜币进行招募？", [this] { zhaoHuan(); });
    }
    void zhaoHuan() {
        if (isFull()) return showTips("洞府人员已满");     // a late reply may have brought one meanwhile
        if (!Wallet::pay(price())) return showTips("铜钱不足");
        const int first = ++game.NPCData.zhaoMuTimes * 100;
        List<Shared<npcInfo>> candidates;
        for (int i = 0; i < 3; ++i) candidates.add(npcCtrl::createZhaoHuanNpc(1, first + i));
        game.NPCData.candidates[kForCopper] = candidates;
        saveNpcData(true);
        showCandidates();
        if (Time::real() - lastTick < 3) return;
        lastTick = Time::real();
        coverForAWhile();
        autoSaveClound([](Upload) { hideADLoading(); });
    }
};

const Registered<dongFuNpcUI> listEntry("dongFuNpcUI");
const Registered<dongFuUI> homeEntry("dongFuUI");

}  // namespace
