#pragma once
#include <functional>
#include <optional>
#include <string>

struct StoreAccount {
    std::string id, nickname, openid, unionid;
};

// The distribution store's service. Answers come in a later frame, on the main thread. Where there is no store a stand-in
// answers as the settings say.
class AppStore {
public:
    static constexpr int kCancelled = 80002;           // error of a sign-in that the player broke off
    struct Answer {
        int error = 0;                                 // 0: none
        std::string message;
        std::optional<StoreAccount> account;           // none, and no error: nobody is signed in
    };
    using Heard = std::function<void(const Answer& answer)>;

    virtual ~AppStore() = default;
    virtual void start() = 0;
    virtual void currentUser(Heard heard) = 0;
    virtual void signIn(Heard heard) = 0;              // shows the store's own window to the player
    virtual void openUpdatePage() = 0;                 // on the web when the store's app is missing
    virtual void openReviewPage(std::function<void(bool opened)> heard) = 0;

    static AppStore& get();
};

// The store's check whether a minor may play just now.
class ProtectionKit {
public:
    using Heard = std::function<void(int code, const std::string& message)>;  // codes: see MinorProtection
    virtual ~ProtectionKit() = default;
    virtual void start(const std::string& player, Heard heard) = 0;  // player: his id at the store; `heard` may be called again at any time

    static ProtectionKit& get();
};
