/*
 * Fills the cells, cards and lists that show talismans, runes and stones. The open functions find
 * a card by its screen name and hand it an id or table row with a callback. A card draws itself
 * from the rules, and after an upgrade it redraws itself first and then runs the callback, so that
 * the screen behind can follow. The draw functions build runes and papers from templates and first
 * destroy what their holder contained, so they can be called again on the same cell.
 */
#include "crafts/talismans/TalismanViews.h"
#include "battle/skills/fufaSkill.h"
#include "config/Skills.h"
#include "core/widgets/WearButton.h"
#include "crafts/Filled.h"
#include "engine/ui/Area.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/Techniques.h"
#include "state/GameRuning.h"
#include "state/Progress.h"
#include "state/Sect.h"

namespace talismans {
namespace {

Object& drawRune(Object& holder, const fufa_fuwen& rune) {
    constexpr float kRoomOfOne = 180;                  // a rune of one field leaves some of its holder free
    holder.eachChild([](Object& old) { old.destroy(); });
    Object& shape = addCell(rune.fuwenPre, holder);
    const Vec2 size = sizeOf(shape), room = sizeOf(holder);
    // The smallest of three scales wins: fit the width, fit the height, or the cap for small
    // runes. In a holder of 360 by 360, a shape of 140 by 140 with UIScaleRate 1 would fit at 2.57
    // but gets 360 / 180 = 2. One of 420 by 140 gets 0.86 from its width.
    shape.setLocalScale(std::min({room.x / size.x, room.y / size.y, room.x / kRoomOfOne * float(rune.UIScaleRate)}));
    return shape;
}

// A rune's card, which turns into its upgrade.
struct fuwenTips : Component {
    Ref<Object> shape;
    Ref<Text> txtName, lv, desc, needfuneng, jiban, txtValues;
    Ref<CostButton> btnshengji;
    FIELDS(shape, txtName, lv, desc, needfuneng, jiban, txtValues, btnshengji)

    void show(const fufa_fuwen& rune, bool mayUpgrade, const std::function<void()>& changed) {
        const int level = getFuWenLv(game, rune.id);
        // Core runes have no upgrade here, whatever the caller allows. The same flag hides the
        // button and the gains of the next level, which valuesOf also computes at the top.
        const bool rises = mayUpgrade && rune.type == kOrdinary && level < rune.Maxlv;
        drawRune(*shape, rune);
        txtName->set(rune.name);
        lv->set(rune.type == kCore ? "" : filled("{}/{}级", level, rune.Maxlv));
        desc->set(describe(rune));
        needfuneng->set((rune.EnergyCost ? filled("需要符能  {}", rune.EnergyCost) : "") + (rune.type == kCore ? "　" + cooldownOf(rune) : ""));
        jiban->set(bondWords(rune, level));
        std::string lines;
        for (const Value& value : valuesOf(rune, level)) lines += value.line() + (rises && !value.gain.empty() ? "　<color=#1F8F62>下一级 " + value.gain + "</color>\n" : "\n");
        txtValues->set(lines);
        btnshengji->object().activate(rises);
        // The row is captured by reference, so it must come from the table and not from a
        // temporary. The callback is copied, because the tap comes after this call has ended.
        btnshengji->costs([&rune] { return runeCost(rune.id); }).onTap([this, &rune, changed] { upgrade(rune, changed); });
    }

    // `changed` is taken by value on purpose: show gives the button a new handler, and the old
    // one, which held the callback, may be gone by the time it is called below.
    void upgrade(const fufa_fuwen& rune, std::function<void()> changed) {
        if (!upgradeRune(rune.id)) return showTips("升级资源不足");
        showSuccess("符文升级成功");
        show(rune, true, changed);
        changed();
    }
};

// A stone's card: to wear it and to upgrade it.
struct fushiTips : Component {
    Ref<Image> icon;
    Ref<Text> txtName, lv, desc, baseeffect, txtTop;
    Ref<Button> btnEquip;
    Ref<CostButton> btnshengji;
    FIELDS(icon, txtName, lv, desc, baseeffect, txtTop, btnEquip, btnshengji)
    int id = 0;
    bool tellsUpgrades = false;
    std::function<void()> changed;

