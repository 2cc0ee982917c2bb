#include "core/effects/Effect.h"
#include "core/Layers.h"
#include "core/effects/Elements.h"
#include "core/effects/Voices.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

static const Registered<Effect> entry("Effect");

namespace {

// How much trail, impact and sound belong to an effect of grandeur 1, 2 and 3.
struct Grandeur {
    float trailSeconds;
    float motesASecond;
    float impactWidth;                 // units
    int impactMotes;
    float volume, pitch;               // 1: as the sound is
};
constexpr Grandeur kGrandeurs[] = {
    {.trailSeconds = 0.16f, .motesASecond = 5, .impactWidth = 1.5f, .impactMotes = 2, .volume = 0.45f, .pitch = 1.08f},
    {.trailSeconds = 0.26f, .motesASecond = 14, .impactWidth = 2.1f, .impactMotes = 4, .volume = 0.6f, .pitch = 0.96f},
    {.trailSeconds = 0.4f, .motesASecond = 30, .impactWidth = 2.8f, .impactMotes = 6, .volume = 0.8f, .pitch = 0.84f},
};
const Grandeur& grandeurOf(const Effect& effect) { return kGrandeurs[effect.grandeur - 1]; }

constexpr float kCastPause = 0.35f, kHitPause = 0.09f;         // s until the same sound may be heard again
constexpr float kLink = 0.39f;                                 // half a link of a dragon, as a share of its reach

Random chance(3);                      // what is only seen leaves the game's own draws alone

Vec2 anyWay() { return Vec2::towards(chance.real(0, 360)); }

bool inView(Vec2 at, float margin) {
    const Camera* camera = Camera::main();
    return camera && camera->view().overlaps({at.x - margin, at.y - margin, 2 * margin, 2 * margin});
}

Picture shapeOf(Effect::Form form, const EffectElement& element) {
    using enum Effect::Form;
    const EffectShapes& shapes = effectShapes();
    switch (form) {
        case Beam: return shapes.beam;
        case Slash: return shapes.crescent;
        case Blast: return element.impact;
        case Wave: return shapes.shock;
        case Bolt: return shapes.skyBolt;
        case Pool: return shapes.pool;
        case Circle: return shapes.rune;
        case Shield: return shapes.bubble;
        case Orbit: return element.mote;
        case Aura: return shapes.glow;
        default: return shapes.orb;
    }
}

// Flames and drops stay upright, the rest tumbles.
Spark moteOf(const EffectElement& element, Vec2 at, Vec2 velocity, float width) {
    const bool upright = element.name == "fire" || element.name == "water";
    return {.picture = element.mote, .at = at, .velocity = velocity, .rise = element.moteRise, .life = chance.real(0.4f, 0.6f),
            .from = width * chance.real(0.7f, 1.1f), .to = width * 0.3f,
            .angle = upright ? 0 : chance.real(0, 360), .spin = upright ? 0 : chance.real(-200, 200)};
}

}  // namespace

bool nameToValue(std::string_view text, Effect::Form& form) {
    static constexpr std::string_view kNames[] = {"shot", "spin", "upright", "dragon", "beam", "slash", "blast", "wave", "fall",
                                                  "meteor", "bolt", "rise", "pool", "circle", "shield", "orbit", "aura"};
    const auto at = std::find(std::begin(kNames), std::end(kNames), text);
    if (at == std::end(kNames)) return false;
    form = Effect::Form(at - std::begin(kNames));
    return true;
}

bool parseValue(std::string_view text, const EffectElement*& element) {
    element = &effectElement(text);
    return element->name == text;
}

Effect::Effect() : of(&effectElement("sword")) { band = Band::Shots; }

