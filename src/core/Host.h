#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Object.h"
#include "engine/ui/Controls.h"

// The phone's own program around the game: it does what only the phone can, by method names, and sends messages back.
class Host {
public:
    virtual ~Host() = default;
    // 1 or 0 for yes or no; 0 from a method that returns nothing. Throws when the host does not know the method.
    virtual int call(std::string_view method, std::string_view argument = {}) = 0;

    static Host& get();                                // where there is no phone, a stand-in that goes by the settings
    static void set(std::unique_ptr<Host> host);
    // The host's way to the game: calls the message by its name (see aarTest) at the beginning of a frame, `after` real
    // seconds from now.
    static void tell(std::string message, std::string text = {}, float after = 0);
    static void frame();                               // delivers what is due
};

// Hears the host's messages. Their texts are only logged.
class aarTest : public Component {
public:
    static inline std::function<void(const std::string& text)> showTips;  // set by GameService, as the next one
    static inline std::function<void()> advertSeen;    // grants the reward

    void loadAdFail(const std::string& text);
    void onADSuccess(const std::string& text);
    void InitAD4399OK(const std::string& text);

    static void messages(auto&& on) {
        on("loadAdFail", &aarTest::loadAdFail);
        on("onADSuccess", &aarTest::onADSuccess);
        on("InitAD4399OK", &aarTest::InitAD4399OK);
    }
};

// Buttons that lead to the players' chat group: the child "BtnQQ" and up to two more. Without a group, and in the
// channel 4399, they are hidden.
class MyScript : public Component {
public:
    bool JoinQQGroup();                                // false: the chat program is missing or too old
    void OnClick();
    FIELDS(buttonQQ2, buttonQQ3)
    void made() override;

private:
    Ref<Button> buttonQQ2, buttonQQ3;
};
