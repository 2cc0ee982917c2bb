/*
 * Compares the figures that game texts write out with the constants behind them. differingFigures
 * joins the files under assets/tables and assets/templates into one list of lines, then goes
 * through kTold. For each row numberAfter reads the figure from the named file, and figuresIn
 * collects the figures that stand where the words have their #. They are compared as doubles,
 * after the row's unit has scaled the text's side. A row that finds no figure in the code, or no
 * text, is reported too, so that a reworded text or a renamed constant doesn't quietly drop out of
 * the check.
 */
#include "tables/Figures.h"
#include "engine/base/Text.h"
#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

// Texts whose figure no {value} can name, as it is a constant in the code or stands in another file: # stands for it, also in
// Chinese numerals.

namespace {

// The code's figure stands behind the first `before` in the file, and is `unit` times the text's: 60 for seconds told as minutes,
// 2 for points of cooldown told as percent.
const struct { const char *words, *file, *before; double unit = 1; } kTold[] = {
    {"点修为，每日限#枚", "src/growth/alchemy/Pills.cpp", "kDailyLimit = "},
    {R"(\n#　可查看详情)", "src/sect/disciples/Life.h", "kFavourForDetails = "},
    {R"(\n#　可邀她入洞府)", "src/sect/disciples/Life.h", "kFavourToInvite = "},
    {R"(\n#　她会答应搬来)", "src/sect/disciples/Life.h", "kFavourToMoveIn = "},
    {R"(\n#　可并肩出战)", "src/sect/disciples/Life.cpp", "AttrType::ATTR_133)) / 100) * "},
    {"可为弟子逆天改命，每次#枚", "src/sect/disciples/Life.h", "kFatePrice = "},
    {"必出一件黄品装备，#%成玄品", "src/equipment/Draws.cpp", "kLuckyPercent = "},
    {"必出一件玄品装备，#%成地品", "src/equipment/Draws.cpp", "kLuckyPercent = "},
    {"身怀#铜钱", "src/sect/SectRules.h", "kCopperInHand = "},
    {"花费#铜钱，从三位候选", "src/cave/screens/Residents.cpp", "{Currency::Copper, "},
    {"每次签到另得金铃×#", "tools/server/Events.cpp", "kBells = "},
    {"总分每#分得1枚试剑令", "tools/server/Events.cpp", "kScoreOfAToken = "},
    {"可得活跃点，每#点升一级", "tools/server/Events.cpp", "kLevelExp = "},
    {"三、每#积分升一级", "tools/server/EndlessMap.cpp", "kLevelPoints = "},
    {"攻击便更强，满#分钟战斗结束", "src/modes/challenges/GrowingBosses.cpp", "kLongest = "},
    {"每次耗#无尽积分", "tools/server/Tower.cpp", "kDrawPrice = "},
    {"单场每造成600亿伤害得1枚无尽瓦片，每日至多#枚", "src/modes/copy/CopyMapRules.cpp", "kTilesADay = "},
    {"无尽瓦片·日限#", "src/state/Counters.cpp", "kMostADay = "},
    {"挑战 · 体力#", "src/state/service/StageRules.h", "kBattleCost = "},
    {"每次 · 体力#", "src/state/service/StageRules.h", "kBattleCost = "},
    {"在奖励中领可得#", "src/events/OfflineRewards.h", "kCopper = "},
    {"地宫的体力每#小时恢复1点", "src/config/C.h", "zldg_TILI_CD = ", 3600},
    {"源初精粹每#分钟恢复1点", "tools/server/Copies.cpp", "kSecondsForCopyPoint = ", 60},
    {"源初精粹 -#", "src/modes/dungeon/Dungeon.h", "kEssence = "},
    {"源初精粹 X#", "src/modes/dungeon/Dungeon.h", "kEssence = "},
    {"每一波至多#秒", "src/modes/defence/benmingCopyManager.cpp", "kWorkingTime = "},
    {"#分钟内点开主界面的“联机”", "src/online/coop/GameModels.h", "kSeatKept = ", 60},
    {"最多输入#个字符", "tools/server/Guild.cpp", "kLongestIntroduction = "},
    {"名称一至#字", "tools/server/Guild.cpp", "kLongestName = "},
    {"铜钱与灵石，最高#级", "src/crafts/swords/SwordRules.h", "kTopLevel = "},
    {"经验满后可突破，从#项属性", "src/growth/cultivation/InnerView.h", "kNodeChoices = "},
    {"每脉至多#窍", "src/growth/cultivation/InnerView.h", "kBranchNodes = "},
    {"倍率越高，每#窍为一大窍", "src/growth/cultivation/neiGuanPanel.cpp", "kMilestone = "},
    {"每日可用瓦片加速#次", "src/growth/cultivation/InnerView.cpp", "kSpeedUpsADay = "},
    {"每日#点幻境体力", "src/state/EventRecord.cpp", "todays(record.tili, record.lastTiliTick, "},
    {"广告扩容 +#", "src/state/service/Adverts.cpp", "cailiaoPackNum += "},
    {"二、每清一处战场得#分", "src/modes/rooms/EndlessMap.cpp", "const int cleared = "},
    {"斩妖王得#分", "src/modes/rooms/EndlessMap.cpp", "boss = result.isWin ? "},
    {"每期#天，期满等级重置", "assets/server/calendar.json", R"("name": "登天路", "first": 0, "days": )"},
    {"挑战幻影只在获胜时扣除#点", "src/modes/challenges/IllusionRules.h", "copy < kFirstLord ? "},
    {"其间出手加快#%", "src/battle/hero/charStatusHooks.cpp", "E_KillMinBoss_addReduceCD)) addAttr(AttrType::cooldown, ", 2},
    {"气血每秒另回复#点", "src/battle/flow/FightCtrlTick.cpp", "E_Taozhuang_WaterEffect)) more += "},
    {"残阳镖的伤害提高Y%；它们自历练第#关起", "assets/tables/entries.json", R"("need": "2105,12", "stage": )"},
    {"地火劫的伤害提高Y%；它们自历练第#关起", "assets/tables/entries.json", R"("need": "3605,10", "stage": )"},
    {"出手加快可叠至#层", "src/battle/hero/charStatusHooks.cpp", "E_kill200_AddReduceCD2) ? "},
};

// A file that can't be opened gives an empty string and no error. For a row of kTold this ends as
// "the code has no such figure", so a moved source file shows up just as a renamed constant does.
std::string contentOf(const std::filesystem::path& path) {
    std::ostringstream content;
    content << std::ifstream(path, std::ios::binary).rdbuf();
    return content.str();
}

// The number that follows these words, or a product of two.
std::optional<double> numberAfter(const std::string& code, const std::string& before) {
    // Only the first match counts: the same words added higher up in the file would take over the
    // row. The search is for exact bytes, so spaces matter too.
    const size_t at = code.find(before);
    std::smatch found;
    const std::string rest = at == std::string::npos ? "" : code.substr(at + before.size(), 40);
    // The ^ ties the figure to the end of `before`. For "kLimit = other + 5" nothing matches, and
    // the caller gets an empty optional instead of 5.
    if (!std::regex_search(rest, found, std::regex(R"(^([0-9'.]+)(?: \* ([0-9'.]+))?)"))) return {};
    // Digit separators have to go before the conversion: 1'500 becomes 1500. With a lone figure
    // the second group is empty, and value_or(1) stands in as its factor; "5 * 60" gives 300.
    const auto number = [](std::string digits) { return std::erase(digits, '\''), text::number(digits).value_or(1); };
    return number(found[1]) * number(found[2]);
}

// 130, 二十, 三十五, 两万
double figureOf(const std::string& words) {
    if (const auto plain = text::number(words)) return *plain;
    static const Dict<std::string, int> kDigits{{"一", 1}, {"二", 2}, {"两", 2}, {"三", 3}, {"四", 4}, {"五", 5}, {"六", 6}, {"七", 7}, {"八", 8}, {"九", 9}};
    static const Dict<std::string, int> kSteps{{"十", 10}, {"百", 100}, {"千", 1000}};
    // `digit` waits for the step sign behind it: 三十五 keeps 3, adds 3 * 10, keeps 5 and ends at 35.
    // A step with no digit before it counts once, so 十二 is 12.
    int sum = 0, digit = 0;
    // Each of these signs takes three bytes in UTF-8, hence the steps of three.
    for (size_t at = 0; at + 3 <= words.size(); at += 3) {
        const std::string sign = words.substr(at, 3);
        // 万 multiplies the whole sum so far and not just the last digit: 三十五万 is (30 + 5) * 10000
        // = 350000.
        if (sign == "万") sum = (sum + digit) * 10000, digit = 0;
        else if (const int step = kSteps.get(sign, 0)) sum += std::max(digit, 1) * step, digit = 0;
        else digit = kDigits.at(sign);
    }
    return sum + digit;
}

// What stands for # wherever a line says these words.
List<double> figuresIn(const List<std::string>& lines, const std::string& words) {
    const size_t hole = words.find('#');
    const std::string before = words.substr(0, hole), after = words.substr(hole + 1);
    // The longer half is looked for as plain text first, so that the slow regex runs only on lines
    // that can match. With # at either end of the words one half is empty, and a search for that
    // would let every line through.
    const std::string& longer = before.size() > after.size() ? before : after;
    // The words are text and not a pattern, so signs such as the + of "广告扩容 +#" need a backslash.
    // So does the backslash itself: the \n in kTold is two characters, as JSON writes a line
    // break.
    const auto literal = [](const std::string& part) { return std::regex_replace(part, std::regex(R"([.+*?()\[\]\\])"), R"(\$&)"); };
    // std::regex works on single bytes here. A bracket class of numerals would match parts of a
    // sign, while the alternatives keep each one whole.
    const std::regex said(literal(before) + "([0-9.]+|(?:一|二|两|三|四|五|六|七|八|九|十|百|千|万)+)" + literal(after));
    List<double> figures;
    for (const std::string& line : lines)
        if (line.find(longer) != std::string::npos)
            for (std::sregex_iterator at(line.begin(), line.end(), said), end; at != end; ++at) figures.add(figureOf((*at)[1]));
    return figures;
}

}  // namespace

