#include "online/web/Asking.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Task.h"

static WebAction watched(Component& screen, std::shared_ptr<bool> waiting, WebAction action, std::function<void()> lost, float patience = 5.5f,
                         const char* unheard = "网络不畅，请稍后再试") {
    constexpr float kUnnoticed = 1;
    run(screen, [waiting, lost, patience, unheard](Component&) -> Task {
        co_await realSeconds(kUnnoticed);
        if (!*waiting) co_return;
        showTips("正在等候服务器……");
        co_await realSeconds(patience - kUnnoticed);
        if (!std::exchange(*waiting, false)) co_return;
        showTips(unheard);
        if (lost) lost();
    });
    return [waiting, action](const std::string& reply) { *waiting = false, action(reply); };
}

WebAction orTell(Component& screen, WebAction action, float patience) {
    return watched(screen, std::make_shared<bool>(true), std::move(action), {}, patience);
}

WebAction orTell(Component& screen, ListView& ranking, WebAction action) {
    ranking.whenEmpty = "正在查询排行";
    const auto answered = [list = Ref<ListView>(ranking), action](const std::string& reply) {
        if (list) list->whenEmpty = "虚位以待";
        action(reply);
    };
    return watched(screen, std::make_shared<bool>(true), answered, [list = Ref<ListView>(ranking)] {
        if (list) list->whenEmpty = "连不上服务器，暂时看不到排行";
    });
}

WebAction PendingCall::orTell(Component& screen, WebAction action) {
    busy = std::make_shared<bool>(true);
    return watched(screen, busy, std::move(action), {});
}

DealOptions PendingCall::until(Component& screen, WebAction action, std::function<void()> lost, std::string fee) {
    busy = std::make_shared<bool>(true);
    const auto heard = [screen = Ref<Component>(screen), action](const std::string& reply) { if (screen && action) action(reply); };
    return {.fee = std::move(fee), .heard = watched(screen, busy, heard, std::move(lost), 5.5f, "网络不畅，连上后会自动完成")};
}
