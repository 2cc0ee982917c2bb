#pragma once
#include "battle/hud/FloatNumHud.h"
#include "engine/data/FieldList.h"

// Numbers that rise over the unit it stands on, and words that sink from its top; for templates and the events of animations. Hits
// don't use it: their numbers are the template FightNum.
class CharacteHUDText : public Component {
public:
    Ref<FloatNumHud> HUDRoot;          // the scene's
    int size = 22;                     // of a plain number; critical hits are half as large again
    int speed = 11;                    // handed to the hud, which has no use for it
    float verticalFactorScale = 0.5f;  // what the factor of a number's upright drift grows by in a second

    // Positions are in the world.
    void DamgeHUD(int value, Vec2 position);
    void DoubleDamageHUD(int value, Vec2 position);  // a critical hit
    void TreatHUD(int value, Vec2 position);         // healed
    void ReplyMpHUD(int value, Vec2 position);       // spirit power gained
    void TextHUD(const std::string& text);
    void ButtonDamge() {}                            // unused

    FIELDS(size, speed, verticalFactorScale)
    static void messages(auto&& on) { on("TextHUD", &CharacteHUDText::TextHUD); }
    void made() override;

private:
    HUDTextInfo info(const std::string& text, int size) const;
    void number(int value, Vec2 position, int size, TextMeshType style, FloatNumHud::TextAnimationType motion);
};
