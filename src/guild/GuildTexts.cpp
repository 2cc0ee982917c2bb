/*
 * Turns the numbers and dates of guild data into the words and picture names shown to the player.
 * The functions share no state and are handed the current time where they need it, so each can be
 * called in any order. A date that can't be read gives an empty text instead of an error.
 */
#include "guild/GuildTexts.h"
#include "cave/helper2.h"
#include "config/Guild.h"
#include "engine/base/Text.h"

namespace guild {

using std::to_string;

// Clamped to the flags there are: 0 gives picture 1, and 15 gives picture 12.
std::string flagPicture(int flag) { return "img_ui_xianmeng_logo_" + to_string(std::clamp(flag, 1, kFlags)); }
std::string formationPicture(int formation) { return "img_EffectFormation_" + to_string(formation); }
std::string fateHeadPicture(int bossImgID) { return "img_guildActive_fateHead_" + to_string(bossImgID); }

std::string GetChangeJoinText(int method) { return method ? "申请加入" : "无需审核"; }
std::string GetNameWarnTip(int warnType) {
    return Dict<int, std::string>{{0, "·最多输入5个字符"}, {1, "·存在特殊符号"}, {2, "·存在数字"}}.get(warnType, "");
}
// Tier 0 asks for rank id 1, tier 3 for 31.
std::string tierText(int tier) { return helper2::ConvertRankIdToRankName(tier * 10 + 1); }
std::string GetMemberPosition(int post) { return post == kLeader ? "盟主" : post == kDeputy ? "副盟主" : "帮众"; }

std::string GetMemberStatus(const std::string& lastTime, DateTime now) {
    const auto seen = reply::date(lastTime);
    if (!seen) return "";
    // The time of day of the last visit is dropped, so days are counted from the start of that
    // day.
    const int days = DatetimeHelper::DateDiff(DateTime::of(seen->year(), seen->month(), seen->day()), now);
    constexpr const char* kDays[] = {"今日", "昨天", "前天"};
    // 0, 1 and 2 pick from the array, and 3 gives "已3天未登录". A date ahead of `now` gives a negative
    // count, which is raised to 0 so that the index stays within the array.
    return days < 3 ? kDays[std::max(days, 0)] : "已" + to_string(days) + "天未登录";
}

std::string GetDateText(DateTime day) { return to_string(day.month()) + "月" + to_string(day.day()) + "日"; }

std::string GetAction(const GuildLogData& entry) {
    const auto* row = SD::guildLog_dic.find(int(entry.logType));
    const auto time = reply::date(entry.UploadTime);
    if (!row || !time) return "";
    std::string name = entry.memberName;
    std::erase_if(name, [](char c) { return c == '<' || c == '>'; });  // they would be read as tags
    // The row's text has an X for the member. Its Y is the post that he was given or lost, or else experience.
    const std::string words = text::replaced(row->LogMessage, "Y", entry.logType >= GuildLogType::setDown ? "副盟主" : to_string(entry.exp));
    return "[" + DatetimeHelper::sec_to_hms(time->ms / 1000) + "]:<color=" + row->DisplayStyle + ">" +
           text::replaced(words, "X", name) + "</color>";  // the name last: it may hold a Y
}

std::string huntStartText(DateTime start, DateTime now) {
    constexpr int64_t kMinute = 60'000;
    // Rounded up to whole minutes: 61 s before the start count as 2 minutes.
    const int64_t minutes = (start.ms - now.ms + kMinute - 1) / kMinute, hours = minutes / 60;
    if (start.ms <= now.ms) return "围猎到点即开，请重新打开此页";
    // From 24 hours on only whole days are told, rounded down: 47 hours give "1天后开始围猎".
    return hours < 24 ? to_string(hours) + "小时" + to_string(minutes % 60) + "分后开始围猎" : to_string(hours / 24) + "天后开始围猎";
}

}  // namespace guild
