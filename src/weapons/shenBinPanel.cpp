// The shrine with the slots of the divine weapons, and their plans.
#include "config/Skills.h"
#include "core/widgets/Remedies.h"
#include "state/GameRuning.h"
#include "weapons/WeaponView.h"

using namespace weapons;

namespace {

// Stores what is worn as a plan, or wears a plan; what is read lies left, what is overwritten right.
class shenBinFangAnPanel : public Component {
public:
    enum Mode { Save, Load };
    Ref<TabBar> tabs;
    Ref<ListView> listContentLeft, listContentRight;
    Ref<Text> txtLeft, txtRight;
    Ref<Button> btnSave;
    FIELDS(tabs, listContentLeft, listContentRight, txtLeft, txtRight, btnSave)
    std::function<void()> onChangePlan;

    void made() override {
        tabs->onChosen([this](int) { showPlan(); });
        btnSave->onTap([this] { apply(); });
    }

    void initSave(Mode mode) {
        // Set before the window opens and a tab is chosen, since showPlan reads it to decide the
        // sides.
        curSaveType = mode;
        object().need<Window>().title = btnSave->label = mode == Save ? "储存方案" : "载入方案";
        object().activate(true);
        tabs->choose(0);
    }

private:
    // Tabs count from 0, plans from 1: the first tab is plan 1.
    int plan() const { return tabs->chosen() + 1; }

    void showPlan() {
        // Saving reads what is worn, so that lies left and the plan right. Loading swaps both the
        // titles and the lists, which must stay in step.
        const bool saves = curSaveType == Save;
        (saves ? txtLeft : txtRight)->set("当前装备");
        (saves ? txtRight : txtLeft)->set(tabs->names[tabs->chosen()]);
        showSlots(saves ? *listContentLeft : *listContentRight, game.strShenBinEquip);
        showSlots(saves ? *listContentRight : *listContentLeft, planOf(plan()));
    }

    void apply() {
        // Saving can't be refused here. A refused load returns with the window still open and the
        // shrine not refreshed.
        if (curSaveType == Save) savePlan(plan());
        else if (const std::string refusal = loadPlan(plan()); !refusal.empty()) return showTips(refusal);
        showTips(curSaveType == Save ? "方案存储成功" : "方案载入成功");
        // Must be set by the owner before use. After a load it is more than a redraw: the refresh
        // of the shrine calls repairSlots, which loadPlan requires.
        onChangePlan();
        object().activate(false);
    }

    Mode curSaveType = Save;
};
const Registered<shenBinFangAnPanel> planEntry("shenBinFangAnPanel");

// Shows the worn weapons and leads on from them: a filled slot opens the details, an empty one the
// bag. Both the bag, when it hides, and the upgrade screen, when it closes, send a message that
// ends in refresh, so the slots follow what was changed there.
class shenBinPanel : public Component {
public:
    Ref<ListView> listContent;
    Ref<WeaponDetails> infoPanel;
    Ref<shenBinFangAnPanel> fangAnPanel;
    Ref<Button> btnS1, btnS2, btnNaJian, btnTanSuo, btnSelectChange, btnSelectUpgrade;  // S1, S2: save and load a plan; the bag; the draws
    FIELDS(listContent, infoPanel, fangAnPanel, btnS1, btnS2, btnNaJian, btnTanSuo, btnSelectChange, btnSelectUpgrade)
    static void messages(auto&& on) {
        on("refresh", &shenBinPanel::refresh);
        on("refreshFromUpgrade", &shenBinPanel::refresh);
    }

    void made() override {
        bindSense(object());
        fangAnPanel->onChangePlan = [this] { refresh(); };
        btnS1->onTap([this] { fangAnPanel->initSave(shenBinFangAnPanel::Save); });
        btnS2->onTap([this] { fangAnPanel->initSave(shenBinFangAnPanel::Load); });
        btnNaJian->onTap([this] { openBag(ALL, this); });
        // The button at home has the same mark. What the draws bring comes while this screen lies below theirs.
        partOf<RedDot>(btnNaJian->object(), "helps").visibleIf([] { return nextHelp().itemid > 0; });
        btnTanSuo->onTap([] { openScreen("choukaPanel"); }).visibleIf([] { return isPlaceOpen("探索"); });
        btnSelectChange->onTap([this] {
            infoPanel->object().activate(false);
            // The bag opens at the kind of this weapon, so that its copy is in the list when
            // setSelect looks for it. A null bag means that it didn't open.
            if (Object* bag = openBag(rowOf(chosen->itemid).type, this)) bag->send("setSelect", chosen->onlyid);
        });
        btnSelectUpgrade->onTap([this] { infoPanel->object().activate(false), openUpgrade(*chosen, *this); });
    }
    void shown() override { refresh(); }

    void refresh() {
        // Comes before the slots are read, as it may empty them. Since the bag, plans and upgrades
        // all return through refresh, this is where the slots are put right.
        repairSlots();
        showSlots(*listContent, game.strShenBinEquip, [this](const Entry& entry, bool main) { entry.copy ? onSelectShenBin(entry) : onOpenShenBinBag(main); });
    }

private:
    static Object* openBag(int type, const Component* root) {
        // Without a single copy or fragment line in store the player gets a tip instead of an
        // empty bag, and callers get null.
        if (game.dicShenBin.empty()) return showTips("纳戒中暂无神兵"), nullptr;
        Object* bag = openScreen("beiBaoPanel", root);
        if (bag) bag->send("setShowType", type);
        return bag;
    }

    void onSelectShenBin(const Entry& entry) {
        // Kept for the two buttons of the details, which read it without a test; so it is set
        // before the panel is shown.
        chosen = entry.copy;
        infoPanel->object().activate(true);
        infoPanel->show(entry);
    }

    void onOpenShenBinBag(bool mainSlot) {
        openBag(mainSlot ? MIAN : JUE, this);          // the other slots take both other kinds; JUE is the first
    }

    Shared<shengbinLV> chosen;
};
const Registered<shenBinPanel> entry("shenBinPanel");

}  // namespace
