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

// Those of `words` that have a text at the same path in `others`: with `same` the same text, else another one.
Words compared(Words words, const Words& others, bool same) {
    std::erase_if(words, [&](const auto& line) {
        const auto other = others.find(line.first);
        return other == others.end() || (other->second == line.second) != same;
    });
    return words;
}
Words unchanged(const Words& words, const Words& others) { return compared(words, others, true); }
Words changed(const Words& words, const Words& others) { return compared(words, others, false); }

// Raises the counters of the day, to figures of two digits: they must have room, too.
void liveADay() {
    constexpr int kCounters = 60, kOften = 12, kSeconds = 600;  // above all types of DayCounter but FastestKill; s of an endless run
    for (int type = 1; type < kCounters; ++type) addPerDayDoData(game, type, kOften);
    addkill(game, kOften, kOften, kOften);
    addADFuTime(game, kOften, kOften);
    updateInfiTime(game, kSeconds);
    for (const auto count : {addADNum, addTUPONum, addChouKaNum, addShengBinShengjiNum, addTongGuanNum}) count(game);
}

constexpr float kSettled = 2;                          // s until a screen stands still

// Founds a guild and signs in there, which brings the first coins for its shop.
void enterGuild() {
    foundGuild();
    Player::run("open UI_GuildHall");
    Player::waitReal(kSettled);
    Player::run("tap UI_GuildHall/btn_signIn");
    Player::waitReal(kSettled);
}

// Buys the first thing on the page whose limit begins anew each day, if there is any: the shops mark it by these words (CoinShop.h).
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
    Player::run("date 2026-01-14T12:00:00");           // four events are open, and go on the next day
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
    const Words left = unchanged(wordsOn(screen), before);  // the others were brought up to date
    Words stale = changed(left, open());
    if (!stale.empty()) stale = changed(stale, unchanged(open(), open()));  // some texts are others each time, by chance
    if (!stale.empty()) throw Failure("left open over midnight it goes on to say " + stale.begin()->second);
}

const Walks walks{{"midnight", allScreens, tryMidnight, {"expected 70"}}};

}  // namespace
