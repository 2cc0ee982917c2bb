#include "hub/Advice.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "core/widgets/Features.h"
#include "crafts/talismans/TalismanRules.h"
#include "equipment/ZhuangBeiCtrl.h"
#include "equipment/Draws.h"
#include "events/ShopCtrl.h"
#include "events/taskCtrl.h"
#include "growth/alchemy/Alchemy.h"
#include "growth/alchemy/Pills.h"
#include "growth/cultivation/Cultivation.h"
#include "growth/stars/Pets.h"
#include "growth/stars/Stars.h"
#include "hub/HubFeatures.h"
#include "hub/YinDao.h"
#include "online/web/Mail.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/techniques/Techniques.h"
#include "state/EventRecord.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Adverts.h"
#include "state/service/BenMingCtrl.h"
#include "state/service/Daily.h"
#include "state/service/HeroChoice.h"
#include "state/service/StageRules.h"
#include "weapons/WeaponRules.h"

static bool canDress() { return isCleared(game, 1) && (!ZhuangBeiCtrl::strongerPieces().empty() || BenMingCtrl::nextToWear()); }
static bool canMoveLevels() { return isCleared(game, 1) && !canDress() && !ZhuangBeiCtrl::betterPieces().empty(); }

static bool canArm() { return isCleared(game, 2) && weapons::nextToWear(features.lostLast).itemid > 0; }
static bool canWearArt() { return techniques::canWearMore(); }
static bool canLearnArt() { return sect::libraryHelps() || sect::wenDaoHelps(); }
static bool canOpenPoint() { return game.curHero && isHerounLock(game, game.curHero->id) && pointToOpen(); }
static bool canRaiseWeapon() { return isCleared(game, 2) && weapons::nextToRaise().itemid > 0; }
static bool canShop() { return isCleared(game, 3) && ShopCtrl::hasBargain(); }
static bool canMergeEquipment() { return isCleared(game, 1) && ZhuangBeiCtrl::oneKeyHelps(); }
static bool canUpgradeEquipment() { return ZhuangBeiCtrl::nextToUpgrade() != nullptr; }
static bool canLowerEquipment() { return ZhuangBeiCtrl::nextToLower() != nullptr; }
static bool canForge() { return isCleared(game, 3) && Draws::talismansWait(); }
static bool canChangeHero() { return strongerHero(game) != nullptr; }
// The copper does more for what he wears, then for a far stronger hero, and then for the stars.
static bool gearTakesCopper() { return canMergeEquipment() || canMoveLevels() || std::ranges::any_of(ZhuangBeiCtrl::wornPieces(), ZhuangBeiCtrl::canUpgrade); }
static bool canRaiseStar() { return isCleared(game, 1) && !gearTakesCopper() && !heroToSaveFor(game) && nextStarForBattle(); }
static bool canBuyRealm() { return isCleared(game, 1) && !gearTakesCopper() && !heroToSaveFor(game) && !nextStarForBattle() && copperBringsRealm(); }

// ---- Gifts, which he only has to fetch

static bool canJoinSect() { return isCleared(game, 5) && sect::guide::welcomes(); }
static bool chestsWait() { return presentsWait(game); }
static bool mailWaits() { return serverMail.giftsWait(); }
static bool canExplore() { return isCleared(game, 3) && Draws::secondsToExplore() == 0; }
static bool salaryWaits() { return sect::own() > 0 && sect::own() != sect::kImmortals && !sect::guide::runs() && sect::salaryWaits(); }
static bool postWaits() { return !sect::guide::runs() && sect::postWaits(); }
static bool furnaceWaits() {
    int furnace = 1;
    while (furnace <= kFurnaces && !brewIn(furnace).finished()) ++furnace;
    return furnace <= kFurnaces;
}

// To whatever is marked there: a piece to wear, to raise, to lower or to merge.
static constexpr std::string_view kGear =
    "HeroPanel btnZhuangBei,zhuangBeiPanel helps,feijianInfoPanel helps,imgTips helps,alllistHeChengCaiLiaoContent cell1,btnHechengOk/ready,imgJiangJi btnOk";

static constexpr std::string_view kDesk = "HeroPanel btnZongMeng,ZMPanel btnFuFa,fufaPanel btnMake,fufaPanel btnNext,ConfimPanel btnOK";

