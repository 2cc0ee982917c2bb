#include "battle/flow/FightCtrl.h"
#include "battle/flow/ItemDrop.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/FightState.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/BaoxiangUI.h"
#include "battle/hud/BattleCells.h"
#include "battle/hud/FightTopUI.h"
#include "battle/hud/selectEntreisUI.h"
#include "battle/monsters/monsterStatus.h"
#include "core/AudioManager.h"
#include "core/FactroyManager.h"
#include "core/Music.h"
#include "core/SceneController.h"
#include "core/SceneHelper.h"
#include "core/pure/Picks.h"
#include "core/pure/Texts.h"
#include "core/widgets/Cells.h"
#include "core/widgets/Dialogs.h"
#include "core/widgets/ItemTile.h"
#include "core/widgets/Prices.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/object/Time.h"
#include "engine/object/Tween.h"

// What the battle, its units and its modes tell the screen.

static FightCtrl& fight() { return *game.fightCtrl; }
static std::string whole(double value) { return text::format(value, "F0"); }

void FightTopUI::showFor(const Ref<Object>& thing, float seconds) {
    thing->activate(true);
    cancel(thing->name());
    repeat(thing->name(), seconds, seconds, [this, thing] {
        cancel(thing->name());
        thing->activate(false);
    });
}

// ---- The battle --------------------------------------------------------------------------------------------------

// Once the result's window is open the figures stay: what is still slain or picked up behind it doesn't count.
void FightTopUI::freshUI() {
    if (!fight().result.empty()) return;
    const charStatus& hero = fight().player->need<charStatus>();
    txtKilled->set(std::to_string(game.curKillNumber));
    txtGotMoney->set(std::to_string(game.getMoneyCount));
    txtInfiJifen->set(std::to_string(game.InfiJifen));
    txtLevel->set(std::to_string(hero.lv));
    expSlider->set(float(game.curFightExp) / float(hero.getNeedExpToUpFightLv()));
    if (fightState.hasUserHero20sKill) btnHero20FullKill->object().activate(false);  // maybe before the battle was broken off
}

void FightTopUI::addKill() {
    constexpr int kChargedByKills = 302;
    const shenbinAttr* weapon = shenBinCtrl::getEquipShenBinAtt(kChargedByKills);
    if (!weapon) return;
    curShenBinPower += weapon->effect1;
    shengbinPowerProgressImage->fill = curShenBinPower / MaxShenBinPOWER;
}

// What neither walks nor hurts is there to be practised on.
static bool isDummy(const monsterInfo* boss) { return boss && boss->canmove == 0 && boss->hate == 0 && boss->skills.empty(); }

// The ground shakes, a gong sounds, and the music is the boss's from now on. The herb valley changes its own.
static void herald(Object& banner, const std::string& name) {
    constexpr float kShakes = 0.7f, kStrength = 0.16f;
    banner.find("words")->need<Text>().set(name);
    if (game.yinxiaoSet == 1) AudioManager::PlayOtherSound("BossFightA");  // on a channel, the next level would cut it off
    if (Camera* camera = Camera::main()) camera->shake(kShakes, kStrength);
    if (fight().oggBGM && !HerbField::current) fight().oggBGM->startBefore5Seconds();
}

void FightTopUI::showBossSlider() {
    bossSlider->set(1);
    bossHP.changed = false;
    txtBossHP->set("");                    // may still be an earlier boss's
    bossSlider->object().activate(true);
    const monsterInfo* boss = SD::monster_Dic.find(fight().curStage().bossid);
    const npc_monsterinfo* person = SD::npc_monsterinfo_Dic.find(fight().curStage().bossid);
    const std::string name = boss ? boss->name : person ? person->name : "";
    for (const Ref<Slider>& bar : {bossSlider, fhzBossSlider})
        if (Object* label = bar->object().find("bossName")) label->need<Text>().set(name);
    if (!isDummy(boss)) {
        herald(*armature, name);
        showFor(armature, 3);
    }
    fhzBossSlider->set(1);
    fhzBossSlider->object().activate(false);
}
void FightTopUI::closeBossSlider() { bossSlider->object().activate(false); }

void FightTopUI::showWinArmature() {
    if (!netSucessPane || !netSucessPane->active()) showFor(winArmature, 2.5f);  // that panel says it already
}
void FightTopUI::showSkill40904StartArmature() { showFor(Skill40904Armature, 5); }
void FightTopUI::showSkill8989StartArmature() { showFor(Skill89894Armature, 5); }

void FightTopUI::showNPCFightSelectEntries() {
    muzhuSelectEntriesPanel->activate(true);
    muzhuSelectEntriesPanel->send("show", true);
}
void FightTopUI::showLinLiPenFa(bool bshow) { btnLingLiPengFa->object().activate(bshow); }
void FightTopUI::showEquipGuide(float delayTimes) { showFor(equipCopyGuide, delayTimes); }

