/*
 * Joins the game and the program around it in both directions. The game calls Host::get() by
 * method name; answers that take time come back through Host::tell, which queues a message, and
 * Host::frame, which sends what is due to the GameManager's object, where aarTest hears it. On a
 * computer DesktopHost answers from the settings and uses the same queue. tell and frame share
 * that queue without a lock, so both belong on one thread.
 */
#include "core/Host.h"
#include "core/GameManager.h"
#include "core/Settings.h"
#include "engine/base/Log.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include <SDL2/SDL.h>

static const Registered<aarTest> aarTestEntry("aarTest");
static const Registered<MyScript> myScriptEntry("MyScript");

// ---- The stand-in on a computer ---------------------------------------------------------------------------------

namespace {

class DesktopHost : public Host {
public:
    int call(std::string_view method, std::string_view argument) override {
        const HostSettings& host = settings.host;
        if (!host.answers) throw Failure("the host does not answer");
        if (method == "getVersionCode") return host.version;
        if (method == "openLianJi") return host.openLianJi;
        if (method == "isInTapTap") return host.channel == "taptap";
        if (method == "is233") return host.channel == "233";
        if (method == "is4399") return host.channel == "4399";
        if (method == "isNeedTapTapFangChengMi") return host.minorProtection;
        if (method == "joinQQGroup") return host.joinsGroup && argument.size() == 32;  // a group's key has 32 signs
        // SDL_OpenURL returns 0 on success, so the comparison turns that into 1 for yes.
        if (method == "openPage") return SDL_OpenURL(std::string(argument).c_str()) == 0;
        if (method == "init4399GuangGao") return tell("InitAD4399OK"), 0;
        // The 0 returned at once says nothing about the advert. Its outcome follows as a message
        // after advertSeconds, as it would from a phone.
        if (method == "showVideoJlAd233" || method == "showVideoJlAd4399")
            return tell(host.advertFails ? "loadAdFail" : "onADSuccess", {}, host.advertSeconds), 0;
        // What only a phone can do.
        for (const char* silent : {"isOpenGroMoreADLog", "init233GuangGao", "init4399ADPos", "Vibrate"})
            if (method == silent) return 0;
        // A misspelt name ends here instead of passing for a "no".
        throw Failure("the host has no method " + std::string(method));
    }
};

std::unique_ptr<Host> host;

struct Message {
    std::string name, text;
    double due;
};
std::vector<Message> messages;

}  // namespace

Host& Host::get() {
    // Made on first use, unless set came before. A reference from get must not be kept across a
    // set, which destroys the old host.
    if (!host) host = std::make_unique<DesktopHost>();
    return *host;
}
void Host::set(std::unique_ptr<Host> other) { host = std::move(other); }

void Host::tell(std::string message, std::string text, float after) {
    // A static is initialised once, so frame joins the loop with the first message and is not
    // added again.
    static const bool joined = (Loop::on(Phase::Loads, "host messages", frame), true);
    (void)joined;
    messages.push_back({std::move(message), std::move(text), Time::real() + after});
}

void Host::frame() {
    // Until there is a GameManager the messages stay queued.
    if (messages.empty() || !GameManager::instance) return;
    // The small margin keeps rounding from holding a message back for another frame.
    const double now = Time::real() + 1e-6;
    std::vector<Message> due;
    // What is due leaves the queue before it is sent, so a receiver may call tell: its message
    // lands in the queue, not in the list being walked, and waits for a later frame.
    std::erase_if(messages, [&](Message& message) { return message.due <= now && (due.push_back(std::move(message)), true); });
    for (const Message& message : due) GameManager::instance->object().send(message.name, message.text);
}

// ---- Messages ---------------------------------------------------------------------------------------------------

void aarTest::loadAdFail(const std::string& text) {
    Log::debug("loadAdFail callback---------: " + text);
    if (showTips) showTips("广告加载失败");
}

void aarTest::onADSuccess(const std::string& text) {
    Log::debug("onADSuccess callback ---------: " + text);
    if (advertSeen) advertSeen();
}

// The host's advert service wants the places of the adverts two seconds after it is ready.
void aarTest::InitAD4399OK(const std::string&) {
    after(2, [] {
        // Asked when the two seconds are over, not when the message arrives.
        if (game.isIn4399) Host::get().call("init4399ADPos");
    });
}

// ---- The chat group ---------------------------------------------------------------------------------------------

void MyScript::made() {
    Object* first = object().findBelow("BtnQQ");
    for (Button* button : {first ? first->get<Button>() : nullptr, buttonQQ2.get(), buttonQQ3.get()})
        if (button) button->onTap([this] { OnClick(); }).visibleIf([] { return !settings.chatGroupKey.empty() && !game.isIn4399; });
}

bool MyScript::JoinQQGroup() { return Host::get().call("joinQQGroup", settings.chatGroupKey); }

void MyScript::OnClick() {
    if (!JoinQQGroup()) Log::warn("未安装手Q或者版本不支持！");
}
