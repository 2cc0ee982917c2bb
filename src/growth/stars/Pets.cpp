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

constexpr const char* kSwordBreath =
    "剑气上限提到100万,剑气每2分钟翻倍 剑气100万时，雨子决伤害100倍，持续一分钟时间";
constexpr const char* kAilments =
    "异常上限提升到8000，所有异常吃剑气伤害，神通和技能必然连击，异常必然连击，剑系神通附10异常，异常延长20";
constexpr const char* kThunderAilments =
    "异常上限提升到8000，剑气上限提到100万，雷攻击+5剑气，所有异常吃剑气伤害，剑气不消耗，神通和技能必然连击，异常必然连击，雷系神通附10异常，异常延长20，刺水攻击每消耗冰霜100 + 百分之188伤害";

constexpr Pet kAllPets[kPets] = {
    {.id = 1, .name = "玉环卯兔", .picture = "tuzi_", .icon = "6600_", .effect = "每隔50秒吸收屏幕范围内的所有灵气"},
    {.id = 2, .name = "腾跃辰龙", .picture = "long_", .icon = "6601_", .effect = "主角气血最大值减少50%，子弹数提升2"},
    {.id = 3, .name = "踏雪", .picture = "shouchonglibao_baimao_1", .icon = "6602_1", .effect = "灵力拾取范围增加120%"},
    {.id = 4, .name = "丽芙", .picture = "lifujizhou_1", .icon = "lifujizhou_list_1",
     .effect = "目标挂有冰霜则伤害提升5000%，剑气上限提到100万，雷劫，夺命，追魂，落雷，雨字诀，雷罚特效染红且伤害X10，雨字决失去防御，手动释放+40弹道"},
    {.id = 5, .name = "阿巳", .picture = "she_3", .icon = "6604_3", .effect = "25%概率连击输出"},
    {.id = 6, .name = "弥奈", .picture = "feixiao_1", .icon = "feixiao_list_1", .effect = kSwordBreath},
    {.id = 7, .name = "快乐宝宝", .picture = "tuzi_3", .icon = "6600_3",
     .effect = "剑气上限提到100万,剑气每2分钟翻倍 剑气100万时，夺命剑诀伤害10倍"},
    {.id = 8, .name = "娆珑", .picture = "long_3", .icon = "6601_3",
     .effect = "自动捡东西，弹道+4，异常状态可突破至8000，每次攻击+5所有异常，异常伤害及易伤时间延长30s，异常伤害连击，冰冥神典效果提升888%， 100%连击，雨字决弹道+20，雨字诀cd-1，部分技能和异常伤害受剑气及剑系命座加成。"},
    {.id = 9, .name = "莫邪", .picture = "long_3", .icon = "6601_3",
     .effect = "闪避50，异常状态可突破至8000，所有异常吃剑气剑系人物命座伤害，异常连击，异常延长20秒，每次攻击所有负面异常+10"},
    {.id = 10, .name = "冉之", .picture = "she_3", .icon = "6604_3",
     .effect = "异常连击100%，连击再次连击，所有debuff伤害都能吃到魔鬼写书入第四命座的加成。自动捡东西。弹道+5，30秒获得复活机会一次（上限10）"},
    {.id = 11, .name = "贝妮", .picture = "6605_3", .icon = "list_6605_3",
     .effect = "异常上限提升到8000，所有异常吃剑气伤害，神通和技能连击增加100%，异常连击增加100%，剑系神通附10异常，异常延长20"},
    {.id = 12, .name = "绯炎", .picture = "6605_3", .icon = "list_6605_3", .effect = kAilments},
    {.id = 13, .name = "赤霄", .picture = "6605_3", .icon = "list_6605_3", .effect = kAilments},
    {.id = 14, .name = "昭昭", .picture = "6605_3", .icon = "list_6605_3", .effect = kThunderAilments},
    {.id = 15, .name = "幽澜", .picture = "feixiao_1", .icon = "feixiao_list_1", .effect = kSwordBreath},
    {.id = 16, .name = "昭昭", .picture = "6605_3", .icon = "list_6605_3", .effect = kThunderAilments},
    {.id = 17, .name = "沧溟灵蛇", .picture = "diaoyushe_1", .icon = "diaoyushe_list_1", .effect = "主角暴击率增加15%，暴击伤害增加15%"},
    {.id = 18, .name = "锦鲤", .picture = "long_888017_", .icon = "888017_", .effect = "战斗中，所需升级灵力减少5"},
    {.id = 19, .name = "白姬", .picture = "6605_3", .icon = "list_6605_3",
     .effect = "异常上限提升到4000，神通和技能连击增加100%，剑系附加5异常，并常异常延长10秒。"},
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
