#pragma once
#include "online/web/Guild.h"

// The words and picture names of the guild's screens. Dates of the server are China's.

namespace guild {

constexpr int kLeader = 1, kDeputy = 2, kMember = 3;   // posts

std::string flagPicture(int flag);
std::string formationPicture(int formation);
std::string fateHeadPicture(int bossImgID);            // a "fate" is a stage of the hunt

std::string GetChangeJoinText(int method);
std::string GetNameWarnTip(int warnType);              // 0 too long, 1 signs, 2 digits
std::string tierText(int tier);                        // the realm that a guild asks for
std::string GetMemberPosition(int post);
std::string GetMemberStatus(const std::string& lastTime, DateTime now);  // when he was last seen
std::string GetDateText(DateTime day);
std::string GetAction(const GuildLogData& entry);      // its line of the log

std::string huntStartText(DateTime start, DateTime now);

}  // namespace guild
