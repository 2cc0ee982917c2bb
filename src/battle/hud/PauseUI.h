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
    Ref<Object> imgTuJianTips;                         // they are secret without star 21
    Ref<Image> rootimage;
    Ref<Toggle> togZhengDong, togJieNeng;              // vibration; 30 frames a second
    Ref<Toggle> togSpeedSelectEntries;                 // quick choice of perks
    Ref<Toggle> togClosePiaoXue;                       // no numbers fly up
    Ref<Toggle> togSkillalpha;                         // bullets are see-through,
    Ref<Slider> alphaSlider;                           // so much
    Ref<Object> iniftips;                              // note for the endless mode
    Ref<Text> txtStage;

    void show();
    void Init();
    void InitGet();
    void InitTuJian();

    static void fields(auto& self, auto&& field) {
        field("btnClose", self.btnClose); field("btnGoOn", self.btnGoOn); field("btnDropFight", self.btnDropFight);
        field("btnYinXiao", self.btnYinXiao);
        field("btnYingXiao2", self.btnYingXiao2); field("btnYingYue", self.btnYingYue); field("btnYingYue2", self.btnYingYue2);
        field("comfigPanel", self.comfigPanel); field("btnComfigOK", self.btnComfigOK);
        field("btnComfigCancel", self.btnComfigCancel); field("listFaBao", self.listFaBao); field("listEquip", self.listEquip);
        field("listTuJianContent", self.listTuJianContent); field("imgTuJianTips", self.imgTuJianTips);
        field("rootimage", self.rootimage); field("togZhengDong", self.togZhengDong); field("togJieNeng", self.togJieNeng);
        field("togSpeedSelectEntries", self.togSpeedSelectEntries); field("togClosePiaoXue", self.togClosePiaoXue);
        field("togSkillalpha", self.togSkillalpha); field("alphaSlider", self.alphaSlider); field("iniftips", self.iniftips);
        field("txtStage", self.txtStage);
    }
    static void messages(auto&& on) { on("show", &PauseUI::show); }
    void made() override;
    void hidden() override;

private:
    void enter();
    List<std::pair<Ref<Toggle>, int GameRuning::*>> options() const;
    void keepOptions();
    void close();
    void leaveFight();
};

class hengchengRander : public Component {             // a fusion: seen, or still a shadow
public:
    Ref<Image> ground, imgBack;
    Ref<Text> txtName;
    FIELDS(ground, imgBack, txtName)
    void init(int id);
};
