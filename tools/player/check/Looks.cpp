#include "player/check/Looks.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/figure/Cast.h"
#include "engine/object/Templates.h"
#include "state/service/StageRules.h"
#include "story/board/Model.h"
#include "story/board/Syntax.h"

namespace {

constexpr std::string_view kPerson = "img_npc_pic_";   // pictures of people begin so

// The name of a monster's drawing. Its colours don't count: another coat makes no other boss.
std::string lookOf(const monsterInfo& monster) {
    Object* made = Templates::make(text::split(monster.monsterPre, ',')[0]);
    if (!made) return {};
    const Figure* figure = made->getBelow<Figure>();
    const std::string look = figure ? figure->figure : "";
    made->destroy();
    return look;
}

void lookAtBosses(List<std::string>& faults) {
    std::map<std::string, std::string> names;          // by looks
    for (const auto& [id, stage] : SD::stage_Dic) {
        const monsterInfo* boss = id <= kLastStage ? SD::monster_Dic.find(stage.bossid) : nullptr;
        if (!boss) continue;
        const auto [known, fresh] = names.emplace(lookOf(*boss), boss->name);
        if (!fresh && known->second != boss->name) faults.add(boss->name + " looks like " + known->second + ": " + known->first);
    }
}

// A price shows its currency by the small picture alone, so no two may share one. Fragments and divine abilities do, but are no price.
void lookAtCurrencies(List<std::string>& faults) {
    std::map<std::string, std::string> names;          // by pictures
    for (const auto& [id, item] : SD::Item_Dic) {
        if (item.type == ItemKind::SwordFragment || item.type == ItemKind::DivineAbility || !item.dropIcon.starts_with("img_item_small_")) continue;
        const auto [known, fresh] = names.emplace(art::firstName(item.dropIcon), item.name);
        if (!fresh) faults.add(item.name + " has the picture of " + known->second + ": " + item.dropIcon);
    }
}

// The drawings of women, by what follows kPerson: people whose name says that they are women must have one of these.
const List<std::string> kWomen = {"9", "arraythief", "boatwoman", "crone", "farmwife", "goldring", "granny", "innwife", "planter", "vixen", "willow"};

void lookAtWoman(const std::string& name, const std::string& picture, List<std::string>& faults) {
    const auto isNamed = [&](const char* word) { return syntax::has(name, word); };
    if (!picture.starts_with(kPerson) || std::ranges::none_of(List<const char*>{"娘", "女", "婆", "婶", "妪"}, isNamed)) return;
    if (!kWomen.contains(picture.substr(kPerson.size()))) faults.add(name + " is drawn as " + picture + ": draw a woman, or add her to kWomen (Looks.cpp)");
}

// Whoever speaks keeps his face.
void lookAtSpeakers(List<std::string>& faults) {
    std::map<std::string, std::string> faces;          // by names
    for (const auto* table : {&SD::story_dic, &SD::QLstory_dic})
        for (const auto& [id, step] : *table)
            for (const std::string& speaker : {step.lefthero, step.righthero}) {
                const List<std::string> parts = text::split(speaker, ':');  // picture, name, whether it is dimmed
                if (parts.count() < 3 || parts[1].empty()) continue;
                lookAtWoman(parts[1], parts[0], faults);
                const std::string& face = faces.emplace(parts[1], parts[0]).first->second;
                if (face != parts[0]) faults.add("story " + std::to_string(id) + " shows " + parts[1] + " as " + parts[0] + ", others as " + face);
            }
}

// A story board's things: each drawing suits those whose name holds one of its words.
constexpr std::string_view kThing = "board_prop_";
const std::map<std::string, List<std::string>> kSuits = {
    {"bell", {"钟"}}, {"fire", {"火"}}, {"gate", {"门"}}, {"heart", {"心"}}, {"herb", {"草"}}, {"lamp", {"灯"}}, {"leaves", {"叶"}},
    {"pit", {"土", "地"}}, {"pool", {"湖"}}, {"roots", {"槐"}}, {"shrine", {"像"}}, {"soil", {"土", "地"}}, {"stele", {"碑", "石盘"}},
    {"stool", {"凳"}}, {"well", {"井", "泉"}},
    {"rock", {"石", "泉眼"}}};          // a rock lies on the spring

void lookAtThings(const chara& who, List<std::string>& faults) {
    for (int i = 0; i < syntax::split(who.img, "，").count(); ++i) {
        const placedNpcRecord thing{&who, i};
        const std::string picture = thing.img(), name = thing.name();
        lookAtWoman(name, picture, faults);
        if (!picture.starts_with(kThing)) continue;
        const auto words = kSuits.find(picture.substr(kThing.size()));
        const auto isNamed = [&](const std::string& word) { return syntax::has(name, word); };
        if (words != kSuits.end() && std::ranges::any_of(words->second, isNamed)) continue;
        faults.add(name + " on a story board is drawn as " + picture + ": draw what it is, or add its word to kSuits (Looks.cpp)");
    }
}

// There is a figure for that person.
bool isCast(const std::string& person) {
    const figures::Cast& cast = figures::Cast::all();
    return cast.lists(person) || cast.lists("npc_" + person);
}

}  // namespace

List<std::string> faultsOfLooks() {
    List<std::string> faults;
    lookAtBosses(faults);
    lookAtCurrencies(faults);
    lookAtSpeakers(faults);
    std::set<std::string> people;
    for (const auto& [id, map] : Model::mapConfigDic) {
        const BoardScript script = BoardScript::loadFromAB_Dialog(id);
        for (const auto& [number, line] : script.sentenceDic) people.insert(line.img);
        for (const auto& [number, who] : script.charaDic) {
            for (const std::string& picture : syntax::split(who.img, "，")) people.insert(picture);  // one for each case
            lookAtThings(who, faults);
        }
    }
    for (const std::string& picture : people) {
        if (!picture.starts_with(kPerson)) continue;
        // A portrait and its head are both drawn for this person, or both borrowed from another (icons/same.txt).
        const std::string head = text::replaced(picture, "npc_pic", "npc_head");
        if ((art::firstName(picture) == picture) != (art::firstName(head) == head)) faults.add(picture + " and " + head + " are not one person");
        if (!isCast(picture.substr(kPerson.size()))) faults.add("nobody is cast as " + picture);
    }
    return faults;
}
