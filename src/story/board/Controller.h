#pragma once
#include "story/board/BoardPlayer.h"
#include "story/board/FogOfWar.h"
#include "story/board/Model.h"
#include <functional>

// What a visit to the board asks of its screen. Without a screen nothing happens.
class BoardStage {
public:
    virtual ~BoardStage() = default;
    virtual void newText(const std::string& /*text*/, const std::string& /*charaPic*/) {}  // a page of the dialogue
    virtual void newRecord(const std::string& /*message*/, Colour) {}  // a line of the list of events
    virtual void screenShake(float /*shakeTime*/) {}   // the larger, the longer
    virtual void fogColor(Colour, float /*time*/) {}   // s to change
    virtual void everySixSeconds(std::function<void()>) {}  // until the visit ends
    virtual void goodsGot(const std::string& /*goods*/) {}  // "item:count,..."
    virtual void talkClosed() {}                       // the piece arrives on its box again
    virtual void battleBegun() {}
    virtual void chapterOver() {}
};

// One visit to a board: runs its script and keeps its rules. A line is carried out whole in one call.
class Controller {
public:
    // Goes on where `chapter` stands. Script, map, player and stage must outlive it.
    Controller(const BoardScript& script, const mapConfig& map, Shared<chapterData> chapter, BoardPlayer& player, BoardStage& stage);

    const BoardScript& script;
    const mapConfig& map;
    const Shared<chapterData> chapter;
    FogOfWar fog;
    bool talking = false;                              // a page of dialogue is open
    bool over = false;                                 // the chapter has ended, or a battle begins
    int shownId = 0;                                   // id of the last line shown
    List<syntax::Pair> options;                        // of the choice that is open: words, and the id of their line

    List<placedNpcRecord> objects;                     // on the piece's box
    Dict<int, placedNpcRecord> placedNpcDic;           // figures on the board, by character

    // ---- Moving
    const BoardBox& here() const { return *standsOn; }
    bool isActive(const BoardBox& box) const;          // it lies in an area that is shown
    bool mayEnter(const BoardBox& box) const;
    void setOff(const BoardBox& box);                  // to that box; land() follows once the piece is there
    void land(bool newRecord);                         // clears fog, and runs the box's first unread event; newRecord: tells the box's name
    void resumeAfterBattle(const std::string& battleDesc, bool won);  // by that battle's jump; empty: by the open talk, if any

    // ---- Talking
    void runSentence(const std::string& expression);   // follows a jump (see syntax::Jump)
    void next();                                       // a tap on the dialogue
    void choose(int option);                           // place in `options`, from 0
    void setHP(int change);                            // adds it
    int health() const { return exhausted ? 0 : chapter->HP; }  // the record never holds 0
    bool mayExhaust(int line) const;                   // health can run out between that line and the next choice, real battles being lost

private:
    struct Chosen { int id = 0, curSelectOrderNum = 0; };  // a line, 0 for none, and the place of its case
    Chosen convertTalkSentenceId(const List<syntax::Case>& cases) const;
    const chara* lookAround();                         // sets objects and placedNpcDic; returns an event that is due here, or null
    bool meet(const chara& who);                       // true: it is an event that is due here
    bool isRead(int id, bool onThisBox = false) const { return Model::neverReaded(*chapter, id, onThisBox); }
    int resolve(const std::string& expression) const;  // the line that a jump leads to now; 0: none
    int firstEntry(const std::string& expression, const std::function<bool(const std::string&)>& fits) const;
    int posJudge(const std::string& expression) const;
    void battle(const syntax::Fork& fork);             // a fight by health
    void endChapter();
    void battleOutside(const std::string& expression);  // a real one
    void show(const sentence& line);
    void play(const sentence& line);                   // shows it, and carries out its commands
    void carryOut(const syntax::Command& command, const sentence& line);
    void getItem(const std::string& items);
    void getOutsideItem(const std::string& goods, const sentence& line);
    void clearFog(const std::string& areanames);
    void areaAvailable(const std::string& areaNames);
    void addNewRevealer();
    void say(const std::string& words, const std::string& portrait = {});
    void closeTalk();
    void save() const { player.save(chapter); }
    void logged(const std::string& place, const std::function<void()>& step) const;

    BoardPlayer& player;
    BoardStage& stage;
    const BoardBox* standsOn;
    List<std::string> boxArrived;                      // names of the boxes revealed in this visit
    std::string curSentence;                           // the jump that the next tap follows; empty: it closes the talk
    List<std::string> notices;                         // shown before that, a page each
    bool ending = false;                               // the chapter ends, well or badly, when all notices have been read
    bool exhausted = false;                            // no health is left
};
