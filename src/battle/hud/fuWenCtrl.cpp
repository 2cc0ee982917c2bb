#include "battle/hud/fuWenCtrl.h"
#include "config/Talisman.h"
#include "core/pure/Global.h"
#include "state/service/CaiLiaoCtrl.h"

// The pools: 6011 runes that decide a talisman's art, 6021 to 6023 those that strengthen it, ever better; 62 talisman stones,
// 631 and 632 plain and better paper.

static void takeOutHeldOnes() {
    for (auto [id, pool] : SD::fufa_randreward_Dic)
        for (const int rune : pool.item_dic.keys())
            if (CaiLiaoCtrl::getCaiLiaoNum(rune) >= 1) pool.item_dic.remove(rune);
}

int fuWenCtrl::randFuWenInside(int poolId) { return SD::fufa_randreward_Dic.at(poolId).draw(); }

int fuWenCtrl::randFuWen(int poolId) {
    for (const int pool : {poolId, 6021, 6022, 6023, 6011})
        if (const int rune = randFuWenInside(pool)) return rune;
    return 0;
}

// The further the stage, the more often the better pools. Stages below 20 and above 80 have none of these.
static int ordinaryRune(int stage) {
    const int better = toInt(double(stage) / 60 * 100);    // percent
    if (stage >= 20 && stage <= 35) return fuWenCtrl::randFuWen(Global::byChance(better) ? 6022 : 6021);
    if (stage < 36 || stage > 80) return 0;
    if (Global::byChance(better)) return fuWenCtrl::randFuWen(6023);
    return fuWenCtrl::randFuWen(Global::byChance(100 - better / 2) ? 6022 : 6021);
}

static int paper(int stage) {
    const int plain = toInt(double(80 - stage) / 3 * 100);     // percent; below 100 from stage 78 on
    return fuWenCtrl::randFuWenInside(stage <= 35 || Global::byChance(plain) ? 631 : 632);
}

// Four stages bring runes for sure, the others by chance.
std::string fuWenCtrl::getDropFuWen(int stage) {
    takeOutHeldOnes();
    if (stage < kFirstStage) return "";
    if (stage == kFirstStage) return "601201, 602101, 602102, 62101, 63101";
    if (stage == 13 || stage == 16) return std::to_string(randFuWen(6021));
    if (stage == 60) return "601304";
    const int roll = Global::RDInt(1, 100);
    if (roll <= 7) return std::to_string(randFuWen(6011));
    if (roll <= 85) return std::to_string(ordinaryRune(stage));
    return std::to_string(roll <= 91 ? randFuWenInside(62) : paper(stage));
}
