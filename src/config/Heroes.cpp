/*
 * Holds the tables of hero growth and lists them by name. Two of them pass along a method that
 * turns a text of the row into numbers: breakInfo its expStr, heroInfo its son.
 */
#include "config/Heroes.h"
#include "config/Pets.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, breakInfo> SD::break_Dic;
Dict<int, heroInfo> SD::hero_Dic;
Dict<int, mingZuo> SD::mingZuo;
Dict<int, gongfa> SD::gongfa_Dic;
Dict<int, petRow> SD::pet_Dic;
Dict<int, make> SD::make_Dic;
Dict<int, bigNode> SD::bigNode_Dic;
Dict<int, buffPool> SD::buffpool_Dic;
Dict<int, upGradeExp> SD::upGradeExp_Dic;

List<Table> heroesTables() {
    return {
        table("break", SD::break_Dic, &breakInfo::Init),
        table("hero", SD::hero_Dic, &heroInfo::initSons),
        table("mingZuo", SD::mingZuo),
        table("gongfa", SD::gongfa_Dic),
        table("pet", SD::pet_Dic),
        table("make", SD::make_Dic),
        table("bigNode", SD::bigNode_Dic),
        table("buffPool", SD::buffpool_Dic),
        table("upGradeExp", SD::upGradeExp_Dic),
    };
}

void breakInfo::Init() {
    // Digits that make no whole number throw a Failure instead of counting as 0.
    exp = parsed("expStr", expStr, [](std::string_view digits) {
        if (const auto value = text::whole(digits)) return *value;
        throw Failure("\"" + std::string(digits) + "\" is no whole number");
    });
}

void heroInfo::initSons() { sons = parsed("son", son, Helper::getSplitArray); }

// Level 81 is realm 9 by realmOf; min makes it 8, so it shares place 7 with level 80. Levels start
// at 1.
int realmBand(int lv) { return std::min(realmOf(lv), 8) - 1; }
