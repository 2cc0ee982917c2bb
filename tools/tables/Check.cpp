/*
 * Compares the config tables with the forms declared for their columns and with the rules that
 * rows must keep among themselves, and gathers every breach as text so that one run tells of many.
 * Raw cells are cut up by the forms first, which also records which row mentions which; after that
 * the typed rows in SD are walked rule by rule. Both ways set the current place before they test
 * anything, and a reported fault takes its position from there. The lists of faults and of
 * mentions are handed out by separate functions, and the search for unknown columns works on the
 * JSON files alone.
 */
#include "tables/Check.h"
#include "battle/hero/Attributes.h"
#include "config/Bosses.h"
#include "config/C.h"
#include "config/Daily.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "config/Perks.h"
#include "config/Pets.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Spirits.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "config/Table.h"
#include "config/Talisman.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "tables/Forms.h"
#include <fstream>
#include <set>
#include <sstream>

namespace {

using Texts = List<std::string>;

// Rows that the code asks for by ids that it works out or takes from a list of its own. MissingRows finds only those that it spells
// out where it asks; a row that stands here as well does no harm.
const struct { const char *table, *ids; } kNamedByCode[] = {
    {"stage", "1-3 501-506 2601-2606 3011-3015 4000-4009 9998 9999 30325 30326 88001-88004 91000 92000"},
    {"stage_wave", "20000 88101 88102"},
    {"copymap", "1-19 970 2000-2002 3000 3011-3015 88001-88004"},
    {"monsterInfo", "88807 88808 112100102"},
    {"npc_monsterinfo", "88801 88802 88804 88805"},
    {"npcSkill", "1-44 46 47 49 51-60 551 10101-10103 10201-10203 10301-10303 10401-10403 10501-10503 10701-10705"},
    {"entries", "14 15 18"},
    {"skillInfo", "3 7-10 13 16 99 1301 1701 2001 6001 6002 7000 7002 7004-7006 30101 40901 40904-40908 40910 42201 42301 42901 "
                  "50000 50001 88002 401001 401061 403022-403024 1201021"},
    {"shenbing_skillInfo", "207101-207105 207202-207205"},
    {"skillbuff", "1-5 7-39 44-77 100 101 200-219 221 222 1001 2001 2002 4001 5001-5010 43601-43604"},
    {"item", "1 2 6 7 8 81 980 916 917 100000 240101 240102 760001"},
    {"break", "1-81"},
    {"npc", "1-71"},
    {"bigNode", "1000-1035 2000-2035 3000-3035"},
    {"fufa_randreward", "62 631 632 6011 6021-6023"},
    {"eventTable", "9998013 9998016 9999201"},
    {"story", "1400 1500 1600"},
    {"zls_stage", "5100"},
    {"shop", "1-7"},
    {"guildFormationShop", "1-11"},
    {"guildLog", "1-9"},
    {"JsonBuilt", "1 2 7 10 11 16 17 25 37"},
    {"npcwork", "1-10"},
};

// What `value` names in an item that only hands something over.
const struct { int kind; const char* table; } kHandedOver[] = {
    {ItemKind::Weapon, "shenbing_skillInfo"}, {ItemKind::Hero, "hero"}, {ItemKind::Pet, "pet"}, {ItemKind::HeroSkin, "hero"},
    {ItemKind::DivineAbility, "zongmen_shentong"}, {ItemKind::MindArt, "zongmen_xinfa"}, {ItemKind::TalismanArt, "zongmen_fufa"},
};

// One pass over the tables. `tables`, `place` and `cell` are shared by nearly all methods: the
// walks set them and the small testers read them, so a tester called outside a walk reports
// whatever place was set last.
class Check {
public:
    TableFaults faults;
    List<Mention> mentions;            // of forms(); what rows() adds has no place of its own

    // Registers all tables before it checks a single cell, because a cell in one table may name a
    // row of another that comes later in the list.
    void forms() {
        for (const Table& table : allTables()) tables.set(table.name, &table);
        for (const TableForms& forms : tableForms())
            for (const std::string& name : text::split(forms.tables, ' ')) checkForms(*tables.at(name), forms.columns);
    }

