/*
 * Turns guild replies into what the screens show: the log grouped by day, the player's guild as
 * one record, and damages and formations as short texts. The functions share no state and work
 * only on their arguments.
 */
#include "engine/base/Text.h"
#include "online/web/GuildHunt.h"

List<GuildMergedLogData> mergedByDay(const List<GuildLogData>& log) {
    List<GuildMergedLogData> days;
    for (const GuildLogData& entry : log) {
        // An entry whose time can't be read is dropped, as it belongs to no day.
        const auto time = reply::date(entry.UploadTime);
        if (!time) continue;
        const DateTime midnight = DateTime::of(time->year(), time->month(), time->day());
        auto day = std::find_if(days.begin(), days.end(), [&](const auto& other) { return other.DateTime == midnight; });
        // The iterator must be renewed: it was the end, and the entry is put into this day below.
        if (day == days.end()) day = days.insert(day, {midnight});
        const auto earlier = [](const auto& a, const auto& b) { return a.UploadTime < b.UploadTime; };
        // Times compare as text, which follows the clock only while their fields have fixed
        // widths. Equal times keep the log's order.
        day->datas.insert(std::upper_bound(day->datas.begin(), day->datas.end(), entry, earlier), entry);
    }
    std::sort(days.begin(), days.end(), [](const auto& a, const auto& b) { return a.DateTime > b.DateTime; });
    return days;
}

GuildData::GuildData(const GuildInfoResponse& reply)
    : GuildID(reply.xianmengID), GuildName(reply.xianmengName), GuildLeaderName(reply.leaderName),
      GuildFlagIndex(reply.xianmengflagID), GuildJoinType(reply.xianmengJoinMethod), GuildCondition(reply.xianmenglevelRequire),
      GuildLevel(reply.xianmengLevel), GuildExp(reply.xianmengExperience), GuildNotice(reply.xianmengAnnouncement),
      GuildIntroduction(reply.introduction), canSignIn(reply.CanSign), playerPosition(reply.role),
      pendingCount(reply.pendingCount) {}

std::string GetTotalDamageInfo(double damage) {
    if (damage < 1e4) return text::format(damage, "0");
    // 12345678 gives "1234.6万", 2.5e12 gives "25000.0亿".
    const auto [unit, name] = damage >= 1e16 ? std::pair{1e16, "京"} : damage >= 1e12 ? std::pair{1e8, "亿"} : std::pair{1e4, "万"};
    return text::format(damage / unit, "#0.0") + name;
}

std::string GetBuffInfo(const List<int>& formationIds) {
    std::string text;
    // Slots count from 1, the list from 0; an empty list gives an empty text.
    for (int i = 0; i < formationIds.count(); ++i)
        text += (i ? ", " : "") + std::to_string(i + 1) + ":" + std::to_string(formationIds[i]);
    return text;
}