// What helps most comes first.
static constexpr Advice kAdvice[] = {
    {canBreakAtHome, Wish::Any, "修为已满！回山点左上角“突破”，境界高一层，气血伤害都会涨", "修为已满，先突破", "HeroPanel btnBreak,breakPanel btnBreak"},
    {canDress, Wish::Any, "有更好的装备没穿上，回山点“装备”换好再来", "先穿上更好的装备", kGear},
    {ZhuangBeiCtrl::anyRisesByHand, Wish::Victory, "身上的装备可以合成升品，回山点“装备”，选中它再点合成", "先合成升品", kGear},
    {canMergeEquipment, Wish::Victory, "同样的装备三件可合成更好的一件，回山点“装备”，再点一键合成", "先合成装备",
     "HeroPanel btnZhuangBei,zhuangBeiPanel btnOneKeyHeCheng,ConfimPanel btnOK"},
    {canForge, Wish::Victory, "锻造符还没用，回山点“探索”，用符锻造装备", "先用锻造符锻造装备", "HeroPanel btnChouKa,choukaPanel helps"},
    {hasIdlePet, Wish::Victory, "灵兽还没上阵，回山点“灵兽”，令它随行", "先令灵兽上阵", "HeroPanel btnPet,PetPanel_UI btnFight"},
    {canArm, Wish::Any, "有神兵还没佩上，回山点“神兵”，在纳戒里装备", "先佩上神兵",
     "HeroPanel btnShenBin,shenbinPanel btnNaJian,shenbinPanel infoPanel/panel/btnClose,beiBaoPanel tab1,beiBaoPanel helps"},
    {canWearArt, Wish::Victory, "有功法学会了还没装上，回山点“功法”装备", "先装备功法",
     "HeroPanel btnGongFa,gongFaPanel mark,selectGongFaPanel btnClose,selectGongFaPanel tab1,selectGongFaPanel helps"},
    {canLearnArt, Wish::Victory, "贡献够参悟更好的功法了，回山点“宗门”，红点处便是", "先参悟更好的功法",
     "HeroPanel btnZongMeng,ZMPanel btnWenDaoGe/Armature,ZMPanel btnCangJingGe/Armature,wendaoGePanel helps,cangjingGePanel mark,cangjingGePanel helps"},
    {talismans::canWearStone, Wish::Victory, "符法还差一枚符石，回山点“装备”佩上，符法才会发动", "先佩上符石",
     "HeroPanel btnZhuangBei,zhuangBeiPanel lacksStone,ZhuangbeiFushiPanel list/cells/cell1,fushiTips btnEquip"},
    {techniques::talismanWaits, Wish::Victory, "制符的材料都齐了，回山点“宗门”，到祈符坛制一道符，战中自会发动", "先去祈符坛制符",
     kDesk},
    {techniques::runesWait, Wish::Victory, "还有符文闲着，回山点“宗门”，到祈符坛重制随身的符，把它们用上", "先去祈符坛给符用上好符文", kDesk},
    {talismans::canRaiseStone, Wish::Victory, "符墨够升级符石了，回山点“装备”，再点符石升级", "先升级符石", "HeroPanel btnZhuangBei,zhuangBeiPanel lacksStone,fushiTips btnshengji"},
    {sect::guide::trainingWaits, Wish::Victory, "练功房有功法可以精进，回山点“宗门”，红点处便是", "先去练功房精进功法",
     "HeroPanel btnZongMeng,ZMPanel btnLianGongFang/Armature,lgfPanel helps,trainGongFaPanel tab1,trainGongFaPanel helps"},
    {sect::guide::leadsOn, Wish::Victory, "同门还等着领你学艺，回山点“宗门”找她", "同门等着领你学艺", "HeroPanel btnZongMeng"},
    {pillsBringRealm, Wish::Realm, "袋中丹药够你破境，回山点“突破”，在丹药袋里服下", "先服丹药，修为便圆满", kRealmPills},
    {pillsWait, Wish::Victory, "袋中丹药能添不少修为，回山点“突破”，在丹药袋里服下", "先服丹药，添些修为", kRealmPills},
    {vouchersBringRealm, Wish::Victory, "免广告卷够你修到下一境，回山点“突破”，用在广告修炼上", "用免广告卷修炼", "HeroPanel btnBreak,breakPanel btnB"},
    {guideRewardWaits, Wish::Victory, "指引奖励", "先领指引的奖励", "HeroPanel taskGuide/btn,task_ui btn", true},
    {canJoinSect, Wish::Victory, "入宗之礼", "拜入宗门有礼相赠", "HeroPanel btnZongMeng,joinZMPanel btnClose,joinZMPanel listContent/cell1,joinZMPanel btnJoin,ConfimPanel btnOK", true},
    {chestsWait, Wish::Victory, "关卡宝箱", "先领地图上的宝箱",
     "HeroPanel btnAttack,selectStagePanel closeAwardPanel,selectStagePanel btnLeft/mark,selectStagePanel btnRight/mark,"
     "selectStagePanel red,selectStagePanel stageAward/btn,selectStagePanel get", true},
    {taskCtrl::canGetRewardTask, Wish::Victory, "任务", "先领任务奖励", "HeroPanel btnTask,taskPanel btnOneKey,taskPanel tab1", true},
    {taskCtrl::canGetRewardChengJiu, Wish::Victory, "成就", "先领成就奖励", "HeroPanel btnTask,taskPanel tab2,listChengJiu btnClaim", true},
    {mailWaits, Wish::Victory, "邮件", "先收邮件里的赠礼", "HeroPanel btnMail,MailPanel btnClose,MailPanel mark,MailPanel btnDoing", true},
    {signInWaits, Wish::Victory, "签到", "先签到", "HeroPanel btnQianDao,PanelQianDao btnQianDao,PanelQianDaoMonth btnQianDao", true},
    {salaryWaits, Wish::Victory, "俸禄", "先领宗门俸禄", "HeroPanel btnZongMeng,ZMPanel btnGongFeng", true},
    {postWaits, Wish::Victory, "宗门晋升", "声望够了，先去晋升", "HeroPanel btnZongMeng,ZMPanel btnYiShiDaTing,zhiweiPanel btnButton", true},
    {furnaceWaits, Wish::Victory, "炼成的丹药", "先收取丹药", "HeroPanel btnLianDan,lianDanPanel pages/tab1,lianDanPanel ButtonOpen", true},
    {canExplore, Wish::Victory, "免费探索", "先免费探索一次", "HeroPanel btnChouKa,choukaPanel btnChouKaOne", true},
    {canChangeHero, Wish::Victory, "有强得多的角色可以出战，回山点“全部”，红点处便是", "先换上更强的角色",
     "HeroPanel btnAllHero,allHeroPanel helps,allHeroPanel stronger,ConfimPanel btnOK"},
    {canRaisePet, Wish::Victory, "灵兽还能培养，回山点“灵兽”，每升一级气血与攻击都涨", "先培养灵兽", "HeroPanel btnPet,PetPanel_UI btnInfo,PetPanel_UI btnUpgrade"},
    {canMoveLevels, Wish::Victory, "有品级更高的装备，回山点“装备”换上，再降级旧件，用返还的升它", "换上品级更高的装备", kGear},
    {canLowerEquipment, Wish::Victory, "换下的装备还压着铜钱材料，回山点“装备”，选中它降级便全数返还", "先把换下的装备降级", kGear},
    {canUpgradeEquipment, Wish::Victory, "身上的装备可以升级，回山点“装备”，选中它一键升级", "先升级装备", kGear},
    {canOpenPoint, Wish::Victory, "命座可以再参悟一重，回山点“命座”", "先参悟命座", "HeroPanel btnMingZuo,mingZuoPanel mark,mingZuoPanel btnXiuLian"},
    {canRaiseStar, Wish::Victory, "铜钱够观一次星了，回山点“观星”，实力便涨", "先观一次星",
     "HeroPanel btnGuanXin,guanxinPanel btnGuanXin,guanxinPanel mark,guanxinPanel helps"},
    {canBuyRealm, Wish::Victory, "铜钱够你修到下一境，回山点“突破”，按住修炼", "按住“修炼”，修到下一境", kCultivation},
    {canRaiseWeapon, Wish::Victory, "神兵可以升级了，回山点“神兵”，在纳戒里升级", "先升级神兵",
     "HeroPanel btnShenBin,shenbinPanel btnNaJian,shenbinPanel infoPanel/panel/btnClose,beiBaoPanel tab1,beiBaoPanel helps,shenBinUpgradePanel helps"},
    {canShop, Wish::Victory, "有件买得起的好货，回山去“坊市”，红点处便是", "先去坊市买下好货", "HeroPanel btnShop,shopPanel helps"},
};

