#include "growth/cultivation/InnerView.h"
#include "player/Riches.h"
#include "state/Progress.h"

// The rich player's share of growth: an inner view with experience to spend, and two of each relic, none worn.
static const Riches growth("growth", [] {
    startInnerView();
    innerView().exp = 1'000'000;
    for (const auto& [id, row] : SD::jiuxiu_dic)
        for (int i = 0; i < 2; ++i) AddJiuxiuData(game, newJiuxiu(row));
});
