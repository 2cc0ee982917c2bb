#pragma once
#include "cave/ModelDongFu.h"

// Something that agents can do at an object of the map. An object may carry several; they share its saved progress.
// An agent asks CooperRequire, joins PartnerList, gets ShowEmoji, walks there and gets EventAfter, which may switch its
// work on; then UpdateProgress comes with each tick. It never ends a job by itself: releasePartners() does.
class Basefunc : public Component {
public:
    enum Answer { Refuses, OpensPanel, TakesWorker };
    enum Work { Planting, Spirit, Alchemy, Forging, Cooking, Gathering, Carrying, Building };  // index of an agent's ability

    int WorkId = Planting;
    int PartnerLimit = 1;
    List<Ref<script_npc>> PartnerList;                 // those who work here or are on their way
    FIELDS(WorkId, PartnerLimit)

    virtual Answer CooperRequire(const script_npc&) const { return Refuses; }
    virtual void MovingItemInterrupt() {}              // an agent is about to leave
    virtual void EventAfter(script_npc&) {}            // it has arrived
    virtual void UpdateProgress(int) {}                // 2 to the power of its ability
    virtual void ShowEmoji(script_npc&) {}
    virtual void ProgressPercentEvent() {}             // the progress was set
    virtual void OpenPanelEvent() {}
    virtual std::string StateInfoText() const { return {}; }  // asked while it is the near object
    virtual std::string adviceText() const { return {}; }     // below that: why nobody serves it, and what helps
    virtual void nearChanged(bool) {}                  // it became the near object, or is that no more

    float ProgressNum() const { return progress()._progressNum; }
    float MaxProgressNum() const { return progress().MaxProgressNum; }
    float FillAmount() const { return MaxProgressNum() > 0 ? ProgressNum() / MaxProgressNum() : 0; }
    void setProgressNum(float value) { progress()._progressNum = value, ProgressPercentEvent(); }
    void setMaxProgressNum(float value) { progress().MaxProgressNum = value; }

    bool isFull() const { return PartnerList.count() >= PartnerLimit; }
    void releasePartners();                            // each looks for work, here first

    static Basefunc* GetAvailableFunc(Object* target, const script_npc& npc);  // the first that does not refuse it
    static Basefunc* workingFuncOf(Object* target);    // the first that has partners
    static bool takesWorker(Object* target, const script_npc& npc);

protected:
    virtual BaseAttribute& progress() const = 0;
    std::string handsAdvice(WORKTYPE job) const;       // why no resident comes for that; empty: one does
};

// The first function of every object of the map: what it is, and where it stands.
class MapThing : public Basefunc {
public:
    Vec2 footprint{1, 0.6f};
    float height = 1.2f;                               // of what can be tapped
    FIELDS(footprint, height)

    Rect ground() const;
    Rect body() const;
    Vec2 door() const { return {ground().centre().x, ground().y - 0.7f}; }  // where one stands before it
    virtual std::string title() const = 0;
    virtual void highlight(bool on);
};
float distanceTo(const Rect& area, Vec2 at);           // 0 within it

// ---- Calling residents
bool CanCall(Object& target);                          // somebody who is awake and not there yet would be taken
void CallAllNpcHere(Object& target, bool showTip);
void CallOwenNpcHere(script_build& target, bool showTip);  // the one who is assigned to it