const Advice* bestAdvice(Wish wish) {
    for (const Advice& advice : kAdvice)
        if (advice.from <= wish && advice.holds()) return &advice;
    return nullptr;
}

static bool helpsAtOnce(const Advice& advice) { return !advice.isGift && advice.holds(); }
bool canGrowAtOnce() { return std::ranges::any_of(kAdvice, helpsAtOnce); }

bool isAdvised(std::string_view button) {
    const std::string first = "HeroPanel " + std::string(button);
    return features.lostLast && std::ranges::any_of(kAdvice, [&first](const Advice& advice) { return advice.way.substr(0, advice.way.find(',')) == first && helpsAtOnce(advice); });
}

// The most that a line holds; the others' turn comes.
static std::string waitingGifts() {
    constexpr int kMost = 4;
    std::string names;
    int named = 0;
    const auto name = [&](std::string_view gift) { if (named++ < kMost) names += (names.empty() ? "" : "、") + std::string(gift); };
    for (const Advice& advice : kAdvice)
        if (advice.isGift && advice.holds()) name(advice.words);
    for (const HomeMark& mark : homeMarks())
        if (!mark.gift.empty() && mark.waits() && isThere(mark.feature())) name(mark.gift);
    return named == 0 ? "" : "山上有好处待领：" + names + (named > kMost ? "等" : "") + "，领了再来";
}

