#include "config/C.h"
#include "engine/base/Log.h"
#include "play/check/Walk.h"

// The walk over all screens without a server: what one would have to ask for is unknown to it, and it must not say that
// there is none.

namespace {

struct LineCut {
    std::string root = C::WEB_URL_ROOT, guilds = C::GUILD_URL_HOST;
    LineCut() { C::WEB_URL_ROOT = C::GUILD_URL_HOST = "http://127.0.0.1:1"; }
    ~LineCut() { C::WEB_URL_ROOT = root, C::GUILD_URL_HOST = guilds; }
};

bool hasAsked() {
    bool asked = false;
    Log::each([&](const Log::Line& line) { asked |= line.text.find(".php: Couldn't connect") != line.text.npos; });
    return asked;
}

bool saysNone(const std::string& words) {
    for (const std::string_view none : {"暂无", "尚无", "尚未评定", "未上传", "虚位以待", "空空如也"})
        if (words.find(none) != words.npos) return true;
    return false;
}

void tryOffline(const std::string& name) {
    constexpr float kPatience = 7;                     // s; by then a screen has given up waiting
    Player::run("home");
    Player::waitReal(1);
    Log::clear();
    const LineCut cut;
    Player::run("open " + name);
    Player::waitReal(kPatience);
    const Ref<Object> screen = Object::findInScene("Canvas/uiPre/" + name);
    if (!screen || !hasAsked()) return;
    lookOnTabs(*screen, kPatience, [&] {
        screen->eachBelow<Text>([](Text& text) {
            if (text.object().shown() && saysNone(text.text)) throw Failure("hasn't heard the server, and says " + text.text);
        }, false);
        return false;
    });
}

const Walks walks{{"offline", allScreens, tryOffline, {"rich"}}};

}  // namespace
