#pragma once
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/ui/Controls.h"

// Small cells that many lists and panels are made of.

// A buff over the battle with its stacks; a press shows what it does.
class buffRander : public Button {
public:
    Ref<Image> imgBuff;
    Ref<Text> txtNum;
    int id = 0;
    Ref<Object> objInfo;                               // unused
    void Init(int id, int num);                        // num: stacks
    void setNum(int num) { txtNum->set(std::to_string(num)); }
    int getBuffNum() const;
    int getBuffId() const { return id; }

    FIELDS_AFTER(Button, imgBuff, txtNum)
    void made() override;
};

std::string buffInWords(int id);                      // its name, what it does and how much

class buffInfoRander : public Component {              // a buff in words
public:
    int id = 0;
    Ref<Text> txtInfo;
    void Init(int id);
    FIELDS(txtInfo)
};

class buffIcon : public Component {                    // over a unit that was hit
public:
    Ref<Sprite> buffSpriteRender;
    void init(int buffid);
    FIELDS(buffSpriteRender)
};

class BulletRander : public Component {                // a template, and how many of it the pools hold
public:
    Ref<Text> str1, str2;
    void init(std::string strname, int num);
    FIELDS(str1, str2)
};

class attrRander : public Component {                  // an attribute of a disciple
public:
    Ref<Image> bk;
    Ref<Text> txtNum;
    void Init(int attrType, int64_t attrVal);          // attrType: row of npc_buff_type_dic
    FIELDS(bk, txtNum)
};

class attrAddRander : public Component {               // an attribute and what is added to it
public:
    Ref<Text> txt, txtAdd;
    void Init(std::string a, std::string b);
    FIELDS(txt, txtAdd)
};