    // forms() has to come first: it fills `tables`, which rows() looks things up in, both directly
    // and through field().
    void run() {
        forms();
        road();
        lists();
        draws();
        rows();
    }

private:
    // ---- Forms of the columns: see Forms.h ----

    struct Form {
        // Set by a "!" behind the column's name; an empty cell is then a fault.
        bool required = false;
        Texts fields;      // of an entry
        // group() takes them from the back, so the last one is cut at first. With "," and "|" the
        // cell "1,2|3" becomes "1,2" and "3", and then 1, 2 and 3.
        Texts separators;  // from the innermost
    };

    // `columns` holds descriptions divided by ";", each made of words: the name, the fields of an
    // entry joined by ":", then the separators. "reward! item:n ," would be a required column with
    // entries of an item and a whole number, divided by commas. A name alone asks for nothing but
    // that the column exists, and with "!" that it is filled.
    void checkForms(const Table& table, std::string_view columns) {
        Dict<std::string, Form> forms;
        for (const std::string& column : text::split(columns, ';')) {
            Texts words = text::split(text::trimmed(column), ' ');
            Form form;
            std::string name = words[0];
            form.required = name.back() == '!';
            if (form.required) name.pop_back();
            if (words.count() > 1) form.fields = text::split(words[1], ':');
            for (int i = 2; i < words.count(); ++i) form.separators.add(words[i]);
            // A form for a column that isn't there is a mistake in the forms, not in the data, so
            // it ends the whole check instead of joining the faults.
            if (!table.columns.contains(name)) throw Failure(table.name + " has no column " + name);
            forms.set(name, form);
        }
        // Visits the cells of columns without a form too: the search for a leftover brace applies
        // to them all, and only then are the others let go.
        table.visit([&](int id, std::string_view column, const std::string& value) {
            place = table.name + " " + std::to_string(id) + ", " + std::string(column) + ": ";
            const size_t brace = value.find('{');              // fillInFigures has left it
            // A brace at the very end is no problem: the character behind the last one of a
            // std::string reads as zero, which is no letter. The cast is needed because isalpha is
            // undefined for negative values, which bytes of UTF-8 text can be.
            if (brace != std::string::npos && std::isalpha(static_cast<unsigned char>(value[brace + 1])))
                broken("there is no value " + value.substr(brace, value.find('}', brace) + 1 - brace));
            const Form* form = forms.find(std::string(column));
            if (!form) return;
            cell = {.table = table.name, .column = std::string(column), .id = id};
            // A cell without separators counts as empty when it is "0" or starts with "-". In a
            // list only an empty text does; there "0" is read as an entry and has to fit the
            // fields.
            const bool none = value.empty() || (form->separators.empty() && (value == "0" || value[0] == '-'));  // 0 or -1
            if (none && form->required) broken("is empty");
            if (!none && !form->fields.empty()) group(value, *form, form->separators.count());
        });
    }

    // depth: how many of the separators, from the outermost, are still to cut at.
    void group(const std::string& value, const Form& form, int depth) {
        // All separators are used up, so what is left is a single entry.
        if (depth == 0) return entry(value, form);
        std::string separator = form.separators[depth - 1];
        // Digits behind a separator tell how many parts there must be: ",3" cuts at the comma and
        // wants exactly three. Without digits the count stays 0, which means any number, and the
        // resize below keeps the separator whole.
        const size_t digits = separator.find_first_of("0123456789");
        const int count = digits == std::string::npos ? 0 : std::stoi(separator.substr(digits));
        separator.resize(std::min(digits, separator.size()));

        std::string cut = value;
        // Such a separator is one unit, not a choice of characters. It is swapped for a line break
        // in the value and at the same time in `separator`, so that the lines below can go on with
        // a single char.
        if (separator[0] & 0x80) cut = text::replaced(cut, std::exchange(separator, "\n"), "\n");  // beyond ASCII: several bytes
        const char at = separator[0];
        for (const char other : separator.substr(1)) std::replace(cut.begin(), cut.end(), other, at);  // ":&": either of them
        const Texts parts = text::split(cut, at);
        // A wrong count is reported, but the parts are still checked, so that faults inside them
        // show in the same run.
        if (count && parts.count() != count) broken("needs " + std::to_string(count) + " entries: " + value);
        for (const std::string& part : parts) group(part, form, depth - 1);
    }

