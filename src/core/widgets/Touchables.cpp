/*
 * Buttons that pass presses on to callbacks, an image hit by polygon, a shine, and a sequence of
 * pictures. The last two share a pattern: shown() restarts the clock and frame() moves a position
 * on by Time::delta(). The shine is drawn at that position over the picture of the Image beside
 * it, while the sequence puts its own pictures into that Image.
 */
#include "core/widgets/Touchables.h"
#include "engine/contact/Collider.h"
#include "engine/draw/art/Names.h"
#include "engine/object/Time.h"
#include <filesystem>

static const Registered<ButtonPress> pressEntry("ButtonPress");
static const Registered<ButtonPress2> press2Entry("ButtonPress2");
static const Registered<myImage> imageEntry("myImage");
static const Registered<SweepImage> sweepEntry("SweepImage");
static const Registered<XuLieZhen> framesEntry("XuLieZhen");

// ---- Buttons ----------------------------------------------------------------------------------------------------

void ButtonPress::made() {
    onHeld([this] { OnPress.raise(); });
    onUp([this] { OnPressEnd.raise(); });
}

void ButtonPress2::made() {
    onDown([this] { if (OnPress) OnPress(); });
    onUp([this] { if (OnPressEnd && !quiet) OnPressEnd(); });
}
void ButtonPress2::hidden() {
    // Button::hidden() lets go of a held button, which would run the onUp handler above. The flag
    // is up for that call alone, so later releases are told again.
    quiet = true;
    Button::hidden();
    quiet = false;
}

// ---- Images -----------------------------------------------------------------------------------------------------

bool myImage::hit(Vec2 local) const {
    const Collider* shape = object().get<Collider>();
    // The collider tests world coordinates, so the point is converted first.
    return shape ? shape->contains(object().toWorld(local)) : Image::hit(local);
}

void SweepImage::shown() {
    flytimes = lastSweepTick = 0;
    // Begins as over, so the first shine comes only after a full sweepInterval.
    curPos = kOver;
}

void SweepImage::frame() {
    flytimes += Time::delta();
    if (flytimes - lastSweepTick > sweepInterval) lastSweepTick = flytimes, curPos = 0;
    else if (curPos < kOver) curPos = std::min(kOver, curPos + Time::delta() * kOver / sweepContinue);
}

// In thin rows, each a little further on: the band leans. Only what the image shows is lit, brightest in the middle.
void SweepImage::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    const Image* image = object().get<Image>();
    if (!image || !image->picture || curPos >= kOver) return;
    const int rows = clamp(toInt(size.y / 2), 1, 100);
    const Paint paint = Paint{.tint = image->tint.withAlpha(image->tint.a * 0.16f), .flash = kWhite, .add = true}.under(inherited);
    for (int row = 0; row < rows; ++row) {
        // With curPos 0.9 and rotate 0.57 the middle is 0.33 in the first row. At width 0.2 the
        // strips there run from 0.23 to 0.43, 0.26 to 0.40 and 0.29 to 0.37; they add up where
        // they overlap.
        const float y = float(row) / float(rows), middle = curPos - rotate * (1 - y);
        for (const float share : {1.f, 0.7f, 0.4f}) {
            const float from = clamp(middle - width * share / 2, 0.f, 1.f), to = clamp(middle + width * share / 2, 0.f, 1.f);
            if (to > from) batch.part(image->picture, at, size, {0.5f, 0.5f}, {from, y, to - from, 1 / float(rows)}, paint);
        }
    }
}

// ---- Frames -----------------------------------------------------------------------------------------------------

void XuLieZhen::made() {
    if (Path.empty()) return;
    std::error_code none;
    List<std::string> names;
    // With the error code a missing folder doesn't throw: sprites stays empty, and frame() then
    // does nothing.
    for (const auto& file : std::filesystem::directory_iterator(art::folder() + "/" + Path, none)) names.add(Path + "/" + file.path().stem().string());
    // Directories are listed in no fixed order. Names compare as text, so "10" comes before "2".
    std::sort(names.begin(), names.end());
    for (const std::string& name : names) sprites.add(Picture(name));
}

void XuLieZhen::shown() {
    IsPlay = true;
    forward = true;
    left = time;
}

void XuLieZhen::frame() {
    if (!IsPlay || sprites.empty()) return;
    left -= Time::delta();
    if (left >= 0) return;
    // A long frame still moves on by one picture only; the time it ran over is dropped.
    left = time;
    object().need<Image>().picture = sprites[index];
    advance();
}

// With three pictures and LoopIndex 1, PingPang shows 0 1 2 2 1 1 2 and CommonLoop 0 1 2 1 2.
// NoLoop stops on 2, and index stays there until hidden() resets it.
void XuLieZhen::advance() {
    const int last = sprites.count() - 1;
    if (loopPattern == PingPang) {                     // both ends are seen twice
        if (forward ? index >= last : index <= LoopIndex) forward = !forward;
        else index += forward ? 1 : -1;
    } else if (index < last) {
        ++index;
    } else if (loopPattern == CommonLoop) {
        index = LoopIndex;
    } else {
        IsPlay = false;
    }
}

void XuLieZhen::hidden() {
    index = 0;
    if (!sprites.empty()) object().need<Image>().picture = sprites[0];
}
