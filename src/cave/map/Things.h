#pragma once
#include "cave/map/Basefunc.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

// What stands and lies on the cave's map. Each `make` also puts the thing on its list in ModelDongFu.

// A building: placed, built up, finished, pulled down. What it does then is a BuildingFunc beside it.
class script_build : public MapThing {
public:
    int buildId = 0;                                   // row in SD::BuiltDic
    std::string site = "img_dongfu_gongdi";            // pictures while it is being built: this name with _1 to _4
    bool glows = true;                                 // its pictures have a twin with _lit for the night
    Ref<Sprite> pic, lit, lamplight;                   // the building; at night its windows, and their light on the ground
    Ref<Sprite> cover;                                 // its ground while it is being placed: green where it fits, else red
    Ref<Object> bar;                                   // of the progress, with its filling and number
    Ref<Sprite> fill;
    Ref<WorldText> percentNum;
    FIELDS_AFTER(MapThing, buildId, site, glows, pic, lit, lamplight, cover, fill, bar, percentNum)
    Shared<BuildAttribute> buildAttribute;

    static script_build& make(const Shared<BuildAttribute>& record);
    static std::string startPlacing(const BuiltDongFu& row, Vec2 at);  // pays for it; the refusal, or empty
    static cave::Goods materialsLacking(const BuiltDongFu& row);  // to build one; the permit is left out
    static bool isRising(const BuiltDongFu& row);      // one of them is being built
    static int stageOf(float share);                   // 1 to 4, of the pictures of `site`

    const BuiltDongFu& row() const { return SD::BuiltDic.at(buildId); }
    bool finished() const { return buildAttribute->BuildCompleted; }
    bool isStore() const { return cave::isStore(row()); }
    bool feeds(const script_build& other) const;       // with spirit: this is an array, and the other stands within its reach
    void InitAction();                                 // once, when the whole map is laid out
    void showPicture();                                // by stage; the hall's by the cave's rank

    void dragBy(Vec2 distance);                        // while it is being placed
    void moveToFreeGround();                           // the nearest, if there is any. People are no hindrance: they step aside
    bool isOverlap() const;                            // it touches the map's edge or something else than people
    void showCover();
    void SelectPos();                                  // ends the placing, if there is room; work can begin
    void OnClickChaichu();                             // asks, then pulls the building down
    void destroyBuilder();                             // without a question; gives its cost back

    std::string title() const override { return row().Name; }
    void highlight(bool on) override;                  // a spirit array also shows its reach, with lines to some buildings in it
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void UpdateProgress(int power) override { setProgressNum(ProgressNum() + float(power)); }
    void ProgressPercentEvent() override;
    std::string StateInfoText() const override { return finished() ? "" : FillAmount() > 0 ? "施工中" : "等待建设中"; }
    std::string adviceText() const override;
    void made() override { WorkId = Building; }

private:
    BaseAttribute& progress() const override { return *buildAttribute; }
    float reach() const;                               // of a spirit array, in units; else 0
    void raiseDust() const;
    void complete();
    void releaseEverybody();                           // who works, lives or brings goods here
};

// A tree or rock: strikes throw out piles until nothing is left.
class script_resource : public MapThing {
public:
    int ResourceID = 0;                                // row in SD::ResourceDic
    int hurtPerDrop = 300;                             // damage that throws out a pile
    int dropMultiply = 1;                              // factor on the size of a pile
    Ref<Sprite> pic;
    FIELDS_AFTER(MapThing, ResourceID, hurtPerDrop, dropMultiply, pic)
    Shared<ResourceAttribute> resourceAttribute;

    static script_resource& make(const Shared<ResourceAttribute>& record);
    const ResourceDongFu& row() const { return SD::ResourceDic.at(ResourceID); }

    std::string title() const override { return row().Name; }
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void UpdateProgress(int power) override;
    void ProgressPercentEvent() override;
    std::string StateInfoText() const override;
    std::string adviceText() const override;
    void made() override;

private:
    BaseAttribute& progress() const override { return *resourceAttribute; }
    bool yieldsTo(const script_npc& npc) const;        // she is strong enough to damage it
    void ResourceLeftEvent();                          // shows how much is left; without any it goes
};

// A pile of one item on the ground, which somebody carries to the nearest store (the hall or a warehouse).
class script_item : public MapThing {
public:
    Ref<Sprite> pic;
    FIELDS_AFTER(MapThing, pic)
    Shared<ItemAttribute> itemAttribute;
    Ref<script_build> MinDistanceStore;                // to which it is being carried

    static script_item& make(const Shared<ItemAttribute>& record);
    static script_item& drop(int item, int count, Vec2 from);  // a new pile, which leaps out from there

    std::string title() const override;
    void highlight(bool on) override;
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void MovingItemInterrupt() override;
    std::string StateInfoText() const override;
    std::string adviceText() const override;
    // The store has room for it, or keeps some for it.
    bool fits() const { return reserved || !model().IsExceedStoreLimit(itemAttribute->Id, itemAttribute->Num); }
    void made() override { WorkId = Carrying; }

private:
    BaseAttribute& progress() const override { return *itemAttribute; }
    script_build* GetNearestStore(bool tellsOfNone = false) const;  // also one that is still being built; tellsOfNone: with a tip
    void ChangeTempStoreLimit(bool isRemove);          // keeps room for it in the store, or gives that up
    void raise(float height, float seconds);           // to that height above the ground, in units
    Task carry(Ref<script_npc> carrier);
    Task deliver();
    bool reserved = false;                             // room is kept for it: it is being carried
};
