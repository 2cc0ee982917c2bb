#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "state/records/recoveFightStage.h"

// Small cells of the battle's lists.

class equipBuffRander : public Component {             // an equipment effect and its stacks
public:
    Ref<Image> imgBuff;
    Ref<Text> txtNum;
    int id = 0;                                        // piece of equipment

    void Init(int id, int num);                        // num: stacks, shown from 2 on
    void Init(const std::string& icon, int num);
    FIELDS(imgBuff, txtNum)
};

class equipIconRander : public Component {             // a perk that was chosen, and its level
public:
    Ref<Image> imgBack, imgIconn;
    Ref<Text> txtLv;
    Ref<Button> btnClick;
    int id = 0;                                        // perk; 0: an empty cell

    void init(int id);
    int getId() const { return id; }

    FIELDS(imgBack, imgIconn, txtLv, btnClick)
    static void messages(auto&& on) { on("init", &equipIconRander::init); }
    void made() override;

private:
    void showLevel(int level, bool most);              // most: it can't rise any more
};

class HateRecodeRander : public Component {            // the damage of one skill, buff or weapon
public:
    enum Kind : int { Skill = 1, Buff = 2, Weapon = 3 };
    int id = 0;                                        // of the skill, buff or weapon
    int type = 0;                                      // Kind
    hateRecode hateInfo;
    Ref<Image> icon;
    Ref<Text> textName, textHate;

    void init(int type, int id, const hateRecode& hate, int64_t count);  // count: casts; 0 isn't told
    FIELDS(icon, textName, textHate)
};

class hateManager : public Component {};               // does nothing; a template may name it

class BuffManager;
class buffRander;
std::string hitPointsText(double hp, double maxhp);    // "now/most" of a boss; great figures in 亿 (1e8) or 京 (1e16)
// Of a boss. `cells` becomes the icons that were there and stay, by buff.
void showBuffIcons(BuffManager& buffs, Object& parent, Dict<int, Ref<buffRander>>& cells);
