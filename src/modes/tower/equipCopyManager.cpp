#include "modes/tower/equipCopyManager.h"
#include "battle/companions/NpcStatus.h"
#include "battle/flow/MonsterMaking.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/EquipmentPool.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "state/Progress.h"

using namespace dungeon;

static const Registered<equipCopyManager> entry("equipCopyManager");

namespace {

// What talents (gifts) do in the tower, by x and y, their function's two values. Monsters, hero and pick-up ask for the
// functions that are missing here.
enum Gift {
    kAbilities = 4,                    // x arts are learnt at the start
    kHunters = 5,                      // the first x elites hunt the hero from the start
    kLevels = 7,                       // experience for x levels drops at the start
    kPills = 8, kSoonerPills = 25,     // every x s a healing herb drops; x s sooner
    kSkyPiece = 9,                     // x %: an elite drops one more piece, of the quality Tian
    kHardElites = 10, kHardBoss = 12,  // x % more hit points, y % more damage; an elite's multiply what the layer adds
    kHardWaves = 15,                   // the same, for waves and elites
    kTwinElites = 13, kTwinBoss = 16,  // the first x elites come in pairs; so does the boss
    kRegrowth = 17, kMoreRegrowth = 20,  // x hit points more a second
    kAura = 18, kFreeze = 22,          // enemies around the hero are slowed; x % are frozen instead
    kTraps = 21, kMoreTraps = 24,      // every x s a trap at the hero's feet; x more around it
    kBossTraps = 23,                   // traps hurt bosses too, x times as much as elites
};

void strengthen(monsterStatus& unit, int moreHP, int moreHate) {  // by so many percent
    MonsterMaking::setHP(unit, MonsterMaking::raisedHP(unit.MAXHP, moreHP));
    unit.hate = MonsterMaking::raisedDamage(unit.hate, moreHate);
}

// A twin's place: never behind the walls, where a waiting elite could not be found.
Vec2 placeNear(Vec2 post) {
    constexpr Rect kHall{3, 3, 42, 24};                // the floor between the walls of map_tower
    const Vec2 at = Helper::randPostion(post, 6);
    return {std::clamp(at.x, kHall.x, kHall.high().x), std::clamp(at.y, kHall.y, kHall.high().y)};
}

// A bomb that elites and bosses set off. It hurts elites, and bosses only by a talent (kBossTraps).
class equipCopyTrap1 : public Component {
public:
    Ref<Object> status1, status2;      // armed, and with a burning fuse
    FIELDS(status1, status2)

    void shown() override { lieInWait(); }

private:
    static constexpr float kReach = 5;

    List<monsterStatus*> victims() const {
        List<monsterStatus*> found;
        for (const Ref<Object>& one : Helper::findTargetCircle(object(), kReach))
            if (monsterStatus* unit = one->get<monsterStatus>(); unit && unit->HP > 0 && (unit->isBoss() || unit->isJingYing())) found.add(unit);
        return found;
    }
    void changStatus(int status) { status1->activate(status == 1), status2->activate(status == 2); }  // 3: has gone off, neither is seen

    Task lieInWait() {
        changStatus(1);
        do co_await seconds(0.1f);
        while (victims().empty());
        changStatus(2);
        co_await seconds(1);
        bom();
        changStatus(3);
        co_await seconds(1);
        FactroyManager::Despawn(object());
    }

    void bom() const {
        const auto& tower = dynamic_cast<const equipCopyManager&>(*TowerBonus::current);
        showEffect("towerTrapBlast", object().position(), 1);
        for (monsterStatus* unit : victims()) {
            const double share = std::trunc(float(tower.row().TrapHate) / 100 * float(unit->MAXHP));
            const double damage = unit->isBoss() ? share * tower.getCopyGiftFunctionParam(kBossTraps).first : share;
            if (damage > 0) unit->OnDamage(damage);
        }
    }
};
const Registered<equipCopyTrap1> trap("equipCopyTrap1");

}  // namespace

void equipCopyManager::Init(int equipCopyLayer) {
    TowerBonus::Init(equipCopyLayer);
    layer = std::max(equipCopyLayer, 1);               // 0: the stage was opened by itself, as play scripts do
    equipCopyGiftFunctionParamDic = initequipGiftFunctionParam(game, 30);  // functions 1 to 29
    fight().addMonsterWave(row().monsterwave, row().HPAtton + x(kHardWaves), row().speedAtton, row().hateAtton + y(kHardWaves));
    callElites();
    useGifts();
    for (const Ref<Object>& post : listBombPostion) createTrap(post->position());
    repeat("elites", 2, 2, [this] { wakeElites(); });
    repeat("boss", 5, 5, [this] {
        if (!hasFreshBoss && std::ranges::none_of(listJingYingMonster, &Guard::alive)) callBosses();
    });
}

