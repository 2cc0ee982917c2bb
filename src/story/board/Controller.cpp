/*
 * Runs a visit to the story board, where a traveller moves between boxes and the script's lines
 * are shown, judged and carried out. A move goes from mayEnter to setOff to land, which uncovers
 * the neighbours and plays the event of the box. Talk goes on through next or choose into
 * runSentence, where resolve turns a jump into a line's id and play shows that line and obeys its
 * commands. They share the chapter record, while `talking`, `ending` and `over` tell which steps
 * are still open. Waiting `notices` come before the next line and before the chapter closes.
 */
#include "story/board/Controller.h"
#include "core/pure/Packed.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

using namespace syntax;

static constexpr int kFullHealth = 100, kLowHealth = 30;  // Model.cpp (a new chapter, a loaded one) and View.cpp write the 100 out

Controller::Controller(const BoardScript& script, const mapConfig& map, Shared<chapterData> record, BoardPlayer& player, BoardStage& stage)
    : script(script), map(map), chapter(std::move(record)), player(player), stage(stage), standsOn(script.findBox(chapter->curBox)) {
    // A record whose box is not in the script is put back to the start. `curBox` is rewritten with
    // it, so that the record and `standsOn` agree.
    if (!standsOn) standsOn = script.findBox(chapter->curBox = map.StartPos);
    if (!standsOn) throw Failure("the board has no box " + map.StartPos);
    stage.fogColor(colourOf(map.fogColor), 0);
    fog.traveller = {here().place(), map.playerViewRange};
    getItem(map.itemStart);            // at each visit
    addNewRevealer();
    save();
}

// The first case whose needs have all been read.
Controller::Chosen Controller::convertTalkSentenceId(const List<Case>& cases) const {
    for (int i = 0; i < cases.count(); ++i)
        if (std::ranges::all_of(cases[i].needs, [this](int id) { return isRead(id); })) return {cases[i].id, i};
    return {};
}

// A broken piece of the script is told with its place, and skipped.
void Controller::logged(const std::string& place, const std::function<void()>& step) const {
    try {
        step();
    } catch (const std::exception& failure) {
        Log::error(map.MapName + ", " + place + ": " + failure.what());
    }
}

// ---- Moving ------------------------------------------------------------------------------------------------------------

bool Controller::isActive(const BoardBox& box) const {
    const auto& areas = chapter->areaActiveList;
    return areas.empty() || std::ranges::any_of(areas, [&](const std::string& area) { return box.tagged(area); });
}

bool Controller::mayEnter(const BoardBox& box) const {
    // `boxArrived` holds the boxes that addNewRevealer has uncovered, not just those he stood on,
    // so a neighbour must be uncovered before it can be entered.
    return !talking && !ending && boxArrived.contains(box.name) && isActive(box) && box.isNear(here());
}

void Controller::addNewRevealer() {
    for (const BoardBox& box : script.boxs) {
        if (!box.isNear(here()) || !box.tagged("box") || !isActive(box)) continue;
        // This runs again after steps, talks and unlocks; the name in `boxArrived` keeps a box
        // from getting a second revealer.
        if (chapter->mapHide.contains(box.name) || boxArrived.contains(box.name)) continue;
        fog.revealers.add({box.place(), map.arrivedViewRange});
        boxArrived.add(box.name);
    }
}

void Controller::setOff(const BoardBox& box) {
    objects.clear();
    standsOn = &box;
    chapter->curBox = box.name;
    fog.traveller.at = box.place();
    // The goal is saved before land is called, so a visit that breaks off in between begins again
    // on the new box.
    save();
}

void Controller::land(bool newRecord) {
    addNewRevealer();
    // A box called "default..." has no name for the player.
    if (newRecord && !has(here().name, "default")) stage.newRecord("你进入了【" + here().name + "】", {0.8f, 0.8f, 0.8f, 1});
    const chara* event = lookAround();
    if (!event || talking || ending) return;
    // Chosen before the line runs, because what is read then can change which case holds, and the
    // mark below must go to the line that was chosen.
    const int first = convertTalkSentenceId(script.casesOf(*event)).id;
    runSentence(std::to_string(first));
    if (!ending && !isRead(first, true)) Model::newReadedId(*chapter, first);  // a broken event plays once
    Model::newReadedId(*chapter, event->appearDescId);
}

