#include "online/login/MinorProtection.h"
#include "core/AppStore.h"
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

const Registered<MinorProtection> protection("MinorProtection");

MinorProtection& MinorProtection::instance() {
    static Ref<MinorProtection> made;
    if (!made) {
        Object& object = Object::make("MinorProtection");
        object.surviveScenes();
        made = object.add<MinorProtection>();
    }
    return *made;
}

bool MinorProtection::mayPlay() { return !(game.isInTapTap || game.isNeedTapTapFangChengMi) || instance().allowed; }

void MinorProtection::begin() {
    wait = 0;
    ask(myPlayerPrefs::GetString("taptapOpenid"));
}

void MinorProtection::ask(const std::string& player) {
    ProtectionKit::get().start(player, [self = Ref<MinorProtection>(this)](int code, const std::string& message) {
        if (self) self->hear(code, message);
    });
}

void MinorProtection::hear(int code, const std::string& message) {
    Log::debug("防成谜返回 code = " + std::to_string(code) + " " + message);
    switch (code) {
        case Allowed:
            allowed = true;
            wait = 0;
            return;
        case SignedOut: case NoNetwork: case NameRefused:
            again();
            return;
        case SwitchAccount:            // another account needs another start
        case OutsideHours: case TimeUsedUp: case TooYoung:
            return stop();
    }
}

// Without a network the store's check fails at once, so each pause is twice as long as the one before, up to a minute. The player
// is now named by his account id, no longer by his openid. Who was allowed to play before may go on meanwhile.
Task MinorProtection::again() {
    constexpr float kFirst = 1, kLongest = 60;         // s
    wait = clamp(wait * 2, kFirst, kLongest);
    co_await realSeconds(wait);
    ask(accountId());
}

// A battle and each new scene set the time going: it is held anew in each frame.
void MinorProtection::lateFrame() {
    if (stopped) Time::setScale(0);
}

void MinorProtection::stop() {
    if (std::exchange(stopped, true)) return;
    allowed = false;
    Object* panel = Templates::make("panelFangChengMiExit");
    panel->findBelow("btnExitApplicationExit")->need<Button>().onTap([] { Loop::quit(); });
    panel->surviveScenes();
    Templates::wake(*panel, nullptr, {});
}
