/*
 * Shows received goods as a list of tiles, each opening with a burst of light, and keeps the panel
 * open until they have been seen. A showItem() or showZhuangBei() call runs begin(), which empties
 * the list and starts the wait for the close button, then adds the tiles and fits the scroll area
 * last. Each tile's init() starts reveal(), a task timed by the two phases of the burst. The waits
 * run on real time and share hurriedAt, so one tap on HurryButton ends those of tiles and panel
 * together.
 */
#include "core/widgets/GetItemPanel.h"
#include "config/Equipment.h"
#include "config/Items.h"
#include "core/AudioManager.h"
#include "core/SceneHelper.h"
#include "core/pure/DatetimeHelper.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTips.h"
#include "core/widgets/Lists.h"
#include "engine/draw/art/Palette.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"
#include "state/Saves.h"

static const Registered<Burst> burstEntry("Burst");
static const Registered<getItemRander> itemEntry("getItemRander");
static const Registered<GetZhuangBeiRander> equipEntry("GetZhuangBeiRander");
static const Registered<getItemPanel> panelEntry("getItemPanel");

// ---- Burst ------------------------------------------------------------------------------------------------------

void Burst::play(int quality, int variant, float after) {
    since = Time::real() + double(after);
    light = Colour::parse(art::qualityOf(quality).light);
    full = Colour::parse(art::qualityOf(quality).mid);
    turn = variant == 1 ? 140.f : -140.f;
}

void Burst::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    const float t = float(Time::real() - since), side = size.x;
    if (t < 0 || t > kEnds) return;
    const auto draw = [&](const char* picture, Vec2 place, float width, const Colour& colour, float alpha) {
        const Paint paint = Paint{.tint = colour.withAlpha(clamp(alpha, 0.f, 1.f)), .add = true}.under(inherited);
        batch.picture(Picture(picture), at * Affine{1, 0, 0, 1, place.x, place.y}, {width, width}, {0.5f, 0.5f}, paint);
    };
    if (t < kGathers) {
        const float k = t / kGathers, in = k * k;
        draw("glow", {}, side * (0.5f + 0.9f * in), full, 0.25f + 0.75f * in);
        constexpr float kScatter = 137.5f, kLargest = 34;  // degrees from one spark to the next; units
        const int sparks = toInt(side / 12);
        for (int i = 0; i < sparks; ++i) {
            // The share of its way that a spark has flown, wrapped at 1 so that it sets out again.
            // With a side of 96 there are 8 sparks; at k = 0.25 spark 0 has 0.5, stands 36 units
            // out (96 * 0.75 * 0.5) and has an alpha of 0.8.
            const float own = std::fmod(k * 2 + float(i) / float(sparks), 1.f);  // each flies in twice
            draw("spark", Vec2::towards(turn * t + kScatter * float(i)) * (side * 0.75f * (1 - own)), std::min(kLargest, side * 0.2f), light, own * 1.6f);
        }
        return;
    }
    // k runs from 0 to 1 over the last 0.46 s. The glow goes on at the full alpha that the
    // gathering ended with, then fades while the ring widens from 0.6 to 1.8 of the side.
    const float k = (t - kGathers) / (kEnds - kGathers), out = eased(Ease::OutCubic, k);
    draw("glow", {}, side * 1.6f, light, 1 - k);
    draw("circle_line", {}, side * (0.6f + 1.2f * out), full, 0.8f * (1 - k));
}

// ---- Haste ------------------------------------------------------------------------------------------------------

// When the player last tapped to see at once what came.
static double hurriedAt = 0;

// Passes once that many seconds have gone by since the given moment, or sooner by a tap made after
// it. With 1.4 and a start at 10 it ends at 11.4, or on a tap at 10.3; a tap at 9.9 has no effect,
// so haste with one panel does not carry over to the next.
static Wait seen(float after, double since) {
    return until([=] { return Time::real() - since >= double(after) || hurriedAt > since; });
}

// Over the whole screen, until the goods can be taken.
struct HurryButton : Button {
    void made() override {
        const Ref<Button> close = partOf<Button>(*object().parent(), "btnClose");
        visibleIf([close] { return !close->pressable; }).onTap([] { hurriedAt = Time::real(); });
    }
};
static const Registered<HurryButton> hurryEntry("HurryButton");

// ---- Cells ------------------------------------------------------------------------------------------------------

Task ReceivedTile::reveal(int burst, int found, List<Ref<Object>> later) {
    constexpr float kApart = 0.04f;    // s between two tiles' appearing; they all burst together
    // Both waits count from this one moment, so the second ends 1.46 s after the start, not after
    // the first. A hurrying tap satisfies both and cuts the flash short, too.
    const double began = Time::real();
    // The tile at index 5 appears after 0.2 s, those from index 12 on after 0.48 s.
    const float after = kApart * float(std::min(object().index(), 12));  // of a long list the rest comes together
    for (const Ref<Object>& part : later) part->activate(false);
    object().setLocalScale(0.01f);
    scaleTo(object(), {1, 1}, 0.25f).delay(after).ease(Ease::OutBack).realTime();
    tuPoArmature->object().activate(true);
    tuPoArmature->play(burst, Global::RDInt(1, 2));
    co_await seen(Burst::kGathers, began);
    quality = found;
    for (const Ref<Object>& part : later) part->activate(true);
    imgIcon->object().setLocalScale(0.5f);
    scaleTo(imgIcon->object(), {1, 1}, 0.25f).ease(Ease::OutBack).realTime();
    co_await seen(Burst::kEnds, began);
    tuPoArmature->object().activate(false);
}

