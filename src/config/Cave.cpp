/*
 * Fills the cave's tables from JSON and unpacks their packed columns into lists and dictionaries.
 * entriesOf() does the cutting; pairsOf and setOf shape its result, and distinct() adds a check
 * for repeated ids. The Init methods run these through parsed() with the column's name, and
 * caveTables() joins each table with its reader and, where it has one, its Init.
 */
#include "config/Cave.h"
#include "config/Table.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

Dict<int, ResourceDongFu> SD::ResourceDic;
Dict<int, BuiltDongFu> SD::BuiltDic;
Dict<int, techTree> SD::techTreeDic;
Dict<int, TechDongFu> SD::TechDic;
Dict<int, OfferDongFu> SD::OfferDic;
Dict<int, merChant> SD::merChantDic;
Dict<int, guide> SD::guideDic;
Dict<int, fishs> SD::fisheDic;
Dict<int, rods> SD::robDic;
Dict<int, fishPool> SD::fishPoolDic;
Dict<int, plant> SD::plantDic;
Dict<int, merchantAssignments> SD::merchantAssignmentsDic;
Dict<int, npcwork> SD::npcworkDic;
Dict<int, fishQuest> SD::fishQuestDic;

// Cuts at "," and then at ":", so "5:2,7:1" becomes {5, 2} and {7, 1}. An empty column returns
// early with no entries, before wholeOf could meet an empty text.
static List<List<int>> entriesOf(std::string_view packed) {
    List<List<int>> entries;
    if (packed.empty()) return entries;
    for (const std::string& entry : text::split(packed, ',')) {
        entries.add({});
        for (const std::string& part : text::split(entry, ':')) entries.back().add(Helper::wholeOf(part));
    }
    return entries;
}

Dict<int, int> pairsOf(std::string_view packed) {
    Dict<int, int> pairs;
    for (const List<int>& entry : entriesOf(packed))
        if (!pairs.has(entry[0])) pairs.set(entry[0], entry[1]);
    return pairs;
}

// Each id once, with the value 1.
static Dict<int, int> setOf(std::string_view packed) {
    Dict<int, int> ids;
    // Only the first part counts: "5" and "5:3" both give 5 the value 1.
    for (const List<int>& entry : entriesOf(packed)) ids.set(entry[0], 1);
    return ids;
}

// For columns in which an id that stands there twice is a fault. Those of work levels may repeat one.
template <auto read>
static Dict<int, int> distinct(std::string_view packed) {
    Dict<int, int> ids = read(packed);
    // A repeated id shrinks the dictionary but not the list: "5:1,5:2" gives one id for two
    // entries and throws.
    if (ids.count() < entriesOf(packed).count()) throw Failure("an id stands there twice");
    return ids;
}

// The comma alone tells the two forms of `speed` apart, so a yard needs at least two pairs; a
// single one would be taken for farmland's number.
void BuiltDongFu::Init() {
    MaterialDic = parsed("Material", Material, distinct<pairsOf>);
    allowDic = parsed("allow", allow, distinct<setOf>);
    // A yard has pairs, "item:count,item:count"; farmland one number.
    if (speed.find(',') != speed.npos) speedDic = parsed("speed", speed, distinct<pairsOf>);
    else if (!speed.empty()) plantSpeed = parsed("speed", speed, [](std::string_view one) { return Helper::wholeOf(one); });
}

void OfferDongFu::Init() {
    // Emptied first, since add() would otherwise double the awards when Init runs again.
    AwardList.clear();
    // Each entry needs three parts: "12:3:50" is item 12, three pieces, 50 percent.
    for (const List<int>& entry : parsed("Award", Award, entriesOf)) AwardList.add({entry[0], entry[1], entry[2]});
}

void npcwork::Init() {
    shipuDic = parsed("shipu", shipu, setOf);
    danfangDic = parsed("danfang", danfang, setOf);
    yuzhongDic = parsed("yuzhong", yuzhong, setOf);
    zhongzhiDic = parsed("zhongzhi", zhongzhi, setOf);
    linchangDic = parsed("tree", tree, pairsOf);       // the lumber yard's
    shichangDic = parsed("stone", stone, pairsOf);     // the quarry's
}

void fishQuest::Init() { requirement_dic = parsed("requirement", requirement, distinct<pairsOf>); }

template <class Row>
static Table caveTable(const char* name, Dict<int, Row>& rows, void (Row::*derive)() = nullptr) {
    Table made = table(name, rows, derive);
    // Replaces the reader that table() set with the cave's own. The lambda keeps a reference to
    // `rows` and the bare `name` pointer, so both must outlive the Table; the SD tables and
    // literals do. If reading throws, the assignment never happens and the old rows stay.
    made.read = [&rows, name](std::string_view json) { rows = JsonReader::ReadCaveJson<Row>(name, json); };
    return made;
}

List<Table> caveTables() {
    return {
        caveTable("JsonResource", SD::ResourceDic),
        caveTable("JsonBuilt", SD::BuiltDic, &BuiltDongFu::Init),
        caveTable("techTree", SD::techTreeDic),
        caveTable("JsonTech", SD::TechDic),
        caveTable("JsonOffer", SD::OfferDic, &OfferDongFu::Init),
        caveTable("merChant", SD::merChantDic),
        caveTable("guide", SD::guideDic),
        caveTable("fishs", SD::fisheDic),
        caveTable("rods", SD::robDic),
        caveTable("fishPool", SD::fishPoolDic),
        caveTable("plant", SD::plantDic),
        caveTable("merchantAssignments", SD::merchantAssignmentsDic),
        caveTable("npcwork", SD::npcworkDic, &npcwork::Init),
        caveTable("fishingQuest", SD::fishQuestDic, &fishQuest::Init),
    };
}
