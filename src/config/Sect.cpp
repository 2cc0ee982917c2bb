/*
 * Holds the tables of the sects, their tasks, arts and chores and lists them for the table store.
 * Mind arts alone have a step that derives a field: it cuts the packed values of the levels into
 * numbers.
 */
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "config/Table.h"

Dict<int, zongmen> SD::zongmen_dic;
Dict<int, zongmen_requst> SD::zongmen_requst_dic;
Dict<int, zongmen_cangjingge> SD::zongmen_cangjingge_dic;
Dict<int, zongmen_xinfa> SD::zongmen_xinfa_dic;
Dict<int, zongmen_shentong> SD::zongmen_shentong_dic;
Dict<int, zongmen_neiwu> SD::zongmen_neiwu_dic;
Dict<int, zongmen_assignment> SD::zongmen_assignment_Dic;

List<Table> sectTables() {
    return {
        table("zongmen", SD::zongmen_dic),
        table("zongmen_requst", SD::zongmen_requst_dic),
        table("zongmen_cangjingge", SD::zongmen_cangjingge_dic),
        table("zongmen_xinfa", SD::zongmen_xinfa_dic, &zongmen_xinfa::initupgrades),
        table("zongmen_shentong", SD::zongmen_shentong_dic),
        table("zongmen_neiwu", SD::zongmen_neiwu_dic),
        table("zongmen_assignment", SD::zongmen_assignment_Dic),
    };
}

void zongmen_xinfa::initupgrades() {
    // Emptied first because the loop only adds; "5:10:15" then gives 5, 10 and 15, in the order of
    // the text.
    upgrades.clear();
    for (const std::string& value : text::split(upgrade, ':'))
        upgrades.add(float(parsed("upgrade", value, Helper::numberOf)));
}
