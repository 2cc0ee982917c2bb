/*
 * Keeps the player's swords and loose fragments, all in game.benMingData: loose fragments by place
 * and then by onlyid, finished swords by onlyid, and the onlyid of the sword worn, 0 for none. A
 * sword's quality, level and name aren't stored but worked out from its fragments and their rows
 * in SD::benmingfabao. Functions that change this state end with saveBenMingData, except that
 * deleteSuiPian leaves the choice to its caller.
 */
#include "state/service/BenMingCtrl.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace BenMingCtrl {

void addSuiPian(int itemid, int cnt) {
    const benmingfabao& kind = SD::benmingfabao.at(SD::Item_Dic.at(itemid).value);  // its type is the place in a sword
    const auto drawn = [](const std::string& list) {
        const auto parts = text::split(list, ',');
        return parts[Global::RDInt(0, parts.count() - 1)];
    };
    // Each copy gets its own onlyid and its own draws, so two from one call can differ. The save
    // waits until all are in.
    for (int i = 0; i < cnt; ++i) {
        benMingSuiPian fragment{.onlyid = getOnlyId(game), .initialId = kind.id};
        if (kind.type == 3 || kind.type == 4) fragment.swordappear = Helper::wholeOf(drawn(kind.swordappear));
        // Places 1 and 5 carry the two halves that getFeiJianName joins later.
        if (kind.type == 1 || kind.type == 5) fragment.swordName = drawn(kind.swordname);
        if (kind.type == 2) createRandAttr(fragment, kind);
        game.benMingData.dicAllSuiPian[kind.type].set(fragment.onlyid, fragment);
    }
    saveBenMingData();
}

void createRandAttr(benMingSuiPian& suipian, const benmingfabao& bm) {
    const auto roll = [&](int& id, int& value) {
        // The id is written only when an affix was found; otherwise the fragment keeps the one it
        // had.
        if (const fushuxing* affix = rollAffix(bm.type, value)) id = affix->id;
    };
    if (bm.quality == 4 || bm.quality == 5) roll(suipian.id1, suipian.val1);
    if (bm.quality == 5) roll(suipian.id2, suipian.val2);
}

// The leading :: is needed: without it, lookup stops at this two-argument function and the call
// doesn't compile.
int ronglian(const benMingSuiPian& suiPian, int place) { return ::ronglian(place, suiPian.ronglianTimes, suiPian.onlyid); }

void deleteSuiPian(const benMingSuiPian& bm, bool bsavedata) {
    const int place = SD::benmingfabao.at(bm.initialId).type;
    if (auto* fragments = game.benMingData.dicAllSuiPian.find(place)) fragments->remove(bm.onlyid);
    // With bsavedata false the removal is only in memory, so a caller can delete several and save
    // once.
    if (bsavedata) saveBenMingData();
}

// ---- Swords ------------------------------------------------------------------------------------------------------

Shared<benMingFeiJian> getFeiJian(int onlyid) { return game.benMingData.dicBenMingFeiJian.at(onlyid); }

void destroyFeiJian(int onlyid) {
    game.benMingData.dicBenMingFeiJian.remove(onlyid);
    // A worn id must lead to a sword: nextToWear and checkFeiJianMainAttr look it up with
    // getFeiJian, which throws when it is gone.
    if (game.benMingData.equipOnlyid == onlyid) game.benMingData.equipOnlyid = 0;
    saveBenMingData();
}

int getQuality(const benMingFeiJian& fj) {
    constexpr int kPeerless = 719939;  // lifts the whole sword
    int quality = 6;                   // the best of a fragment
    // Qualities 5, 4, 5, 3, 5 give 3. A sword without fragments would come out as 6.
    for (const auto& [place, fragment] : fj.dicSuiPian) {
        if (fragment->initialId == kPeerless) return 7;
        quality = std::min(quality, SD::benmingfabao.at(fragment->initialId).quality);
    }
    return quality;
}

int getLv(const benMingFeiJian& fj) {
    int sum = 0;
    for (const auto& [place, fragment] : fj.dicSuiPian) sum += fragment->lv;
    return sum;
}

Shared<benMingFeiJian> nextToWear() {
    // Pairs compare by quality first and by level only when that is equal.
    const auto rank = [](const benMingFeiJian& sword) { return std::pair(getQuality(sword), getLv(sword)); };
    const int worn = game.benMingData.equipOnlyid;
    // With no sword worn the bar is 0 and 0. With one of quality 4 and level 20 worn, quality 5 at
    // level 18 is passed over, while quality 5 at level 20 qualifies. The worn sword can't be its
    // own successor, as quality must be strictly higher.
    const auto [quality, lv] = worn > 0 ? rank(*getFeiJian(worn)) : std::pair(0, 0);
    Shared<benMingFeiJian> best;
    for (const auto& [onlyid, sword] : game.benMingData.dicBenMingFeiJian)
        if (getQuality(*sword) > quality && getLv(*sword) >= lv && (!best || rank(*sword) > rank(*best))) best = sword;
    return best;
}

std::string getFeiJianName(const benMingFeiJian& fj) {
    return fj.dicSuiPian.at(1)->swordName + fj.dicSuiPian.at(5)->swordName;
}

std::string getPostionName(int place) { return text::split("空,骨,道,门,丘", ',')[place - 1]; }

int getStrengthRate(int curLv) {
    static const List<int> rates{100, 100, 100, 100, 95, 90, 85, 75, 50, 40, 30, 20, 10, 5};
    // Levels count from 1, the list from 0: level 5 gives 95, level 14 gives 5, and from 15 on the
    // chance is 0.
    return curLv > rates.count() ? 0 : rates[curLv - 1];
}

bool checkFeiJianMainAttr(int mainAttrEffect) {
    if (game.benMingData.equipOnlyid < 1) return false;
    for (const auto& [place, fragment] : getFeiJian(game.benMingData.equipOnlyid)->dicSuiPian)
        if (SD::benmingfabao.at(fragment->initialId).upgradeEffect == mainAttrEffect) return true;
    return false;
}

void addBenMingExp(int num) {
    // The sum is made in 64 bits, so it can't overflow before narrow brings it back to an int.
    game.benMingData.benmingExp = narrow<int>(int64_t(game.benMingData.benmingExp) + num);
    saveBenMingData();
}

}  // namespace BenMingCtrl
