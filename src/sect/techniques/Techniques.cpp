/*
 * Holds the rules for learning, wearing and training techniques and for wearing talismans. A
 * Technique copies its fixed data from the config tables, while level(), worn(), exp() and
 * gathered() read game.zongMenData at each call, so an older copy still tells the present state.
 * For training, train() stores the art and starts the clock, gathered() adds the time not yet
 * credited, bankTraining() moves that time into the record, and creditTraining() then raises the
 * level. For wearing, toggle() changes one art under the rules of whyNotWear(), and loadouts
 * replace the whole worn set.
 */
#include "sect/techniques/Techniques.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/skills/fufaSkill.h"
#include "config/Amounts.h"
#include "config/C.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Talisman.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Remedies.h"
#include "engine/base/Text.h"
#include "sect/SectRules.h"
#include "state/Player.h"
#include "state/Progress.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/HeroChoice.h"
#include "state/service/Rewards.h"

namespace {

constexpr int kDivineSense = 100;                      // Technique::xi
constexpr int kCoreRune = 1;                           // fufa_fuwen::type

// The player's records, by id. Worn ones have the value 1.
Dict<int, int>& levels(int kind) { return kind == Technique::ShenTong ? game.zongMenData.dicShentong : game.zongMenData.dicXinFa; }
Dict<int, int>& wornOf(int kind) { return kind == Technique::ShenTong ? game.zongMenData.dicEquipShentong : game.zongMenData.dicEquipXinFa; }
Dict<int, int>& expOf(int kind) { return kind == Technique::ShenTong ? game.zongMenData.dicShenTongExp : game.zongMenData.dicXinFaExp; }

// Experience for the whole seconds since the last credit.
int64_t uncredited() {
    const double since = game.zongMenData.lastLianGongFangTick;
    // The clock is in milliseconds and only whole seconds count: 2500 ms at a speed of 3 gives 2 *
    // 3 = 6. A clock that was never started gives 0, and so does one that lies in the future after
    // the system time was set back.
    return since > 0 ? std::max<int64_t>(0, toLong((DatetimeHelper::GetUtcMilliseconds() - since) / 1000)) * techniques::trainingSpeed() : 0;
}

std::string filled(std::string words, std::string_view mark, const std::string& value) {
    return text::replaced(std::move(words), mark, C::getColor(value, "#aa00ac"));
}

// The worn art that keeps this one off; 0: none.
int wornRival(const Technique& art) {
    const auto rival = std::ranges::find_if(art.rivals, [&](int id) { return wornOf(art.kind).has(id); });
    return rival != art.rivals.end() ? *rival : 0;
}

// The words hold the figures of kMostShenTong and kMostXinFa.
std::string whyNotWear(const Technique& art) {
    const bool ability = art.kind == Technique::ShenTong;
    // The number worn is tested before the rivals, so with all places taken the player is told of
    // the limit even if a rival is worn too.
    if (wornOf(art.kind).count() >= (ability ? techniques::kMostShenTong : techniques::kMostXinFa)) return ability ? "只能装载4个神通" : "只能装载6个心法";
    if (!wornRival(art)) return "";
    return ability ? "同类型神通只能装备一种" : "同类型心法只能装备一本";
}

// Takes off all divine weapons if they need more divine sense than the player has now; true: it did.
bool dropWeaponsBeyondSense() {
    if (shenBinCtrl::costShenShi() <= getShenShi(game)) return false;
    // The ids must be read before the string is overwritten, as it is what tells which weapons
    // have an index to clear.
    for (const int onlyid : Helper::getSplitArray(game.strShenBinEquip))
        if (const Shared<shengbinLV> weapon = shenBinCtrl::getShenBin(onlyid)) weapon->index = 0;
    game.strShenBinEquip = "0,0,0,0,0,0";
    saveData();
    return true;
}

// The column `huchi`: one rival of an ability, a list of them for a mind art.
List<int> rivalsIn(int huchi) { return huchi > 0 ? List<int>{huchi} : List<int>(); }
List<int> rivalsIn(const std::string& huchi) { return Helper::getSplitArray(huchi); }

std::string effectOfAbility(const Item& item) {
    const zongmen_shentong* row = SD::zongmen_shentong_dic.find(item.value);
    return row ? describe(game, SD::skillInfo_Dic.at(row->skillid)) : "";
}
std::string effectOfMindArt(const Item& item) {
    // The constructor fetches its row with at(), so the id is checked first and an unknown one
    // gives no text.
    return SD::zongmen_xinfa_dic.has(item.value) ? Technique(Technique::XinFa, item.value).describe() : "";
}
// A sword manual improves one art while the player owns it; its `value` is that art's id. Once he owns it, the art is called like the
// manual (core/widgets/ArtNames.h), and the words would ask for the manual itself.
std::string lackOfArt(const Item& manual) {
    const zongmen_shentong* art = SD::zongmen_shentong_dic.find(manual.value);
    // This runs for materials of all sorts; a value that is no ability's id gives an empty text.
    return art && art->name != manual.name && !Technique(Technique::ShenTong, art->id).learnt() ? "须先习得" + art->name : "";
}
// Run at the game's start: item tips use these texts (core/widgets/ItemTips.h).
[[maybe_unused]] const bool manualsTold = (needsOfItems.emplace(ItemKind::Material, lackOfArt), true);
[[maybe_unused]] const bool abilitiesTold = (effectsOfItems.emplace(ItemKind::DivineAbility, effectOfAbility), true);
[[maybe_unused]] const bool mindArtsTold = (effectsOfItems.emplace(ItemKind::MindArt, effectOfMindArt), true);

}  // namespace