    void made() override {
        // The order matters little to the stone but keeps the card right: it is redrawn from the
        // new state before the screen behind is told.
        btnEquip->onTap([this] { toggleStone(id), fresh(), changed(); });
        partOf<RedDot>(btnshengji->object(), "helps").visibleIf([this] { return helps(); });
        btnshengji->costs([this] { return id ? stoneCost(id) : Cost(); }).onTap([this] {
            if (!upgradeStone(id)) return showTips("升级资源不足");
            if (tellsUpgrades) showSuccess("符石升级成功");
            fresh();
            changed();
        });
    }

    // canRaiseStone speaks of the worn stone, not of this card's, so the ids must agree before the
    // dot may show.
    bool helps() const { return id == game.danyaoSys.equipFushiId && canRaiseStone(); }

    void fresh() {
        const fufa_fushi& stone = SD::fufa_fushi_Dic.at(id);
        const int level = stoneLevel(id);
        const bool rises = level < stone.GetEnergys.count();
        const auto gain = [&](const List<int>& values, const std::string& unit) {
            // The lists start at index 0 for level 1, so values[level] is already the next level:
            // at level 3 this is values[3] - values[2]. At the top there is no such entry, and
            // `rises` keeps it from being read.
            const int more = rises ? values[level] - values[level - 1] : 0;
            return more > 0 ? filled("\n<color=#1F8F62>下一级 +{}{}</color>", more, unit) : "";
        };
        icon->setPicture(stone.icon);
        txtName->set(stone.name);
        lv->set(filled("{}级", level));
        desc->set(describe(stone, level) + gain(stone.Effects, stone.houzhui));
        const double spent = std::round(energySpent() * 10) / 10;
        // The line about what worn talismans use appears only if it rounds to more than 0, so not
        // when none is worn.
        baseeffect->set(filled("每秒回复符能：{}{}", stone.GetEnergys[level - 1], gain(stone.GetEnergys, "")) + (spent > 0 ? filled("\n随身符法每秒约用{}，再多无益", spent) : ""));
        showWorn(*btnEquip, game.danyaoSys.equipFushiId == id);
        btnshengji->object().activate(rises);
        txtTop->object().activate(!rises);
    }
};

// A talisman in the list from which they are put on.
struct fufaSelectRander : Component {
    Ref<DetailHead> head;
    Ref<Text> desc;
    Ref<Object> values;
    Ref<Image> equiped;
    Ref<Button> btn;
    FIELDS(head, desc, values, equiped, btn)
    static void messages(auto&& on) { on("Init", &fufaSelectRander::Init); }

    // The talisman must have a core rune, whose row is looked up here and in showSkill.
    void Init(Shared<oneFu> fu) {
        showSkill(*head, *fu);
        desc->set(describe(SD::fufa_fuwen_Dic.at(fufaSkill::coreRune(*fu))));
        showValues(*values, valuesOf(*fu, false));
        relabel(*fu);
        partOf<RedDot>(btn->object(), "helps").visibleIf([id = fu->onlyId] { return techniques::nextTalisman() == id; });
        // Relabelling this row alone is enough, because a talisman is refused when both slots are
        // taken and never pushes another out.
        btn->onTap([this, fu] { toggleWorn(*fu) ? relabel(*fu) : showTips("只能装备2件符法"); });
    }

