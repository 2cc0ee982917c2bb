#pragma once
#include "engine/data/FieldList.h"
#include "state/records/chapterData.h"
#include "story/board/Syntax.h"

// What the story board knows: its two maps, their scripts (assets/boards, see docs/story.md) and the player's progress.

struct sentence {                      // a line of a script
    int id = 0;
    std::string img;                   // the speaker's portrait
    std::string desc;                  // words, with commands or options
    std::string next;                  // jump to the next line (syntax::Jump); empty ends the talk
    FIELDS(id, img, desc, next)
};

struct chara {                         // somebody or something on a box
    int id = 0;
    std::string name;                  // empty: an event that plays by itself
    std::string names;                 // what it is called in each case, where that changes
    std::string img;                   // one picture, or one for each case
    std::string baseSentenceId, disAppearSentenceId;  // unused
    std::string appearPos;             // its box
    int appearDescId = 0;              // an event's: a line that counts as read once it has played
    std::string talkSentenceId;        // cases (syntax::casesOf) that pick its line; while they give 0 it isn't there
    std::string descSentenceId;        // words of its preview
    std::string placeState;            // pose of its figure; empty: none
    std::string eventEnable;           // "1，0，...": which of charaEventButtonNames it has
    FIELDS(id, name, names, img, baseSentenceId, disAppearSentenceId, appearPos, appearDescId, talkSentenceId, descSentenceId, placeState, eventEnable)
};

struct BoardBox {
    static constexpr float kApart = 10;  // units between neighbours; circles of sight are measured in them
    std::string name;
    int u = 0, v = 0;                  // column and row
    std::string tile, prop;            // pictures of the ground and of what stands on it
    std::string tag;                   // its areas, and "box" unless it is scenery
    FIELDS(name, u, v, tile, prop, tag)

    Vec2 place() const { return Vec2{float(u), float(v)} * kApart; }
    bool tagged(std::string_view word) const { return tag.find(word) != std::string::npos; }
    // Beside it, not across a corner. True also of the box itself.
    bool isNear(const BoardBox& other) const { return (place() - other.place()).length() < 13; }
};

struct BoardScript {
    Dict<int, sentence> sentenceDic;   // by id, as charaDic
    Dict<int, chara> charaDic;
    List<BoardBox> boxs;

    mutable Dict<int, List<syntax::Case>> parsed;      // what casesOf has read, by character

    static BoardScript loadFromAB_Dialog(int mapId);   // throws when a file is missing or broken
    const BoardBox* findBox(std::string_view name) const;
    const List<syntax::Case>& casesOf(const chara& who) const;
};

struct placedNpcRecord {               // a character as the story has it now
    const chara* who = nullptr;
    int caseNum = 0;                   // which of its cases holds, from 0
    std::string img() const, name() const;
};

struct BoardItem {
    int id = 0;
    std::string name, desc;
    std::string picture;
    std::string sentenceId;            // runs when it is used
    bool onlyCanGetOnce = false;       // unused: it would lose the goods of a chest that was never opened. They come once by "OnceLimit"
};

struct mapConfig {
    std::string MapName, PlayerName, PlayerPic;
    std::string StartPos;              // name of a box
    List<std::string> mapHide;         // boxes that a script must unlock
    std::string itemStart;             // what each visit begins with: "key：count"
    // Radius of sight around the piece, around each box that could be reached, and around boxes that a script clears.
    // Below kApart only the box itself is seen, and scenery beside it.
    float playerViewRange = 0, arrivedViewRange = 0, fogClearViewRange = 0;
    std::string fogColor;              // "r，g，b，a", 0 to 255
    std::string pawn;                  // picture of the hero's piece
};

namespace Model {
inline int mapId = 2;                                  // the board that is played; the stage map sets it
extern const List<std::string> charaEventButtonNames;
extern const Dict<std::string, BoardItem> itemDic;     // by the key of scripts and saves
extern const Dict<int, mapConfig> mapConfigDic;

Shared<chapterData> getChapterData();                  // made and saved when the map has none
chapterData newChapter(const mapConfig& map);
void newReadedId(chapterData& chapter, int id);        // the line has been read on the piece's box; each time adds an entry
bool neverReaded(const chapterData& chapter, int id, bool needReadedBySameBox);  // true when the line HAS been read, whatever the name says
void resetChapter();                                   // the next visit begins anew
void keepVictory(int copymapid);                       // the next visit goes on behind that battle, also after the game has ended
void keepTalk(chapterData& chapter, int line);         // the next visit goes on there; 0: no talk is open
int openTalk(const chapterData& chapter);              // the line that keepTalk has kept; among the lines read it stands as -id
}

struct TextAsset { std::string name, text; };           // a file and its contents

// Two readers. The boards use the second.
namespace JsonReader2 {
template <class Row>
void add(Dict<int, Row>& rows, int key, const Row& row, const std::string& fileName) {
    if (rows.has(key)) throw Failure(fileName + ": id " + std::to_string(key) + " is repeated");
    rows.set(key, row);
}
// Rows by id, or by level when they have none.
template <class Row>
Dict<int, Row> ReadJson(const std::string& fileName, std::string_view JsonText) {
    Dict<int, Row> rows;
    for (const Row& row : fromJson<List<Row>>(JsonText, fileName)) {
        if constexpr (requires { row.id; }) add(rows, row.id, row, fileName);
        else add(rows, row.lv, row, fileName);
    }
    return rows;
}
// Rows by id alone, without those of id 0.
template <class Row>
Dict<int, Row> ReadJson(const TextAsset& ta) {
    Dict<int, Row> rows;
    for (const Row& row : fromJson<List<Row>>(ta.text, ta.name))
        if constexpr (requires { row.id; })
            if (row.id != 0) add(rows, row.id, row, ta.name);
    return rows;
}
}
