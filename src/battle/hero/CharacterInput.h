#pragma once
#include "battle/hero/CharacteMotor.h"

class Joystick;

// Hands the player's stick on to the hero, while the player may move it.
class CharacterInput : public Component {
public:
    Ref<Joystick> joystick;
    Ref<CharacteMotor> chMotor;
    bool isAllowControl = true;        // off while something else moves the hero

    bool IsCompterAllowControl() const;  // true while the player may not move the hero
    void JoystickMove(Vec2 stick);
    void JoystickMoveEnd();

    void made() override;
    void frame() override;
};
