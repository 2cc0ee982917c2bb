#include "battle/hero/CharacterInput.h"
#include "battle/hero/charStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "core/GameObjectPool.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "hub/Advice.h"
#include "hub/YinDao.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include "player/journey/Chores.h"
#include "player/journey/Hands.h"
#include "state/service/StageRules.h"
#include <random>

// newcomer KIND SEED STAGES: a new player who doesn't know the game, on the first stages of the road, until he has lost one
// three times running. He takes any card, and at home he does what the hand points at; only some kinds do more.
// In a journey he also does what the red dots ask for.
// heed: the player has just lost, and follows the red dots that the window of a lost battle names.

namespace {

using namespace journey;

struct Kind {
    const char* name;
    double least, most;                // s between two looks at the field
    bool moves = false;                // else he leaves the stick alone
    bool wary = false;                 // goes away from what is near, else to what lies about, and presses his skills
    bool guided = false;               // does what the guide and a lost battle's window say
    bool takesPresents = false;        // claims them before each battle, and wears what came
};
constexpr Kind kKinds[] = {
    {.name = "standing", .least = 1, .most = 1},
    {.name = "gifted", .least = 1, .most = 1, .takesPresents = true},
    {.name = "strolling", .least = 0.4, .most = 2.4, .moves = true},
    {.name = "wary", .least = 0.35, .most = 0.9, .moves = true, .wary = true},
    {.name = "guided", .least = 0.35, .most = 0.9, .moves = true, .wary = true, .guided = true},
    {.name = "clumsy", .least = 0.4, .most = 2.4, .moves = true, .guided = true},
};

const Kind& kindOf(std::string_view name) {
    const auto kind = std::ranges::find(kKinds, name, &Kind::name);
    if (kind == std::end(kKinds)) throw Failure("there is no newcomer \"" + std::string(name) + "\"");
    return *kind;
}

std::mt19937 chance;
double between(double least, double most) { return std::uniform_real_distribution(least, most)(chance); }
int oneOf(int count) { return int(chance() % unsigned(count)); }

// ---- In battle -----------------------------------------------------------------------------------------------------

constexpr int kWays = 8;                               // a thumb finds no more
Vec2 anyWay() { return Vec2::towards(360.0f / kWays * float(oneOf(kWays))); }
Vec2 nearestWay(Vec2 wanted) {
    Vec2 best;
    for (int i = 0; i < kWays; ++i)
        if (const Vec2 way = Vec2::towards(360.0f / kWays * float(i)); way.x * wanted.x + way.y * wanted.y > best.x * wanted.x + best.y * wanted.y) best = way;
    return best;
}

Vec2 awayFromNear(Vec2 here) {
    constexpr float kNear = 3;
    Vec2 away;
    for (const Ref<Object>& enemy : battleField.targets)
        if (const Vec2 way = enemy ? here - enemy->position() : Vec2{}; way.length() > 0.01f && way.length() < kNear) away = away + way * (1 / (way.length() * way.length()));
    return away;
}

Vec2 toWhatLies(Vec2 here) {
    constexpr float kSeen = 9;
    Vec2 nearest{kSeen, 0};
    for (const Object* drop : GameObjectPool::instance->FindActiveObject("itemDrop"))
        if (const Vec2 way = drop->position() - here; way.length() < nearest.length()) nearest = way;
    return nearest.length() < kSeen ? nearest : Vec2{};
}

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
    std::string words;                 // "realm 5: lost after 112 s at level 14"
    bool helpless = false;             // he can pay for nothing that would make him stronger
};

Outcome fight(const Kind& kind) {
    constexpr double kLongest = 700;   // s
    double look = 0, press = 0;
    Vec2 way;
    for (const double end = Time::real() + kLongest; Time::real() < end && game.fightCtrl && battle().result.empty(); Player::frame()) {
        if (takeCard(oneOf(60)) || endTalk()) continue;  // 60: each of two to six cards is as likely
        if (Time::now() >= look) way = chooseWay(kind), look = Time::now() + between(kind.least, kind.most);
        if (kind.wary && Time::now() >= press) pressSkills(), press = Time::now() + between(2, 6);
        CharacterInput& input = battle().player->need<CharacterInput>();
        if (way == Vec2{}) input.JoystickMoveEnd();
        else input.JoystickMove(way);
    }
    if (!game.fightCtrl) return {};
    const std::string result = battle().result.empty() ? "gave up" : battle().result;
    const std::string time = std::to_string(int(battle().flyTimes)), level = std::to_string(battle().chinfo->lv);
    return {result == "won", "realm " + std::to_string(game.lv) + ": " + result + " after " + time + " s at level " + level};
}

