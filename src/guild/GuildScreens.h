#pragma once
#include "core/widgets/ScreenKit.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"
#include "guild/GuildTexts.h"
#include "online/web/Asking.h"
#include "online/web/GuildHunt.h"
#include "state/service/Rewards.h"

// What the guild's screens share. They all show own(), so a change to it is seen on each of them at once.

namespace guild {

GuildData& own();                                      // the player's guild; GuildID 0: he is in none
inline bool manages() { return own().playerPosition <= kDeputy; }  // the player is its leader or deputy
inline bool leads() { return own().playerPosition == kLeader; }
void askAgain(std::function<void()> then = {});        // asks the server for own(); its screens close if the player is in no guild any more

// Whether a quest or the hunt has a reward to be claimed, as the server last told it.
struct Waiting {
    bool quest = false, hunt = false;
    void hear(const GuildAllQuestData& board);
    void hear(const GuildActiveNetData& round) { hunt = round.pendingReward.has_value(); }
};
Waiting& waiting();
void askWhatWaits();                                   // asks the server for own() and waiting()

// A screen that closes when the player is in no guild any more.
template <class Base = Component>
struct GuildScreen : Base {
    void frame() override {
        Base::frame();
        if (!own().GuildID) this->object().activate(false);
    }
};

// What to do with a reply: `action` follows a success. The player is told of a refusal, then `refused` runs, and own() is asked
// for again: he may have lost his post or his place.
template <class Reply = BaseResponse>
WebAction onSuccess(std::type_identity_t<std::function<void(const Reply&)>> action, std::function<void()> refused = {}) {
    return [action, refused](const std::string& text) {
        const auto answer = reply::record<Reply>(text);
        if (!answer) return showTips(kBadReply);
        if (answer->success()) return action(*answer);
        if (!answer->error()) return;
        showTips(answer->message);
        if (refused) refused();
        if (own().GuildID) askAgain();
    };
}

// The same for the reply `text` to a deal. Its fee, "item:count", goes back to the player unless it was a success.
template <class Reply = BaseResponse>
void paidFor(const char* fee, const std::string& text, std::type_identity_t<std::function<void(const Reply&)>> action) {
    const auto answer = reply::record<BaseResponse>(text);
    if (!answer || !answer->success()) provideRewards(fee);
    onSuccess<Reply>(std::move(action))(text);
}

// onSuccess for a question that a screen asks by itself: the player is also told when no answer comes.
template <class Reply = BaseResponse>
WebAction answered(Component& screen, std::type_identity_t<std::function<void(const Reply&)>> action, std::function<void()> refused = {}) {
    return orTell(screen, onSuccess<Reply>(std::move(action), std::move(refused)));
}

// onSuccess for a reply that should bring one record under "data".
template <class Data>
WebAction onData(std::type_identity_t<std::function<void(const Data&)>> action) {
    return onSuccess<GuildDataResponse<std::optional<Data>>>([action](const auto& answer) {
        answer.data ? action(*answer.data) : showTips(kBadReply);
    });
}

// For a tap: makes the call with the id of the player's guild, and hands the answer to `show`.
inline void askToShow(Component& screen, const WebCall<int>& call, WebAction show) {
    ::askToShow(screen, [&screen, &call](WebAction heard) { call(screen, own().GuildID, std::move(heard)); }, std::move(show));
}

// Hands a screen that was just opened what it is to show.
void init(Object* screen, auto what) {
    if (screen) screen->send("Init", std::move(what));
}

// After a battle that began on this page: it opens again as its button on the guild's main screen does, with fresh news.
inline void openAgain(Component& page, std::string_view button) {
    page.object().activate(false);
    if (Object* guild = openScreen("UI_Guild", &page)) partOf<Button>(*guild, button).tap();
}

DateTime serverDate();                                 // now, in the server's zone
void fadeIn(Object& panel, float seconds);
// Grants goods, "item:count,item:count", saves and shows them. Coins that the server keeps are only shown.
void receive(const std::string& goods);

// Fields for a guild's name, introduction, flag, way of joining and the realm that it asks for. Founding and editing share them.
struct GuildForm : Component {
    Ref<Input> input_guildName, input_notice;          // the second is the introduction
    Ref<Text> text_nameTip, text_noticeTip, text_changeJoin;
    Ref<Image> img_guildIcon, currentImg;              // the chosen flag: on the form, and on panel_changeIcon
    Ref<Button> btn_changeIcon, btn_changeJoin_left, btn_changeJoin_right;
    Ref<Object> panel_changeIcon, root_Img;            // the choice of flags, and the list in it
    Ref<Choice> drop_condition;                        // the realm, see tierText
    FIELDS(input_guildName, input_notice, text_nameTip, text_noticeTip, text_changeJoin, img_guildIcon, currentImg, btn_changeIcon,
           btn_changeJoin_left, btn_changeJoin_right, panel_changeIcon, root_Img, drop_condition)
    int index_flag = 1;                                // from 1
    int index_join = 0;                                // see GetChangeJoinText

    void made() override;
    void show(const GuildData& data);
    void UpdateSelectIcon(int flag);
    bool canUseName() const { return input_guildName->text.find_first_of("<> ") == std::string::npos; }
    // "<" and ">" would be read as tags. The server refuses them in every text; only the settings say so beforehand.
    bool canUseNotice() const { return input_notice->text.find_first_of("<>") == std::string::npos; }
};

// A line of a list of members. Only the hall's list shows its buttons.
struct UI_GuildMemberItem : Component {
    Ref<Image> img_post;
    Ref<Text> text_playerPosition, text_playerName, text_playerJingjie, text_playerStatus;  // Jingjie: realm
    Ref<Button> btn_SetPosition, btn_Kick, btn_transfer;
    FIELDS(img_post, text_playerPosition, text_playerName, text_playerJingjie, text_playerStatus, btn_SetPosition, btn_Kick, btn_transfer)

    void Init(const GuildMemberData& data);
};

}  // namespace guild
