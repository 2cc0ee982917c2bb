#include "player/check/Rehearsal.h"
#include "engine/base/Random.h"
#include "story/board/Controller.h"

using namespace syntax;

namespace {

constexpr int kFewestPlays = 20, kMostPlays = 200;
// Steps are moves from box to box.
constexpr int kHastySteps = 250;       // after so many a player overlooks nobody any more
constexpr int kIdleSteps = 2000;       // after so many without a new line he is stuck
constexpr int kPatience = 200;         // after so many without a new line a player who steers for one gives up
constexpr int kLastChance = 88002;     // copy map of the battle whose loss ends the chapter, as in CopyMapRules.cpp
constexpr float kKilled = 0.05f;       // share of lines and battles at which the game is killed

// Lines read and items held that lead a jump elsewhere, as it asks for them before it comes to `line`. The cases by which somebody
// begins a talk are left to chance.
struct Rivals {
    std::set<int> lines;
    std::set<std::string> items;
};

Rivals rivalsOf(int line, const BoardScript& script) {
    Rivals rivals;
    const auto before = [line](const auto& entries, auto&& note) {
        const auto wanted = std::ranges::find_if(entries, [line](const auto& one) { return one.id == line; });
        if (wanted != entries.end()) std::for_each(entries.begin(), wanted, note);
    };
    for (const auto& entry : script.sentenceDic) {
        const std::string& jump = entry.second.next;
        if (kindOf(jump) == Jump::Cases) before(casesOf(jump), [&](const Case& one) { rivals.lines.insert(one.needs.begin(), one.needs.end()); });
        if (kindOf(jump) == Jump::itemJudge) before(entriesOf(jump), [&](const TestEntry& one) { rivals.items.insert(one.name); });
    }
    return rivals;
}

// One play, from a saved chapter to an end. saves: chapters from which later plays may begin.
class Play : BoardPlayer, BoardStage {
public:
    Play(const BoardScript& script, const mapConfig& map, Random& chance, Rehearsal& result, List<chapterData>& saves)
        : script(script), map(map), chance(chance), result(result), saves(saves) {
        const float haste = chance.real(0, 0.6f);
        for (const int id : script.charaDic.keys())
            if (happens(haste)) overlooked.insert(id);
    }

    // The player takes back each talk that ends the chapter or stands in the way of that line.
    void steerFor(int line) { shunned = rivalsOf(line, script); }

    void from(const chapterData& saved) {              // plays
        load(kept = saved);
        for (int step = 0; !visit->over; ++step) {
            if (step == kHastySteps) overlooked.clear();
            if (shunned && idle > kPatience && overlooked.empty()) return;
            if (++idle > kIdleSteps) return void(result.stuckOn.insert(lastNew));
            for (const placedNpcRecord& thing : List(visit->objects)) meet(*thing.who);
            if (!visit->over) walk();
        }
    }

private:
    BoardPlayer& asPlayer() { return *this; }
    BoardStage& asStage() { return *this; }
    int playerLevel() const override { return level; }
    int artLevel(int) const override { return art; }
    bool hasGot(int key) const override { return result.got.contains(key); }
    void countGot(int key) override { result.got.insert(key), ++result.paid[visit->shownId]; }
    void grant(const std::string&) override {}
    void save(const Shared<chapterData>& chapter) override { stored = *chapter; }
    void prepareBattle(int copyId, const std::string& expression) override { battleId = copyId, battleDesc = expression; }

    bool happens(float share) { return chance.real(0, 1) < share; }  // by chance, in that share of cases

    // Goes to the neighbour box where the hero has been least.
    void walk() {
        const BoardBox* best = &visit->here();
        float least = INFINITY;
        for (const BoardBox& box : script.boxs) {
            if (&box == &visit->here() || !box.isNear(visit->here()) || !visit->mayEnter(box)) continue;
            if (const float worn = float(visits[&box]) + chance.real(0, 1); worn < least) least = worn, best = &box;
        }
        ++visits[best];
        visit->setOff(*best);
        arrive();
    }

    // Tries the buttons that somebody offers, as the player likes: to talk, to look, and to use each item.
    void meet(const chara& who) {
        if (overlooked.contains(who.id)) return;
        constexpr int kTalk = 0, kLook = 1, kUse = 2;  // places in Model::charaEventButtonNames
        const Words flags = split(who.eventEnable, "，");
        const auto offers = [&](int button) {
            return !visit->over && button < flags.count() && flags[button] == "1" &&
                   std::ranges::count(visit->objects, &who, &placedNpcRecord::who) > 0;
        };
        if ((offers(kTalk) || offers(kLook)) && happens(0.8f)) start(who.talkSentenceId);
        for (const std::string& key : visit->chapter->itemGot.keys())
            if (offers(kUse) && visit->chapter->itemGot.has(key) && happens(0.4f)) start(Model::itemDic.at(key).sentenceId);
    }

