/*
 * Furnishes a map with ground, way, decals, props and weather when it is first shown, and fades
 * props that hide fighters. `Plan` only works out names and places; `shown` then makes the objects
 * from templates and collects their sprites. `frame` waits for the ground's picture, tints those
 * sprites once and then has nothing left to do. `SeeThrough` works apart from this, on its own
 * sprite.
 */
#include "battle/flow/Landscape.h"
#include "battle/flow/FightCtrl.h"
#include "core/Targets.h"
#include "engine/base/Random.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Pictures.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"

const Registered<Landscape> landscapeEntry("Landscape");
const Registered<SeeThrough> seeThroughEntry("SeeThrough");

namespace {

constexpr float kFloor = 20;           // side of a floor tile, length of a piece of the way
constexpr float kHalfWay = 3.2f;       // half the way's width
constexpr Vec2 kStart = Landscape::kSize / 2;

struct Piece {
    std::string name;
    Vec2 at;
    float scale = 1;
    bool flipped = false;
};

// Where everything of a landscape goes.
class Plan {
public:
    List<Piece> flat, upright;

    // Seeded with the object's name, so the same name with the same settings gives the same
    // layout.
    explicit Plan(const Landscape& look) : look(look), chance(uint32_t(Random::hash(look.object().name()))) {
        // The order matters: fixed things claim their places before the random ones look for
        // theirs, and decals before groves. Decals and groves also draw from one sequence, so
        // swapping them would change the layouts.
        layWay();
        placeFixed();
        strewDecals();
        strewGroves();
        // Higher places come first, so props farther down are drawn over those behind them.
        std::ranges::sort(upright, std::greater{}, [](const Piece& piece) { return piece.at.y; });  // a canvas draws in this order
    }

private:
    void layWay() {
        if (look.way.empty()) return;
        for (float x = kFloor / 2; x < Landscape::kSize.x; x += kFloor) flat.add({"way_" + look.way, {x, look.wayAt}});
    }

    void placeFixed() {
        constexpr int kTrees = 10;
        constexpr float kApart = 12, kAside = 3.8f;
        // The second value is half a size: 7 by 4 units are kept free, or 12 by 8 with a decal in
        // the middle.
        take(kStart, look.middle.empty() ? Vec2{3.5f, 2} : Vec2{6, 4});  // nothing stands on the hero's start
        if (!look.middle.empty()) flat.add({"decal_" + look.middle, kStart, 1.1f});
        if (!look.landmark.empty()) {
            upright.add({"prop_" + look.landmark, look.landmarkFoot(), look.landmarkScale});
            take(look.landmarkFoot() + Vec2{0, 0.5f}, {3.8f, 3});
        }
        for (int i = 0; i < kTrees && !look.avenue.empty(); ++i) {  // on both sides by turns
            // Trees are 6 apart along the map but change sides, so each side has one every 12: the
            // first at x = 2 above, the next at 8 below, then 14 above.
            const Vec2 at{2 + kApart / 2 * float(i), kStart.y - 0.8f + (i % 2 ? -kAside : kAside)};
            if (!isFree(at, {})) continue;
            // Both trees of a pair are of one kind: with two kinds, trees 0 and 1 get the first, 2
            // and 3 the second, 4 and 5 the first again.
            upright.add({"prop_" + look.avenue[i / 2 % look.avenue.count()], at});
            take(at, {1, 1});
        }
    }

    void strewDecals() {
        constexpr Vec2 kHalf{4.6f, 2.3f};
        for (int i = 0; i < look.patches && !look.decals.empty(); ++i)
            if (const std::optional<Vec2> at = freePlace(kHalf, {7.5f, 3.5f})) {
                // The braces fix the order of the draws from left to right. As arguments of a
                // function call their order would be unspecified, and with it the layout.
                flat.add({"decal_" + look.decals[i % look.decals.count()], *at, chance.real(0.8f, 1.1f), toss()});
                take(*at, kHalf);
            }
    }

    void strewGroves() {
        constexpr Vec2 kHalf{1.6f, 0.9f};
        for (int i = 0; i < look.groves && !look.props.empty(); ++i) {
            const std::optional<Vec2> at = freePlace(kHalf, {2.5f, 1.5f});
            // A crowded map just gets fewer groves than asked for.
            if (!at) continue;
            take(*at, kHalf);
            upright.add({"prop_" + look.props[i % look.props.count()], *at, chance.real(0.9f, 1.15f), toss()});
            if (toss()) continue;
            // About half of the groves get a smaller second prop, 1.2 to 1.8 to one side. Its
            // place is neither checked nor claimed.
            const Vec2 beside{(toss() ? 1.f : -1.f) * chance.real(1.2f, 1.8f), chance.real(-0.9f, 0.3f)};
            upright.add({"prop_" + look.props[chance.whole(0, look.props.count() - 1)], *at + beside, chance.real(0.65f, 0.85f), toss()});
        }
    }

    // Tries 30 random places and gives none if all are taken. `margin` keeps the centre away from
    // the map's edges, `half` is half the room needed.
    std::optional<Vec2> freePlace(Vec2 half, Vec2 margin) {
        constexpr int kTries = 30;
        for (int i = 0; i < kTries; ++i) {
            const Vec2 at{chance.real(margin.x, Landscape::kSize.x - margin.x), chance.real(margin.y, Landscape::kSize.y - margin.y)};
            // For a decal with half height 2.3, the centre must be at least 3.2 + 2.3 = 5.5 from
            // the middle of the way.
            const bool onWay = !look.way.empty() && std::abs(at.y - look.wayAt) < kHalfWay + half.y;
            if (!onWay && isFree(at, half)) return at;
        }
        return {};
    }