Technique::Technique(int kind, int id) : kind(kind), id(id) {
    // A generic lambda, because the two tables have different row types. An empty element becomes
    // 0, and needs is read only from a row type that has that column.
    const auto read = [this](const auto& row) {
        name = row.name;
        icon = row.icon;
        quality = row.quality;
        xi = row.xi.empty() ? 0 : Helper::wholeOf(row.xi);
        buffs = Helper::getSplitArray(row.buff);
        rivals = rivalsIn(row.huchi);
        if constexpr (requires { row.needs; }) needs = Helper::getSplitArray(row.needs);
    };
    kind == ShenTong ? read(SD::zongmen_shentong_dic.at(id)) : read(SD::zongmen_xinfa_dic.at(id));
}

bool Technique::learnt() const { return levels(kind).has(id); }
bool Technique::worn() const { return wornOf(kind).has(id); }
// An art that isn't learnt counts as level 1, so its texts and needs can be shown as well.
int Technique::level() const { return levels(kind).get(id, 1); }
int Technique::exp() const { return std::max(0, expOf(kind).get(id, 0)); }
int Technique::needExp() const { return (kind == ShenTong ? C::getNeedExpShenTong : C::getNeedExpXinFa)(id, level()); }
bool Technique::ripe() const { return needExp() > 0 && gathered() >= needExp(); }

int Technique::gathered() const {
    int sum = exp();
    const zongMenData& data = game.zongMenData;
    // Ids are unique only within a kind, so both the id and the kind must match before the running
    // time is added.
    if (data.lianGongFangXinFaId == id && data.isShengTongInLianGongFang == (kind == ShenTong)) gain(sum, uncredited());
    return sum;
}

List<std::string> Technique::valuesByLevel() const {
    List<std::string> values = text::split(SD::zongmen_xinfa_dic.at(id).upgrade, ':');
    // Shortens the list and never lengthens it: the smaller of the column's own count and the top
    // level is kept, or the player's level where that is higher, because describe() reads the
    // entry at level() - 1.
    values.resize(std::min(values.count(), std::max(kTopLevel, level())));  // a save may hold a level above the top
    for (std::string& value : values) value = Helper::figure(shownAmount(id, Helper::numberOf(value)));
    return values;
}

std::string Technique::describe(bool nextLevel) const {
    if (kind == XinFa) return filled(SD::zongmen_xinfa_dic.at(id).desc, "Y", valuesByLevel()[level() - 1]);
    const zongmen_shentong& row = SD::zongmen_shentong_dic.at(id);
    const skillConfig& skill = SD::skillInfo_Dic.at(row.skillid);
    const std::string damage = nextLevel ? std::to_string(skill.getHateNextLv()) : Helper::figure(skill.getHate());
    // nextLevel counts as 1 when true: at level 3 the effect is that of level 4. The damage for
    // the next level comes from a call of its own.
    return filled(filled(row.desc, "Y", damage), "X", std::to_string(skill.getFunction_effect(level() + nextLevel)));
}

