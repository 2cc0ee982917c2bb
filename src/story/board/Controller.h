#pragma once
#include "engine/draw/FogOfWar.h"
#include "story/board/BoardPlayer.h"
#include "story/board/Model.h"
#include <functional>

// What a visit to the board asks of its screen. Without a screen nothing happens.
class BoardStage {
public:
    virtual ~BoardStage() = default;
    virtual void newText(const std::string& /*text*/, const std::string& /*charaPic*/) {}
    virtual void newRecord(const std::string& /*message*/, Colour) {}
    virtual void screenShake(float /*shakeTime*/) {}
    virtual void fogColor(Colour, float /*time*/) {}
    virtual void everySixSeconds(std::function<void()>) {}
    virtual void goodsGot(const std::string& /*goods*/) {}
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
    bool talking = false;
    bool over = false;                                 // the chapter has ended, or a battle begins
    int shownId = 0;                                   // of the last line
    List<syntax::Pair> options;                        // of the choice that is open

    List<placedNpcRecord> objects;                     // on the piece's box
    Dict<int, placedNpcRecord> placedNpcDic;           // figures on the board, by character

    // ---- Moving
    const BoardBox& here() const { return *standsOn; }
    bool isActive(const BoardBox& box) const;          // it lies in an area that is shown
    bool mayEnter(const BoardBox& box) const;
    void setOff(const BoardBox& box);
    void land(bool newRecord);                         // fog, objects, figures, and the box's first unread event
    void resumeAfterBattle(const std::string& battleDesc, bool won);  // no words: the game ended in a talk, or on a victory

    // ---- Talking
    void runSentence(const std::string& expression);
    void next();                                       // a tap on the dialogue
    void choose(int option);
    void setHP(int change);
    int health() const { return exhausted ? 0 : chapter->HP; }
    bool mayExhaust(int line) const;                   // health can run out between that line and the next choice

private:
    struct Chosen { int id = 0, curSelectOrderNum = 0; };  // a line, and the place of its case
    Chosen convertTalkSentenceId(const List<syntax::Case>& cases) const;
    const chara* lookAround();                         // who and what stands here; an event that is due
    bool meet(const chara& who);                       // true: it is an event that is due here
    bool isRead(int id, bool onThisBox = false) const { return Model::neverReaded(*chapter, id, onThisBox); }
    int resolve(const std::string& expression) const;
    int firstEntry(const std::string& expression, const std::function<bool(const std::string&)>& fits) const;
    int posJudge(const std::string& expression) const;
    void battle(const syntax::Fork& fork);
    void endChapter();
    void battleOutside(const std::string& expression);
    void show(const sentence& line);
    void play(const sentence& line);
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
    List<std::string> boxArrived;                      // revealed in this visit
    std::string curSentence;                           // what the next tap runs
    List<std::string> notices;                         // shown first, a page each
    bool lost = false;                                 // the chapter ends when all notices have been read
    bool exhausted = false;                            // no health is left
};
