#pragma once
#include "core/pure/DatetimeHelper.h"
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "state/records/Shared.h"

struct npcInfo;
struct story;

// Plays a dialogue of the story table, step by step, while the game stands still. After Init the player's taps lead on.
class Talk : public Component {
public:
    using Action = std::function<void()>;

    Ref<Text> txtLeftName, txtRightName;
    Ref<Text> txtLeftZongMenName, txtRightZongMenName; // sects; the left one stays empty
    Ref<Text> txtContent;
    Ref<Button> btnCloseAll, btnNext, btnSkip;         // the first two lead to the next step; btnSkip ends the talk
    Ref<Object> leftNameBK, rightNameBK;               // plates behind the names
    Ref<Image> leftImage, rightImage, chahuaImage;     // speakers, and the illustration of a step
    List<Ref<Button>> listSelectBtns;                  // options
    int storyId = 0;                                   // the step shown
    Shared<npcInfo> npc;                               // the disciple whom the player talks to; may be none
    std::string curSelectText;                         // the last option chosen
    int curSelectIndex = -1, curSelectStroyId = -1;    // its index, from 0, and the step it led to; after the end the last step. -1: none
    Action cancelAction;                               // runs in place of the end action when the player lacks what a step takes

    int getLastStroyId() const { return storyId; }
    void setEndAction(Action ac) { endAction = std::move(ac); }

    FIELDS(txtLeftName, txtRightName, txtLeftZongMenName, txtRightZongMenName, txtContent, btnCloseAll, btnNext, btnSkip, leftNameBK,
           rightNameBK, leftImage, rightImage, chahuaImage, listSelectBtns)
    void made() override;
    void shown() override;
    void hidden() override;
    void frame() override;

protected:
    void begin(int firstStep, Action ac, Shared<npcInfo> npc);  // ac: the end action
    void show(int step);
    void close();                                      // a pooled panel may serve another talk right afterwards
    void end(const Action& tell);                      // closes, then runs `tell`, then the end action

    // What kinds of talk do differently. row: the step shown; option: from 0.
    virtual void entered(const story& row) = 0;        // the step begins
    virtual bool offers(const story& /*row*/, int /*option*/) const { return true; }
    virtual void answered(const story& /*row*/, int /*option*/) {}
    static constexpr int kStays = -1;                  // from leadsTo: the step and its options stay
    virtual int leadsTo(const story& row, int option, int target) = 0;  // the next step, 0: the talk ends. target: what the table says
    virtual void showGiven(const std::string& items, const std::string& words);  // words: the items by name, for a tip
    virtual void leaving(const story& /*row*/) {}      // paid and rewarded, before the next step
    virtual int haogan(int won) const { return won; }  // the favour that the disciple gains where a step brings `won`
    virtual void finished() = 0;                       // the last step was read
    virtual void answeredLast() = 0;                   // an option was chosen that leads nowhere
    virtual void skipped() = 0;                        // btnSkip was tapped

private:
    void next();
    void choose(int option);
    void allThere();                                   // ends the typing: all letters are shown
    std::string disciple(bool narrated) const;
    void showSpeaker(Image& image, Object& plate, Text& name, const std::string& speaker);
    void showOptions(const story& row);
    void give(const std::string& items);
    void winFavour(int steps);                         // 5 or 6 points each; below 0 it is lost
    std::string named(std::string text) const;         // %t becomes the disciple's name

    Action endAction;
    double typedFrom = 0, hurriedAt = -1;              // Time::real() when the typing began, and when a tap last ended it
    bool typing = false;                               // the letters still come one by one
    float scaleBefore = 1;                             // the game's speed, to be set again at the end
};

// A talk that the game starts: a row of eventTable.
class talkPanel : public Talk {
public:
    int eventId = 0;
    void Init(int eventid, Action ac, Shared<npcInfo> npc = {});

    static bool IsTimeBetween(DateTime time);          // by day: 05:00 to 17:00
    static bool IsTimeBetween2(DateTime time);         // at night: the rest but for the second 00:00:00

protected:
    void entered(const story&) override {}
    int leadsTo(const story& row, int option, int target) override;
    void showGiven(const std::string& items, const std::string& words) override;
    void leaving(const story& row) override;
    int haogan(int won) const override;
    void finished() override;
    void answeredLast() override;
    void skipped() override;

private:
    void countEvent() const;                           // as seen
    void tellChoice() const;                           // to the battle, and to whoever opened the talk
};

// A talk that begins at any step of the story table, mostly with a disciple. It marks stories as completed (storyCtrl).
class talkPanelNPC : public Talk {
public:
    int startStroyId = 0;                              // the first step
    void Init(Shared<npcInfo> npc, int storyId, Action ac);
    void setCanSkip(bool can) { btnSkip->object().activate(can); }

protected:
    void entered(const story& row) override;
    bool offers(const story& row, int option) const override;
    void answered(const story& row, int option) override;
    int leadsTo(const story& row, int option, int target) override;
    void finished() override;
    void answeredLast() override { end(nullptr); }     // only a talk read to its last step tells the choice
    void skipped() override { end(nullptr); }
};
