/*
 * Shows the sect techniques that the hero wears, opens a picker for each slot, and stores or loads
 * whole sets. LoadoutView only draws the playSaveEquipGongFa it is given; the screen has one such
 * view, the panel for loadouts two side by side. The screen keeps no copy of what is worn: fresh()
 * draws it anew from techniques::wornNow(), whenever the screen is shown and on the message
 * "fresh", which the panel sends up after storing or loading.
 */
#include "config/Sect.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/TechniquePicker.h"
#include "state/GameRuning.h"

namespace {

// Slots for four divine abilities, six mind arts and two talismans.
struct LoadoutView : Component {
    List<Ref<Object>> listShenTong, listXinFa, listFuFa;
    FIELDS(listShenTong, listXinFa, listFuFa)

    void show(const playSaveEquipGongFa& loadout) {
        // Arts have no fixed slot: the n-th key goes into the n-th slot. Talismans are looked up
        // by slot number instead, so slot 0 may stay empty while slot 1 is filled.
        showArts<shenTongRander>(listShenTong, "shenTongRander", loadout.dicEquipShentong.keys(), SD::zongmen_shentong_dic);
        showArts<xinFaRander>(listXinFa, "xinFaRander", loadout.dicEquipXinFa.keys(), SD::zongmen_xinfa_dic);
        for (int i = 0; i < listFuFa.count(); ++i) {
            Object& holder = emptied(*listFuFa[i]);
            if (const int* onlyId = loadout.dicEquipNewFuFa.find(i)) name(*listFuFa[i], addCell("fuFaRander", holder).need<fuFaRander>().Init(*onlyId));
        }
    }

    template <class Cell>
    static void showArts(const List<Ref<Object>>& slots, std::string_view cell, const List<int>& ids, const auto& table) {
        for (int i = 0; i < slots.count(); ++i) {
            Object& holder = emptied(*slots[i]);
            // The slot is already emptied here, so a shorter loadout leaves nothing of the last
            // one behind. An id that the table lacks leaves its slot blank and never reaches
            // table.at().
            if (i >= ids.count() || !table.has(ids[i])) continue;
            Cell& icon = addCell(cell, holder).need<Cell>();
            icon.Init(ids[i]);
            name(*slots[i], table.at(ids[i]).name);
        }
    }

    // "烈焰剑诀·登仙" takes two lines.
    static void name(Object& slot, std::string words) { partOf<Text>(slot, "txtName").set(text::replaced(std::move(words), "·", "\n")); }

    static Object& emptied(Object& slot) {
        Object& holder = nodeBelow(slot, "holder");
        holder.eachChild([](Object& old) { old.destroy(); });
        name(slot, "");
        return holder;
    }
};

// Stores what is worn as a loadout, or puts one on: the left side goes to the right.
struct LoadoutPanel : Component {
    Ref<LoadoutView> left, right;
    Ref<TabBar> plans;
    Ref<Text> txtLeft, txtRight;
    Ref<Button> btnSave;
    FIELDS(left, right, plans, txtLeft, txtRight, btnSave)
    bool stores = true;                                // else it loads

    // Tabs count from 0, stored loadouts from 1.
    int number() const { return plans->chosen() + 1; }

    void made() override {
        plans->onChosen([this](int) { showSave(); });
        btnSave->onTap([this] { confirm(); });
    }

    void initSave(bool store) {
        stores = store;
        object().need<Window>().title = btnSave->label = stores ? "储存方案" : "载入方案";
        // showSave() reads stores, so the mode has to be set before a tab is chosen.
        plans->choose(0);
    }

    void showSave() {
        // Null when nothing is stored under this number: that side then shows empty slots, and its
        // title says so. What is worn stands on the left for storing and on the right for loading.
        const playSaveEquipGongFa* stored = game.zongMenData.dicEquipGongFa.find(number());
        (stores ? left : right)->show(techniques::wornNow());
        (stores ? right : left)->show(stored ? *stored : playSaveEquipGongFa{});
        (stores ? txtLeft : txtRight)->set("当前功法");
        (stores ? txtRight : txtLeft)->set(plans->names[plans->chosen()] + (stored ? "" : "（空）"));
    }