    void entry(const std::string& value, const Form& form) {
        // With a single field the value is not cut, so a text may contain colons. Otherwise "12:5"
        // gives one part for each field in turn.
        const Texts parts = form.fields.count() == 1 ? Texts{value} : text::split(value, ':');
        // Holds for the whole entry: in "12:0" the mention of 12 is marked because another part is
        // 0. It is set before the fields are read, since field() copies it into each mention.
        cell.isNothing = parts.contains("0");
        for (int i = 0; i < form.fields.count(); ++i) {
            std::string leaf = form.fields[i];
            const bool optional = leaf.back() == '?';
            if (optional) leaf.pop_back();
            if (i < parts.count()) {
                // A leaf that starts with "&" takes several values in one part: "&item" reads
                // "3&4" as two items, each checked by itself.
                if (leaf[0] != '&') field(parts[i], leaf);
                else for (const std::string& one : text::split(parts[i], '&')) field(one, leaf.substr(1));
            } else if (!optional) {
                // Stops at the first required field that is lacking, so a short entry is told
                // once. The fields before it have been checked by then.
                return broken("\"" + value + "\" is too short");
            }
        }
        if (parts.count() > form.fields.count()) broken("\"" + value + "\" is too long");
    }

    // The leaf says what a value must be: t is any text, f a number, n a whole number, and
    // anything else names one or more tables, divided by "/", of which one must have the row.
    void field(const std::string& value, std::string leaf) {
        if (leaf == "t") return;
        if (leaf == "f") {
            if (!text::number(value)) broken("\"" + value + "\" is no number");
            return;
        }
        // A "~" lets the value be empty or 0. It is taken off only after t and f have been
        // compared, so it works for n and for table names.
        const bool mayBeNone = leaf.back() == '~';
        if (mayBeNone) leaf.pop_back();
        if (mayBeNone && (value.empty() || value == "0")) return;
        const auto id = text::whole(value);
        if (!id) return broken("\"" + value + "\" is no whole number");
        if (leaf == "n") return;
        // The first table that has the row wins and gets the mention. With "item/pet", a number
        // found in both counts as an item.
        for (const std::string& table : text::split(leaf, '/'))
            if (tables.at(table)->has(int(*id))) return mentions.add({cell.table, cell.column, table, cell.id, int(*id), cell.isNothing});
        // `place` ends in ": ", and the last two characters are cut off so that it can close the
        // sentence.
        faults.missing.add(leaf + " row " + value + ", named in " + place.substr(0, place.size() - 2));
    }

    void broken(const std::string& what) { faults.broken.add(place + what); }
    void rule(bool kept, const char* what) {
        if (!kept) broken(what);
    }

    // Walks a table; what the rules find is told with the row.
    template <class Row, class Visit>
    void each(const char* table, const Dict<int, Row>& rows, Visit visit) {
        // The place is set anew before each visit, so rules need to say only what is wrong. Rules
        // that run after the walk must set their own, or they are told with its last row.
        for (const auto& [id, row] : rows) {
            place = std::string(table) + " " + std::to_string(id) + ": ";
            visit(row);
        }
    }
    // An empty cell has 0 entries, so it fails any rule that asks for at least one; "1,2,3" has 3.
    static int parts(const std::string& packed, char at = ',') {
        return packed.empty() ? 0 : text::split(packed, at).count();
    }

