#include "cave/fishing/diaoYuPanel.h"
#include "equipment/spirits/QLGameUI.h"
#include "player/CaveHands.h"
#include "player/Player.h"

// The two small games of the cave, played as a person plays them.

namespace {

// Catches a fish, or loses it. The player looks five times a second. In a frenzy, or shortly before one, he lets go at half the strain
// that breaks the line, else at 0.85 of it.
void cast() {
    hands::tap("btn_startFish");
    Object& panel = *Ref(hands::shown("fishPanel"));   // a Ref, as that throws when it isn't there
    const diaoYuPanel& bank = panel.need<diaoYuPanel>();
    while (panel.shown()) {
        const cave::Struggle* fish = bank.hooked();
        const bool pulls = fish && fish->strain < (fish->kuangbao || fish->warnings > 1 ? 0.5f : 0.85f);
        Player::run(pulls ? "hold " + bank.btnLaXian->object().path() + " 0.2" : "real 0.2");
    }
    Player::run("real 0.1");
    if (hands::shown("RevealPanel")) Player::run("real 3"), hands::tap("RevealPanel/btnClose");  // a tap before that only hurries it
}

// The spirits' game: taps so many points, each once it has been there for a while.
void tapPoints(int most) {
    constexpr float kRipe = 1.5f;      // s: such a tap scores 2
    const QLGameUI& board = Ref(hands::shown("panelGame"))->need<QLGameUI>();
    for (; most > 0 && board.object().shown(); Player::run("real 0.04")) {
        Ref<Button> ripe;
        board.pointParent->eachChild([&](Object& child) {
            const QLPoint& point = child.need<QLPoint>();
            if (!ripe && point.flytimes() >= kRipe && point.btnClick->object().active()) ripe = point.btnClick;
        });
        if (ripe) Player::run("tap " + ripe->object().path()), --most;
    }
}

[[maybe_unused]] const bool known = [] {
    Player::add("angle CASTS", 1, 1, [](const auto& words) {
        for (int left = Player::whole(words[0]); left > 0; --left) cast();
        return "";
    });
    Player::add("points COUNT", 1, 1, [](const auto& words) { return tapPoints(Player::whole(words[0])), ""; });
    Player::value("cavePlace", [] { return std::to_string(model().data.diaoyuPlaceId); });
    return true;
}();

}  // namespace