// ---- Elites and bosses ---------------------------------------------------------------------------------------------

bool equipCopyManager::Guard::alive() const { return unit.sameUse() && unit->HP > 0; }

equipCopyManager::Guard equipCopyManager::callGuard(int id, Vec2 at, int moreHP, int moreHate, const std::string& drops) {
    Object* made = fight().freshMonsterOnPostion({}, id, at, fight().player.get());
    if (!made) throw Failure("the tower's monster " + std::to_string(id) + " has no template");
    monsterStatus& unit = made->need<monsterStatus>();
    strengthen(unit, row().HPAtton + moreHP, row().hateAtton + moreHate);
    MonsterMaking::setSpeed(unit, unit.maxSpeed * (1 + float(row().speedAtton) / 100));
    unit.canBack = false;
    loot.set(&unit, drops);
    unit.dieEndAction = [tower = Ref(*this)](monsterStatus& dead) {
        tower->dropLoot(dead);
        dead.DieHandle();
    };
    return {unit, EnemyPointer(object())};
}

void equipCopyManager::callElites() {
    const List<int> ids = Helper::getSplitArray(row().JingYinIds);
    const List<std::string> drops = text::split(row().JingYinDrop, '|');
    for (int i = 0; i < ids.count(); ++i)
        for (const bool isTwin : {false, true}) {
            if (isTwin && i >= x(kTwinElites)) continue;
            const Vec2 post = listJingyingPostion[i]->position();
            Guard elite = callGuard(ids[i], isTwin ? placeNear(post) : post, x(kHardWaves), y(kHardWaves), drops[i]);
            if (x(kHardElites) >= 1) strengthen(*elite.unit, x(kHardElites), y(kHardElites));
            elite.waits = elite.unit->bLimitMove = elite.unit->beenSkillControll = i >= x(kHunters);
            listJingYingMonster.add(elite);
        }
}

void equipCopyManager::wakeElites() {
    for (Guard& elite : listJingYingMonster)
        if (elite.waits && elite.alive() && elite.unit->lastBehatePlayer > 0) elite.waits = elite.unit->bLimitMove = elite.unit->beenSkillControll = false;
}

void equipCopyManager::callBosses() {
    hasFreshBoss = true;
    const auto call = [this](Vec2 at) {
        listBossMonster.add(callGuard(row().bossId, at, x(kHardBoss), y(kHardBoss), row().bossDrops));
        return listBossMonster.back().unit;
    };
    hud().equipCopyGuide->activate(false);
    hud().showEquipBossBlood1(call(bossPostion->position()));
    if (x(kTwinBoss) >= 1) hud().showEquipBossBlood2(call(placeNear(bossPostion->position())));
    showTips("守层妖王现身了");
}

bool equipCopyManager::hasAllBossIsDie() const {
    return won || (hasFreshBoss && std::ranges::none_of(listBossMonster, &Guard::alive));
}

void equipCopyManager::checkAllBossDie() {
    if (won || !hasAllBossIsDie()) return;
    won = fight().isWon = true;
    fight().listWaveing.clear();
    fight().listallWave.clear();
    hero().closeDamgeBox();
    cancel("Timer");
    cancel("TimerSpeed");                              // traps are laid further on
    for (const Guard& boss : listBossMonster)          // before its death has been shown: the game may be closed meanwhile
        if (boss.unit.sameUse()) dropLoot(*boss.unit);
    fight().saveRecoveing();
    hud().showLeaveEquipCopyTime(60);
}

void equipCopyManager::step() { checkAllBossDie(); }

void equipCopyManager::lateFrame() {
    for (const List<Guard>* guards : {&listJingYingMonster, &listBossMonster})
        for (const Guard& guard : *guards) guard.pointer.pointAt(guard.alive() ? &guard.unit->object() : nullptr);
}

// ---- Equipment -----------------------------------------------------------------------------------------------------

void equipCopyManager::dropLoot(const monsterStatus& dead) {
    const std::string drops = loot.get(&dead, "");
    if (loot.remove(&dead)) dropEquips(dead, drops);
}

void equipCopyManager::dropEquips(const monsterStatus& dead, std::string_view drops) {
    const Vec2 at = dead.object().position();
    for (const auto& [quality, least, most] : Helper::AnalyzeRandomCountReward(drops)) dropRandEquip(quality, Global::RDInt(least, most), at);
    const bool addsPiece = !dead.isBoss() && Global::RDFloat(1, 100) < float(x(kSkyPiece));  // other chances take <=
    if (addsPiece) dropRandEquip(int(ZhuangBeiQuality::Tian), 1, at);
}