    // A perk for one skill must not raise what that skill has no use for.
    void gainsSomething(const entries& perk) {
        const skillConfig* skill = SD::skillInfo_Dic.find(perk.addSkill);
        // Without the skill there is nothing to compare, and this rule stays silent.
        if (!skill) return;
        constexpr int kEveryone = 99;  // targets: the skill pierces all
        // Of the cooldown, which 200 points halve: with such a perk's 10 and the 100 of the quickest constellation.
        constexpr float kLeft = 200.f / (200 + 10 + 100);
        const List<std::string> raised = text::split(perk.upSkill, ',');
        // Compares whole entries, so attribute 1 isn't found in a list that holds only 11.
        const auto raises = [&raised](int attribute) { return raised.contains(std::to_string(attribute)); };
        rule(!raises(AttrType::ammopass) || skill->buttleThroughNum < kEveryone, "its skill pierces everyone as it is");
        // kLeft is 200 / 310, about 0.645. A cooldown of 10 leaves 6.45: a skill that lasts 6
        // passes, one that lasts 7 fails unless canOver is 1.
        rule(!raises(AttrType::cooldown) || skill->canOver == 1 || float(skill->CD) * kLeft >= float(skill->ContinueTime), "its skill lasts longer than the cooldown that is left");
    }

    // The perk that brings a treasure has no levelname, but is its first step.
    static bool followsItsStep(const entries& perk) {
        // One of the perks in `need` must be for the same skill and exactly one step lower. A
        // levelname of 0 is raised to 1 here, so step 2 may follow either 0 or 1, while step 3
        // needs a 2.
        return std::ranges::any_of(Helper::getSplitArray(perk.need), [&perk](int id) {
            const entries* before = SD::entries_Dic.find(id);
            return before && before->addSkill == perk.addSkill && std::max(1, before->levelname) == perk.levelname - 1;
        });
    }

    // ---- The main road grows by small steps ----

    void road() {
        constexpr int kFirst = 21, kLast = 80;         // the stages before are measured for beginners
        // The highest HPAtton of all stages so far, not just of the last one, so a weak stage in
        // between doesn't make the next one look like a wall. This counts on the rows coming in
        // the order of their ids.
        int64_t strongest = 0;
        const auto canSkip = [](int event) { return event == 0 || SD::eventTable_dic.at(event).noskip == 0; };
        each("stage", SD::stage_Dic, [&](const stage& row) {
            if (row.id > kLast) return;
            rule(row.startStory == 0 && canSkip(row.startEvent) && canSkip(row.successEvent), "its talk is told at each try and can't be skipped");
            // Written with whole numbers to avoid rounding: after 1000, 1200 still passes and 1201
            // fails. The products are taken in 64 bits, so that they can't overflow an int.
            rule(row.id < kFirst || 5 * int64_t(row.HPAtton) <= 6 * strongest, "HPAtton is more than a fifth above all stages before: a wall");
            // This looser bound matters for stages 2 to 20; from kFirst on the one above is
            // stricter. Stage 1 has nothing before it to be measured by.
            rule(row.id == 1 || int64_t(row.HPAtton) <= 3 * strongest, "HPAtton is more than three times that of all stages before");
            // Raised only after the rules, or each stage would be compared with itself.
            strongest = std::max(strongest, int64_t(row.HPAtton));
        });
        each("break", SD::break_Dic, [&](const breakInfo& row) {
            const auto worthOf = [](const breakInfo& one) {
                return std::array{double(one.exp), double(one.hp), double(one.CultivationSpeed), one.damage};
            };
            const breakInfo* next = SD::break_Dic.find(row.id + 1);
            // The four values are compared pair by pair, and all of them must stay or grow. One
            // that falls is enough for a fault, even if the others rise. The last realm has no
            // next one and passes.
            rule(!next || std::ranges::equal(worthOf(row), worthOf(*next), std::less_equal()), "the next realm costs less, or gives less");
        });
    }

    // ---- Lists that belong together ----

    // Of values by level none takes back what the one before it gave, be that more or less.
    static bool goesOneWay(const std::string& values, char between = ',') {
        List<double> levels;
        // What is no number counts as 0 and so will often break the order. Equal neighbours are
        // fine: "5,5,8" and "8,5,5" pass, "5,8,7" doesn't.
        for (const std::string& value : text::split(values, between)) levels.add(text::number(value).value_or(0));
        return std::ranges::is_sorted(levels) || std::ranges::is_sorted(levels, std::greater());
    }

