#pragma once
#include "engine/object/Event.h"
#include "online/web/WebCall.h"

struct GuildInfoRequest;
struct GuildJoinRequest;
struct GuildCreateRequest;
struct GuildEditorRequest;
struct GuildApplyHandleRequest;
struct PlayerData;
struct HttpReply;

// Every call of the game server. A call takes one argument for each "?" of its form, in that order (WebCall.h). What the replies
// mean is read by the functions and records beside this file. What gives or takes goods stands here as a GoodsCall, also when the
// server keeps them. The server knows the fixed values in a form; `ver` is the version for which a call was made.
class MyWebRequest : public Component {
    static constexpr WebRules kGuild{.seconds = 5, .guildHost = true};

public:
    static MyWebRequest& instance();                   // the asker that lives as long as the game
    static std::string GetOpenId();                    // the account id; empty before the first login screen
    static std::string nickname();                     // empty until the channel or the player has given one
    static inline std::string strError;                // why the last failed call failed; later answers leave it
    static inline bool isReached = true;               // the last call was answered
    static inline Event<> backOnline;                  // the first answer after one that failed
    static void noteAnswer(const std::string& path, const HttpReply& reply);  // of any call, good or bad

    // ---- Account and cloud save
    static constexpr WebCall<int> checkVersion{"/TapTap/checkUpdate.php", "curVersion=?", {.onFailure = OnFailure::SaysError}};
    static constexpr WebCall<> serverTime{"/51Boss/serverTime.php", "ver=525"};
    static constexpr GoodsCall<std::string> PostDuiHuanMa{"/DuiHuanMa.php", "openid=@id DUIHUANMA=?"};  // redeem code
    // A day's sign-in: 1 for the first days or 2 for the month, and how many days were signed in so far.
    static constexpr WebCall<int, int> qianDao{"/data/qiandao.php", "openid=@id qianDaoType=? qiandaoNum=? mydateTime=@now"};
    static constexpr WebCall<> GetCloudVersion{"/getSaveinfo.php", "openid=@id", {.onFailure = OnFailure::SaysError}};
    // The server keeps the player once the cave of the same mark has come. uploadSave (state/service) sends both.
    static constexpr WebCall<std::string> PostCloud{
        "/saveinfo.php", "openid=@id name=@name lv=@lv data=@snapshot clientVersion=@version mark=?",
        {.seconds = 80, .onFailure = OnFailure::GivesBody}};
    static constexpr WebCall<std::optional<PlayerData>, std::string> PostDongFuCloud{  // the cave; none: there is none yet
        "/dongfu/saveDongFuinfo.php", "openid=@id name=@name lv=@lv data=? score=0 clientVersion=@version mark=?",
        {.seconds = 80, .onFailure = OnFailure::GivesBody}};
    static constexpr WebCall<> DownCloud{"/loadinfo.php", "openid=@id ver=525", {.seconds = 60, .onFailure = OnFailure::SaysError}};
    static constexpr WebCall<> DownDongFuCloud{"/dongfu/loadDongFuinfo.php", "openid=@id",
                                               {.seconds = 60, .onFailure = OnFailure::SaysError}};
    static constexpr WebCall<std::string, std::string> PostCloud_ZANG{  // one record by itself: its name, and what it holds
        "/saveinfo_ZANGSHUJU.php", "openid=@id whatis=? whatdata=?", {.onFailure = OnFailure::GivesBody}};
    static void SendBaiduRequest(Component& asker);    // tells the player whether the network answers; not used at present
    // Other channels' sign-ins and versions. Nothing asks for them at present.
    static constexpr WebCall<> GetIOSVersion{"/IOS/get_IOSVersion296.php", "openid=@id"};
    static void DouYinOpenID(Component& asker, const std::string& code, WebAction action);  // takes over the account it names
    static constexpr WebCall<std::string> WXOpenID{"/WX/WXOpenId.php", "code=?"};
    static constexpr WebCall<> DouYinAccessToken{"/rank.php", "", {.get = true}};  // the path of a ranking

    // ---- Rankings: endless tower, beast challenge (ST), nine realms (JJ), May-Day, New-Year and dragon boss.
    // infiseconds: the player's time in s; hate: damage; zmid: sect, 0 none; the type of a beast: its copy map.
    static constexpr WebCall<> GetRanks{"/rank.php", "", {.get = true}};
    static constexpr WebCall<> GetMyRank{"/myRank.php", "openid=@id"};
    static constexpr WebCall<> GetYesterDayMyRank{"/YestodayMyRank.php", "openid=@id"};
    static constexpr GoodsCall<> GetYesterDayRankAwards{"/getYestodayAwards.php", "openid=@id"};
    static constexpr WebCall<std::string, int> PostRank{
        "/PostInfo.php", "openid=@id name=? type=1 infiseconds=? shenbingScore=0 lvinfo=@lv chenghao=@title"};

