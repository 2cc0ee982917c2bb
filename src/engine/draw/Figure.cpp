#include "engine/draw/Figure.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Gathered.h"
#include "engine/draw/figure/Look.h"
#include "engine/object/Loop.h"
#include "engine/object/Time.h"

using figures::Animation;
using figures::Look;
using figures::Motion;
using figures::Rig;

const Registered<Figure> figureEntry("Figure");

namespace {

constexpr float kFade = 0.1f;                          // seconds from one pose into the next
constexpr int kTallestFrames = 190;                    // canvas units; what is larger moves by bones
constexpr float kBlow = 0.14f;                         // seconds that a blow shows

std::vector<Figure*> moving;                           // the shown ones, in order of showing; null = gone meanwhile

// What listeners hear of once all figures have moved: an event of an animation, the end of a pass, or of all passes.
struct Told {
    enum What : uint8_t { Frame, Loop, All } what;
    Ref<Figure> figure;
    std::string animation, event;
};
std::vector<Told> told;

// Drawn for a few sizes only: 64, 90, 128, 181... canvas units.
int drawnSize(float tall) {
    float size = 64;
    while (size < tall * 0.95f && size < 1400) size *= 1.41421356f;
    return toInt(size);
}

void drawPiece(Batch& batch, const Look::Piece& piece, const Affine& at, const Paint& paint) {  // `at`: y down
    const Vec2 middle = piece.box.centre();
    batch.picture(piece.picture, at * Affine{1, 0, 0, -1, middle.x, middle.y}, {piece.box.width, piece.box.height}, {0.5f, 0.5f}, paint);
}

}  // namespace

struct Figure::Pose {
    struct Run {
        std::string animation;
        int layer = 0;
        int times = 1;                                 // 0 = endless
        uint32_t parts = ~0u;                          // that follow it, a bit each as in a Rig::Stance: a drawing may have 31
        const Look::Clip* clip = nullptr;
        int passes = 0;
        float time = 0, seen = -1;                     // within the pass; marks up to `seen` are told
        enum State : uint8_t { Playing, Stopped, Completed } state = Playing;
        Pending ended;

        float phase() const {
            const Animation& animation = clip->animation;
            if (!animation.motion->endless && animation.motion->holds && passes) return 1;
            return clamp(time / animation.seconds, 0.f, 1.f);
        }
    };
    struct Slot { Look* look = nullptr; Picture plain; bool leftOut = false; };  // shown in a part's place; none of it = the part itself

    Look* look = nullptr;
    std::string figure, skin;                          // that `look` was found for
    std::vector<Run> runs;                             // by layer; what is stopped or completed stays until it is replaced
    std::vector<Slot> slots;                           // by part, when any was changed
    Rig::Stance before;                                // it fades out of this one
    float fading = 0;                                  // 1 .. 0
    float tall = 0;                                    // canvas units, as last drawn
    bool seen = false;                                 // since it was shown; before, there is nothing to fade from
    float ahead = 0;                                   // share of a pass, so that a pack of small monsters does not march as one
    uint32_t use = 0;                                  // of its object (Object::useNumber) that the runs belong to
    int place = 0;                                     // in `moving`, while it is shown
    struct { double at = -kBlow; Vec2 way; float force = 0; } blow;  // the last one

    Look& dressed(const Figure& self);                 // its look, found anew when its figure or skin has changed
    Run* find(std::string_view animation);
    Pending start(Figure& self, Run run);
    void advance(Figure& self, float seconds);
    void stance(Rig::Stance& out) const;
    void keepStance();
    // Shown as whole frames, drawn beforehand, not part by part.
    bool framed(int size) const { return look->rig->small && size <= kTallestFrames && runs.size() == 1 && slots.empty(); }
    float sizeOn(const Figure& self, float height);
    void drawParts(Batch& batch, const Affine& at, const Paint& paint, int size);
    Affine bend(float height, Paint& paint) const;     // what the blow does to its looks; height: world units
    void clear();
};

