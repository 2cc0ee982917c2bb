#include "cave/helper2.h"
#include "cave/rules/GuideTask.h"
#include "cave/screens/CavePanel.h"
#include "config/C.h"
#include "core/pure/Packed.h"

// How the cave grows: its ranks and its trees of research.

using std::to_string;

namespace {

// The ranks of the cave: what each needs and unlocks.
struct TechSystem : Component {
    Ref<TabBar> rankButtons;
    Ref<Button> lastRank, nextRank, rankUp;
    Ref<Text> rankText, txtNeeds, known;
    Ref<Image> hall;
    Ref<ListView> buildButtons;
    FIELDS(rankButtons, lastRank, nextRank, rankUp, rankText, txtNeeds, known, hall, buildButtons)

    // Ranks, from 1.
    int viewed() const { return rankButtons->chosen() + 1; }
    static int own() { return model().data.PlayerTechRank; }

    void shown() override {
        List<std::string> names;
        for (const int rank : SD::TechDic.keys()) names.add(to_string(rank));
        rankButtons->setNames(names);
        rankButtons->onChosen([this](int) { Refresh(); });
        rankButtons->choose(own() - 1);
        lastRank->pressableIf([this] { return viewed() > 1; }).onTap([this] { rankButtons->choose(viewed() - 2); });
        nextRank->pressableIf([this] { return SD::TechDic.has(viewed() + 1); }).onTap([this] { rankButtons->choose(viewed()); });
        rankUp->visibleIf([this] { return viewed() == own() && SD::TechDic.has(own() + 1); }).onTap([this] { askRankUp(); });
        rankUp->surface = surfaceOfRankUp();
    }

    void Refresh() {
        rankText->set(helper2::NumberToChinese(viewed()) + "级洞府");
        hall->setPicture(cave::hallPicture(viewed()));
        txtNeeds->set(viewed() > own() ? needsOf(viewed()) : newLook());  // rankUp tells what the next rank needs
        known->set(viewed() > own() ? "尚未升到这一级。" + newLook() : "已解锁的建筑");
        // Each rank lists the same buildings: those that their items have unlocked. Seen from below the rank they bear a lock on
        // purpose, though they can be built.
        List<const BuiltDongFu*> rows = rowsOf(SD::BuiltDic);
        std::erase_if(rows, [](const BuiltDongFu* row) { return model().stock(row->NeedTechRank) < 1; });
        buildButtons->fill(rows, [locked = viewed() > own()](Object& card, const BuiltDongFu* row) {
            partOf<Text>(card, "desc").set(row->Name);
            partOf<Image>(card, "icon").setPicture(row->IconImage);
            nodeBelow(card, "lock").activate(locked);
            card.need<Button>().pressable = locked;
            card.need<Button>().onTap([] { showTips("提升洞府等级以解锁该建筑"); });
        });
    }

    // All that a rank brings is, now and then, another picture of the hall. This tells when the next one comes.
    static std::string newLook() {
        for (int rank = own() + 1; SD::TechDic.has(rank); ++rank)
            if (cave::hallPicture(rank) != cave::hallPicture(own())) return "升到" + helper2::NumberToChinese(rank) + "级，主殿便焕然一新";
        return "洞府已至最高等级";                     // the last picture comes with the last rank
    }

    static std::string needsOf(int rank) {
        std::string words = "升至" + to_string(rank) + "级需要：";
        for (const auto [id, count] : pairsOf(SD::TechDic.at(rank).BuildTask)) words += SD::BuiltDic.at(id).Name + " " + builtOf(id, count) + "　";
        return words;
    }
    static std::string builtOf(int id, int count) {
        const int built = model().getBuildNum(id);
        return C::getColor(to_string(built) + "/" + to_string(count), built < count ? "#C8362E" : "#1F6F62");
    }

    static const char* surfaceOfRankUp() { return cave::canRankUp() ? "gold" : "paper"; }

