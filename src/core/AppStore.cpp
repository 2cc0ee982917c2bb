/*
 * Plays the store and its check on minors from settings.store, so that sign-in, refusal and
 * silence can be had without a real service. Each request works out its answer at once and passes
 * it to later(), which delivers it after a delay. The signed-in account lives in the settings,
 * where signIn() may fill it in and currentUser() finds it afterwards.
 */
#include "core/AppStore.h"
#include "core/GameManager.h"
#include "core/Host.h"
#include "core/Settings.h"
#include "engine/base/Log.h"
#include "engine/object/Task.h"

namespace {

// Runs the action as a task of the GameManager, which must exist by now. The wait for a frame
// comes first, so that even with a delay of 0 seconds no answer arrives inside the caller's own
// call.
void later(std::function<void()> action) {
    run(*GameManager::instance, [action = std::move(action)](Component&) -> Task {
        co_await nextFrame();
        co_await realSeconds(settings.store.seconds);
        action();
    });
}

class DesktopStore : public AppStore {
    void start() override { Log::debug("store: client " + settings.store.clientId); }
    // The account is read now, not when the answer arrives: a sign-in made in between does not
    // show in it.
    void currentUser(Heard heard) override { answer(std::move(heard), {.account = account()}); }
    void signIn(Heard heard) override {
        const int error = settings.store.error;
        // A set error leaves the account as it was, so a refused sign-in signs nobody in.
        if (error) return answer(std::move(heard), {.error = error, .message = error == kCancelled ? "cancelled" : "refused"});
        // Nobody was signed in: now the player is, by the account that StoreSettings begins with.
        if (settings.store.account.empty()) settings.store.account = "store0000000001";
        answer(std::move(heard), {.account = account()});
    }
    void openUpdatePage() override {
        if (!settings.store.server.empty()) Host::get().call("openPage", settings.store.server + "/" + settings.store.gameId);
    }
    void openReviewPage(std::function<void(bool)> heard) override {
        const StoreSettings& store = settings.store;
        // Without a server the page counts as opened unless an error is set; with one, the host's
        // reply decides.
        const bool opened = store.server.empty() ? store.error == 0 : Host::get().call("openPage", store.server + "/" + store.gameId + "/review") != 0;
        later([heard = std::move(heard), opened] { heard(opened); });
    }

    // Empty when nobody is signed in. The other ids are made from the first: "a" gives "a-open"
    // and "a-union".
    static std::optional<StoreAccount> account() {
        const StoreSettings& store = settings.store;
        if (store.account.empty()) return {};
        return StoreAccount{store.account, store.nickname, store.account + "-open", store.account + "-union"};
    }
    static void answer(Heard heard, Answer answer) {
        later([heard = std::move(heard), answer = std::move(answer)] { heard(answer); });
    }
};

class DesktopKit : public ProtectionKit {
    int asked = 0;                                     // answers given so far; the last one is repeated
    void start(const std::string&, Heard heard) override {
        const List<int>& codes = settings.store.minorProtection;
        if (codes.empty()) return;                     // it never answers
        // With the codes 5 and 7 the first start hears 5, the second 7, and each later one 7
        // again, since the index stops at 1.
        const int code = codes[std::min(asked++, codes.count() - 1)];
        later([heard = std::move(heard), code] { heard(code, "desktop"); });
    }
};

}  // namespace

AppStore& AppStore::get() {
    static DesktopStore store;
    return store;
}

ProtectionKit& ProtectionKit::get() {
    static DesktopKit kit;
    return kit;
}