// ---- Animations ----------------------------------------------------------------------------------------------------

Look& Figure::Pose::dressed(const Figure& self) {
    if (look && figure == self.figure && skin == self.skin) return *look;
    figure = self.figure, skin = self.skin;
    const Rig* former = look ? look->rig : nullptr;
    look = &Look::of(figure, skin);
    if (look->rig != former) slots.clear();            // each was for a part of the former drawing
    fading = 0;
    for (Run& run : runs) run.clip = &look->clip(run.animation);
    return *look;
}

Figure::Pose::Run* Figure::Pose::find(std::string_view animation) {
    for (Run& run : runs)
        if (run.animation == animation) return &run;
    return nullptr;
}

// The next animation begins from the pose that is shown now. Whole frames can't fade into each other.
void Figure::Pose::keepStance() {
    if (runs.empty() || !seen || framed(drawnSize(tall))) return;
    Rig::Stance now;
    stance(now);
    before = std::move(now);
    fading = 1;
}

Pending Figure::Pose::start(Figure& self, Run run) {
    run.clip = &dressed(self).clip(run.animation);
    if (run.times == kStored) run.times = run.clip->animation.times;
    run.ended = Pending::open();
    keepStance();
    auto at = std::find_if(runs.begin(), runs.end(), [&](const Run& one) { return one.layer >= run.layer; });
    if (at != runs.end() && at->layer == run.layer) {
        at->ended.cut();
        *at = std::move(run);
    } else {
        at = runs.insert(at, std::move(run));
    }
    return at->ended;
}

void Figure::Pose::advance(Figure& self, float seconds) {
    dressed(self);
    if (runs.empty()) self.play("stand");
    fading = std::max(0.f, fading - seconds / kFade);
    for (Run& run : runs) {
        if (run.state != Run::Playing) continue;
        const Animation& animation = run.clip->animation;
        run.time += seconds;
        while (run.state == Run::Playing) {
            const float until = std::min(run.time, animation.seconds);
            for (const Animation::Mark& mark : animation.marks)
                if (const float at = mark.at * animation.seconds; at > run.seen && at <= until)
                    told.push_back({Told::Frame, self, run.animation, mark.event});
            run.seen = until;
            if (run.time < animation.seconds) break;
            ++run.passes;
            told.push_back({Told::Loop, self, run.animation, {}});
            run.time -= animation.seconds;
            run.seen = -1;
            if (!run.times || run.passes < run.times) continue;
            run.time = animation.seconds;
            if (&run != &runs.front()) keepStance();   // the layers below show again
            run.state = Run::Completed;
            run.ended.finish();
            told.push_back({Told::All, self, run.animation, {}});
        }
    }
}

void Figure::Pose::stance(Rig::Stance& out) const {
    const Rig& rig = *look->rig;
    static Rig::Stance over;
    for (const Run& run : runs) {
        const bool lowest = &run == &runs.front();
        if (!lowest && run.state == Run::Completed) continue;
        rig.stand(run.clip->moves, run.phase(), lowest ? out : over);
        if (!lowest)
            for (size_t i = 0; i < out.size(); ++i)
                if (run.parts >> i & 1) out[i] = over[i];
    }
    if (fading <= 0) return;
    const float share = fading * fading * (3 - 2 * fading);
    for (size_t i = 0; i < out.size(); ++i)
        for (size_t axis = 0; axis < out[i].size(); ++axis) out[i][axis] = mix(out[i][axis], before[i][axis], share);
}

void Figure::Pose::clear() {
    for (const Run& run : runs) run.ended.cut();
    runs.clear();
    fading = 0;
}

Figure::Figure() : pose(std::make_unique<Pose>()) {
    static uint32_t count = 0;
    pose->ahead = float(++count * 5 % Look::kFrames) / Look::kFrames;
    static const bool looped = (Loop::on(Phase::Animations, "figures", [] { advanceAll(Time::delta()); }), true);
    (void)looped;
}
Figure::~Figure() = default;

