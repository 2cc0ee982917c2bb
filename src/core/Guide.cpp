#include "core/Guide.h"
#include "core/MessageCenter.h"
#include "engine/object/Time.h"
#include "engine/ui/Pointer.h"
#include <numbers>

static const Registered<Guide> guideEntry("Guide");
static const Registered<EventPermeate> permeateEntry("EventPermeate");

void Guide::started() {
    MessageCenter::Instance().AddListerner(EventPermeate::kPressed, *this, [this](const auto&) { nextGuide(); });
}

void Guide::startGuide() {
    index = 0;
    if (!targets.empty()) MaskGuide(*targets[0]);
}

void Guide::nextGuide() {
    if (index + 1 >= targets.count()) return;
    MaskGuide(*targets[++index]);
}

void Guide::MaskGuide(Control& target) {
    object().getOrAdd<EventPermeate>().target = target.object();
    const Vec2 low = cornerOf(target.object(), {0, 0}), high = cornerOf(target.object(), {1, 1});
    wanted = (high - low).length() / 2;
    center = (low + high) / 2;
    // The hole starts at least as large as the screen.
    const Vec2 half = Canvas::room() / 2;
    for (const Vec2 corner : {half, -half, Vec2{half.x, -half.y}, Vec2{-half.x, half.y}})
        current = std::max(current, (corner - center).length());
}

// Moves towards the wanted radius without swinging past it, most of the way in 0.3 s.
void Guide::frame() {
    const float dt = Time::delta(), pull = 2 / 0.3f;
    const float far = current - wanted, drift = (speed + pull * far) * dt, fade = std::exp(-pull * dt);
    speed = (speed - pull * drift) * fade;
    current = wanted + (far + drift) * fade;
}

// One line round the hole, so wide that it reaches beyond any screen. It begins and ends in the middle of a side.
void Guide::drawOn(Batch& batch, const Affine&, Vec2, const Paint& inherited) {
    constexpr int kSides = 72;
    constexpr float kWidth = 4000, kSide = 360.f / kSides;
    const float toSide = current + kWidth / 2, toCorner = toSide / std::cos(kSide / 2 * std::numbers::pi_v<float> / 180);
    Vec2 ring[kSides + 2];
    ring[0] = ring[kSides + 1] = center + Vec2{toSide, 0};
    for (int i = 0; i < kSides; ++i) ring[i + 1] = center + Vec2::towards((float(i) + 0.5f) * kSide) * toCorner;
    batch.line(ring, kSides + 2, kWidth, kWidth, {.tint = Colour::hex(0x0D181D, 0.78f * inherited.tint.a)});
}

void EventPermeate::press(Vec2 local) {
    Control* wanted = target && target->shown() ? target->get<Control>() : nullptr;
    if (!wanted || !wanted->hit(target->toLocal(object().toWorld(local)))) return;
    Pointer::passTo(*target);
    MessageCenter::Instance().Brocast(kPressed);
}
