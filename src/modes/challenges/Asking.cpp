#include "modes/challenges/Asking.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Task.h"

static WebAction watched(Component& screen, std::shared_ptr<bool> waiting, WebAction action, std::function<void()> lost) {
    constexpr float kPatience = 5.5f;
    run(screen, [waiting, lost](Component&) -> Task {
        co_await realSeconds(kPatience);
        if (!std::exchange(*waiting, false)) co_return;
        showTips("网络不畅，请稍后再试");
        if (lost) lost();
    });
    return [waiting, action](const std::string& reply) { *waiting = false, action(reply); };
}

WebAction orTell(Component& screen, WebAction action) { return watched(screen, std::make_shared<bool>(true), std::move(action), {}); }

WebAction PendingCall::until(Component& screen, WebAction action, std::function<void()> lost) {
    busy = std::make_shared<bool>(true);
    return watched(screen, busy, std::move(action), std::move(lost));
}