// The pictures the figure will need first are drawn on other threads while the scene loads.
void Figure::made() {
    pose->use = object().useNumber();
    prepare(figure);
}

void Figure::prepare(std::string_view name) {
    if (name.empty() || !Atlas::isOpen()) return;
    Look& look = Look::of(name, skin);
    const int size = drawnSize(pose->sizeOn(*this, height > 0 ? height : look.rig->height));
    if (!look.rig->small || size > kTallestFrames) look.parts(size);
    else for (const char* motion : {"stand", "run", "attack", "die"}) look.frames(size, look.clip(motion));
}

void Figure::shown() {
    Drawable::shown();
    if (pose->use != object().useNumber()) {           // taken anew from its pool, to which it had gone back hidden
        pose->clear();
        pose->use = object().useNumber();
    }
    pose->seen = false;
    pose->place = int(moving.size());
    moving.push_back(this);
}

void Figure::hidden() {
    Drawable::hidden();
    moving[size_t(pose->place)] = nullptr;
    // Out of sight a figure stands still and goes on later; what returns to its pool has ended for whoever waits.
    if (const Object& top = object().top(); top.pooled && !top.active()) pose->clear();
}

void Figure::destroyed() { pose->clear(); }

bool Figure::has(std::string_view animation) const { return figures::Motions::all().has(figure, animation); }

Pending Figure::play(std::string_view animation, int times) {
    if (animation.empty()) {                           // what was stopped goes on
        for (Pose::Run& run : pose->runs)
            if (run.state == Pose::Run::Stopped) run.state = Pose::Run::Playing, run.ended = Pending::open();
        return pose->runs.empty() ? Pending() : pose->runs.front().ended;
    }
    return pose->start(*this, {.animation = std::string(animation), .times = times});
}

Pending Figure::playOver(std::string_view animation, int layer, std::string_view bone, int times, float startAt) {
    const Rig& rig = *pose->dressed(*this).rig;
    uint32_t parts = bone.empty() ? ~0u : 0;
    if (!bone.empty())
        for (const std::string& name : figures::Cast::all().group(bone))  // the parts that the name stands for
            for (size_t i = 0; i < rig.parts.size(); ++i)
                if (const int root = rig.find(name); root >= 0 && rig.isBelow(int(i), root)) parts |= 1u << i;
    return pose->start(*this, {.animation = std::string(animation), .layer = layer, .times = times, .parts = parts,
                               .time = startAt, .seen = startAt});
}

void Figure::stop(std::string_view animation) {
    for (Pose::Run& run : pose->runs)
        if (run.state == Pose::Run::Playing && (animation.empty() || run.animation == animation)) {
            run.state = Pose::Run::Stopped;
            run.ended.cut();
        }
}

const std::string& Figure::playing() const {
    static const std::string none;
    return pose->runs.empty() ? none : pose->runs.front().animation;
}
bool Figure::isPlaying(std::string_view animation) const {
    const Pose::Run* run = pose->find(animation);
    return run && run->state == Pose::Run::Playing;
}
bool Figure::completed(std::string_view animation) const {
    const Pose::Run* run = pose->find(animation);
    return run && run->state == Pose::Run::Completed;
}
float Figure::length(std::string_view animation) const { return pose->dressed(*this).clip(animation).animation.seconds; }

