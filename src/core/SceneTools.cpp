/*
 * Components that do their work anew in each frame: playing pictures, following a finger or the
 * camera, and measuring the frame rate. FrameAnimator starts and stops by enabling and disabling
 * itself, and keeps its place meanwhile. ShowFPS measures in frame and draws in a callback that it
 * hands to the screen once.
 */
#include "core/SceneTools.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

static const Registered<FrameAnimator> animatorEntry("FrameAnimator");
static const Registered<DraggableMap> draggableEntry("DraggableMap");
static const Registered<FollowCamera> followEntry("FollowCamera");
static const Registered<ShowFPS> fpsEntry("ShowFPS");

// ---- Flip-book --------------------------------------------------------------------------------------------------

void FrameAnimator::made() {
    if (!spriteRenderer) spriteRenderer = object().get<Sprite>();
}

// Backwards it begins at the last picture: 7 of 8. The max keeps the index at 0 when there are no
// pictures.
void FrameAnimator::Reset() { currentFrameIndex = framerate < 0 ? std::max(0, frames.count() - 1) : 0; }

void FrameAnimator::Stop() {
    Pause();
    Reset();
}

float FrameAnimator::factor() const {
    // There must be pictures, which frame makes sure of. With the curve (0, 1), (0.5, 3) and
    // picture 2 of 8, the share is 0.25, halfway between the points, so the factor is 2. Before
    // the first point its y counts, after the last one the last y.
    const float share = float(currentFrameIndex) / float(frames.count());
    for (int i = 0; i < curve.count(); ++i) {
        if (share > curve[i].x) continue;
        if (i == 0 || curve[i].x == curve[i - 1].x) return curve[i].y;
        return mix(curve[i - 1].y, curve[i].y, (share - curve[i - 1].x) / (curve[i].x - curve[i - 1].x));
    }
    return curve.empty() ? 1 : curve.back().y;
}

void FrameAnimator::frame() {
    if (frames.empty()) return enable(false);
    const float rate = factor() * framerate;
    const double now = ignoreTimeScale ? Time::real() : Time::now();
    // A rate of 0 holds the picture, and testing it first avoids dividing by it. At 20 pictures a
    // second and a factor of 2, the next one is due after more than 0.025 s.
    if (rate == 0 || now - timer <= std::fabs(1 / rate)) return;

    int next = currentFrameIndex + (rate < 0 ? -1 : 1);
    if (next < 0 || next >= frames.count()) {
        FinishEvent.raise();
        // Without loop it ends here, before the index changes, so the picture at the end stays.
        if (!loop) return enable(false);
        next = next < 0 ? frames.count() - 1 : 0;
    }
    currentFrameIndex = next;
    // Set to the present time, not moved on by one interval: after a long frame a single picture
    // follows, and none are caught up.
    timer = now;
    if (spriteRenderer) spriteRenderer->picture = frames[next];
}

// ---- Camera and pointer -----------------------------------------------------------------------------------------

void DraggableMap::frame() {
    const Camera* camera = Camera::main();
    const List<TouchPoint>& touches = Pointer::touches();
    if (!camera || touches.empty() || touches[0].phase == TouchPoint::Phase::Ended) {
        dragging = false;
        return;
    }
    const Vec2 pointer = camera->fromScreen(touches[0].at);
    // Dragging begins only with a new touch. The distance to the finger is noted then, so the
    // object does not jump to it.
    if (touches[0].phase == TouchPoint::Phase::Began) dragging = true, offset = object().position() - pointer;
    if (dragging) object().setPosition(pointer + offset);
}

void FollowCamera::frame() {
    if (const Camera* camera = Camera::main()) object().setPosition(camera->view().centre());
}

// ---- Frame rate -------------------------------------------------------------------------------------------------

std::string ShowFPS::label() const { return "FPS: " + std::to_string(deltaTime > 0 ? toInt(roundEven(1 / double(deltaTime))) : 0); }

void ShowFPS::started() {
    // The callback can outlive the component, so it holds a Ref and draws nothing once that is
    // empty.
    Screen::add(Screen::kCanvas + 1, [self = Ref<ShowFPS>(this)](Batch& batch) {
        if (!self || !self->running()) return;
        // On a canvas of 1920 by 1080 this gives (-410, -440) from the centre, and turning y round
        // places the text 440 above it.
        const Vec2 pixels = Vec2{550, 100} - Canvas::screenSize() / 2;  // from the upper left corner
        const Vec2 at = Vec2{pixels.x, -pixels.y} / Canvas::pixelsPerUnit();
        batch.text(self->label(), {.tx = at.x, .ty = at.y}, {0, 1}, {.size = 25 / Canvas::pixelsPerUnit()});
    });
}

// Moves a tenth of the way to the new time: from 0.020 s, a frame of 0.030 s leads to 0.021 s,
// shown as 48. It starts from 0, so the first numbers are too high.
void ShowFPS::frame() { deltaTime += (Time::realDelta() - deltaTime) * 0.1f; }
