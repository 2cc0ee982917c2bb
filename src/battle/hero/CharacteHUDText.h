#pragma once
#include "battle/hud/FloatNumHud.h"
#include "engine/data/FieldList.h"

// Numbers and words that rise over the unit it stands on; for templates and the events of animations.
class CharacteHUDText : public Component {
public:
    Ref<FloatNumHud> HUDRoot;          // the scene's
    int size = 22, speed = 11;
    float verticalFactorScale = 0.5f;  // how the numbers spread

    void DamgeHUD(int damge, Vec2 position);
    void DoubleDamageHUD(int damge, Vec2 position);
    void TreatHUD(int damge, Vec2 position);
    void ReplyMpHUD(int damge, Vec2 position);
    void TextHUD(const std::string& text);
    void ButtonDamge() {}

    FIELDS(size, speed, verticalFactorScale)
    static void messages(auto&& on) { on("TextHUD", &CharacteHUDText::TextHUD); }
    void made() override;

private:
    HUDTextInfo info(const std::string& text, int size) const;
    void number(int value, Vec2 position, int size, TextMeshType style, FloatNumHud::TextAnimationType motion);
};