std::string_view Advice::button() const {
    const size_t from = words.find("“"), to = words.find("”");
    return from == words.npos || to == words.npos ? std::string_view() : words.substr(from, to + std::string_view("”").size() - from);
}

// One thing in full, several by their buttons.
static std::string atOnce() {
    constexpr int kMost = 5;           // that a line holds
    List<std::string_view> buttons;
    const Advice* best = nullptr;
    for (const Advice& one : kAdvice) {
        if (!helpsAtOnce(one)) continue;
        if (!best) best = &one;
        if (buttons.count() < kMost && !buttons.contains(one.button())) buttons.add(one.button());
    }
    if (buttons.count() < 2) return best ? std::string(best->words) : "";
    std::string names;
    for (const std::string_view button : buttons) names += button;
    return "回山点" + names + "，都能变强";
}

// Vouchers that pile up are equipment; a piece or two would change nothing.
static std::string forgesForVouchers() {
    const int64_t vouchers = Wallet::owned(kVoucher);
    const bool pileUp = vouchers >= Draws::kAdvertForgesADay && Draws::advertForgesLeft(Draws::Forge::Orange) > 0 && ZhuangBeiCtrl::forgingHelps(int(Draws::Forge::Orange));
    return pileUp && isCleared(game, 3) ? "免广告卷有" + std::to_string(vouchers) + "张，回山点“探索”可锻造装备，多了便能合成" : "";
}

// A battle beside the road pays more than the stages behind him.
static bool aDragonPays() {
    return isThere(*std::ranges::find(hubFeatures(), "longshen_Enter", &Feature::button)) && (dragonPays(1) || dragonPays(2));
}

// What he can do at once, and what he only has to fetch. Only who has nothing left to do at home is sent back or told to wait.
List<std::string> allAdvice() {
    constexpr int kHasEarlierOnes = 3; // stages
    List<std::string> all;
    const auto add = [&](std::string words) { if (!words.empty()) all.add(std::move(words)); };
    add(atOnce());
    std::string gifts = waitingGifts();
    const bool dragon = aDragonPays();
    const bool isDone = all.empty() && gifts.empty() && !dragon;
    if (const heroInfo* hero = heroToSaveFor(game)) add("铜钱攒到" + std::to_string(hero->needMoney) + "，便能在“全部”请来" + hero->name + "，比如今强得多");
    add(forgesForVouchers());          // no red dot tells of them
    add(std::move(gifts));
    if (dragon && game.curcopymapid != kDragonCopy) add("回山点“伏龙”，每伤它半成便有铜钱可领，变强再来");
    else if ((isDone || all.empty()) && isCleared(game, kHasEarlierOnes)) add("先去走过的关卡攒些铜钱材料，变强再来");
    if (isDone) add(restToNextRealm(game));
    if (all.empty()) add("胜败乃修行常事，修为时时在涨，圆满后突破再来");
    return all;
}

[[maybe_unused]] static const bool advises = (features.adviceAfter = [](bool won) {
    features.lostLast = !won || isCleared(game, kLastStage);  // beyond the road no loss tells him what to spend on
    myPlayerPrefs::SetInt("lostLast", features.lostLast);  // until the next start
    return won ? List<std::string>() : allAdvice();
}, true);
