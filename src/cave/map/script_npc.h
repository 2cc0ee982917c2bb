#pragma once
#include "cave/map/Basefunc.h"
#include "cave/map/MyFindPath.h"
#include "engine/draw/Figure.h"
#include "engine/object/Task.h"

class hotelFunc;

// A figure on the cave's map, the player's or a resident's: it walks, looks for work, tires and sleeps.
class script_npc : public Component {
public:
    Ref<Figure> npcAnime;
    Ref<Sprite> emoji;
    Ref<WorldText> label;
    Ref<MyFindPath> path;
    FIELDS(npcAnime, emoji, label, path)

    Shared<NpcAttribute> npcAttribute;
    Ref<Basefunc> availableFunc;                       // the function of its target that took it
    Ref<script_item> CarriedItem;
    bool IsWorkCounting = false;                       // its work ticks
    bool isGotoSleepOrGotoEat = false;                 // on its way to bed, or gone for a meal
    bool isRest = false;                               // eating
    float SpeedMultiply = 1;

    static script_npc& make(const Shared<NpcAttribute>& record);  // also tells the model
    void resume();                                     // what it did when the cave was saved

    // ---- What it is
    bool isPlayer() const { return npcAttribute->NpcType == cave::kPlayer; }
    bool isSleeping() const { return npcAttribute->isSleeping; }
    bool isAway() const { return npcAttribute->OfferId > 0; }  // on a bounty
    bool isCollapsed() const { return npcAttribute->San <= 0; }
    bool isResting() const { return isRest || isCollapsed(); }
    bool isFreeFor(WORKTYPE job, int ability) const;   // up and about, able, and of that job or none
    int power(int ability) const { return 1 << npcAttribute->Abilitys[ability]; }
    Shared<npcInfo> disciple() const;                  // none for the player
    std::string head() const;                          // a picture
    std::string getNpcStatus() const;
    int GetBackTime();                                 // minutes of its bounty; below 0 it is back
    hotelFunc* home() const;
    void leaveHome();                                  // both sides forget it
    void leavePost();

    // ---- Work
    Object* WorkTarget() const { return target.get(); }
    void setWorkTarget(Object* thing);                 // leaves the old work; joins the new and walks there
    void FindAvailableWork(bool pickLastCooperFirst);
    void WalkRest();                                   // leaves its work and strolls
    void makeWay(const Rect& ground);                  // steps out from under a building that was put there
    void startWork(std::string_view animation, int ability);  // for EventAfter; the ability only sets the animation's pace
    void SetWorkState(bool state) { IsWorkCounting = state; }

    // ---- Needs
    void onHour(int hour);
    void addeatSan(float num);
    void addsleepSan(float num);

    // ---- Body
    void play(std::string_view animation, float speed = 1);
    void NewEmoji(std::string_view name);
    void showBody(bool shown);

    void step() override;

private:
    void approach(Object& thing, Basefunc* func);
    Object* nearestWork() const;
    void face(float towardsX);
    void placeName();
    void needsChanged();
    void goToBed();
    void goToEat();
    Task haveMeal(Ref<Object> work);                   // then back to that work
    Task pauseThenSearch();
    Task collapse();

    Ref<Object> target;
    float workProgressCount = 0;
    Task pause, fall;
};