void FightTopUI::showTextMonsterInfo(int waveingNum, int MonsterNum) {
    txtMonsterNumber->set("当前怪物:" + std::to_string(MonsterNum));
    txtWaveingNumber->set("刷怪波次:" + std::to_string(waveingNum));
}

void FightTopUI::showSkill3010Progress() {
    skill30101Progress->activate(true);
    if (Object* bar = skill30101Progress->child(0)) bar->need<Image>().fill = 0;
}

// ---- Bronze boy: three of his tasks to choose from -----------------------------------------------------------------

struct TrialTask { const char *name, *desc, *icon, *boy; };  // boy: the template that sets the task; each heals the hero, two share one

static void comeBronzeBoy(const char* name, Vec2 at) {
    constexpr float kScale = 1.6f;
    constexpr Vec2 kBehindHero{0, 1.1f};               // `at` is the entrance, where the hero stands now; its cauldron stood there
    Object* boy = FactroyManager::CreactMonsterPrefab(name, at);
    if (!boy) return;
    boy->moveTo(&fight().object());
    boy->setPosition(at + kBehindHero);
    boy->setLocalScale(kScale);
}

void FightTopUI::showQingTongZaiTask(Vec2 pos) {
    List<TrialTask> tasks = {{"接球", "接他抛的铜环，每秒回复2%气血", "skill/ring_gold", "qingtongzai1"},
                             {"阵地", "石俑守你三分钟，每秒回复2%气血", "whole:mob_stoneguard:moss", "qingtongzai2_post"},
                             {"阵法", "点亮阵眼便随行，每秒回复2%气血", "skill/trigram_plate", "qingtongzai3"},
                             {"搬箱子", "替他跑腿，他每秒为你回复2%气血", "img_fight_treasure", "qingtongzai5"},
                             {"补血", "每秒回复2%气血，直到战斗结束", "skill/lotus", "qingtongzai5"}};
    Helper::Shuffle(tasks);
    Time::setScale(0);
    qingTongZaiTask->activate(true);
    Object* cards = qingTongZaiTask->find("Scroll View/Viewport/Content");
    if (!cards) throw Failure("the task picker has no list");
    Helper::RemoveAllChildren(*cards);
    for (int i = 0; i < 3; ++i) {
        Object* card = FactroyManager::CreactUIPrefab("qtzTaskRander", {}, false);
        if (!card) continue;
        card->moveTo(cards, Object::Keep::Local);
        const TrialTask task = tasks[i];
        card->findBelow("icon")->need<Image>().setPicture(task.icon);
        card->findBelow("name")->need<Text>().set(task.name);
        card->findBelow("desc")->need<Text>().set(task.desc);
        card->findBelow("btn")->need<Button>().onTap([this, pos, task] {
            Time::setScale(1);
            qingTongZaiTask->activate(false);
            after(1, [pos, task] { comeBronzeBoy(task.boy, pos); });
        });
    }
}

// ---- The hero ----------------------------------------------------------------------------------------------------

void FightTopUI::freshHeroHp(float hp, float maxhp) {
    txtHeroHP->set(whole(std::max(0.0, double(hp))));
    imgHeroHp->fill = hp / maxhp;
}

void FightTopUI::freshShield(float shield, float maxhp) {
    const float share = shield / maxhp;
    if (share == imgHeroShield->fill) return stopTweens(imgHeroShield->object());
    numberTo(imgHeroShield->object(), "fill", [bar = imgHeroShield] { return bar->fill; }, share, 0.2f, [bar = imgHeroShield](float now) { bar->fill = now; });
}

// The edge is the stronger, the more the hit took.
void FightTopUI::onHeroDamage(float share) {
    constexpr float kSeconds = 0.5f, kFaintest = 0.35f, kFullAt = 0.25f;  // the latter: share of the hit points
    if (!imgDamageFlash) return;
    float& alpha = imgDamageFlash->getOrAdd<Group>().alpha;
    alpha = std::max(imgDamageFlash->active() ? alpha : 0, std::lerp(kFaintest, 1.f, std::min(share / kFullAt, 1.f)));
    fadeTo(*imgDamageFlash, 0, kSeconds).ease(Ease::InQuad);
    showFor(imgDamageFlash, kSeconds);
}

static void addItem(Object& list, const ItemInfo& item) {
    if (Object* cell = Helper::addPrefabitem("itemRander", list)) cell->need<itemRander>().init(item.itemId, item.itemCount);
}

