#pragma once
#include "online/web/Guild.h"

// The words and picture names of the guild's screens. Dates of the server are China's.

namespace guild {

constexpr int kLeader = 1, kDeputy = 2, kMember = 3;   // posts
constexpr int kFlags = 12;                             // flags to choose from, numbered from 1

std::string flagPicture(int flag);
std::string formationPicture(int formation);           // by its id
std::string fateHeadPicture(int bossImgID);            // of the boss of a "fate", which is a stage of the hunt

std::string GetChangeJoinText(int method);             // 0: anybody may join at once; else by application
std::string GetNameWarnTip(int warnType);              // why a guild can't be called so: 0 too long, 1 forbidden signs, 2 digits (unused)
std::string tierText(int tier);                        // the first realm of this ten, from 0, which a guild asks of who joins
std::string GetMemberPosition(int post);
std::string GetMemberStatus(const std::string& lastTime, DateTime now);  // on which day he was last seen
std::string GetDateText(DateTime day);                 // "3月6日"
std::string GetAction(const GuildLogData& entry);      // the entry as a line of the log, with the time of day

std::string huntStartText(DateTime start, DateTime now);  // how long until the hunt begins

}  // namespace guild
