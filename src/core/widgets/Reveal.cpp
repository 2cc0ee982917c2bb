/*
 * Plays reveals one at a time from a queue whose first entry is on show. showReveal() finds or
 * makes the panel and hands the reveal to add(); begin() fills the parts and sets `flashAt`, the
 * moment of the flash, a little ahead. From then on poll() keeps no animation state: it works out
 * each part's opacity, scale and number from the time since `flashAt`. A skip therefore just moves
 * `flashAt` back. close() takes the first entry off, begins the next or switches the panel off,
 * then runs the callbacks.
 */
#include "core/widgets/Reveal.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Lists.h"
#include "core/widgets/Prices.h"
#include "core/widgets/Readouts.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Palette.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

namespace {

const Registered<Rays> raysEntry("Rays");
const Registered<RevealPanel> panelEntry("RevealPanel");

// Seconds, in the order in which they pass.
constexpr float kGathers = 0.7f;                       // the light, until the flash is at its brightest
constexpr float kSwells = 0.2f, kFlash = 0.4f;         // the flash: coming, and fading
constexpr float kPop = 0.25f, kCounts = 0.6f;          // a part comes up; a number counts
constexpr float kRead = 0.4f, kReadWords = 1.2f;       // all is there, but a tap doesn't close it yet; with a caption
constexpr float kBright = 0.35f;                       // opacity of the flash at its brightest

float progress(float time, float length) { return clamp(time / length, 0.f, 1.f); }

// time: since the part was due, below 0 before.
void popIn(Object& node, float time) {
    // Clamped, so a part not yet due stays invisible at 0.4 of its size. It is opaque after half
    // of kPop, 0.125 s, while the scale still overshoots and settles at 1.
    const float k = progress(time, kPop);
    node.getOrAdd<Group>().alpha = std::min(1.f, 2 * k);
    node.setLocalScale(mix(0.4f, 1, eased(Ease::OutBack, k)));
}

int64_t counted(int64_t from, int64_t to, float time) {
    // The end returns `to` itself, so a large count doesn't end on a value rounded through double.
    // Before its time it gives `from`.
    return time >= kCounts ? to : from + toLong(double(to - from) * double(eased(Ease::OutCubic, progress(time, kCounts))));
}

// The format follows from both ends and not from `value`, so it can't change while the number
// counts: 12 to 12.5 reads "12.0" and "12.5" throughout.
std::string told(const Reveal::Number& number, double value) {
    constexpr double kSmall = 500;
    const auto hasTenth = [](double one) { return one < kSmall && one != std::trunc(one); };
    return (hasTenth(number.before) || hasTenth(number.after) ? text::format(value, "F1") : shortNumber(toLong(value))) + number.unit;
}

// A gain of a few points is there at once: while it counted, it would look as if nothing had changed. So is a loss.
double countedTo(const Reveal::Number& number, float time) {
    constexpr double kFew = 10;
    if (time >= kCounts || number.after - number.before < kFew) return number.after;
    // Only whole steps are counted; a fraction arrives with number.after at the end. From 412 to
    // 468, after 0.3 s the easing stands at 0.875, which gives 412 + 49 = 461.
    return number.before + double(counted(0, toLong(number.after - number.before), time));
}

// The reveal's own quality wins over its tiles'. With 0 there and tiles of 3 and 6 the light is 6;
// with frameless tiles alone it is gold; a 9 is cut to 7.
int qualityOf(const Reveal& reveal) {
    constexpr int kGold = 5, kBest = 7;
    int best = 0;
    for (const Reveal::Tile& tile : reveal.tiles) best = std::max(best, tile.quality);
    return std::min(kBest, reveal.quality > 0 ? reveal.quality : best > 0 ? best : kGold);
}

}  // namespace

// Without a Canvas the reveal is dropped with an error, and neither `closed` nor `again` runs.
void showReveal(Reveal reveal) {
    Object* canvas = Object::findInScene("Canvas");
    if (!canvas) return Log::error("no place here to reveal " + reveal.title);
    Object* panel = canvas->find("RevealPanel");
    (panel ? *panel : addCell("RevealPanel", *canvas)).need<RevealPanel>().add(std::move(reveal));
}

Reveal::Tile tileOfItem(int item, int64_t count) {
    const Item& row = itemRow(item);
    // At least 1, because 0 would mean a picture without a frame.
    return {row.icon, std::max(1, row.colorlevel), row.name, count, [item, count] { showItmTips(item, narrow<int>(count)); }};
}

Reveal::Tile tileOfEquipment(int id, int quality) {
    const zhuangbei& row = SD::zhuangbei_Dic.at(id);
    return {row.icon, quality, row.name, 1, [id, quality] { ShowEquip(id, quality); }};
}