void Figure::advanceAll(float seconds) {
    std::erase(moving, nullptr);
    for (size_t i = 0; i < moving.size(); ++i) {
        Figure& figure = *moving[i];
        figure.pose->place = int(i);
        // What slows or halts a unit sets timeScale, and later sets it back. `ticking` is off from a unit's end until it is used again.
        if (const float own = seconds * figure.timeScale; own > 0 && figure.ticking)
            guarded(figure.object(), "animation", [&] { figure.pose->advance(figure, own); });
    }
    // A listener may do anything, also to the figures told of next.
    const std::vector<Told> now = std::exchange(told, {});
    for (const Told& one : now) {
        if (!one.figure.sameUse()) continue;
        if (one.what == Told::Frame) one.figure->frameEvent.raise(one.animation, one.event);
        else (one.what == Told::Loop ? one.figure->loopComplete : one.figure->complete).raise(one.animation);
    }
}

// ---- Drawing -------------------------------------------------------------------------------------------------------

void Figure::setSlot(std::string_view slot, std::string_view picture) {
    const Rig& rig = *pose->dressed(*this).rig;
    pose->slots.resize(rig.parts.size());
    const size_t slash = std::min(picture.find('/'), picture.size());
    const bool figure = FigureSvg::drawn(picture.substr(0, slash));
    for (const std::string& name : figures::Cast::all().group(slot)) {
        const int part = rig.find(name);
        if (part < 0) continue;
        Pose::Slot& changed = pose->slots[size_t(part)];
        changed = {};
        if (figure) changed.look = &Look::of(picture.substr(0, slash), slash < picture.size() ? picture.substr(slash + 1) : "");
        else if (picture.empty()) changed.leftOut = true;
        else changed.plain = Picture(picture);
    }
}

// The height in canvas units that its pictures are drawn for. It changes only when it must: a camera that moves out and
// in would have everything drawn again.
float Figure::Pose::sizeOn(const Figure& self, float height) {
    const bool onCanvas = self.onCanvas();
    const Camera* camera = onCanvas ? nullptr : Camera::main();
    const float unit = onCanvas ? 1 : kLeastHeight / 2 / (camera ? camera->size : 7);  // 7: a camera's usual size
    const float now = height * std::sqrt(std::fabs(self.object().world().determinant())) * unit;
    if (now > tall * 1.5f || now < tall * 0.5f) tall = now;
    return tall;
}

void Figure::Pose::drawParts(Batch& batch, const Affine& at, const Paint& paint, int size) {
    static Rig::Stance now;
    static std::vector<Affine> places;
    const Rig& rig = *look->rig;
    stance(now);
    rig.place(now, places);
    const Look::Sheet& sheet = look->parts(size);
    const auto each = [&](std::vector<Look::Piece> Look::Sheet::* pieces, const Paint& with) {
        for (size_t i = 0; i < places.size(); ++i) {
            if (!slots.empty() && slots[i].leftOut) continue;
            Look::Piece piece = (sheet.*pieces)[i];
            if (!slots.empty() && slots[i].look) {
                const int other = slots[i].look->rig->find(rig.parts[i].id);
                if (other < 0) continue;
                piece = (slots[i].look->parts(size).*pieces)[size_t(other)];
            } else if (!slots.empty() && slots[i].plain) {
                if (pieces == &Look::Sheet::rims) continue;
                piece.picture = slots[i].plain;
            }
            drawPiece(batch, piece, at * places[i], with);
        }
    };
    // The ink of all parts lies behind the colours of all, what glows round the figure behind both. Where one can look
    // through the colours there is no ink behind them.
    Paint plain = paint;
    plain.outline.a = 0;
    if (paint.outline.a > 0) each(&Look::Sheet::rims, paint);
    if (paint.tint.a > 0.99f && paint.dissolve <= 0) each(&Look::Sheet::rims, plain);
    each(&Look::Sheet::bodies, plain);
}

// Under steady fire a figure only quivers: bright flashes in a row hurt the eyes.
void Figure::strike(Vec2 way) {
    constexpr double kRest = 0.4;                      // s
    pose->blow = {Time::now(), way, float(std::min((Time::now() - pose->blow.at) / kRest, 1.0))};
}

