#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

struct GameRuning;

// The pause menu: what was chosen so far, the fusions, options, and the way out.
class PauseUI : public Component {
public:
    Ref<Button> btnClose, btnGoOn, btnDropFight;
    Ref<Button> btnYinXiao, btnYingXiao2;              // sounds: are on, are off
    Ref<Button> btnYingYue, btnYingYue2;               // music
    Ref<Object> comfigPanel;                           // asks before leaving
    Ref<Button> btnComfigOK, btnComfigCancel;
    Ref<Object> listFaBao, listEquip;                  // chosen skills and attributes
    Ref<Object> listTuJianContent;                     // fusions
    Ref<Object> imgTuJianTips;                         // fusions are secret without star 21
    Ref<Image> rootimage;
    Ref<Toggle> togZhengDong, togJieNeng;              // vibration; 30 frames a second
    Ref<Toggle> togSpeedSelectEntries;                 // quick choice of perks
    Ref<Toggle> togClosePiaoXue;                       // no numbers fly up
    Ref<Toggle> togSkillalpha;                         // bullets are see-through
    Ref<Slider> alphaSlider;                           // how much they are
    Ref<Object> iniftips;                              // note for the endless mode
    Ref<Text> txtStage;

    void show();                                       // holds the battle
    void Init();                                       // fills all lists:
    void InitGet();                                    // what was chosen,
    void InitTuJian();                                 // and the fusions
    FIELDS(btnClose, btnGoOn, btnDropFight, btnYinXiao, btnYingXiao2, btnYingYue, btnYingYue2, comfigPanel, btnComfigOK, btnComfigCancel,
           listFaBao, listEquip, listTuJianContent, imgTuJianTips, rootimage, togZhengDong, togJieNeng, togSpeedSelectEntries,
           togClosePiaoXue, togSkillalpha, alphaSlider, iniftips, txtStage)
    static void messages(auto&& on) { on("show", &PauseUI::show); }
    void made() override;
    void hidden() override;

private:
    List<std::pair<Ref<Toggle>, int GameRuning::*>> options() const;  // each toggle with the setting that it shows; 1: on
    void keepOptions();                                // takes the toggles over into the settings
    void close();
    void leaveFight();
};

class hengchengRander : public Component {             // a fusion: seen, or still a shadow
public:
    Ref<Image> ground, imgBack;                        // frame; the skill's picture
    Ref<Text> txtName;
    FIELDS(ground, imgBack, txtName)
    void init(int id);                                 // of the fused skill
};