void equipCopyManager::dropRandEquip(int quality, int count, Vec2 from) {
    for (int i = 0; i < count; ++i) {
        Object& piece = makeDrop(dropType::zhuangbei, from, anyCommonEquipment(), quality).object();
        ParabolaCtrl::Jump(piece, from, ItemDrop::GetNewPosition(Helper::randPostion(from, 4)), false, 3, 2, 0.2f);
    }
    if (won) fight().saveRecoveing();                  // what is kept of the won battle shall hold these pieces, too
}

List<getZhuangBeiInfo> equipCopyManager::spoils() const {
    List<getZhuangBeiInfo> all = listPickEquip;
    for (const Object* thing : GameObjectPool::instance->FindActiveObject("itemDrop"))
        if (const ItemDrop& drop = thing->need<ItemDrop>(); drop.thistype == dropType::zhuangbei) all.add({drop.thiszbid, int(drop.thiszbQuality)});
    return all;
}

// ---- Gifts ---------------------------------------------------------------------------------------------------------

void equipCopyManager::useGifts() {
    constexpr int kFlatRegrowth = 300003;              // attribute: hit points a second
    for (int i = 0; i < x(kAbilities); ++i) learnAbility();
    after(2, [this] { dropLevels(); });
    if (x(kPills) >= 1) repeat("Timer", 0, float(std::max(x(kPills) - x(kSoonerPills), 1)), [this] { Timer(); });
    if (const int more = x(kRegrowth) + x(kMoreRegrowth); more >= 1) hero().addAttr(kFlatRegrowth, more);
    if (x(kAura) >= 1) {
        showEffect("towerAura", heroPlace() + Vec2{0, 0.8f})->moveTo(fight().player.get());
        repeat("TimerSpeed", 1, 2, [this] { TimerSpeed(); });
    }
    if (x(kTraps) >= 1) repeat("freshTrap", 0, float(x(kTraps)), [this] { layGiftTraps(); });
}

// Teaches the hero one of the arts that he wears and has not learnt in this battle, and counts it as a perk chosen at a level-up.
void equipCopyManager::learnAbility() {
    constexpr int kAbilityPerk = 4;                    // type of the perks that teach an art
    List<int> open;
    for (const auto& [id, worn] : game.zongMenData.dicEquipShentong)
        if (!fight().chSkillSys->hasSkill(id)) open.add(id);
    if (open.empty()) return;
    const int skill = open[Global::RDInt(0, open.count() - 1)];
    fight().chSkillSys->AddSkill(skill);
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.type == kAbilityPerk && perk.addSkill == skill) return hero().addEntrie(id);
}

// The experience for the first levels of a fight, one orb for each point.
void equipCopyManager::dropLevels() {
    for (int lv = 1; lv <= x(kLevels); ++lv)
        for (int i = 0; i < SD::fightlvup_Dic.at(lv).needexp; ++i)
            makeDrop(dropType::exp, heroPlace() + Vec2{float(Global::RDInt(-3, 3)), float(1 + Global::RDInt(-3, 3))});
}

void equipCopyManager::Timer() { makeDrop(dropType::yao, Helper::randPostion(heroPlace(), 3)); }

// The aura slows the enemies around the hero. As soon as one is frozen the round ends: the rest are not slowed until the next.
void equipCopyManager::TimerSpeed() {
    static constexpr int kSlow = 5004;                 // buff
    constexpr float kReach = 5.4f;
    const auto slow = [](BuffManager& buffs) { buffs.addBuff(kSlow, 0, 0, {}, {}); };
    for (const Ref<Object>& one : Helper::findTargetCircle(*fight().player, kReach)) {
        const bool freezes = x(kFreeze) >= 1 && Global::RDFloat(1, 100) <= float(x(kFreeze));
        if (monsterStatus* unit = one->get<monsterStatus>()) {
            if (freezes) return unit->setBinDong(0);
            slow(*unit->buffManager);
        } else if (NpcStatus* npc = one->get<NpcStatus>()) {
            if (freezes) return npc->setBinDong();
            slow(*npc->buffManager);
        }
    }
}

Ref<Object> equipCopyManager::createTrap(Vec2 postion) { return FactroyManager::CreactSkillBullet("bullet_ziyuanben_zhuangbei_xianjing_1", postion, 0, true); }

void equipCopyManager::layGiftTraps() {
    for (const Ref<Object>& old : listGiftTrap) FactroyManager::Despawn(old);
    listGiftTrap = {createTrap(heroPlace())};
    for (int i = 0; i < x(kMoreTraps); ++i) listGiftTrap.add(createTrap(Helper::randPostion(heroPlace(), 2)));
}
