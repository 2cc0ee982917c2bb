#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"

// What guild calls carry and bring. Replies are read by reply::record<GuildInfoResponse> and the like. A reply counts only
// with the status "success"; "error" means that `message` is shown and nothing happens. Goods come as packed lists:
// reply::rewards() tells whether they can be granted. "xianmeng" is the guild. Other players' ids are marks, see rankMark.

struct BaseResponse {
    std::string status, message;

    bool success() const { return status == "success"; }
    bool error() const { return status == "error"; }
    FIELDS(status, message)
};
// For deals (Deal.h): whether the reply is an answer of the guild server.
inline bool saysYesOrNo(std::string_view text) {
    const auto answer = reply::record<BaseResponse>(text);
    return answer && (answer->success() || answer->error());
}

// ---- Requests. The FIELDS are what is sent, in that order. headcut, the player's picture, stays empty.

struct GuildInfoRequest {
    std::string type = "check_user_status", openid;
    FIELDS(type, openid)
};

struct GuildJoinRequest {
    std::string type = "join", openid, userName, xianmengID, level, headcut;
    FIELDS(type, openid, userName, xianmengID, level, headcut)
};

struct GuildCreateRequest {
    std::string headcut, flagId, introduction, joinMethod;  // joinMethod: see GuildBaseData
    std::string level;                 // the player's
    std::string levelRequire;          // ten times that of GuildBaseData
    std::string name, openid, type = "create", userName;

    static void fields(auto& self, auto&& field) {  // the server asks for neither picture nor nickname
        field("type", self.type); field("openid", self.openid); field("name", self.name); field("flagID", self.flagId);
        field("introduction", self.introduction); field("levelRequire", self.levelRequire);
        field("joinMethod", self.joinMethod); field("level", self.level);
    }
};

struct GuildEditorRequest {            // the numbers are those of GuildBaseData
    int xianmengID = 0;
    std::string announcement, introduction;
    int joinMethod = 0, levelRequire = 0, flagID = 0;
    FIELDS(xianmengID, announcement, introduction, joinMethod, levelRequire, flagID)
};

struct GuildApplyHandleRequest {
    std::string type = "process_application", openid;
    int xianmengID = 0;
    std::string applicantID, action;   // "agree" or "reject"
    FIELDS(type, openid, xianmengID, applicantID, action)
};

// ---- Guilds and members

struct GuildBaseData {                 // a guild in a list
    int id = 0;
    std::string name;
    int level = 0;
    int levelRequire = 0;              // who joins needs level 10 x this + 1
    int flagID = 0;
    int joinMethod = 0;                // 0: at once; else by application
    std::string introduction;
    int memberCount = 0;
    bool hasApplied = false;           // the player has asked to join and waits for the answer
    FIELDS(id, name, level, levelRequire, flagID, joinMethod, introduction, memberCount, hasApplied)
};

// A reply that carries one thing, or nothing, under "data".
template <class Data>
struct GuildDataResponse : BaseResponse {
    Data data{};
    FIELDS_AFTER(BaseResponse, data)
};

using GuildInfosResponse = GuildDataResponse<List<GuildBaseData>>;

struct GuildInfoResponse : BaseResponse {
    int role = 0;                      // 1 leader, 2 deputy, 3 member
    int xianmengID = 0;                // 0: in no guild, whatever the status
    std::string xianmengName, xianmengAnnouncement, introduction;
    int xianmengJoinMethod = 0, xianmenglevelRequire = 0, xianmengflagID = 0;  // as in GuildBaseData
    int xianmengLevel = 0, xianmengExperience = 0;
    int CanSign = 0;                   // against its name, 1: has signed in today
    int pendingCount = 0;              // applications that wait
    std::string leaderName;
    FIELDS_AFTER(BaseResponse, role, xianmengID, xianmengName, xianmengAnnouncement, introduction, xianmengJoinMethod,
                               xianmenglevelRequire, xianmengflagID, xianmengLevel, xianmengExperience, CanSign, pendingCount, leaderName)
};

struct GuildJoinResponse : BaseResponse {
    int xianmengID = 0;
    std::string xianmengName;          // empty: the application waits, the player is in no guild yet
    std::string xianmengAnnouncemen;   // notice
    int xianmengLevel = 0, xianmengExperience = 0, flagID = 0;
    int role = 0, CanSign = 0;         // as in GuildInfoResponse
    std::string leaderName;
    FIELDS_AFTER(BaseResponse, xianmengID, xianmengName, xianmengAnnouncemen, xianmengLevel, xianmengExperience, flagID, role, CanSign,
                               leaderName)
};

struct GuildCreateResponse : BaseResponse {
    int xianmengId = 0;
    FIELDS_AFTER(BaseResponse, xianmengId)
};

using GuildEditorResponse = BaseResponse;
using GuildApplyHandleResponse = BaseResponse;
using GuildMemberKickResponse = BaseResponse;
using GuildMemberSetUpResponse = BaseResponse;
using GuildMemberSetDownResponse = BaseResponse;
using GuildMemberTransferResponse = BaseResponse;

struct GuildMemberData {
    std::string userID, userName;
    int status = 0;                    // 1 leader, 2 deputy, 3 member
    int Level = 0;                     // the player's
    int MemberStatus = 0;              // unused
    std::string lastTime;              // last seen, "2026-01-05 08:30:00"
    FIELDS(userID, userName, status, Level, MemberStatus, lastTime)
};
using GuildMemberInfoResponse = GuildDataResponse<List<GuildMemberData>>;

