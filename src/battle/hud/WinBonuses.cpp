#include "battle/hud/WinBonuses.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/fuWenCtrl.h"
#include "config/EquipmentPool.h"
#include "core/pure/Global.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Counters.h"
#include "state/Saves.h"
#include "state/service/Adverts.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/Rewards.h"
#include "state/service/Wallet.h"

using Found = List<sortIteminfo>;

// ---- Attributes of the hero ------------------------------------------------------------------------------------------

namespace {

enum class Each { ThousandKills, Win, Elite };
enum class Gain { Materials, Money, Equipment, Stones };

struct Bonus {
    int attribute;                     // AttrType: how much the hero gets
    Each each;                         // for each of these
    Gain gain;
};
constexpr Bonus kBonuses[] = {
    {145, Each::ThousandKills, Gain::Materials}, {146, Each::ThousandKills, Gain::Money}, {147, Each::ThousandKills, Gain::Equipment},
    {148, Each::ThousandKills, Gain::Stones}, {120, Each::Win, Gain::Materials}, {121, Each::Win, Gain::Equipment},
    {122, Each::Elite, Gain::Materials}, {123, Each::Elite, Gain::Money}, {124, Each::Elite, Gain::Equipment}, {125, Each::Elite, Gain::Stones},
};

int timesOf(Each each) {
    switch (each) {
        case Each::ThousandKills: return game.curKillNumber / 1000;
        case Each::Elite: return game.curJingNumber;
        case Each::Win: break;
    }
    return 1;
}

void give(int item, int count, Found& found) {
    found.add({item, std::min(count, CaiLiaoCtrl::roomFor(item))});    // a full bag takes no more herbs
    CaiLiaoCtrl::addCaiLiao(item, count);
}

void findEquipment(FightCtrl& fight, int count) {      // of the first quality
    while (count-- > 0) {
        const int id = anyCommonEquipment();
        fight.dropZhuangBeilist.add({id, 1});
        addZhuangBei(id, 1, 1, 0);
    }
}

void grant(FightCtrl& fight, Gain gain, int count, Found& found) {
    switch (gain) {
        case Gain::Materials:
            for (const int herb : {55001, 55002, 55003, 55004}) give(herb, count, found);
            break;
        case Gain::Money: game.getMoneyCount += count; break;
        case Gain::Equipment: findEquipment(fight, count); break;
        case Gain::Stones:
            game.lingshi += count;
            found.add({Currency::Stones, count});
            break;
    }
}

}  // namespace

// ---- Constellations and weapons --------------------------------------------------------------------------------------

// Gift::WinsStones ends for the day once it has brought 2000 stones, Gift::WinsTile with its fifth tile; Gift::RichWins has no end.
static void ofHero(Found& found) {
    constexpr int kHalf = 50;              // percent
    if (gift(Gift::RichWins)) {
        game.getMoneyCount *= 2;
        game.infiWaPian += 5;
    }
    if (const int stones = gift(Gift::WinsStones); stones && Global::byChance(kHalf) && getTodayDoNum(game, DayCounter::StonesFound) <= 1999) {
        game.lingshi += stones;
        addPerDayDoData(game, DayCounter::StonesFound, stones);
        found.add({Currency::Stones, stones});
    }
    if (gift(Gift::WinsTile) && Global::byChance(kHalf) && getTodayDoNum(game, DayCounter::TilesFound) <= 4) {
        ++game.infiWaPian;
        addPerDayDoData(game, DayCounter::TilesFound, 1);
        found.add({Currency::EndlessTiles, 1});
    }
}

// Each weapon adds half of the copper that was picked up, which takes the place of all that was added before; and once a
// day some vouchers and as many tiles.
static void ofWeapons(int picked, Found& found) {
    struct Weapon {
        int id, today;
    };
    static constexpr Weapon kWeapons[] = {{319, DayCounter::VouchersOf319}, {315, DayCounter::VouchersOf315}};
    int money = picked, tiles = 0;
    for (const Weapon& weapon : kWeapons) {
        if (!shenBinCtrl::hasEquipShenBin(weapon.id)) continue;
        game.getMoneyCount = money += picked / 2;
        if (getTodayDoNum(game, weapon.today) == 0) {
            const int count = toInt(shenBinCtrl::effect1(weapon.id));
            addPerDayDoData(game, weapon.today, 1);
            addItem(kVoucher, count, false);
            tiles += count;
        }
    }
    if (tiles < 1) return;
    found.add({Currency::EndlessTiles, tiles});
    game.infiWaPian += tiles;
    showTips("天官赐福一见生财带来了" + std::to_string(tiles) + "个瓦片");
}

static void findChest(Found& found) {                  // opened at once: the bag can't open it
    const int chest = std::array{77101, 77201, 77301, 77401, 77501}[size_t(Global::RDInt(0, 4))];
    addItem(chest, 1, false);
    found.add({chest, 1});
}

// Nobody finds a rune that he has: the tenth stage always brings the same. A fault in the draw costs the runes, not the win.
static void findRunes(int stage, Found& found) {
    try {
        for (const std::string& one : text::split(fuWenCtrl::getDropFuWen(stage), ','))
            if (const int rune = toInt(text::number(text::trimmed(one)).value_or(0)); rune && CaiLiaoCtrl::getCaiLiaoNum(rune) == 0) give(rune, 1, found);
    } catch (const std::exception& error) {
        Log::error(std::string("掉落符纹失败") + error.what());
    }
}

List<sortIteminfo> grantWinBonuses(FightCtrl& fight, int stage) {
    constexpr int kChance = 151;           // AttrType: percent, less one; for a chest with a fragment of a natal sword
    const charStatus& hero = *fight.chinfo;
    const int picked = game.getMoneyCount;
    Found found;
    ofHero(found);
    for (const Bonus& bonus : kBonuses)
        if (const int count = hero.getAddAttr(AttrType(bonus.attribute)) * timesOf(bonus.each); count > 0) grant(fight, bonus.gain, count, found);
    if (const int chance = hero.getAddAttr(AttrType(kChance)); chance > 0 && Global::RDInt(1, 100) < chance) findChest(found);
    ofWeapons(picked, found);
    findRunes(stage, found);
    saveData();
    return found;
}
