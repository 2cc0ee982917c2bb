/*
 * Plays the stages of the main road and the other modes by pressing buttons, given as lists of
 * names to follow(). On the road, showOnMap() must first turn the map to the right page, since the
 * points there are numbered anew on each. A mode's way ends with the button that enters it, so
 * tryMode() follows all of it and lookAtRanking() stops one step short. What may be done is read
 * from the shared game state just before each step.
 */
#include "engine/object/Scene.h"
#include "engine/ui/Pointer.h"
#include "hub/YinDao.h"
#include "player/Player.h"
#include "player/journey/Chores.h"
#include "player/journey/Hands.h"
#include "state/service/StageRules.h"

namespace journey {

// ---- The main road -------------------------------------------------------------------------------------------------

static bool showOnMap(int stage) {
    if (!visit("btnAttack") || !follow({"heading/btnLeft*"})) return false;
    // Pages are counted from 1, so this relies on the step before having gone back to the first:
    // page 3 takes two taps.
    for (int page = 1; page < pageOf(stage); ++page) tap("heading/btnRight");
    return true;
}

// Taking 1 off before the remainder and adding it after keeps a page's last stage at point
// kPageStages instead of 0.
static std::string pointOf(int stage) { return "road/stage" + std::to_string((stage - 1) % kPageStages + 1); }

bool enterStage(int stage) { return showOnMap(stage) && follow({pointOf(stage), "selectStagePanel btnAttack"}) && battleBegins(); }

void openChests() {
    for (int stage = 1; stage <= kLastStage; ++stage)
        if (hasChest(game, stage) && showOnMap(stage)) trade(pointOf(stage) + "/stageAward/btn");
    // A page's reward is reached through its last stage, page * kPageStages.
    for (int page = 1; page <= kPages; ++page)
        if (canGetStageReward(game, page) && showOnMap(page * kPageStages) && tap("selectStagePanel btnGet")) tradeAll("get");
}

// A loss sends the next try one page of stages back, and a win returns him to the current stage.
// While stubborn, he stays at the current stage until his first win, then goes on as usual. A
// stage that can't be entered counts as lost and uses up a battle, so the loop ends.
void walkTheRoad(int battles, bool stubborn) {
    if (!foughtFirstBattle(game) && visit("btnAttack") && battleBegins()) fightItOut();
    for (bool beaten = false; battles > 0 && game.tili >= kBattleCost; --battles) {
        const int stage = std::clamp(game.curStageID - (beaten ? kPageStages : 0), 1, kLastStage);
        const bool won = enterStage(stage) && fightItOut(stubborn);
        beaten = !won && !stubborn;
        stubborn = stubborn && !won;
    }
    openChests();
}

// ---- The cave ------------------------------------------------------------------------------------------------------

void tendCave() {
    goHome();
    if (inReach("HeroPanel btnDongFu")) Player::run("tend 5");  // minutes
}

// ---- The other modes -----------------------------------------------------------------------------------------------

static const Mode kModes[] = {
    {"endless", {"HeroPanel btnAttack", "btnWuJin", "infiPanel btnAttack"}},
    {"tower", {"btnNewCopy", "tower/btnEnter", "equipCopyMap btnFight"}},
    {"herbs", {"btnNewCopy", "herbs/btnEnter", "explore_btn"}},
    {"defence", {"btnNewCopy", "treasure/btnEnter", "bmCopyMap btnFight"}},
    {"beasts", {"btnOpenCopy", "copyMapPanel btnAttack"}},
    {"rooms", {"HeroPanel btnAttack", "btnZhenLinDiGong", "panelZhengLingDiGong btnEnter"}},
    {"endless-map", {"btnZLS", "zlsPanel btnEnter"}},
    {"nine-realms", {"btnZongMeng", "btnJiuJie", "jiuJiePane btnAttack"}},
    {"guild", {"btn_guild", "UI_Guild/btn_quest", "UI_GuildQuest btn_attack"}},
    {"village", {"HeroPanel btnAttack", "heading/btnLeft*", "btnChapter1"}},
    {"mountain", {"HeroPanel btnAttack", "heading/btnLeft*", "heading/btnRight", "btnChapter2"}},
    {"world-map", {"HeroPanel btnAttack", "btnStory"}},
    {"may-day", {"btn51Boss", "wuyiBoss btnAttack"}},
    {"dragon", {"longshen_Enter", "btnCloseEnding*", "LongShen_UI btnAttack"}},
    {"boss-trial", {"btnShiJian", "listEnters/cell1/btnEnter", "ShiJian_UI btnAttack"}},
    {"illusion", {"btnHuanJing", "island1", "imgXiaoGuai btnEnter"}},
    {"new-year", {"btn2026NewYear", "newYear2026Panel tab2", "contnentFight/cell1/btn"}},
};

std::span<const Mode> modes() { return kModes; }

static void write(std::string_view input, std::string_view words) {
    if (!tap(input)) return;
    Pointer::type(words);
    Player::frame();
}

void lookAtRanking(const Mode& mode) {
    goHome();
    List<std::string_view> toScreen = mode.way;
    // The last step would enter the mode; for "tower" this leaves btnNewCopy and tower/btnEnter.
    toScreen.pop_back();
    if (!follow(toScreen)) return;
    trade("btnGetYesterDayAwards");
    if (tap("btnPost")) tap("btnConfigNickName");       // under the name that stands there
}

void foundGuild() {
    constexpr int kFee = 200;          // tiles, as in kFoundingFee
    if (game.infiWaPian < kFee || !visit("btn_guild") || !tap("UI_GuildInitial tab2")) return;
    write("input_guildName", "行者盟");
    tap("btn_createGuild");
}

// Returns nothing if the way is barred or leads nowhere, "won" or "over" after a battle, and
// "begun" if another scene opened without one.
std::string tryMode(const Mode& mode) {
    constexpr double kOuting = 180;    // s: some have no end
    goHome();
    if (!follow(mode.way)) return {};
    readReceipts();
    if (battleBegins()) return fightItOut(false, kOuting) ? "won" : "over";
    if (Scene::name() == "Stage") return {};
    Player::run("read");                               // the beginning of a story
    goHome();
    return "begun";
}

}  // namespace journey
