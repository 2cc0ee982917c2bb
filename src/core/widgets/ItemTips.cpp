/*
 * Fills the one window that tells about items, equipment and guild formations. Init(), InitEquip()
 * and InitEffectFormation() each start the entrance and pass their texts to show(), which hides
 * the panels for count and sources; Init() alone turns them on again afterwards. An item's text is
 * its description followed by the lines that features have registered for its kind in
 * effectsOfItems and needsOfItems. Closing hides the window, so the rows made for sources remain
 * for the next item.
 */
#include "core/widgets/ItemTips.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Guild.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/PieceWords.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Features.h"
#include "core/widgets/PopIn.h"
#include "core/widgets/Remedies.h"
#include "core/widgets/ShopRows.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Palette.h"
#include "state/GameRuning.h"
#include "state/Sect.h"
#include "state/service/HeldForGood.h"
#include "state/service/Wallet.h"
#include <regex>

static const Registered<itemTips> entry("itemTips");

void openWindow(Object& body) {
    growIn(body);
    AudioManager::PlayUISound("OpenUI");
}

void itemTips::made() {
    for (const Ref<Button>& button : {btnClose, btnAround}) button->onTap([this] { object().activate(false); });
}

// Beside what Wallet counts: reputation and events' points, which it can't pay with, and ids of money without a row today.
static int owned(const Item& row) {
    // These ids are answered here; the others go on to the cave's stock and then to Wallet.
    switch (row.id) {
        case 101: case 102: return game.money;                               // copper
        case 201: case 202: case 203: return game.lingshi;                   // spirit stones
        case 16: return getShenWanng(game, game.zongMenData.zmid);           // the sect's reputation
        case 90101: case 90102: case 90103: case 90104: return eventPoints(row.id);
    }
    // The optional itself is tested, not its number: a cave stock of 0 is shown as 0, and Wallet
    // is asked only when there is no answer.
    const std::optional<int> stock = row.isdongfuitem ? features.caveStock(row.id) : std::nullopt;
    return stock ? *stock : narrow<int>(Wallet::held(row.id));
}

// Clears what an earlier item left in the count and source panels. Whoever wants these panels must
// turn them on after this call.
void itemTips::show(std::string_view icon, int quality, const std::string& name, const std::string& desc) {
    tile->quality = quality;
    img_icon->setPicture(icon);
    txtName->set(C::getQualityColor(ZhuangBeiQuality(quality), name, "#F6EFDD"));
    txtDesc->set(desc);
    panel_hasValue->activate(false);
    text_value->set("");
    panel_from->activate(false);
}

// The end of the sentence that useWaitsFor() begins. Recipes are asked for first, so their wording
// wins over that of the row's type.
static const char* useOf(const Item& row) {
    if (opensRecipe(row)) return "方可服用此丹";
    if (row.type == ItemKind::Ingredient) return "方可服用所炼之丹";
    return row.type == ItemKind::Pill ? "方可服用" : "方可使用";
}

// Entries of one kind are asked in the order in which they were registered, as a multimap keeps
// it; those that answer with an empty text leave no line.
static List<std::string> toldBy(const ItemWords& kinds, const Item& row) {
    List<std::string> all;
    for (auto [tell, end] = kinds.equal_range(row.type); tell != end; ++tell)
        if (std::string told = tell->second(row); !told.empty()) all.add(std::move(told));
    return all;
}
bool lacksWhatItNeeds(const Item& row) { return !toldBy(needsOfItems, row).empty(); }

// One colour for all of the effect: the marked numbers of other panels would be dark on dark.
std::string wordsOf(const Item& row, std::string_view effectColour) {
    std::string words = row.desc;
    // Effects come before needs. Whatever stands between "<" and ">" is cut out of each line,
    // since colour marks inside it would override effectColour.
    for (const auto* kinds : {&effectsOfItems, &needsOfItems})
        for (const std::string& told : toldBy(*kinds, row)) words += "\n" + Helper::getColorName(std::regex_replace(told, std::regex("<[^>]*>"), ""), effectColour);
    if (const std::string wait = useWaitsFor(row); !wait.empty()) words += "\n" + Helper::getColorName(wait + useOf(row), effectColour);
    // When the player would get something else in place of a second one, the text names it.
    if (const List<ItemInfo> others = insteadOf(row.id); !others.empty())
        words += "\n" + Helper::getColorName("已经拥有，再得则换为" + inWords(others), effectColour);
    return words;
}