    void lists() {
        each("stage", SD::stage_Dic, [&](const stage& row) {
            const stage_wave* last = SD::stage_wave_Dic.find(row.bosswave);
            // Only the first enemy of the wave is compared, as text. A stage without a boss, or
            // whose wave isn't found, has nothing to compare.
            rule(!last || row.bossid == 0 || last->enemyArr[0] == std::to_string(row.bossid), "bosswave brings another than bossid");
        });
        each("skillInfo", SD::skillInfo_Dic, [&](const skillConfig& row) {
            rule(row.desc.find("Y%") == std::string::npos || row.hate > 0, "desc promises damage, and hate is 0");
        });
        each("fufa_fuwen", SD::fufa_fuwen_Dic, [&](const fufa_fuwen& row) {
            const skillConfig* skill = SD::skillInfo_Dic.find(row.isSkill);
            rule(!skill || skill->canOver == 1, "its skill can't overlap its next cast: a longer duration would make it come less often");
        });
        each("zongmen_xinfa", SD::zongmen_xinfa_dic, [&](const zongmen_xinfa& row) {
            rule(goesOneWay(row.upgrade, ':'), "upgrade turns back at a level");
        });
        each("entries", SD::entries_Dic, [&](const entries& row) {
            // More values than picks are allowed, fewer are not: a maxGet of 3 needs at least
            // three in param1.
            if (row.type == PerkKind::RaisesDamage || row.type == PerkKind::RaisesOther)
                rule(parts(row.param1) >= row.maxGet, "param1 needs a value for each of maxGet picks");
            if (row.type == PerkKind::GivesSkill || row.type == PerkKind::ImprovesSkill) rule(row.addSkill > 0, "needs addSkill");
            if (row.type != PerkKind::ImprovesSkill) return;
            // Here the lengths must be equal, unlike above: three attributes in upSkill need three
            // values in param1.
            rule(parts(row.upSkill) == parts(row.param1), "upSkill and param1 differ in length");
            gainsSomething(row);
            if (row.levelname > 1) rule(followsItsStep(row), "needs the step before it");
        });
        each("shenbing_skillInfo", SD::shenbing_skillInfo_Dic, [&](const shenbing_skillInfo& row) {
            rule(row.type >= 1 && row.type <= 3, "type is 1, 2 or 3");
            rule(parts(row.effect1) >= 25, "effect1 needs 25 levels");
            rule(goesOneWay(row.effect1) && goesOneWay(row.effect2), "an effect turns back at a level");
            rule(row.effect2.empty() || parts(row.effect2) >= 25, "effect2 needs 25 levels");
            // One attribute for effect1, and a second one only if there is an effect2.
            rule(parts(row.upgradeEffect) >= 1 + !row.effect2.empty(), "upgradeEffect lacks an attribute");
            // Steps lie between levels, so 25 levels have 24 of them.
            rule(parts(row.lvupcost_1) >= 24, "lvupcost_1 needs 24 steps");
            rule(parts(row.lvupcost_2) >= 4, "lvupcost_2 needs 4 steps");
        });
        each("monsterSkill", SD::monsterSkill_Dic, [&](const monsterSkill& row) {
            rule(row.fhzhp == 0 || float(row.attackRange) > C::DefCameraDistance, "attackRange ends within the view: its owner is hurt before the shield stands, which heals it again");
        });
        each("npcSkill", SD::npcSkill_Dic, [&](const npcSkill& row) {
            rule(row.hates.count() >= 8, "hate needs 8 realms");
        });
        each("gongfa", SD::gongfa_Dic, [&](const gongfa& row) {
            rule(parts(row.cost) >= parts(row.value), "cost is shorter than value");
            rule(goesOneWay(row.cost) && goesOneWay(row.value), "cost or value turns back at a level");
            const shenbing_type* elsewhere = SD::shenbing_type_dic.find(row.type);
            rule(!elsewhere || row.unit.empty() || row.unit == elsewhere->danwei, "unit is not that of shenbing_type");
        });
        each("make", SD::make_Dic, [&](const make& row) {
            // Made anew for each recipe, so two recipes may share an ingredient. insert() tells by
            // `second` whether the id was new.
            std::set<int> ingredients;
            for (const ItemInfo& one : row.item.empty() ? List<ItemInfo>() : Helper::AnalyzeReward(row.item))
                rule(ingredients.insert(one.itemId).second, "item names an ingredient twice");
        });
        each("zhuangbei", SD::zhuangbei_Dic, [&](const zhuangbei& row) {
            const int bands = parts(row.lvLimit);
            // Only the shortest of the three lists matters, since each must reach the number of
            // caps. needMoney is divided by ":", the other two by commas.
            const int least = std::min({parts(row.needMoney, ':'), parts(row.needCaiLiao), parts(row.upgradeLvAttr)});
            rule(least >= bands, "needMoney, needCaiLiao and upgradeLvAttr need a value for each cap of lvLimit");
            // One fewer than the caps: with five of them the lists above need five values, and
            // this one four.
            rule(parts(row.upgradeQualityAttr) >= bands - 1, "upgradeQualityAttr is too short");
        });
        each("taozhuang", SD::taozhuang_dic, [&](const taozhuangConfig& row) {
            rule(parts(row.entries) == 2 || parts(row.entries) == 3, "entries has two or three steps");
            rule(parts(row.des, ';') == parts(row.entries), "des needs a text for each step");
        });
        each("benmingfabao", SD::benmingfabao, [&](const benmingfabao& row) {
            // The rules below are about effects and costs by level, so rows of a higher type are
            // let go before them.
            if (row.type > 5) return;  // it only gives experience
            rule(parts(row.effect) >= 15, "effect needs 15 levels");
            rule(goesOneWay(row.effect), "effect turns back at a level");
            for (const std::string* costs : {&row.lvupcost_1, &row.lvupcost_2, &row.lvupcost_3})
                rule(parts(*costs) >= 14, "each lvupcost needs 14 steps");
            const bool tellsOfTwo = row.info.find("Y二字") != std::string::npos;
            const auto isOfTwo = [](const std::string& name) { return text::length(name) == 2; };
            rule(!tellsOfTwo || std::ranges::all_of(text::split(row.swordname, ','), isOfTwo), "info tells of two characters, not so a swordname");
        });
        each("npc", SD::npc_dic, [&](const npc& row) {
            const int looks = parts(row.npchead);
            rule(looks == parts(row.npcpic) && looks == parts(row.npcPre), "npchead, npcpic, npcPre differ in length");
        });
        each("story", SD::story_dic, [&](const story& row) {
            rule(row.npcnextid.empty() || parts(row.npcnextid, '|') == parts(row.select, '|'),
                 "npcnextid needs a step for each choice of select");
        });
        each("storyResource", SD::storyResource_Dic, [&](const storyResource& row) {
            // Each list is measured against gotoStoryid, and thereby against the others. An empty
            // one or a lone "0" counts as left out.
            for (const std::string* list : {&row.agreeStoryId, &row.avoidStoryId, &row.tasklevel, &row.nextpoint})
                rule(list->empty() || *list == "0" || parts(*list, '|') == parts(row.gotoStoryid, '|'),
                     "its lists with | differ in length");
        });
        // Both shops have rows of the same type, so one rule serves them; the name is passed along
        // to tell them apart in the report.
        for (const auto& [table, goods] : {std::pair("wuyi_shop", &SD::wuyishop_dic), {"year2026_shop", &SD::year2026shop_dic}})
            each(table, *goods, [&](const wuyi_shop& row) { rule(row.type == 1 || row.type == 2 || row.type >= 4, "no shelf shows this type"); });
        each("equipCopy", SD::equipCopy_Dic, [&](const equipCopy& row) {
            rule(parts(row.JingYinDrop, '|') == parts(row.JingYinIds), "JingYinDrop needs a list for each elite");
        });
        each("bmCopy", SD::bmCopy_dic, [&](const bmCopy& row) {
            const int waves = parts(row.monsterwave, '|');
            rule(row.GJHPATTON.empty() || parts(row.GJHPATTON) == waves, "GJHPATTON needs a value for each wave");
            int cards = 0;
            // Goes through all cards once for each layer and counts those whose stage is this
            // layer.
            for (const auto& [id, card] : SD::fbfapai_dic) cards += card.stage == row.id;
            rule(cards >= waves + 2, "fbfapai needs two cards more than the layer has waves");  // so that the last deal still has four
        });
        each("fightSceneData", SD::fightSceneData_Dic, [&](const fightSceneData& row) {
            rule(row.stage_wavas.count() >= 3, "stage_wava needs three phases");
        });
        each("eventStage", SD::eventStageDic, [&](const eventStage& row) {
            std::set<int> kinds;
            for (const int id : Helper::getSplitArray(row.buffs))
                if (const bossBuff* affix = SD::bossBuffDic.find(id))
                    rule(kinds.insert(affix->type).second, "two affixes are of one kind");
        });
    }

