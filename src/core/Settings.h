#pragma once
#include <string>

// How the stand-in for the phone's host answers.
struct HostSettings {
    bool answers = true;            // false: every call fails, as on a phone without it
    int version = 540;              // the least that may enter
    int openLianJi = 1;             // 1: co-op is open
    std::string channel;            // "taptap", "233", "4399"; none: the game's own adverts
    bool minorProtection = false;   // outside the store's channel
    bool joinsGroup = true;         // the chat program is installed
    float advertSeconds = 3;
    bool advertFails = false;

    static void fields(auto& self, auto&& field) {
        field("answers", self.answers); field("version", self.version); field("openLianJi", self.openLianJi);
        field("channel", self.channel); field("minorProtection", self.minorProtection); field("joinsGroup", self.joinsGroup);
        field("advertSeconds", self.advertSeconds); field("advertFails", self.advertFails);
    }
};

// What differs from build to build and from machine to machine. C reads its own settings from the same text: the
// server, the ids of the advert service, the key of the tower.
struct Settings {
    std::string chatGroupKey = "xiuxian_player_group_00000000001";  // 32 letters, digits and underscores
    HostSettings host;

    static void fields(auto& self, auto&& field) { field("chatGroupKey", self.chatGroupKey); field("host", self.host); }
};
inline Settings settings;

// settings.json of that folder, then the same kind of text in the environment's GAME_SETTINGS. What neither names
// keeps its value; what can't be read is logged and left out.
void readSettings(const std::string& folder);
