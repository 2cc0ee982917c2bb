#include "Call.h"

// Guilds.

namespace {

constexpr char kMain[] = "/XianMeng/Api/api_xianmeng_main.php", kMember[] = "/XianMeng/Api/api_xianmeng_member.php";
constexpr char kNoGuild[] = R"({"status":"error","message":"仙盟大殿正在修缮，暂不能办理"})";
constexpr char kNoGuilds[] = R"({"status":"success","message":"","data":[]})";

std::string guildStatus(Call& call) {
    call.player();
    return R"({"status":"success","message":"","xianmengID":0})";
}

std::string heartbeat(Call& call) {
    const std::string& name = call.text("userName");
    if (call.player().name != name) call.changed().name = name;
    return R"({"status":"success","message":""})";
}

const Endpoints endpoints{
    {kMember, "check_user_status", guildStatus},
    {kMember, "heartbeat", heartbeat},
    {kMain, "recommend", nullptr, kNoGuilds},
    {kMain, "search", nullptr, kNoGuilds},
    {kMain, "", nullptr, kNoGuild},
    {kMember, "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_dailyreward.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_log.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_mission.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_shop.php", "", nullptr, kNoGuild},
    {"/XianMeng/Api/api_xianmeng_arena.php", "", nullptr, kNoGuild},
};

}  // namespace
