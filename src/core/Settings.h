#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include <string>

// How the stand-in for the phone's host answers.
struct HostSettings {
    bool answers = true;            // false: every call fails, as on a phone without it
    int version = 540;              // of the phone's program; from loginUI::kLeastVersion on one may enter
    int openLianJi = 1;             // 1: co-op is open
    std::string channel;            // who distributes the game: "taptap", "233" or "4399"; empty: none of them
    bool minorProtection = false;   // true: the check for minors runs on other channels than "taptap", too
    bool joinsGroup = true;         // the chat program is installed
    float advertSeconds = 3;        // until an advert has been seen
    bool advertFails = false;
    FIELDS(answers, version, openLianJi, channel, minorProtection, joinsGroup, advertSeconds, advertFails)
};

// The distribution store: what it knows the game by, and how its stand-in answers. The stand-in needs no clientToken.
// The game's page is server/gameId. Without a `server` none opens, but while `error` is 0 one for reviews counts as opened.
struct StoreSettings {
    std::string clientId = "qianzhangjiange001", clientToken, server, gameId;
    std::string account = "store0000000001", nickname = "云游客";  // who is signed in there; no account: nobody yet
    int error = 0;                  // what a sign-in ends with; 0: none, 80002: cancelled
    float seconds = 0.5f;           // until it answers, real time
    // Codes that the check for minors answers with, in turn; the last is repeated, without any it never answers. 500: may play.
    List<int> minorProtection{500};
    FIELDS(clientId, clientToken, server, gameId, account, nickname, error, seconds, minorProtection)
};

// What the publisher's statistics know the game by; the stand-in only logs the channel.
struct AnalyticsSettings {
    std::string key, channel = "taptap", custom = "your_custom_parameter";
    bool answers = true;            // false: starting it and telling it of the account fail
    FIELDS(key, channel, custom, answers)
};

// What differs from build to build and from machine to machine. config/C.h reads its own from the same text: the
// server, the ids of the advert service, the key of the tower.
struct Settings {
    std::string chatGroupKey;       // of the players' chat: 32 letters, digits and underscores; empty: there is none
    HostSettings host;
    std::string guidePage;          // address of the players' guide; empty: there is none
    std::string roomServer;         // ws:// or wss:// address of the co-op rooms; empty: on the game's server
    bool battleTools = false;       // the battle's damage records also have what is for developers: pools and log
    bool roomLog = false;           // the connection to the rooms writes all that it does into the log
    std::string teamBossGate = "127.0.0.1";  // host of the team-boss servers' gate
    std::string folder;             // of settings.json and the saves; no setting itself
    std::string newYearEnds;        // "2026-02-28": from that day of the device on the New Year has only its sign-in; empty: never
    StoreSettings store;
    AnalyticsSettings analytics;
    FIELDS(chatGroupKey, host, guidePage, store, analytics, roomServer, roomLog, battleTools, teamBossGate, newYearEnds)
};
inline Settings settings;

// settings.json of that folder, then the same kind of text in the environment's GAME_SETTINGS. What neither names
// keeps its value; what can't be read is logged and left out.
void readSettings(const std::string& folder);
