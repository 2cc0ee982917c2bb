#include "core/widgets/ScreenKit.h"
#include "guild/GuildScreens.h"
#include "player/check/Flaws.h"
#include "player/check/Walk.h"
#include "state/Counters.h"
#include "state/GameRuning.h"

// The walk over all screens that lie open over midnight: each must then say what it says when it is opened anew.

namespace {

using Words = std::map<std::string, std::string>;      // by path

Words wordsOn(const Ref<Object>& screen) {
    Words words;
    if (screen && screen->shown()) screen->eachBelow<Text>([&](Text& text) {
        if (text.object().shown()) words[text.object().path()] = text.text;
    }, false);
    return words;
}

// The lines of `words` that stand in `others` as well, or those that don't.
Words common(Words words, const Words& others, bool same) {
    std::erase_if(words, [&](const auto& line) {
        const auto other = others.find(line.first);
        return other == others.end() || (other->second == line.second) != same;
    });
    return words;
}

void liveADay() {
    constexpr int kCounters = 60, kOften = 12, kSeconds = 600;  // figures of two digits need their place
    for (int type = 1; type < kCounters; ++type) addPerDayDoData(game, type, kOften);
    addkill(game, kOften, kOften, kOften);
    updateInfiTime(game, kSeconds);
    for (const auto count : {addADNum, addTUPONum, addChouKaNum, addShengBinShengjiNum, addTongGuanNum}) count(game);
}

constexpr float kSettled = 2;                          // s

// Enters a guild, with the first coins for its shop.
void enterGuild() {
    foundGuild();
    Player::run("open UI_GuildHall");
    Player::waitReal(kSettled);
    Player::run("tap UI_GuildHall/btn_signIn");
    Player::waitReal(kSettled);
}

// The first thing whose limit ends with the day, if the page sells any that he can pay.
void buyOfTheDay(Object& screen) {
    Ref<Button> offer;
    screen.eachBelow<Text>([&](Text& text) {
        if (!offer && text.text.starts_with("每日刷新")) offer = &partOf<Button>(*text.object().parent(), "btn_buy");
    }, false);
    if (!offer) return;
    offer->tap();
    Object* box = screen.findBelow("btnBuy");
    if (box && box->shown()) box->need<Button>().tap();
    Player::waitReal(kSettled);
}

void tryMidnight(const std::string& name) {
    if (name.starts_with("UI_Guild") && name != "UI_GuildShop") return;  // those tell what the server said as they opened
    Ref<Object> screen;
    const auto open = [&] {
        Player::run("home");
        Player::run("open " + name);
        Player::waitReal(kSettled);
        screen = Object::findInScene("Canvas/uiPre/" + name);
        return wordsOn(screen);
    };
    Player::run("home");
    Player::run("date 2026-01-14T12:00:00");
    if (name.starts_with("UI_Guild") && !guild::own().GuildID) enterGuild();
    liveADay();
    open();
    if (screen) buyOfTheDay(*screen);
    if (const List<std::string> flaws = flawsOnScreen(); !flaws.empty()) throw Failure("on a busy day, " + flaws[0]);
    Player::run("date 2026-01-14T23:59:00");
    Player::waitReal(kSettled);
    const Words before = wordsOn(screen);
    Player::run("date 2026-01-15T00:00:10");
    Player::waitReal(kSettled);
    const Words left = common(wordsOn(screen), before, true);              // the rest runs on
    Words stale = common(left, open(), false);
    if (!stale.empty()) stale = common(stale, common(open(), open(), true), false);
    if (!stale.empty()) throw Failure("left open over midnight it goes on to say " + stale.begin()->second);
}

const Walks walks{{"midnight", allScreens, tryMidnight, {"expected 70"}}};

}  // namespace
