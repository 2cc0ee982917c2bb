/*
 * Holds the fixed tables of the story boards, reads the scripts from JSON files and keeps the
 * progress on each map. Progress is one chapterData per map id. Its sentenceIdReaded serves two
 * purposes: a positive key is a line that was read, with the boxes where that happened, and a
 * negative key marks the talk that is still open. A visit starts with getChapterData(), and the
 * rule at the end of the file decides which saved chapters and goods are kept.
 */
#include "story/board/Model.h"
#include "core/widgets/Features.h"
#include "engine/base/Assets.h"
#include "state/Player.h"
#include "state/SaveRules.h"
#include "state/Saves.h"
#include <fstream>
#include <sstream>

const List<std::string> Model::charaEventButtonNames = {"对话", "调查", "道具", "攻击"};

// By the key of the scripts: id (nothing goes by it), name, words, picture, and the line that runs when it is used.
const Dict<std::string, BoardItem> Model::itemDic = {
    {"铲子", {1000001, "铲子", "生锈的铲子，或许可以用它挖点什么", "badge:ash:trench-spade", "2605"}},
    {"沾满灰尘的信件", {1000002, "信件", "沾满灰尘的信件", "badge:ash:envelope", "2204"}},
    {"一个破旧的木箱", {1000003, "木箱", "一个破旧的木箱", "badge:gold:chest", "1513"}},
    {"一小袋钱币", {1000004, "小袋子", "一小袋钱币", "badge:gold:swap-bag", "5011"}},
    {"匕首", {1000011, "匕首", "血迹斑斑的匕首", "badge:blood:plain-dagger", "20101"}},
    {"镜石", {1000012, "镜石", "注视着它心中就会有着莫名的安定感", "badge:sword:shinto-shrine-mirror", "20102"}},
    {"黄铜钥匙", {1000013, "黄铜钥匙", "古旧的黄铜质地的钥匙", "badge:gold:key", "20103"}},
    {"吃剩的肉", {1000014, "吃剩的肉", "味道有点奇怪的肉干", "badge:fire:meat", "20104"}},
    {"蛇首草", {1000015, "蛇首草", "紫红色的灵草，状如蛇首", "badge:poison:snake", "20105"}},
    {"水镜", {1000016, "水镜", "这面镜子似乎能映出事物的真实样子", "badge:water:mirror-mirror", "20106"}},
    {"浸毒匕首", {1000017, "浸毒匕首", "浸有蛇首草汁液的剧毒匕首", "badge:poison:plain-dagger", "20107"}},
    {"孤月挂坠", {1000017, "孤月挂坠", "自白浅小时候就把它带在身上了...", "badge:water:gem-pendant", "20108"}},
};

// A neighbour lies 10 units off and a diagonal box about 14.1, so a playerViewRange of 11 reaches
// the centres of the four boxes beside the piece, while 5 reaches none but its own.
const Dict<int, mapConfig> Model::mapConfigDic = {
    {1, {.MapName = "石药村", .PlayerName = "上官雨晴", .PlayerPic = "img_zgz_chessman_shangguanyuqing1", .StartPos = "山脚",
         .mapHide = {"猎德小路"}, .itemStart = "铲子：1", .playerViewRange = 11, .arrivedViewRange = 3,
         .fogColor = "161，164，142，255", .pawn = "img_npc_pic_heiress"}},
    {2, {.MapName = "南山", .PlayerName = "白浅", .PlayerPic = "img_zgz_chessman_baiqian", .StartPos = "休憩处",
         .mapHide = {"水镜庭", "水镜池", "水镜潭", "水镜阁", "桥后小径", "枫华庙内"}, .itemStart = "孤月挂坠：1",
         .playerViewRange = 5, .arrivedViewRange = 3, .fogClearViewRange = 3, .fogColor = "106，87，76，255", .pawn = "img_npc_pic_moonsister"}},
};

static TextAsset boardFile(const std::string& name) {
    std::ifstream file(assetFolder() + "/boards/" + name + ".json");
    if (!file) throw Failure("根据路径未找到对应表格数据:" + name);
    return {name, (std::ostringstream() << file.rdbuf()).str()};
}

// For map 1 it reads map1, jsonSentence1 and jsonChara1. Rows of id 0 are dropped from the latter
// two, which leaves 0 free to mean "no line".
BoardScript BoardScript::loadFromAB_Dialog(int mapId) {
    const std::string id = std::to_string(mapId);
    const TextAsset map = boardFile("map" + id);
    return {JsonReader2::ReadJson<sentence>(boardFile("jsonSentence" + id)), JsonReader2::ReadJson<chara>(boardFile("jsonChara" + id)),
            fromJson<List<BoardBox>>(map.text, map.name)};
}

