#pragma once
#include "engine/draw/Drawable.h"
#include "engine/ui/Controls.h"

// Small cells that many lists and panels are made of.

// A buff over the battle with its stacks; a press shows what it does.
class buffRander : public Button {
public:
    Ref<Image> imgBuff;
    Ref<Text> txtNum;
    int id = 0;
    Ref<Object> objInfo;                               // its owner's
    void Init(int id, int num);
    void setNum(int num) { txtNum->set(std::to_string(num)); }
    int getBuffNum() const;
    int getBuffId() const { return id; }

    static void fields(auto& self, auto&& field) { Button::fields(self, field); field("imgBuff", self.imgBuff); field("txtNum", self.txtNum); }
    void made() override;
};

std::string buffInWords(int id);                      // its name, what it does and how much

class buffInfoRander : public Component {              // a buff in words
public:
    int id = 0;
    Ref<Text> txtInfo;
    void Init(int id);
    static void fields(auto& self, auto&& field) { field("txtInfo", self.txtInfo); }
};

class buffIcon : public Component {                    // over a unit that was hit
public:
    Ref<Sprite> buffSpriteRender;
    void init(int buffid);
    static void fields(auto& self, auto&& field) { field("buffSpriteRender", self.buffSpriteRender); }
};

class BulletRander : public Component {                // a name and a count
public:
    Ref<Text> str1, str2;
    void init(std::string strname, int num);
    static void fields(auto& self, auto&& field) { field("str1", self.str1); field("str2", self.str2); }
};

class attrRander : public Component {                  // an attribute of a disciple
public:
    Ref<Image> bk;
    Ref<Text> txtNum;
    void Init(int attrType, int64_t attrVal);
    static void fields(auto& self, auto&& field) { field("bk", self.bk); field("txtNum", self.txtNum); }
};

class attrAddRander : public Component {               // an attribute and what is added to it
public:
    Ref<Text> txt, txtAdd;
    void Init(std::string a, std::string b);
    static void fields(auto& self, auto&& field) { field("txt", self.txt); field("txtAdd", self.txtAdd); }
};
