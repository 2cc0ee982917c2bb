/*
 * Applies the rules of a spirit's growth to the saved records and the config tables, and leaves
 * the drawing to the screens. Level, cap, quality and looks are not stored as such but worked out
 * from a few saved numbers together with the spirit's table row. An action first checks its own
 * condition, then pays, and only then changes the record and saves, so a refusal leaves the spirit
 * as it was. Actions that cost goods end in saveData(), the free ones in SaveDanYaoSystem().
 */
#include "equipment/spirits/SpiritRules.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "growth/cultivation/Cultivation.h"
#include "state/GameRuning.h"
#include "state/Progress.h"
#include "state/Saves.h"

namespace spirits {

namespace {

// One of the prices that a column joins by "_"; index from 0.
Cost groupOf(const std::string& costs, int index) { return std::string(text::split(costs, '_')[index]); }
// Null before the transformation, and also when skinId has no row in the table. The picture, head
// and name then fall back to those of the spirit's own kind.
const QLSkin* skinOf(const QILingData& spirit) { return spirit.isHuaXingSuccess ? SD::QLSkin_dic.find(spirit.skinId) : nullptr; }
// Returns the field itself, so the same helper reads the time of a loss in retryAt() and writes it
// in lose() and payFor().
auto& failTick(auto& spirit, Trial trial) { return trial == Trial::ShengLian ? spirit.lastShenLianGameFailTick : spirit.lastHuaXingGameFailTick; }
bool pay(const Cost& cost) { return affords(cost) && Wallet::pay(cost); }

// Doesn't save: refine() and transform() do so once they have made their own change. The condition
// is tested before the price, because costOf() has a price to look up only while the trial is
// open.
bool payFor(QILingData& spirit, Trial trial) {
    if (!isOpen(spirit, trial) || !pay(costOf(spirit, trial))) return false;
    failTick(spirit, trial) = 0;
    return true;
}

}  // namespace

List<Spirit> all() {
    List<Spirit> owned;
    // The store doesn't exist until the first recruit creates it; until then the list is empty.
    if (game.danyaoSys.qiLingDBSV)
        for (const auto& [onlyId, spirit] : game.danyaoSys.qiLingDBSV->dicQiLing) owned.add(spirit);
    return owned;
}

const qiLing& rowOf(const QILingData& spirit) { return SD::qiLingDic.at(spirit.id); }
// The table gives the quality at birth and each refining adds one: type 1 refined once is 2. The
// clamp keeps it within 1 to 3, which the lookups by quality - 1 depend on.
int getRealQuality(const QILingData& spirit) { return std::clamp<int>(rowOf(spirit).type + spirit.shenLianTimes, REN, Tian); }
// The column lists one highest level for each quality, so refining raises this limit without
// touching lv or maxlv.
int getMaxLv(const QILingData& spirit) { return Helper::getSplitArray(rowOf(spirit).lvmax)[getRealQuality(spirit) - 1]; }
// A new spirit's maxlv is 0, which counts as a cap of 10.
int getBreakMaxLv(const QILingData& spirit) { return std::max(spirit.maxlv, kLevelsABreakthrough); }

std::string pictureOf(const QILingData& spirit) { return skinOf(spirit) ? skinOf(spirit)->pic : "img_qiling_" + std::to_string(spirit.id); }
std::string headOf(const QILingData& spirit) { return skinOf(spirit) ? skinOf(spirit)->pictouxiang : "img_qiling_head_" + std::to_string(spirit.id); }
std::string nameOf(const QILingData& spirit) { return skinOf(spirit) ? skinOf(spirit)->name : rowOf(spirit).name; }
std::string badgeOf(const QILingData& spirit) { return "img_ui_qiling_lv_name_" + std::to_string(getRealQuality(spirit)); }

std::string qualityName(const QILingData& spirit) {
    constexpr const char* kNames[] = {"人阶", "地阶", "天阶"};
    return kNames[getRealQuality(spirit) - 1];
}

// Attack and hit points, at level 1 and at level 50, are four separate maxima, so the figures in
// one line may come from different spirits. Only the quality at birth counts here, not one reached
// by refining.
std::string worthOfQuality(int type) {
    enum { Attack = 1, HitPoints, Both };
    struct { double awake = 0, grown = 0; } attack, hitPoints;
    const auto compare = [](auto& best, const qiLing& row, int index) {
        best.awake = std::max<double>(best.awake, row.value(index, 1));
        best.grown = std::max<double>(best.grown, row.value(index, kTrialLevel));
    };
    for (const auto& [id, row] : SD::qiLingDic) {
        if (row.type != type) continue;
        if (row.basetype != HitPoints) compare(attack, row, 0);
        if (row.basetype != Attack) compare(hitPoints, row, row.basetype == Both);  // the second value, if it has both
    }
    const auto told = [](const auto& best) { return text::format(best.awake, "0") + "→" + text::format(best.grown, "0"); };
    return "攻击" + told(attack) + " 或 气血" + told(hitPoints);
}

// The letters Y, X and Z in its text stand for its values.
std::string describe(const qiLingAttr& power, int maxlv) {
    const List<int> values = power.valuesAt(maxlv);
    std::string words;
    for (const char letter : power.des) {
        const size_t place = std::string_view("YXZ").find(letter);
        // For any other character find() gives npos, which is larger than any size, so it is
        // copied as it is. So is a letter without a value: with two values, Y and X are replaced
        // and Z stays.
        if (place < values.size()) words += C::getColor(std::to_string(values[int(place)]), "#FF0000");
        else words += letter;
    }
    return words;
}

std::string asItStands(const qiLingAttr& power) {
    constexpr int kGuard = 6, kPieceLevels = 10;       // powers that go by his damage reduction, and by the levels of all he wears
    if (power.id == kGuard) {
        HeroAttributes hero;
        initCharInfo(hero);
        return "现为" + Helper::figure(hero.getDefense()) + "%。";
    }
    if (power.id != kPieceLevels) return {};
    int levels = 0, highest = 0;
    for (const ZhuangBeiCtrl::Piece& piece : ZhuangBeiCtrl::wornPieces()) levels += piece->lv, highest += ZhuangBeiCtrl::getLvLimite(piece);
    return "现为" + std::to_string(levels) + "级，所佩装备至多" + std::to_string(highest) + "级。";
}

// Wallet::lacking() names what is short by its item id, and 0 means that nothing is.
bool affords(const Cost& cost) {
    const int lacking = Wallet::lacking(cost);
    // With `lacks` the tip adds where the goods are found.
    if (lacking) lacks(lacking), showTips(lacking == Currency::Copper ? "铜币不足" : itemRow(lacking).name + "不足");
    return !lacking;
}

Spirit recruit() {
    const Cost incense = SD::qiLingRandDic.at(1).item, tiles(Currency::EndlessTiles, kTilesToRecruit);
    if (const int lacking = Wallet::lacking(incense)) return lacks(lacking), showTips(itemRow(lacking).name + "数量不足"), nullptr;
    Shared<qiLingDB>& store = game.danyaoSys.qiLingDBSV;
    const int kind = callSpirit(store ? store->zhaoMuTimes : 0);  // drawn first: a fault in its table then costs nothing
    // The incense was checked above, so a refusal here is put down to the tiles. The store is
    // created and the count raised only after this.
    if (!Wallet::pay(incense + tiles)) return showTips("瓦片数量不足"), nullptr;
    if (!store) store.emplace();
    const Spirit spirit = QILingData{.onlyId = getOnlyId(game), .id = kind, .lv = 1};
    store->dicQiLing.set(spirit->onlyId, spirit);
    ++store->zhaoMuTimes;
    saveData();
    return spirit;
}

// At the highest level of its quality no breakthrough is due, even if the cap is reached; refining
// has to raise that limit first.
bool breakthroughDue(const QILingData& spirit) { return spirit.lv >= getBreakMaxLv(spirit) && spirit.lv < getMaxLv(spirit); }

// At level 9 the price is group 0 of lvcost. At level 10 with the cap at 10 it is group 0 of
// tpcost, and once the cap is 20, group 1 of lvcost.
Cost getNeedCost(const QILingData& spirit) {
    if (spirit.lv >= getMaxLv(spirit)) return {};
    const int tens = spirit.lv / kLevelsABreakthrough;  // the tables' prices go by tens of levels
    return breakthroughDue(spirit) ? groupOf(rowOf(spirit).tpcost, tens - 1) : groupOf(rowOf(spirit).lvcost, tens);
}

bool levelUp(QILingData& spirit) {
    if (spirit.lv >= std::min(getBreakMaxLv(spirit), getMaxLv(spirit)) || !pay(getNeedCost(spirit))) return false;
    spirit.maxlv = getBreakMaxLv(spirit);              // a new spirit has 0 until here
    ++spirit.lv;
    saveData();
    return true;
}

// Only the cap moves, say from 10 to 20; the level stays at 10 until levelUp() is paid for.
bool breakThrough(QILingData& spirit) {
    if (!breakthroughDue(spirit) || !pay(getNeedCost(spirit))) return false;
    spirit.maxlv = getBreakMaxLv(spirit) + kLevelsABreakthrough;
    saveData();
    return true;
}

// The breakthrough left the level alone, so at level 10 this is entry 0 and at level 20 entry 1.
// Below level 10 there is no entry to ask for.
int getTuPoStory(const QILingData& spirit) { return Helper::getSplitArray(rowOf(spirit).tupostory)[spirit.lv / kLevelsABreakthrough - 1]; }

List<const qiLingAttr*> powersToChoose(const QILingData& spirit) {
    List<const qiLingAttr*> powers;
    if (spirit.selectSpecAttrId > 0 || spirit.maxlv <= kLevelsABreakthrough) return powers;
    for (const auto& [id, power] : SD::qiLingAttr_dic)
        if (power.dicXianDing.has(spirit.id)) powers.add(&power);
    return powers;
}

// An id without a row gives a null pointer, which is never in the list, so the dialog's 0 for
// "none yet" is refused here too.
bool choosePower(QILingData& spirit, int power) {
    if (!powersToChoose(spirit).contains(SD::qiLingAttr_dic.find(power))) return false;
    spirit.selectSpecAttrId = power;
    SaveDanYaoSystem();
    return true;
}

List<Shared<zhuangbeiLV>> freeRings() {
    constexpr int kRing = 4;
    List<Shared<zhuangbeiLV>> rings;
    for (const auto& [kind, pieces] : game.dicZhuangBei)
        for (const auto& [onlyId, piece] : pieces)
            if (SD::zhuangbei_Dic.at(kind).Position == kRing && !hasQiLingGongMing(game, onlyId)) rings.add(piece);
    // Ten levels count as much as one quality or star.
    std::ranges::sort(rings, std::greater{}, [](const auto& ring) { return (ring->quality + ZhuangBeiCtrl::starsOf(*ring)) * 100000 + ring->lv * 10000 + ring->id; });
    return rings;
}

// The list is built afresh, so an id of 0 or a ring that is no longer free is refused.
bool resonate(QILingData& spirit, int ringOnlyId) {
    if (std::ranges::none_of(freeRings(), [&](const auto& ring) { return ring->onlyid == ringOnlyId; })) return false;
    spirit.equipOnlyId = ringOnlyId;
    SaveDanYaoSystem();
    return true;
}

bool isOpen(const QILingData& spirit, Trial trial) {
    return spirit.lv >= kTrialLevel && (trial == Trial::ShengLian ? getRealQuality(spirit) < Tian : !spirit.isHuaXingSuccess);
}

Cost costOf(const QILingData& spirit, Trial trial) {
    return trial == Trial::ShengLian ? groupOf(rowOf(spirit).jlcost, getRealQuality(spirit) - 1) : Cost(rowOf(spirit).huaxing);
}

// Without a loss the tick is 0, which puts the end of the wait ten minutes into 1970, long past.
double retryAt(const QILingData& spirit, Trial trial) {
    constexpr double kTenMinutes = 600000;
    return failTick(spirit, trial) + kTenMinutes;
}

bool mustWait(const QILingData& spirit, Trial trial) { return Clock::utcNow() <= retryAt(spirit, trial); }

// A tap's score: two good moments, with a lesser one between them.
int scoreOfTap(float age) {
    // The narrower span must be tested first, as it lies inside the wider one: 1.5 scores 2, 1.7
    // scores 1, 1.85 scores 2 again and 1.2 nothing.
    if (age >= 1.63f && age <= 1.80f) return 1;
    return age >= 1.40f && age <= 1.90f ? 2 : 0;
}

void lose(QILingData& spirit, Trial trial) {
    failTick(spirit, trial) = Clock::utcNow();
    SaveDanYaoSystem();
}

bool refine(QILingData& spirit) {
    if (!payFor(spirit, Trial::ShengLian)) return false;
    ++spirit.shenLianTimes;
    saveData();
    return true;
}

// payFor() must come before the flag is set, since isOpen() refuses a spirit that is already
// transformed. If the story leads to no skin, skinId keeps its value, but the transformation still
// counts.
bool transform(QILingData& spirit, const List<int>& story) {
    if (!payFor(spirit, Trial::HuaXing)) return false;
    spirit.lstQLStory = story;
    if (const QLSkin* skin = skinAfter(story)) spirit.skinId = skin->id;
    spirit.isHuaXingSuccess = true;
    saveData();
    return true;
}

}  // namespace spirits
