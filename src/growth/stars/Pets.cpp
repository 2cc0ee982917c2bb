#include "growth/stars/Pets.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Pets.h"
#include "core/widgets/ItemTips.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"

namespace {

constexpr int kRabbit = 1, kDragon = 2, kKoi = 18;

// Some pets have several pictures, named with a "_" at the end and this number: the rabbit and the dragon three, the koi two.
int ageOf(int id) {
    if (id == kKoi) return levelOfPet(id) > 10 ? 2 : 1;  // a level later than its figure in battle
    return std::max(1, levelOfPet(id) / 5);
}

std::string pictureOf(int id, const std::string& name) { return name.ends_with('_') ? name + std::to_string(ageOf(id)) : name; }

}  // namespace

List<int> ownedPets() {
    List<int> pets;
    for (const int id : {kRabbit, kDragon})
        if (levelOfPet(id) > 0) pets.add(id);
    for (const int id : game.petData.dicPets.keys())
        if (id > kDragon) pets.add(id);
    return pets;
}

int levelOfPet(int id) { return id == kRabbit ? game.petData.yutuLv : id == kDragon ? game.petData.longLv : game.petData.dicPets.get(id, 0); }
std::string bonusOfPet(int id) { return "+" + std::to_string(kPetBonus * levelOfPet(id)) + "%"; }
std::string getPetName(int id) { return SD::pet_Dic.at(id).name; }
std::string getPetMainAttr(int id) { return SD::pet_Dic.at(id).desc; }
std::string getPetPicture(int id) { return pictureOf(id, SD::pet_Dic.at(id).picture); }
std::string getPetIcon(int id) { return pictureOf(id, SD::pet_Dic.at(id).icon); }

// Some pets differ by name and look alone, and only one can be deployed: a pet's card names the equal that the player owns.
static std::string equalOf(const Item& pet) {
    for (const int id : ownedPets())
        if (getPetName(id) != getPetName(pet.value) && getPetMainAttr(id) == getPetMainAttr(pet.value)) return "与你已有的" + getPetName(id) + "本领相同";
    return {};
}
[[maybe_unused]] static const bool equalsTold = (effectsOfItems.emplace(ItemKind::Pet, equalOf), true);

void deployOrWithdrawPet(int id) {
    if (levelOfPet(id) < 1) return;
    game.petData.index = game.petData.index == id ? 0 : id;
    savePetData();
}

bool hasIdlePet() { return !game.petData.index && !ownedPets().empty(); }

bool canRaisePet() {
    const int id = game.petData.index;
    return id > 0 && levelOfPet(id) < kTopPetLevel && game.money >= kPetLevelPrice;
}

std::string raisePet(int id) {
    const Cost price(Currency::Copper, kPetLevelPrice);
    if (!Wallet::canPay(price)) return "铜钱不足";
    if (levelOfPet(id) >= kTopPetLevel) return getPetName(id) + "已经满级";
    int& level = id == kRabbit ? game.petData.yutuLv : id == kDragon ? game.petData.longLv : game.petData.dicPets.at(id);
    if (Wallet::pay(price)) ++level;                   // he can, see above
    saveData();
    return {};
}

static const SaveRule<GameRuning> pets([](GameRuning& player) {
    petInfo& owned = player.petData;
    bound(owned.yutuLv, 0, kTopPetLevel);
    bound(owned.longLv, 0, kTopPetLevel);
    keepIf(owned.dicPets, [](int id, int& level) { return SD::pet_Dic.has(id) && bound(level, 1, kTopPetLevel); });
    if (getPetLv(player) < 1) owned.index = 0;         // only an owned pet can be deployed
});
