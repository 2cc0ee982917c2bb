#include "Call.h"

// Which events are open; their points, shops and passes.

namespace {

constexpr char kTrial[] = "/ShiJian/shiJian.php", kPass[] = "/passCard/passCard.php", kYear[] = "/year2026/year2026.php";

std::string openEvents(Call&) {
    std::string events;
    for (int id = 1; id <= 7; ++id) events += (id > 1 ? "," : "") + ("{\"id\":" + std::to_string(id)) + ",\"leftDays\":30}";
    return "[" + events + "]";
}

const Endpoints endpoints{
    {"/51Boss/51BOSS_HuoDongStart.php", "", openEvents},
    {"/51Boss/51BOSS_INFO.php", "", nullptr, "1|0"},
    {"/51Boss/51BOSS_BUYLimit.php", "", nullptr, "[]"},
    {"/51Boss/51BOSS_BUY.php", "", nullptr, "jifenNoEngount"},
    {"/year2026/year2026_BUY.php", "", nullptr, "jifenNoEngount"},
    {kYear, "1", nullptr, R"({"total_sign_days":0,"hastodaySign":0,"fightstage":0,"jifen1":0,"jifen2":0,"buys":[]})"},
    {kYear, "2", nullptr, R"({"success":0,"total_sign_days":0})"},
    {kYear, "", nullptr},
    {kPass, "1", nullptr, R"([{"level":0,"leftExp":0,"todayExp":0,"buyType":0,"gotRewards":""}])"},
    {kPass, "3", nullptr, "no rewards"},
    {kPass, "", nullptr},
    {kTrial, "1", nullptr, "noData"},
    {kTrial, "3", nullptr, "[]"},
    {kTrial, "4", nullptr, "[]"},
    {kTrial, "5", nullptr, "0"},
    {kTrial, "6", nullptr, "jifenNoEngount"},
    {kTrial, "", nullptr},
};

}  // namespace
