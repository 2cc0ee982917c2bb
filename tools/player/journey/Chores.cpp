#include "player/journey/Chores.h"
#include "battle/hero/shenBinCtrl.h"
#include "config/Equipment.h"
#include "config/Skills.h"
#include "engine/ui/DragDrop.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/zhuangBeiRander.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "player/Player.h"
#include "player/journey/Hands.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/techniques/Techniques.h"
#include "state/Player.h"
#include "state/service/CaiLiaoCtrl.h"
#include "weapons/WeaponRules.h"

// The player of a journey decides by what the screens would tell him, and changes nothing but by taps.
namespace journey {

using std::to_string;

void comeBack() {
    Player::waitReal(1);
    tap("offlinePanel btnA");
    trade("uiPre btnQianDao");         // the sign-in has opened by itself
}

void claimPresents() {
    if (visit("btnQianDao")) trade("uiPre btnQianDao");
    for (int before = -1; before != game.danyaoSys.curYinDaoId;) {
        before = game.danyaoSys.curYinDaoId;
        if (visit("taskGuide/btn")) trade("task_ui btn");
    }
    if (visit("btnChouKa")) {
        for (const char* draw : {"btnChouKaOne", "btnFu1", "btnFu2"}) tradeAll(draw);
        trade("dig/btnMoney");         // the last: its advert covers the screen
    }
    if (visit("btnTask")) {
        trade("taskPanel btnOneKey");
        if (tap("taskPanel tab2")) claimAll("listChengJiu", "btnClaim");
    }
}

// ---- Realms and pills ----------------------------------------------------------------------------------------------

// Takes the pill in that place of the list, until none is left or a tap uses up no more. An open list keeps the row of a spent pill.
static void takeAll(int pill, int place) {
    const auto held = [pill] { return CaiLiaoCtrl::getCaiLiaoNum(pill); };
    for (int before = 0; held() > 0 && held() != before;) {
        before = held();
        tapIn(cellOf("danyaoPanel list", place), "ButtonUse");
    }
}

void cultivate() {
    if (!visit("btnBreak")) return;
    if (tap("btnDanYaoBeiBao")) {
        const List<int> pills = pillsInBag();
        for (int i = 0; i < pills.count(); ++i)
            if (const make* recipe = SD::make_Dic.find(pills[i]); recipe && recipe->effect > 0) takeAll(recipe->id, i);
        tap("danyaoPanel btnClose");
    }
    for (int level = 0; canBreak() && level != game.lv; Player::waitReal(2.5), readReceipts()) {
        level = game.lv;
        tap("breakPanel btnBreak");
    }
}

// The best pill that he can take and has the herbs for; its recipe is bought when that takes less than half his copper.
void brew() {
    if (!visit("btnLianDan")) return;
    tradeAll("ButtonOpen");            // takes out what is done
    const List<const make*> recipes = recipesOf(kInstantPill);
    for (int i = recipes.count() - 1; i >= 0; --i) {
        const make& recipe = *recipes[i];
        if (game.lv < leastLevelFor(recipe) || largestBatch(recipe) < 1) continue;
        if (!isRecipeOpen(recipe.id) && recipe.sellmoney > game.money / 2) continue;
        tap("btnSelectDanFang");
        if (!isRecipeOpen(recipe.id)) tapIn(cellOf("selectDanFangPanel listContent", i)), tap("ButtonOk");
        tapIn(cellOf("selectDanFangPanel listContent", i));
        while (largestBatch(recipe) > 0 && tap("btnStart") && trade("btnConfimOK")) {}
        return;
    }
}

// ---- Gear ----------------------------------------------------------------------------------------------------------

using ZhuangBeiCtrl::Piece;

static int gradeOf(const Piece& piece) { return piece ? piece->quality * 10 + piece->quality2 : 0; }

static Piece wornAt(int slot) {
    for (const Piece& piece : ZhuangBeiCtrl::wornPieces())
        if (ZhuangBeiCtrl::rowOf(*piece).Position == slot) return piece;
    return nullptr;
}

static bool lookAt(const Piece& piece) {
    const auto shows = [&piece](Object& cell) {
        const zhuangBeiRander* tile = cell.getBelow<zhuangBeiRander>();
        return tile && tile->getZhuangBeiLv() == piece;
    };
    return tapIn(findCell("zhuangBeiPanel panel/listContent", shows), "ZhuangBeiRander");
}

// What the player put into the old piece comes back before he changes.
static void wearBest(int slot) {
    const Piece worn = wornAt(slot);
    Piece best = worn;
    for (const Piece& piece : ZhuangBeiCtrl::allPieces())
        if (ZhuangBeiCtrl::rowOf(*piece).Position == slot && gradeOf(piece) > gradeOf(best)) best = piece;
    if (best == worn) return;
    if (worn && worn->lv > 1 && lookAt(worn)) follow({"btnJiangji", "imgJiangJi btnOk", "imgTips/panel/btnClose"});
    if (lookAt(best)) tap("btnEquip");
}

// Merges a piece that the button which merges all others leaves alone.
static bool mergeByHand(const Piece& piece) {
    if (piece->quality >= ZhuangBeiCtrl::kBestQuality || ZhuangBeiCtrl::GetHeChengCailiao(piece).count() < 2 || !lookAt(piece)) return false;
    tap("imgTips btnHeCheng");
    for (int material = 0; material < 2; ++material) tapIn(cellOf("alllistHeChengCaiLiaoContent", 0));
    follow({"btnHechengOk", "imgTips/panel/btnClose"});
    return true;
}

static void wearBestOfAll() {
    constexpr int kSlots = 4;
    for (int slot = 1; slot <= kSlots; ++slot) wearBest(slot);
}

void dress() {
    if (!visit("btnZhuangBei")) return;
    wearBestOfAll();
    for (const Piece& piece : ZhuangBeiCtrl::wornPieces())
        while (ZhuangBeiCtrl::markOf(piece) == ZhuangBeiCtrl::Mark::Merge && mergeByHand(piece)) {}
}

static void tendEquipment() {
    if (!visit("btnZhuangBei")) return;
    follow({"btnOneKeyHeCheng", "ConfimPanel btnOK"});
    readReceipts();
    wearBestOfAll();
    for (const Piece& piece : ZhuangBeiCtrl::wornPieces()) mergeByHand(piece);
    for (const Piece& piece : ZhuangBeiCtrl::wornPieces())
        if (ZhuangBeiCtrl::canUpgrade(piece) && lookAt(piece)) follow({"imgTips btnOneKey", "imgTips/panel/btnClose"});
}

static bool chooseWeapon(int item) {
    const List<weapons::Entry> bag = weapons::bag(weapons::ALL);
    const auto found = std::ranges::find(bag, item, &weapons::Entry::itemid);
    return found != bag.end() && tapIn(cellOf("beiBaoPanel list", int(found - bag.begin())));
}

// Wears what the red dot marks; then all that is worn rises by up to two steps, the rarest first.
static void tendWeapons() {
    constexpr int kMostChanges = 40;
    if (!visit("btnShenBin") || !tap("btnNaJian")) return;
    for (int changes = 0; changes < kMostChanges; ++changes) {
        const int item = weapons::nextToWear().itemid;
        if (item == 0 || !chooseWeapon(item) || !tap("beiBaoPanel btnA")) break;
    }
    List<int> owned = game.dicShenBin.keys();
    std::ranges::sort(owned, std::greater(), [](int item) { return std::pair(weapons::rowOf(item).colorlevel, item); });
    for (const int item : owned)
        if (shenBinCtrl::getEquipSameShenBin(item) && chooseWeapon(item) && tap("beiBaoPanel btnB")) {
            tradeAll("btnDo", 2);
            tap("shenBinUpgradePanel btnClose");
        }
}

void tendPet() {
    constexpr int kRabbit = 1;         // the first of the list
    if (ownedPets().empty() || levelOfPet(kRabbit) == kTopPetLevel || !visit("btnPet")) return;
    tapIn(cellOf("PetPanel_UI listContent", 0));
    if (game.petData.index == 0) tap("btnFight");
    if (tap("btnInfo")) trade("btnUpgrade");
}

static void tendConstellation() {
    if (!visit("btnMingZuo")) return;
    while (constellationPoint(constellationLevel() + 1) && tap("listAllPoint/cell" + to_string(constellationLevel() + 1)) && trade("btnXiuLian")) {}
}

void goShopping() {
    constexpr int kStones = 2;         // a type of price
    if (!visit("btnShop")) return;
    for (int i = 0; i < game.SmShopData.listShopItem.count(); ++i)
        if (game.SmShopData.listShopItem[i].priceType == kStones) tapIn(cellOf("shopPanel listContent", i), "btnBuy"), readReceipts();
}

void arm() {
    tendEquipment();
    tendWeapons();
    tendPet();
    tendConstellation();
}

void gazeAtStars() {
    constexpr int kCharts = 4;
    if (!visit("btnGuanXin")) return;
    for (const gongfa* star; (star = nextStar()) && starPrice(*star) <= game.money;) {
        const std::string name = "star" + to_string(star->id);
        for (int chart = 1; chart <= kCharts && !inReach(name); ++chart) tap("guanxinPanel tab" + to_string(chart));
        if (!tap(name) || !trade("guanxinPanel btnGuanXin")) return;
    }
}

// What copper is for once he has all stars.
void meditate() {
    constexpr double kHeld = 30;       // s
    if (nextStar() || game.money < kCultivationPrice || !visit("btnBreak")) return;
    if (const Control* button = inReach("breakPanel btnA")) Player::press(Pointer::spotOf(button->object()), kHeld);
}

// ---- The sect ------------------------------------------------------------------------------------------------------

static bool enterBuilding(std::string_view building) { return visit("btnZongMeng") && tap("ZMPanel " + std::string(building)); }

static void donate() {
    constexpr int kSpare = 8000, kDonationsStep = 2;   // copper that he keeps; a step of the sect's guide
    const bool asked = sect::guide::step() == kDonationsStep;
    if (!enterBuilding("btnJuanXian")) return;
    while ((asked || game.money > kSpare) && trade("copper/btn1")) {}
    while (asked && sect::donationsLeft(sect::Donation::Advert) > 0 && tap("advert/btn2")) Player::waitReal(5);
}

static void study() {
    if (!enterBuilding("btnCangJingGe")) return;
    for (const auto& [kind, most] : {std::pair{Technique::ShenTong, techniques::kMostShenTong}, {Technique::XinFa, techniques::kMostXinFa}})
        if (techniques::learntOf(kind, 0).count() < most && tap("cangjingGePanel tab" + to_string(kind)))
            tapIn(cellOf("cangjingGePanel listContent", 0), "btnStudy"), readReceipts();
}

// Wears the first idle art, if a slot is free. Any slot opens the list, and the art goes into the free one.
static void wearArt(int kind, int most, std::string_view slot) {
    const auto firstIdle = [kind] {                    // its place in the list, which has the worn ones first; INT_MAX: none
        const List<Technique> learnt = techniques::learntOf(kind, 0);
        const int worn = int(std::ranges::count_if(learnt, &Technique::worn));
        return worn < learnt.count() ? worn : INT_MAX;
    };
    if (firstIdle() >= most || !enterBuilding("btnGongFa") || !tap(slot)) return;
    if (tapIn(cellOf("selectGongFaPanel listContent", firstIdle()))) tap("btnEquip");
}

// Trains the worn ability of the lowest level.
static void train() {
    const List<Technique> arts = techniques::learntOf(Technique::ShenTong, 0);
    const auto least = std::ranges::min_element(arts, {}, [](const Technique& art) { return art.worn() ? art.level() : INT_MAX; });
    if (least == arts.end() || !enterBuilding("btnLianGongFang")) return;
    const std::optional<Technique> now = techniques::inTraining();  // asked in the room, where a level that is due comes
    if (now && now->level() <= least->level()) return;
    if (tap("btnselectShenTong") && tapIn(cellOf("trainGongFaPanel listContent", int(least - arts.begin())))) tap("btnEquip");
}

static void askTheGuide() {
    if (inReach("guidePanel btnGetReward") || tapIn(cellOf("listContentNpc", 0))) trade("btnGetReward");
}

// Lays the first rune that is on no talisman, so many pixels above the middle of the paper. False: it finds no room, or there is none.
static bool layRune(Object& desk, float above) {
    Draggable* free = nullptr;
    nodeBelow(desk, "runeCells").eachChild([&free](Object& cell) {
        if (!nodeBelow(cell, "used").shown()) cell.eachBelow<Draggable>([&free](Draggable& rune) { if (!free) free = &rune; });
    });
    Object& paper = nodeBelow(desk, "layer");
    if (free) Player::drag(Pointer::spotOf(free->object()), Pointer::spotOf(paper) - Vec2{0, above});
    return free && free->object().parent() == &paper;
}

// Lays on the paper that the desk offers a core rune, and others above and below it.
void makeTalisman() {
    if (!techniques::talismanWaits() || !enterBuilding("btnFuFa")) return;
    Player::waitReal(1);
    if (!follow({"fufaPanel btnMake", "fufaPanel btnNext"})) return;
    tap("ConfimPanel btnOK");          // the paper bears a talisman already
    Object& desk = *Object::findInScene("Canvas/uiPre/fufaPanel");
    if (!layRune(desk, 0)) return;
    tap("fufaPanel btnNext");
    for (const float above : {200.f, 130.f, -70.f, -140.f, -200.f}) layRune(desk, above);
    tap("fufaPanel btnNext");
    Player::waitReal(1);               // the talisman's bonds are looked for
    tap("fufaPanel btnNext");
    goHome();
}

void serveSect() {
    if (!visit("btnZongMeng")) return;
    if (sect::own() == 0) follow({"ZMListPanel cell1", "btnJoin", "ConfimPanel btnOK"}), askTheGuide();
    for (int step = -1; step != sect::guide::step();) {
        step = sect::guide::step();
        donate();
        if (enterBuilding("btnYiShiDaTing")) claimAll("listZhiWeiContent", "btnButton", 1);  // the next post
        study();
        wearArt(Technique::ShenTong, techniques::kMostShenTong, "listShenTong_1");
        wearArt(Technique::XinFa, techniques::kMostXinFa, "listXinFa_1");
        if (sect::guide::runs() && visit("btnZongMeng")) askTheGuide();
    }
    train();
    makeTalisman();
    if (enterBuilding("btnGongFeng")) readReceipts();  // his salary
    if (sect::bountyWaits() && enterBuilding("btnTask"))
        for (int left = sect::kBountiesADay; left > 0 && sect::bountyWaits(); --left) tapIn(cellOf("zongmenTaskPanel listContent", 0), "btnGo"), readReceipts();
}

}  // namespace journey
