#include "player/check/Missing.h"
#include "battle/monster_skills/MonsterSkill.h"
#include "battle/skills/Roster.h"
#include "config/Skills.h"
#include "core/Bundle.h"
#include "engine/base/Text.h"
#include "engine/draw/Pixels.h"
#include "engine/object/Templates.h"
#include "engine/sound/Sound.h"
#include <filesystem>
#include <fstream>

namespace {

using Places = List<std::string>;

// Calls and fields that take such a name, as namedAt reads them. It goes by the names of functions alone: a number among what it finds is
// for another function of that name, and doesn't count.
const Places kTemplates = {"Templates::make("};
const Places kScenes = {"Scene::open(", "GoToSceneByName("};
const Places kSounds = {"PlayUISound(", "playUISound(", "PlayerBgAudioSource(", "PlayOtherSound(", "Sound::length(", "audioMy->clip ="};
const Places kMessages = {"->send(", ".send(", "sendUp("};
const Places kClasses = {"ClassInfo::named("};

// The token behind each place in the code that reads like the pattern.
Named after(const List<Source>& sources, std::string_view pattern) {
    const Source tokens({}, pattern);
    Named found;
    for (const Source& file : sources)
        for (const int at : findTokens(file, tokens)) found.emplace(file[at + tokens.count()].text, file.place(at));
    return found;
}

void noteTemplates(Named& missing, const List<Source>& sources) {
    const Named screens = screensOf(sources), scenes = namedAt(sources, kScenes);
    const auto has = [](const std::string& name) { return Templates::has(name); };
    note(missing, "screen", screens, has);
    note(missing, "scene", scenes, has);
    const auto isTold = [&](const std::string& name) { return screens.contains(name) || scenes.contains(name); };  // by the two lines above
    note(missing, "template", namedAt(sources, kTemplates), [&](const std::string& name) { return has(name) || isTold(name) || text::number(name); });

    // fuwen_shapePre names a picture.
    const auto namesTemplates = [](std::string_view, std::string_view column) { return column == "pre" || (column.ends_with("Pre") && column != "fuwen_shapePre"); };
    note(missing, "template", valuesIn(namesTemplates, ",|"), [&](const std::string& name) { return has(name) || has(name + "_1"); });  // or NAME_1, NAME_2 ...
}

// A picture without a drawing of its own gets a stand-in by rule. That is right for names with a ":", which are put together, and for
// the heads of heroes.
void noteIcons(Named& missing) {
    note(missing, "drawing", valuesIn([](auto, auto column) { return column == "icon"; }, ","), [](const std::string& name) {
        const std::string picture = name.ends_with('_') ? name + "1" : name;           // the first of several
        return name.find(':') != name.npos || name.starts_with("img_hero_head_") || !Art::byRule(picture);
    });
}

Named soundsInTemplates() {
    Named sounds;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Bundle::assets + "/templates")) {
        if (file.path().extension() != ".txt") continue;
        std::ifstream in(file.path());
        for (std::string word; in >> word;)
            if ((word.starts_with("sound=") || word.starts_with("clip=") || word.starts_with("music=")) && !word.ends_with('=') && !word.ends_with("\"\""))
                sounds.emplace(text::replaced(word.substr(word.find('=') + 1), "\"", ""), file.path().filename());
    }
    return sounds;
}

// All values of one column.
Named fromRows(std::string_view wantedTable, std::string_view wantedColumn) {
    return valuesIn([=](std::string_view table, std::string_view column) { return table == wantedTable && column == wantedColumn; }, "");
}

void noteScripts(Named& missing) {
    noteIds(missing, "script for skill", skillsToLearn(), hasScript);
    noteIds(missing, "script for monster skill", fromRows("monsterSkill", "id"),
            [](int id) { return MonsterRoster::find(id) || SD::monsterSkill_Dic.at(id).skillPre.empty(); });
    for (const int id : Roster::ids())
        if (!SD::skillInfo_Dic.has(id)) missing.emplace("skillInfo row " + std::to_string(id), "the roster");
    for (const int id : MonsterRoster::ids())
        if (!SD::monsterSkill_Dic.has(id)) missing.emplace("monsterSkill row " + std::to_string(id), "the roster");
}

// Each skill that has a script must be brought by a perk, an art, a rune, a fusion or a rule, else no player ever sees it.
void noteSkillsThatNothingBrings(Named& missing, const List<Source>& sources) {
    Named brought{{"111", "spare"}, {"40904", "spare"}};  // kept, though no table brings them to a player
    const auto fuses = [](std::string_view table, std::string_view column) { return table == "entries" && column == "hcinfo"; };
    for (Named more : {skillsToLearn(), valuesIn(fuses, ","), namedAt(sources, {"AddSkill(", "castSkill(", "fabaoExSkill(", "skillInfo_Dic.at("})})
        brought.merge(more);
    Named scripts;
    for (const int id : Roster::ids()) scripts.emplace(std::to_string(id), "the roster");
    noteIds(missing, "perk, art, rune or rule that brings skill", scripts, [&](int id) { return brought.contains(std::to_string(id)); });
}

void noteHooks(Named& missing, const List<Source>& sources) {
    for (const auto& [file, at] : findInAll(sources, "Hook<")) {                   // Hook<void()> name{"name"}; in core/widgets/Features.h
        const Source::Token& name = file[file.until(at, "{") + 1];
        if (name.kind == Source::Kind::Text && after(sources, "features." + name.text + " =").empty()) missing.emplace("hook " + name.text, file.place(at));
    }
}

}  // namespace

Named screensOf(const List<Source>& sources) { return namedAt(sources, {"openScreen("}); }

Named skillsToLearn() {
    Named skills = fromRows("entries", "addSkill");
    skills.merge(fromRows("zongmen_shentong", "skillid"));
    skills.merge(fromRows("fufa_fuwen", "isSkill"));
    return skills;
}

Named missingThings(const List<Source>& sources) {
    Named missing = missingRows(sources);
    noteTemplates(missing, sources);
    noteIcons(missing);
    noteScripts(missing);
    noteSkillsThatNothingBrings(missing, sources);
    noteHooks(missing, sources);
    const List<std::string> sounds = Audio::names();
    for (const Named& named : {namedAt(sources, kSounds), soundsInTemplates()})
        note(missing, "sound", named, [&](const std::string& name) { return sounds.contains(name) || name == "none"; });
    const Named heard = after(sources, "on(");
    note(missing, "receiver of", namedAt(sources, kMessages), [&](const std::string& name) { return heard.contains(name) || text::number(name); });
    note(missing, "class", namedAt(sources, kClasses), [](const std::string& name) { return ClassInfo::named(name); });
    return missing;
}
