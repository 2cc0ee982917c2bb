/*
 * Wraps a web action so that the player hears of a slow or lost reply. The wrapper and a timer on
 * the screen share one flag, which the reply or the timeout clears.
 */
#include "modes/challenges/Asking.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Task.h"

static WebAction watched(Component& screen, std::shared_ptr<bool> waiting, WebAction action, std::function<void()> lost, float patience = 5.5f) {
    constexpr float kUnnoticed = 1;
    run(screen, [waiting, lost, patience](Component&) -> Task {
        co_await realSeconds(kUnnoticed);
        if (!*waiting) co_return;
        showTips("正在等候服务器……");
        co_await realSeconds(patience - kUnnoticed);
        // Cleared before `lost` runs, so that it finds the call no longer waiting. By default this
        // comes 1 + 4.5 = 5.5 seconds after the start.
        if (!std::exchange(*waiting, false)) co_return;
        showTips("网络不畅，请稍后再试");
        if (lost) lost();
    });
    return [waiting, action](const std::string& reply) { *waiting = false, action(reply); };
}

WebAction orTell(Component& screen, WebAction action, float patience) {
    return watched(screen, std::make_shared<bool>(true), std::move(action), {}, patience);
}

WebAction PendingCall::until(Component& screen, WebAction action, std::function<void()> lost) {
    // A new flag for each call keeps the timer of an earlier one from ending this one.
    busy = std::make_shared<bool>(true);
    return watched(screen, busy, std::move(action), std::move(lost));
}