// White for two frames, flatter and pushed away for a little longer. What is large feels it less.
Affine Figure::Pose::bend(float height, Paint& paint) const {
    constexpr float kShines = 0.045f;                  // seconds
    constexpr float kSmall = 2, kSinks = 0.3f, kGoes = 0.18f;  // world units: the height that feels all of it, how far it sinks and is pushed
    const float since = float(Time::now() - blow.at), force = blow.force * std::min(kSmall / height, 1.f);
    if (since < kShines) paint.flash = kWhite.withAlpha(0.7f * force);
    const float left = force * (1 - since / kBlow), flat = left * kSinks / height;
    const Vec2 moved = blow.way * (left * kGoes);
    return {1 + flat, 0, 0, 1 - flat, moved.x, moved.y};
}

void Figure::draw(Batch& batch) {
    Look& look = pose->dressed(*this);
    if (pose->runs.empty()) play("stand");
    pose->seen = true;
    const Rig& rig = *look.rig;
    const float tall = height > 0 ? height : rig.height, unit = tall / rig.tall;
    const int size = drawnSize(pose->sizeOn(*this, tall));
    const Affine own{flipX ? -unit : unit, 0, 0, -unit, 0, 0};  // drawing units, y down
    Affine at = object().world() * own;

    if (shadow && paint.dissolve <= 0)
        drawPiece(batch, look.shadow(), at * Affine{rig.shadow, 0, 0, rig.shadow, 0, 0}, {.tint = kWhite.withAlpha(paint.tint.a)});
    Paint paint = this->paint;
    if (Time::now() - pose->blow.at < kBlow) at = object().world() * pose->bend(tall, paint) * own;
    if (!pose->framed(size)) return pose->drawParts(batch, at, paint, size);

    const Pose::Run& run = pose->runs.front();
    const std::vector<Look::Piece>& frames = look.frames(size, *run.clip);
    const float last = float(frames.size() - 1), phase = run.phase();
    // An endless motion goes from its last frame on to its first; any other ends on the last.
    const float frame = run.clip->animation.motion->endless ? (phase + pose->ahead) * (last + 1) : phase * last + 0.5f;
    drawPiece(batch, frames[size_t(frame) % frames.size()], at, paint);
}

// Roomy enough for a raised arm or a leap.
Rect Figure::extent() const {
    const Rig& rig = *pose->dressed(*this).rig;
    const Affine& at = object().world();
    const float reach = (height > 0 ? height : rig.height) * std::sqrt(std::fabs(at.determinant())) * 1.3f;
    return {at.tx - reach, at.ty - reach * 0.4f, 2 * reach, 2 * reach};
}

Vec2 Figure::partPosition(std::string_view part) const {
    const Rig& rig = *pose->dressed(*this).rig;
    const int index = rig.find(part);
    if (index < 0 || pose->runs.empty()) return object().position();
    Rig::Stance now;
    std::vector<Affine> places;
    pose->stance(now);
    rig.place(now, places);
    const float unit = (height > 0 ? height : rig.height) / rig.tall;
    const Vec2 at = places[size_t(index)](rig.parts[size_t(index)].pivot) * unit;
    return object().world()({flipX ? -at.x : at.x, -at.y});
}

Picture Figure::face(std::string_view figure, std::string_view skin) {
    const figures::Cast::Role role = figures::Cast::all().role(figure, skin);
    return Picture("face:" + role.drawing + ":" + role.skin);  // a name that faceByFigure() in art/Rules.cpp reads
}

void Figure::standLike(const Figure& other) {
    figure = other.figure, skin = other.skin;
    height = other.height, flipX = other.flipX;
    timeScale = 0;
    shadow = false;
    pose->dressed(*this);
    other.pose->dressed(other);                        // its figure may have changed since it was last drawn
    pose->runs = other.pose->runs;
    pose->slots = other.pose->slots;
    pose->ahead = other.pose->ahead;
    for (Pose::Run& run : pose->runs) run.ended = {};  // whoever waits, waits for the other
}