    void confirm() {
        // A load that fails returns here: the panel stays open, and the screen is not drawn again.
        if (stores) techniques::storeLoadout(number());
        else if (!techniques::loadLoadout(number())) return showTips("当前方案无法载入");
        object().activate(false);
        object().sendUp("fresh");
        showTips(stores ? "数据方案存储成功" : "载入方案成功");
    }
};

// What the hero takes into battle of the sects' techniques.
struct gongFaPanel : Component {
    Ref<LoadoutView> slots;
    Ref<LoadoutPanel> panelSave;
    Ref<Button> btnS1, btnS2, btnHelper;
    Ref<Object> helpPanel;
    FIELDS(slots, panelSave, btnS1, btnS2, btnHelper, helpPanel)
    static void messages(auto&& on) { on("fresh", &gongFaPanel::fresh); }

    void made() override {
        opensList(slots->listShenTong, ArtList::WearShenTong, Technique::ShenTong);
        opensList(slots->listXinFa, ArtList::WearXinFa, Technique::XinFa);
        for (const Ref<Object>& slot : slots->listFuFa) slot->need<Button>().onTap([this] { pickTalisman(); });
        btnS1->onTap([this] { openLoadouts(true); });
        btnS2->onTap([this] { openLoadouts(false); });
        btnHelper->onTap([this] { helpPanel->activate(true); });
    }

    // The list opens with the art of the slot chosen, or what would fit into a free one.
    void opensList(const List<Ref<Object>>& all, ArtList list, int kind) {
        for (int i = 0; i < all.count(); ++i)
            all[i]->need<Button>().onTap([=, this] {
                // Looked up at each tap, as the worn arts change while the screen exists. With 2
                // worn, slots 0 and 1 open the list at their own art, later slots at nextToWear(),
                // which is 0 when there is none.
                const List<int> worn = wornOf(kind);
                pickTechnique(list, object(), i < worn.count() ? worn[i] : techniques::nextToWear(kind));
            });
    }
    static List<int> wornOf(int kind) { return (kind == Technique::ShenTong ? game.zongMenData.dicEquipShentong : game.zongMenData.dicEquipXinFa).keys(); }

    void shown() override { fresh(); }

    void fresh() {
        // Comes before wornNow(), or the slots would still show the talisman that is taken off
        // here.
        techniques::dropLostTalisman();
        slots->show(techniques::wornNow());
        markNext(slots->listShenTong, Technique::ShenTong);
        markNext(slots->listXinFa, Technique::XinFa);
        markNextTalisman();
    }

    // The first free slot, when he has learnt what fits there.
    static void markNext(const List<Ref<Object>>& all, int kind) { markFree(all, wornOf(kind).count(), techniques::nextToWear(kind)); }
    // Talismans keep their slots: the second may be worn alone.
    void markNextTalisman() { markFree(slots->listFuFa, game.zongMenData.dicEquipNewFuFa.has(0) ? 1 : 0, techniques::nextTalisman()); }

    // free is the index of the slot to mark. With all 4 divine abilities worn it is 4, and no slot
    // matches. For talismans it is at most 1, so with both worn it takes the 0 from nextTalisman()
    // to keep the mark away.
    static void markFree(const List<Ref<Object>>& all, int free, int next) {
        for (int i = 0; i < all.count(); ++i) nodeBelow(*all[i], "mark").activate(next > 0 && i == free);
    }

    void pickTalisman() {
        if (game.danyaoSys.lstFuFa.empty()) return showTips("符法可在“宗门-祈符坛-制符”获取");
        pickTechnique(ArtList::Talismans, object());
    }

    void openLoadouts(bool store) {
        panelSave->object().activate(true);
        panelSave->initSave(store);
    }
};

const Registered<LoadoutView> viewEntry("LoadoutView");
const Registered<LoadoutPanel> loadoutEntry("LoadoutPanel");
const Registered<gongFaPanel> screenEntry("gongFaPanel");

}  // namespace
