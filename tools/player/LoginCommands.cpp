#include "engine/object/Time.h"
#include "online/login/loginUI.h"
#include "player/Player.h"

// The login screen, played by a script.

namespace {

constexpr double kLongest = 20;        // s

const loginUI* login() {
    const Object* screen = Object::findInScene("Canvas/LoginPanel");
    return screen && screen->shown() ? screen->get<loginUI>() : nullptr;
}

// Waits until all is loaded and the screen can be used.
std::string begin(const List<std::string>&) {
    for (const double end = Time::real() + kLongest; !login() || !login()->ready(); Player::frame())
        if (Time::real() > end) throw Failure("the login screen does not get ready; `log` tells why");
    Player::waitReal(0.3);
    return {};
}

// Taps that button of the login screen, after all that may stand before it.
void tapAtLogin(const char* wanted) {
    begin({});
    if (const Object* message = Object::findInScene("Canvas/MessagePanel"); message && message->shown()) Player::run("tap Canvas/MessagePanel/panel/btnOK");
    for (const char* button : {"btnAgreeYinSi", "btnPermissionOk", "btnCloseNotice", wanted}) {
        const Object* node = login()->object().findBelow(button);
        if (node->shown()) Player::run("tap " + node->path());
        Player::waitReal(0.2);
    }
}

std::string enter(const List<std::string>&) {
    tapAtLogin("btnLogin");
    if (login()) throw Failure("the player was not let in");
    Player::waitReal(0.3);
    return {};
}

std::string download(const List<std::string>&) {
    tapAtLogin("btnDownCloudData");
    Player::run("tap Canvas/uiPre/panelCloud/Image/btnDo");
    Player::waitReal(1);
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("begin", 0, 0, begin);
    Player::add("enter", 0, 0, enter);
    Player::add("download", 0, 0, download);
    return true;
}();

}  // namespace