// Some mind arts add a percentage of the divine sense that realm and gifts give: how much that is just now; 0 for all others.
static int shareOfSense(const Technique& art) {
    if (art.kind != Technique::XinFa || art.xi != kDivineSense || art.describe().find('%') == std::string::npos) return 0;
    // With 200 from the realm, 40 from gifts and a value of 15 this gives 240 * 15 / 100 = 36; a
    // fraction is cut off.
    return int((SD::break_Dic.at(game.lv).shenshi + game.addShenshi) * std::stod(art.valuesByLevel()[art.level() - 1]) / 100);
}

std::string Technique::company() const {
    const auto named = [this](const List<int>& arts, const std::string& between) {
        std::string names;
        for (const int art : arts) names += (names.empty() ? "" : between) + Technique(kind, art).name;
        return names;
    };
    const int sense = shareOfSense(*this);
    return (sense > 0 ? "如今约合" + std::to_string(sense) + "点。" : "") + (needs.empty() ? "" : "宜与" + named(needs, "或") + "同修。") +
           (rivals.empty() ? "" : "与" + named(rivals, "、") + "择一装备。");
}

std::string Technique::cooldown() const {
    if (kind == XinFa) return {};
    const skillConfig& skill = SD::skillInfo_Dic.at(SD::zongmen_shentong_dic.at(id).skillid);
    // A cooldown shorter than the effect itself isn't mentioned. The config holds milliseconds, so
    // 12000 is told as 12 seconds.
    return skill.CD < skill.ContinueTime ? "" : "冷却时间" + text::plain(float(skill.CD) / 1000) + "秒";
}

void Technique::learn() const {
    // An art that is already learnt keeps its level.
    if (!learnt()) levels(kind)[id] = 1;
    SaveZongMenData();
}

