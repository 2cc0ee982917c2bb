#include "cave/map/BuildingFunc.h"
#include "cave/rules/GuideTask.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "config/Npc.h"
#include "core/pure/Global.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using std::to_string;

namespace {

constexpr int kMortalToken = 10, kCultivatorToken = 11, kHighToken = 12, kKeepsake = 959;  // items
constexpr int kRareCard = 2;                           // type of NPCInspectCard

struct Recruiting {
    int token;                                         // item that it costs
    const char *button, *lacking, *question;           // button: its node; lacking: the tip without a token
};
constexpr Recruiting kRecruitings[] = {
    {kMortalToken, "ButtonFanRen", "招募令不足", "确定消耗招募令招募凡人吗？"},
    {kCultivatorToken, "ButtonNpc", "修士招募令不足", "确定消耗修士招募令招募修士吗？"},
    {kHighToken, "ButtonNpcSSR", "高级修士招募令不足", "确定消耗高级修士招募令招募修士吗？"},
};

// A rare cultivator who does not live here yet; none: all do.
Shared<npcInfo> rareCandidate() {
    List<const NPCInspectCard*> cards;
    for (const auto& [id, card] : SD::NPCInspectCardDic)
        if (card.type == kRareCard && !npcCtrl::hasOwneSSRNpc(card)) cards.add(&card);
    if (cards.empty()) return {};
    const Shared<npcInfo> rare = npcCtrl::createSSRNpc(*cards[Global::RDInt(0, cards.count() - 1)]);
    game.NPCData.listNpcDongFu.remove(rare);           // where she was put at once: she joins the roster when she is taken
    return rare;
}

void ask(const Recruiting& kind);

// The seed of the first candidate; the next two follow by one each. It counts as they are made and first shown, never later.
int seedOf(const Recruiting& kind) {
    const npcData& held = game.NPCData;                // 50 apart: else the high recruitment would bring the ordinary one's people again
    return kind.token == kHighToken ? held.zhaoMuTimeGaoJis * 100 + 50 : held.zhaoMuTimes * 100;
}

bool someWait(const Recruiting& kind) { return game.NPCData.candidates.has(kind.token); }
int roomFor(const Recruiting& kind) { return npcCtrl::getRealDongFuNpcMaxZhaoMu2()[kind.token == kMortalToken ? 0 : 1]; }

std::string heldOf(const Recruiting& kind) { return to_string(model().stock(kind.token)); }

// Candidates stay until one is taken or all are sent away, even when the game ends before. False: nobody waits, or there is no room.
bool showCandidates(const Recruiting& kind) {
    if (!someWait(kind) || roomFor(kind) < 1) return false;
    Object& panel = openCavePanel("UI_ZhaoMu");
    int seed = seedOf(kind);
    fillList<npcZhaoHuanRander>(nodeBelow(panel, "listContext"), kind.token == kHighToken ? "npcZhaoHuanRander2" : "npcZhaoHuanRander",
                                game.NPCData.candidates.at(kind.token),
                                [&](npcZhaoHuanRander& card, const Shared<npcInfo>& npc) { card.Init(npc, panel, true, seed++); });
    partOf<Text>(panel, "tokens").set(itemRow(kind.token).name + "：" + heldOf(kind));
    partOf<Button>(panel, "btnAgain").onTap([&kind] { ask(kind); });
    panel.need<Window>().btnClose->onTap([&kind, panel = Ref<Object>(panel)] {
        showConfimPanel("  确定放弃本次召唤吗？", [&kind, panel] {
            game.NPCData.candidates.remove(kind.token);
            saveNpcData(true);
            if (panel) closeCavePanel(*panel);
        });
    });
    return true;
}

void draw(const Recruiting& kind) {
    if (!model().take({{kind.token, 1}})) return showTips(kind.lacking);
    const bool mortal = kind.token == kMortalToken, high = kind.token == kHighToken;
    if (!mortal) ++(high ? game.NPCData.zhaoMuTimeGaoJis : game.NPCData.zhaoMuTimes);
    List<Shared<npcInfo>> candidates;
    for (int i = 0; i < 3; ++i) candidates.add(mortal ? npcCtrl::createFanRen() : npcCtrl::createZhaoHuanNpc(1, seedOf(kind) + i));
    constexpr int kRareChance = 8;                     // of 999
    if (high && Global::RDInt2(1, 1000, game.NPCData.zhaoMuTimeGaoJis * 10) <= kRareChance) candidates[0] = rareCandidate();
    const bool came = bool(candidates[0]);             // false: the player has all rare ones, and gets a keepsake in place of all three
    if (came) game.NPCData.candidates[kind.token] = candidates;
    else game.NPCData.candidates.remove(kind.token), model().ResourceChange({{kKeepsake, 1}}, true);
    saveNpcData(true), model().SavePlayerData();
    if (came) return void(showCandidates(kind));
    showTips("获得 " + itemRow(kKeepsake).name);
    openCavePanel("UI_ZhaoMu").destroy();              // closes the last batch, if it is shown: opening the panel anew destroys the old one
}

// Where a candidate could live, the best first.
List<const BuiltDongFu*> homesFor(bool mortal) {
    constexpr int kGuestRoom = 2, kHouse = 7;          // ids of buildings
    const BuiltDongFu &room = SD::BuiltDic.at(kGuestRoom), &house = SD::BuiltDic.at(kHouse);
    return mortal ? List<const BuiltDongFu*>{&house} : List<const BuiltDongFu*>{&room, &house};
}

const BuiltDongFu* homeToBuild(bool mortal) {          // null: the player has no blueprint
    for (const BuiltDongFu* home : homesFor(mortal))
        if (model().stock(home->NeedItemToBuild) > 0) return home;
    return nullptr;
}

// How the player gets another home.
std::string wayToRoom(bool mortal) {
    if (const BuiltDongFu* home = homeToBuild(mortal)) return "可再建" + home->Name;
    for (const BuiltDongFu* home : homesFor(mortal))
        if (const std::string way = cave::wayToPermit(*home); !way.empty()) return home->Name + "：" + way;
    return mortal ? "民房已全部建成" : "住处已全部建成";
}

void tellOfNoRoom(bool mortal) {
    const BuiltDongFu* home = homeToBuild(mortal);
    showTips((mortal ? "凡人" : "修士") + ("可容纳数量已经达到上限" + (home ? "，请建造" + home->Name + "提高上限" : "。" + wayToRoom(mortal))));
}

void ask(const Recruiting& kind) {
    if (roomFor(kind) < 1) return tellOfNoRoom(kind.token == kMortalToken);
    if (model().stock(kind.token) < 1) return showTips(kind.lacking);
    showConfimPanel(kind.question, [&kind] { draw(kind); });
}

std::string residentsOf(cave::AgentKind kind) {
    return to_string(std::ranges::count_if(model().residents(), [kind](const auto& one) { return one->NpcType == kind; }));
}

// A free place in a house suits a mortal or a cultivator, so it counts in both numbers.
std::string placesLeft() {
    const auto [forMortals, inAll] = npcCtrl::getRealDongFuNpcMaxZhaoMu2();
    if (inAll < 1) return "没有空房。" + wayToRoom(false);
    const std::string places = "空位：" + to_string(inAll);
    if (forMortals < 1) return places + "，只供修士";
    return places + (forMortals < inAll ? "，其中凡人可住：" + to_string(forMortals) : "，凡人修士皆可");
}

// The recruiting market: a token brings three candidates, of whom one may stay.
class jihuiFunc : public BuildingFunc {
    std::string StateInfoText() const override { return "招募修士和凡人的集市"; }
    std::string adviceText() const override {
        if (!finished()) return {};
        for (const Recruiting& kind : kRecruitings)
            if (someWait(kind)) return roomFor(kind) > 0 ? std::string("有人应召而来，等你挑选") : "有人应召而来，却无空房。" + wayToRoom(kind.token == kMortalToken);
        for (const Recruiting& kind : kRecruitings)
            if (model().stock(kind.token) > 0 && roomFor(kind) > 0) return "有" + itemRow(kind.token).name + "，也有空房，可来招人";
        return std::ranges::any_of(kRecruitings, [](const Recruiting& kind) { return roomFor(kind) > 0; }) ? std::string("有空房，缺招募令") : "住房已满。" + wayToRoom(false);
    }

    void FuncOpenEvent(Object& opened) override {
        partOf<Text>(opened, "buildDesc").shows([] {
            return "一令请来三人，可留下一位。招募令可向行商购买。\n凡人：" + residentsOf(cave::kMortal) + "　修士：" + residentsOf(cave::kCultivator) +
                   "\n" + placesLeft();
        });
        for (const Recruiting& kind : kRecruitings) {
            Object& card = nodeBelow(opened, "zhaomulin" + to_string(kind.token));
            partOf<Text>(card, "txtName").set(itemRow(kind.token).name);
            partOf<Image>(card, "token").setPicture(itemRow(kind.token).icon);
            partOf<Text>(card, "txt").shows([&kind] { return someWait(kind) ? "有人在等候" : "持有 " + heldOf(kind); });
            partOf<Button>(card, kind.button).onTap([&kind] { if (!showCandidates(kind)) ask(kind); });
        }
        for (const Recruiting& kind : kRecruitings)
            if (showCandidates(kind)) break;
    }
};

const Registered<jihuiFunc> entry("jihuiFunc");

}  // namespace
