#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "state/records/recoveFightStage.h"

// Small cells of the battle's lists.

class equipBuffRander : public Component {             // an equipment effect and its stacks
public:
    Ref<Image> imgBuff;
    Ref<Text> txtNum;
    int id = 0;                                        // equipment

    void Init(int id, int num);
    void Init(const std::string& icon, int num);
    FIELDS(imgBuff, txtNum)
};

class equipIconRander : public Component {             // a perk that was chosen, and its level
public:
    Ref<Image> imgBack, imgIconn;
    Ref<Text> txtLv;
    Ref<Button> btnClick;
    int id = 0;                                        // perk

    void init(int id);
    int getId() const { return id; }

    FIELDS(imgBack, imgIconn, txtLv, btnClick)
    static void messages(auto&& on) { on("init", &equipIconRander::init); }
    void made() override;

private:
    void showLevel(int level, bool most);
};

class HateRecodeRander : public Component {            // the damage of one skill, buff or weapon
public:
    enum Kind : int { Skill = 1, Buff = 2, Weapon = 3 };
    int id = 0, type = 0;
    hateRecode hateInfo;
    Ref<Image> icon;
    Ref<Text> textName, textHate;

    void init(int type, int id, const hateRecode& hate, int64_t count);
    FIELDS(icon, textName, textHate)
};

class hateManager : public Component {};

class BuffManager;
class buffRander;
std::string hitPointsText(double hp, double maxhp);    // of a boss: those of the greatest are told in 亿
void showBuffIcons(BuffManager& buffs, Object& parent, Dict<int, Ref<buffRander>>& cells);  // of a boss; cells: by buff
