/*
 * Turns an entry of the weapon rules into what the screens show, from the row of its weapon and
 * its level. shengBinRander fills the small cell that slots and bag share, WeaponDetails the long
 * view. The sentence about a weapon and its list of values draw on the same sources, blowOf and
 * the formats of shenBinCtrl, so that both tell the same numbers. init clears the mark of the main
 * slot, so a cell has to be filled before it is marked.
 */
#include "weapons/WeaponView.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "state/GameRuning.h"
#include "state/Player.h"

using namespace weapons;
using std::to_string;

static const Registered<shengBinRander> cellEntry("shengBinRander");
static const Registered<WeaponDetails> detailsEntry("WeaponDetails");

namespace {

// Weapon ids.
constexpr int kSwordDemon = 109, kHealingVase = 201;
constexpr int kFirstWithMain = 213, kLastWithMain = 217;  // they last as long as the main weapon's skill
struct Kind { const char *mark, *name; };
// Indexed by shenbingType, so the order must stay that of the enum. A cell shows the mark,
// sentences use the name.
const List<Kind> kKinds = {{"", ""}, {"主", "主神兵"}, {"绝", "绝技神兵"}, {"势", "常驻神兵"}};

// The ids are tested before the type, as they are exceptions to it. ContinueTime is cut to whole
// seconds: 4500 gives "4秒".
std::string durationOf(const shenbing_skillInfo& row) {
    if (row.id == kHealingVase) return {};             // it heals at once; all others tell their time
    if (row.id >= kFirstWithMain && row.id <= kLastWithMain) return "随主神兵";
    return row.type == SHI || row.id == kSwordDemon ? "全局" : to_string(row.ContinueTime / 1000) + "秒";
}

// Its damage is told.
bool strikes(const shenbing_skillInfo& row) { return row.type == MIAN && row.thisMianNoHate != 1; }

// In the words of a row, Y stands for the damage of a weapon that strikes, for the first effect of any other; X for the second effect.
std::string describe(const shenbing_skillInfo& row, int lv) {
    const auto red = [](const std::string& words) { return Helper::getColorName(words, "#FF0000"); };
    const std::optional<WeaponValue> blow = blowOf(row, lv);
    // The damage with its own added power comes first, then the plain damage, and for a weapon
    // that doesn't strike the first effect. The format takes lv - 1, as in effectsOf.
    const std::string first = blow ? blow->now : strikes(row) ? to_string(row.getHate()) : shenBinCtrl::getShenBinAttrFormat(row, lv - 1, 1);
    const std::string words = text::replaced(row.desc, "Y", red(first));
    return row.effect2.empty() ? words : text::replaced(words, "X", red(shenBinCtrl::getShenBinAttrFormat(row, lv - 1, 2)));
}

// The tip of a fragment in the item list: told for level 1, at which a new copy starts. What is
// left is held at 0, should the worn weapons cost more than he has.
std::string effectOfItem(const Item& item) {
    const shenbing_skillInfo* weapon = SD::shenbing_skillInfo_Dic.find(item.value);
    if (!weapon) return "";
    const int left = std::max(0, getShenShi(game) - shenBinCtrl::costShenShi());
    return describe(*weapon, 1) + "\n佩戴占神识" + to_string(weapon->shenshicost) + "，你尚余" + to_string(left);
}
// The variable exists for its initializer, which enters the function for this kind of item at
// program start.
[[maybe_unused]] const bool told = (effectsOfItems.emplace(ItemKind::Weapon, effectOfItem), true);

}  // namespace

// Takes any number: 0 or less gives five hollow stars, more than kTopStar five full ones.
std::string starsOf(int stars) {
    std::string all;
    for (int i = 0; i < kTopStar; ++i) all += i < stars ? "★" : "☆";
    return all;
}

std::string nameOfKind(int type) { return kKinds[type].name; }

void shengBinRander::init(const Entry& entry) {
    const bool holds = entry.itemid > 0;
    imgMianBK->activate(false);
    imginfoBack->activate(holds);
    empty->activate(!holds);
    // Item 0 has no row, so an empty slot must leave before rowOf.
    if (!holds) return;
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    imgQuality->quality = row.colorlevel;
    imgIcon->setPicture(row.icon_info);
    txtName->set(row.name);
    txtType->set(kKinds[row.type].mark);
    txtNeedShenShi->set(to_string(row.shenshicost));
    txtNumber->set(entry.copy ? "" : "x" + to_string(entry.num));
    // Fragments show level 1 and one star, which is what a copy made of them has.
    txtLv->set(to_string(entry.copy ? entry.copy->lv : 1) + "级");
    txtStars->set(starsOf(entry.copy ? entry.copy->start : 1));
    gameEquiped->activate(entry.copy && entry.copy->index > 0);
}

