#include "engine/object/Time.h"
#include "online/login/loginUI.h"
#include "play/Player.h"

// The login screen, played by a script.

namespace {

constexpr double kLongest = 20;        // s

const loginUI* login() {
    const Object* screen = Object::findInScene("Canvas/LoginPanel");
    return screen && screen->shown() ? screen->get<loginUI>() : nullptr;
}

// Until all is loaded and the screen can be used.
std::string begin(const List<std::string>&) {
    for (const double end = Time::real() + kLongest; !login() || !login()->ready(); Player::frame())
        if (Time::real() > end) throw Failure("the login screen does not get ready; `log` tells why");
    Player::waitReal(0.3);
    return {};
}

// Through all that stands before the home screen.
std::string enter(const List<std::string>&) {
    begin({});
    for (const char* button : {"btnAgreeYinSi", "btnPermissionOk", "btnCloseNotice", "btnLogin"}) {
        const Object* node = login()->object().findBelow(button);
        if (node->shown()) Player::run("tap " + node->path());
        Player::waitReal(0.2);
    }
    if (login()) throw Failure("the player was not let in");
    Player::waitReal(0.3);
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("begin", 0, 0, begin);
    Player::add("enter", 0, 0, enter);
    return true;
}();

}  // namespace
