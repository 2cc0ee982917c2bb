/*
 * Defines the guild's four tables as shared dictionaries and lists them, each under its table
 * name, for the code that handles all tables alike.
 */
#include "config/Guild.h"
#include "config/Table.h"

Dict<int, GuildFormationShopConfig> SD::guildFormationShop_dic;
Dict<int, GuildLogConfig> SD::guildLog_dic;
Dict<int, GuildExpConfig> SD::guildExp_dic;
Dict<int, GuildQuestConfig> SD::guildQuest_dic;

List<Table> guildTables() {
    return {
        table("guildFormationShop", SD::guildFormationShop_dic),
        table("guildLog", SD::guildLog_dic),
        table("guildExp", SD::guildExp_dic),
        table("guildQuest", SD::guildQuest_dic),
    };
}
