#pragma once
#include "cave/map/Basefunc.h"
#include "cave/map/MyFindPath.h"
#include "engine/draw/Figure.h"
#include "engine/object/Task.h"

class hotelFunc;

// A figure on the cave's map, the player's or a resident's: it walks and works. Residents also look for work, tire and sleep.
class script_npc : public Component {
public:
    Ref<Figure> npcAnime;
    Ref<Sprite> emoji;
    Ref<WorldText> label;                              // the name at its feet
    Ref<MyFindPath> path;
    FIELDS(npcAnime, emoji, label, path)

    Shared<NpcAttribute> npcAttribute;
    Ref<Basefunc> availableFunc;                       // what it does at its target, or will do there; null: nothing
    Ref<script_item> CarriedItem;
    bool IsWorkCounting = false;                       // it is at work: each stroke counts
    bool isGotoSleepOrGotoEat = false;                 // on its way to bed, or gone for a meal
    bool isRest = false;                               // having a meal
    float SpeedMultiply = 1;                           // factor on the speed of its work and walk; 1 but for UnlockAllBuild

    static script_npc& make(const Shared<NpcAttribute>& record);  // also puts it on the model's list, or makes it its Player
    void resume();                                     // goes on with what it did when the cave was saved

    // ---- What it is
    bool isPlayer() const { return npcAttribute->NpcType == cave::kPlayer; }
    bool isSleeping() const { return npcAttribute->isSleeping; }
    bool isAway() const { return npcAttribute->OfferId > 0; }  // on a bounty
    bool isCollapsed() const { return npcAttribute->San <= 0; }
    bool isResting() const { return isRest || isCollapsed(); }
    // `ability` is a Basefunc::Work.
    bool isFreeFor(WORKTYPE job, int ability) const;   // not asleep, at a meal or away; able; assigned to that job or to none
    int power(int ability) const { return 1 << npcAttribute->Abilitys[ability]; }  // of one stroke: twice as much with each level
    Shared<npcInfo> disciple() const;                  // null: the player, or who is just moving out
    std::string head() const;                          // name of its picture
    std::string getNpcStatus() const;
    int GetBackTime();                                 // minutes until it is back from its bounty; below 0 it is; 0 without one
    hotelFunc* home() const;                           // null: none
    void leaveHome();
    void leavePost();                                  // the building that it is assigned to

    // ---- Work
    Object* WorkTarget() const { return target.get(); }
    void setWorkTarget(Object* thing);                 // leaves the old work, and joins in at that thing; null: only leaves
    // The nearest building, else pile, else tree or rock; true: better the one that it had. Without any it strolls.
    void FindAvailableWork(bool pickLastCooperFirst);
    void WalkRest();                                   // leaves its work and strolls; the player's figure stands
    void makeWay(const Rect& ground);                  // steps out from under a building that was put there
    // Called by EventAfter. The ability sets the animation's pace alone: it is often another than the WorkId that counts.
    void startWork(std::string_view animation, int ability);
    void SetWorkState(bool state) { IsWorkCounting = state; }

    // ---- Needs
    void onHour(int hour);                             // 0 to 23: sleeps, wakes or eats by its plan, and grows hungrier and more tired
    void addeatSan(float num);
    void addsleepSan(float num);

    // ---- Body
    void play(std::string_view animation, float speed = 1);
    void NewEmoji(std::string_view name);              // above its head, for some seconds; a picture is img_dongfu_emoji_ and this
    void showBody(bool shown);                         // false: it is inside a house or away

    void step() override;

private:
    void approach(Object& thing, Basefunc* func);      // func: what it will do there; null: nothing
    Object* nearestWork() const;
    void face(float towardsX);
    void placeName();                                  // so that names of a crowd don't cover each other
    void needsChanged();
    void goToBed();
    void goToEat();
    Task haveMeal(Ref<Object> work);                   // after it, back to that work
    Task pauseThenSearch();                            // for work
    Task collapse();                                   // from hunger and tiredness; it gets up fresh

    Ref<Object> target;
    float workProgressCount = 0;                       // share of the next stroke
    Task pause, fall;                                  // running: it pauses or eats; it has collapsed
};
