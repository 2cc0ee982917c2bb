#pragma once
#include "core/widgets/ScreenKit.h"
#include "engine/data/FieldList.h"
#include "modes/challenges/Asking.h"
#include "online/web/Guild.h"

// What the guild's screens share. They all show the one record, so a change to it is seen at once wherever it stands.

namespace guild {

constexpr int kLeader = 1, kDeputy = 2, kMember = 3;   // posts

GuildData& own();
inline bool manages() { return own().playerPosition <= kDeputy; }
void askAgain(std::function<void()> then = {});        // reads the record anew; who is in no guild sees its screens close
void enter(Component& from);                           // the main screen in place of the one without a guild

std::string flagPicture(int flag);
std::string joinText(int method);
std::string tierText(int tier);
std::string postName(int post);
void showMemberLine(Object& row, const GuildMemberData& member);

// Goes on after a success. A refusal is told, and the record read anew: the player may have lost his post or his place.
template <class Reply = BaseResponse>
WebAction onSuccess(std::type_identity_t<std::function<void(const Reply&)>> action) {
    return [action](const std::string& text) {
        const auto answer = reply::record<Reply>(text);
        if (!answer) return showTips(kBadReply);
        if (answer->success()) return action(*answer);
        if (!answer->error()) return;
        showTips(answer->message);
        if (own().GuildID) askAgain();
    };
}

// The same for a screen's own question, which also tells when no answer comes.
template <class Reply = BaseResponse>
WebAction answered(Component& screen, std::type_identity_t<std::function<void(const Reply&)>> action) {
    return orTell(screen, onSuccess<Reply>(std::move(action)));
}

// Name, introduction, flag, way of joining and realm: for founding and for editing.
struct GuildForm : Component {
    Ref<Input> input_guildName, input_notice;
    Ref<Image> img_guildIcon;
    Ref<Object> root_Img;
    Ref<TabBar> tabs_condition, tabs_join;
    FIELDS(input_guildName, input_notice, img_guildIcon, root_Img, tabs_condition, tabs_join)
    int flag = 1;

    void show(const GuildData& data);
    void pick(int chosen);
};

}  // namespace guild