const chara* Controller::lookAround() {
    objects.clear();
    const chara* event = nullptr;
    // meet stands before the test of `event`, so that the other characters are still placed once
    // an event is found. The first event in the order of `charaDic` is the one played.
    for (const auto& entry : script.charaDic)
        logged("character " + std::to_string(entry.first), [&] { if (meet(entry.second) && !event) event = &entry.second; });
    return event;
}

// Who has a name becomes one of the `objects` of this box; who has none is an event, and gives
// true until the current line has been read. `placedNpcDic` is kept for characters of other boxes,
// too.
bool Controller::meet(const chara& who) {
    const Chosen line = convertTalkSentenceId(script.casesOf(who));
    if (line.id == 0) {
        placedNpcDic.remove(who.id);
        return false;
    }
    if (!who.placeState.empty()) placedNpcDic.set(who.id, {&who, line.curSelectOrderNum});
    if (who.appearPos != chapter->curBox) return false;
    if (!who.name.empty()) objects.add({&who, line.curSelectOrderNum});
    return who.name.empty() && !isRead(line.id, true);
}

void Controller::resumeAfterBattle(const std::string& battleDesc, bool won) {
    lookAround();                      // the talk may ask who stands here
    // After the first part of the jump come the line for a win and then the line for a loss.
    if (!battleDesc.empty()) return logged(battleDesc, [&] { runSentence(split(battleDesc, "|")[won ? 1 : 2]); });
    // Without a battle the talk that was kept open is taken up again; an id that has no line
    // leaves the board silent.
    const int line = Model::openTalk(*chapter);
    const sentence* told = script.sentenceDic.find(line);
    if (!told) return;
    if (!isRead(line, true)) return runSentence(std::to_string(line));
    show(*told);                       // the line's commands were carried out before
    curSentence = told->next;
}

// ---- Talking -----------------------------------------------------------------------------------------------------------

void Controller::say(const std::string& words, const std::string& portrait) {
    talking = true;
    options.clear();
    stage.newText(words, portrait);
}

void Controller::closeTalk() {
    talking = false;
    // Otherwise resumeAfterBattle would open this talk again.
    Model::keepTalk(*chapter, 0);
    save();
    addNewRevealer();                  // the talk may have shown another area
    stage.talkClosed();
}

void Controller::next() {
    // With options open only choose leads on, as skipping them would lose the branch.
    if (over || !options.empty()) return;
    if (!notices.empty()) {
        say(notices[0]);
        return notices.removeAt(0);
    }
    // Reached when the last notice has been shown. `over` then blocks further calls, so that
    // chapterOver is told once.
    if (ending) {
        over = true, talking = false;
        return stage.chapterOver();
    }
    if (curSentence.empty()) closeTalk();
    else runSentence(std::string(curSentence));  // a copy: the line puts its own jump there
}

void Controller::choose(int option) {
    // Copied first, since clearing the options removes the entry.
    const int id = options[option].number;
    options.clear();
    runSentence(std::to_string(id));
}

void Controller::runSentence(const std::string& expression) {
    bool ran = false;
    logged("jump " + expression, [&] {
        const Jump kind = kindOf(expression);
        if (kind == Jump::battleOutside) battleOutside(expression);
        else if (const int id = resolve(expression); id != 0) {
            if (kind == Jump::battleInside) battle(forkOf(expression));
            play(script.sentenceDic.at(id));
        }
        else if (kind == Jump::Text || kind == Jump::Cases) play({.desc = expression});  // no line: shown as it stands
        else throw Failure("it leads to no line");
        ran = true;
    });
    // After a failure the broken jump is forgotten, and next shows what waits, ends the chapter or
    // closes the talk, so that the player is not left on a line that leads nowhere.
    if (ran) return;
    curSentence.clear();
    next();
}

int Controller::resolve(const std::string& expression) const {
    const auto branch = [&](auto holds) {
        const Fork fork = forkOf(expression);
        return holds(fork.values) ? fork.yes : fork.no;
    };
    // An entry without a name fits when anyone at all stands here. In itemJudge below such an
    // entry fits whatever the bag holds, so there it can be the fallback.
    const auto standsHere = [this](const std::string& name) {
        return std::ranges::any_of(objects, [&](const placedNpcRecord& one) { return name.empty() || one.who->name == name; });
    };
    switch (kindOf(expression)) {
        case Jump::Cases: return convertTalkSentenceId(casesOf(expression)).id;
        case Jump::battleInside: return branch([this](const List<int>& asked) { return chapter->HP > asked[0]; });
        case Jump::levelJudge: return branch([this](const List<int>& asked) { return player.playerLevel() > asked[0]; });
        case Jump::skillJudge: return branch([this](const List<int>& asked) { return player.artLevel(asked[0]) > asked[1]; });
        case Jump::posJudge: return posJudge(expression);
        case Jump::objJudge: return firstEntry(expression, standsHere);
        case Jump::itemJudge: return firstEntry(expression, [this](const std::string& key) { return key.empty() || chapter->itemGot.get(key, 0) > 0; });
        case Jump::Line: return whole(expression);
        default: return 0;
    }
}

