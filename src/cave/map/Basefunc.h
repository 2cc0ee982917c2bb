#pragma once
#include "cave/ModelDongFu.h"

// What agents (the residents and the player's figure) can do at a thing of the map: build it up, fell it, work or sleep in
// it. A thing may have several such functions; they share its saved progress. In this order:
// CooperRequire says whether it takes an agent, who then joins PartnerList and walks there; ShowEmoji shows above the agent
// what for. EventAfter greets who has arrived, and may start the work; then each stroke calls UpdateProgress. Agents go on
// until releasePartners() or until they are called elsewhere.
class Basefunc : public Component {
public:
    enum Answer { Refuses, OpensPanel, TakesWorker };  // OpensPanel: only the player, who may open its panel
    // Index in NpcAttribute::Abilitys. Nothing raises these levels yet: all have 1 in each.
    enum Work { Planting, Spirit, Alchemy, Forging, Cooking, Gathering, Carrying, Building };

    int WorkId = Planting;                             // a Work: the ability that counts here
    int PartnerLimit = 1;                              // agents at a time
    List<Ref<script_npc>> PartnerList;                 // those who work here or are on their way

    virtual Answer CooperRequire(const script_npc&) const = 0;
    virtual void MovingItemInterrupt() {}              // an agent is about to leave
    virtual void EventAfter(script_npc&) {}            // an agent has arrived
    virtual void UpdateProgress(int) {}                // with script_npc::power()
    virtual void ShowEmoji(script_npc&) {}
    virtual void ProgressPercentEvent() {}             // the progress was set
    virtual void OpenPanelEvent() {}
    // Lines of the HUD while this is the near object (ModelDongFu::NearOBJ): its state; why nobody works here, and what helps.
    virtual std::string StateInfoText() const = 0;
    virtual std::string adviceText() const { return {}; }
    virtual void nearChanged(bool) {}                  // true: it became the near object; false: it is that no more

    float ProgressNum() const { return progress()._progressNum; }
    float MaxProgressNum() const { return progress().MaxProgressNum; }
    float FillAmount() const { return MaxProgressNum() > 0 ? ProgressNum() / MaxProgressNum() : 0; }  // share that is done
    void setProgressNum(float value) { progress()._progressNum = value, ProgressPercentEvent(); }
    void setMaxProgressNum(float value) { progress().MaxProgressNum = value; }

    bool isFull() const { return PartnerList.count() >= PartnerLimit; }
    void releasePartners();                            // each looks for other work, but here first

    static Basefunc* GetAvailableFunc(Object* target, const script_npc& npc);  // the target's first that does not refuse her; null: none
    static Basefunc* workingFuncOf(Object* target);    // the target's first that has partners; null: none
    static bool takesWorker(Object* target, const script_npc& npc);  // she could go to work there

protected:
    virtual BaseAttribute& progress() const = 0;
    std::string handsAdvice(WORKTYPE job) const;       // why no resident comes to do that job here; empty: one does
};

// Every building, tree, rock and pile of the map: what it is, and where it stands. Lengths are units of the world.
class MapThing : public Basefunc {
public:
    Vec2 footprint{1, 0.6f};                           // width and depth of the ground that it covers
    float height = 1.2f;                               // of what can be tapped
    FIELDS(footprint, height)

    Rect ground() const;                               // the footprint, where it stands
    Rect body() const;                                 // where it is seen and can be tapped
    Vec2 door() const { return {ground().centre().x, ground().y - 0.7f}; }  // where one stands before it
    virtual std::string title() const = 0;
    virtual void highlight(bool on);                   // while it is the near object
};
float distanceTo(const Rect& area, Vec2 at);           // 0 within it

// ---- Calling residents
bool CanCall(Object& target);                          // a resident who is awake (or has collapsed) and not there yet would be taken
void CallAllNpcHere(Object& target, bool showTip);     // each who would be taken, also who is there already; the tip tells how many
void CallOwenNpcHere(script_build& target, bool showTip);  // only the resident who is assigned to it, whether or not it has work for her
