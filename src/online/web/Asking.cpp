#include "online/web/Asking.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/InReach.h"
#include "core/widgets/MessageBoxes.h"
#include "core/widgets/Window.h"
#include "engine/object/Task.h"

constexpr float kPatience = 5.5f;                      // s

static WebAction watched(Component& screen, std::shared_ptr<bool> waiting, WebAction action, std::function<void()> lost, const char* unheard = "网络不畅，请稍后再试") {
    constexpr float kUnnoticed = 1;
    constexpr int kTimesTold = 3;                      // the tip stays until it is over
    run(screen, [waiting, lost, unheard](Component& self) -> Task {
        co_await realSeconds(kUnnoticed);
        for (int i = 0; i < kTimesTold && *waiting; ++i) {
            if (isInFront(self.object())) showTips("正在等候服务器……");
            co_await realSeconds((kPatience - kUnnoticed) / kTimesTold);
        }
        if (!std::exchange(*waiting, false)) co_return;
        if (isInFront(self.object())) showTips(unheard);
        if (lost) lost();
    });
    return [waiting, action](const std::string& reply) { *waiting = false, action(reply); };
}

WebAction orTell(Component& screen, WebAction action) { return watched(screen, std::make_shared<bool>(true), std::move(action), {}); }

void askUntilHeard(Component& screen, std::string what, std::function<void(WebAction)> ask, WebAction action, std::function<void()> lost) {
    constexpr float kPause = 10;
    const WebAction answered = [screen = Ref<Component>(screen), what, action](const std::string& reply) {
        if (screen) screen->cancel(what);
        action(reply);
    };
    screen.cancel(what);
    screen.repeat(what, kPause, kPause, [ask, answered] { ask(answered); });
    ask(watched(screen, std::make_shared<bool>(true), answered, std::move(lost)));
}

static void askWhileWanted(const Ref<Component>& screen, const std::shared_ptr<bool>& wanted, int times, std::function<void(WebAction)> ask, WebAction show) {
    const auto waits = [screen, wanted] { return *wanted && screen && isInFront(screen->object()); };
    if (!waits()) return;
    const WebAction answered = [waits, wanted, show](const std::string& reply) {
        const bool isStillWanted = waits();
        *wanted = false;
        if (isStillWanted) show(reply);
    };
    const auto again = [=] { askWhileWanted(screen, wanted, times - 1, ask, show); };
    const bool last = times <= 1;
    ask(watched(*screen, std::make_shared<bool>(true), answered, last ? std::function<void()>() : again, last ? "网络不畅，请稍后再试" : "网络不畅，仍在等候服务器……"));
}

void askToShow(Component& screen, std::function<void(WebAction)> ask, WebAction show) {
    constexpr int kTimes = 10;
    static std::shared_ptr<bool> wanted = std::make_shared<bool>(false);
    *wanted = false;                                   // what he tapped before
    wanted = std::make_shared<bool>(true);
    askWhileWanted(&screen, wanted, kTimes, std::move(ask), std::move(show));
}

void askRanking(Component& screen, ListView& ranking, std::function<void(WebAction)> ask, WebAction action) {
    ranking.whenEmpty = "正在查询排行";
    const Ref<ListView> list = ranking;
    askUntilHeard(screen, "ranking", std::move(ask), [list, action](const std::string& reply) {
        if (list) list->whenEmpty = "虚位以待";
        action(reply);
    }, [list] { if (list) list->whenEmpty = "连不上服务器，暂时看不到排行"; });
}

void coverForAWhile() {
    showADLoading();
    Object* cover = Object::findInScene("Canvas/ADLoadingTips");
    if (cover) run(cover->need<InFront>(), [](Component& self) -> Task {
        co_await realSeconds(kPatience);
        showTips("网络不畅，仍在等候服务器……");
        self.object().activate(false);
    });
}

WebAction PendingCall::orTell(Component& screen, WebAction action) {
    busy = std::make_shared<bool>(true);
    return watched(screen, busy, std::move(action), {});
}

DealOptions PendingCall::until(Component& screen, WebAction action, std::function<void()> lost, std::string fee) {
    busy = std::make_shared<bool>(true);
    const auto heard = [screen = Ref<Component>(screen), action](const std::string& reply) { if (screen && action) action(reply); };
    const Window* window = screen.object().getAbove<Window>();
    return {.fee = std::move(fee), .heard = watched(screen, busy, heard, std::move(lost), "网络不畅，连上后会自动完成"), .asker = screen,
            .about = window ? window->title : ""};
}