    static constexpr WebCall<int> STGetRanks{"/sutong/ST_rank.php", "type=?"};
    static constexpr WebCall<int> STGetMyRank{"/sutong/ST_myRank.php", "openid=@id type=?"};
    static constexpr WebCall<int> STGetYesterDayMyRank{"/sutong/ST_YestodayMyRank.php", "openid=@id type=?"};
    static constexpr GoodsCall<> STGetYesterDayRankAwards{"/sutong/ST_getYestodayAwards.php", "openid=@id"};  // one a day for all beasts
    static constexpr WebCall<std::string, int, int> STPostRank{
        "/sutong/ST_PostInfo.php", "openid=@id name=? type=? infiseconds=? shenbingScore=0 lvinfo=@lv chenghao=@title"};

    static void JJGetRanks(Component& asker, int zmid, WebAction action);   // of all; of a sect when zmid is above 0
    static void JJGetMyRank(Component& asker, int zmid, WebAction action);
    static constexpr WebCall<int> JJGetYesterDayMyRank{"/jiujie/JJ_YestodayMyRank.php", "openid=@id zmid=?"};
    static constexpr GoodsCall<> JJGetYesterDayRankAwards{"/jiujie/JJ_getYestodayAwards.php", "openid=@id"};
    static constexpr WebCall<std::string, int, double> JJPostRank{
        "/jiujie/JJ_PostInfo.php", "openid=@id name=? zmid=? hate=? shenbingScore=0 lvinfo=@lv chenghao=@title"};

    static constexpr WebCall<> BOSS51GetRanks{"/51Boss/51BOSS_rank.php", ""};
    static constexpr WebCall<> Boss51GetYesterDayMyRank{"/51Boss/51BOSS_YestodayMyRank.php", "openid=@id"};
    static constexpr GoodsCall<> Boss51GetYesterDayRankAwards{"/51Boss/51BOSS_getYestodayAwards.php", "openid=@id"};
    static constexpr WebCall<std::string, double> BOSS51PostRank{
        "/51Boss/51BOSS_PostInfo.php", "openid=@id name=? hate=? shenbingScore=0 lvinfo=@lv ver=525 chenghao=@title"};

    static constexpr WebCall<> year2026GetRanks{"/year2026/year2026_rank.php", ""};
    static constexpr WebCall<> year2026GetYesterDayMyRank{"/year2026/year2026_YestodayMyRank.php", "openid=@id"};
    static constexpr GoodsCall<> year2026GetYesterDayRankAwards{"/year2026/year2026_getYestodayAwards.php", "openid=@id"};
    static constexpr WebCall<std::string, double> year2026PostRank{
        "/year2026/year2026_PostInfo.php", "openid=@id name=? hate=? shenbingScore=0 lvinfo=@lv ver=525 chenghao=@title"};

    static constexpr WebCall<> FuLongGetRanks{"/FuLong/fulong_rank.php", ""};
    static constexpr WebCall<> FuLongGetMyRank{"/FuLong/fulong_myRank.php", "openid=@id"};
    static constexpr WebCall<std::string, int, float> fuLongPostRank{  // only here the damage is a float
        "/FuLong/fulong_PostInfo.php", "openid=@id name=? zmid=? hate=? shenbingScore=0 lvinfo=@lv"};

