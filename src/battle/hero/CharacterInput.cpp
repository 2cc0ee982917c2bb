#include "battle/hero/CharacterInput.h"
#include "battle/hero/Joystick.h"
#include "engine/object/Time.h"

static const Registered<CharacterInput> entry("CharacterInput");

void CharacterInput::made() { chMotor = object().get<CharacteMotor>(); }

void CharacterInput::frame() {  // the stick may come after the hero
    if (joystick || !Joystick::shownOne) return;
    joystick = Joystick::shownOne;
    joystick->moved.listen(*this, "hero", [this](Vec2 stick) { JoystickMove(stick); });
    joystick->released.listen(*this, "hero", [this] { JoystickMoveEnd(); });
}

bool CharacterInput::IsCompterAllowControl() const { return Time::scale() == 0 || !isAllowControl; }

void CharacterInput::JoystickMove(Vec2 stick) {
    if (IsCompterAllowControl()) chMotor->standAnimation();  // pushed or carried, he doesn't run
    else chMotor->Move(-stick.x, stick.y);
}

// Also while something else moves the hero: else he would run on after it, with nobody at the stick.
void CharacterInput::JoystickMoveEnd() { chMotor->StopMove(); }