    void askRankUp() {
        const TechDongFu& next = SD::TechDic.at(own() + 1);
        const cave::Goods needed = pairsOf(next.BuildTask);
        Object& dialog = openCavePanel("rankUpPanel");
        dialog.need<Window>().title = "洞府升级至" + to_string(next.Id) + "级";
        for (const auto [id, count] : needed) {        // up to the first that is lacking
            Object& card = addCell("rankUpBuildPrefab", nodeBelow(dialog, "rankUpBuildRequire"));
            partOf<Image>(card, "icon").setPicture(SD::BuiltDic.at(id).IconImage);
            partOf<Text>(card, "desc").set(SD::BuiltDic.at(id).Name);
            partOf<Text>(card, "requireNum").set(builtOf(id, count));
            if (model().getBuildNum(id) >= count) continue;
            if (id != needed.keys().back()) partOf<Text>(dialog, "need").set("先建成以下建筑，再建其余");
            break;
        }
        for (const auto [item, count] : pairsOf(next.ItemTask))  // nobody has to hold them: 99999 stands for what he holds
            addCell("rankUpItemPrefab", nodeBelow(dialog, "rankUpItemRequire")).need<Text>().set("99999/" + to_string(count));
        partOf<Button>(dialog, "rankUp2").surface = surfaceOfRankUp();
        partOf<Button>(dialog, "rankUp2").onTap([panel = Ref(object()), &dialog] {
            if (!cave::rankUp()) return showTips("升级条件不满足！");
            showSuccess("升级成功");
            dialog.destroy();
            if (panel) closeCavePanel(*panel);
            if (cave::hallPicture(own()) != cave::hallPicture(own() - 1))
                showReveal({.title = "主殿焕新", .picture = cave::hallPicture(own()), .caption = helper2::NumberToChinese(own()) + "级洞府"});
            else showTips(newLook());
        });
    }
};

// A node of a tree of research, small in the tree and large in its dialog.
struct keJiRander : Button {
    int id = 0;                                        // row of techTree; the template sets it
    Ref<Text> name, txtPrice;
    Ref<Image> icon, imgLock, imgReady, imgDone, price;
    Ref<Object> zanweikaifang;                         // "not open yet"
    Ref<Image> wanted;                                 // the guide's seal, on what its task needs
    FIELDS_AFTER(Button, id, name, icon, imgLock, imgReady, imgDone, zanweikaifang, price, txtPrice, wanted)

    bool studied() const { return cave::hasStudyTreePoint(model().data, id); }
    bool ready() const { return !studied() && cave::canStudyTreePoint(model().data, id); }

    void freshUI() {
        const techTree& row = SD::techTreeDic.at(id);
        name->set(row.name);
        icon->setPicture(row.img);
        zanweikaifang->activate(row.ZanBuKaiFang == 1);
        txtPrice->set(to_string(cave::priceOf(row)));
        price->visibleIf([this] { return !studied(); });
        imgDone->visibleIf([this] { return studied(); });
        imgReady->visibleIf([this, &row] { return ready() && row.ZanBuKaiFang != 1; });
        imgLock->visibleIf([this] { return !studied() && !ready(); });
        wanted->object().activate(cave::wantedResearch() == &row);
    }

    void showDetails() const {
        const techTree& row = SD::techTreeDic.at(id);
        if (row.ZanBuKaiFang == 1) return showTips("该科技暂不开放");
        Object& dialog = openCavePanel("panelkejiBuy");
        auto& large = partOf<keJiRander>(dialog, "KeJiRander");
        large.id = id;
        large.freshUI();
        partOf<Text>(dialog, "desc").set(row.desc);
        partOf<Text>(dialog, "qianzhi").set(cave::canStudyTreePoint(model().data, id) ? "" : "前置科技：" + needsOf(row));
        if (!row.giveitem.empty()) Helper::showItems(row.giveitem, nodeBelow(dialog, "gifts"));
        nodeBelow(dialog, "done").activate(studied());
        Button& btn = partOf<Button>(dialog, "btn");
        btn.label = "消耗 " + to_string(cave::priceOf(row)) + " 点科技点 升级";
        btn.pressable = ready();
        btn.object().activate(!studied());
        btn.onTap([&row, &dialog] {
            if (const std::string refusal = cave::study(model().data, row); !refusal.empty()) return showTips(refusal);
            model().SavePlayerData();
            model().storeChanged.raise();
            if (row.merchant == 1 && model().data.merChantData) showTips("市场已经刷新");
            dialog.destroy();
        });
    }