// The pointer leads into boxs, so it holds only as long as that list is neither changed nor
// destroyed. Where boxes share a name, the first one is found.
const BoardBox* BoardScript::findBox(std::string_view name) const {
    const auto found = std::ranges::find(boxs, name, &BoardBox::name);
    return found == boxs.end() ? nullptr : &*found;
}

// Parses on first need, even though the script is const. The cache goes by id alone, so a
// talkSentenceId changed after the first call has no effect.
const List<syntax::Case>& BoardScript::casesOf(const chara& who) const {
    if (!parsed.has(who.id)) parsed.set(who.id, syntax::casesOf(who.talkSentenceId));
    return parsed.at(who.id);
}

static std::string inCase(const std::string& all, int caseNum) {
    const syntax::Words each = syntax::split(all, "，");
    // The last entry serves all further cases: with "a，b", case 0 gives a, and cases 1 and 4 give
    // b.
    return each[std::min(caseNum, each.count() - 1)];
}
std::string placedNpcRecord::img() const { return inCase(who->img, caseNum); }
std::string placedNpcRecord::name() const { return who->names.empty() ? who->name : inCase(who->names, caseNum); }

chapterData Model::newChapter(const mapConfig& map) { return {.curBox = map.StartPos, .mapHide = map.mapHide, .HP = 100}; }

Shared<chapterData> Model::getChapterData() {
    if (const Shared<chapterData> saved = loadChapterData(game, mapId)) return saved;
    Log::debug("载入地图配置");
    const Shared<chapterData> begun = newChapter(mapConfigDic.at(mapId));
    Log::debug("重开mapHide" + std::to_string(begun->mapHide.count()));
    saveChapterData(game, mapId, begun);
    return begun;
}

void Model::newReadedId(chapterData& chapter, int id) { chapter.sentenceIdReaded[id].add(chapter.curBox); }

// With needReadedBySameBox the line must have been read on the box where the piece stands now, so
// the answer can change when the piece moves.
bool Model::neverReaded(const chapterData& chapter, int id, bool needReadedBySameBox) {
    const List<std::string>* boxes = chapter.sentenceIdReaded.find(id);
    return boxes && (!needReadedBySameBox || boxes->contains(chapter.curBox));
}

void Model::resetChapter() {
    game.battleDesc.clear();           // else the new chapter would begin with the end of the old one's fight
    resetChapterData(game, mapId);
}

// The line that led into the fight is looked up in the scripts: the next start of the game settles a fight, too, and then only its
// copy map is known.
void Model::keepVictory(int copymapid) {
    // The "|" closes the number: without it, copy map 12 would also match a fight on copy map 120.
    const std::string fight = "battleOutside：" + std::to_string(copymapid) + "|";
    // Every chapter is searched, because the id of the copy map doesn't tell the board. Only a
    // fight whose line was read on the piece's present box counts, and its winning branch becomes
    // the open talk. If several match, the last one stands, as keepTalk() replaces what was kept
    // before.
    for (const auto& [id, chapter] : game.dicChapterData)
        for (const auto& [line, told] : BoardScript::loadFromAB_Dialog(id).sentenceDic)
            if (told.next.starts_with(fight) && neverReaded(*chapter, line, true)) keepTalk(*chapter, syntax::forkOf(told.next).yes);
    saveChapterData();
}

void Model::keepTalk(chapterData& chapter, int line) {
    if (const int left = openTalk(chapter)) chapter.sentenceIdReaded.remove(-left);
    if (line != 0) chapter.sentenceIdReaded.set(-line, {chapter.curBox});
}

int Model::openTalk(const chapterData& chapter) {
    for (const int id : chapter.sentenceIdReaded.keys())
        if (id < 0) return -id;
    return 0;
}

// The variable exists for its initializer: the comma operator stores the callback, then yields
// true.
[[maybe_unused]] static const bool hooked = (features.storyFightLeft = Model::resetChapter, true);

static const SaveRule<GameRuning> chapters([](GameRuning& game) {
    keepIf(game.dicChapterData, [](int id, const Shared<chapterData>& chapter) {
        // Goods are sifted before the chapter itself is judged, so an unknown key or a count of 0
        // costs that entry and not the whole progress.
        keepIf(chapter->itemGot, [](const std::string& key, int count) { return Model::itemDic.has(key) && count > 0; });
        return Model::mapConfigDic.has(id) && bound(chapter->HP, 1, 100);
    });
});
