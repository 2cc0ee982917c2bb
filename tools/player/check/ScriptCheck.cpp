/*
 * Checks a board script against its map in stages that build on each other. Start items and
 * characters put the first lines into `reached`; following a line adds those it leads to, notes
 * them in `leads` and gathers unlocked boxes, until nothing new turns up. Only then can it be told
 * which lines nothing leads to, which talks end and where the player can walk. Checks throw, and
 * `within` turns that into a fault with its place, so that one bad line doesn't stop the rest.
 */
#include "player/check/ScriptCheck.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "engine/base/Text.h"
#include "player/check/Rehearsal.h"

using namespace syntax;

namespace {

void require(bool holds, const std::string& otherwise) {
    if (!holds) throw Failure(otherwise);
}

class ScriptCheck {
public:
    ScriptCheck(const BoardScript& script, const mapConfig& map) : script(script), map(map) {}

    List<std::string> run() {
        within("start", [&] { receive(map.itemStart); });
        for (const auto& entry : script.charaDic) within("character " + std::to_string(entry.first), [&] { meet(entry.second); });
        // By index, as `follow` adds to `reached` while this runs; the loop ends once no step adds
        // a line.
        for (int i = 0; i < reached.count(); ++i) within("line " + std::to_string(reached[i]), [&] { follow(script.sentenceDic.at(reached[i])); });
        for (const auto& entry : script.sentenceDic)
            within("line " + std::to_string(entry.first), [&] {
                require(reached.contains(entry.first), "can't be reached");
                std::set<int> seen;
                require(ends(entry.first, seen), "the talk never ends");
            });
        within("start", [&] { walk(); });
        if (!hasEnding) faults.add(map.MapName + " has no ending");
        // Any fault so far keeps the rehearsal from starting. It doesn't run inside `within`, so
        // what it throws leaves `run`.
        if (faults.empty()) play();
        return faults;
    }

private:
    void play() {
        const Rehearsal played = rehearse(script, map);
        const auto tell = [this](int line, const char* fault) { faults.add(map.MapName + ", line " + std::to_string(line) + ": " + fault); };
        for (const int line : played.stuckOn) tell(line, "after it no ending can be reached");
        for (const auto& [line, times] : played.paid)
            if (times > 1) tell(line, "its reward comes more than once");
        for (const int line : played.namesStranger) tell(line, "the hero names somebody of whom no line has told yet");
        // Told only when no play got stuck, since a dead end may be what kept the line from being
        // shown.
        for (const int line : script.sentenceDic.keys())
            if (played.stuckOn.empty() && !played.shown.contains(line)) tell(line, "no play meets its conditions");
    }
    // Runs a step of the check. What it throws is a fault at that place.
    void within(const std::string& place, const std::function<void()>& step) {
        try {
            step();
        } catch (const std::exception& failure) {
            faults.add(map.MapName + ", " + place + ": " + failure.what());
        }
    }
    void needLine(int id) const { require(script.sentenceDic.has(id), "no line " + std::to_string(id)); }
    void needBox(const std::string& name) const { require(script.findBox(name), "no box " + name); }
    // See Controller::posJudge.
    void needOwnBoxes(const List<TestEntry>& entries) const {
        for (const BoardBox& box : script.boxs) {
            std::string fitting = box.name;
            // An entry fits a box when its name contains the box's, and the last that fits wins.
            // With boxes room1 and room12 and one entry room12, room1 fits it too, which is a
            // fault; an entry room1 further down puts that right. A box that no entry fits passes.
            for (const TestEntry& entry : entries)
                if (has(entry.name, box.name)) fitting = entry.name;
            require(fitting == box.name, "what is meant for " + fitting + " also happens at " + box.name);
        }
    }
    // A missing line throws before it is added, so `run` can look up each id in `reached`. The ids
    // after it in the list are then not added either.
    void reach(const List<int>& lines) {
        for (const int id : lines)
            if (needLine(id); !reached.contains(id)) reached.add(id);
    }

    void meet(const chara& who) {
        needBox(who.appearPos);
        const List<Case> cases = casesOf(who.talkSentenceId);
        // One picture without a comma serves any number of cases; with commas, three cases need
        // three pictures.
        require(!has(who.img, "，") || split(who.img, "，").count() == cases.count(), "it needs a picture for each case");
        List<int> lines = targetsOf(cases);
        std::erase(lines, 0);          // in such a case nobody is there; a line's jump has to lead to one
        reach(lines);
    }
    // The lines that cases or a jump can lead to; 0: none.
    List<int> targetsOf(const List<Case>& cases) const {
        List<int> lines;
        for (const Case& one : cases) {
            lines.add(one.id);
            for (const int id : one.needs) needLine(id);
        }
        return lines;
    }
    List<int> targetsOf(const std::string& jump) const {
        const Jump kind = kindOf(jump);
        if (kind == Jump::End || kind == Jump::Text) return {};
        if (kind == Jump::Line) return {whole(jump)};
        if (kind == Jump::Cases) {
            require(casesOf(jump).back().needs.empty(), "no case for all else");
            return targetsOf(casesOf(jump));
        }
        if (kind == Jump::battleOutside) require(SD::copymap_Dic.has(forkOf(jump).values[0]), "no such battle");
        // Goes by the order of Jump's values: what got past the returns above and stands before
        // posJudge is taken for a fork with a yes and a no. The place of a new kind in the enum
        // therefore matters.
        const bool isFork = kind < Jump::posJudge;     // by a battle, a level or an art
        if (isFork) return {forkOf(jump).yes, forkOf(jump).no};
        List<int> lines;
        if (kind == Jump::posJudge) lines.add(kNothingHere), needOwnBoxes(entriesOf(jump));
        else require(entriesOf(jump).back().name.empty(), "no entry for all else");
        for (const TestEntry& entry : entriesOf(jump)) {
            if (kind == Jump::posJudge) needBox(entry.name);
            if (kind == Jump::itemJudge && !entry.name.empty()) Model::itemDic.at(entry.name);
            lines.add(entry.id);
        }
        return lines;
    }