    static std::string needsOf(const techTree& row) {
        std::string names;
        for (const int need : Helper::getSplitArray(row.preTechid))
            names += C::getColor(SD::techTreeDic.at(need).name, cave::hasStudyTreePoint(model().data, need) ? "#1F8F4A" : "#C8362E") + "　";
        return names;
    }
};

// A tree: its children are nodes, and it draws a line from each to those that it needs.
struct TechMap : Control {
    Dict<int, Ref<keJiRander>> nodes;

    void shown() override {
        static const List<int> kNeverShown{5, 6, 79, 80, 81, 82};          // should a map ever hold them; today none does
        object().eachBelow<keJiRander>([this](keJiRander& node) {
            if (kNeverShown.contains(node.id)) return node.object().activate(false);
            // Studied from the start. It is noted here, as nothing that needs it can be studied before its tree was shown.
            if (SD::techTreeDic.at(node.id).isUnlock == 1) model().data.techTreeStudyDic.set(node.id, 1);
            node.freshUI();
            node.onTap([&node] { node.showDetails(); });
            nodes.set(node.id, node);
        });
        model().storeChanged.listen(*this, "tree", [this] { for (const auto& [id, node] : nodes) node->freshUI(); });
    }

    void drawOn(Batch& batch, const Affine& at, Vec2, const Paint& inherited) override {
        constexpr float kWidth = 5;
        for (const auto [id, node] : nodes) {
            const std::string& needs = SD::techTreeDic.at(id).preTechid;
            for (const int need : needs.empty() ? List<int>{} : Helper::getSplitArray(needs)) {
                if (!nodes.has(need)) continue;
                const Vec2 from = nodes.at(need)->object().localPosition(), to = node->object().localPosition();
                const Paint paint = Paint{.tint = Colour::hex(nodes.at(need)->studied() ? 0x3FA792 : 0xC4B48E)}.under(inherited);
                const Vec2 corners[] = {from, {(from.x + to.x) / 2, from.y}, {(from.x + to.x) / 2, to.y}, to};
                for (int i = 0; i < 3; ++i) batch.line(std::array{at(corners[i]), at(corners[i + 1])}.data(), 2, kWidth, kWidth, paint);
            }
        }
    }
};

struct treePanel : Component {
    Ref<TabBar> tabs, subtype;
    Ref<Object> treeContent;
    Ref<Text> txt_leftPoint;
    FIELDS(tabs, subtype, treeContent, txt_leftPoint)

    void shown() override {
        txt_leftPoint->shows([] { return to_string(model().stock(cave::kTechPoints)); });
        subtype->visibleIf([this] { return tabs->chosen() == kWorksTab; });
        subtype->onChosen([this](int tab) { showTreeMap(kWorks[tab]); });
        tabs->onChosen([this](int tab) { tab == kWorksTab ? subtype->choose(0) : showTreeMap(kMaps[tab]); });
        showWanted();
    }

    // Opens at the page with the research that the guide's task needs.
    void showWanted() {
        const techTree* wanted = cave::wantedResearch();
        if (!wanted) return tabs->choose(0);
        for (int tab = 0; tab < kWorksTab; ++tab)
            if (tabs->choose(tab), shows(wanted->id)) return;
        tabs->choose(kWorksTab);
        for (int tab = 0; tab < int(std::size(kWorks)); ++tab)
            if (subtype->choose(tab), shows(wanted->id)) return;
        tabs->choose(0);
    }
    bool shows(int node) const {
        bool found = false;
        map->eachBelow<keJiRander>([&](keJiRander& one) { found = found || one.id == node; });
        return found;
    }
    void showTreeMap(int number) {
        treeContent->eachChild([](Object& old) { old.destroy(); });
        map = addCell("keji" + to_string(number), *treeContent);
    }

private:
    // Trees by tab: the number in the name of the template, such as keji1 (there is no keji5). The third tab has several, one for
    // each tab of `subtype`.
    static constexpr int kMaps[] = {1, 7}, kWorksTab = 2, kWorks[] = {2, 3, 4, 6, 8};
    Ref<Object> map;
};

const Registered<TechSystem> ranksEntry("TechSystem");
const Registered<keJiRander> nodeEntry("keJiRander");
const Registered<TechMap> mapEntry("TechMap");
const Registered<treePanel> treeEntry("treePanel");

}  // namespace
