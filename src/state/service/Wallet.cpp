#include "state/service/Wallet.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Pets.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Time.h"
#include "state/GameRuning.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/Sect.h"
#include "state/records/PlayerData.h"
#include "state/service/Accrual.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/Rewards.h"

namespace {

int64_t product(int64_t a, int64_t b) {                // stops at the type's end: too dear, never cheap again
    int64_t result;
    return __builtin_mul_overflow(a, b, &result) ? std::numeric_limits<int64_t>::max() : result;
}

// The balance that an item is paid from, `small` or `large`; neither: the player has none. Several items may share one, each for its worth.
struct Purse {
    int* small = nullptr;
    int64_t worth = 1;
    int64_t* large = nullptr;

    int64_t balance() const { return small ? *small : large ? *large : 0; }
    bool same(const Purse& other) const { return small == other.small && large == other.large; }
    void take(int64_t count) const { small ? gain(*small, -count * worth) : gain(*large, -count * worth); }
};

// With the worth at which addItem grants the item: some come one for one, whatever their row says.
Purse purseOf(int item) {
    if (item == BenMingCtrl::kCrystal) return {&game.benMingData.benmingExp, BenMingCtrl::kExpOfCrystal};
    const Item* row = SD::Item_Dic.find(item);
    const int kind = row ? row->type : 0, worth = row ? std::max(1, row->value) : 1;
    zongMenData& sects = game.zongMenData;
    using namespace ItemKind;
    switch (kind) {
        case Copper: return {&game.money, worth};
        case Stones: return {&game.lingshi, worth};
        case Stamina: return {&game.tili, worth};
        case DivineSense: return {&game.addShenshi, worth};
        case Cultivation: return {.worth = worth, .large = &game.gas};
        case EndlessTiles: return {&game.infiWaPian, worth};
        case SectPoints: return {sects.bangPoint.find(sects.zmid)};
        case Essence: return {&game.danyaoSys.curJiTuiDian, worth};
        case IllusionScore: return {&game.huanjingdata.jiFen2};
        case IllusionStamina: return {&game.huanjingdata.tili, worth};
        case PointsOfSect + 1 ... PointsOfSect + 6: return {sects.bangPoint.find(kind - PointsOfSect), worth};
        case ReputationOfSect + 1 ... ReputationOfSect + 6: return {sects.shenwang.find(kind - ReputationOfSect), worth};
        case IdentificationPoints: return {sects.bangPoint.find(kImmortals), worth};
        default: return {game.dicCaiLiao.find(item)};
    }
}

int64_t askedOf(const Purse& purse, const Cost& cost) {
    int64_t sum = 0;
    for (const auto [item, count] : cost.parts)
        if (const Purse other = purseOf(item); other.same(purse)) gain(sum, product(count, other.worth));
    return sum;
}

// Two pets of one name are the same beast in another coat.
bool ownsPet(int id) {
    return std::ranges::any_of(game.petData.dicPets.keys(), [id](int own) { return SD::pet_Dic.at(own).name == SD::pet_Dic.at(id).name; });
}

}  // namespace

Cost::Cost(const std::string& packed) {
    if (!packed.empty())
        for (const ItemInfo& part : Helper::AnalyzeReward(packed)) add(part.itemId, part.itemCount);
}

Cost& Cost::add(int item, int64_t count) {
    if (count == 0) return *this;
    for (Part& part : parts)
        if (part.item == item && part.count > 0 && count > 0) return gain(part.count, count), *this;
    parts.add({item, count});
    return *this;
}

Cost Cost::operator+(const Cost& other) const {
    Cost sum = *this;
    for (const auto [item, count] : other.parts) sum.add(item, count);
    return sum;
}

Cost Cost::operator*(int times) const {
    Cost all;
    for (const auto [item, count] : parts) all.add(item, product(count, times));
    return all;
}

int64_t Wallet::owned(int item) {
    const Purse purse = purseOf(item);
    return purse.balance() / purse.worth;
}

static int64_t fragmentsOf(int kind) {
    int64_t count = 0;
    for (const auto& [place, fragments] : game.benMingData.dicAllSuiPian)
        for (const auto& [onlyid, fragment] : fragments) count += fragment->initialId == kind;
    return count;
}

// Bought anywhere, the cave's goods lie in its store.
static int64_t inCave(int item) {
    const std::optional<PlayerData> saved = openCave ? std::nullopt : FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
    const PlayerData* cave = saved ? &*saved : openCave;
    int64_t count = 0;
    if (cave)
        for (const auto& stored : cave->ItemInStoreList) count += stored->Id == item ? stored->Num : 0;
    return count;
}

int64_t Wallet::held(int item) {
    const Item* row = SD::Item_Dic.find(item);
    switch (row ? row->type : 0) {
        case ItemKind::Weapon: {
            const shengbin* weapon = game.dicShenBin.find(item);
            return weapon ? weapon->orginnum + weapon->list.count() : 0;
        }
        case ItemKind::Hero: return isHerounLock(game, row->value);
        case ItemKind::Pet: return ownsPet(row->value);
        case ItemKind::DivineAbility: return game.zongMenData.dicShentong.has(row->value);
        case ItemKind::CaveGoods: return owned(item) + inCave(item);
        case ItemKind::SwordFragment: return item == BenMingCtrl::kCrystal ? owned(item) : fragmentsOf(row->value);
        case ItemKind::MindArt: return game.zongMenData.dicXinFa.has(row->value);
        case ItemKind::TalismanArt: return game.zongMenData.dicFuFa.has(row->value);
        // A letter of recommendation is worth many points, and turns into them as it comes: none is ever held.
        case ItemKind::PointsOfSect + 1 ... ItemKind::PointsOfSect + 6: return row->value > 1 ? 0 : owned(item);
        // Of these only a recipe's scroll has the recipe's id for its value. It is used up, the recipe stays.
        default: return row && game.danyaoSys.danfangOpen.has(row->value) ? 1 : owned(item);
    }
}

int Wallet::lacking(const Cost& cost) {
    constexpr int kNoItem = -1;                        // a price that names item 0 is not free
    for (const auto [item, count] : cost.parts)
        if (const Purse purse = purseOf(item); count < 0 || askedOf(purse, cost) > purse.balance()) return item ? item : kNoItem;
    return 0;
}

int Wallet::timesPayable(const Cost& cost, int most) {
    if (!canPay(cost)) return 0;
    int64_t times = std::max(0, most);
    for (const Cost::Part& part : cost.parts) {
        const Purse purse = purseOf(part.item);
        times = std::min(times, purse.balance() / askedOf(purse, cost));
    }
    return int(times);
}

static std::pair<int, double> refused;                 // the item that was lacking, and the moment of that frame

int Wallet::refusedFor() { return refused.second == Time::real() ? refused.first : 0; }

bool Wallet::pay(const Cost& cost) {
    if (!canPay(cost)) return refused = {lacking(cost), Time::real()}, false;
    for (const auto [item, count] : cost.parts) {
        purseOf(item).take(count);
        if (game.dicCaiLiao.get(item, 1) == 0) game.dicCaiLiao.remove(item);
    }
    saveData();
    return true;
}

bool Wallet::payOrTell(const Cost& cost) {
    if (pay(cost)) return true;
    const Item* row = SD::Item_Dic.find(lacking(cost));
    showTips((row ? row->name : "材料") + "不足");
    return false;
}
