/*
 * Lists fixed replies for the tower's shop: empty lists for its goods and currency, and an error
 * text for other types.
 */
#include "Call.h"

// The tower's shop.

namespace {

constexpr char kTower[] = "/WujinTower/api_tower_shop.php";
constexpr char kNoShop[] = R"({"status":"error","message":"塔中商铺还未开张"})";

const Endpoints endpoints{
    {kTower, "get_shop_items", nullptr, R"({"status":"success","message":"","shop":[],"currency":[]})"},
    {kTower, "get_user_currency", nullptr, R"({"status":"success","message":"","currency":[]})"},
    {kTower, "", nullptr, kNoShop},
};

}  // namespace
