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
    int reached = 0;                                   // how many stages are open, from the first of this page on
    void show(std::string_view positions);             // "x:y,x:y" of the page's stages, as strMapPointPostion has them
    List<Vec2> course() const;                         // the stages and the places midway, in the world
    void lay() override;
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;

private:
    void spread(Vec2 size);                            // finds `spots` for a road of that size
    Vec2 along(int i, float t) const;                  // a share `t` of the way from stage i, from 0, to the next, on a smooth line
    List<Vec2> given, spots;                           // the stages as the page places them, and where they stand here
    Vec2 spreadFor;                                    // the size for which `spots` holds
};

// Stage map: pick a stage, pay stamina, fight. Eight pages of ten stages.
class selcetStageUI : public Component {
public:
    int curLookStageID = 0;                            // the chosen stage: the next battle
    int mapIndex = 1, startStageId = 1;                // the page, from 1, and the id of its first stage

    void showStage();                                  // the page
    void showStage(const stage& row);                  // what one stage holds
    void showStageReward(int mapid);                   // how far the presents of that page are
    void onGetStageAward(const Ref<Object>& cell);     // a chest was tapped
    void addMapIndex() { turnTo(mapIndex < getMapNum() ? mapIndex + 1 : 1); }  // round, though the last page has no arrow
    void reduceMapIndex() { turnTo(std::max(1, mapIndex - 1)); }
    int getMapNum() const;                             // how many pages there are
    FIELDS(rootimage, backPic, land, road, vx, side, fight, txtStage, txtTili, infoView, stageReward, rewardPanel, rewardContent)
    static void messages(auto&& on) { on("onGetStageAward", &selcetStageUI::onGetStageAward); }
    void made() override;
    void shown() override;
    void frame() override { fit(); }
    void lateFrame() override;

private:
    void makeRoad();
    void makeDoors();
    Button& button(std::string_view name) const { return object().findBelow(name)->need<Button>(); }
    RedDot& dot(std::string_view on, std::string_view name) const { return button(on).object().find(name)->need<RedDot>(); }
    bool roadGoesOn() const;                           // the newest stage isn't the chosen one: red dots lead to it
    void turnTo(int page);
    void selectStage(int stage);
    void fit();                                        // to the screen's shape
    void openMode(std::string_view screen);
    void startBattle();
    void startChapter(int chapter);
    void getStamina();
    void showPresents();                               // those of the page, for clearing so many stages
    void showPlace();
    Task loadLooks();                                  // of maps and monsters

    Ref<Object> rootimage, vx;                         // all but the landscape; the mark on the chosen stage
    Ref<Object> side, fight;                           // the right edge: the card of the stage, and what begins the battle
    Ref<Object> stageReward, rewardPanel, rewardContent;  // the button of the presents; their window, and its list
    Ref<Image> backPic;                                // behind the page's name
    Ref<LandscapeView> land;                           // the page's region, below everything
    Ref<StageRoad> road;
    Ref<Text> txtStage, txtTili;
    Ref<UI_StageInfoView> infoView;
    List<Ref<Object>> listButtons;                     // the page's stages
    bool fitted = false;
};
