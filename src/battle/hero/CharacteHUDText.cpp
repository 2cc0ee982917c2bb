/*
 * Turns values and phrases into requests to the scene's floating-text hud. Numbers pass through
 * one builder, number(), and differ there in size, style and motion; TextHUD() fills in its own
 * settings for words. Both start from the record that info() makes, and both do nothing when there
 * is no hud.
 */
#include "battle/hero/CharacteHUDText.h"
#include "core/pure/Global.h"

static const Registered<CharacteHUDText> entry("CharacteHUDText");
using Motion = FloatNumHud::TextAnimationType;

void CharacteHUDText::made() {
    // Looked up here and kept, so the hud has to exist before this component is made for its
    // defaults to be set.
    HUDRoot = FloatNumHud::instance;
    if (!HUDRoot) return;
    // The hud's own defaults. They hold wherever a unit has this, whatever the hud's template says.
    HUDRoot->FadeSpeed = 89;
    HUDRoot->FloatingSpeed = 21;
    HUDRoot->FactorMultiplier = 0.11f;
    HUDRoot->DelayStay = 0.11f;
}

HUDTextInfo CharacteHUDText::info(const std::string& text, int size) const {
    HUDTextInfo info(object(), text);
    info.Size = size;
    info.Speed = float(speed);
    info.Side = FloatNumGuidance::Down;
    return info;
}

void CharacteHUDText::number(int value, Vec2 position, int size, TextMeshType style, Motion motion) {
    if (!HUDRoot) return;
    HUDTextInfo shown = info(std::to_string(value), size);
    shown.VerticalAceleration = -2;
    shown.VerticalFactorScale = verticalFactorScale;
    shown.VerticalPositionOffset = 0;
    shown.AnimationType = motion;
    HUDRoot->NewText(shown, position, style, true);  // in the drawn digits of its style
}

void CharacteHUDText::DamgeHUD(int value, Vec2 position) { number(value, position, size, TextMeshType::Damage, Motion::PingPong); }
// The product is taken before the whole-number division: 22 gives 66 / 2 = 33, while 23 gives 69 /
// 2 = 34, the half being cut off. Writing 3 / 2 first would give 1 and no growth.
void CharacteHUDText::DoubleDamageHUD(int value, Vec2 position) { number(value, position, size * 3 / 2, TextMeshType::DoubleDamage, Motion::None); }
void CharacteHUDText::TreatHUD(int value, Vec2 position) { number(value, position, size, TextMeshType::Treat, Motion::None); }
void CharacteHUDText::ReplyMpHUD(int value, Vec2 position) { number(value, position, size, TextMeshType::ReplyMp, Motion::None); }

void CharacteHUDText::TextHUD(const std::string& text) {
    if (!HUDRoot) return;
    HUDTextInfo shown = info(text, 6);
    shown.VerticalAceleration = 0.2f;
    shown.VerticalFactorScale = Global::RDFloat(1.2f, 20);  // each at a pace of its own, so that words part
    shown.VerticalPositionOffset = -1;
    shown.AnimationType = Motion::SmallToNormal;
    shown.ExtraDelayTime = 0.1f;
    shown.FadeSpeed = 300;
    HUDRoot->NewText(shown, false);
}