List<Reveal::Tile> tilesOf(const std::string& goods) {
    List<Reveal::Tile> tiles;
    if (!goods.empty())
        for (const ItemInfo& one : Helper::AnalyzeReward(goods)) tiles.add(tileOfItem(one.itemId, one.itemCount));
    return tiles;
}

void Rays::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    constexpr int kBeams = 9;                          // each runs through the middle
    const Picture glow("glow");
    const Colour colour = Colour::parse(art::qualityOf(quality).mid);
    const auto light = [&](float alpha) { return Paint{.tint = colour.withAlpha(alpha), .add = true}.under(inherited); };
    // 9 degrees a second, a full turn in 40 s. The remainder is taken in double, before the
    // narrowing to float, so the turning stays smooth however long the game has run.
    const float turn = float(std::fmod(Time::real() * 9, 360.0));
    batch.picture(glow, at, size * 0.85f, {0.5f, 0.5f}, light(0.4f));
    for (int i = 0; i < kBeams; ++i) {
        // Half a circle is enough, as each beam shows on both sides of the middle: 9 beams, 20
        // degrees apart, look like 18 rays.
        const Affine beam = at * Affine::of({}, turn + 180.f * float(i) / kBeams, {1, 1});
        // Beams 0, 3 and 6 are longer and wider, which puts a strong ray at every 60 degrees.
        batch.picture(glow, beam, size * (i % 3 ? Vec2{1, 0.035f} : Vec2{1.25f, 0.07f}), {0.5f, 0.5f}, light(0.26f));
    }
}

// ---- One after the other ------------------------------------------------------------------------------------------

void RevealPanel::made() {
    btnClose->onTap([this] { close(false); });
    btnAgain->onTap([this] { close(true); });
    btnSkip->onTap([this] {                            // quick taps hurry what comes, but don't close it unread
        const float read = txtCaption->object().active() ? kReadWords : kRead;
        if (sinceWhole() >= read) return close(false);
        // All is there but not yet long enough to be read: the tap does nothing.
        if (sinceFlash() >= length()) return;
        flashAt = Time::real() - double(length()) - 0.01;  // a little more, so that rounding leaves nothing to come
        skippedAt = Time::real();
        burst->object().activate(false);
    });
}

// Only the first entry begins at once; later ones wait for close() to reach them.
void RevealPanel::add(Reveal reveal) {
    if (!object().active()) queue.clear();             // left when something else than close() switched it off
    queue.add(std::move(reveal));
    if (queue.count() == 1) begin();
}

void RevealPanel::close(bool again) {
    if (queue.empty()) return;
    // Moved out, and the queue settled, before the callbacks run: they may call showReveal()
    // themselves. What they add then starts at once if nothing waits, else it queues behind the
    // reveal that has just begun.
    const Reveal over = std::move(queue[0]);
    queue.removeAt(0);
    if (queue.empty()) object().activate(false);
    else begin();
    if (over.closed) over.closed();
    if (again && over.again) over.again();
}

void RevealPanel::begin() {
    const Reveal& now = queue[0];
    flashAt = Time::real() + double(kGathers);
    // Makes the second term in sinceWhole() equal to Time::real(), which is never the smaller one,
    // so the flash alone decides.
    skippedAt = -kRead;                                // not skipped
    sounded = false;
    object().toFront();
    object().activate(true);
    rays->quality = qualityOf(now);
    flash->tint = Colour::parse(art::qualityOf(rays->quality).light);
    // A skip switched it off.
    burst->object().activate(true);
    burst->play(rays->quality, 1, kGathers - Burst::kGathers);
    txtTitle->set(spacedTitle(now.title));
    picture->object().activate(!now.picture.empty());
    if (!now.picture.empty()) picture->setPicture(now.picture);
    txtCaption->object().activate(!now.caption.empty());
    txtCaption->set(now.caption);
    fillTiles();
    numbers->activate(!now.numbers.empty());
    fillList(*numbers, "revealNumber", now.numbers, [](Object&, const Reveal::Number&) {});  // showNumbers() fills them
    btnAgain->object().activate(bool(now.again));
    btnAgain->label = now.againLabel;
}

