#pragma once
#include "engine/base/Containers.h"

// The guild.

struct GuildFormationShopConfig {  // battle formations
    int id = 0;                               // formation 1 to 11
    int ShopId = 0, ItemId = 0, Rarity = 0, CurrencyId = 0;  // unused
    std::string Name;
    int effect = 0;                           // unused
    std::string effect_DEX;                   // description; Y and X = the values
    std::string effect_value;                 // one or two values
    int Price = 0;                            // price
    int Stock = 0;                            // unused
    int GuildLevel = 0;                       // guild level needed

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("ShopId", self.ShopId); field("ItemId", self.ItemId); field("Rarity", self.Rarity);
        field("CurrencyId", self.CurrencyId); field("Name", self.Name); field("effect", self.effect);
        field("effect_DEX", self.effect_DEX); field("effect_value", self.effect_value); field("Price", self.Price);
        field("Stock", self.Stock); field("GuildLevel", self.GuildLevel);
    }
};

struct GuildLogConfig {  // lines of the guild's log
    int id = 0;                // kind 1 to 9
    int LogType = 0;           // unused
    std::string LogMessage;    // text; X = the member, Y = a value
    std::string DisplayStyle;  // colour #RRGGBB

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("LogType", self.LogType); field("LogMessage", self.LogMessage);
        field("DisplayStyle", self.DisplayStyle);
    }
};

struct GuildExpConfig {  // guild levels
    int id = 0;          // level
    int GuildLevel = 0;  // unused
    int exp = 0;         // experience of the level

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("GuildLevel", self.GuildLevel); field("exp", self.exp);
    }
};

struct GuildQuestConfig {  // guild quests
    int id = 0;          // quest id
    int stageid = 0;     // stage fought
    std::string awards;  // what the server pays: item, least and greatest count
    int lv = 0;          // level of the player that it is meant for

    static void fields(auto& self, auto&& field) {
        field("id", self.id); field("stageid", self.stageid); field("awards", self.awards); field("lv", self.lv);
    }
};

namespace SD {
extern Dict<int, GuildFormationShopConfig> guildFormationShop_dic;
extern Dict<int, GuildLogConfig> guildLog_dic;
extern Dict<int, GuildExpConfig> guildExp_dic;
extern Dict<int, GuildQuestConfig> guildQuest_dic;
}
