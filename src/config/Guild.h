#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"

// The guild. Packed texts, attributes and units: docs/tables.md.

struct GuildFormationShopConfig {  // battle formations
    int id = 0;                               // formation 1 to 11
    int ShopId = 0;                           // shown, like Price, only by cells that no screen uses
    int ItemId = 0, Rarity = 0, CurrencyId = 0;  // unused
    std::string Name;
    int effect = 0;                           // unused
    std::string effect_DEX;                   // description; Y and X = the values
    std::string effect_value;                 // one or two values
    int Price = 0;                            // never paid; only cells that no screen uses show it (guild/FormationCells.h)
    int Stock = 0;                            // unused
    int GuildLevel = 0;                       // guild level needed, in those cells alone
    FIELDS(id, ShopId, ItemId, Rarity, CurrencyId, Name, effect, effect_DEX, effect_value, Price, Stock, GuildLevel)
};

struct GuildLogConfig {  // lines of the guild's log
    int id = 0;                // kind 1 to 9
    int LogType = 0;           // unused
    std::string LogMessage;    // text; X = the member, Y = experience or a post
    std::string DisplayStyle;  // colour #RRGGBB
    FIELDS(id, LogType, LogMessage, DisplayStyle)
};

struct GuildExpConfig {  // guild levels
    int id = 0;          // level
    int GuildLevel = 0;  // unused
    int exp = 0;         // experience that leads to the next level
    FIELDS(id, GuildLevel, exp)
};

struct GuildQuestConfig {  // guild quests
    int id = 0;          // quest id
    int stageid = 0;     // stage fought
    std::string awards;  // what the server pays: item, least and greatest count
    int lv = 0;          // level of the player that it is meant for
    FIELDS(id, stageid, awards, lv)
};

namespace SD {
extern Dict<int, GuildFormationShopConfig> guildFormationShop_dic;
extern Dict<int, GuildLogConfig> guildLog_dic;
extern Dict<int, GuildExpConfig> guildExp_dic;
extern Dict<int, GuildQuestConfig> guildQuest_dic;
}
