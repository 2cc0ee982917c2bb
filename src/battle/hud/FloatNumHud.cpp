/*
 * Puts floating numbers and words over battle units and carries them from a request to their end.
 * NewText either changes a text that its unit still has holding or takes a new one from the pool
 * or a template, and the texts list keeps it alive. Each frame the hud moves the listed texts: a
 * text first holds still until its Delay, then drifts and fades along FadeCurve, and once faded is
 * given back. Positions are worked out in the world and turned into a canvas anchor, with the
 * drift kept apart as an offset in canvas units.
 */
#include "battle/hud/FloatNumHud.h"
#include "core/GameManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/contact/Collider.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RichText.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

static const Registered<FloatNumHud> hudEntry("FloatNumHud");
static const Registered<FloatNumText> textEntry("FloatNumText");
static const Registered<SpriteText> spriteEntry("SpriteText");
using Motion = FloatNumHud::TextAnimationType;

void FloatNumHud::made() {
    isPool = bool(GameManager::instance);
    instance = this;                       // units of the scene ask for it before anything is shown
}
// hidden() gives the instance up, so a hud that is shown again has to claim it again.
void FloatNumHud::shown() { instance = this; }

void FloatNumHud::hidden() {
    for (const Ref<FloatNumText>& text : texts)
        if (text) text->object().activate(false);  // which makes it free for the next fight
    texts.clear();
    // Another hud may have claimed the instance meanwhile; that one must stay.
    if (instance == this) instance = nullptr;
}

// ---- Showing one -------------------------------------------------------------------------------------------------

// `isUtil` follows but once a frame: until then one use more than MaxUses may come.
FloatNumText* FloatNumHud::HaveUtil(const Ref<Object>& target) const {
    // isUtil starts out false and is set by move(), so a text fresh from its template can't be
    // reused before its first frame.
    for (const Ref<FloatNumText>& text : texts)
        if (text && text->m_Transform == target && text->isUtil && text->Uses <= MaxUses) return text.get();
    return nullptr;
}

// The pool looks up TextPrefabName; without a pool TextPrefab counts, and an empty one falls back
// on the hud's own. The result is null, too, when the made object carries no FloatNumText.
FloatNumText* FloatNumHud::take(const HUDTextInfo& info) {
    Object* made = nullptr;
    if (isPool) {
        made = FactroyManager::CreactUIPrefab(info.TextPrefabName);
        if (made && CanvasParent) made->moveTo(CanvasParent.get(), Object::Keep::Local);
    } else if ((made = Templates::make(info.TextPrefab.empty() ? TextPrefab : info.TextPrefab))) {
        Templates::wake(*made, CanvasParent.get(), {});
    }
    return made ? made->get<FloatNumText>() : nullptr;
}

// What a new text and a reused one have in common.
void FloatNumHud::set(FloatNumText& text, const HUDTextInfo& info) const {
    text.FadeSpeed = info.FadeSpeed > 0 ? info.FadeSpeed : FadeSpeed;
    text.m_Color = info.Color;
    text.FloatSpeed = FloatingSpeed + info.ExtraFloatSpeed;
    // Restarts the animation, so a reused text pops again with every hit.
    text.PlayAnimation(info.AnimationType == Motion::None ? m_TextAnimationType : info.AnimationType, info.AnimationSpeed);
}

// Words with a line break join the old ones, and the text holds for half the time from now.
void FloatNumHud::reuse(FloatNumText& text, const HUDTextInfo& info, Vec2 pos) const {
    constexpr float kLine = 2.2f;          // units of height
    if (info.Text.find('\n') != std::string::npos && !text.m_text.empty()) {
        text.m_text += info.Text;
        // Lifts the longer text by its count of lines: two give 4.4 units. This replaces the
        // offset that its first request gave.
        text.VerticalPositionOffset = kLine * float(text::split(text.m_text, '\n').count());
    } else {
        text.m_text = info.Text;
    }
    text.text.clear();
    text.isSet = false;                    // its digits are to be put together anew
    text.pos = pos;
    // Replaces the old end of the hold instead of adding to it: with a DelayStay of 0.11 and no
    // extra, the text holds for 0.055 s from now.
    text.Delay = Time::now() + double(DelayStay * 0.5f + info.ExtraDelayTime);
    ++text.Uses;
}

