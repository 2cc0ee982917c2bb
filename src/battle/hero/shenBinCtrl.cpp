/*
 * Keeps track of which divine weapons the player wears and reads their values from the tables. The
 * slots are one saved text of copy ids, which slots() splits and setSlots() joins again; findWorn
 * turns those ids into copies for the queries built on it. A copy also carries its own slot in
 * `index`, and the cost in divine sense goes by that, so both records must change together.
 * getShenBingList collects what is worn into the caller's list and refills besideMain, which
 * answers for the slots beside the main one while a fight runs.
 */
#include "battle/hero/shenBinCtrl.h"
#include "battle/hero/AttrTable.h"
#include "config/Amounts.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Player.h"
#include "state/Saves.h"

// Divine weapons and their slots. What they do in a battle: shenBinSkills.cpp.

namespace shenBinCtrl {

// ---- A weapon ----------------------------------------------------------------------------------------------------

Shared<shengbinLV> getShenBin(int onlyid) {
    // An empty slot holds 0, so it ends here without a search.
    if (onlyid <= 0) return {};
    for (const auto& [item, weapons] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : weapons.list)
            if (copy->onlyid == onlyid) return copy;
    return {};
}

static int weaponId(const shengbinLV& lv) { return SD::Item_Dic.at(lv.itemid).value; }
const shenbing_skillInfo& getShenBinInfo(const shengbinLV& lv) { return SD::shenbing_skillInfo_Dic.at(weaponId(lv)); }

// Its effects stand in the table as whole numbers of this part: 10 means tenths.
static int unitOf(const shenbing_skillInfo& row) { return row.ispoint == 2 ? 100 : row.ispoint == 1 ? 10 : 1; }

// Levels count from 1, the split lists from 0. With ispoint 1 and a first effect of 10, 15, 20,
// level 2 gives 15 / 10 = 1.5.
shenbinAttr getShenBinAttr(const shenbing_skillInfo& row, int lv) {
    const auto unit = float(unitOf(row));
    const List<int> second = Helper::getSplitArray(row.effect2);  // a lone number means none
    return {float(Helper::getSplitArray(row.effect1)[lv - 1]) / unit, second.count() > 1 ? float(second[lv - 1]) / unit : 0};
}

std::string getShenBinAttrFormat(const shenbing_skillInfo& row, int place, int attr) {
    if (attr != 1 && attr != 2) return {};
    const int value = Helper::getSplitArray(attr == 1 ? row.effect1 : row.effect2)[place];
    const double shown = shownAmount(Helper::getSplitArray(row.upgradeEffect)[attr - 1], value) / unitOf(row);
    const std::string number = text::format(shown, row.ispoint == 1 ? "0.0" : row.ispoint == 2 ? "0.00" : "0.##");
    return number + (attr == 1 ? row.houzhui : row.houzhui2);
}

int getShenBinAttVal(const shengbinLV& lv, int attType) {
    const shenbing_skillInfo& row = getShenBinInfo(lv);
    // The place of the attribute picks the effect: if the row raises attributes 5 and 9, asking
    // for 9 finds place 1 and reads effect2.
    const int which = Helper::getSplitArray(row.upgradeEffect).indexOf(attType);
    return which < 0 ? 0 : Helper::getSplitArray(which == 0 ? row.effect1 : row.effect2)[lv.lv - 1];
}

// ---- The slots ---------------------------------------------------------------------------------------------------

namespace {
AttrTable besideMain;  // ids of the weapons from slot 2 on, as the fight under way began

// Returns a split copy, so a change counts only after setSlots.
List<int> slots() {
    if (game.strShenBinEquip.empty()) {
        game.strShenBinEquip = "0,0,0,0,0,0";
        saveData();
    }
    return Helper::getSplitArray(game.strShenBinEquip);
}

void setSlots(const List<int>& slots) {
    std::string joined;
    for (const int onlyid : slots) Helper::append(joined, std::to_string(onlyid));
    game.strShenBinEquip = joined;
}

// Calls with the slot and the copy of each one worn, until the visitor says true.
template <class Visit>
bool findWorn(Visit&& visit) {
    int slot = 0;
    for (const int onlyid : slots()) {
        // Counted before the lookup, so empty slots and ids without a copy still take up a number.
        ++slot;
        if (const Shared<shengbinLV> copy = getShenBin(onlyid); copy && visit(slot, copy)) return true;
    }
    return false;
}
}  // namespace

void getShenBingList(List<Shared<shengbinLV>>& list, Dict<int, shenbinAttr>& attrs) {
    besideMain.clear();
    findWorn([&](int slot, const Shared<shengbinLV>& copy) {
        const shenbing_skillInfo& row = getShenBinInfo(*copy);
        list.add(copy);
        // Of two copies with the same weapon id both enter the list, but the values come from the
        // one in the lower slot.
        if (!attrs.has(row.id)) attrs.set(row.id, getShenBinAttr(row, copy->lv));
        if (slot > 1) besideMain.set(row.id, 1);
        return false;
    });
}

// The division is between whole numbers and happens for each copy before adding: two weapons of 15
// tenths add 1 each, 2 in all and not 3.
void getAttr(Dict<int, int>& buff, Dict<int, int>& fuzhu) {
    findWorn([&](int, const Shared<shengbinLV>& copy) {
        const shenbing_skillInfo& row = getShenBinInfo(*copy);
        if (row.type != 2 && row.type != 3) return false;
        for (const int attribute : Helper::getSplitArray(row.upgradeEffect))
            (row.type == 2 ? buff : fuzhu)[attribute] += getShenBinAttVal(*copy, attribute) / unitOf(row);
        return false;
    });
}

// `index` must lie between 1 and the present number of slots.
int getOnlyIDEquiped(int index) { return slots()[index - 1]; }
Shared<shengbinLV> getEquipedShenBing(int index) { return getShenBin(getOnlyIDEquiped(index)); }
bool shenBinItem(int) { return findWorn([](int, const auto&) { return true; }); }

bool haveEquipShenBin(int sbid) {
    return findWorn([&](int, const Shared<shengbinLV>& copy) { return weaponId(*copy) == sbid; });
}
bool haveShenBinType(int type) {
    return findWorn([&](int, const Shared<shengbinLV>& copy) { return getShenBinInfo(*copy).type == type; });
}

const shenbing_skillInfo* getFirstEquipShenBin() {
    // One full pass for each type, so an attacking weapon in slot 5 wins over a "jue" weapon in
    // slot 1. With only type 3 worn the result is null.
    for (const int type : {1, 2}) {
        const shenbing_skillInfo* first = nullptr;
        findWorn([&](int, const Shared<shengbinLV>& copy) {
            const shenbing_skillInfo& row = getShenBinInfo(*copy);
            if (row.type == type) first = &row;
            return first != nullptr;
        });
        if (first) return first;
    }
    return nullptr;
}

int costShenShi() {
    int sum = 0;
    for (const auto& [item, weapons] : game.dicShenBin)
        for (const Shared<shengbinLV>& copy : weapons.list)
            if (copy->index > 0) sum += getShenBinInfo(*copy).shenshicost;
    return sum;
}

Shared<shengbinLV> getEquipSameShenBin(int itemid) {
    if (const shengbin* weapons = game.dicShenBin.find(itemid))
        for (const Shared<shengbinLV>& copy : weapons->list)
            if (copy->itemid == itemid && copy->index > 0) return copy;
    return {};
}

// Formulas ask this at each critical hit; nothing changes hands once a battle has begun.
bool getHasEquipedInBeiBao(int sbid) { return game.fightCtrl ? besideMain.has(sbid) : ::getHasEquipedInBeiBao(game, sbid); }

struct Widening { int weapon, slots; };  // slots: how many a worn weapon adds
// The order matters: with 328 and 320 both worn, 320 stands earlier and its 6 slots count.
static constexpr Widening kWidenings[] = {{320, 6}, {325, 6}, {329, 6}, {330, 6}, {337, 6}, {345, 6}, {328, 3}, {370, 12}};  // the first worn one counts

// Slots that were added stay until the last of these weapons is off.
void fitSlots() {
    constexpr int kLeast = 6, kMythOfWealth = 370;
    List<int> all = slots();
    // The global function is meant here: the one in this namespace answers from besideMain during
    // a fight.
    const auto worn = [](int weapon) { return ::getHasEquipedInBeiBao(game, weapon); };
    const auto widening = std::ranges::find_if(kWidenings, worn, &Widening::weapon);
    int count = all.count();
    // Without such a weapon the list is only cut, never lengthened: 12 become 6, and 6 stay 6.
    if (widening == std::end(kWidenings)) count = std::min(count, kLeast);
    else if (count < kLeast + widening->slots) count += widening->slots;  // once: 6 become 12, and 9 become 15
    if (worn(kMythOfWealth)) count = std::max(count, 18);  // 6 and its own 12, also when another one counted
    // Nothing to store, so repeated calls don't save each time.
    if (count == all.count()) return;
    // What falls out of the list is taken off: it would go on costing divine sense.
    for (int i = count; i < all.count(); ++i)
        if (const Shared<shengbinLV> copy = getShenBin(all[i])) copy->index = 0;
    all.resize(size_t(count));
    setSlots(all);
    saveData();
}

int getFreeSlot() {
    // Comes first, so that slots just added are offered and removed ones are not.
    fitSlots();
    const List<int> all = slots();
    for (int slot = 2; slot <= all.count(); ++slot)
        if (all[slot - 1] == 0) return slot;
    return -1;
}

static void put(int onlyid, int index, const char* logged, const char* loggedAfter) {
    List<int> all = slots();
    Log::debug(logged + std::to_string(index));
    Log::debug("strequip arr1:" + game.strShenBinEquip);
    // Overwrites whatever id stood there; the copy that it belonged to keeps its `index`.
    all[index - 1] = onlyid;
    setSlots(all);
    Log::debug(loggedAfter + game.strShenBinEquip);
}
void equip(int onlyid, int index) { put(onlyid, index, "equip.index=", "strequip arr 2:"); }
// The slot alone decides what is taken off; the id passed in is ignored.
void unEquip(int, int index) { put(0, index, "unEquip.index=", "strequip arr22:"); }

}  // namespace shenBinCtrl

// Both are emptied first because getShenBingList only adds: a second call would otherwise list
// each weapon twice and keep the values of old levels.
void smallShenBin::initShenBingData() {
    listShenBingLv.clear();
    dicShenBingAttr.clear();
    shenBinCtrl::getShenBingList(listShenBingLv, dicShenBingAttr);
}
