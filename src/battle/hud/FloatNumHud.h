#pragma once
#include "battle/skills/Curve.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Batch.h"
#include "engine/ui/Canvas.h"

enum class TextMeshType : int { No, Damage, DoubleDamage, Treat, ReplyMp };  // hits, critical hits, heals, spirit power
enum class FloatNumGuidance : int { Up, Down, Left, Right, LeftUp, RightUp, LeftDown, RightDown };  // where it drifts

class FloatNumText;
struct HUDTextInfo;

// Numbers and words that float over units of the battle; one for the scene. The settings stand in its template, and
// CharacteHUDText changes four of them.
class FloatNumHud : public Component {
public:
    enum class TextAnimationType : int { PingPong, HorizontalSmall, BigToSmall, SmallToNormal, None = 99 };
    enum class GameType : int { Mode3D, Mode2D, MChange2D };  // the first two size a text by its unit's collider
    static inline Ref<FloatNumHud> instance;

    Ref<Object> CanvasParent;              // the texts lie on it
    GameType m_Type = GameType::MChange2D;
    std::string TextPrefab = "HPMPTextMesh";   // where there is no pool
    float FadeSpeed = 89;                  // hundredths of the curve's time a second
    Curve FadeCurve{{{0, 1}, {1, 0}}};     // alpha by the curve's own time; a text as faint as its last point ends
    TextAnimationType m_TextAnimationType = TextAnimationType::None;
    float FloatingSpeed = 21, FactorMultiplier = 0.11f;  // canvas units a second that a text drifts: their product times Spot::factor
    float HideDistance = 40;               // units from the middle of the view; farther ones are not placed
    float DelayStay = 0.11f;               // s that a text holds still
    bool CanReuse = false;                 // a hit changes the text that its unit has, while that one holds; nothing sets it
    int MaxUses = 3;                       // such changes before a text fades
    float MaxViewAngle = 90;               // unused: all is seen from straight above
    bool DestroyTextOnDeath = true;        // a text goes with its unit; else it is left where it was

    List<Ref<FloatNumText>> texts;         // live ones, oldest first
    bool isPool = false;                   // they go back to the game's pool; else they are destroyed

    // pos: where a reused text goes, in the world; a new one floats over its unit. isInt: a whole number, drawn with the sprites
    // of its type.
    void NewText(const HUDTextInfo& info, Vec2 pos, TextMeshType textMeshType, bool isInt);
    void NewText(const HUDTextInfo& info, bool isInt) { NewText(info, {}, TextMeshType::No, isInt); }
    void NewText(std::string text, Object& target);  // words; unused
    void Despaw(Object& text);             // a text has ended
    FloatNumText* HaveUtil(const Ref<Object>& target) const;  // null when it has none that can take a hit
    FIELDS(CanvasParent, m_Type, TextPrefab, FadeSpeed, FadeCurve, m_TextAnimationType, FloatingSpeed, HideDistance, FactorMultiplier,
           DelayStay, CanReuse, MaxUses, MaxViewAngle, DestroyTextOnDeath)
    void made() override;
    void shown() override;
    void frame() override;
    void hidden() override;

private:
    FloatNumText* take(const HUDTextInfo& info);  // a new one; null without its template
    void reuse(FloatNumText& text, const HUDTextInfo& info, Vec2 pos) const;
    void set(FloatNumText& text, const HUDTextInfo& info) const;
    bool move(FloatNumText& text, float seconds) const;  // false: it has faded
};

// One request.
struct HUDTextInfo {
    Ref<Object> CacheTransform;            // the unit
    std::string Text;                      // words, or a whole number
    FloatNumGuidance Side = FloatNumGuidance::LeftUp;
    int Size = 12;                         // with MChange2D the font's size is (Size + 7) / 2, rounded down
    Colour Color = kWhite;
    float Speed = 10;                      // unused
    float VerticalAceleration = 1;         // factor of the upright drift when it starts,
    float VerticalFactorScale = 10;        // and what it grows by in a second
    FloatNumHud::TextAnimationType AnimationType = FloatNumHud::TextAnimationType::None;  // None: the hud's own
    float VerticalPositionOffset = 1;      // units over the unit's top
    float AnimationSpeed = 1;              // factor
    float ExtraDelayTime = 0, ExtraFloatSpeed = 0;  // added to the hud's DelayStay and FloatingSpeed
    std::string TextPrefab, TextPrefabName = "HPMPTextMesh";  // templates, without and with the pool
    float FadeSpeed = -1;                  // 0 or less: the hud's own

    HUDTextInfo(Object& target, std::string text) : CacheTransform(target), Text(std::move(text)) {}
};

// Draws a text with tags; digits come from the sheet of damage numbers.
class SpriteText : public Control {
public:
    std::string text;
    TextStyle style;

    static void fields(auto& self, auto&& field) {
        field("text", self.text); field("font", self.style.size); field("rim", self.style.rim); field("rimWidth", self.style.rimWidth);
    }
    void drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) override;
};

// One floating text. Most of its fields come from its HUDTextInfo, and are explained there.
class FloatNumText : public Control {
public:
    TextMeshType textMeshType = TextMeshType::No;
    Ref<Group> LayoutRoot;                 // fades with it
    Ref<SpriteText> m_TextMP;              // draws it
    bool isInt = false;                    // a number, drawn with sprites
    Colour m_Color = kWhite;
    FloatNumGuidance movement = FloatNumGuidance::Up;
    float Xcountervail = 0, Ycountervail = 0;  // drifted so far, canvas units
    int m_Size = 0;
    std::string m_text;                    // what it says
    Ref<Object> m_Transform;               // its unit
    float Yquickness = 0, YquicknessScaleFactor = 0;  // factor of the upright drift, and its growth a second
    float VerticalPositionOffset = 0, FadeSpeed = 0, FloatSpeed = 0;  // both speeds: the hud's, with what its info changes
    double Delay = 0;                      // engine time at which it stops holding
    bool isUtil = false;                   // it holds, and can take another hit
    int Uses = 0;                          // hits that changed it
    Vec2 pos;                              // world point that it floats over; 0: its unit
    float fadeCurveTime = 0;               // on the hud's FadeCurve
    std::string text;                      // the tags that draw a number; made once, as long as the number stays
    bool isSet = false;                    // they are made
    int picIndexOffset = 0, symbolIndex = 0;  // sprites: its 0, and the sign before the number

    void SetValue(std::string_view value); // digits become sprites
    void Claer();                          // ready for another life
    void PlayAnimation(FloatNumHud::TextAnimationType id, float speed);
    FIELDS(LayoutRoot, m_TextMP)
    void shown() override { isSet = false; }
    void bend(Affine& place, Paint& paint) const override;

    // ---- For the hud, each frame
    struct Spot { Vec2 at; float factor; };  // in the world; the unit's height in canvas units, with MChange2D always 30
    Spot spot(FloatNumHud::GameType type) const;
    void drift(float distance, float seconds);
    void place(const Spot& spot);

private:
    FloatNumHud::TextAnimationType motion = FloatNumHud::TextAnimationType::None;
    double motionBegan = 0;                // engine time
    float motionSpeed = 1;
};
