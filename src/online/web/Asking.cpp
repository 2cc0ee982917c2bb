#include "online/web/Asking.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/InReach.h"
#include "core/widgets/MessageBoxes.h"
#include "core/widgets/Window.h"
#include "engine/object/Task.h"
#include "engine/object/Time.h"

constexpr float kUnnoticed = 1;                        // s; nobody is told of a shorter wait

// What watched() does when its call has failed: tells the player; or nothing, as the question is asked again by somebody else.
enum class Failed : uint8_t { Tell, Forget };

// A screen asks several things, and again with each of its tabs. It tells of a bad line once, until it hears something or the
// player comes back to it.
static Ref<Component> teller;                          // the screen that has told
static Task toldOfLine;                                // runs as long as it is shown
bool isUnheard(const Object& screen) { return toldOfLine.running() && teller && teller->object().isBelow(screen); }
static void noteToldOfLine(Component& screen) {
    teller = screen;
    toldOfLine = run(screen, [](Component&) -> Task { co_await until([] { return false; }); });
}
static bool hasToldOfLine(const Component& screen) { return toldOfLine.running() && teller == &screen; }

// Makes the action for a web call, and shows tips until it has run: that the player waits, and at last `unheard`. A null
// `unheard` stands for kStillWaits, and for no tips at all on a screen that has told of its bad line.
// waiting: true until the reply has come or nobody waits for it any longer. lost: runs when none came in time.
static WebAction watched(Component& screen, std::shared_ptr<bool> waiting, WebAction action, Failed failed, std::function<void()> lost = {},
                         const char* unheard = kStillWaits) {
    // Only the returned action holds `call`. A web call that fails destroys its action: then `call` has expired.
    const auto call = std::make_shared<char>();
    run(screen, [=, call = std::weak_ptr(call)](Component& self) -> Task {
        constexpr float kTipLasts = 1.5f;
        const auto tell = [&self, unheard](const char* words) {
            if ((unheard || !hasToldOfLine(self)) && isInFront(self.object())) showTips(words);
        };
        const auto isOver = [=] { return !*waiting || call.expired(); };
        const double end = Time::real() + kBadLineAfter;
        for (double next = Time::real() + kUnnoticed;; next += kTipLasts) {
            co_await until([=] { return isOver() || Time::real() >= next; });
            const bool late = Time::real() >= end || !MyWebRequest::isReached;  // the line is known to be bad: no need to wait that long
            if (isOver() || (late && failed != Failed::Tell)) break;
            tell(late ? kStillWaits : "正在等候服务器……");
        }
        if (!std::exchange(*waiting, false) || (failed == Failed::Forget && call.expired())) co_return;
        tell(failed == Failed::Tell ? "网络不畅，请稍后再试" : unheard ? unheard : kStillWaits);
        if (lost) lost();
    });
    return [waiting, action, call](const std::string& reply) { *waiting = false, action(reply); };
}

WebAction orTell(Component& screen, WebAction action) { return watched(screen, std::make_shared<bool>(true), std::move(action), Failed::Tell); }

void askUntilHeard(Component& screen, std::string what, std::function<void(WebAction)> ask, WebAction action, std::function<void()> lost) {
    constexpr float kPause = 10;                       // s
    if (!screen.running()) return;                     // it will ask when it is shown again
    AnyDeal::settledLate.listen(screen, what, [=, &screen] { askUntilHeard(screen, what, ask, action, lost); });
    screen.cancel(what);
    const WebAction heard = [screen = Ref<Component>(screen), what, action](const std::string& reply) {
        if (screen) screen->cancel(what);
        if (screen == teller) toldOfLine.stop();
        action(reply);
    };
    const auto unheard = [&screen, lost] {
        noteToldOfLine(screen);
        if (lost) lost();
    };
    if (lost) noteToldOfLine(screen);                  // the page itself says that it waits: no tips
    const WebAction answered = watched(screen, std::make_shared<bool>(true), heard, Failed::Forget, unheard, nullptr);
    screen.repeat(what, kPause, kPause, [ask, answered] { ask(answered); });
    ask(answered);
}

void askToShow(Component& screen, std::function<void(WebAction)> ask, WebAction show) {
    constexpr float kWanted = 60;                      // s
    static std::shared_ptr<bool> wanted = std::make_shared<bool>(false);
    *wanted = false;                                   // what the player tapped before is not shown any more
    wanted = std::make_shared<bool>(true);
    const auto waits = [screen = Ref<Component>(screen), wanted = wanted] { return *wanted && screen && isInFront(screen->object()); };
    const WebAction answered = [waits, wanted = wanted, show](const std::string& reply) {
        const bool isStillWanted = waits();
        *wanted = false;
        if (isStillWanted) show(reply);
    };
    run(screen, [=, heard = watched(screen, std::make_shared<bool>(true), answered, Failed::Forget, {}, "网络不畅，连上后会自动显示")](Component&) -> Task {
        for (const double end = Time::real() + kWanted; waits() && Time::real() < end;) {
            ask(heard);
            co_await realSeconds(kBadLineAfter);
        }
        if (waits()) *wanted = false, showTips("网络不畅，请稍后再试");
    });
}

void tellStale(Component& screen, const std::string& whose) {
    if (isInFront(screen.object())) showTips("连不上服务器，" + whose + "可能有变");
}

void askList(Component& screen, ListView& list, std::string whose, std::string whenNone, std::function<void(WebAction)> ask, WebAction action) {
    list.whenEmpty = "正在查询" + whose;
    const Ref<ListView> shown = list;
    askUntilHeard(screen, whose, std::move(ask), [=](const std::string& reply) {
        if (shown) shown->whenEmpty = whenNone;
        action(reply);
    }, [=, &screen] {
        if (!shown) return;
        shown->whenEmpty = "连不上服务器，暂时看不到" + whose;
        if (shown->count() > 0) tellStale(screen, whose);
    });
}
void askRanking(Component& screen, ListView& ranking, std::function<void(WebAction)> ask, WebAction action) {
    askList(screen, ranking, "排行", "虚位以待", std::move(ask), std::move(action));
}

void coverForAWhile() {
    showADLoading();
    Object* cover = Object::findInScene("Canvas/ADLoadingTips");
    if (cover) run(cover->need<InFront>(), [](Component& self) -> Task {
        co_await realSeconds(kBadLineAfter);
        showTips(kStillWaits);
        self.object().activate(false);
    });
}

bool PendingCall::refuses() const {
    if (*busy && Time::real() - since > kUnnoticed) showTips("上一项还在等候服务器，请稍后再点");
    return *busy;
}

WebAction PendingCall::orTell(Component& screen, WebAction action) {
    busy = std::make_shared<bool>(true), since = Time::real();
    return watched(screen, busy, std::move(action), Failed::Tell);
}

DealOptions PendingCall::until(Component& screen, WebAction action, std::function<void()> lost, std::string fee) {
    busy = std::make_shared<bool>(true), since = Time::real();
    const auto heard = [screen = Ref<Component>(screen), action](const std::string& reply) { if (screen && action) action(reply); };
    const Window* window = screen.object().getAbove<Window>();
    // "Before tomorrow ends": so long a deal counts for the day of the tap (isOld in Deal.cpp).
    return {.fee = std::move(fee),
            .heard = watched(screen, busy, heard, Failed::Forget, std::move(lost), "网络不畅，明天之内连上会自动完成"),
            .asker = screen,
            .about = window ? window->title : ""};
}
