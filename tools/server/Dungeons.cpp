#include "Call.h"

// The tower's shop and the endless map.

namespace {

constexpr char kTower[] = "/WujinTower/api_tower_shop.php", kZls[] = "/ZLS/Api/api_zls.php";
constexpr char kNoShop[] = R"({"status":"error","message":"塔中商铺还未开张"})";
constexpr char kNoZls[] = R"({"status":"error","message":"暂时无法记录"})";

const Endpoints endpoints{
    {kTower, "get_shop_items", nullptr, R"({"status":"success","message":"","shop":[],"currency":[]})"},
    {kTower, "get_user_currency", nullptr, R"({"status":"success","message":"","currency":[]})"},
    {kTower, "", nullptr, kNoShop},
    {kZls, "get_pass_level", nullptr, R"({"status":"success","level":0,"currentLevelPoints":0,"claimedLevel":0})"},
    {kZls, "get_ranking", nullptr, R"({"Status":"success","Rankings":[],"MyRank":0})"},
    {kZls, "", nullptr, kNoZls},
};

}  // namespace