void getItemRander::made() {
    // The fields are read at the press, so a tile that was given another item tells of the new
    // one.
    onDown([this] { showItmTips(itemid, num); });
}

void getItemRander::init(int itemid, int num) {
    this->itemid = itemid;
    this->num = num;
    const Item& row = itemRow(itemid);
    quality = std::max(1, row.colorlevel);
    txtNum->set(num > 1 ? "x" + std::to_string(num) : "");
    imgIcon->setPicture(row.icon);
    // A reveal still running from an earlier init() would bring the icon back or switch the burst
    // off in the middle of the new one.
    stopTasks();
    reveal(quality, quality, {imgIcon->object()});
}

void GetZhuangBeiRander::made() {
    onDown([this] { ShowEquip(id, quality); });
}

void GetZhuangBeiRander::init(int id, int quality) {
    this->id = id;
    this->quality = 0;                 // unlike that of items, its frame shows the quality only from the burst on
    const zhuangbei& row = SD::zhuangbei_Dic.at(id);
    imgIcon->setPicture(row.icon);
    imgType->setPicture("img_equip_type_" + std::to_string(row.Position));
    txtLv->set("1级");                 // new pieces are of level 1
    imgEquiped->activate(false);
    imgStar->activate(false);
    stopTasks();
    reveal(quality == 3 ? 2 : quality, quality, {imgIcon->object(), imgType->object(), txtLv->object()});  // 3 bursts like 2
}

// ---- Panel ------------------------------------------------------------------------------------------------------

static constexpr double kRead = 0.4;   // s that the goods stay: else the quick taps that hurried them would close the panel

void getItemPanel::made() {
    btnClose->onTap([this] { close(); });
    // begin() locks btnClose alone, so its state is asked here, too; the time would not do, as
    // wholeAt still holds the value of the last opening. With wholeAt at 20, a tap at 20.3 is
    // ignored and one at 20.5 closes.
    around->onTap([this] { if (btnClose->pressable && Time::real() - wholeAt >= kRead) close(); });
}

void getItemPanel::shown() { AudioManager::PlayUISound("get_itemAwardB"); }

void getItemPanel::begin(int whereis) {
    btnClose->pressable = false;
    btnClose->object().getOrAdd<Group>().alpha = 0;
    Helper::RemoveAllChildrenPool(*listContent);
    // Ends the openClose() of an earlier filling, which would otherwise release the button before
    // the new goods have been seen.
    stopTasks();
    openClose();
    fangshiBuyToggle->activate(whereis == 1);
}

// Not before the player has seen what came, unless he is in a hurry.
Task getItemPanel::openClose() {
    co_await seen(1.4f, Time::real());  // by then all have burst
    btnClose->pressable = true;
    wholeAt = Time::real();
    fadeTo(btnClose->object(), 1, 0.15f).realTime();
}

void getItemPanel::add(const ItemInfo& item) {
    if (Object* cell = Helper::addPrefabitem("getItemRander", *listContent)) cell->need<getItemRander>().init(item.itemId, item.itemCount);
}
void getItemPanel::add(const getZhuangBeiInfo& piece) {
    if (Object* cell = Helper::addPrefabitem("getZhuangBeiRander", *listContent)) cell->need<GetZhuangBeiRander>().init(piece.id, piece.quality);
}

// The list is as wide as its goods and as high as their rows, up to three; the rest is scrolled.
void getItemPanel::fitScroll() {
    if (!scroll) return;
    constexpr float kMost = 3 * 90 + 2 * 14 + 2 * 36;  // tiles, gaps and edges of listContent
    constexpr float kLeast = 460;                      // the title's plate has room
    // The new cells have to be laid out before the list's size is read.
    Canvas::layout(*listContent);
    const Vec2 list = sizeOf(*listContent);
    // A list of 300 by 200 gives 460 by 200, one of 600 by 700 gives 600 by 370.
    setSize(scroll->object(), {std::max(list.x, kLeast), std::min(list.y, kMost)});
    scroll->toStart();
}

void getItemPanel::showItem(const List<int>& items, int whereis) {
    begin(whereis);
    // An id that occurs twice gets two tiles, each without a count.
    for (const int id : items) add(ItemInfo{id, 1});
    fitScroll();
}
void getItemPanel::showItem(std::string_view rewards, int whereis) {
    begin(whereis);
    for (const ItemInfo& item : Helper::AnalyzeReward(rewards)) add(item);
    fitScroll();
}
void getItemPanel::showZhuangBei(const List<getZhuangBeiInfo>& pieces, int whereis) {
    begin(whereis);
    for (const getZhuangBeiInfo& piece : pieces) add(piece);
    fitScroll();
}
void getItemPanel::showZhuangBei(int id, int quality, int, int whereis) { showZhuangBei({{id, quality}}, whereis); }

void getItemPanel::close() {
    // begin() switches the note on for market purchases alone; after other receipts the stored
    // time stays as it was.
    if (fangshiBuyToggle->shown()) myPlayerPrefs::SetDouble("lastDontShowGetItemPanelTime", DatetimeHelper::GetUtcMilliseconds());
    object().activate(false);
}
