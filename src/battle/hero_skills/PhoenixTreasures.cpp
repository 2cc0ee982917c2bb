#include "battle/hero/charStatus.h"
#include "battle/hero_skills/TreasureSkill.h"
#include "battle/skills/BulletSetting.h"
#include "battle/skills/Roster.h"
#include "engine/data/FieldList.h"
#include "engine/object/Tween.h"

// Treasures of the fire phoenix, skill 501.

// Two phoenixes fly apart from the middle of the view, each over a sea of flames.
class Skill50101 : public TreasureSkill {
public:
    Ref<Object> leftBird, rightBird, leftHuo, rightHuo;        // huo: flames
    FIELDS(leftBird, rightBird, leftHuo, rightHuo)

private:
    Task DeploySkill() override {
        replaces(501);
        leap(leftBird);
        leap(rightBird);
        for (const Ref<Object>& flames : {leftHuo, rightHuo}) {
            flames->activate(false);           // they begin anew
            flames->activate(true);
            BulletSetting::setBullet(*flames, row());
            flames->setLocalScale(1);          // a bonus on range doesn't widen them
            burn(*flames, 50101);
        }
        co_return;
    }
    Task leap(Ref<Object> bird) {
        constexpr float kFlight = 1.4f;    // s
        bird->activate(true);
        bird->setLocalPosition({0, 1.5f});
        // Out of the view, each the way that its template turns it.
        moveLocalTo(*bird, bird->right() * 22 + Vec2{0, 3}, kFlight).ease(Ease::InQuad);
        co_await seconds(kFlight);
        bird->activate(false);
    }
};
static const Registered<Skill50101> pair("Skill50101");

// One phoenix dives down on the hero's place and bursts into flames.
class Skill50102 : public TreasureSkill {
public:
    Ref<Object> bird, bulletObject;
    FIELDS(bird, bulletObject)

private:
    Task DeploySkill() override {
        replaces(501);
        bulletObject->activate(false);
        bird->activate(true);
        co_await seconds(0.8f);
        bird->activate(false);
        bulletObject->activate(true);
        BulletSetting::setBullet(*bulletObject, row());        // a bonus on range widens these
        burn(*bulletObject, 50102);
    }
};
static const Registered<Skill50102> single("Skill50102");

// A wall of fire that gathers for 3 s and burns deep. It comes beside skill 501, whose place the other two take.
class Skill50103 : public TreasureSkill {
    Task DeploySkill() override {
        const Ref<Object> bulletGo = shoot(0, "fabao_dinglinghuo_hc2_3_1");
        bulletGo->setLocalPosition({-13, 0});          // the wall reaches from there to the right, past the hero
        hits(*bulletGo).buff = BUFF::ZHUOSHAO;
        hits(*bulletGo).addbuffLay = 20 + hero().getSkillAddAttr(50103, AttrType::ATTR_NEWFABAO_ADDZHUOSHAO);
        bulletGo->need<Collider>().enable(false);
        co_await seconds(3);
        if (bulletGo.sameUse()) bulletGo->need<Collider>().enable(true);
    }
};

static const Roster roster{
    {.ids = {50101}, .script = script<Skill50101>},
    {.ids = {50102}, .script = script<Skill50102>},
    {.ids = {50103}, .script = script<Skill50103>},
};