void Effect::made() {
    grandeur = clamp(grandeur, 1, 3);
    if ((lies() || form == Form::Wave) && band == Band::Shots) band = Band::Ground, order += 2;  // among the marks of hits
    if (flies() && of->name == "foe") order += 5;      // enemy shots are drawn over the hero's
    if ((form == Form::Fall || form == Form::Meteor) && delay <= 0) delay = 0.3f;  // it has to come down first
    if (!body) body = shapeOf(form, *of);
    const EffectShapes& s = effectShapes();
    for (const Picture& white : {s.glow, s.shock, s.rune, s.bubble, s.orb, s.crescent, s.beam, s.pool}) plain = plain || body == white;
    if (form != Form::Dragon) return;
    const auto part = [&](const char* name) { return Picture(body.name() + name); };
    dragon = {part("_head"), part("_link"), part("_claw"), part("_tail")};
}

// Its place isn't known yet: the maker sets it after this. So sound and trail begin in lateFrame.
void Effect::shown() {
    Drawable::shown();
    born = noted = nextMote = Time::now();
    passed = struck = 0;
    phase = chance.real(0, 1);
}

float Effect::age() const { return float(Time::now() - born); }
float Effect::scale() const { return std::sqrt(std::fabs(object().world().determinant())); }
float Effect::reach() const { return (width > 0 ? width / 2 : 0.75f + 0.25f * float(grandeur)) * scale(); }

// Enemy effects are always opaque: they must be dodged. For the hero's there are a slider (skillAlpha) and a switch for pale bullets
// (skillBulletAlpha); both count. The switch makes bullets whose template is pale already no paler.
float Effect::strength() const {
    constexpr float kPale = 0.376f;    // opacity under that switch
    if (!isOfHerosSide()) return 1;
    return game.skillBulletAlpha == 1 ? game.skillAlpha * kPale / std::max(paint.tint.a, kPale) : game.skillAlpha;
}

bool Effect::isOfHerosSide() const {
    const Object* cast = &object();
    while (cast && cast->layer != On::PlayerSkill) cast = cast->parent();
    return cast;
}

float Effect::sinceStrike() const {
    const float since = age() - delay;
    return since > 0 && again > 0 ? std::fmod(since, again) : since;
}

void Effect::lateFrame() {
    if (passed == 0 && !strikes() && form <= Form::Shield) announce();  // orbits and auras come without a sound
    follow();
    if (strikes() && age() >= delay + again * float(struck) && (struck == 0 || again > 0)) strike();
    if (trail && Time::now() >= nextMote) shed();
}

// ---- On its way ----------------------------------------------------------------------------------------------------

void Effect::follow() {
    constexpr float kJump = 5;         // units in a frame; after a longer way it was put there, and leaves no trail
    const Vec2 at = object().drawnPosition() + Vec2{0, lift * scale()};
    const float link = 2 * kLink * reach();
    if (passed == 0 || (at - path[0]).squared() > kJump * kJump) {
        passed = form == Form::Dragon ? kPath : 2;
        for (int i = 0; i < passed; ++i) path[size_t(i)] = form == Form::Dragon ? at - object().right() * (link * float(i)) : at;
    }
    path[0] = at;
    if (form == Form::Dragon) {        // each link is dragged by the one before
        for (size_t i = 1; i < kPath; ++i) path[i] = path[i - 1] + (path[i] - path[i - 1]).unit() * link;
        return;
    }
    constexpr int kOfTrail = 7;        // points of a trail
    constexpr double kEarly = 0.005;   // s: frames don't come exactly when a point of the trail is due
    if (!flies() || Time::now() - noted < grandeurOf(*this).trailSeconds / (kOfTrail - 1) - kEarly) return;
    noted = Time::now();
    passed = std::min(passed + 1, kOfTrail + 1);
    std::copy_backward(path.begin(), path.begin() + passed - 1, path.begin() + passed);
}

void Effect::spark(Sparks::Kind kind, Spark spark) const {
    spark.tint.a *= strength();
    Sparks::add(kind, spark);
}