    // ---- Draws that must always find something ----

    void draws() {
        each("identifyGailv", SD::identifyGailv_dic, [&](const identifyGailv& row) {
            // The thresholds are running totals: 30, 70, 100 give shares of 30, 40 and 30. An
            // empty list leaves `last` at 0 and so fails the rule for 100. Equal neighbours pass.
            int last = 0;
            for (const auto& outcome : row.gailvList) {
                rule(outcome.gailv >= last, "the thresholds of gailv must rise");
                last = outcome.gailv;
            }
            rule(last == 100, "the last threshold of gailv must be 100");
        });
        each("catchPond", SD::catchPond_dic, [&](const catchPondConfig& row) {
            // Tries the highest roll, since the rolls run from 0 to frequency - 1; a result of 0
            // or less means that no bound took it in.
            rule(row.catchAt(row.frequency - 1) > 0, "the last bound must reach frequency - 1");
        });
        each("qiLingRand", SD::qiLingRandDic, [&](const qiLingRand& row) {
            int64_t shares = 0;
            // The share is what stands before the ":" of an entry. One that isn't a whole number
            // adds 0, so it shows up as a wrong sum.
            for (const std::string& share : text::split(row.gl, ','))
                shares += text::whole(text::split(share, ':')[0]).value_or(0);
            rule(shares == 100, "the shares of gl must add up to 100");
        });

        Dict<int, int> covered;  // by place: the first roll that no band holds
        each("benming_ronglian", SD::benming_ronglian, [&](const benming_ronglian& row) {
            // A reference into `covered`, so that the new bound is kept for the next row of the
            // same place. A place met for the first time starts at 0.
            int& from = covered[row.type];
            rule(row.gl1 == from, "the bands of a place must follow one another from 0");
            // gl2 still belongs to the band: after 0 to 299 the next must start at 300. It moves
            // on even after a fault, so one gap isn't reported again for the rows behind it.
            from = row.gl2 + 1;
        });
        for (const auto& [type, from] : covered) {
            // This walk is not over rows of a table, so each() hasn't set the place.
            place = "benming_ronglian, place " + std::to_string(type) + ": ";
            rule(from >= 1000, "the bands end before 999");
        }

        // Counted over the whole table and judged afterwards. A fault is therefore told with the
        // last row that was walked, though it concerns them all.
        int traits = 0;
        each("npc_buff", SD::npc_buff_dic, [&](const npc_buff& row) { traits += row.type == 1 && row.rate > 0; });
        rule(SD::npc_buff_dic.empty() || traits >= 3, "three traits of type 1 need a weight");  // each disciple draws three
    }

