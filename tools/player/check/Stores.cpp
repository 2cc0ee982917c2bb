#include "player/check/Stores.h"
#include "battle/flow/FightCtrl.h"
#include "cave/ModelDongFu.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/SceneController.h"
#include "player/Player.h"
#include "player/check/Ways.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"
#include "tables/Named.h"
#include <map>
#include <set>

namespace {

Ref<FightCtrl> dive;                                   // a battle in a dungeon, with the bag that the player has there

// Each row: calls by which code gives an item to one store, and how to do the same here.
const struct { List<std::string> calls; void (*give)(int item); } kGivers[] = {
    {{"addItem(", "addFound(", "bringHome(", "provideRewards("}, [](int item) { addItem(item, 1, false); }},
    {{"addCaiLiao("}, [](int item) { CaiLiaoCtrl::bringHome(item, 1); }},
    {{".ResourceChange(", "addToStore(", "script_item::drop("}, [](int item) { model().ResourceChange({{item, 1}}, true); }},
    {{"addZldgItem("}, [](int item) { dive->addZldgItem(item, 1); }},
};
// Each row: calls by which code looks how many of an item there are, and how to do the same here. Which looks see what a giver gave
// is tried (sightOf).
const struct { List<std::string> calls; int64_t (*count)(int item); } kLooks[] = {
    {{"Wallet::", "Cost("}, Wallet::owned},
    {{"getCaiLiaoNum(", "isEnough(", "reduceCaiLiao("}, [](int item) { return int64_t(CaiLiaoCtrl::getCaiLiaoNum(item)); }},
    {{".stock(", ".take(", ".GetLackMat(", "stockOf(", "->takeFromStore("}, [](int item) { return int64_t(model().stock(item)); }},
    {{"getZldgItemCount("}, [](int item) { return int64_t(dive->getZldgItemCount(item)); }},
};
constexpr int kAddItem = 0, kWallet = 0, kBag = 1, kDive = 3;  // the first is a row of kGivers, the others are rows of kLooks

using Rows = std::set<int>;                            // of kGivers or kLooks, from 0
struct Habits { Rows givers, looks; };                 // what some code calls

// The rows of kGivers or kLooks that a file calls.
Rows called(const Source& file, const auto& table) {
    Rows found;
    for (int at = 0; at < int(std::size(table)); ++at)
        for (const std::string& call : table[at].calls)
            if (!findTokens(file, Source({}, call)).empty()) found.insert(at);
    return found;
}

// Finds out what the code calls that uses a table, or that lies in the files and folders of a name.
class Code {
    const List<Source>& sources;
    std::map<std::string, std::string> rowsOf;         // by table, the variable that holds its rows
    std::map<std::string, Habits> known;

public:
    explicit Code(const List<Source>& all) : sources(all) {
        // The tokens of: table("item", SD::Item_Dic
        for (const char* declares : {"table(", "caveTable("})
            for (const auto& [file, at] : findInAll(sources, declares)) rowsOf[file[at + 2].text] = file[at + 6].text;
        const auto expect = [&](const auto& table) {   // throws when a call was renamed
            for (const auto& row : table)
                for (const std::string& call : row.calls) findInAll(sources, call);
        };
        expect(kGivers), expect(kLooks);
    }

    // user: a table or file, as Way::origin names it. Who calls nothing of his own gives by addItem, and looks into the wallet.
    const Habits& of(const std::string& user) {
        const auto [found, isNew] = known.try_emplace(user);
        Habits& habits = found->second;
        if (!isNew) return habits;
        const auto rows = rowsOf.find(user);
        for (const Source& file : sources) {
            const bool isIts = rows == rowsOf.end() ? file.path.find(user) != file.path.npos : !file.path.starts_with("config/") && !file.uses(rows->second).empty();
            if (isIts) habits.givers.merge(called(file, kGivers)), habits.looks.merge(called(file, kLooks));
        }
        if (habits.givers.empty()) habits.givers = {kAddItem};
        if (habits.looks.empty()) habits.looks = {kWallet};
        return habits;
    }
};

// For each row of kGivers the rows of kLooks that see what it gave.
List<Rows> sightOf(int item) {
    List<Rows> sight;
    for (const auto& giver : kGivers) {
        List<int64_t> before;
        for (const auto& look : kLooks) before.add(look.count(item));
        giver.give(item);
        Rows& seen = sight.emplace_back();
        for (int at = 0; at < before.count(); ++at)
            if (kLooks[at].count(item) > before[at]) seen.insert(at);
    }
    return sight;
}

std::string nameOf(int item) { return "item " + std::to_string(item) + " " + SD::Item_Dic.at(item).name; }

// A new player in the cave, whose store is there, and with the bag of a dungeon: its battle exists, but doesn't run.
void beginInCave() {
    constexpr char kCave[] = "0";      // scene
    Player::run("new");
    Player::run("set zongMenData.zmid 1");             // else he has no points of a sect
    SceneController::GoToSceneByName(kCave);
    Player::waitReal(2);
    Object& asleep = Object::make("dive");
    asleep.activate(false);
    dive = static_cast<FightCtrl*>(&asleep.add(*ClassInfo::named("FightCtrl")));
}

}  // namespace

List<std::string> faultsOfStores(const List<Source>& sources) {
    std::map<int, std::set<std::string>> givers, takers;
    const auto note = [](auto& users, const List<Thing>& things, const Way& way) {
        for (const Thing& thing : things)
            if (thing.kind == "item") users[thing.id].insert(way.origin.substr(0, way.origin.find_first_of(" ,:")));  // "merChant 3", "Alchemy.cpp"
    };
    for (const Way& way : allWays()) note(givers, way.gives, way), note(takers, way.needs, way);

    beginInCave();
    Code code(sources);
    List<std::string> faults;
    for (const auto& [item, asking] : takers) {
        if (!givers.contains(item)) continue;
        const List<Rows> sight = sightOf(item);
        const bool isForDives = std::ranges::any_of(asking, [&](const std::string& taker) { return code.of(taker).looks.contains(kDive); });
        if (sight[kAddItem].empty() && !isForDives) continue;  // used as it comes, like a chest; what is for dives lies only in their bag
        const auto sees = [&](const std::string& taker, const std::string& giver) {
            return std::ranges::any_of(code.of(giver).givers, [&](int given) {
                return std::ranges::any_of(code.of(taker).looks, [&](int look) { return sight[given].contains(look); });
            });
        };
        for (const std::string& giver : givers[item])
            if (std::ranges::none_of(asking, [&](const std::string& taker) { return sees(taker, giver); })) faults.add(nameOf(item) + " from " + giver + " lies where none of its takers looks");
        for (const std::string& taker : asking)
            if (std::ranges::none_of(givers[item], [&](const std::string& giver) { return sees(taker, giver); })) faults.add(nameOf(item) + ": " + taker + " looks where none of its sources puts it");
    }
    for (const auto& [item, origins] : givers)         // a pack puts all of it into the bag; what is the cave's goes on from there
        if (origins.contains("libao") && SD::Item_Dic.at(item).type != ItemKind::CaveGoods && !sightOf(item)[kAddItem].contains(kBag))
            faults.add(nameOf(item) + " from libao lies in the bag, where it is no use");
    Player::run("home");
    return faults;
}