void FightTopUI::freshZLDGBeiBao() {
    Helper::RemoveAllChildrenPool(*zldglistContent);
    for (const auto& [id, count] : fight().dicZldgItems) addItem(*zldglistContent, {id, count});
}

// ---- Bosses ------------------------------------------------------------------------------------------------------

void FightTopUI::freshBossHPSlider(float val, double hp, double maxhp, BuffManager* bfmanger, bool isFromNetSync) {
    if (!isFromNetSync && fight().isNetWorkCopyMap()) return;  // the room's server counts; it knows no force shield
    bossSlider->set(val);
    bossHP = {std::max(hp, 0.0), maxhp, true};
    freshBossBuff(bfmanger);
}

void FightTopUI::freshBossFHZHPSlider(float val, double hp, int64_t maxhp, BuffManager* bfmanger) {
    fhzBossSlider->set(val);
    bossFHZ = {std::max(hp, 0.0), double(maxhp), true};
    freshBossBuff(bfmanger);
}

void FightTopUI::freshBossHuDunSlider(double hudunHP, double maxHP) {
    bossHuDunSlider->object().activate(hudunHP > 0);
    if (hudunHP <= 0) return;
    bossHuDunSlider->set(float(hudunHP / maxHP));
    txtHuDun->set(whole(hudunHP));
}

void FightTopUI::showFangHuZhaoSlider(bool bshowFhzSlider) {
    fhzBossSlider->object().activate(bshowFhzSlider);
    bossSlider->object().activate(!bshowFhzSlider);
}

void FightTopUI::showFuHuoTimes(float leftTimes) {
    imgFuHuo->activate(true);
    txtLeftFuHuoTimes->set("复活次数 X " + whole(double(leftTimes)));
}

void FightTopUI::freshBossBuff(BuffManager* bfmanager) { bossBuffs = bfmanager; }

// Told where the bar says little: of a boss whom hardly a blow moves, and of one who comes back again and again; the latter not in
// co-op, which pays nothing for it.
std::string FightTopUI::damageSoFar() const {
    constexpr double kHardlyMoved = 1e10;
    const bool counts = bossHP.maxhp >= kHardlyMoved || (imgFuHuo->active() && !fight().isNetWorkCopyMap());
    return counts && game.reduceBossHP > 0 ? "  已伤" + shortNumber(toLong(game.reduceBossHP)) : "";
}

void FightTopUI::frame() {
    if (std::exchange(bossHP.changed, false)) txtBossHP->set(hitPointsText(bossHP.hp, bossHP.maxhp) + damageSoFar());
    if (std::exchange(bossFHZ.changed, false)) txtBossFHZHP->set(Helper::figure(bossFHZ.hp) + "/" + whole(bossFHZ.maxhp));  // in full
    if (bossBuffs) showBuffIcons(*bossBuffs, *listBossBuff, dicBossBuffRander);
    bossBuffs = nullptr;
}

void FightTopUI::ShowBuffTips(int id) {
    txtBuffInfo->set(buffInWords(id));
    showFor(buffInfoPanel, 3);
}

// ---- Room dungeon, herb valley, guild ---------------------------------------------------------------------------

void FightTopUI::showselectZldgArea() {
    if (!fight().isZLDG_ZLS()) return selectZldgArea->activate(true);
    Object* map = Helper::addPrefabitem("zlsMapSelectUI", object());
    if (!map) return;
    areaOf(*map).stretch();
    map->areaChanged();
    selectZlsMap = map;
}
void FightTopUI::hideSelectZLDG_ZLS() {
    if (selectZlsMap) selectZlsMap->activate(false);
}

void FightTopUI::freshCollectBag(const Dict<int, ItemInfo>& items) {
    Helper::RemoveAllChildrenPool(*panelBagRoot);
    for (const auto& [id, item] : items) addItem(*panelBagRoot, {id, item.itemCount});
}
void FightTopUI::freshCollectBag(const ItemInfo& info) {
    itemRander* shown = nullptr;
    panelBagRoot->eachChild([&](Object& child) {
        if (itemRander* cell = child.get<itemRander>(); cell && cell->getItemId() == info.itemId) shown = cell;
    });
    if (shown) shown->init(info.itemId, info.itemCount);
    else addItem(*panelBagRoot, info);
}

void FightTopUI::freshCollectPoint(int normalCount, int plusCount) {
    textCollectPointNormal->set("x" + std::to_string(normalCount));
    textCollectPointPlus->set("x" + std::to_string(plusCount));
}

void FightTopUI::ShowGuildFightInfo() { guildFightInfo->activate(true); }
void FightTopUI::UpdateGuildFightDamage(double damage, float scale) { guildFightInfo->send("UpdateDamage", GuildDamage{damage, scale}); }
void FightTopUI::UpdateGuildFightTime(float time) { guildFightInfo->send("UpdateTime", time); }