    // ---- Rows that must follow one another, or be there ----

    void rows() {
        // Ids that count up without a gap: most are levels, days or steps that the code works out.
        for (const char* name : {"break", "npc", "fightlvup", "chipTable", "activePointReward", "bmCopy", "equipCopy",
                                 "upGradeExp", "yindao", "qiandao", "qiandao_month", "qiandao2026", "guildExp",
                                 "PassCard", "guide", "JsonTech", "npcwork"}) {
            // Looks for the first id that is missing. If it lies beyond the number of rows, they
            // fill 1 to count exactly. With rows 1, 2 and 4 it stops at 3, which isn't above the
            // count of 3, and row 3 is reported.
            int id = 1;
            while (tables.at(name)->has(id)) ++id;
            place = std::string(name) + " " + std::to_string(id) + ": ";
            rule(id > tables.at(name)->count(), "is not there, but its table runs from 1 without a gap");
        }
        each("stage_wave", SD::stage_wave_Dic, [&](const stage_wave& row) {
            // field() reports a missing monster with the place that each() has just set. Which
            // table it looks in depends on spec.
            field(row.enemyArr[0], row.spec == 4 ? "npc_monsterinfo" : "monsterInfo");
        });
        each("item", SD::Item_Dic, [&](const Item& row) {
            for (const auto& [kind, table] : kHandedOver)
                if (row.type == kind) field(std::to_string(row.value), table);
            // Null for an item of another kind, but also for a pet that doesn't exist; the loop
            // above has reported that one already.
            if (const petRow* pet = row.type == ItemKind::Pet ? SD::pet_Dic.find(row.value) : nullptr)
                rule(row.name == pet->name && row.desc.ends_with(pet->desc), "tells another name or effect than its pet");
            const heroInfo* wearer = row.type == ItemKind::HeroSkin ? SD::hero_Dic.find(row.value) : nullptr;
            rule(!wearer || row.desc.starts_with(wearer->name), "must begin by telling whose clothes these are");
        });
        // Shared by both walks below, so a weapon is caught when it comes twice within one table
        // as well as when both give it.
        std::set<int> given;           // to everybody, in his first days
        // Takes `auto` because the guide and the sign-in have different row types; both have a
        // reward.
        const auto weapons = [&](const auto& row) {
            for (const auto& [item, count] : Helper::AnalyzeReward(row.reward))
                if (const Item* gift = SD::Item_Dic.find(item); gift && gift->type == ItemKind::Weapon)
                    rule(given.insert(item).second, "gives a weapon that everybody gets from the guide or the sign-in already");
        };
        // The guide goes first, so a weapon in both tables is reported at its row of the sign-in.
        each("yindao", SD::yindao_Dic, weapons);
        each("qiandao", SD::qiandao_Dic, weapons);
        for (const auto& [table, ids] : kNamedByCode)
            for (const std::string& range : text::split(ids, ' ')) {
                // A lone id has no "-" and gives one part, which is then both first and last, so
                // the loop runs once. "1-3" runs over 1, 2 and 3.
                const Texts ends = text::split(range, '-');
                for (int id = Helper::wholeOf(ends[0]); id <= Helper::wholeOf(ends.back()); ++id)
                    if (!tables.at(table)->has(id)) faults.missing.add(std::string(table) + " row " + std::to_string(id) + ", named in code");
            }
    }

