/*
 * Collects what the rules in the code and the tables ask for but no table provides. missingRows
 * fills one Named from four sides: rows that the code asks for by id, the rows that checkTables
 * misses, effects and attributes that nothing carries or gives, and perk attributes that
 * Attributes.h doesn't know. The code is searched as tokens, through namedAt and findInAll, while
 * valuesIn gathers the values of chosen columns. Most finds pass through noteIds and note, which
 * make the key from a kind and an id and keep the place that asks as its value.
 */
#include "tables/MissingRows.h"
#include "config/Table.h"
#include "engine/base/Text.h"
#include "tables/Check.h"
#include <set>

namespace {

using Places = List<std::string>;

// Where rules ask for a row without reading its table. `SD::table.at(ID)` needs no line here.
const Places kWeapons = {"getEquipShenBinAtt(", "hasEquipShenBin(", "haveEquipShenBin(", "getEquipShenBinLv(", "getHasEquipedInBeiBao(",
                         "getHasEquipedInBeiBao(game,", "dicJueDoing.find(", "dicJueDoing.has(", "jueValue(", ".weapon =", ".jue ="};
// A rule that asks for such a row in another way, through a new function or member, goes unnoticed
// until its words stand here.
const struct { const char* table; Places places; } kAskedFor[] = {
    {"shenbing_skillInfo", kWeapons},
    {"zongmen_xinfa", {"hasEquipXinfa(", "getEquipXinFaAtton(", "getEquipXinfaLv(", ".art ="}},
    {"skillbuff", {"addBuff(", "getBuffNum(", ".on =", ".own ="}},
    {"skillInfo", {"AddSkill(", "castSkill(", "sksys->hasSkill("}},
};
const Places kEffects = {"zhuangbeiBuff.has(", "zhuangbeiBuff.get(", "getZhuangBeiAttr(", "effects.has(", ".effect ="};
constexpr int kFirstEffect = 21, kLastEffect = 999;   // the others are plain attributes
const Places kAttributes = {"getAddAttr(", "attrAddDic.get(", ".attribute ="};
constexpr int kFirstTrait = 112, kLastCritical = 2045;  // from the traits of disciples to critical hits by element
// Attributes that rows alone give, and not the rules of a battle. Those of natal swords begin with a 7.
bool isGiven(int attribute) {
    // 112 and 2045 count, 111 and 2046 don't; 70012 does, 80012 doesn't. The bound of 70000 keeps
    // out small ids that also begin with a 7, such as 7 or 7012.
    return (attribute >= kFirstTrait && attribute <= kLastCritical) || (attribute >= 70000 && std::to_string(attribute)[0] == '7');
}
bool givesAttribute(std::string_view table, std::string_view column) {
    return column == "upgradeEffect" || column == "effectType" || column == "attrType" || (table == "npc_buff" && (column == "effect" || column == "effect2"));
}

void noteRows(Named& missing, const List<Source>& sources) {
    std::map<std::string, std::string> reads;          // by table: how the code asks for a row of it
    // The offsets count tokens, with :: as one: behind table come the bracket, the name, the
    // comma, SD, :: and the dictionary. The example yields reads["item"] = "SD::Item_Dic.at(". A
    // registration written in another shape would give a wrong pattern.
    for (const auto& [file, at] : findInAll(sources, "table(")) reads[file[at + 2].text] = "SD::" + file[at + 6].text + ".at(";  // table("item", SD::Item_Dic
    const auto isRead = [&](const std::string& table) {
        // contains comes first because reads[table] would otherwise add an empty pattern for a
        // table that the code doesn't register.
        return reads.contains(table) && std::ranges::any_of(sources, [&](const Source& file) { return !findTokens(file, Source({}, reads[table])).empty(); });
    };
    for (const Table& table : allTables()) {
        if (isRead(table.name)) noteIds(missing, table.name + " row", namedAt(sources, {reads[table.name]}, Callers::No), table.has);
        for (const auto& asked : kAskedFor)
            if (asked.table == table.name) noteIds(missing, table.name + " row", namedAt(sources, asked.places), table.has);
    }
}

Named effectsOf(const List<Source>& sources) {
    // Constants of Attributes.h that begin with E_ count as asked for, even if no rule uses them:
    // E_x = 35 adds effect 35 with its place there.
    Named effects = namedAt(sources, kEffects);
    for (const Source& file : sources)
        for (int at = 0; file.path.ends_with("/Attributes.h") && at < file.count(); ++at)
            if (file[at].text.starts_with("E_") && file.is(at + 1, "=")) effects.emplace(file[at + 2].text, file.place(at));
    return effects;
}

// A perk raises an attribute that battles know.
void notePerkAttributes(Named& missing, const List<Source>& sources) {
    // Takes whatever stands behind a = in Attributes.h; what isn't a whole number is entered as 0.
    std::set<int> known;
    for (const Source& file : sources)
        for (int at = 0; file.path.ends_with("/Attributes.h") && at < file.count(); ++at)
            if (file.is(at, "=")) known.insert(int(text::whole(file[at + 1].text).value_or(0)));
    noteIds(missing, "attribute", valuesIn([](auto, auto column) { return column == "Herosubtype"; }, ""), [&](int id) { return known.contains(id); });
}

void noteCarriers(Named& missing, const List<Source>& sources) {
    std::set<int> effects{242};        // no piece has this one: whoever wears it falls much sooner
    // An entry is an effect and its amount: "35:10,36:5" is cut at the comma, and the part before
    // each colon gives the effects 35 and 36.
    for (const auto& [entry, place] : valuesIn([](const auto&, auto column) { return column == "entries"; }, ","))
        effects.insert(int(text::whole(text::split(entry, ':')[0]).value_or(0)));
    // Ids outside the range pass as if they existed, since they are plain attributes that need no
    // carrier.
    noteIds(missing, "equipment with effect", effectsOf(sources), [&](int id) { return id < kFirstEffect || id > kLastEffect || effects.contains(id); });

    const Named given = valuesIn(givesAttribute, ",");
    noteIds(missing, "row with attribute", namedAt(sources, kAttributes), [&](int id) { return !isGiven(id) || given.contains(std::to_string(id)); });
}

}  // namespace