// ---- At home -------------------------------------------------------------------------------------------------------

// Taps what the hand points at, as far as a battle.
void followHand() {
    constexpr int kMostTaps = 200;
    for (int taps = 0; taps < kMostTaps; ++taps) {
        Control* next = handsTarget();
        if (!next || next->object().name() == "btnAttack" || !tap(next)) return;
    }
    throw Failure("the hand leads him on and on");
}

// The newcomer asks for the way to what the strip wants, until that is a battle.
void obeyGuide() {
    for (int task = 0; task != game.danyaoSys.curYinDaoId && visit("taskGuide/btn");) task = game.danyaoSys.curYinDaoId, followHand();
}

// Follows the red dots as long as the window of a lost battle would name a button.
void heedLoss() {
    constexpr int kMost = 60;          // what he does brings new gifts
    constexpr double kMarksLook = 2.5; // s, until home has looked anew
    goHome();
    Player::waitReal(kMarksLook);
    for (int done = 0; done < kMost && !whatHelps().empty(); ++done) followDot(whatHelps()[0].button);
}

void heedRedDots() {
    followDot("btnLianDan");           // pills, which no lost battle names
    heedLoss();
}

// ---- The road ------------------------------------------------------------------------------------------------------

Outcome fightOnce(const Kind& kind, bool revives = false) {
    Outcome outcome = fight(kind);
    while (revives && !outcome.won && revive()) outcome = fight(kind);
    Player::waitReal(3);               // until the result's window has come in
    goHome();
    return outcome;
}

// From home through the next battle, by what he is shown. back: plays that many stages further back, to earn some copper.
Outcome goOn(const Kind& kind, int back = 0, bool revives = false) {
    constexpr double kLooksAbout = 20; // s
    goHome();
    followHand();
    if (kind.guided) obeyGuide();
    if (kind.takesPresents) openChests(), claimPresents(), dress(), tendPet();
    Player::waitReal(kLooksAbout);
    const int stage = std::clamp(game.curStageID - back, 1, kLastStage);
    if (!enterStage(stage)) throw Failure("he finds no way into stage " + std::to_string(stage));
    Outcome outcome = fightOnce(kind, revives);
    outcome.helpless = !outcome.won && whatHelps().empty();
    if (kind.guided && !outcome.won) heedLoss();
    return outcome;
}

std::string newcomer(const List<std::string>& words) {
    constexpr int kPatience = 3;       // losses running
    const Kind& kind = kindOf(words[0]);
    chance.seed(unsigned(Player::whole(words[1])));
    Random::shared().reseed(uint64_t(Player::whole(words[1])));

    std::string told;
    if (!foughtFirstBattle(game) && visit("btnAttack") && battleBegins()) fightOnce(kind);
    for (int lost = 0; lost < kPatience && game.curStageID <= std::min(Player::whole(words[2]), kLastStage);) {
        game.tili = std::max(game.tili, kBattleCost);
        const std::string stage = std::to_string(game.curStageID);
        const Outcome outcome = goOn(kind);
        told += words[0] + " " + words[1] + ": stage " + stage + ", try " + std::to_string(lost + 1) + ", " + outcome.words + "\n";
        lost = outcome.won ? 0 : lost + 1;
    }
    return told;
}

std::string heedIt(const List<std::string>&) {
    heedLoss();
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("heed", 0, 0, heedIt);
    Player::add("newcomer KIND SEED STAGES", 3, 3, newcomer);
    return true;
}();

}  // namespace

void journey::stumbleOn(std::string_view name, int battles, bool revives) {
    constexpr int kBack = 3;           // stages, after each loss that has left him nothing else
    const Kind& kind = kindOf(name);
    chance.seed(unsigned(Clock::utcNow() / 60000));
    if (!foughtFirstBattle(game) && visit("btnAttack") && battleBegins()) fightOnce(kind);
    heedRedDots();
    for (int back = 0; battles > 0 && game.tili >= kBattleCost; --battles) back = goOn(kind, back, revives).helpless ? back + kBack : 0, heedRedDots();
    openChests();
}