int Controller::firstEntry(const std::string& expression, const std::function<bool(const std::string&)>& fits) const {
    for (const TestEntry& entry : entriesOf(expression))
        if (fits(entry.name)) return entry.id;
    return 0;
}

// An entry fits each box whose name is part of its own, and the last that fits counts. So a script names "庙" after "庙内".
int Controller::posJudge(const std::string& expression) const {
    int id = kNothingHere;
    for (const TestEntry& entry : entriesOf(expression)) {
        if (!has(entry.name, chapter->curBox)) continue;
        // A one-time entry that fits and has been read ends the search, and drops a fit found
        // before it.
        if (entry.oneTime && isRead(entry.id)) return kNothingHere;
        id = entry.id;
    }
    return id;
}

void Controller::show(const sentence& line) {
    // A "#" makes it a line of commands, and a "|" in it then offers no options.
    const bool commands = has(line.desc, "#"), asks = !commands && has(line.desc, "|");
    const List<Pair> offered = asks ? optionsOf(line.desc) : List<Pair>{};
    say(split(line.desc, commands ? "#" : "|")[0], line.img);
    shownId = line.id;
    // Set after say, which clears them. Once the chapter is ending none are offered: next would
    // wait for a choice and never reach the notices.
    if (!ending) options = offered;
}

void Controller::play(const sentence& line) {
    show(line);
    for (const Command& command : commandsOf(line.desc)) {
        if (command.order == Order::End) return endChapter();  // the line then doesn't count as read
        // Guarded one by one: a broken command is logged, and the rest of the line still counts.
        logged("line " + std::to_string(line.id), [&] { carryOut(command, line); });
    }
    Model::newReadedId(*chapter, line.id);
    Model::keepTalk(*chapter, line.id);
    curSentence = line.next;
    save();
}

void Controller::carryOut(const Command& command, const sentence& line) {
    const std::string& argument = command.argument;
    switch (command.order) {
        case Order::unlock: chapter->mapHide.remove(argument); return addNewRevealer();
        case Order::getItem: return getItem(argument);
        case Order::getOutsideItem: return getOutsideItem(argument, line);
        case Order::health: return setHP(whole(argument));
        case Order::clearFog: return clearFog(argument);
        case Order::screenShake: return stage.screenShake(float(text::number(argument).value()));
        case Order::areaAvailable: return areaAvailable(argument);
        // The number is read once, now, and kept by value; setHP ignores the later calls when the
        // chapter is ending.
        case Order::setHpConstantlyChange: return stage.everySixSeconds([this, change = whole(argument)] { setHP(change); });
        case Order::fogColor: return stage.fogColor(colourOf(argument), 2);  // s
        default: throw Failure("unknown command with " + argument);
    }
}

void Controller::clearFog(const std::string& areanames) {
    for (const std::string& area : split(areanames, "，"))
        for (const BoardBox& box : script.boxs)
            if (box.tagged(area)) fog.revealers.add({box.place(), map.fogClearViewRange});
}

// After a reset the neighbours are uncovered anew by the next addNewRevealer, which closeTalk
// calls. With "：ResetFog" and no area before it, the active areas stay as they are.
void Controller::areaAvailable(const std::string& areaNames) {
    const bool resets = has(areaNames, "ResetFog");    // "area，area：ResetFog"
    if (resets) fog.revealers.clear(), boxArrived.clear();
    const std::string areas = resets ? split(areaNames, "：")[0] : areaNames;
    if (!areas.empty()) chapter->areaActiveList = split(areas, "，");
}

// ---- Health, bag and battles -------------------------------------------------------------------------------------------