void itemTips::Init(int itemid, int) {
    openWindow(rootImage->object());
    const Item& row = itemRow(itemid);
    show(row.icon, std::max(1, row.colorlevel), row.name, wordsOf(row, art::kGold2));
    const bool isCountUnknown = itemid >= 10111 && itemid <= 10114;  // what the endless tower and the guild pay: only the server has it
    // This must come after show(), which has just hidden the panel.
    panel_hasValue->activate(!isCountUnknown && row.type != ItemKind::Nothing && row.type != ItemKind::ActivityPoints);
    text_value->set(std::to_string(owned(row)));
    const std::string sources = sourcesOf(row);
    panel_from->activate(!sources.empty());
    // With no sources the rows of an earlier item stay as they are, out of sight with their panel.
    if (!sources.empty()) SetAllFromItem(sources);
}

// What a piece gives now, then what it will: each further quality opens one effect.
static std::string effectsOf(const zhuangbei& row, int quality, int lv) {
    std::string words = Helper::getColorName((raisesAttack(row) ? "攻击力 +" : "气血 +") + Helper::figure(row.mainValue(lv, quality)), art::kGold2);
    // The first quality without a text ends the loop, so the effects of a piece must follow each
    // other without a gap from kFirstEffect on.
    for (int opens = kFirstEffect; !entryText(row, opens).empty(); ++opens) {
        // Where the effect ends with a bracket of its own, the two become one.
        const std::string later = "（" + std::string(art::qualityOf(opens).sign) + "品开启）";
        // At quality 3 the effects up to 3 stand as they are, and that of 4 is grey with its
        // condition behind it. A text ending in "（战斗中）" then ends in "（战斗中，…品开启）".
        words += "\n" + (opens <= quality ? entryText(row, opens) : Helper::getColorName(text::replaced(entryText(row, opens) + later, "）（", "，"), "#8FA09E"));
    }
    const std::string set = setText(row);
    if (!set.empty()) words += "\n" + Helper::getColorName(set, art::kGold2);
    // Which bonuses a piece and its set give is known by these words of the tables' texts (zhuangbei, taozhuang).
    const bool servesTreasures = set.find("法宝的伤害化为") != set.npos;
    // The note appears only for a description with these exact words, and its ending depends on
    // the set's text. Rewording the tables changes the note without any error.
    if (row.Desc.find("系伤害") != row.Desc.npos)
        words += "\n" + Helper::getColorName(std::string("各系的加成只对同系的神通与绝技有效") + (servesTreasures ? "；集齐四件，法宝亦然。" : "。"), "#8FA09E");
    return words;
}

void itemTips::InitEquip(int equipId, int quality, int lv) {
    openWindow(rootImage->object());
    const zhuangbei& row = SD::zhuangbei_Dic.at(equipId);
    // Settled before show() and effectsOf(), so that frame, name, main value and opened effects
    // all go by the same quality.
    if (quality < 1) quality = std::max(1, row.quality);
    show(row.icon, quality, row.name, effectsOf(row, quality, lv));
}

void itemTips::InitEffectFormation(int formationId) {
    openWindow(rootImage->object());
    const GuildFormationShopConfig* row = SD::guildFormationShop_dic.find(formationId);
    // Quality 0 gives a formation the empty frame.
    if (row) show("img_EffectFormation_" + std::to_string(formationId), 0, row->Name, Helper::GetEffectDescription(row->effect_DEX, row->effect_value));
}

void itemTips::SetAllFromItem(std::string_view formString) {
    const List<std::string> sources = text::split(formString, ',');
    // Rows are added but never removed: after an item with five sources, one with three reuses the
    // first three and hides the other two.
    while (fromItems.count() < sources.count()) {
        Object* made = FactroyManager::CreactUIPrefab("UI_FromItem", {}, false);  // not pooled: a hidden row is still ours
        if (!made) return;
        made->moveTo(root_from.get(), Object::Keep::Local);
        fromItems.add(made);
    }
    for (int i = 0; i < fromItems.count(); ++i) {
        fromItems[i]->activate(i < sources.count());
        if (i < sources.count()) fromItems[i]->getBelow<Text>()->set(sources[i]);
    }
}