    void follow(const sentence& line) {
        for (const Command& command : commandsOf(line.desc)) examine(command);
        // `ends` goes by this list. It stays empty when the jump ends the talk, but also when
        // `targetsOf` throws; the line then passes as an end, and the same mistake isn't told
        // again as an endless talk.
        List<int>& lines = leads[line.id];
        const bool asks = has(line.desc, "|") && !has(line.desc, "#");         // a line with commands offers no choice
        if (!asks) lines = targetsOf(line.next);
        else for (const Pair& option : optionsOf(line.desc)) lines.add(option.number);
        reach(lines);
    }
    // The lines that an item leads to count as reached but don't go into `leads`, as they don't
    // continue the talk that gave it.
    void receive(const std::string& items) {
        for (const Pair& item : pairsOf(items)) reach(targetsOf(Model::itemDic.at(item.key).sentenceId));
    }
    void examine(const Command& command) {
        const std::string& argument = command.argument;
        switch (command.order) {
            // The box is looked up first, so `unlocked` holds only names that exist; `walk` relies
            // on that when it dereferences what it finds.
            case Order::unlock: needBox(argument), unlocked.add(argument); break;
            case Order::getItem: receive(argument); break;
            case Order::getOutsideItem: for (const Pair& item : pairsOf(argument)) require(SD::Item_Dic.has(whole(item.key)), "no item " + item.key); break;
            case Order::health: case Order::setHpConstantlyChange: whole(argument); break;
            case Order::screenShake: require(text::number(argument).has_value(), "a shake needs a number"); break;
            case Order::fogColor: colourOf(argument); break;
            case Order::clearFog: case Order::areaAvailable:
                for (const std::string& area : split(split(argument, "：")[0], "，"))
                    require(std::ranges::any_of(script.boxs, [&](const BoardBox& box) { return box.tagged(area); }), "no area " + area);
                break;
            case Order::End: hasEnding = true; break;
            case Order::Unknown: throw Failure("unknown command with " + argument);
        }
    }
    // Some way from that line leads to the end of the talk. seen: lines that were tried already.
    bool ends(int line, std::set<int>& seen) {
        // A line met again adds nothing: it is still being tried further up or has failed already,
        // since a success stops the search. If 1 leads to 2 and 2 back to 1, the talk never ends;
        // it does if 2 can also lead to a 3 that leads nowhere.
        if (!seen.insert(line).second) return false;
        return leads[line].empty() || std::ranges::any_of(leads[line], [&](int id) { return ends(id, seen); });
    }

    // The boxes where the player can go while `shut` is closed, and all others are unlocked that some line unlocks.
    List<const BoardBox*> waysWithout(const std::string& shut) const {
        List<const BoardBox*> entered{script.findBox(map.StartPos)};
        // `entered` grows while it is gone through, so the search spreads from the start box until
        // no open neighbour is left. The start is in without a test and must exist, which `walk`
        // makes sure of first.
        for (int i = 0; i < entered.count(); ++i)
            for (const BoardBox& box : script.boxs) {
                const bool open = box.tagged("box") && box.name != shut && (!map.mapHide.contains(box.name) || unlocked.contains(box.name));
                if (open && box.isNear(*entered[i]) && !entered.contains(&box)) entered.add(&box);
            }
        return entered;
    }
    // Every box can be entered, and each that a line unlocks opens a way.
    void walk() const {
        needBox(map.StartPos);
        const List<const BoardBox*> entered = waysWithout("");
        for (const BoardBox& box : script.boxs) require(!box.tagged("box") || entered.contains(&box), "no way to " + box.name);
        for (const std::string& gate : unlocked) {
            const BoardBox& shut = *script.findBox(gate);
            const auto isBeside = [&](const BoardBox* box) { return box->isNear(shut); };
            // Counts the boxes beside the gate that can be reached while it is shut. If A and B
            // lie on either side and only the gate joins them, that is 1; with a detour from A to
            // B it is 2, and the gate is a fault.
            require(std::ranges::count_if(waysWithout(gate), isBeside) < 2, "to unlock " + gate + " opens no way: both its sides are open before");
        }
    }

    const BoardScript& script;
    const mapConfig& map;
    List<int> reached;                 // lines that something leads to
    Dict<int, List<int>> leads;        // by line, those that it leads to
    List<std::string> unlocked, faults;  // names of boxes that a line unlocks; what is wrong
    bool hasEnding = false;
};

}  // namespace

List<std::string> faultsOf(const BoardScript& script, const mapConfig& map) { return ScriptCheck(script, map).run(); }