    // Begins a talk. Who steers for a line goes back to his save when the talk has spoilt the way to it.
    void start(const std::string& expression) {
        visit->runSentence(expression);
        arrive();
        if (!shunned) return;
        const auto isRead = [this](int line) { return Model::neverReaded(*visit->chapter, line, false); };
        const auto isHeld = [this](const std::string& key) { return visit->chapter->itemGot.has(key); };
        if (visit->over || std::ranges::any_of(shunned->lines, isRead) || std::ranges::any_of(shunned->items, isHeld)) load(kept);
        else if (visit->chapter->sentenceIdReaded.size() > kept.sentenceIdReaded.size()) kept = *visit->chapter;
    }

    void load(const chapterData& saved) {
        visit.emplace(script, map, Shared<chapterData>(saved), asPlayer(), asStage());
        arrive();
    }

    // Reads on, through battles and the box's events. Where something was seen for the first time, later plays may begin.
    void arrive() {
        const size_t known = result.shown.size();
        do {
            read();
            if (!visit->over) visit->land(false);
        } while (visit->talking && !visit->over);
        if (result.shown.size() > known && !visit->over) saves.add(*visit->chapter);
    }

    void read() {
        while (visit->talking && !visit->over) {
            result.shown.insert(visit->shownId);
            if (seen.insert(visit->shownId).second) idle = 0, lastNew = visit->shownId, noteStrangers();
            if (happens(kKilled)) resume("", false);
            else if (visit->options.empty()) visit->next();
            else visit->choose(chance.whole(0, visit->options.count() - 1));
            if (!battleDesc.empty()) fight();
        }
    }

    bool tells(int line, const std::string& words) const {
        const sentence* told = script.sentenceDic.find(line);
        return told && has(told->desc, words);
    }
    // Lines can be met in many orders: the hero must not speak of somebody before he is spoken of.
    void noteStrangers() {
        if (!tells(lastNew, map.PlayerName + "：")) return;
        const List<int> read = visit->chapter->sentenceIdReaded.keys();
        for (const auto& entry : script.charaDic) {
            const std::string& name = entry.second.name;
            const auto toldBefore = [&](int line) { return line != lastNew && tells(line, name); };
            if (!name.empty() && tells(lastNew, name) && std::ranges::none_of(read, toldBefore)) result.namesStranger.insert(lastNew);
        }
    }

    void fight() {
        const std::string fought = std::exchange(battleDesc, {});
        const bool won = happens(0.7f);
        if (!won && battleId == kLastChance) return;   // the visit ended as the battle began, and stays so
        if (won) Model::keepTalk(stored, forkOf(fought).yes);
        resume(happens(kKilled) ? "" : fought, won);
    }

    // The board opens anew: after a battle, or because the game was killed.
    void resume(const std::string& fought, bool won) {
        visit.emplace(script, map, Shared<chapterData>(stored), asPlayer(), asStage());
        visit->resumeAfterBattle(fought, won);
    }

    const BoardScript& script;
    const mapConfig& map;
    Random& chance;
    Rehearsal& result;
    List<chapterData>& saves;
    const int level = happens(0.5f) ? 1 : 99, art = happens(0.5f) ? 0 : 1;  // the player's, and that of each mind art
    std::optional<Controller> visit;
    std::optional<Rivals> shunned;     // what he takes back; none: he steers for no line
    chapterData stored;                // as the game saved it last
    chapterData kept;                  // where a player who steers for a line goes back to
    std::set<int> overlooked, seen;    // characters; lines
    std::map<const BoardBox*, int> visits;
    std::string battleDesc;            // jump of the battle to fight next; empty: none
    int battleId = 0;                  // its copy map
    int idle = 0;                      // steps since the last new line
    int lastNew = 0;                   // that line
};

}  // namespace

Rehearsal rehearse(const BoardScript& script, const mapConfig& map) {
    Random chance(1);
    Rehearsal result;
    List<chapterData> saves{Model::newChapter(map)};
    for (int play = 0; play < kMostPlays && result.stuckOn.empty(); ++play) {
        List<int> missing = script.sentenceDic.keys();
        std::erase_if(missing, [&](int line) { return result.shown.contains(line); });
        if (missing.empty() && play >= kFewestPlays) break;
        Play player(script, map, chance, result, saves);
        const bool steers = play % 2 == 1 && !missing.empty();  // every other play, for a line that none has shown yet
        if (steers) player.steerFor(missing[chance.whole(0, missing.count() - 1)]);
        // From the beginning, or from any save.
        player.from(saves[steers || play % 4 == 0 ? 0 : chance.whole(0, saves.count() - 1)]);
    }
    return result;
}
