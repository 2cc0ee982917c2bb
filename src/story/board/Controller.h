#pragma once
#include "engine/draw/FogOfWar.h"
#include "story/board/Model.h"
#include "story/board/Syntax.h"

// What a visit to the board asks of its screen.
class BoardStage {
public:
    virtual ~BoardStage() = default;
    virtual void newText(const std::string& text, const std::string& charaPic) = 0;
    virtual void newRecord(const std::string& message, Colour colour) = 0;
    virtual void screenShake(float strength) = 0;
    virtual void everySixSeconds(std::function<void()> action) = 0;
    virtual void goodsGot(const std::string& goods) = 0;
    virtual void talkClosed() = 0;                     // the piece arrives on its box again
    virtual void battleBegun() = 0;
    virtual void chapterOver() = 0;
};

// One visit to a board: runs its script and keeps its rules. A line is carried out whole in one call.
class Controller {
public:
    Controller(BoardScript script, BoardStage& stage);  // begins or resumes the chapter of Model::mapId

    const BoardScript script;
    const mapConfig& map;
    const Shared<chapterData> chapter;
    FogOfWar fog;
    bool talking = false;
    List<syntax::Pair> options;                        // of the choice that is open

    struct Standing { const chara* who; std::string img; };
    List<Standing> objects;                            // on the piece's box
    Dict<int, Standing> placedNpcDic;                  // figures on the board, by character

    // ---- Moving
    const BoardBox& here() const { return *script.findBox(chapter->curBox); }
    bool isActive(const BoardBox& box) const;          // it lies in an area that is shown
    bool mayEnter(const BoardBox& box) const;
    void setOff(const BoardBox& box);
    void land(bool newRecord);                         // fog, objects, figures, and the box's first unread event
    void resumeAfterBattle();

    // ---- Talking
    void runSentence(const std::string& expression);
    void next();                                       // a tap on the dialogue
    void choose(int option);
    void setHP(int change);

private:
    int resolve(const std::string& expression);
    int firstEntry(const std::string& expression, const std::function<bool(const std::string&)>& fits) const;
    int posJudge(const std::string& expression) const;
    int battle(const syntax::Fork& fork);
    void battleOutside(const std::string& expression);
    void play(const sentence& line);
    void carryOut(const syntax::Command& command, const sentence& line);
    void getItem(const std::string& items);
    void getOutsideItem(const std::string& goods, const sentence& line);
    void clearFog(const std::string& areas);
    void areaAvailable(const std::string& argument);
    void addNewRevealer();
    void say(const std::string& words, const std::string& portrait = {});
    void closeTalk();
    void save() const;
    void logged(const std::string& place, const std::function<void()>& step) const;

    BoardStage& stage;
    List<std::string> boxArrived;                      // revealed in this visit
    std::string curSentence;                           // what the next tap runs
    List<std::string> notices;                         // shown first, a page each
    bool lost = false, over = false;
};
