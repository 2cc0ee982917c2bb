#pragma once
#include "cave/map/Basefunc.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

// What stands and lies on the cave's map. Each `make` also puts it on the model's list.

// A building: placed, built up, finished, pulled down. What it does then is a BuildingFunc beside it.
class script_build : public MapThing {
public:
    int buildId = 0;
    std::string site = "img_dongfu_gongdi";            // pictures of its four stages, with _1 to _4
    bool glows = true;                                 // its pictures have a twin with _lit for the night
    Ref<Sprite> pic, lit, lamplight, cover, fill;
    Ref<Object> bar;
    Ref<WorldText> percentNum;
    FIELDS_AFTER(MapThing, buildId, site, glows, pic, lit, lamplight, cover, fill, bar, percentNum)
    Shared<BuildAttribute> buildAttribute;

    static script_build& make(const Shared<BuildAttribute>& record);
    static std::string startPlacing(const BuiltDongFu& row, Vec2 at);  // takes its cost; the refusal, or empty
    static cave::Goods materialsLacking(const BuiltDongFu& row);       // without the permit, which limits how many may stand
    static bool isRising(const BuiltDongFu& row);      // one of them is being built
    static int stageOf(float share);                   // of the site, 1 to 4

    const BuiltDongFu& row() const { return SD::BuiltDic.at(buildId); }
    bool finished() const { return buildAttribute->BuildCompleted; }
    bool isStore() const { return cave::isStore(row()); }
    bool feeds(const script_build& other) const;       // this is a spirit array, and the other stands within its reach
    void InitAction();                                 // once the whole map is back from the save
    void showPicture();                                // by stage; the hall's by the cave's rank

    void dragBy(Vec2 distance);                        // while it is being placed
    void moveToFreeGround();                           // the nearest, if there is any; people make way by themselves
    bool isOverlap() const;                            // with what doesn't step aside
    void showCover();
    void SelectPos();                                  // puts it down, if there is room
    void OnClickChaichu();                             // asks, then pulls the building down
    void destroyBuilder();                             // gives its cost back

    std::string title() const override { return row().Name; }
    void highlight(bool on) override;                  // a spirit array also shows its reach and what it feeds
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void UpdateProgress(int num) override { setProgressNum(ProgressNum() + float(num)); }
    void ProgressPercentEvent() override;
    std::string StateInfoText() const override { return finished() ? "" : FillAmount() > 0 ? "施工中" : "等待建设中"; }
    std::string adviceText() const override;
    void made() override { WorkId = Building; }

private:
    BaseAttribute& progress() const override { return *buildAttribute; }
    float reach() const;                               // of a spirit array; else 0
    void raiseDust() const;
    void complete();
    void releaseEverybody();
};

// A tree or rock: strikes throw out piles until nothing is left.
class script_resource : public MapThing {
public:
    int ResourceID = 0;
    int hurtPerDrop = 300, dropMultiply = 1;           // damage for a pile; factor on its size
    Ref<Sprite> pic;
    FIELDS_AFTER(MapThing, ResourceID, hurtPerDrop, dropMultiply, pic)
    Shared<ResourceAttribute> resourceAttribute;

    static script_resource& make(const Shared<ResourceAttribute>& record);
    const ResourceDongFu& row() const { return SD::ResourceDic.at(ResourceID); }

    std::string title() const override { return row().Name; }
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void UpdateProgress(int attack) override;
    void ProgressPercentEvent() override;
    std::string StateInfoText() const override;
    std::string adviceText() const override;
    void made() override;

private:
    BaseAttribute& progress() const override { return *resourceAttribute; }
    bool yieldsTo(const script_npc& npc) const;
    void ResourceLeftEvent();
};

// A pile on the ground, which somebody carries to the nearest warehouse.
class script_item : public MapThing {
public:
    Ref<Sprite> pic;
    FIELDS_AFTER(MapThing, pic)
    Shared<ItemAttribute> itemAttribute;
    Ref<script_build> MinDistanceStore;                // where it is being carried

    static script_item& make(const Shared<ItemAttribute>& record);
    static script_item& drop(int item, int count, Vec2 from);  // a new pile leaps out from there

    std::string title() const override;
    void highlight(bool on) override;
    Answer CooperRequire(const script_npc& npc) const override;
    void ShowEmoji(script_npc& npc) override;
    void EventAfter(script_npc& npc) override;
    void MovingItemInterrupt() override;
    std::string StateInfoText() const override;
    std::string adviceText() const override;
    bool fits() const { return reserved || !model().IsExceedStoreLimit(itemAttribute->Id, itemAttribute->Num); }
    void made() override { WorkId = Carrying; }

private:
    BaseAttribute& progress() const override { return *itemAttribute; }
    script_build* GetNearestStore(bool tellsOfNone = false) const;
    void ChangeTempStoreLimit(bool isRemove);
    void raise(float height, float seconds);
    Task carry(Ref<script_npc> carrier);
    Task deliver();
    bool reserved = false;                             // its count stands in TempStoreLimitDic
};
