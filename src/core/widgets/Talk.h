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

    Ref<Text> txtLeftName, txtRightName, txtLeftZongMenName, txtRightZongMenName;  // names, and sects
    Ref<Text> txtContent;
    Ref<Button> btnCloseAll, btnNext, btnSkip;         // the first two lead on
    Ref<Object> leftNameBK, rightNameBK;
    Ref<Image> leftImage, rightImage, chahuaImage;     // speakers, and the picture of a step
    List<Ref<Button>> listSelectBtns;                  // options
    int storyId = 0;                                   // the step shown
    Shared<npcInfo> npc;                               // whom the player talks to; may be none
    std::string curSelectText;                         // the last option chosen, its place and the step it led to
    int curSelectIndex = -1, curSelectStroyId = -1;
    Action cancelAction;                               // runs in place of the end action when the player can't pay

    int getLastStroyId() const { return storyId; }
    void setEndAction(Action ac) { endAction = std::move(ac); }

    FIELDS(txtLeftName, txtRightName, txtLeftZongMenName, txtRightZongMenName, txtContent, btnCloseAll, btnNext, btnSkip, leftNameBK,
           rightNameBK, leftImage, rightImage, chahuaImage, listSelectBtns)
    void made() override;
    void shown() override;
    void hidden() override;
    void frame() override;

protected:
    void begin(int firstStep, Action ac, Shared<npcInfo> npc);
    void show(int step);
    void close();                                      // the panel may be in other hands afterwards
    void end(const Action& tell);                      // closes, then tells, then runs the end action

    virtual void entered(const story& row) = 0;        // a step is shown
    virtual bool offers(const story&, int) const { return true; }
    virtual void answered(const story&, int) {}
    static constexpr int kStays = -1;
    virtual int leadsTo(const story& row, int option, int target);  // target: as the table says
    virtual void showGiven(const std::string& items, const std::string& words);
    virtual void leaving(const story&) {}              // paid and rewarded, before the next step
    virtual int haogan(int won) const { return won; }
    virtual void finished() = 0;                       // the last step was read
    virtual void answeredLast() = 0;                   // an option that leads nowhere
    virtual void skipped() = 0;

private:
    void next();
    void choose(int option);
    void allThere();                                   // the whole line is shown
    std::string disciple(bool told) const;
    void showSpeaker(Image& image, Object& plate, Text& name, const std::string& speaker);
    void showOptions(const story& row);
    void give(const std::string& items);
    void winFavour(int steps);
    std::string named(std::string text) const;         // %t becomes the disciple's name

    Action endAction;
    double typedFrom = 0, hurriedAt = -1;              // real time; the second: a tap ended the typing
    bool typing = false;
    float scaleBefore = 1;
};

// An event of the table eventTable.
class talkPanel : public Talk {
public:
    int eventId = 0;
    void Init(int eventid, Action ac, Shared<npcInfo> npc = {});

    // Day: 05:00 to 17:00. Night: the rest, but for midnight's own second.
    static bool IsTimeBetween(DateTime time);
    static bool IsTimeBetween2(DateTime time);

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
    void countEvent() const;
    void tellChoice() const;
};

// A talk that begins at a step, mostly with a disciple. It keeps the book of stories.
class talkPanelNPC : public Talk {
public:
    int startStroyId = 0;
    void Init(Shared<npcInfo> npc, int storyId, Action ac);
    void setCanSkip(bool can) { btnSkip->object().activate(can); }

protected:
    void entered(const story& row) override;
    bool offers(const story& row, int option) const override;
    void answered(const story& row, int option) override;
    int leadsTo(const story& row, int option, int target) override;
    void finished() override;
    void answeredLast() override { end(nullptr); }
    void skipped() override { end(nullptr); }
};
