#include "player/check/Words.h"
#include "battle/hero/Attributes.h"
#include "battle/hero/MingZuo.h"
#include "config/C.h"
#include "config/Daily.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "config/Perks.h"
#include "config/PieceWords.h"
#include "config/Refusals.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Story.h"
#include "core/pure/Packed.h"
#include "core/widgets/ItemTips.h"
#include "engine/base/Text.h"
#include "growth/stars/Stars.h"
#include "player/check/ProjectFile.h"
#include "sect/techniques/TechniqueCells.h"
#include <filesystem>
#include <fstream>

namespace {

struct Replaced {
    std::string word, by;              // `by` as it stands in its cell, with a blank on both sides
};

// Texts of the code that keep a replaced word, or as much of them as has it.
constexpr std::string_view kKept[] = {
    "获得生命值,生命值上限,每秒恢复生命值", "血量", "看广告获得2000铜币", "确定花费20000铜币进行招募", "铜币不足", "领的金币", "炼丹材料背包已满",
    "逆流玉蛹将直接进入储物袋", "当前怪物:", "怪物已经都被杀死", "抵御第一波怪物", "产生怪物数", "加速抽卡", "冷却缩减,拾取范围",
};

// The rows of the page's first table: | names | words that never stand for them | ... Its head and the line below are left out.
List<Replaced> glossary() {
    List<Replaced> words;
    std::ifstream page(projectFile("docs/words.md"));
    if (!page) throw Failure("there is no glossary");
    for (std::string line; std::getline(page, line);)
        if (const List<std::string> cells = text::split(line, '|'); cells.count() > 4 && cells[2] != " Never " && cells[2][0] == ' ')
            for (const std::string& word : text::split(cells[2], ' '))
                if (!word.empty()) words.add({word, cells[1]});
    return words;
}

bool doublesPunctuation(std::string_view text) {
    constexpr std::string_view kStops[] = {"，", "。", "、", "；", "："}, kCalls[] = {"！", "？"};
    const auto either = [&](std::string_view first, std::string_view second) { return text.find(std::string(first) + std::string(second)) != text.npos; };
    for (const std::string_view stop : kStops) {
        for (const std::string_view other : kStops)
            if (either(stop, other)) return true;
        for (const std::string_view call : kCalls)
            if (either(stop, call) || either(call, stop)) return true;
    }
    return false;
}

// What the game puts together about an item: its text, and the effect that the text may promise.
void judgeBuiltTexts(List<std::string>& faults) {
    for (const auto& [id, item] : SD::Item_Dic) {
        const std::string words = wordsOf(item, "");
        if (doublesPunctuation(words)) faults.add(item.name + " doubles its punctuation: " + words);
        if (words == item.desc && words.find("便有效用") != words.npos) faults.add(item.name + " promises an effect and doesn't tell it");
    }
}

// "挑战宗门九界秘境1次（金丹期起）": who can't get in yet would look for it in vain. After "或" comes another way.
void judgePassTasks(List<std::string>& faults) {
    for (const auto& [id, task] : SD::PasscardRequestDic) {
        const auto tells = [&](const std::string& word) { return task.desc.find(word) != task.desc.npos; };
        for (const auto& [number, place] : SD::placeDic)
            if (place.realm > 0 && tells(place.name) && !tells("期起") && !tells("或"))
                faults.add("the season pass doesn't say from which realm on its task can be done: " + task.desc);
    }
}

// A percentage of the hit points or the attack is one of what the realm gives: 30% more aren't 30% more of all he has. Goods, and
// fragments that do several things, name no such attribute: there the first words tell.
void judgeShares(List<std::string>& faults) {
    const auto judge = [&](const std::string& name, int attribute, const std::string& words) {
        if ((attribute == AttrType::MaxHP || attribute == AttrType::attack) && words.find("%") != words.npos && words.find("境界") == words.npos)
            faults.add(name + " doesn't say what its percentage counts on: " + words);
    };
    const auto judgeEach = [&](const std::string& name, const std::string& effects, const auto& wordsOf) {
        for (int i = 0; const std::string& effect : text::split(effects, ',')) judge(name, Helper::wholeOf(text::split(effect, ':')[0]), wordsOf(i++));
    };
    for (const auto& [id, row] : SD::mingZuo) judge(row.name, row.type, row.desc);
    for (const auto& [id, row] : SD::benmingfabao) judge(row.name, row.desc.starts_with("攻击提高") ? int(AttrType::attack) : row.upgradeEffect, row.desc);
    for (const auto* shop : {&SD::zldg_shop_dic, &SD::zls_shop_dic})
        for (const auto& [id, good] : *shop) judge(good.name, good.desc.starts_with("攻击提高") ? int(AttrType::attack) : 0, good.desc);
    for (const auto& [id, row] : SD::npc_buff_dic) judge(row.name, row.effect, row.desc);
    for (const auto& [id, row] : SD::entries_Dic) judge(row.name, row.Herosubtype, row.desc);
    for (const auto& [id, row] : SD::zhuangbei_Dic) judgeEach(row.name, row.entries, [&](int i) { return entryText(row, kFirstEffect + i); });
    for (const auto& [id, set] : SD::taozhuang_dic) judgeEach(set.skillName, set.entries, [&](int i) { return text::split(set.des, ';')[i]; });
}

// What a fate, a point or a weapon brings for a win comes on the road alone, and who pays for it reads that.
void judgeWins(List<std::string>& faults) {
    const auto judge = [&](const auto& table) {
        for (const auto& [id, row] : table)
            if ((row.desc.find("胜利") != row.desc.npos || row.desc.find("得胜") != row.desc.npos) && row.desc.find("历练") == row.desc.npos)
                faults.add(row.name + " doesn't say that its wins are those of the road: " + row.desc);
    };
    judge(SD::npc_buff_dic), judge(SD::mingZuo), judge(SD::shenbing_skillInfo_Dic);
}

// A point that only strengthens something else is known by its words: all of them speak of what has to be worn.
void judgeNeeds(List<std::string>& faults) {
    List<std::string> worn = {"爆燃", "符能", "符法", "神兵", "神通", "水系", "雷系", "雷击", "雷龙", "闪电", "剑系暴击", "剑系命中", "剑气", "剑潮", "御剑"};
    for (const auto& [id, art] : SD::zongmen_shentong_dic) worn.add(art.name);
    const auto tellsOfWorn = [&](const std::string& clause) {
        return clause.empty() || std::ranges::any_of(worn, [&](const std::string& word) { return clause.find(word) != clause.npos; });
    };
    for (const auto& [id, point] : SD::mingZuo) {
        std::string clauses = point.desc;
        for (const char* stop : {"，", "；", "。"}) clauses = text::replaced(clauses, stop, "|");
        if (point.needs.empty() && std::ranges::all_of(text::split(clauses, '|'), tellsOfWorn))
            faults.add("the constellation point " + point.name + " doesn't say what it needs: " + point.desc);
        if (point.desc.find("飞剑附") != point.desc.npos) faults.add("the constellation point " + point.name + " doesn't name the sword arts that it serves");
        lackedBy(point);                               // throws when nothing has the name that the point needs
    }
}

// What a point's card tells is among its gifts. One that truly says 雷系必定暴击 also has the words 必定暴击 of other gifts:
// what lies within true words is no fault.
void judgeGifts(List<std::string>& faults) {
    const auto waysToTell = [](Gift gift) { return text::split(nameOf(gift).cards, '|'); };
    for (const auto& [id, point] : SD::mingZuo) {
        const auto tells = [&desc = point.desc](const std::string& words) { return !words.empty() && desc.find(words) != desc.npos; };
        List<std::string> given;                       // what it gives, as far as the card tells it
        for (const auto& [gift, value] : giftsOf(point))
            for (const std::string& words : waysToTell(gift))
                if (tells(words)) given.add(words);
        for (int gift = 1; gift < int(Gift::Count); ++gift)
            for (const std::string& words : waysToTell(Gift(gift)))
                if (tells(words) && std::ranges::none_of(given, [&](const std::string& more) { return more.find(words) != more.npos; }))
                    faults.add("the card of the constellation point " + point.name + " says " + words + ", and it doesn't give " + nameOf(Gift(gift)).name);
        if (point.gives.empty() && !point.type) faults.add("the constellation point " + point.name + " gives nothing");
    }
}

// A mind art that speaks of all abilities of its element names those of them that it doesn't serve: else he pays for nothing.
// Which it serves stands in its column, too.
void judgeMindArts(List<std::string>& faults) {
    for (const auto& [id, row] : SD::zongmen_xinfa_dic) {
        const Technique mindArt(Technique::XinFa, id);
        const List<int> served = Helper::getSplitArray(row.serves);
        const auto tells = [&desc = row.desc](const std::string& words) { return desc.find(words) != desc.npos; };
        const auto names = [&tells](const std::string& ability) { return tells(ability.substr(0, ability.find("·"))); };
        if (served.empty() && std::ranges::any_of(SD::zongmen_shentong_dic.keys(), [&](int id) { return names(SD::zongmen_shentong_dic.at(id).name); }))
            faults.add("the mind art " + row.name + " names divine abilities, and its column serves none");
        if (!tells(C::elementName(mindArt.xi) + "神通")) continue;
        for (const int other : SD::zongmen_shentong_dic.keys()) {
            const Technique ability(Technique::ShenTong, other);
            const bool isLeftOut = !served.empty() && !served.contains(other);
            const bool neverPauses = tells("神通出手加快") && ability.cooldown().empty();
            if (ability.xi == mindArt.xi && (isLeftOut || neverPauses) && !names(ability.name))
                faults.add("the mind art " + row.name + " doesn't say that it does nothing for " + ability.name);
        }
    }
}

// "归雁：飞剑钉入敌阵，……属火系。": which bonuses strengthen a hero's own art is told on his card alone.
void judgeElements(List<std::string>& faults) {
    for (const auto& [id, hero] : SD::hero_Dic) {
        const size_t colon = hero.desc.find("：");
        if (colon == hero.desc.npos) continue;
        for (const auto& [skill, art] : SD::skillInfo_Dic)
            for (int element = XI::JIAN; art.name.starts_with(hero.desc.substr(0, colon)) && element <= XI::LEI; ++element)
                if ((hero.desc.find("属" + C::elementName(element)) != hero.desc.npos) != (art.element() == element))
                    faults.add(hero.name + "'s card and the element of " + art.name + " differ: " + hero.desc);
    }
}

// In a disciple's story she would speak of herself: words about her by name, or around what she says.
void judgeNarration(List<std::string>& faults) {
    for (const auto* table : {&SD::story_dic, &SD::QLstory_dic})
        for (const auto& [id, step] : *table) {
            if (!step.lefthero.empty() || !step.righthero.empty()) continue;
            const size_t said = step.desc.find("“"), end = step.desc.rfind("”");
            const bool about = step.desc.find("%t") != step.desc.npos;
            const bool around = said != step.desc.npos && (said > 0 || end + std::string_view("”").size() < step.desc.size());
            if (about || around) faults.add("story " + std::to_string(id) + " tells of the disciple under her name: its righthero is to be " + std::string(kNarration));
        }
}

using Judge = std::function<void(const std::string& place, const std::string& words)>;

void eachLineOfAssets(const Judge& judge) {
    for (const auto& file : std::filesystem::recursive_directory_iterator(Bundle::assets)) {
        if (file.path().extension() != ".json" && file.path().extension() != ".txt") continue;
        std::ifstream in(file.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) judge(file.path().filename().string() + ":" + std::to_string(++number), line);
    }
}

// Shows `judge` the texts of the code, without those that only the log tells.
void eachTextOf(const List<Source>& sources, const Judge& judge) {
    for (const Source& file : sources) {
        if (file.path.starts_with("engine/")) continue;  // it knows nothing of the game
        for (int at = 0; at < file.count(); at = file.is(at, "Log") && file.is(at + 1, "::") ? file.next(at + 3) : at + 1)
            if (file[at].kind == Source::Kind::Text) judge(file.place(at), file[at].text);
    }
}

}  // namespace

List<std::string> faultsOfWords(const List<Source>& sources) {
    const List<Replaced> words = glossary();
    List<std::string> faults;
    judgeBuiltTexts(faults);
    judgeNarration(faults);
    judgePassTasks(faults);
    judgeShares(faults);
    judgeWins(faults);
    judgeNeeds(faults);
    judgeGifts(faults);
    judgeMindArts(faults);
    judgeElements(faults);
    const auto judge = [&](const std::string& place, const std::string& text) {
        if (doublesPunctuation(text)) faults.add(place + " doubles its punctuation");
        for (const Replaced& one : words)
            if (text.find(one.word) != text.npos) faults.add(place + " says " + one.word + ", which is called" + one.by + "everywhere else");
    };
    eachLineOfAssets(judge);
    const auto judgeCode = [&](const std::string& place, std::string text) {
        for (const std::string_view kept : kKept) text = text::replaced(text, kept, "");
        judge(place, text);
    };
    eachTextOf(sources, judgeCode);
    eachTextOf(Source::readAll(projectFile("tools")), judgeCode);  // what the server says
    return faults;
}
