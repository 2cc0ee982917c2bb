#include "growth/stars/Pets.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"

namespace {

constexpr int kRabbit = 1, kDragon = 2, kKoi = 18;

struct Pet {
    int id;
    const char *name, *picture, *icon, *effect;        // a picture that ends with "_" is followed by the pet's age
};

constexpr const char* kSwordBreath = "剑气可积两百万层，每两分钟翻一倍；首次积满一百万层后的一分钟里，御剑诀所得的剑气加成增至百倍。";
constexpr const char* kAilments = "攻击必定连击；异常可叠8000层，伤害翻倍，并受剑气加成；剑系命中附10层异常。";
constexpr const char* kThunderAilments =
    "攻击必定连击；异常可叠8000层，伤害翻倍，并受剑气加成；剑气可积百万层，不再消耗；雷系命中得5层剑气，附10层异常。";

constexpr Pet kAllPets[kPets] = {
    {.id = 1, .name = "玉环卯兔", .picture = "tuzi_", .icon = "6600_", .effect = "每50秒，为你收来眼前的全部灵珠。"},
    {.id = 2, .name = "腾跃辰龙", .picture = "long_", .icon = "6601_", .effect = "气血上限减半，弹道增加2。"},
    {.id = 3, .name = "踏雪", .picture = "shouchonglibao_baimao_1", .icon = "6602_1", .effect = "拾取范围扩大180%。"},
    {.id = 4, .name = "丽芙", .picture = "lifujizhou_1", .icon = "lifujizhou_list_1",
     .effect = "敌人身带冰霜时，所受伤害增至五十倍；剑气可积两百万层；御剑诀受伤时照常凝剑，剑潮多四十波。"},
    {.id = 5, .name = "阿巳", .picture = "she_3", .icon = "6604_3", .effect = "攻击有25%几率连击。"},
    {.id = 6, .name = "弥奈", .picture = "feixiao_1", .icon = "feixiao_list_1", .effect = kSwordBreath},
    {.id = 7, .name = "快乐宝宝", .picture = "tuzi_3", .icon = "6600_3",
     .effect = "剑气可积两百万层，每两分钟翻一倍；积满一百万层后，流星剑诀每一剑所得的剑气加成都是前一剑的八倍。"},
    {.id = 8, .name = "娆珑", .picture = "long_3", .icon = "6601_3",
     .effect = "拾取遍及全场，弹道增加4；攻击必定连击；异常可叠8000层，伤害翻倍；命中首领附5层异常；御剑诀每2秒凝一剑，剑潮多二十波。"},
    {.id = 9, .name = "莫邪", .picture = "long_3", .icon = "6601_3",
     .effect = "闪避提高50%；异常可叠8000层，伤害翻倍，并受剑气加成；命中首领附10层异常。"},
    {.id = 10, .name = "冉之", .picture = "she_3", .icon = "6604_3",
     .effect = "拾取遍及全场，弹道增加5；异常的伤害增至三倍。与断生同行时，刀灵可替你挡下致命一击。"},
    {.id = 11, .name = "贝妮", .picture = "6605_3", .icon = "list_6605_3", .effect = kAilments},
    {.id = 12, .name = "绯炎", .picture = "6605_3", .icon = "list_6605_3", .effect = kAilments},
    {.id = 13, .name = "赤霄", .picture = "6605_3", .icon = "list_6605_3", .effect = kAilments},
    {.id = 14, .name = "昭昭", .picture = "6605_3", .icon = "list_6605_3", .effect = kThunderAilments},
    {.id = 15, .name = "幽澜", .picture = "feixiao_1", .icon = "feixiao_list_1", .effect = kSwordBreath},
    {.id = 16, .name = "昭昭", .picture = "6605_3", .icon = "list_6605_3", .effect = kThunderAilments},
    {.id = 17, .name = "沧溟灵蛇", .picture = "diaoyushe_1", .icon = "diaoyushe_list_1", .effect = "暴击几率与暴击伤害各提高15%。"},
    {.id = 18, .name = "福鲤", .picture = "long_888017_", .icon = "888017_", .effect = "战斗中每次升级少需5点灵力。"},
    {.id = 19, .name = "白姬", .picture = "6605_3", .icon = "list_6605_3",
     .effect = "攻击必定连击；异常可叠4000层，伤害翻倍；剑系命中附5层异常。"},
    {.id = 20, .name = "金麟", .picture = "long_20", .icon = "20", .effect = kAilments},
};

const Pet& petRow(int id) {
    for (const Pet& pet : kAllPets)
        if (pet.id == id) return pet;
    throw Failure("there is no pet " + std::to_string(id));
}

int ageOf(int id) {
    if (id == kKoi) return levelOfPet(id) > 10 ? 2 : 1;
    return std::max(1, levelOfPet(id == kRabbit ? kRabbit : kDragon) / 5);
}

std::string pictureOf(int id, std::string name) { return "img_lingshou_" + name + (name.ends_with('_') ? std::to_string(ageOf(id)) : ""); }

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
std::string getPetName(int id) { return petRow(id).name; }
std::string getPetMainAttr(int id) { return petRow(id).effect; }
std::string getPetPicture(int id) { return pictureOf(id, petRow(id).picture); }
std::string getPetIcon(int id) { return pictureOf(id, petRow(id).icon); }

void deployOrWithdrawPet(int id) {
    if (levelOfPet(id) < 1) return;
    game.petData.index = game.petData.index == id ? 0 : id;
    savePetData();
}

std::string raisePet(int id) {
    const Cost price(Currency::Copper, kPetLevelPrice);
    if (!Wallet::canPay(price)) return "铜钱不足";
    if (levelOfPet(id) >= kTopPetLevel) return getPetName(id) + "已经满级";
    int& level = id == kRabbit ? game.petData.yutuLv : id == kDragon ? game.petData.longLv : game.petData.dicPets.at(id);
    if (Wallet::pay(price)) ++level;
    saveData();
    return {};
}

static const SaveRule<GameRuning> pets([](GameRuning& player) {
    petInfo& owned = player.petData;
    bound(owned.yutuLv, 0, kTopPetLevel);
    bound(owned.longLv, 0, kTopPetLevel);
    keepIf(owned.dicPets, [](int id, int& level) { return id >= 1 && id <= kPets && bound(level, 1, kTopPetLevel); });
    if (owned.index < 0 || (owned.index > kDragon && !owned.dicPets.has(owned.index))) owned.index = 0;
});