Named missingRows(const List<Source>& sources) {
    constexpr std::string_view kNamedIn = ", named in ";
    Named missing;
    noteRows(missing, sources);
    // Relies on the wording of checkTables: "A, named in B" is split into the key A and the place
    // B. Whoever changes those words there has to change kNamedIn too.
    for (const std::string& line : checkTables().missing) missing.emplace(line.substr(0, line.find(kNamedIn)), line.substr(line.find(kNamedIn) + kNamedIn.size()));
    noteCarriers(missing, sources);
    notePerkAttributes(missing, sources);
    return missing;
}

Named weaponsOfRules(const List<Source>& sources) { return namedAt(sources, kWeapons); }

void note(Named& missing, const std::string& kind, const Named& named, const std::function<bool(const std::string&)>& exists) {
    for (const auto& [name, place] : named)
        if (!exists(name)) missing.emplace(kind + " " + name, place);
}

void noteIds(Named& missing, const std::string& kind, const Named& named, const std::function<bool(int)>& exists) {
    note(missing, kind, named, [&](const std::string& name) {
        // A name that isn't a whole number, such as a variable, becomes 0 and is passed over like
        // an id below 1, as neither can be looked up.
        const int id = int(text::whole(name).value_or(0));
        return id < 1 || exists(id);
    });
}

Named valuesIn(const std::function<bool(std::string_view, std::string_view)>& wanted, std::string_view signs) {
    Named values;
    for (const Table& table : allTables()) {
        // Spares the visit to every cell of a table that has no wanted column.
        if (std::none_of(table.columns.begin(), table.columns.end(), [&](const std::string& column) { return wanted(table.name, column); })) continue;
        table.visit([&](int id, std::string_view column, const std::string& value) {
            if (!wanted(table.name, column)) return;
            std::string cut = value;
            // All signs become line breaks, so one split is enough. With "," the value 12:5,13:6
            // gives 12:5 and 13:6; with ",:" it would give four parts. With no signs the value
            // stays whole unless it holds line breaks itself.
            for (const char sign : signs) std::replace(cut.begin(), cut.end(), sign, '\n');
            for (const std::string& part : text::split(cut, '\n'))
                if (!part.empty()) values.emplace(part, table.name + " " + std::to_string(id) + ", " + std::string(column));
        });
    }
    return values;
}