void Effect::shed() {
    const float far = reach(), rate = grandeurOf(*this).motesASecond * (lies() || form == Form::Aura ? std::max(1.4f, far * 0.6f) : 1);
    nextMote = Time::now() + chance.real(0.5f, 1.5f) / rate;
    const bool sheds = flies() || lies() || form == Form::Aura || form == Form::Beam;
    if (!sheds || paint.tint.a < 0.5f || !inView(path[0], far)) return;  // nor does a pale one, such as bullet_601306_2_alpha
    const Vec2 spread = anyWay() * (far * std::sqrt(chance.real(0, 1)));
    const Vec2 at = lies()               ? path[0] + spread * Vec2{0.85f, 0.85f * kLying}
                    : form == Form::Aura ? path[0] + spread * 0.7f
                    : form == Form::Beam ? path[0] + object().right() * chance.real(0, 2 * far)
                                         : path[size_t(chance.whole(1, passed / 2))] + spread * 0.35f;
    Spark mote = moteOf(*of, at, anyWay() * 1.5f, 0.3f + 0.1f * float(grandeur));
    if (!flies()) mote.rise = 1;       // over what stays they all go up
    spark(Sparks::Motes, mote);
}

// ---- Strikes and hits ----------------------------------------------------------------------------------------------

void Effect::strike() {
    ++struck;
    const Vec2 at = object().position();
    const float far = reach();
    if (!inView(at, far)) return;
    announce();
    if (!trail) return;
    scatter(at, 2 * grandeurOf(*this).impactMotes, far);
    if (form == Form::Slash || form == Form::Wave) return;  // a cut in the air; rings that are its body already
    spark(Sparks::Impacts, {.picture = effectShapes().shock, .at = at, .from = far, .to = far * (2 + 0.3f * float(grandeur)), .lies = true, .tint = of->colour.withAlpha(0.7f)});
    if (form != Form::Blast && form != Form::Rise)      // their bodies stand where the impact would be
        spark(Sparks::Impacts, {.picture = impact ? impact : of->impact, .at = at, .life = 0.35f, .from = far, .to = 2.2f * far, .lies = true});
    leaveMark(at, 1.8f * far);
}

void Effect::hit(Object& bullet, Vec2 at) {
    const Effect* effect = bullet.getBelow<Effect>(false);
    if (!effect || !inView(at, 1)) return;
    const Grandeur& grand = grandeurOf(*effect);
    const EffectElement& element = *effect->of;
    Voices::play(element.hit, 0.7f * grand.volume, kHitPause, grand.pitch);
    // What hits a whole crowd at once leaves less on each.
    const float wide = effect->flies() ? grand.impactWidth : kGrandeurs[0].impactWidth;
    effect->spark(Sparks::Impacts, {.picture = effect->impact ? effect->impact : element.impact, .at = at, .life = 0.25f,
                                    .from = wide / 2, .to = wide, .angle = chance.real(0, 360)});
    if (!effect->flies()) return;
    effect->scatter(at, grand.impactMotes, wide / 2);
    constexpr Vec2 kToFeet{0, -0.6f};  // bodies are hit above the ground, on which the mark lies
    if (effect->grandeur > 1 || effect->mark) effect->leaveMark(at + kToFeet, wide);
}

void Effect::scatter(Vec2 at, int motes, float far) const {
    for (int i = 0; i < motes; ++i)
        spark(Sparks::Motes, moteOf(*of, at, anyWay() * (far * chance.real(5, 9)), 0.35f + 0.1f * float(grandeur)));
}

void Effect::leaveMark(Vec2 at, float wide) const {
    spark(Sparks::Marks, {.picture = mark ? mark : of->mark, .at = at, .life = 1.6f, .from = wide, .to = wide,
                            .angle = chance.real(0, 360), .lies = true, .tint = mark ? kWhite : of->markTint});
}

void Effect::announce() const {
    if (sound == "none") return;
    const Grandeur& grand = grandeurOf(*this);
    Voices::play(sound.empty() ? of->cast : std::string_view(sound), grand.volume, kCastPause, grand.pitch);
}