// ---- Equipment tower ---------------------------------------------------------------------------------------------

static void showBoss(const Ref<Object>& bar, const Ref<monsterStatus>& boss) {
    bar->activate(true);
    bar->send("setBoss", boss);
}
void FightTopUI::showEquipBossBlood1(const Ref<monsterStatus>& sta) { showBoss(bossBlood1, sta); }
void FightTopUI::showEquipBossBlood2(const Ref<monsterStatus>& sta) { showBoss(bossBlood2, sta); }

constexpr const char* kLeaving = "TimerLeaveEquipCopy";

// Equipment lies about, or may still fall: that happens in the first seconds after the boss's death.
static bool leavesEquipment(int secondsLeft) {
    constexpr int kAllHasFallen = 54;                  // of the 60 s that equipCopyManager gives him to stay
    return secondsLeft > kAllHasFallen || std::ranges::any_of(GameObjectPool::instance->FindActiveObject("itemDrop"), [](const Object* drop) {
        return drop->need<ItemDrop>().thistype == dropType::zhuangbei;
    });
}

void FightTopUI::showLeaveEquipCopyTime(int times) {
    equipCopyLeaveTime->activate(true);
    leftTimerToLeaveCopy = times;
    equipCopyLeaveTime->findBelow("skip")->need<Button>().onTap([this] {
        if (!leavesEquipment(leftTimerToLeaveCopy)) return showEquipCopyWin();
        showConfimPanel("还有装备没有拾取，离开后便会遗失。仍要离开吗？", [hud = Ref(*this)] { if (hud->equipCopyLeaveTime->active()) hud->showEquipCopyWin(); });
    });
    cancel(kLeaving);
    repeat(kLeaving, 1, 1, [this] { tickLeave(); });
    tickLeave();                                       // the first second goes at once
}

void FightTopUI::tickLeave() {
    --leftTimerToLeaveCopy;
    equipCopyLeaveTime->findBelow("time")->need<Text>().set(Helper::getFromFenAndMiao(leftTimerToLeaveCopy));
    if (leftTimerToLeaveCopy < 1) showEquipCopyWin();
}

void FightTopUI::showEquipCopyWin() {
    cancel(kLeaving);                                  // a result comes once
    equipCopyLeaveTime->activate(false);
    fight().showEquipCopyWin(true);
}

// ---- Co-op -------------------------------------------------------------------------------------------------------

static void listMembers(Object& list, const char* rowTemplate) {
    Helper::RemoveAllChildren(list);   // they are not pooled
    if (!CoopRoom::current) return;
    for (const CoopRoom::Member& member : CoopRoom::current->members())
        if (Object* row = FactroyManager::CreactUIPrefab(rowTemplate, {}, false)) {
            row->moveTo(&list, Object::Keep::Local);
            row->send("init", member);
        }
}

void FightTopUI::showNetHeroUI() {
    netHeroPanel->activate(true);
    txtGotMoney->object().parent()->activate(false);   // nothing is paid here
    listMembers(*netHeroContent, "netHeroRander");
}

void FightTopUI::updateNetHeroHP(const std::string& openid, const std::string& damage) { dicNetHeroDamage.set(openid, damage); }

// The end comes from outside, whatever the player is doing: no choice or question stays open, and none opens any more.
static void endCoopFight(FightCtrl& fight, bool won) {
    fight.result = won ? "won" : "lost";
    fight.isWon = true;                // either way the hero can't fall any more
    fight.bCanSelectEntries = false;
    if (fight.selectUI) fight.selectUI->object().activate(false);
    if (fight.baoXiangUI) fight.baoXiangUI->object().activate(false);
    if (Object* question = Object::findInScene("Canvas/ConfimPanel")) question->activate(false);
    game.isFightStop = true;
    Time::setScale(won ? 1 : 0);       // after a win the last effects still run out
}

// Only who has won tells the server of the end: a lost fight is over there already, or the line is cut.
void FightTopUI::offerCoopExit(const Ref<Object>& panel, Button& exit, bool won) {
    endCoopFight(fight(), won);
    listMembers(*panel->findBelow("members"), "netHeroResult");
    winArmature->activate(false);
    panel->activate(true);
    exit.onTap([won] {
        if (won && CoopRoom::current) CoopRoom::current->sendEndFight();
        game.team.clear();
        SceneController::leaveBattle();
    });
}
void FightTopUI::showNetSuccess() { offerCoopExit(netSucessPane, *btnExitSucessPanel, true); }
void FightTopUI::showNetFail() { offerCoopExit(netFailPanel, *btnExitFailPanel, false); }