    static Rect about(Vec2 at, Vec2 half) { return {at.x - half.x, at.y - half.y, 2 * half.x, 2 * half.y}; }
    void take(Vec2 at, Vec2 half) { taken.add(about(at, half)); }
    bool isFree(Vec2 at, Vec2 half) const { return std::ranges::none_of(taken, [&](const Rect& one) { return one.overlaps(about(at, half)); }); }
    bool toss() { return chance.whole(0, 1); }

    const Landscape& look;
    Random chance;                     // its own: looks leave the game's draws alone
    List<Rect> taken;
};

Object& make(const std::string& name) {
    Object* made = Templates::make(name);
    if (!made) throw Failure("there is no template " + name);
    return *made;
}

}  // namespace

// ---- Landscape ---------------------------------------------------------------------------------------------------

Vec2 Landscape::landmarkFoot() const {
    const bool wayInMiddle = !way.empty() && std::abs(wayAt - kStart.y) < kHalfWay;
    return kStart + (wayInMiddle ? Vec2{6, 2.2f} : Vec2{8.5f, 0});
}

Picture Landscape::landmarkPicture() const {
    if (landmark.empty()) return {};
    // The prop is made only to read its picture and destroyed again, so this is no call for every
    // frame.
    Object& prop = make("prop_" + landmark);
    const Picture picture = prop.need<Sprite>().picture;
    prop.destroy();
    return picture;
}

void Landscape::shown() {
    // A map can be shown more than once; its scenery is laid the first time only.
    if (std::exchange(laid, true)) return;
    List<std::string> pictures{ground.name()};
    const auto put = [&](const Piece& piece, Colour tint) -> Object& {
        Object& made = make(piece.name);
        made.moveTo(&object(), Object::Keep::Local);
        made.setLocalPosition(piece.at);
        made.setLocalScale(piece.scale);
        if (Sprite* sprite = made.get<Sprite>()) {
            sprite->flipX = piece.flipped;
            // Multiplied, so that the template's own tint is kept under the light.
            sprite->paint.tint = sprite->paint.tint * tint;
            pictures.add(sprite->picture.name());
            scenery.add(sprite);
        }
        return made;
    };
    for (float y = kFloor / 2; y < kSize.y; y += kFloor)
        for (float x = kFloor / 2; x < kSize.x; x += kFloor) put({"floor", {x, y}}, light).need<Sprite>().picture = ground;

    // Children are added from the ground up: floor, flat pieces, upright ones, weather.
    const Plan plan(*this);
    const Colour halfLight{mix(light.r, 1, 0.4f), mix(light.g, 1, 0.4f), mix(light.b, 1, 0.4f), 1};  // what stands catches more of it
    for (const Piece& piece : plan.flat) put(piece, light);
    for (const Piece& piece : plan.upright) standing.add(put(piece, halfLight));
    for (const std::string& kind : weather) put({"weather_" + kind, {}}, kWhite);
    Pictures::prefetch(pictures);
}

void Landscape::frame() {
    constexpr float kHaze = 0.4f;      // all scenery comes so near to the ground's colour: fighters and warnings stand out
    // The ground's tone needs its loaded picture, so this tries again each frame until then.
    if (scenery.empty() || !game.fightCtrl || !Pictures::ready(ground)) return;
    const Colour haze = (ground.tone() * light).withAlpha(kHaze);
    for (const Ref<Sprite>& sprite : scenery) sprite->paint.flash = haze;
    // Marks the work as done: the check above returns early from now on.
    scenery.clear();
}

void Landscape::clearAround(const List<Vec2>& places, float radius) {
    // Sets every prop anew, so those hidden by an earlier call come back when they are clear of
    // the new places. An empty list shows them all.
    for (const Ref<Object>& prop : standing)
        prop->activate(std::ranges::none_of(places, [&](Vec2 place) { return (prop->position() - place).length() < radius; }));
}

// ---- SeeThrough --------------------------------------------------------------------------------------------------

void SeeThrough::frame() {
    constexpr float kPale = 0.35f, kPerSecond = 4;     // alpha, and its change
    if (!game.fightCtrl || sprite->band != Drawable::Band::Figures) return;  // in another band it never lies over fighters
    // The search through the fighters runs only every few frames; the fade below goes on in each.
    if (Time::frames() % kFramesToLook == 0) hides = hidesSomeone();
    const float now = sprite->paint.tint.a, most = kPerSecond * Time::delta();
    // Moves by at most `most`, so the full change from 1 to 0.35 takes about 0.16 s at any frame
    // rate.
    sprite->setAlpha(now + clamp((hides ? kPale : 1) - now, -most, most));
}

bool SeeThrough::hidesSomeone() const {
    constexpr float kLow = 1.6f, kTop = 0.6f;          // a lower prop hides feet alone, and so does a tall one's top
    const Camera* camera = Camera::main();
    const Vec2 foot = object().position();
    // A prop well away from the view counts as hiding nobody, which spares the search.
    if (!camera || (foot - camera->view().centre()).length() > camera->view().width * 0.7f) return false;
    const Rect box = sprite->extent();
    const float height = box.high().y - foot.y;
    if (height < kLow) return false;
    // The part that covers a figure: the middle 80% of the width, from the foot to 0.6 under the
    // top. A prop 4 wide and 3 high covers 3.2 by 2.4.
    const Rect behind{box.x + 0.1f * box.width, foot.y, 0.8f * box.width, height - kTop};
    // Tests the figure's position, not its outline; null and hidden figures don't count.
    const auto isBehind = [&](const Ref<Object>& figure) { return figure && figure->shown() && behind.contains(figure->position()); };
    return isBehind(game.fightCtrl->player) || std::ranges::any_of(battleField.targets, isBehind);
}