void Controller::endChapter() {
    ending = true;
    options.clear();
    notices.add("你在迷雾中逐渐迷失了方向...");
    notices.add(exhausted ? "气血耗尽，故事就此中断。得到的奖励都归你；再来要从头读起，也要再付体力。"
                          : "雾散时，你已站在山门前。这一篇故事讲完了，得到的奖励都归你。");
    // While a line is showing, the notices wait until the player goes on; with no talk open the
    // first one is shown at once.
    if (!talking) next();
}

void Controller::setHP(int change) {
    if (ending) return;
    // Health that would reach 0 ends the chapter: at 30, a change of -30 does, and -29 leaves 1.
    // `HP` itself is not lowered by the fatal blow.
    exhausted = change <= -chapter->HP;
    if (exhausted) return endChapter();
    const bool wasLow = chapter->HP <= kLowHealth;
    // Capped at full: at 95 a change of 10 adds 5. The records below still go by the change that
    // was asked for.
    chapter->HP += std::min(change, kFullHealth - chapter->HP);
    // Warns only on the way down across the limit: from 40 to 25 it does, from 25 to 20 it does
    // not again.
    if (!wasLow && chapter->HP <= kLowHealth) {
        notices.add("气血只剩" + std::to_string(chapter->HP) + "了。一旦耗尽，故事便要从头读起；先找些吃的、草药，或歇脚的地方。");
        if (!talking) next();
    }
    if (change >= 10) stage.newRecord("气血值恢复了", {0.416f, 0.729f, 0.282f, 1});
    if (change <= -10) stage.newRecord("气血值" + std::to_string(change), {0.937f, 0.302f, 0.302f, 1});
}

void Controller::getItem(const std::string& items) {
    for (const auto& [key, count] : pairsOf(items)) {
        const BoardItem& item = Model::itemDic.at(key);
        const bool isNew = !chapter->itemGot.has(key);
        // A negative count takes the item away, and an entry that falls below 1 is removed, so
        // that `has` means that he holds at least one.
        if ((chapter->itemGot[key] += count) < 1) chapter->itemGot.remove(key);
        else if (isNew) stage.newRecord("得到道具【" + item.name + "】", {0.96f, 0.86f, 0.6f, 1});
    }
}

void Controller::getOutsideItem(const std::string& goods, const sentence& line) {
    const bool onceLimit = has(line.desc, "OnceLimit");
    if (onceLimit && player.hasGot(line.id)) return notices.add("重要剧情节点的奖励只能获取一次");
    std::string rewards;
    for (const auto& [item, count] : pairsOf(goods)) Helper::append(rewards, std::to_string(whole(item)) + ":" + std::to_string(count));
    player.grant(rewards);
    // Counted after the grant, so that a grant that fails with an exception does not use up the
    // one chance.
    if (onceLimit) player.countGot(line.id);
    stage.goodsGot(rewards);
}

// A negative number is what the victory costs. A positive one is the health that he must have more than, and is added to it.
void Controller::battle(const Fork& fork) {
    // The same test as in resolve, so the health changes only with a victory. At 50 health, 20
    // wins and leaves 70, 60 loses and changes nothing, and -30 wins and leaves 20.
    if (chapter->HP <= fork.values[0]) return;
    talking = true;                    // so that setHP tells of a loss only after the fight's own line
    setHP(fork.values[0]);
}

// Follows the lines from `line` without playing them, and adds up their health. With 20 left, a
// line of -15 and then a fight of -10 give -5, so true. The walk stops where no line follows; the
// count of lines bounds it, so a script that runs in a circle ends too.
bool Controller::mayExhaust(int line) const {
    int left = chapter->HP;
    for (int steps = script.sentenceDic.count(); line && left > 0 && steps > 0; --steps) {
        const sentence& read = script.sentenceDic.at(line);
        for (const Command& command : commandsOf(read.desc))
            if (command.order == Order::health) left = std::min(left + whole(command.argument), kFullHealth);
        const Jump kind = kindOf(read.next);
        if (kind == Jump::battleInside) left += std::min(forkOf(read.next).values[0], 0);  // one that heals may be lost
        // A battle outside is taken as lost, since its result can't be known here.
        line = kind == Jump::battleOutside ? forkOf(read.next).no : resolve(read.next);
    }
    return left <= 0;
}

void Controller::battleOutside(const std::string& expression) {
    player.prepareBattle(forkOf(expression).values[0], expression);
    Model::keepTalk(*chapter, 0);      // who breaks the battle off may turn away from the foe
    save();
    // Stops next on this board; the story goes on in resumeAfterBattle.
    over = true;
    stage.battleBegun();
}