// The sword demon strikes with "花落", so his first value is told by that name.
List<WeaponValue> effectsOf(const shenbing_skillInfo& row, int lv) {
    List<WeaponValue> lines;
    for (const int id : Helper::getSplitArray(row.upgradeEffect)) {
        const shenbing_type& kind = SD::shenbing_type_dic.at(id);
        // The count of lines so far picks the effect: none yet means effect 1, one means effect 2.
        // So both values must be made before the line is added.
        const auto at = [&](int level) { return kind.jiajian + shenBinCtrl::getShenBinAttrFormat(row, level - 1, lines.count() + 1); };
        const int next = nextRise(lines.empty() ? row.effect1 : row.effect2, lv);
        // At level 4 with the next change at 6, the text begins with "6级 "; with the change at 5
        // it has no such start. A `next` of 0 leaves the text empty.
        const std::string when = next > lv + 1 ? to_string(next) + "级 " : "";
        lines.add({row.id == kSwordDemon && lines.empty() ? "花落伤害" : kind.name, at(lv), next ? when + at(next) : ""});
    }
    return lines;
}

std::optional<WeaponValue> blowOf(const shenbing_skillInfo& row, int lv) {
    constexpr int kPower = 9001;                       // what it adds to its own blows
    if (!strikes(row) || Helper::getSplitArray(row.upgradeEffect)[0] != kPower) return {};
    // effect1 is a percentage: a damage of 200 with 100 percent gives 400. The fraction is
    // dropped.
    const auto at = [&](int level) { return to_string(toInt(float(row.getHate()) * (1 + shenBinCtrl::getShenBinAttr(row, level).effect1 / 100))); };
    return WeaponValue{"实际伤害", at(lv), lv < kTopLevel ? at(lv + 1) : ""};  // this power rises with each level
}

// Needs an entry with a weapon; unlike a cell, it has no look for an empty one.
void WeaponDetails::show(const Entry& entry) {
    const shenbing_skillInfo& row = rowOf(entry.itemid);
    const int lv = entry.copy ? entry.copy->lv : 1;
    head->show(row.icon_info, row.colorlevel, row.name,
               nameOfKind(row.type) + "  神识 " + to_string(row.shenshicost) + "\n" +
                   (entry.copy ? to_string(lv) + "级  " + starsOf(entry.copy->start) : "碎片 x" + to_string(entry.num)));
    txtDesc->set(describe(row, lv));

    List<WeaponValue> lines = effectsOf(row, lv);
    if (strikes(row)) lines.insert(lines.begin(), {"伤害", to_string(row.getHate())});
    if (const auto blow = blowOf(row, lv)) lines.add(*blow);
    if (row.type == MIAN) lines.add({"冷却时间", to_string(row.cd / 1000) + "秒"});
    if (const std::string lasts = durationOf(row); !lasts.empty()) lines.add({"持续时间", lasts});
    fillList<BeforeAfter>(*values, "beforeAfter", lines, [](BeforeAfter& cell, const WeaponValue& line) { cell.show(line.name, line.now); });
}

void showSlots(ListView& list, const std::string& strequip, std::function<void(const Entry&, bool)> tapped) {
    List<std::pair<Entry, bool>> slots;
    // The list is still empty when the first slot is added, which marks that slot as the main one.
    for (const Entry& entry : slotsOf(strequip)) slots.add({entry, slots.empty()});
    list.fill<shengBinRander>(slots, [tapped](shengBinRander& cell, const std::pair<Entry, bool>& slot) {
        cell.init(slot.first);
        // init marks copies that are worn now, which would mislead in the slots of a stored plan.
        cell.gameEquiped->activate(false);
        if (slot.second) cell.setIsEquip0Index();
        if (tapped) cell.object().getOrAdd<Button>().onTap([tapped, slot] { tapped(slot.first, slot.second); });
    });
}

// Wearing goes before raising; beiBaoPanel relies on this order to tell which of the two is meant.
Entry nextHelp() {
    const Entry better = nextToWear();
    return better.itemid > 0 ? better : nextToRaise();
}

void bindSense(Object& screen) {
    partOf<Text>(screen, "txtShenShi").shows([] { return to_string(shenBinCtrl::costShenShi()) + "/" + to_string(getShenShi(game)); });
    partOf<Button>(screen, "btnHelper").onTap([help = Ref<Object>(nodeBelow(screen, "helpPage"))] { help->activate(true); });
}
