#pragma once
#include "core/widgets/ScreenKit.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"
#include "guild/GuildTexts.h"
#include "online/web/Asking.h"
#include "online/web/GuildHunt.h"
#include "state/service/Rewards.h"

// What the guild's screens share. They all show the one record, so a change to it is seen at once wherever it stands.

namespace guild {

GuildData& own();
inline bool manages() { return own().playerPosition <= kDeputy; }
inline bool leads() { return own().playerPosition == kLeader; }
void askAgain(std::function<void()> then = {});        // reads the record anew; who is in no guild sees its screens close

// Rewards to be claimed, as the server last told it.
struct Waiting {
    bool quest = false, hunt = false;
    void hear(const GuildAllQuestData& board);
    void hear(const GuildActiveNetData& round) { hunt = round.pendingReward.has_value(); }
};
Waiting& waiting();
void askWhatWaits();                                   // asks for these, and for the record

// Closes when the player is in no guild any more.
template <class Base = Component>
struct GuildScreen : Base {
    void frame() override {
        Base::frame();
        if (!own().GuildID) this->object().activate(false);
    }
};

// Goes on after a success. A refusal is told, and the record read anew: the player may have lost his post or his place.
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

// The same for a deal with a fee, which goes back to the player unless the guild took it.
template <class Reply = BaseResponse>
void paidFor(const char* fee, const std::string& text, std::type_identity_t<std::function<void(const Reply&)>> action) {
    const auto answer = reply::record<BaseResponse>(text);
    if (!answer || !answer->success()) provideRewards(fee);
    onSuccess<Reply>(std::move(action))(text);
}

// The same for a screen's own question, which also tells when no answer comes.
template <class Reply = BaseResponse>
WebAction answered(Component& screen, std::type_identity_t<std::function<void(const Reply&)>> action, std::function<void()> refused = {}) {
    return orTell(screen, onSuccess<Reply>(std::move(action), std::move(refused)));
}

// The same for a reply that should bring one record under "data".
template <class Data>
WebAction onData(std::type_identity_t<std::function<void(const Data&)>> action) {
    return onSuccess<GuildDataResponse<std::optional<Data>>>([action](const auto& answer) {
        answer.data ? action(*answer.data) : showTips(kBadReply);
    });
}

// Asks this of the player's guild, and shows the answer.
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
void receive(const std::string& goods);                // grants, saves and shows; the coins that the server keeps are only shown

// Name, introduction, flag, way of joining and realm: for founding and for editing.
struct GuildForm : Component {
    Ref<Input> input_guildName, input_notice;          // the second is the introduction
    Ref<Text> text_nameTip, text_noticeTip, text_changeJoin;
    Ref<Image> img_guildIcon, currentImg;
    Ref<Button> btn_changeIcon, btn_changeJoin_left, btn_changeJoin_right;
    Ref<Object> panel_changeIcon, root_Img;
    Ref<Choice> drop_condition;
    FIELDS(input_guildName, input_notice, text_nameTip, text_noticeTip, text_changeJoin, img_guildIcon, currentImg, btn_changeIcon,
           btn_changeJoin_left, btn_changeJoin_right, panel_changeIcon, root_Img, drop_condition)
    int index_flag = 1, index_join = 0;

    void made() override;
    void show(const GuildData& data);
    void UpdateSelectIcon(int flag);
    bool canUseName() const { return input_guildName->text.find_first_of("<> ") == std::string::npos; }
    bool canUseNotice() const { return input_notice->text.find_first_of("<>") == std::string::npos; }  // it would be read as tags
};

// A member's line. The hall's list gives it buttons.
struct UI_GuildMemberItem : Component {
    Ref<Image> img_post;
    Ref<Text> text_playerPosition, text_playerName, text_playerJingjie, text_playerStatus;  // Jingjie: realm
    Ref<Button> btn_SetPosition, btn_Kick, btn_transfer;
    FIELDS(img_post, text_playerPosition, text_playerName, text_playerJingjie, text_playerStatus, btn_SetPosition, btn_Kick, btn_transfer)

    void Init(const GuildMemberData& data);
};

}  // namespace guild