List<std::string> differingFigures(const std::string& project) {
    // The directory iterator below throws if a folder isn't there, so `project` has to be the root
    // that holds both asset folders.
    std::string texts;
    for (const char* folder : {"/assets/tables", "/assets/templates"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(project + folder))
            if (file.is_regular_file()) texts += contentOf(file.path());
    const List<std::string> lines = text::split(texts, '\n');
    List<std::string> found;
    for (const auto& [words, file, before, unit] : kTold) {
        // Ends with `before`, so that the figure added further down reads on as in the code:
        // "kBells = 3: a text says 2".
        const std::string place = std::string("\"") + words + "\" and " + file + ", " + before;
        const auto rule = numberAfter(contentOf(project + "/" + file), before);
        const List<double> told = figuresIn(lines, words);
        if (!rule) found.add(place + ": the code has no such figure");
        if (told.empty()) found.add(place + ": no text says this");
        // With a unit of 60, a code figure of 300 fits a text that says 5. Without a rule the
        // lambda matches nothing, so the next line reads *rule only when there is one. Just the
        // first differing figure of a row is reported; more may appear once that one agrees.
        const auto other = std::ranges::find_if(told, [&, unit = unit](double figure) { return rule && figure * unit != *rule; });
        if (other != told.end()) found.add(place + text::plain(*rule) + ": a text says " + text::plain(*other));
    }
    return found;
}
