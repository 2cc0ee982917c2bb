#pragma once
#include "core/widgets/ItemTile.h"
#include "engine/data/FieldList.h"

// A Text that tells the time left: "04:05", "03:04:05", "2天03:04:05".
class Countdown : public Text {
public:
    std::string pattern = "{}";                        // "{}后刷新"
    std::string over;                                  // the words at 0; empty: "00:00" in the pattern
    FIELDS_AFTER(Text, pattern, over)

    Countdown& endsAt(std::function<double()> tick) { return end = std::move(tick), *this; }  // UTC milliseconds, asked each frame
    Countdown& onOver(std::function<void()> action) { return overAction = std::move(action), *this; }  // the end it counted to has come
    static double nextDay();                           // UTC milliseconds of the coming 00:00 at UTC+8

    void poll() override;

private:
    std::function<double()> end;
    std::function<void()> overAction;
    double awaited = 0;                                // the end it counts to; 0: none
};

// One value as it is and as it will be: "攻击  412 → 468". Template: beforeAfter.
class BeforeAfter : public Component {
public:
    Ref<Text> txtName, txtBefore, txtAfter;
    Ref<Object> arrow;
    FIELDS(txtName, txtBefore, txtAfter, arrow)

    void show(std::string name, std::string before, std::string after = {});  // without `after`: the value alone
    void show(std::string name, int64_t before, int64_t after);                // the same when they are equal
};

// What a pane tells of: its tile, name and a line, on a band of its quality. Template: detailHead.
class DetailHead : public Component {
public:
    Ref<ItemTile> tile;
    Ref<Image> imgIcon;
    Ref<Text> txtName, txtNote;
    FIELDS(tile, imgIcon, txtName, txtNote)

    void show(std::string_view icon, int quality, std::string name, std::string note = {}, bool isArt = false);  // isArt: a technique
    void showItem(int item);                           // with how many the player has
};

// Lies over what is not open yet, with a padlock and the reason; a tap tells it too. Template: lockedCover.
class Locked : public Button {
public:
    Ref<Text> txtReason;
    FIELDS_AFTER(Button, txtReason)

    void lockedBy(std::function<std::string()> reason);  // asked each frame; empty: open, and the cover is gone
    void bend(Affine&, Paint&) const override {}       // a cover does not sink when it is pressed
};

// The button of a reward: grey until it is earned, then gold, then a stamp. Template: claimButton; the stamp alone: claimedStamp.
enum class Claim : uint8_t { NotYet, Ready, Claimed };
class ClaimButton : public Component {
public:
    Ref<Button> btnClaim;
    Ref<Image> stamp;
    std::string ready = "领取", notYet = "未达成";
    FIELDS(btnClaim, stamp, ready, notYet)

    void claims(std::function<Claim()> state, std::function<void()> claim);  // `claim` runs only while it is Ready
};
