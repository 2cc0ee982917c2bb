/*
 * Shows what the player owns for talismans: a bag with four lists, a list of finished talismans, a
 * picker of stones, and two small slots. The rune and stone lists hand each card a callback that
 * fills the same list again, so a change made there shows. The slots keep no copy of what is worn;
 * they look it up in the game state each time they are asked.
 */
#include "battle/skills/fufaSkill.h"
#include "crafts/Filled.h"
#include "crafts/talismans/TalismanViews.h"
#include "state/GameRuning.h"
#include "state/Progress.h"

using namespace talismans;

namespace {

// The callback calls this function again with the same arguments, so the refilled cells can open
// cards in turn. The list is captured by reference and must outlive the card.
void listStones(ListView& list, bool tellsUpgrades) {
    list.fill(ownedStones(), [&list, tellsUpgrades](Object& cell, int stone) {
        showStoneCell(cell, stone);
        cell.need<Button>().onTap([&list, tellsUpgrades, stone] { openStoneCard(stone, tellsUpgrades, [&list, tellsUpgrades] { listStones(list, tellsUpgrades); }); });
    });
}

void listRunes(ListView& list, int kind) {
    list.fill(ownedRunes(kind), [&list, kind](Object& cell, int rune) {
        showRuneCell(cell, rune);
        cell.need<Button>().onTap([&list, kind, rune] { openRuneCard(rune, true, [&list, kind] { listRunes(list, kind); }); });
    });
}

int runesThatExist(int kind) {
    int count = 0;
    for (const auto& [id, rune] : SD::fufa_fuwen_Dic) count += rune.type == kind;
    return count;
}

// All that the player has to make talismans of.
struct fufaPackage : Component {
    Ref<TabBar> tabs;
    Ref<ListView> papers, cores, runes, stones;
    FIELDS(tabs, papers, cores, runes, stones)

    void shown() override {
        // With 3 owned of 12, the tab reads the kind, then 3/12 on a second line. The counts are
        // taken when the bag is shown; refilling a list leaves them alone.
        const auto name = [](const char* kind, const List<int>& owned, int all) { return filled("{}\n{}/{}", kind, owned.count(), all); };
        tabs->setNames({name("符纸", ownedPapers(), SD::fufa_fuzhi_Dic.count()), name("核心", ownedRunes(kCore), runesThatExist(kCore)),
                        name("符文", ownedRunes(kOrdinary), runesThatExist(kOrdinary)), name("符石", ownedStones(), SD::fufa_fushi_Dic.count())});
        tabs->choose(0);
        papers->fill(ownedPapers(), showPaperCell);
        listRunes(*cores, kCore);
        listRunes(*runes, kOrdinary);
        listStones(*stones, true);
    }
};

struct allFuPanel : Component {                        // the finished talismans
    Ref<ListView> list;
    FIELDS(list)

    void shown() override {
        // showPaperCell() is given only the paper's id and finds the talisman from it, so this
        // works as long as a paper bears no more than one.
        list->fill(List<Shared<oneFu>>(game.danyaoSys.lstFuFa), [](Object& cell, const Shared<oneFu>& made) { showPaperCell(cell, made->fuzhiId); });
    }
};

struct ZhuangbeiFushiPanel : Component {               // the stones to choose from
    Ref<ListView> list;
    FIELDS(list)

    void shown() override { listStones(*list, false); }
};

// The one slot for a talisman stone, for any screen. It follows the stone that is worn by itself.
struct UI_ZhuangbeiFushi : Component {
    Ref<Image> icon_fushi;
    FIELDS(icon_fushi)

    static const fufa_fushi* worn() { return SD::fufa_fushi_Dic.find(game.danyaoSys.equipFushiId); }

    void made() override {
        icon_fushi->shows([] { return worn() ? worn()->icon : "white"; }).visibleIf([] { return worn() != nullptr; });
        object().need<Button>().onTap([] { OnClickFushi(); });
        if (Object* mark = object().find("lacksStone")) mark->need<RedDot>().visibleIf([] { return canWearStone() || canRaiseStone(); });
    }

    static void OnClickFushi() {
        // The callback does nothing because the image asks worn() by itself; the parameter has no
        // default, so it can't be left out.
        if (worn()) openStoneCard(worn()->id, false, [] {});
        else openScreen("ZhuangbeiFushiPanel");
    }
};

// The talismans that are worn, in one slot of any screen: the first, and how many when there are more. A tap tells what they do.
struct WornTalismans : Component {
    Ref<Image> icon;
    Ref<Text> count;
    FIELDS(icon, count)

    static List<const fufa_fuwen*> worn() {
        // Entries whose talisman or core rune isn't found are skipped, so the count can be lower
        // than the number of entries worn.
        List<const fufa_fuwen*> cores;
        for (const auto& [slot, onlyId] : game.zongMenData.dicEquipNewFuFa)
            if (const Shared<oneFu> made = getFuFaByOnlyId(game, onlyId))
                if (const fufa_fuwen* core = SD::fufa_fuwen_Dic.find(fufaSkill::coreRune(*made))) cores.add(core);
        return cores;
    }

    static std::string effects() {
        std::string words;
        // Each line ends with a break, so the hint that made() appends starts on a line of its
        // own; with nothing worn the hint stands alone.
        for (const fufa_fuwen* core : worn()) words += core->name + "：" + describe(*core) + "\n";
        return words;
    }

    void made() override {
        icon->shows([] { return worn().empty() ? "white" : worn()[0]->fufa_icon; }).visibleIf([] { return !worn().empty(); });
        count->shows([] { return worn().count() > 1 ? "x" + std::to_string(worn().count()) : ""; });
        object().need<Button>().onTap([] { showTips(effects() + "请前往宗门 祈符坛 装备"); });
    }
};

const Registered<fufaPackage> packageEntry("fufaPackage");
const Registered<allFuPanel> madeEntry("allFuPanel");
const Registered<ZhuangbeiFushiPanel> pickerEntry("ZhuangbeiFushiPanel");
const Registered<UI_ZhuangbeiFushi> slotEntry("UI_ZhuangbeiFushi");
const Registered<WornTalismans> wornEntry("WornTalismans");

}  // namespace
