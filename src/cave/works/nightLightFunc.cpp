/*
 * Runs the panel of a building whose wicks sit in a list in the player's data, with no copy kept
 * here. Taps lead to insert() or remove(), which move one wick between stock and list and then
 * call changed() to save and redraw. The panel shows either its summary or the chooser, never
 * both.
 */
#include "cave/works/JobFunc.h"

using std::to_string;

namespace {

// The night lamp holds the wicks that the time away burns.
class nightLightFunc : public BuildingFunc {
    static constexpr int kMostWicks = 3;
    static List<int>& listLights() { return model().data.listLights; }
    // Only the front wick can burn, and it stays in the list meanwhile, so it still takes up one
    // of the places.
    static bool burns(int place) { return place == 0 && model().data.leftShiShaMinutes > 0; }
    std::string StateInfoText() const override { return finished() ? "离线时汇聚天地灵气" : ""; }
    std::string adviceText() const override { return finished() && listLights().empty() ? "灯里没有灯芯，离开时只算一成" : ""; }

    void FuncOpenEvent(Object& opened) override {
        partOf<Text>(opened, "buildDesc").set("你离开洞府的时间，工地只算一成，食堂、丹炉与农田另加一成。灯芯燃着时，这一成变作两成或四成。");
        partOf<Button>(opened, "Button_SelectLight").onTap([this] { showAllLights(); });
        partOf<Button>(opened, "close").onTap([&opened] { showChooser(opened, false); });
        showSelectLights();
    }

    static void showChooser(const Object& panel, bool shown) {
        nodeBelow(panel, "selectLight").activate(shown);
        nodeBelow(panel, "summary").activate(!shown);
    }

    static void showWick(Object& cell, int wick, const std::string& note, int seconds) {
        partOf<Image>(cell, "icon").setPicture(itemRow(wick).icon);
        partOf<Text>(cell, "name").set(itemRow(wick).name + note);
        // Rounding comes before toInt(), so that a product such as 28.9999 shows as 29%.
        partOf<Text>(cell, "gain").set(DatetimeHelper::inWholeMinutes(seconds) + " " + to_string(toInt(roundEven(cave::getLightXiaoLV(wick) * 100))) + "%");
    }

    static int burnOf(int wick) { return itemRow(wick).value * 3600; }  // its value: hours

    void showSelectLights() {
        int place = 0, covered = 0;
        fillList(nodeBelow(*openPanel, "panel1"), "wickCell", listLights(), [&](Object& cell, int wick) {
            const int seconds = burns(place) ? model().data.leftShiShaMinutes : burnOf(wick);  // not minutes, despite the name
            // With 1800 s left on the burning wick and a fresh one of value 2 behind it, this
            // gives 1800 + 7200 = 9000 s.
            covered += seconds;
            showWick(cell, wick, burns(place) ? " 燃烧中" : "", seconds);
            nodeBelow(cell, "btnDel").activate(true);
            // The place moves on only here, after burns() has been asked about this cell.
            cell.need<Button>().onTap([this, wick, at = place++] {
                // The question may outlast this object, hence the Ref that is tested before the
                // call.
                showConfimPanel("确定移除此灯芯吗？", [self = Ref(this), wick, at] { if (self) self->remove(at, wick); });
            });
        });
        nodeBelow(*openPanel, "aura").activate(covered > 0);
        partOf<Text>(*openPanel, "covered").set(covered > 0 ? "灯中的灯芯还可燃" + DatetimeHelper::inWholeMinutes(covered) : "灯里还没有灯芯");
    }

    void showAllLights() {
        List<int> held{111038, 111039, 111040, 111041};    // all wicks
        std::erase_if(held, [](int wick) { return model().stock(wick) < 1; });
        showChooser(*openPanel, true);
        nodeBelow(*openPanel, "noWicks").activate(held.empty());
        fillList(nodeBelow(*openPanel, "wicks"), "wickCell", held, [this](Object& cell, int wick) {
            showWick(cell, wick, "×" + to_string(model().stock(wick)), burnOf(wick));
            cell.need<Button>().onTap([this, wick] { insert(wick); });
        });
    }

    void insert(int wick) {
        // Checked before take(), so a full lamp costs no wick.
        if (listLights().count() >= kMostWicks) return showTips("暂时只能添加3个灯芯");
        if (!model().take({{wick, 1}})) return;
        listLights().add(wick);
        changed();
    }

    void remove(int place, int wick) {
        // The list may have changed while the question was open: place 1 is out of range once a
        // list of two has shrunk to one.
        if (place >= listLights().count() || listLights()[place] != wick) return;
        if (burns(place)) return showTips("此灯芯已经开始燃烧，无法移除");
        listLights().removeAt(place);
        model().ResourceChange({{wick, 1}}, true);
        changed();
    }

    void changed() {
        // Saves even with the panel closed, when there is nothing to redraw.
        model().SavePlayerData();
        if (openPanel) showSelectLights(), showAllLights();  // the latter also after a removal: the wick can be chosen again
    }
};

const Registered<nightLightFunc> entry("nightLightFunc");

}  // namespace
