#pragma once
#include "battle/flow/LandscapeView.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "hub/UI_StageInfoView.h"

// The road over the map: places the ten stages along it and draws the way between them.
class StageRoad : public Control {
public:
    static constexpr Vec2 kStage{112, 138};            // room that one stage takes
    int reached = 0;                                   // stages of this page that are open
    void show(std::string_view positions);             // "x:y,x:y", of a map of 1065 x 492
    List<Vec2> course() const;                         // the stages and the places midway, in the world
    void lay() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    void spread(Vec2 size);
    Vec2 along(int i, float t) const;
    List<Vec2> given, spots;                           // the stages as the page places them, and where they stand here
    Vec2 spreadFor;                                    // the size for which `spots` holds
};

// Stage map: pick a stage, pay stamina, fight. Eight pages of ten stages.
class selcetStageUI : public Component {
public:
    int curLookStageID = 0;                            // marked on the map: the next battle
    int mapIndex = 1, startStageId = 1;                // page, and its first stage

    void showStage();                                  // the page
    void showStage(const stage& row);                  // what one stage holds
    void showStageReward(int mapid);
    void onGetStageAward(const Ref<Object>& cell);     // a chest was tapped
    void addMapIndex() { turnTo(mapIndex < getMapNum() ? mapIndex + 1 : 1); }
    void reduceMapIndex() { turnTo(std::max(1, mapIndex - 1)); }
    int getMapNum() const;
    FIELDS(rootimage, backPic, land, road, vx, side, fight, txtStage, txtTili, infoView, stageReward, rewardPanel, rewardContent)
    static void messages(auto&& on) { on("onGetStageAward", &selcetStageUI::onGetStageAward); }
    void made() override;
    void shown() override;
    void frame() override;
    void lateFrame() override;

private:
    void makeRoad();
    void makeDoors();
    Button& button(std::string_view name) const { return object().findBelow(name)->need<Button>(); }
    RedDot& dot(std::string_view on, std::string_view name) const { return button(on).object().find(name)->need<RedDot>(); }
    bool roadGoesOn() const;
    void turnTo(int page);
    void selectStage(int stage);
    void fit();
    void openMode(std::string_view screen);
    void startBattle();
    void startChapter(int chapter);
    void getStamina();
    void showPresents();
    void showPlace();
    Task loadLooks();

    Ref<Object> rootimage, vx, side, fight, stageReward, rewardPanel, rewardContent;
    Ref<Image> backPic;
    Ref<LandscapeView> land;
    Ref<StageRoad> road;
    Ref<Text> txtStage, txtTili;
    Ref<UI_StageInfoView> infoView;
    List<Ref<Object>> listButtons;
    float tiliTick = 0;                                // s since the stamina was told
    bool fitted = false;               // to the screen's shape
};
