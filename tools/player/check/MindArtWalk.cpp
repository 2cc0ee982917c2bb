#include "battle/flow/FightCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/Sect.h"
#include "core/pure/Packed.h"
#include "player/check/Arena.h"
#include "player/check/Walk.h"
#include "sect/techniques/Techniques.h"

// The walk over mind arts: at its top level each makes a divine ability of its element do more. One that strengthens a
// cast, or promises more swords, flames or bolts, serves every ability that its row names.

namespace {

constexpr int kDivineSense = 100;      // the element of arts that do nothing in battle
// Arts that the arena can't try: they wait for equipment, weapons or treasures, for a boss or thousands of hits, guard the hero, draw an
// ability as the battle begins, which the arena takes from him, or only make swords fly faster (41109), which their damage doesn't tell.
constexpr int kNotTried[] = {41603, 41604, 41605, 41606, 41607, 41303, 41306, 41109, 41305, 41505, 41904};

bool says(const std::string& text, std::string_view words) { return text.find(words) != text.npos; }

// The abilities that an art serves. One that serves none alone (0) is tried with its whole element, beside the arts that it needs.
// Abilities that want a hero whom nobody has hit are left out.
List<int> abilitiesFor(const zongmen_xinfa& art) {
    const List<int> served = Helper::getSplitArray(art.serves);
    List<int> abilities;
    for (const auto& [id, row] : SD::zongmen_shentong_dic)
        if ((served.empty() || served.contains(0) ? row.xi == art.xi : served.contains(id)) && !says(row.desc, "未受伤")) abilities.add(id);
    return abilities;
}

// Whether the text of an art promises something for every ability that it serves.
bool promisesEach(const std::string& text) {
    for (const char* words : {"神通出手时", "Y剑", "剑数增加", "火弹增加", "Y道雷"})
        if (says(text, words)) return true;
    return false;
}

// What an ability does beside these mind arts, with `buffs` ("id,id") on the hero and all monsters.
List<double> workWith(int ability, const std::string& buffs, const List<int>& arts) {
    constexpr int kStacks = 10;
    constexpr float kLonger = 20;      // s
    game.addShenshi = 1000;            // divine sense, which some arts go by
    game.zongMenData.dicXinFa.clear();
    game.zongMenData.dicEquipXinFa.clear();
    for (const int art : arts) game.zongMenData.dicXinFa[art] = Technique::kTopLevel, game.zongMenData.dicEquipXinFa[art] = 1;
    return workIn([&](Arena& arena) {
        arena.hero().sksys->AddSkill(ability);
        for (const int buff : Helper::getSplitArray(buffs)) {
            const auto lay = [&](BuffManager& unit) { for (int i = 0; i < kStacks; ++i) unit.addBuff(buff, 1, kLonger, {}, {}); };
            lay(*arena.hero().buffManager);
            for (const Ref<Object>& monster : game.fightCtrl->findScreenRangMonter(1000)) lay(monster->need<BuffManager>());
        }
    });
}

// Whether an art changes what an ability does beside the arts that it needs.
bool serves(const zongmen_xinfa& art, int ability, const std::string& buffs) {
    static std::map<std::tuple<int, std::string, List<int>>, List<double>> without;
    List<int> worn = Technique(Technique::XinFa, art.id).needs;
    List<double>& before = without[{ability, buffs, worn}];
    if (before.empty()) before = workWith(ability, buffs, worn);
    worn.add(art.id);
    return differ(workWith(ability, buffs, worn), before);
}

// Tries each ability without buffs and, as some arts work only on the buffs that they speak of, with those.
void tryMindArt(const std::string& id) {
    const zongmen_xinfa& art = SD::zongmen_xinfa_dic.at(number(id));
    std::string idle;
    for (const int ability : abilitiesFor(art)) {
        if (!serves(art, ability, "") && !serves(art, ability, art.buff)) idle += " " + SD::zongmen_shentong_dic.at(ability).name;
        else if (!promisesEach(art.desc)) return;
    }
    if (!idle.empty()) throw Failure("does nothing for" + idle);
}

Ids allMindArts() {
    List<int> ids = SD::zongmen_xinfa_dic.keys();
    std::erase_if(ids, [](int id) {
        return number(SD::zongmen_xinfa_dic.at(id).xi) == kDivineSense || std::ranges::find(kNotTried, id) != std::end(kNotTried);
    });
    return idsOf(ids);
}

const Walks walks{{"mindArt", allMindArts, tryMindArt}};

}  // namespace
