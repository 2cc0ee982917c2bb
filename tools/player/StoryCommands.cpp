#include "core/widgets/Talk.h"
#include "engine/object/Time.h"
#include "player/Player.h"
#include "story/board/View.h"
#include "story/world/storyMoveCtrl.h"
#include <deque>

// Plays the story's boards and world map by the taps that a player would make.

namespace {

using Words = List<std::string>;

// How long a person would have taken: the time that has passed, and what the driver saves by neither reading nor thinking.
struct Stopwatch {
    static constexpr double kLettersASecond = 5;       // that a player reads
    static constexpr double kChoice = 2, kLook = 0.5;  // s to think over an answer, and to find what to tap
    double begun = 0, spared = 0;                      // when it was set to 0, s; s that the driver has saved
    double minutes() const { return (Time::real() - begun + spared) / 60; }
} stopwatch;

// The part of the story that is open on the screen; null: it isn't.
template <class T>
T* shown() {
    const Object* canvas = Object::findInScene("Canvas");
    return canvas ? canvas->getBelow<T>(false) : nullptr;
}
template <class T>
T& need() {
    if (T* found = shown<T>()) return *found;
    throw Failure("that part of the story is not open");
}

void tap(const Object* control, double wait = 0.1) {
    if (!control) throw Failure("there is no such thing to tap");
    const std::string path = control->path();
    Player::run("tap " + path.substr(path.find("Canvas")));
    Player::waitReal(wait);
}

void closeReceipt() {
    const Object* receipt = Object::findInScene("Canvas/GetItemPanel");
    if (!receipt || !receipt->shown()) return;
    Player::waitReal(2);               // it can be closed once all goods are shown
    tap(receipt->findBelow("btnClose"), 0.3);
}

// The next tap of the open talk; none when it is over, or asks and no answer is left. An answer is the number of its option,
// from 1, and goes when it is given.
const Object* nextTap(std::deque<int>& answers) {
    const auto answer = [&] { const int first = answers.front(); answers.pop_front(); return first - 1; };
    if (const Talk* talk = shown<Talk>()) {
        if (talk->btnCloseAll->object().active()) return &talk->btnCloseAll->object();
        return answers.empty() ? nullptr : &talk->listSelectBtns[answer()]->object();
    }
    const Ref<View> view = shown<View>();
    if (!view || !view->visit->talking) return nullptr;
    const bool asks = !view->visit->options.empty();
    if (asks && answers.empty()) return nullptr;
    const double typing = std::max(0.0, view->wordsAt - Time::now());
    Player::waitReal(typing + 2 * Time::kStep);
    if (!view) return nullptr;                         // the chapter is over
    stopwatch.spared += view->text_dialogbox->letters() / stopwatch.kLettersASecond - typing + asks * stopwatch.kChoice;
    if (!asks) return &view->image_dialogbox->object();
    Player::waitReal(1.1);                             // the options come a second after the words
    return view ? view->selectGroup->child(answer()) : nullptr;
}

std::string read(const Words& words) {
    std::deque<int> answers;
    for (const std::string& word : words) answers.push_back(Player::whole(word));
    for (int pauses = 0; pauses < 2;) {                // another talk may follow: it is over after two looks without a tap
        closeReceipt();
        if (const Object* control = nextTap(answers)) tap(control), pauses = 0;
        else if (++pauses < 2) Player::waitReal(0.6);
    }
    if (!answers.empty()) throw Failure("the talk asked fewer questions");
    return {};
}

// The neighbour that is nearest to the goal, over boxes that are open.
const BoardBox& stepTowards(const Controller& visit, const std::string& goal) {
    List<const BoardBox*> found{visit.script.findBox(goal)};
    for (int i = 0; found[0] && i < found.count(); ++i) {
        if (found[i]->isNear(visit.here())) return *found[i];
        for (const BoardBox& box : visit.script.boxs) {
            const bool open = box.tagged("box") && visit.isActive(box) && !visit.chapter->mapHide.contains(box.name);
            if (open && box.isNear(*found[i]) && !found.contains(&box)) found.add(&box);
        }
    }
    throw Failure("no way leads to " + goal);
}

std::string go(const Words& words) {
    const Ref<View> view = need<View>();
    while (view->visit->chapter->curBox != words[0]) {
        if (view->visit->talking) read({});
        const BoardBox& box = stepTowards(*view->visit, words[0]);
        stopwatch.spared += stopwatch.kLook;
        tap(view->map->boxs->find(box.name), 0.6);
        if (view->visit->chapter->curBox != box.name) throw Failure("the piece does not enter " + box.name);
    }
    return {};
}

std::string meet(const Words& words) {
    const Ref<View> view = need<View>();
    if (view->visit->talking) read({});
    stopwatch.spared += 2 * stopwatch.kLook;
    tap(view->grids_objects->find(words[0]), 0.3);
    if (words.count() == 1) return tap(view->grid_eventButtons->child(0)), "";
    tap(view->grid_eventButtons->find("道具"), 0.3);
    return tap(view->items->find(words[1] + "/button_item")), "";
}

std::string travel(const Words& words) {
    storyMoveCtrl& map = need<storyMoveCtrl>();
    Object* place = map.points->find(words[0]);
    if (place) map.paper->toShow(*place), Player::waitReal(0.1);
    tap(place);
    while (map.isMoving()) Player::waitReal(0.1);
    Player::waitReal(0.1);
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("read [OPTION ...]", 0, 9, read);
    Player::add("go BOX", 1, 1, go);
    Player::add("meet NAME [ITEM]", 1, 2, meet);
    Player::add("travel PLACE", 1, 1, travel);
    Player::add("stopwatch", 0, 0, [](const Words&) { return stopwatch.begun = Time::real(), stopwatch.spared = 0, std::string(); });
    Player::value("minutes", [] { return std::to_string(stopwatch.minutes()); });
    Player::value("line", [] { return std::to_string(need<View>().visit->shownId); });
    Player::value("box", [] { return shown<View>() ? need<View>().visit->chapter->curBox : "none"; });
    return true;
}();

}  // namespace
