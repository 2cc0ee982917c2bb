/*
 * Plays the start of the game through its own screens, with simulated taps and stick moves, and
 * returns a line of text for each try at a stage. newcomer() runs the road: at home it follows the
 * hand, then it enters the current stage, and fight() drives the battle frame by frame until there
 * is a result. The kind of player decides how he moves, whether he presses skills and whether he
 * heeds advice. Choices here are drawn from `chance`, which is seeded together with the game's
 * shared generator before anything is played.
 */
#include "battle/hero/CharacterInput.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Daily.h"
#include "core/GameObjectPool.h"
#include "engine/base/Random.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "growth/cultivation/Cultivation.h"
#include "hub/YinDao.h"
#include "play/OpenBattle.h"
#include "play/Player.h"
#include "play/journey/Chores.h"
#include "play/journey/Hands.h"
#include "state/service/StageRules.h"
#include <random>

// newcomer KIND SEED STAGES: a new player who doesn't know the game, on the first stages of the road, until he has lost one
// three times running. He takes any card, and at home he does nothing but what the hand points at.

namespace {

using namespace journey;

struct Kind {
    const char* name;
    bool moves, wary, guided;
    double least, most;                // s between two looks at the field
};
constexpr Kind kKinds[] = {
    {"standing", false, false, false, 1, 1},           // leaves the stick alone
    {"strolling", true, false, false, 0.4, 2.4},       // walks to and fro and minds nothing
    {"wary", true, true, false, 0.35, 0.9},            // goes away from what is near, else to what lies about
    {"guided", true, true, true, 0.35, 0.9},           // the same, and does what the guide and a lost battle's window say
};

// The player's own dice, apart from Random::shared(), so that his choices use up none of the
// numbers drawn there.
std::mt19937 chance;
double between(double least, double most) { return std::uniform_real_distribution(least, most)(chance); }
int oneOf(int count) { return int(chance() % unsigned(count)); }

// ---- In battle -----------------------------------------------------------------------------------------------------

constexpr int kWays = 8;                               // as a thumb finds them
Vec2 anyWay() { return Vec2::towards(360.0f / kWays * float(oneOf(kWays))); }
// Picks the way with the greatest dot product with `wanted`; the ways are 45 degrees apart. For a
// zero vector no way is greater than the start value, so none is chosen.
Vec2 nearestWay(Vec2 wanted) {
    Vec2 best;
    for (int i = 0; i < kWays; ++i)
        if (const Vec2 way = Vec2::towards(360.0f / kWays * float(i)); way.x * wanted.x + way.y * wanted.y > best.x * wanted.x + best.y * wanted.y) best = way;
    return best;
}

// Adds up pushes away from the enemies within kNear. Dividing by the squared length makes a push
// 1/distance long: an enemy at 1 counts 1, one at 2 counts 0.5. The lower bound keeps an enemy on
// the same spot from dividing by zero. A zero sum means that nothing presses him.
Vec2 awayFromNear(Vec2 here) {
    constexpr float kNear = 3;
    Vec2 away;
    for (const Ref<Object>& enemy : battleField.targets)
        if (const Vec2 way = enemy ? here - enemy->position() : Vec2{}; way.length() > 0.01f && way.length() < kNear) away = away + way * (1 / (way.length() * way.length()));
    return away;
}

Vec2 toWhatLies(Vec2 here) {
    constexpr float kSeen = 9;
    // Its length is the limit of sight, so a drop must be nearer than that to replace it. If none
    // does, the length is still kSeen and the answer is zero.
    Vec2 nearest{kSeen, 0};
    for (const Object* drop : GameObjectPool::instance->FindActiveObject("itemDrop"))
        if (const Vec2 way = drop->position() - here; way.length() < nearest.length()) nearest = way;
    return nearest.length() < kSeen ? nearest : Vec2{};
}

// A zero vector means standing still. One who isn't wary stands at one look in four; a wary one
// goes a random way at one in five, and otherwise flees first and gathers second.
Vec2 chooseWay(const Kind& kind) {
    if (!kind.moves) return {};
    if (!kind.wary) return oneOf(4) == 0 ? Vec2{} : anyWay();
    if (oneOf(5) == 0) return anyWay();                // he errs
    const Vec2 here = battle().player->position(), away = awayFromNear(here), wanted = away == Vec2{} ? toWhatLies(here) : away;
    if (wanted != Vec2{}) return nearestWay(wanted);
    return oneOf(2) ? Vec2{} : anyWay();
}

void pressSkills() {
    for (const char* skill : {"topUI/btnHeroSkill1", "topUI/btnShenBing"})
        if (Button* button = dynamic_cast<Button*>(inReach(skill))) button->tap();
}

struct Outcome {
    bool won = false;
    std::string words, advice;         // "lost after 112 s at level 14"; what the window of a loss said
};

Outcome fight(const Kind& kind) {
    constexpr double kLongest = 700;   // s
    double look = 0, press = 0;
    Vec2 way;
    // The limit runs on real time, so it also ends a battle whose game time stands still. The
    // looks and presses below go by game time. After `continue` the frame is still advanced, as
    // that is the loop's own step.
    for (const double end = Time::real() + kLongest; Time::real() < end && game.fightCtrl && battle().result.empty(); Player::frame()) {
        if (takeCard(oneOf(60)) || endTalk()) continue;
        if (Time::now() >= look) way = chooseWay(kind), look = Time::now() + between(kind.least, kind.most);
        if (kind.wary && Time::now() >= press) pressSkills(), press = Time::now() + between(2, 6);
        CharacterInput& input = battle().player->need<CharacterInput>();
        if (way == Vec2{}) input.JoystickMoveEnd();
        else input.JoystickMove(way);
    }
    // The battle has gone away without a result, so there is nothing to read from it: the outcome
    // is a loss without words.
    if (!game.fightCtrl) return {};
    const std::string result = battle().result.empty() ? "gave up" : battle().result;
    return {result == "won", result + " after " + std::to_string(int(battle().flyTimes)) + " s at level " + std::to_string(battle().chinfo->lv), {}};
}

// ---- At home -------------------------------------------------------------------------------------------------------

void breakThroughs(int upTo) {
    // `level` holds the realm before the last tap. If the tap didn't raise it, the two are equal
    // and the loop ends rather than tapping forever. It also stops at `upTo`.
    for (int level = 0; canBreak() && game.lv < upTo && level != game.lv; Player::waitReal(2.5), readReceipts()) level = game.lv, tap("breakPanel btnBreak");
}

// As far as a battle.
void followHand() {
    // A bound against a hand that points in circles: 200 taps that never reach btnAttack end in a
    // Failure.
    constexpr int kMostTaps = 200;
    goHome();
    for (int taps = 0; taps < kMostTaps; ++taps) {
        Control* next = handsTarget();
        if (!next || next->object().name() == "btnAttack" || !tap(next)) return;
    }
    throw Failure("the hand leads him on and on");
}

// What the strip asks for, and only as far as it asks.
bool doTask(const yindao& task) {
    // Whatever the branch managed, the check at the end decides. A task of a type not handled here
    // just gets him home and succeeds if it is met already.
    if (task.type == Asks::Star && visit("btnGuanXin") && tap("star" + std::to_string(task.value))) trade("guanxinPanel btnGuanXin");
    if (task.type == Asks::Item) brew();
    if (task.type == Asks::Realm && visit("btnBreak")) breakThroughs(task.value);
    if (task.type == Asks::Sect) serveSect();
    goHome();
    return checkYinDaoTask(game, task);
}

void obeyGuide() {
    // Goes from task to task: one that is met, or that doTask() gets done, is claimed, and the
    // next id is looked up. It ends when no task has the current id, when one can't be done, or
    // when the claim fails.
    for (const yindao* task; (task = SD::yindao_Dic.find(game.danyaoSys.curYinDaoId)) && (checkYinDaoTask(game, *task) || doTask(*task));)
        if (!visit("taskGuide/btn") || !trade("task_ui btn")) return;
}

// What the window of a loss advises.
void heed(std::string_view advice) {
    static constexpr std::pair<std::string_view, void (*)()> kAnswers[] = {{"装备", dress}, {"突破", cultivate}, {"观星", gazeAtStars}};
    // The first button named in the advice, in the order of kAnswers, is the one he follows; the
    // others are left for a later loss.
    for (const auto& [button, act] : kAnswers)
        if (advice.find(button) != advice.npos) return act();
}

// ---- The road ------------------------------------------------------------------------------------------------------

bool enterStage(int stage) {
    return visit("btnAttack") && follow({"heading/btnLeft*", "road/stage" + std::to_string(stage), "selectStagePanel btnAttack"}) && battleBegins();
}

Outcome fightOnce(const Kind& kind) {
    Outcome outcome = fight(kind);
    // Gives the result window time to open before it is read. Its tips must be taken before
    // goHome() leaves that screen.
    Player::waitReal(3);
    const Object* window = Object::findInScene("Canvas/winUI");
    if (window && !outcome.won) outcome.advice = window->findBelow("lostTips")->need<Text>().text;
    goHome();
    return outcome;
}

std::string newcomer(const List<std::string>& words) {
    constexpr int kPatience = 3;       // losses running
    constexpr double kLooksAbout = 20; // s
    const auto kind = std::ranges::find_if(kKinds, [&](const Kind& one) { return words[0] == one.name; });
    if (kind == std::end(kKinds)) throw Failure("there is no newcomer \"" + words[0] + "\"");
    chance.seed(unsigned(Player::whole(words[1])));
    Random::shared().reseed(uint64_t(Player::whole(words[1])));

    std::string told;
    if (!foughtFirstBattle(game) && visit("btnAttack") && battleBegins()) fightOnce(*kind);
    // `lost` counts losses in a row: a win sets it back to 0, the third loss running ends the
    // road. The other end is the stage asked for, capped at kPageStages.
    for (int lost = 0; lost < kPatience && game.curStageID <= std::min(Player::whole(words[2]), kPageStages);) {
        followHand();
        if (kind->guided) obeyGuide();
        Player::waitReal(kLooksAbout);
        // Tops up his stamina to the price of a battle, so that a lack of it never ends the run.
        game.tili = std::max(game.tili, kBattleCost);
        // Noted before the battle, since a win may move him to another stage.
        const std::string stage = std::to_string(game.curStageID), realm = std::to_string(game.lv);
        if (!enterStage(game.curStageID)) throw Failure("he finds no way into stage " + stage);
        const Outcome outcome = fightOnce(*kind);
        if (kind->guided) heed(outcome.advice);
        told += words[0] + " " + words[1] + ": stage " + stage + ", try " + std::to_string(lost + 1) + ", realm " + realm + ": " + outcome.words + "\n";
        lost = outcome.won ? 0 : lost + 1;
    }
    return told;
}

// Initialized for its side effect: the lambda registers the command at startup. Nobody reads the
// value.
[[maybe_unused]] const bool known = [] {
    Player::add("newcomer KIND SEED STAGES", 3, 3, newcomer);
    return true;
}();

}  // namespace