void FloatNumHud::NewText(const HUDTextInfo& info, Vec2 pos, TextMeshType textMeshType, bool isInt) {
    FloatNumText* text = CanReuse ? HaveUtil(info.CacheTransform) : nullptr;
    if (text) {
        reuse(*text, info, pos);
    } else {
        text = take(info);
        if (!text) return;
        // Has to come before the fields are filled: a pooled text still has the values of its last
        // life, and clearing later would wipe the colour that set() gives.
        text->Claer();
        text->m_Transform = info.CacheTransform;
        text->m_text = info.Text;
        text->m_Size = info.Size;
        text->movement = info.Side;
        text->VerticalPositionOffset = info.VerticalPositionOffset;
        text->Yquickness = info.VerticalAceleration;
        text->YquicknessScaleFactor = info.VerticalFactorScale;
        text->Delay = Time::now() + double(DelayStay + info.ExtraDelayTime);
        texts.add(*text);
    }
    // Set on both paths, since a reused text may turn from words into a number or change its type.
    text->textMeshType = textMeshType;
    text->isInt = isInt;
    set(*text, info);
}

void FloatNumHud::NewText(std::string text, Object& target) {
    HUDTextInfo info(target, std::move(text));
    info.Size = 8;
    // The upright factor starts at 0 and grows by 2.2 a second, so the words rise slowly at first
    // and then faster.
    info.VerticalAceleration = 0;
    info.VerticalFactorScale = 2.2f;
    info.Side = FloatNumGuidance::Up;
    NewText(info, false);
}

void FloatNumHud::Despaw(Object& text) {
    if (!isPool) return text.destroy();
    FactroyManager::Despawn(text);
    if (FloatNumText* script = text.get<FloatNumText>()) script->Claer();
}

// ---- Each frame --------------------------------------------------------------------------------------------------

void FloatNumHud::frame() {
    // While time stands still the texts freeze. The camera is checked here because move(), spot()
    // and place() use it unchecked.
    if (Time::scale() == 0 || !Camera::main()) return;
    for (int i = 0; i < texts.count();) {
        const Ref<FloatNumText> text = texts[i];
        // Once a text or its unit is gone, the other texts wait for the next frame.
        if (!text || !text->m_Transform) {
            if (text && DestroyTextOnDeath) Despaw(text->object());
            texts.removeAt(i);
            return;
        }
        if (move(*text, Time::delta())) {
            ++i;
        } else {
            Despaw(text->object());
            // The index stays, as the next text has slid into this place.
            texts.removeAt(i);
        }
    }
}

bool FloatNumHud::move(FloatNumText& text, float seconds) const {
    // Once this turns false it stays so for this life: HaveUtil passes the text over, so nothing
    // can extend its Delay any more.
    text.isUtil = Time::now() < text.Delay && text.Uses < MaxUses;
    if (!text.isUtil) {
        const float alpha = FadeCurve.at(text.fadeCurveTime);
        // With a FadeSpeed of 89 the curve's time grows by 0.89 a second, so a curve that ends at
        // 1 is through after about 1.12 s. Alpha was read before this step, so the first fading
        // frame shows the curve's start.
        text.fadeCurveTime += seconds * text.FadeSpeed / 100;
        text.LayoutRoot->alpha = alpha;
        if (!FadeCurve.points.empty() && alpha <= FadeCurve.points.back().y) return false;
    }
    const FloatNumText::Spot spot = text.spot(m_Type);
    // With the defaults and MChange2D this is 21 * 30 * 0.11, about 69 canvas units a second
    // before the upright factor.
    if (!text.isUtil) text.drift(text.FloatSpeed * seconds * spot.factor * FactorMultiplier, seconds);
    // Far off it stays where it was, and is soon gone.
    if ((spot.at - Camera::main()->view().centre()).length() > HideDistance) text.fadeCurveTime += seconds * text.FadeSpeed / 25;
    else text.place(spot);
    return true;
}

// ---- One text ----------------------------------------------------------------------------------------------------

FloatNumText::Spot FloatNumText::spot(FloatNumHud::GameType type) const {
    constexpr float kFixed = 30;
    const bool fixed = type == FloatNumHud::GameType::MChange2D;
    const Vec2 lift{0, VerticalPositionOffset};
    if (fixed && pos != Vec2{}) return {pos + lift, kFixed};
    const Collider* collider = m_Transform->get<Collider>();
    if (!collider) {
        Log::once(Log::Level::Warning, "This transform, doesn't have a 2D collider, try to use Mode3D type instead.");
        // A factor of 0 means no drift, and a font sized by m_Size alone.
        return {m_Transform->position() + lift, fixed ? kFixed : 0};
    }
    // The share of the view's height that the collider fills, in canvas units: 2 units high in a
    // view of 10, on a canvas 640 high, gives 128.
    const Rect bounds = collider->bounds();
    const float onScreen = bounds.height / Camera::main()->view().height * Canvas::room().y;
    return {Vec2{bounds.centre().x, bounds.high().y} + lift, fixed ? kFixed : onScreen};
}