    // ---- Events. The types of the three calls with "Operator" stand in Events.h; the game sends those that bring or take goods only
    // by the GoodsCalls below each. jifen: experience of the pass.
    static constexpr WebCall<int, int> passCardOperator{"/passCard/passCard.php", "type=? openid=@id jifen=?"};
    static constexpr GoodsCall<int, int> passCardAddExp{"/passCard/passCard.php", "type=2 openid=@id jifen=? task=?"};
    static constexpr GoodsCall<> passCardClaim{"/passCard/passCard.php", "type=3 openid=@id jifen=0"};
    static constexpr WebCall<int, int> year2026Operator{"/year2026/year2026.php", "type=? openid=@id fightstage=? ver=602"};
    static constexpr GoodsCall<> year2026SignIn{"/year2026/year2026.php", "type=2 openid=@id fightstage=0 ver=602"};
    static constexpr GoodsCall<int> year2026StageCleared{"/year2026/year2026.php", "type=3 openid=@id fightstage=? ver=602"};
    static constexpr WebCall<int, int, int, int, int, int> shiJianOperator{  // type, pos, level, score, isWin, whichRank
        "/ShiJian/shiJian.php",
        "type=? openid=@id pos=? level=? score=? isWin=? lv=@lv nickname=@name chenghao=@title whichRank=? ver=543"};
    static constexpr GoodsCall<int, int, int, int, int> shiJianFought{       // pos, level, score, isWin, how long it took
        "/ShiJian/shiJian.php",
        "type=2 openid=@id pos=? level=? score=? isWin=? lv=@lv nickname=@name chenghao=@title whichRank=0 ver=543 ms=?"};
    static constexpr GoodsCall<int, int> shiJianBuy{                         // offer, count
        "/ShiJian/shiJian.php",
        "type=6 openid=@id pos=? level=? score=0 isWin=0 lv=@lv nickname=@name chenghao=@title whichRank=0 ver=543"};
    static constexpr WebCall<> getHuoDongStart{"/51Boss/51BOSS_HuoDongStart.php", ""};  // which events are open
    static constexpr WebCall<> getCopy{"/copy/copyInfo.php", "openid=@id"};           // read by readPoints
    static constexpr GoodsCall<> payEssence{"/copy/costJitui.php", "openid=@id"};     // essence for a layer that was won in a dungeon
    static GoodsRequest costJiTui();                                                  // the same, and counts for the season pass at once
    static constexpr WebCall<> get51BOSSINFO{"/51Boss/51BOSS_INFO.php", "openid=@id"};
    static constexpr WebCall<> get51BOSSBuyLimit{"/51Boss/51BOSS_BUYLimit.php", "openid=@id"};
    static constexpr GoodsCall<int, int> post51BOSSBuy{"/51Boss/51BOSS_BUY.php", "openid=@id shopId=? count=?"};
    static constexpr GoodsCall<int, int> postYear2026Buy{"/year2026/year2026_BUY.php", "openid=@id shopId=? count=?"};

private:
    static constexpr const char* kMain = "/XianMeng/Api/api_xianmeng_main.php";
    static constexpr const char* kMember = "/XianMeng/Api/api_xianmeng_member.php";
    static constexpr const char* kDaily = "/XianMeng/Api/api_xianmeng_dailyreward.php";
    static constexpr const char* kLog = "/XianMeng/Api/api_xianmeng_log.php";
    static constexpr const char* kMission = "/XianMeng/Api/api_xianmeng_mission.php";
    static constexpr const char* kShop = "/XianMeng/Api/api_xianmeng_shop.php";
    static constexpr const char* kArena = "/XianMeng/Api/api_xianmeng_arena.php";
    static constexpr const char* kTower = "/WujinTower/api_tower_shop.php";
    static constexpr const char* kZls = "/ZLS/Api/api_zls.php";

public:
    // ---- Guild: guilds and membership
    static constexpr WebCall<int> GetAllGuildInfo{kMain, "type=recommend openid=@id recommendNum=6 level=?", kGuild};
    static constexpr WebCall<std::string> GuildFindByName{kMain, "type=search openid=@id keyword=?", kGuild};
    static constexpr GoodsCall<GuildCreateRequest> GuildCreate{kMain, "*", kGuild};
    static constexpr WebCall<GuildEditorRequest> GuildEditorInfo{kMain, "type=update_settings openid=@id *", kGuild};
    static constexpr WebCall<int, std::string> GuildMemberTransfer{
        kMain, "type=transfer_leader openid=@id xianmengID=? targetOpenID=?", kGuild};
    static constexpr WebCall<int> GuildDissolve{kMain, "type=dissolve openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<GuildInfoRequest> GetGuildInfo{kMember, "*", kGuild};
    static constexpr WebCall<GuildJoinRequest> GuildJoin{kMember, "*", kGuild};
    static constexpr WebCall<> GuildUpdatePlayerOnline{kMember, "type=heartbeat openid=@id userName=@name", kGuild};
    static constexpr WebCall<int> GetGuildMemberInfo{kMember, "type=get_list xianmengID=?", kGuild};
    static constexpr WebCall<int> GetGuildAppliesInfo{kMember, "type=pending_list openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<GuildApplyHandleRequest> GuildApplyHandle{kMember, "*", kGuild};
    static constexpr WebCall<int> GuildMemberExit{kMember, "type=exit openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<int, std::string> GuildMemberKick{
        kMember, "type=kick openid=@id xianmengID=? targetOpenID=?", kGuild};
    static constexpr WebCall<int, std::string> GuildMemberAppoint{
        kMember, "type=appoint_elder openid=@id xianmengID=? targetOpenID=?", kGuild};
    static constexpr WebCall<int, std::string> GuildMemberDemote{
        kMember, "type=demote_elder openid=@id xianmengID=? targetOpenID=?", kGuild};

    // ---- Guild: sign-in, donation, log, quests, shop
    static constexpr GoodsCall<int> GuildSign{kDaily, "type=claim openid=@id xianmengLevel=1 xianmengID=?", kGuild};
    static constexpr WebCall<int> GetGuildDonateInfo{kDaily, "type=isDonate openid=@id xianmengID=?", kGuild};
    static constexpr GoodsCall<int> GuildDonate{kDaily, "type=donation openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<int> GetGuildLoggerInfo{kLog, "type=get_logs openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<int> GetGuildQuestInfo{kMission, "type=get_mission_info openid=@id xianmengID=?", kGuild};
    static constexpr GoodsCall<int, int> GetGuildQuestComplete{  // only after a won fight
        kMission, "type=complete_mission openid=@id xianmengID=? missionID=? isSuccess=true", kGuild};
    static constexpr GoodsCall<int, int> GetGuildQuestCompleteReward{
        kMission, "type=get_mission_reward openid=@id xianmengID=? missionID=?", kGuild};
    static constexpr WebCall<int> GetGuildShopInfo{kShop, "type=get_shop_items openid=@id xianmengID=?", kGuild};
    static constexpr GoodsCall<int, int, int> BuyGuildShopItem{  // guild, offer, purchases
        kShop, "type=buy_item openid=@id xianmengID=? shopID=? quantity=?", kGuild};

    // ---- Guild hunt
    static constexpr WebCall<int> GetActiveStartStatus{kArena, "type=get_main_info openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<int> GetGuildAcitveAllStageInfo{kArena, "type=get_fate_list_New openid=@id xianmengID=?", kGuild};
    static constexpr WebCall<int, int> GuildActiveUnlockFormationSlot{  // paid once without a Deal: an open slot is refused
        kArena, "type=open_buff_slot openid=@id xianmengID=? slotNumber=?", kGuild};
    static constexpr WebCall<int, std::string> GuildActiveUpdateFormation{  // the slots as JSON
        kArena, "type=set_buff_slots_batch openid=@id xianmengID=? buffSummary=?", kGuild};
    static constexpr WebCall<int, int> GetGuildActiveStageRankInfo{
        kArena, "type=get_fate_damage_rank openid=@id xianmengID=? fateID=?", kGuild};
    static constexpr WebCall<int> GetGuildActiveMyGuildAllRankInfo{
        kArena, "type=get_guild_fate_damages openid=@id xianmengID=?", kGuild};
    static constexpr GoodsCall<int, std::string, std::string> challengeFate{
        kArena, "type=challenge_fate openid=@id fateID=? damage=? formationBonus=?", kGuild};
    // The same; buffInfo is what GetBuffInfo() (GuildHunt.h) makes of the formations.
    static GoodsRequest UploadGuildActiveStageDamageInfo(int fateId, double damage, const std::string& buffInfo);
    static constexpr GoodsCall<std::string> GuildActiveGetReward{kArena, "type=claim_rewards openid=@id roundID=?", kGuild};

    // ---- Endless tower: points shop and draws
    static constexpr WebCall<> GetInfiShopInfo{kTower, "type=get_shop_items openid=@id", kGuild};
    static constexpr WebCall<> GetInfiJiFenInfo{kTower, "type=get_user_currency openid=@id", kGuild};
    static constexpr GoodsCall<> GetInfiGachaInfo{kTower, "type=do_gacha openid=@id poolID=1", kGuild};
    static constexpr GoodsCall<> GetInfiGachaTenInfo{kTower, "type=do_gacha_ten openid=@id poolID=1", kGuild};
    static constexpr GoodsCall<std::string> GetInfiJiFenFromServer{  // the day's points, encrypted: TowerCryptoHelper
        kTower, "type=claim_daily_points openid=@id amount=?", kGuild};
    static constexpr GoodsCall<int, int> BuyInfiShopItem{  // the server knows this one by a doubled slash
        "//WujinTower/api_tower_shop.php", "type=buy_item openid=@id shopID=? quantity=?", kGuild};

    // ---- Endless map
    static constexpr WebCall<> get_zls_pass_level{kZls, "type=get_pass_level openid=@id"};
    static constexpr GoodsCall<> zls_claim_reward{kZls, "type=claim_reward openid=@id"};
    static constexpr GoodsCall<int> add_zls_points{kZls, "points=? type=add_points openid=@id"};
    static constexpr WebCall<int> zls_wujing_upload_record{kZls, "waves=? type=upload_record openid=@id name=@anyName"};
    static constexpr WebCall<> zls_get_ranking{kZls, "type=get_ranking openid=@id"};
};
