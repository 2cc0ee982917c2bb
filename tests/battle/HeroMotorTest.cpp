/*
 * Drives the hero's movement from two ends: CharacterInput gets stick vectors directly, or a
 * Joystick on a canvas gets pointer events, and the velocity of the motor's rigid body shows the
 * result. Another test calls the motor's search for dropped items by hand. Pointer events are
 * followed by a short pass() before the speed is read.
 */
#include "support/HeroInFight.h"
#include "battle/flow/ItemDrop.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/Joystick.h"
#include "battle/skills/fufaSkill.h"
#include "core/FactroyManager.h"
#include "engine/ui/Controls.h"

namespace {

class HeroMotor : public HeroInFight {
protected:
    CharacteMotor& motor() { return *game.fightCtrl->chMotor; }
    Vec2 speed() { return motor().thisRigidbody2d->velocity; }
};

TEST_F(HeroMotor, TheStickGivesTheDirectionAndTheHeroLooksThere) {
    hero().baseSpeed = 3;
    CharacterInput& input = hero().object().add<CharacterInput>();
    // One stick has length 0.3, the other 1, and both must give full speed: only the direction
    // counts.
    for (const Vec2 stick : {Vec2{0.3f, 0}, {-0.6f, 0.8f}}) {
        input.JoystickMove(stick);
        EXPECT_NEAR(speed().length(), hero().getSpeed(), 1e-4);
        EXPECT_EQ(speed().x > 0, stick.x > 0);
        EXPECT_EQ(motor().isMovtoRight, stick.x > 0);
    }
    input.isAllowControl = false;                      // something else moves the hero: it keeps its speed
    input.JoystickMove({1, 0});
    EXPECT_LT(speed().x, 0);
    input.JoystickMoveEnd();
    EXPECT_EQ(speed(), Vec2{});
    input.isAllowControl = true;
    input.JoystickMove({1, 0});
    // A dead hero stops at the next stick event, although it was running before.
    hero().HP = 0;
    input.JoystickMove({1, 0});
    EXPECT_EQ(speed(), Vec2{});
}

TEST_F(HeroMotor, GathersWhatIsNearOnce) {
    Templates::addText("itemDrop : ItemDrop : Collider shape=box\n", "test");
    const auto drop = [](Vec2 at, dropType type, int id = 0) {
        ItemDrop& made = FactroyManager::CreactUIPrefab("itemDrop", at)->need<ItemDrop>();
        made.Init(type, id, ZhuangBeiQuality::Huang, 1);
        return Ref<ItemDrop>(made);
    };
    // Pill and equipment lie nearer than the experience at 1.5 that is gathered, so it is their
    // type, not the distance, that keeps them on the ground.
    const Ref<ItemDrop> near = drop({1.5f, 0}, dropType::exp), far = drop({4, 0}, dropType::exp), pill = drop({1, 0}, dropType::yao);
    const Ref<ItemDrop> piece = drop({0, 1}, dropType::zhuangbei, 5), orb = drop({5, 0}, dropType::hzlh, 2);
    const auto scan = [&](int times) {
        for (; times > 0; --times) {
            game.fightCtrl->flyTimes += 0.2f;
            motor().CheckDropItemRay2DForCircle();
            pass(0.2);
        }
    };
    scan(6);
    // Six scans must not count the same item twice.
    EXPECT_EQ(game.curFightExp, 1);
    EXPECT_FALSE(near->object().active());
    EXPECT_FALSE(near->flying);
    for (const Ref<ItemDrop>& left : {far, pill, piece, orb}) EXPECT_TRUE(left->object().active());
    pass(15);
    scan(1);
    EXPECT_FALSE(orb->object().active());              // an orb that nobody picks up goes in the end
}

TEST_F(HeroMotor, TheStickFollowsTheThumbAndTellsWhenItIsLetGo) {
    Templates::addText("stick anchor=left+bottom pivot=0,0 size=560,470 : Joystick\n  base at=-110,-75\n    knob\n", "test");
    Object& canvas = Object::make("Canvas");
    canvas.add<Canvas>();
    Templates::wake(*Templates::make("stick"), &canvas, {});
    hero().object().add<CharacterInput>();
    pass(0.04);
    const Vec2 thumb = Pointer::spotOf(*Joystick::shownOne->object().findBelow("knob"));
    // Moves are given in canvas units and scaled to pixels, so the test doesn't depend on the size
    // of the screen.
    const float unit = Canvas::pixelsPerUnit();
    Pointer::press(0, thumb);
    pass(0.04);
    EXPECT_EQ(speed(), Vec2{});
    Pointer::move(0, thumb + Vec2{0, -90} * unit);     // pixels grow downward
    pass(0.04);
    EXPECT_GT(speed().y, 0);
    EXPECT_NEAR(speed().x, 0, 1e-3);
    Pointer::press(1, thumb + Vec2{40, 0} * unit);
    pass(0.04);
    Pointer::release(1);
    pass(0.04);
    EXPECT_GT(speed().y, 0) << "another finger beside it changes nothing";
    Pointer::release(0);
    pass(0.2);
    EXPECT_EQ(speed(), Vec2{});
    EXPECT_LT((areaOf(*Joystick::shownOne->object().find("base")).position - Vec2{-110, -75}).length(), 1) << "back in its corner";
    Object& window = Object::make("window", &canvas);
    areaOf(window).stretch();
    // This image covers the canvas and catches the press, so the stick has to accept a finger
    // whose press went to something else.
    window.add<Image>().takesTouches = true;
    Pointer::press(0, thumb);
    pass(0.04);
    window.activate(false);
    pass(0.04);
    Pointer::move(0, thumb + Vec2{90, 0} * unit);
    pass(0.04);
    EXPECT_GT(speed().x, 0) << "put down while a window was open";
    Pointer::release(0);
    pass(0.04);
    Pointer::key('a', true);
    pass(0.04);
    EXPECT_LT(speed().x, 0);
    // No time passes before the check: switching the stick off must itself stop the hero, even
    // with the key still down.
    Joystick::shownOne->object().activate(false);      // a panel takes its place
    EXPECT_EQ(speed(), Vec2{});
    // The 'a' key is still held, and Pointer is shared, so the next test would start with it
    // pressed.
    Pointer::clear();
}

}  // namespace