    void relabel(const oneFu& fu) {
        // Read back from the game's records, not assumed from the tap, so the same function serves
        // for the first drawing and after a change.
        const bool worn = getFuFaIsEquiped(game, fu);
        equiped->object().activate(worn);
        showWorn(*btn, worn);
    }
};

const Registered<fuwenTips> runeEntry("fuwenTips");
const Registered<fushiTips> stoneEntry("fushiTips");
const Registered<fufaSelectRander> pickEntry("fufaSelectRander");

}  // namespace

// The saved positions belong to the scale of the paper they were laid on, so the runes get that
// paper's runeScale, 0.8 or 0.6, and keep their spacing.
void drawPaper(Object& layer, const oneFu& talisman) {
    layer.eachChild([](Object& old) { old.destroy(); });
    addCell(SD::fufa_fuzhi_Dic.at(talisman.fuzhiId).fuzhiPre, layer);
    for (const auto& [rune, placed] : talisman.dicFuWen) {
        Object& shape = addCell(SD::fufa_fuwen_Dic.at(rune).fuwenPre, layer);
        shape.setLocalScale(Paper(talisman.fuzhiId).runeScale);
        shape.setLocalPosition({placed->x, placed->y});
    }
}

Object& showRuneCell(Object& cell, int id) {
    const fufa_fuwen& rune = SD::fufa_fuwen_Dic.at(id);
    partOf<Text>(cell, "txtName").set(rune.name);
    // Core runes aren't levelled here, so their grade stands in the place of the level.
    partOf<Text>(cell, "lv").set(rune.type == kCore ? gradeName(rune.quality) : filled("{}级", getFuWenLv(game, id)));
    nodeBelow(cell, "used").activate(bool(getFuWenUsedIn(game, id)));
    return drawRune(nodeBelow(cell, "holder"), rune);
}

void showPaperCell(Object& cell, int paper) {
    const Shared<oneFu> made = getFuFaByfzId(game, paper);
    // If nothing has been made on this paper yet, a talisman without runes stands in, and
    // drawPaper then shows the bare sheet.
    drawPaper(nodeBelow(cell, "holder"), made ? *made : oneFu{.fuzhiId = paper});
    partOf<Text>(cell, "txtName").set(SD::fufa_fuzhi_Dic.at(paper).name);
    partOf<Text>(cell, "desc").set(SD::fufa_fuzhi_Dic.at(paper).desc);
}

void showStoneCell(Object& cell, int stone) {
    partOf<Image>(cell, "icon").setPicture(SD::fufa_fushi_Dic.at(stone).icon);
    partOf<Text>(cell, "txtName").set(SD::fufa_fushi_Dic.at(stone).name);
    partOf<Text>(cell, "lv").set(filled("{}级", stoneLevel(stone)));
    nodeBelow(cell, "used").activate(game.danyaoSys.equipFushiId == stone);
}

void showSkill(DetailHead& head, const oneFu& talisman) {
    const fufa_fuwen& core = SD::fufa_fuwen_Dic.at(fufaSkill::coreRune(talisman));
    const fufaSkill skill(talisman);
    // The lengthening comes from the talisman's own runes, so the time shown here can be longer
    // than on the card of its core rune alone.
    const std::string cooldown = cooldownOf(core, double(skill.getAttr(AttrType::ammotime)));
    constexpr bool kIsArt = true;
    const std::string note = filled("{} · 符能消耗：{}\n{}", gradeName(core.quality), skill.costFuNeng, cooldown);
    head.show(core.fufa_icon, frameOfGrade(core.quality), core.name, note, kIsArt);
}

void showValues(Object& parent, const List<Value>& values) {
    fillList<Text>(parent, "fufaAttrRander", values, [](Text& line, const Value& value) { line.set(value.line()); });
}

void openRuneCard(int rune, bool mayUpgrade, std::function<void()> changed) {
    // Passes the row of the table itself, which the card's handlers go on referring to while it is
    // open.
    openScreen("fuwenTips")->need<fuwenTips>().show(SD::fufa_fuwen_Dic.at(rune), mayUpgrade, changed);
}

void openStoneCard(int stone, bool tellsUpgrades, std::function<void()> changed) {
    auto& card = openScreen("fushiTips")->need<fushiTips>();
    card.id = stone;
    card.tellsUpgrades = tellsUpgrades;
    card.changed = std::move(changed);
    // Comes last, since it looks up the row of `id` and would fail or show another stone if the
    // fields weren't set yet.
    card.fresh();
}

}  // namespace talismans