    // Filled by forms(). It doesn't own the tables: they must outlive the Check.
    Dict<std::string, const Table*> tables;
    std::string place;                 // "table id: " or "table id, column: ", in front of what is told
    Mention cell;                      // the one that forms() reads
};

}  // namespace

// Moves the faults out, since `check` ends here and a member of it would otherwise be copied.
TableFaults checkTables() {
    Check check;
    check.run();
    return std::move(check.faults);
}

// Runs only forms(), so each mention comes with the cell it was read from; rows() would add some
// that carry the last cell read before.
List<Mention> allMentions() {
    Check check;
    check.forms();
    return std::move(check.mentions);
}

// Compares the columns in the JSON files in `folder` with those that each table declares. It reads
// the files itself, because a loaded table would not show what was left out.
List<std::string> unknownColumns(const std::string& folder) {
    Texts unknown;
    for (const Table& table : allTables()) {
        std::ifstream file(folder + "/" + table.name + ".json", std::ios::binary);
        std::ostringstream content;
        content << file.rdbuf();
        const JsonText json = JsonText::parse(content.str(), table.name);
        // Starts with the declared columns and then takes in each unknown one as it is met, so a
        // column that stands in every row is told once, with the first row that has it.
        std::set<std::string, std::less<>> known(table.columns.begin(), table.columns.end());
        // The number told is the row's position in the file, counted from 1, not its id.
        for (int i = 0; i < json.root().count(); ++i)
            json.root()[i].members([&](std::string_view name, JsonNode) {
                if (known.emplace(name).second)
                    unknown.add(table.name + " row " + std::to_string(i + 1) + ": " + std::string(name));
            });
    }
    return unknown;
}
