#pragma once
#include "engine/base/Basics.h"

enum class ZhuangBeiQuality { Huang = 1, Xuan, Di, Tian, Po, Jue, chuanqi };  // quality of equipment

// Constants, and the names and numbers that go by post in the sect (zw), realm, level or quality.
namespace C {

constexpr int maxNumberMonsterOn = 300;  // ordinary monsters alive at once
constexpr int ROLEID = 1000000;          // unused
constexpr int EVENT_COOLDOWN_DAY = 35, QUERY_MERRY_COOLDOWN_DAY = 155, MERRY_LIVE_COOLDOWN_DAY = 186;  // unused
constexpr Colour COLOR_NOMAL = kWhite;   // unused
constexpr Colour COLOR_DOUBLE{1, 0, 0, 1};  // unused
constexpr float BLOCK_BY_OTHER_MONSTER_TIMES = 1;          // s a monster stands when another is in its way
constexpr float CHECK_BOLOCK_BY_OTHER_MONSTER_TIMES = 1.5f;  // s between looks for one
constexpr int DONGFU_MAX_NUM = 4;        // residents up to whom home recruits; the market in the cave goes by its beds

// Bundles: groups of templates that are loaded together.
constexpr const char* AB_DATA = "assets/data";
constexpr const char* AB_UI_HOME = "assets/ui/home";
constexpr const char* AB_UI_SELECTHERO = "assets/ui/selecthero";
constexpr const char* AB_UI_ICON = "assets/ui/icon";
constexpr const char* AB_UI_FIGHT = "assets/ui/fight";
constexpr const char* AB_UI_PREFAD = "assets/ui/prefad";
constexpr const char* AB_MONSTER = "assets/monster";
constexpr const char* AB_FIGHTMAP = "assets/fightmap";
constexpr const char* AB_SKILL = "assets/skill";
constexpr const char* AB_BULLET = "assets/bullet";
constexpr const char* AB_JUQING = "assets/juqing";         // dialogues
constexpr const char* AB_STORY = "assets/sotry_1";
constexpr const char* AB_MINGZUO = "assets/ui/mingzuo";    // constellations
constexpr const char* AB_FUFA = "assets/fufa";             // talismans
constexpr const char* AB_DONGFU = "assets/ab_dongfu";      // cave
constexpr const char* AB_SHIYAOCUN = "assets/ab_shiyaocun";  // story board

constexpr double hero_damage_min_cd = 0.1f;  // s between two hits on the hero; 0.1f is a trace above 0.1, so 100 ms are too few
constexpr double hero4_100bei_cd = 5;        // s without damage until hero 4 heals a hundredfold
extern const char* const attName;            // attributes 1 to 29, joined by ","
extern const char* const attName2;           // unused
constexpr int isHengPing = 1;                // landscape; unused
constexpr int LOADADERROR = 1, PLAYADERROR = 2;  // why an advert failed; unused
constexpr bool startCSJ = true, startYLH = false;  // unused
constexpr float chouka_CD = 7200;            // s between free draws
constexpr float zldg_TILI_CD = 18000;        // s for a point of the room dungeon's stamina
constexpr float newCopy_JITUI_CD = 360;      // unused
constexpr float MonsterRepelDistance = 0.8f;  // knock-back, units
constexpr float DefCameraDistance = 7;       // half the height that a battle shows, units
extern const char* const GAME_YINGSI;        // privacy text
constexpr int START_OPENING_1 = 9998;        // stage of the opening scene
constexpr int FRESH_ENTRIE_PERFECT_RATE = 70;  // percent chance that an offer of perks gets one that improves a skill

// Settings, read at the start.
extern std::string WEB_URL_ROOT;             // the game server, without a "/" at the end
extern std::string GUILD_URL_HOST;           // the server of guilds and of the tower's shop; empty: the same host
extern std::string PROBE_URL;                // a page that answers whenever there is a network
extern std::string APPID_CSJ, SLOTID_CSJ;    // of the advert service
// {"server": ..., "guildServer": ..., "probe": ..., "advertApp": ..., "advertSlot": ..., "towerKey": ...}
// What is missing stays as it is.
void readSettings(std::string_view json, std::string_view where);

int getNeedShengWang(int zw);                // reputation that post 0 to 5 costs
int getLianGongFangSpeed(int lv);            // practice a second in training room 1 to 6
std::string getLianGongFang(int lv);         // the room's name
std::string getZhiWei(int zw);               // name of a post; the lowest is 1 here, and from 6 on all are the same
std::string getJinJIeName(int jiejie);       // name of realm 1 to 8
std::string elementName(int xi);             // "火系" for element 3; 100 is "神识"
std::string getXinFaShuLianDu(int lv);       // name of an art's level 1 to 11; training ends at 8
int getZhuangBeiHuangNumberByQuality(ZhuangBeiQuality zbqu);  // what a dropped piece counts towards the day's limit

std::string getColor(std::string_view txt, std::string_view strCOLOR);
std::string getFontSize(std::string_view txt, int fontSize);
std::string getNiTianColor(int quality, std::string_view txt);  // disciple traits
std::string getQualityColor(ZhuangBeiQuality quality, std::string_view txt, std::string_view defColor);

// By the player's level, the sect's record and the tables.
std::string getDanYaoDrop();                 // the pills of every tenth stage, "item:least:greatest"
int getZhuangBeiMaxGetNumberByLV();          // equipment that may drop in a day, in pieces of the lowest quality
int getCurExpShenTong(int id);               // experience of a divine ability
int getNeedExpShenTong(int id, int lv);      // from that level to the next; 0 above level 7
int getNeedExpXinFa(int id, int lv);
int getZhuangBeiCailiao(int id);             // unused

}  // namespace C