void RevealPanel::fillTiles() {
    const List<Reveal::Tile>& all = queue[0].tiles;
    tiles->activate(!all.empty());
    // Up to 6 tiles make one row, up to 10 two, up to 24 three: 9 tiles stand as 5 and 4.
    tiles->need<Layout>().columns = all.count() <= 6 ? 6 : all.count() <= 10 ? 5 : all.count() <= 24 ? 8 : 12;
    // showTiles() looks up queue[0].tiles by the index of the child, so cells and tiles must match
    // one to one; showNumbers() needs the same of its list.
    fillList(*tiles, "revealTile", all, [](Object& cell, const Reveal::Tile& one) {
        constexpr int kPrecious = 4;
        ItemTile& tile = partOf<ItemTile>(cell, "tile");
        tile.quality = one.quality;
        tile.enable(one.quality > 0);
        tile.onTap(one.tap);
        Image& icon = partOf<Image>(cell, "imgIcon");
        icon.setPicture(one.icon);
        if (one.quality == 0) setSize(icon.object(), sizeOf(tile.object()));
        partOf<Text>(cell, "txtName").set(Helper::getColorName(one.name, art::qualityOf(one.quality).light));
        Rays& shine = partOf<Rays>(cell, "shine");
        shine.quality = one.quality;
        shine.object().activate(one.quality >= kPrecious);
    });
}

// ---- All that is seen follows from the time since the flash, so a skip only has to move that ------------------------

float RevealPanel::sinceFlash() const { return float(Time::real() - flashAt); }

// Up to 10 tiles come 0.11 s apart; more share 1.2 s. With 20 the gap is 0.06 s, and the last
// comes at 0.2 + 19 * 0.06 = 1.34 s. The index after the last tile is valid too: it is when the
// numbers are due.
float RevealPanel::tileTime(int index) const {
    constexpr float kFirst = 0.2f, kApart = 0.11f, kAllWithin = 1.2f;
    return kFirst + float(index) * std::min(kApart, kAllWithin / float(std::max(1, tiles->childCount())));
}

float RevealPanel::length() const { return tileTime(tiles->childCount()) + kCounts; }
// After a skip the second term is the smaller one and starts at -0.4. The buttons are thus in full
// 0.4 s after the skip, and a tap closes after 0.8 s, or 1.6 s with a caption.
float RevealPanel::sinceWhole() const { return std::min(sinceFlash() - length(), float(Time::real() - skippedAt) - kRead); }

void RevealPanel::poll() {
    if (queue.empty()) return;
    const float time = sinceFlash();
    // `sounded` is only set once the flash is reached, as the test of the time comes first; the
    // sound then plays once, also when a skip jumped over the flash.
    if (time >= 0 && !std::exchange(sounded, true) && !queue[0].sound.empty()) AudioManager::PlayUISound(queue[0].sound);
    // Rises from 0 at -0.2 s to kBright at the flash, then is gone at 0.4 s.
    flash->tint.a = kBright * (time < 0 ? clamp(1 + time / kSwells, 0.f, 1.f) : 1 - eased(Ease::OutCubic, progress(time, kFlash)));
    for (Object* node : {&rays->object(), heading.get(), &picture->object()}) popIn(*node, time);
    popIn(txtCaption->object(), time - tileTime(0));
    showTiles(time);
    showNumbers(time - tileTime(tiles->childCount()));
    popIn(*buttons, sinceWhole() + kPop);              // there in full when all is whole
    column->getOrAdd<Group>().blocksTouches = sinceWhole() >= 0;  // until then a tap anywhere reaches btnSkip behind it
}

void RevealPanel::showTiles(float time) {
    for (int i = 0; i < tiles->childCount(); ++i) {
        Object& cell = *tiles->child(i);
        const int64_t count = queue[0].tiles[i].count;
        popIn(cell, time - tileTime(i));
        // Each count starts with its own tile, at x1, and has ended before length() is over.
        partOf<Text>(cell, "txtNum").set(count > 1 ? "x" + shortNumber(counted(1, count, time - tileTime(i))) : "");
    }
}

void RevealPanel::showNumbers(float time) {
    numbers->getOrAdd<Group>().alpha = progress(time, kPop / 2);
    for (int i = 0; i < numbers->childCount(); ++i) {
        const Reveal::Number& number = queue[0].numbers[i];
        // An unchanged number gets an empty second text.
        numbers->child(i)->need<BeforeAfter>().show(number.name, told(number, number.before),
                                                    number.before == number.after ? "" : told(number, countedTo(number, time)));
    }
}

// Much shrinks to fit the screen; the light stands behind the picture, else behind the tiles.
void RevealPanel::lay() {
    const Vec2 room = sizeOf(object()) - Vec2{60, 40}, size = sizeOf(*column);
    // Never enlarges. A column 1000 high with room for 500 is halved; the lower bound of 1 keeps
    // an empty column from dividing by zero.
    column->setLocalScale(std::min({1.f, room.x / std::max(1.f, size.x), room.y / std::max(1.f, size.y)}));
    const Object& heart = picture->object().active() ? picture->object() : tiles->active() ? *tiles : *column;
    for (Object* light : {&rays->object(), &burst->object()}) light->setPosition(heart.position());
}
