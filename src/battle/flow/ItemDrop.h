#pragma once
#include "config/C.h"
#include "engine/contact/Collider.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Drawable.h"
#include "engine/object/Task.h"

enum class dropType {
    exp = 1,    // orb of experience
    yao,        // healing pill
    baoxiang,   // chest
    get1exp,    // magnet: draws in all experience
    exp_jianmo, // pill of the sword demon
    zhuangbei,  // equipment
    hzlh,       // orb for the formation of heroes 13 and 131, SkillBaGua6002
    item        // goods found in the herb valley or the rooms
};

// Lies on the battle field until the hero takes it. Pills, chests and magnets are taken by touching them, the rest by
// the hero's motor (CharacteMotorDrops.cpp) from some way off.
//
//     if (Object* drop = FactroyManager::CreactUIPrefab("itemDrop", place)) drop->need<ItemDrop>().Init(dropType::exp);
class ItemDrop : public Component {
public:
    bool flying = false;               // on its way to the hero
    dropType thistype = dropType::exp;
    int thiszbid = 0;                  // equipment, item or kind of orb (1 to 4); 0 for the other kinds
    ZhuangBeiQuality thiszbQuality = ZhuangBeiQuality::Huang;  // of equipment
    int itemCount = 0;                 // of an item
    Ref<Sprite> spriteRender;
    Ref<Object> gameBaoXiang1, gameBaoXiang2, gameYaoVX, gameZhuangBeiVX, gameItemVX;  // lights of its kind
    std::string strZhuangBeiVX;        // template of the equipment's light
    Ref<Collider> box2D;               // off: nobody touches it, and the motor's scan passes over one of the kind `item`
    float dropTick = 0;                // engine time (s) of `Init`

    void Init(dropType type, int zbid = 0, ZhuangBeiQuality zhuangbeiQualiey = ZhuangBeiQuality::Huang, int itemcount = 1);
    dropType getDropType() const { return thistype; }
    static Vec2 GetNewPosition(Vec2 p);  // inside the map: from outside back to its edge and up to 5 units further
    FIELDS(spriteRender, box2D)
    void made() override;
    void touched(const Touch& touch) override;

private:
    Task CheckDropPosition();
    Task showIcon();
    void shine();
    void loseLights();
};