namespace techniques {

List<Technique> learntOf(int kind, int xi) {
    List<Technique> arts;
    for (const auto& [id, level] : levels(kind)) {
        if (kind == Technique::ShenTong && !SD::zongmen_shentong_dic.has(id)) continue;  // a save may also hold levels of other skills
        // An xi of 0 asks for all elements. An art without an element also has 0, so it is found
        // only in that full list.
        if (Technique art(kind, id); xi == 0 || art.xi == xi) arts.add(std::move(art));
    }
    // Sorted downwards: worn ones first, then higher quality, then the lower id, which is why the
    // id is negated. Of unworn arts, quality 4 with id 12 precedes quality 4 with id 15, and both
    // precede quality 3 with id 2. nextToWear() and nextToTrain() rely on this order.
    std::ranges::sort(arts, std::greater(), [](const Technique& art) { return std::tuple(art.worn(), art.quality, -art.id); });
    return arts;
}

std::string questionBefore(const Technique& art) {
    // An empty answer lets the caller toggle at once. Only a worn mind art of divine sense can
    // lead to the question, since taking it off lowers what the weapons draw on.
    if (art.kind != Technique::XinFa || art.xi != kDivineSense || !art.worn()) return {};
    return shenBinCtrl::costShenShi() > getShenShi(game, art.id) ? "如此神识不足，所装备的神兵将全部卸下。可先在“神兵”储存方案，日后一并装回。\n确定更换心法吗？" : "";
}

std::string toggle(const Technique& art) {
    SaveZongMenData();                                 // at the frame's end, with what follows
    // remove() does the taking off and also tells whether the art was worn; if it wasn't, this
    // call is a wish to put it on.
    if (!wornOf(art.kind).remove(art.id)) {
        const std::string refusal = whyNotWear(art);
        if (const int rival = wornRival(art)) advise("先卸下同类的" + Technique(art.kind, rival).name);
        if (refusal.empty() && art.learnt()) wornOf(art.kind)[art.id] = 1;
        return refusal;
    }
    if (art.kind == Technique::ShenTong) return "神通卸载成功";
    // The art is already out of the records here, so the weapons' cost is compared with the divine
    // sense that is left without it.
    return art.xi == kDivineSense && dropWeaponsBeyondSense() ? "神识不足，神兵将全部卸下" : "心法卸载成功";
}

int nextToWear(int kind) {
    for (const Technique& art : learntOf(kind, 0))
        if (!art.worn() && whyNotWear(art).empty()) return art.id;
    return 0;
}

bool hasRoom(int kind) {
    const auto isArt = [kind](int id) { return kind == Technique::XinFa || SD::zongmen_shentong_dic.has(id); };
    // Compares the number of arts learnt, not worn, with the number that can be worn. Abilities
    // without a row in the table are left out, as in learntOf().
    return std::ranges::count_if(levels(kind).keys(), isArt) < (kind == Technique::ShenTong ? kMostShenTong : kMostXinFa);
}

static bool hasFreeTalismanSlot() { return game.zongMenData.dicEquipNewFuFa.count() < kMostTalismans; }

int nextTalisman() {
    for (const Shared<oneFu>& one : game.danyaoSys.lstFuFa)
        if (hasFreeTalismanSlot() && fufaSkill::coreRune(*one) > 0 && !getFuFaIsEquiped(game, *one)) return one->onlyId;
    return 0;
}

bool talismanWaits() {
    // A finished talisman that could be put on comes first, so this hints at making one only when
    // nextTalisman() finds none.
    if (!hasFreeTalismanSlot() || nextTalisman() || game.zongMenData.zmid < 1 || !isPlaceOpen("祈符坛")) return false;
    constexpr int kRuneItems = 600000, kPaperItems = 63000;  // an item's id is this and the id of its row
    bool paper = false, core = false, stone = false;
    for (const auto [id, count] : game.dicCaiLiao) {   // a paper bears one talisman, and a core rune serves in one
        const Item* item = count > 0 ? SD::Item_Dic.find(id) : nullptr;
        const int kind = item ? item->type : 0;
        // The remainder gives the row's id: item 600012 is rune 12, and paper 63005 is row 5.
        const fufa_fuwen* rune = kind == ItemKind::Rune ? SD::fufa_fuwen_Dic.find(id % kRuneItems) : nullptr;
        paper |= kind == ItemKind::TalismanPaper && !getFuFaByfzId(game, id % kPaperItems);
        core |= rune && rune->type == kCoreRune && !getFuWenUsedIn(game, rune->id);
        stone |= kind == ItemKind::TalismanStone;
    }
    // The three may come from different items in any order, but each must be owned at least once.
    return paper && core && stone;
}

void dropLostTalisman() {
    for (const auto& [slot, onlyId] : game.zongMenData.dicEquipNewFuFa)
        if (const Shared<oneFu> talisman = getFuFaByOnlyId(game, onlyId); !talisman || fufaSkill::coreRune(*talisman) < 1) {
            // The slot is copied by the cast, as it refers into the entry being removed. The loop
            // must end here, because the dictionary it walks has just changed.
            game.zongMenData.dicEquipNewFuFa.remove(int(slot));
            return SaveZongMenData();                  // only one a call
        }
}

playSaveEquipGongFa wornNow() {
    const zongMenData& data = game.zongMenData;
    return {.dicEquipShentong = data.dicEquipShentong, .dicEquipXinFa = data.dicEquipXinFa, .dicEquipNewFuFa = data.dicEquipNewFuFa};
}

void storeLoadout(int number) {
    game.zongMenData.dicEquipGongFa[number] = wornNow();
    SaveZongMenData();
}

// Unlike toggle(), it takes no divine weapons off: a battle looks by itself whether his divine sense still suffices.
bool loadLoadout(int number) {
    zongMenData& data = game.zongMenData;
    // An empty number leaves what is worn untouched. Talismans are looked up one by one, since a
    // stored one may no longer exist; its slot then stays empty.
    const playSaveEquipGongFa* stored = data.dicEquipGongFa.find(number);
    if (!stored) return false;
    data.dicEquipShentong = *stored->dicEquipShentong;
    data.dicEquipXinFa = *stored->dicEquipXinFa;
    data.dicEquipNewFuFa.clear();
    for (const auto& [slot, onlyId] : stored->dicEquipNewFuFa)
        if (getFuFaByOnlyId(game, onlyId)) data.dicEquipNewFuFa[slot] = onlyId;
    SaveZongMenData();
    return true;
}

std::optional<Technique> inTraining() {
    const int kind = game.zongMenData.isShengTongInLianGongFang ? Technique::ShenTong : Technique::XinFa, id = game.zongMenData.lianGongFangXinFaId;
    // The stored id alone proves nothing: without a level in the records of its kind there is no
    // art in training.
    return levels(kind).has(id) ? std::optional(Technique(kind, id)) : std::nullopt;
}

int trainingSpeed() { return C::getLianGongFangSpeed(sect::post() + 1); }  // rooms count from 1, posts from 0

std::string untilPerfect(const Technique& art) {
    constexpr int kMinute = 60, kHour = 3600, kDay = 24 * kHour;
    const int levelsLeft = Technique::kTopLevel - art.level();
    // With 2 levels left, 1000 needed for each, 250 gathered and a speed of 5 this is (2000 - 250)
    // / 5 = 350 seconds. If more is gathered than needed it is negative, which the test for less
    // than a minute also covers.
    const int seconds = (levelsLeft * art.needExp() - art.gathered()) / trainingSpeed();  // all its levels need the same
    if (levelsLeft < 1) return "";
    // Rounded down to minutes below a day and to hours from there on: 350 s becomes 300 s, and
    // 100000 s becomes 97200 s, or 27 hours.
    return seconds < kMinute ? "所积已足圆满，多出的不再积累"
                             : "约" + DatetimeHelper::HumanizeTimeString(seconds - seconds % (seconds < kDay ? kMinute : kHour)) + "后圆满，其后不再积累";
}

void train(const Technique& art) {
    game.zongMenData.lianGongFangXinFaId = art.id;
    game.zongMenData.isShengTongInLianGongFang = art.kind == Technique::ShenTong;
    // Starting the clock anew keeps seconds that passed before this choice from counting for the
    // new art.
    game.zongMenData.lastLianGongFangTick = DatetimeHelper::GetUtcMilliseconds();
    SaveZongMenData();
}

bool bankTraining() {
    double& since = game.zongMenData.lastLianGongFangTick;
    const double now = DatetimeHelper::GetUtcMilliseconds();
    const std::optional<Technique> art = inTraining();
    // Under a second nothing is moved, and since stays as it is, so frequent calls don't lose the
    // time bit by bit.
    if (now - since < 1000 || !art || art->level() >= Technique::kTopLevel) return false;
    int exp = art->exp();
    // uncredited() reads the same field that since refers to, so it must run before the clock is
    // moved on.
    gain(exp, uncredited());
    expOf(art->kind)[art->id] = exp;
    since = now;                                       // the rest of a second is lost
    SaveZongMenData();
    return true;
}

void creditTraining() {
    if (!bankTraining()) return;
    const Technique art = *inTraining();
    if (!art.ripe()) return;
    // The cost depends on the present level, so it is taken off before the level rises. One call
    // raises one level at most: with 2500 gathered and 1000 needed, 1500 stay for later calls.
    expOf(art.kind)[art.id] -= art.needExp();
    ++levels(art.kind)[art.id];
}

std::optional<Technique> nextToTrain() {
    // While an art below the top level is in training there is nothing to suggest.
    if (const std::optional<Technique> art = inTraining(); art && art->level() < Technique::kTopLevel) return {};
    List<Technique> arts = learntOf(Technique::ShenTong, 0);
    for (const Technique& art : learntOf(Technique::XinFa, 0)) arts.add(art);
    std::erase_if(arts, [](const Technique& art) { return art.level() >= Technique::kTopLevel; });
    // max_element() returns the first of equals: a worn ability comes before a worn mind art, and
    // if none is worn, the first ability in the sorted list wins.
    const auto next = std::ranges::max_element(arts, {}, &Technique::worn);
    return next != arts.end() ? std::optional(*next) : std::nullopt;
}

bool trainingWaits() {
    const std::optional<Technique> art = inTraining();
    // Two reasons to visit: the art in training has enough for its next level, or nothing useful
    // is in training and some learnt art could be.
    return (art && art->ripe()) || nextToTrain();
}

}  // namespace techniques
