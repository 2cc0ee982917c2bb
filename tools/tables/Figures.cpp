/*
 * Finds figures that texts write out although a {value} has to supply them. writtenFigures goes
 * through the rules of kSpoken; for each, textsOf loads one column of one JSON table by row id,
 * and a regex picks out the figures. Where a rule names a second table, the text of the same id
 * there decides: a figure that it contains as well is let through. Each find becomes one line with
 * its table, row, column and text.
 */
#include "tables/Figures.h"
#include "engine/data/Json.h"
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

namespace {

using Texts = std::map<int, std::string>;  // by row

// What a column's texts never write out; a column comes here once values hold all its figures. With `sameAs`, they may if that
// table's row of the same id does, and others don't count.
const struct { const char *table, *column, *figure, *sameAs = "", *sameColumn = ""; } kSpoken[] = {
    {"make", "desc", "[0-9]+"},
    {"item", "desc", "[0-9]+", "benmingfabao", "desc"},
    {"techTree", "desc", "[0-9]+"},
    {"requst", "desc", "[0-9]+"},
    {"PasscardRequest", "desc", "[0-9]+"},
    {"zongmen_requst", "desc", "[0-9]+"},
    {"juqingreward", "desc", "[0-9]+"},
    {"yindao", "dec", "[0-9]+"},
    {"guide", "desc", "[0-9]+"},
    {"taozhuang", "des", "(伤害|攻击|气血上限|移动速度)提高[0-9]+"},
    {"shenbing_skillInfo", "desc", "后的[0-9]+"},
    {"fufa_fuwen", "desc", "[0-9]+"},
    {"fufa_fuwen", "AdjacentEffectDesc1", R"([0-9]+|增(?!\{))"},  // nor say "more" without a {value}
    {"fufa_fuwen", "AdjacentEffectDesc2", R"([0-9]+|增(?!\{))"},
};

Texts textsOf(const std::string& folder, const std::string& table, const char* column) {
    std::ifstream file(folder + "/" + table + ".json", std::ios::binary);
    std::ostringstream content;
    content << file.rdbuf();
    const JsonText json = JsonText::parse(content.str(), table);
    Texts texts;
    for (int i = 0; i < json.root().count(); ++i) {
        // The id may be spelled id or Id. A row without the column is left out, and of rows that
        // share an id the last one stays.
        const JsonNode row = json.root()[i], words = row.find(column), id = row.find("id") ? row.find("id") : row.find("Id");
        if (words) texts[int(id.whole())] = words.text();
    }
    return texts;
}

}  // namespace

List<std::string> writtenFigures(const std::string& folder) {
    List<std::string> found;
    for (const auto& [table, column, figure, sameAs, sameColumn] : kSpoken) {
        // Placeholders are matched as well, so that the search passes over the digits inside them;
        // the loop then drops matches that begin with '{'. In "{v1} and 20" only 20 is reported.
        const std::regex written(std::string(R"(\{[^}]*\}|)") + figure);
        // `sameAs` is never null but "" by default, so *sameAs is zero for a rule without a second
        // table, and nothing is loaded.
        const Texts others = *sameAs ? textsOf(folder, sameAs, sameColumn) : Texts();
        for (const auto& [id, words] : textsOf(folder, table, column)) {
            const auto other = others.find(id);
            if (*sameAs && other == others.end()) continue;
            for (std::sregex_iterator at(words.begin(), words.end(), written), end; at != end; ++at)
                if (at->str()[0] != '{' && (!*sameAs || other->second.find(at->str()) == std::string::npos))
                    found.add(std::string(table) + " " + std::to_string(id) + ", " + column + ": " + at->str() + " in \"" + words + "\"");
        }
    }
    return found;
}
