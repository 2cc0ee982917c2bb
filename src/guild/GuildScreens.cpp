#include "guild/GuildScreens.h"
#include "cave/helper2.h"

namespace guild {

static const Registered<GuildForm> entry("GuildForm");

GuildData& own() {
    static GuildData data;
    return data;
}

void askAgain(std::function<void()> then) {
    MyWebRequest::GetGuildInfo(patientAsker(), {.openid = MyWebRequest::GetOpenId()}, [then](const std::string& text) {
        const auto info = reply::record<GuildInfoResponse>(text);
        if (!info || !info->success()) return;
        own() = GuildData(*info);
        if (then) then();
    });
}

void enter(Component& from) {
    MyWebRequest::GetGuildInfo(from, {.openid = MyWebRequest::GetOpenId()}, answered<GuildInfoResponse>(from, [&from](const auto& info) {
        from.object().activate(false);
        if (Object* screen = openScreen("UI_Guild")) screen->send("Init", GuildData(info));
    }));
}

std::string flagPicture(int flag) { return "img_ui_xianmeng_logo_" + std::to_string(std::clamp(flag, 1, 12)); }
std::string joinText(int method) { return method ? "申请加入" : "无需审核"; }
std::string tierText(int tier) { return helper2::ConvertRankIdToRankName(tier * 10); }
std::string postName(int post) { return post == kLeader ? "盟主" : post == kDeputy ? "副盟主" : "帮众"; }

static std::string lastSeenText(const std::string& lastTime) {
    const auto seen = reply::date(lastTime);
    if (!seen) return "";
    const DateTime midnight = DateTime::of(seen->year(), seen->month(), seen->day());
    const int days = DatetimeHelper::DateDiff(midnight, DatetimeHelper::GetDateTime(DatetimeHelper::GetUtcMilliseconds()));
    return days <= 0 ? "今日" : days == 1 ? "昨天" : days == 2 ? "前天" : "已" + std::to_string(days) + "天未登录";
}

void showMemberLine(Object& row, const GuildMemberData& member) {
    partOf<Text>(row, "text_playerPosition").set(postName(member.status));
    partOf<Text>(row, "text_playerName").set(member.userName);
    partOf<Text>(row, "text_playerJingjie").set(helper2::ConvertRankIdToRankName(member.Level));
    partOf<Text>(row, "text_playerStatus").set(lastSeenText(member.lastTime));
}

void GuildForm::show(const GuildData& data) {
    List<std::string> tiers;
    for (int tier = 0; tier <= 7; ++tier) tiers.push_back(tierText(tier));
    tabs_condition->setNames(tiers);
    tabs_condition->choose(data.GuildCondition);
    tabs_join->choose(data.GuildJoinType);
    input_guildName->set(data.GuildName);
    input_guildName->editable = !data.GuildID;
    input_notice->set(data.GuildIntroduction);
    pick(std::max(1, data.GuildFlagIndex));
}

void GuildForm::pick(int chosen) {
    flag = chosen;
    img_guildIcon->setPicture(flagPicture(flag));
    fillList<Object>(*root_Img, "guildFlagCell", List<int>{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}, [this](Object& cell, int number) {
        partOf<Image>(cell).setPicture(flagPicture(number));
        partOf<Button>(cell).onTap([this, number] { pick(number); });
        nodeBelow(cell, "img_select").activate(number == flag);
    });
}

}  // namespace guild
