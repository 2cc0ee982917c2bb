/*
 * Shows a shut chest that shakes harder and swells until opensAfter seconds have passed, then
 * swaps it for the open one with a sound. shown() restarts the clock, and both poll() and bend()
 * work from the age since then.
 */
#include "core/AudioManager.h"
#include "core/widgets/GetItemPanel.h"
#include "engine/data/FieldList.h"
#include "engine/object/Time.h"

namespace {

// A chest that rattles while light gathers in it, then bursts open; at each showing, in real time.
class OpeningChest : public Control {
public:
    float opensAfter = 0.6f;           // s
    Ref<Object> shut, open;
    Ref<Burst> burst;
    FIELDS(opensAfter, shut, open, burst)

    void shown() override {
        constexpr int kGold = 5;
        since = Time::real();
        shut->activate(true);
        open->activate(false);
        burst->play(kGold, 1, opensAfter - Burst::kGathers);
    }

    void poll() override {
        // The open picture doubles as the mark that the swap is done, so the sound plays once per
        // showing.
        if (open->active() || age() < opensAfter) return;
        shut->activate(false);
        open->activate(true);
        AudioManager::PlayUISound("get_itemAwardB");
    }

    void bend(Affine& place, Paint&) const override {
        const float eager = age() / opensAfter;
        // With opensAfter 0.6, at 0.3 s eager is 0.5: the swing reaches 3.5 at most and the scale
        // is 1.075.
        if (eager < 1) place = place * Affine::of({}, 7 * eager * std::sin(age() * 45), Vec2{1, 1} * mix(1, 1.15f, eager));
    }

private:
    float age() const { return float(Time::real() - since); }
    double since = 0;
};

const Registered<OpeningChest> entry("OpeningChest");

}  // namespace