struct GuildApplyData {                // who wants to join
    std::string userID, userName;
    int Level = 0;
    FIELDS(userID, userName, Level)
};
using GuildAppliesResponse = GuildDataResponse<List<GuildApplyData>>;

// ---- Sign-in, donation

struct GuildSignInResponse : BaseResponse {
    std::string rewardDetails;         // goods
    FIELDS_AFTER(BaseResponse, rewardDetails)
};
using GuildDonateResponse = GuildSignInResponse;

struct GuildDonateStatusResponse : BaseResponse {
    bool canDonate = false;            // today
    std::string rewardItemId, rewardItemNum;  // what a donation brings: item and count
    FIELDS_AFTER(BaseResponse, canDonate, rewardItemId, rewardItemNum)
};

// ---- Log

// upgrade: of the guild; change: of its leader; formation: a slot was opened; setDown, setUp: a deputy lost or got that post.
enum class GuildLogType { none, enter, exit, upgrade, signIn, quest, change, formation, setDown, setUp };

struct GuildLogData {
    std::string UploadTime;            // date and time
    std::string memberID, memberName;
    GuildLogType logType = GuildLogType::none;
    int exp = 0;                       // what the member earned the guild
    int point = 0, guildLv = 0;        // unused
    FIELDS(UploadTime, memberID, memberName, logType, exp, point, guildLv)
};
using GuildLoggerResponse = GuildDataResponse<List<GuildLogData>>;

struct GuildMergedLogData {            // one day of the log
    ::DateTime DateTime;               // its midnight
    List<GuildLogData> datas;          // earliest first
    int count() const { return datas.count(); }
};
List<GuildMergedLogData> mergedByDay(const List<GuildLogData>& log);  // the latest day first; what has no date is left out

// ---- Quests

struct GuildQuestData {
    int missionID = 0;                 // row of the quest table
    int progress = 0;                  // kills by the guild, of 4
    bool isUnlocked = false, isClaimed = false;  // the reward can be claimed; the player has claimed it
    std::string rewards;               // "item:least:greatest,...": the counts that it may bring
    FIELDS(missionID, progress, isUnlocked, isClaimed, rewards)
};

struct GuildAllQuestData {
    bool canChallenge = false;         // the player has a fight left today
    List<GuildQuestData> missionList;
    std::string currentDate;           // unused
    FIELDS(canChallenge, missionList, currentDate)
};
using GuildQuestResponse = GuildDataResponse<std::optional<GuildAllQuestData>>;
using GuildQuestFightCompleteResponse = BaseResponse;

struct mengInfoData {                  // the guild after a claim
    int level = 0, experience = 0;
    FIELDS(level, experience)
};

struct GuildQuestCompleteResponse : BaseResponse {
    int missionID = 0;
    std::string reward;                // goods
    std::optional<mengInfoData> mengInfo;
    FIELDS_AFTER(BaseResponse, missionID, reward, mengInfo)
};

// ---- Shop, also that of the endless tower

struct GuildShopItemData {             // an offer
    int id = 0;                        // of the offer; a purchase sends it as "shopID"
    std::string name;                  // unused
    int shopID = 0;                    // page: 1 is paid with the first of the shop's two coins, others with the second
    int itemID = 0;
    int rarity = 0;                    // unused
    int currencyID = 0;                // the item that stands for the coin
    int price = 0;                     // of one purchase
    int purchaseType = 0;              // the limit is for 1 a day, 2 a week, 3 a month, 4 ever
    int purchased = 0, limitBuy = 0;   // purchases made, and allowed; 9999: no limit
    int stackSize = 0;                 // items for one purchase
    int requireLevel = 0, DisplayOrder = 0;  // unused
    std::string endTime;               // unused
    FIELDS(id, name, shopID, itemID, rarity, currencyID, price, purchaseType, purchased, limitBuy, stackSize, requireLevel, DisplayOrder,
           endTime)
};

struct GuildShopCoin {                 // what the player has of one of the shop's two coins
    int ID = 0, Num = 0;               // ID: unused, they go by their order
    FIELDS(ID, Num)
};
inline int balance(const List<GuildShopCoin>& currency, int index) { return index < currency.count() ? currency[index].Num : 0; }

struct GuildShopInfoResponse : BaseResponse {
    List<GuildShopItemData> shop;
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, shop, currency)
};

struct GuildShopItemBuyResponse : BaseResponse {
    std::optional<GuildShopItemData> item;  // the offer bought
    List<GuildShopCoin> currency;
    FIELDS_AFTER(BaseResponse, item, currency)
};

std::string GetTotalDamageInfo(double damage);         // from 10^4 on in 万, only from 10^12 on in 亿, from 10^16 on in 京

// ---- The player's guild, as its screens share and change it

struct GuildData {
    int GuildID = 0;
    std::string GuildName, GuildLeaderName;
    int GuildFlagIndex = 0, GuildJoinType = 0, GuildCondition = 0;  // flagID, joinMethod and levelRequire of GuildBaseData
    int GuildLevel = 0, GuildExp = 0;
    std::string GuildNotice, GuildIntroduction;
    int canSignIn = 0;                 // 1: has signed in today
    int playerPosition = 0;            // 1 leader, 2 deputy, 3 member
    int pendingCount = 0;              // applications that wait

    GuildData() = default;
    explicit GuildData(const GuildInfoResponse& reply);
};
