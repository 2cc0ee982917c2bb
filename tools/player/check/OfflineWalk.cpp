#include "config/C.h"
#include "core/widgets/Prices.h"
#include "engine/base/Log.h"
#include "guild/GuildScreens.h"
#include "online/web/Asking.h"
#include "player/check/Walk.h"
#include <map>

// The walk over all screens without a server. A screen that has asked for something and got no answer must say that it waits, and
// not that there is none. While it asks again by itself, it may not tell the player to try again.

namespace {

// While this lives, every call goes to an address where nobody answers.
struct LineCut {
    std::string root = C::WEB_URL_ROOT, guilds = C::GUILD_URL_HOST;
    LineCut() { C::WEB_URL_ROOT = C::GUILD_URL_HOST = "http://127.0.0.1:1"; }
    ~LineCut() { C::WEB_URL_ROOT = root, C::GUILD_URL_HOST = guilds; }
};

// How often the call that has failed most often did so, by the warnings of MyWebRequest. More than once: the screen asks again by itself.
int failures() {
    std::map<std::string, int> counts;
    int most = 0;
    Log::each([&](const Log::Line& line) {
        if (line.text.find(".php: Couldn't connect") != line.text.npos) most = std::max(most, ++counts[line.text]);
    });
    return most;
}

// The last tip that told the player to try again; empty: none.
std::string tipToTryAgain() {
    std::string found;
    Log::each([&](const Log::Line& line) {
        for (const std::string_view again : {"重试", "再试"})
            if (line.text.starts_with("tip: ") && line.text.find(again) != line.text.npos) found = line.text;
    });
    return found;
}

bool saysNone(const std::string& words) {
    for (const std::string_view none : {"暂无", "尚无", "尚未评定", "未上传", "虚位以待", "空空如也"})
        if (words.find(none) != words.npos) return true;
    return false;
}

// Whether a 0 stands alone, as in "0", "等级 0" or "0/500", and isn't part of a longer number, a time or a word.
bool saysZero(const std::string& words) {
    const auto isPart = [&](size_t at) { return at < words.size() && (std::isalnum(uint8_t(words[at])) || words[at] == '.' || words[at] == ':'); };
    for (size_t at = words.find('0'); at != words.npos; at = words.find('0', at + 1))
        if (!isPart(at - 1) && !isPart(at + 1)) return true;
    return false;
}

// This has to stand on the page itself: a tip is gone before the player looks up.
bool saysThatItWaits(const std::string& words) {
    for (const std::string_view sign : {"服务器", "还没送到", kUnknown})
        if (words.find(sign) != words.npos) return true;
    return false;
}

void tryOffline(const std::string& name) {
    constexpr float kPatience = 7;                     // s; by then a screen has given up waiting
    constexpr std::string_view kGuilds = "UI_Guild", kOwnPoints = "txtTodayMaxJifen";  // a text whose 0 is true: the game counts it itself
    constexpr std::string_view kRoster = "UI_GuildHall_Member", kCloud = "panelCloud";
    if (name.starts_with(kGuilds) && !guild::own().GuildID) foundGuild();
    Player::run("home");
    Player::waitReal(1);
    Log::clear();
    const LineCut cut;
    Player::run("open " + name);
    const Ref<Object> screen = Object::findInScene("Canvas/uiPre/" + name);
    if (screen && (name == kRoster || name == kCloud)) screen->send("Init", false);  // as its button does
    Player::waitReal(kPatience);
    if (!screen || failures() == 0) return;
    const bool isWaiting = isUnheard(*screen) || failures() > 1;
    if (const std::string tip = tipToTryAgain(); isWaiting && !tip.empty()) throw Failure("asks again by itself, and says " + tip);
    if (!isUnheard(*screen) && name.starts_with(kGuilds)) return;  // it shows what was told before
    bool isTold = !isWaiting;
    lookOnTabs(*screen, kPatience, [&] {
        screen->eachBelow<Text>([&](Text& text) {
            if (!text.object().shown()) return;
            if (saysNone(text.text) || (saysZero(text.text) && text.object().name() != kOwnPoints))
                throw Failure("hasn't heard the server, and says " + text.text + " in " + text.object().name());
            isTold |= saysThatItWaits(text.text);
        }, false);
        screen->eachBelow<Balance>([&](Balance& own) {
            if (own.object().shown() && own.amount->text == "0") throw Failure("hasn't heard the server, and says that he owns none of a good");
        }, false);
        return false;
    });
    if (!isTold) throw Failure("hasn't heard the server, and doesn't say so");
}

const Walks walks{{"offline", allScreens, tryOffline, {"rich"}}};

}  // namespace
