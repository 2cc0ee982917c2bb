#include "core/widgets/Remedies.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Refusals.h"
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "online/web/Events.h"
#include "state/service/Accrual.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/StageRules.h"
#include "state/service/Wallet.h"

// ---- Places

// What a place still waits for; empty: it is open to the player. Where it needs both, the realm takes longer than the stage.
static std::string doorOf(const place& one) {
    if (game.lv < one.realm) return "修到" + SD::break_Dic.at(one.realm).name;
    if (!isCleared(game, one.stage)) return "通过第" + std::to_string(one.stage) + "关";
    return one.event == 0 || OpenEvent::daysLeft(one.event) > 0 ? "" : "活动期间";
}
static std::string whenOpen(const place& one) { return doorOf(one) + "，" + one.name + "开放"; }

// The first of the places named in the words that is still closed.
static const place* firstClosed(const std::string& words) {
    for (const auto& [id, one] : SD::placeDic)
        if (words.find(one.name) != words.npos && !doorOf(one).empty()) return &one;
    return nullptr;
}

bool isPlaceOpen(const std::string& name) { return !firstClosed(name); }

// For comparing how long the player must wait for a place: longest for an event, then for a realm, then for a stage.
static auto wait(const place& one) { return std::tuple(one.event, one.realm, one.stage); }

// Items tell in their own texts where they are used.
static bool isUsedAt(const Item& item, const place& one) {
    const auto tells = [text = item.name + item.desc](const std::string& word) { return text.find(word) != text.npos; };
    return tells(one.name) || (!one.goods.empty() && std::ranges::any_of(text::split(one.goods, ','), tells));
}

bool opensRecipe(const Item& item) { return item.type == ItemKind::Material && SD::make_Dic.has(item.value); }

// From which level on a pill, the scroll of its recipe or a herb is of use: a herb from the first pill on that takes it. 0: never.
static int levelForPills(const Item& item) {
    if (const make* recipe = SD::make_Dic.find(opensRecipe(item) ? item.value : item.id)) return leastLevelFor(*recipe);
    int least = 0;
    for (const auto& [id, recipe] : SD::make_Dic) {
        const Cost herbs(recipe.item);
        const bool takesIt = std::ranges::any_of(herbs.parts, [&item](const Cost::Part& herb) { return herb.item == item.id; });
        // 散功丹, the one without effect, only undoes realms: it does not count as a use of its herbs.
        if (takesIt && recipe.effect > 0 && (least == 0 || leastLevelFor(recipe) < least)) least = leastLevelFor(recipe);
    }
    return least;
}

std::string useWaitsFor(const Item& item) {
    if (const int level = levelForPills(item)) return game.lv < level ? "修到" + SD::break_Dic.at(level).name : "";
    if (item.type == ItemKind::Pack) return "";        // it can be opened anywhere, though its text may name a place
    const place* first = nullptr;
    for (const auto& [id, one] : SD::placeDic) {
        if (!isUsedAt(item, one)) continue;
        if (doorOf(one).empty()) return "";
        if (!first || wait(one) < wait(*first)) first = &one;
    }
    return first ? doorOf(*first) : "";
}

// Each sect teaches arts of its own: "紫阳缘灭门的". Empty: it is no such art.
static std::string sectOf(const Item& item) {
    if (item.type != ItemKind::DivineAbility && item.type != ItemKind::MindArt) return "";
    // A library's offers are "kind:art:..", joined by ","; kind 1: divine abilities, 2: mind arts.
    const std::string offer = std::string(item.type == ItemKind::DivineAbility ? ",1:" : ",2:") + std::to_string(item.value) + ":";
    for (const auto& [id, sect] : SD::zongmen_dic) {
        const zongmen_cangjingge* library = SD::zongmen_cangjingge_dic.find(id);
        if (library && ("," + library->item).find(offer) != offer.npos) return sect.name + "的";
    }
    return "";
}

std::string sourcesOf(const Item& item) {
    std::string sources;
    for (const std::string& name : text::split(item.desc2, ','))
        if (const auto place = stillGives.find(name); place == stillGives.end() || place->second(item))
            Helper::append(sources, (name == "藏经阁" ? sectOf(item) : "") + name);
    return sources;
}

std::string leftInBag(const Item& item) {
    const int held = openCave && item.entersStore() ? CaiLiaoCtrl::getCaiLiaoNum(item.id) : 0;
    return held > 0 ? "乾坤袋中有" + item.name + " " + std::to_string(held) + "，可在仓库存入" : "";
}

std::string whereToGet(const std::string& sources) {
    std::string places;
    const place* next = nullptr;
    for (const std::string& name : text::split(sources, ',')) {
        const place* closed = firstClosed(name);
        if (!closed) places += (places.empty() ? "来源：" : "、") + name;
        else if (!next || wait(*closed) < wait(*next)) next = closed;
    }
    return sources.empty() ? "" : places.empty() ? whenOpen(*next) : places;
}

static std::string sourceOf(const Item& item) {
    const std::string near = leftInBag(item);
    return near.empty() ? whereToGet(sourcesOf(item)) : near;
}

// ---- Refusals

// A remedy serves only the tips of the frame in which it was given.
template <class What>
struct GivenNow {
    What what{};
    double at = -1;                                    // Time::real(), which stands still within a frame
    bool holds() const { return at == Time::real(); }
};
static GivenNow<int> lackingItem;
static GivenNow<std::string> advice;

void lacks(int item) { lackingItem = {item, Time::real()}; }
void advise(std::string words) { advice = {std::move(words), Time::real()}; }

static std::string lackOf(int item) {
    const Item* lacking = SD::Item_Dic.find(item);
    return lacking ? "还缺" + lacking->name + "　" + sourceOf(*lacking) : "";
}

std::string remedyFor(const std::string& refusal) {
    if (advice.holds() && !advice.what.empty()) return advice.what;
    if (lackingItem.holds() && SD::Item_Dic.has(lackingItem.what)) return lackOf(lackingItem.what);
    const place* closed = nullptr;
    for (const auto& [id, row] : SD::refusalDic) {
        if (!refusal.starts_with(row.words)) continue;
        const place* shut = firstClosed(row.next);
        if (!shut) return row.next;
        if (!closed) closed = shut;
    }
    if (closed) return whenOpen(*closed);
    if (refusal.ends_with("不足"))                     // "灵石不足" names the goods itself
        for (const auto& [id, item] : SD::Item_Dic)
            if (!item.name.empty() && refusal.starts_with(item.name)) return sourceOf(item);
    return lackOf(Wallet::refusedFor());
}
