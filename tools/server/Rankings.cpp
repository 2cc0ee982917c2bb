#include "Call.h"

// Ranking lists and their awards.

namespace {

const Endpoints endpoints{
    {"/rank.php", "", nullptr, "[]"},
    {"/myRank.php", "", nullptr, "[]"},
    {"/YestodayMyRank.php", "", nullptr, "no_data"},
    {"/getYestodayAwards.php", "", nullptr, "no_data"},
    {"/PostInfo.php", "", nullptr},
    {"/sutong/ST_rank.php", "", nullptr, "[]"},
    {"/sutong/ST_myRank.php", "", nullptr, "[]"},
    {"/sutong/ST_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/sutong/ST_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/sutong/ST_PostInfo.php", "", nullptr},
    {"/jiujie/JJ_rank.php", "", nullptr, "[]"},
    {"/jiujie/JJ_rank_zongmen.php", "", nullptr, "[]"},
    {"/jiujie/JJ_myRank.php", "", nullptr, "[]"},
    {"/jiujie/JJ_myRank_zongmen.php", "", nullptr, "[]"},
    {"/jiujie/JJ_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/jiujie/JJ_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/jiujie/JJ_PostInfo.php", "", nullptr},
    {"/51Boss/51BOSS_rank.php", "", nullptr, "[]"},
    {"/51Boss/51BOSS_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/51Boss/51BOSS_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/51Boss/51BOSS_PostInfo.php", "", nullptr},
    {"/year2026/year2026_rank.php", "", nullptr, "[]"},
    {"/year2026/year2026_YestodayMyRank.php", "", nullptr, "no_data"},
    {"/year2026/year2026_getYestodayAwards.php", "", nullptr, "no_data"},
    {"/year2026/year2026_PostInfo.php", "", nullptr},
    {"/FuLong/fulong_rank.php", "", nullptr, "[]"},
    {"/FuLong/fulong_myRank.php", "", nullptr, "[]"},
    {"/FuLong/fulong_PostInfo.php", "", nullptr},
};

}  // namespace
