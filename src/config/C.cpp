/*
 * Turns small numbers such as a post, room, realm, level or quality into names, colours, costs and
 * limits. Many lookups cut a packed constant with entry() and take one piece; others go by the
 * player's level in playerFacts or by an art's quality in the SD tables. The settings start as a
 * local address and empty texts, and readSettings overwrites those that its JSON names, so it
 * belongs before their first use.
 */
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/PlayerFacts.h"
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/pure/TowerCryptoHelper.h"
#include "engine/base/Text.h"
#include "engine/data/Json.h"
#include <unistd.h>

namespace C {

// The literals join into one text, so the comma that ends a line separates names too: without it
// 攻击范围 and 冷却缩减 would become one, and each later attribute would move down a number.
const char* const attName =
    "获得生命值,生命值上限,每秒恢复生命值,攻击,伤害减免,暴击率,移动速度,弹道数量,弹道穿透,弹道速度,弹道持续时间,击退效果,攻击范围,"
    "冷却缩减,拾取范围,铜钱获取几率,经验获取几率,满血暴击,防护罩,升级加攻击力,开始选卡,升级重选词条,挂机时间,恢复体力速度,加速抽卡,"
    "图鉴,疗层数,词条槽,免刷新";
const char* const attName2 = "初始能量,每次击杀增加能量,每秒增加能量,大招持续时间增加,铜钱掉落几率";

const char* const GAME_YINGSI =
    "欢迎踏入仙途！\n\n"
    "一、进度留在这台设备上。存档、邮件、排行与仙盟都由本机的游戏服务器保管，不会传到别处。\n"
    "二、账号是随机生成的编号，昵称由您自取。\n"
    "三、删除游戏，存档仍会留下；它所在的文件夹写在“云存档”里。\n"
    "四、广告只在您点击后播放，不看也能走完主线。\n"
    "五、未满十八周岁，请由监护人陪同阅读，并合理安排游戏时间。\n\n"
    "点击“同意”，即表示您已阅读并接受以上内容。";

// The port lies between 18080 and 28079; user id 1000 gets 19080.
std::string WEB_URL_ROOT = "http://127.0.0.1:" + std::to_string(18080 + getuid() % 10000);  // each user of the machine has his own
std::string GUILD_URL_HOST, PROBE_URL;
std::string APPID_CSJ, SLOTID_CSJ;

void readSettings(std::string_view json, std::string_view where) {
    const JsonText text = JsonText::parse(json, where);
    const auto set = [&](const char* name, std::string& value) {
        if (const JsonNode given = text.root().find(name)) value = given.text();
    };
    set("server", WEB_URL_ROOT);
    set("guildServer", GUILD_URL_HOST);
    set("probe", PROBE_URL);
    set("advertApp", APPID_CSJ);
    set("advertSlot", SLOTID_CSJ);
    set("towerKey", TowerCryptoHelper::KeyText);
}

// Counts from 0, so callers whose numbers start at 1 subtract 1 first. The list is split anew at
// each call.
static std::string entry(std::string_view list, int i, char at = ',') { return text::split(list, at)[i]; }

// No subtraction here, as posts start at 0: post 0 costs 0, post 2 costs 900.
int getNeedShengWang(int zw) { return Helper::wholeOf(entry("0,600,900,1500,5000,10000", zw)); }
int getLianGongFangSpeed(int lv) { return Helper::wholeOf(entry("1,2,3,6,12,24", lv - 1)); }
std::string getLianGongFang(int lv) { return entry("宗门广场,宗门居所,宗门洞府,灵谷洞府,峰顶洞府,入云仙山", lv - 1); }
std::string getZhiWei(int zw) {
    return entry("外门弟子,内门弟子,真传弟子,长老,大长老,太上长老,太上长老,太上长老", zw - 1);
}
std::string getJinJIeName(int jiejie) { return entry("练气,筑基,金丹,元婴,化神,合体,大乘,飞升", jiejie - 1); }

std::string elementName(int xi) {
    constexpr const char* kNames[] = {"剑系", "水系", "火系", "木系", "雷系", "器系"};
    // The range is tested before the array is read: 1 gives 剑系, 6 gives 器系, while 0 or 7 falls
    // through to 通用.
    return xi >= 1 && xi <= int(std::size(kNames)) ? kNames[xi - 1] : xi == 100 ? "神识" : "通用";
}

std::string getXinFaShuLianDu(int lv) {
    return entry("乍练,娴熟,通晓,小成,灵动,精通,大成,圆满,觉醒,化境,大道", lv - 1);
}

int getZhuangBeiHuangNumberByQuality(ZhuangBeiQuality zbqu) {
    switch (zbqu) {
        case ZhuangBeiQuality::Xuan: return 3;
        case ZhuangBeiQuality::Di: return 9;
        case ZhuangBeiQuality::Tian: return 27;
        default: return 1;  // stages drop none above Tian
    }
}

std::string getColor(std::string_view txt, std::string_view strCOLOR) { return Helper::getColorName(txt, strCOLOR); }
std::string getFontSize(std::string_view txt, int fontSize) {
    return "<size=" + std::to_string(fontSize) + ">" + std::string(txt) + "</size>";
}
std::string getNiTianColor(int quality, std::string_view txt) {
    return getColor(txt, quality == 2 ? "#6776e4" : quality == 3 ? "#f4842a" : "#585858");
}
std::string getQualityColor(ZhuangBeiQuality quality, std::string_view txt, std::string_view defColor) {
    switch (quality) {
        case ZhuangBeiQuality::Xuan: return getColor(txt, "#6BE526");
        case ZhuangBeiQuality::Di: return getColor(txt, "#2D26E5");
        case ZhuangBeiQuality::Tian: return getColor(txt, "#E526E4");
        case ZhuangBeiQuality::Po: return getColor(txt, "#E5C426");
        case ZhuangBeiQuality::Jue: return getColor(txt, "#E53026");
        case ZhuangBeiQuality::chuanqi: return getColor(txt, "#E5A5A1");
        // Huang ends up here, so the caller chooses the colour of the lowest quality.
        default: return getColor(txt, defColor);
    }
}

std::string getDanYaoDrop() {
    // Split at "|" because each piece has ":" inside; band 0 gives "55101:5:10". The last two
    // pieces are equal, which keeps the list at one piece for each of eight bands.
    return entry("55101:5:10|55102:3:5|55103:2:4|55104:2:4|55105:1:4|55106:1:4|55107:1:4|55107:1:4",
                 realmBand(playerFacts.lv()), '|');
}

int getZhuangBeiMaxGetNumberByLV() {
    return Helper::wholeOf(entry("20,60,100,140,180,220,260,300", realmBand(playerFacts.lv())));
}

int getCurExpShenTong(int id) { return playerFacts.shenTongExp(id); }

// Quality 2 needs 17142 * 5 = 85710, quality 3 needs 188562, any other 17142. The level plays no
// part in the amount.
static int needExp(int quality) { return 17142 * (quality == 2 ? 5 : quality == 3 ? 11 : 1); }  // a level's seconds in the slowest training room
int getNeedExpShenTong(int id, int lv) { return lv > 7 ? 0 : needExp(SD::zongmen_shentong_dic.at(id).quality); }
int getNeedExpXinFa(int id, int lv) { return lv > 7 ? 0 : needExp(SD::zongmen_xinfa_dic.at(id).quality); }

int getZhuangBeiCailiao(int id) {
    switch (SD::zhuangbei_Dic.at(id).Position) {
        case 2: return 1001;
        case 3: return 1002;
        case 4: return 1004;
        default: return 1000;
    }
}

}  // namespace C