void FloatNumText::drift(float distance, float seconds) {
    struct Way { float x, y; };
    // Indexed by FloatNumGuidance, so the order must match that enum. Diagonals move the full
    // distance on both axes.
    static constexpr Way kWays[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};
    // Grows only while the text drifts, not while it holds; it speeds up the upright part and
    // leaves the sideways one even.
    Yquickness += seconds * YquicknessScaleFactor;
    const Way way = kWays[int(movement)];
    Xcountervail += way.x * distance;
    Ycountervail += way.y * distance * Yquickness;
}

void FloatNumText::place(const Spot& spot) {
    m_TextMP->style.size = float(clamp((m_Size + int(spot.factor / 4)) / 2, 1, 100));
    // Called every frame, but the tags are built only when isSet is false.
    if (isInt) SetValue(m_text);
    else m_TextMP->text = m_text;
    m_TextMP->style.colour = m_Color;
    const Vec2 view = Camera::main()->toViewport(spot.at);
    Area& area = areaOf(object());
    area.anchorLow = area.anchorHigh = view;
    // The place in the view (0 to 1) is added to the offset, too: less than one canvas unit.
    area.position = {0.5f * view.x + Xcountervail, Ycountervail - view.y};
    object().areaChanged();
}

// Expects plain digits, as each character is turned into a sprite by its distance from '0'. "120"
// as DoubleDamage becomes sprites 41, 11, 12 and 10: the sign, then each digit plus 10.
void FloatNumText::SetValue(std::string_view value) {
    struct Row { int symbol, digits; };    // sprites of a style, from TextMeshType::Damage on: what stands before the number; its 0
    static constexpr Row kRows[] = {{40, 0}, {41, 10}, {42, 20}, {43, 30}};
    if (!m_TextMP) return Log::error("Text组件没挂");
    if (isSet) return;
    if (value.find('-') != value.npos) return Log::once(Log::Level::Error, "不能包含符号");
    if (textMeshType != TextMeshType::No) {            // which has no style of its own: the last one stays
        symbolIndex = kRows[int(textMeshType) - 1].symbol;
        picIndexOffset = kRows[int(textMeshType) - 1].digits;
    }
    const auto add = [this](int sprite) {
        // Fits any int: at most 20 characters and the closing zero. The length from snprintf is
        // used as it is, so the tag must never be cut short.
        char tag[24];
        text.append(tag, size_t(std::snprintf(tag, sizeof tag, "<sprite=%d>", sprite)));
    };
    add(symbolIndex);
    for (const char digit : value) add(digit - '0' + picIndexOffset);
    m_TextMP->text = text;
    isSet = true;
}

// Resets what builds up during a life. Unit, words, size and direction stay, and NewText
// overwrites them.
void FloatNumText::Claer() {
    Xcountervail = Ycountervail = fadeCurveTime = 0;
    m_Color = kWhite;
    text.clear();
    isSet = false;
    Uses = 0;
    pos = {};
    if (m_TextMP) m_TextMP->text.clear(), m_TextMP->style.colour = kWhite;
    if (LayoutRoot) LayoutRoot->alpha = 1;
}

void FloatNumText::PlayAnimation(Motion id, float speed) {
    motion = id;
    motionSpeed = speed;
    motionBegan = Time::now();
}

// Works the scale out from the time since PlayAnimation, so it keeps no state between frames. Past
// its end each motion rests at scale 1. PingPong at speed 1 peaks at 1.25 after 0.12 s; speed 2
// halves that time.
void FloatNumText::bend(Affine& place, Paint&) const {
    constexpr float kSwell = 0.24f, kShrink = 0.12f;  // s
    const float age = float(Time::now() - motionBegan) * motionSpeed;
    const auto until = [age](float end) { return clamp(age / end, 0.f, 1.f); };
    Vec2 scale{1, 1};
    switch (motion) {
        case Motion::PingPong: scale = Vec2{1, 1} * (1 + 0.25f * std::sin(until(kSwell) * 3.14159265f)); break;
        case Motion::HorizontalSmall: scale.x = mix(1.5f, 1, until(kShrink)); break;
        case Motion::BigToSmall: scale = Vec2{1, 1} * mix(1.6f, 1, until(kShrink)); break;
        case Motion::SmallToNormal: scale = Vec2{1, 1} * mix(0.4f, 1, until(kShrink)); break;
        case Motion::None: return;
    }
    place = place * Affine{scale.x, 0, 0, scale.y, 0, 0};
}

void SpriteText::drawOn(Batch& batch, const Affine& at, Vec2, const Paint& inherited) {
    drawTagged(batch, text, at, {0.5f, 0.5f}, style, inherited);
}
