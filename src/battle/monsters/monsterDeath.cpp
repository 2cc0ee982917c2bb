#include "battle/flow/FightCtrl.h"
#include "battle/flow/ParabolaCtrl.h"
#include "battle/hero/BuffManager.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/Growth.h"
#include "battle/hero/MingZuo.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/ShenTongCtrl.h"
#include "battle/hero/ShieldData.h"
#include "battle/hero/ZhuangBeiBuffInfo.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/Hit.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/simpleButtleControll.h"
#include "battle/skills/simpleSkillSystem.h"
#include "config/C.h"
#include "config/Skills.h"
#include "config/StageType.h"
#include "config/Stages.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/effects/Voices.h"
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "engine/object/Time.h"
#include "state/service/StageRules.h"

// From the last hit point to the pool: the blow, what it brings about, the body's way out, and the end of a stage.

using Info = ZhuangBeiBuffInfo;

constexpr int kExplodes = 24;          // monster skill: they end in an explosion (kExplode in monsterMove.cpp)

static charStatus& hero() { return *game.fightCtrl->chinfo; }
static void give(BuffManager& unit, int buff, float secondsLonger = 0) { unit.addBuff(buff, 0, secondsLonger, {}, {}); }
static bool wears(int effect) { return hero().zhuangbeiBuff.has(effect); }

// Ink blots where the monster stood.
static void blots(const monsterStatus& unit) {
    FactroyManager::Despawn(FactroyManager::CreactSkillBullet("tx_monster_die_1", unit.object().position() + unit.monsterCenter, 0, false), 1);
}

// ---- The blow ------------------------------------------------------------------------------------------------------

static bool isTowerEmpty() { return !TowerBonus::current || TowerBonus::current->hasAllBossIsDie(); }

// The battle is won with that one's fall.
static bool endsStage(const monsterStatus& unit) {
    using namespace StageType;
    const int type = game.fightCtrl->curStage().type;
    return unit.isBoss() && !game.isInfiModel && type != Rooms && type != Herbs && (type != Tower || isTowerEmpty());
}

void monsterStatus::startDie(const skillConfig* skcfg, double damageVal, Blow blow) {
    if (isDead || spendLife(damageVal)) return;
    if (game.fightCtrl->isNetWorkCopyMap() && isBoss()) {  // the room's server says when it dies
        HP = MAXHP;
        if (blow == Blow::Hit) OnDamageEvent.raise(damageVal);     // of a buff's blow nobody is told
        return;
    }
    if (GuildBonus::current && isBoss()) return OnDamageEvent.raise(damageVal);  // the hunt counts the blow and fills it up
    isDead = true;
    if (endsStage(*this)) game.fightCtrl->isWon = true;  // before he lands: the hero's loss may be told meanwhile
    if (skillSystem) skillSystem->removeAllSkill();
    guarded(object(), "OnDie", [&] { OnDie(skcfg); });
    if (boxcollider2D) boxcollider2D->enable(false);
    maxSpeed = 0;
    dropBar();
    holdFigure(true);                  // until dieEnd: what DieHandle plays begins after the fall
    if (!isBoss() && !hasSkill(kExplodes)) {
        if (characteAnimation && characteAnimation->has("die") && !dieEndAction) DieHandle();
        else if (characteAnimation && characteAnimation->frameAnim) blots(*this);
    }
    fallBack();
}

// A boss with lives left comes back at once. One blow may cost several, or none while the skill that counts them doesn't run.
bool monsterStatus::spendLife(double damageVal) {
    const FightCtrl& fight = *game.fightCtrl;
    const int type = fight.curStage().type;
    if (fight.curStage().id == kDummies) return HP = MAXHP, hero().showDamgeBox(), true;  // a dummy never falls
    if (fight.isNetWorkCopyMap() || !isBoss() || game.isInfiModel || (type != StageType::GuildBoss && type != StageType::BossMap) || !skillSystem) return false;
    MonsterFuHuoSkill* lives = skillSystem->getFuHuoSkill();
    if (lives ? lives->leftFuHuoTimes <= 0 : !skillSystem->getHasFuHuoSkill()) return false;
    if (lives) lives->onDie(toInt(std::abs(HP) / MAXHP + 1));
    HP = MAXHP;
    tellBoss(*this, 0);                // the bar is full again
    hero().showDamgeBox();             // should something keep him from being hit, that is over
    if (!lives) return true;
    OnDamageEvent.raise(damageVal);
    constexpr int kDragonOfGodRealm = 17;
    // With exactly so many lives left that dragon takes but a tenth of all damage for a while.
    if (game.curcopymapid == kDragonOfGodRealm && lives->leftFuHuoTimes == 20000) give(*buffManager, BUFF::MONSTER_REDUCE_BOSS);
    return true;
}

// The fallen monster is thrown back, unless the battle runs too fast for that.
Task monsterStatus::fallBack() {
    if (!isSpeedMode()) {
        const Vec2 from = object().position(), way = playerUnit ? (from - playerUnit->position()).unit() : Vec2{};
        co_await ParabolaCtrl::Jump(object(), from, from + way * C::MonsterRepelDistance, false, 5, 3, 0.3f);  // 0.18 s
    }
    dieEnd();
}

// ---- What the blow brings about ------------------------------------------------------------------------------------

static simpleButtleControll* burst(const char* name, Vec2 at, float seconds) {
    const Ref<Object> made = FactroyManager::CreactSkillBullet(name, at, 0, true);
    FactroyManager::Despawn(made, seconds);
    return made ? made->get<simpleButtleControll>() : nullptr;
}

// Mind arts 41402 and 41405: the poisoned burst and leave miasma behind.
static void burstInPoison(Vec2 at, int poison) {
    const int art = ShenTongCtrl::hasEquipXinfa(41402) ? 41402 : 41405;
    if (poison < 1 || !ShenTongCtrl::hasEquipXinfa(art)) return;
    if (simpleButtleControll* blast = burst("buff_zhongdu_baozha_41402", at, 0.5f))
        blast->hate = toLong(float(SD::skillbuff_dic.at(BUFF::ZHONGDU).getHate()) * float(poison));
    const skillbuff& row = SD::skillbuff_dic.at(BUFF::ZHANGQI);
    simpleButtleControll* miasma = burst("buff_zhangqi_41402", at, float(row.effectTime));
    if (!miasma) return;
    miasma->hate = game.fightCtrl->attonHateByFightLv(row.getHate());
    miasma->buff = BUFF::ZHONGDU;
    miasma->addbuffLay = countOf(ShenTongCtrl::getEquipXinFaAtton(art));
    if (const int chance = hero().getAddAttr(AttrType::ATTR_72401); chance >= 1 && Global::byChance(chance)) ++miasma->addbuffLay;
}

static void countFlyingSwords() {
    ++fightState.skill40910KillNumberCD;
    if (++fightState.skill40910KillNumber % 10 == 0) Helper::showAddFeiJian(hero().object());
}

void Foe::spoilsOfBlow(const skillConfig* skill) const {
    const auto has = [&](int buff) { return buffs.getBuffNum(buff) > 0; };
    if (skill && skill->id == 40910 && gift(Gift::SwordsByKills)) countFlyingSwords();
    burstInPoison(object.position(), buffs.getBuffNum(BUFF::ZHONGDU));
    if (has(BUFF::BINGSHUANG) && wears(AttrType::E_KillEnemyWithBingshuang_AddBuffToPlayer_Liao)) give(*hero().buffManager, BUFF::ZHILIAO);
    if (has(BUFF::ZHUOSHAO) && wears(AttrType::E_KillEnemyWithZhuoshao_RestorePercentHp))
        hero().RestorePercentHp(float(hero().getZhuangBeiAttr(AttrType::E_KillEnemyWithZhuoshao_RestorePercentHp)));
    if (has(BUFF::BINGDONG) && wears(AttrType::E_HitEnemyBingDong_AddBuffToAroundEnemy_Bingshuang))
        for (const Ref<Object>& target : Helper::findTargetCircle(object, 3))
            if (BuffManager* near = target->get<BuffManager>())
                near->addBuff(BUFF::BINGSHUANG, 0, 0, {}, {});
}

void monsterStatus::OnDie(const skillConfig* skcfg) {
    if (isBoss()) Voices::play("breakA", 1, 0.07f, 0.8f);
    else Voices::play("monsterDie", 0.8f, 0.07f);
    dropTotal();
    Foe(*this).spoilsOfBlow(skcfg);
    const Vec2 at = object().position();
    BuffManager& mine = *hero().buffManager;
    const int skill = skcfg ? skcfg->id : 0;
    if (buffStacks(BUFF::MONSTER_LAOYING)) simpleSkillSystem::baoZha("fabao_lianzhujian_hc2_2_2_2", at, 701, 1, 150, BUFF::NONE, 1);
    if (skill == 401 && hero().getPoSkillFabaoLv2Entries(401) == 21065) give(mine, BUFF::ZHILIAO);
    else if (skill == 30101 && !isBoss()) give(mine, BUFF::JIANQI);
    if (buffStacks(BUFF::BIAOJI)) simpleSkillSystem::baoZha("fabao_luoribiao_hc2_2_3_2", at, 1601, 1, 0, BUFF::NONE, 1);
    if (isJingYing() && wears(AttrType::E_Kill_Jingying_monster_AddFireDamage)) give(mine, BUFF::FireDamage_Jingying);
}

// ---- The body ------------------------------------------------------------------------------------------------------

void monsterStatus::DieHandle() {
    if (Figure* figure = figureOf())
        numberTo(figure->object(), "grey", [] { return 1.f; }, 0.625f, 0.5f, [figure = Ref(*figure)](float k) { figure->paint.tint = {k, k, k, 1}; });
    blots(*this);
    beenSkillControll = bLimitMove = false;
    backPoint = nullptr;
    if (rigidbody2d) rigidbody2d->velocity = {};
    lastStartDieTick = gameClock.flyTimes;
    if (!characteAnimation) return;
    characteAnimation->PlayeAnimtion2(DieAnimationName, 1);
    characteAnimation->addEventListener(*this, "OnDieEnd", [this](const std::string&) { OnDieEnd(); });
}

void monsterStatus::OnDieEnd() { backToPool(); }

// Ends a death whose animation never told its end.
void monsterStatus::forceDieEnd() {
    blots(*this);
    backToPool();
}

void monsterStatus::backToPool() {
    if (Figure* figure = figureOf()) {
        figure->complete.drop(*this, "OnDieEnd");
        figure->ticking = false;
        characteAnimation->lastAnimtionName = "die";  // nothing plays until it is used again
        characteAnimation->AddDBEventListener();
    }
    FactroyManager::Despawn(object());
}

// What becomes of the body of an ordinary monster or an elite, unless its death animation takes care of it.
void monsterStatus::leaveBody() {
    if (hasSkill(kExplodes)) return explodeSoon();
    if (characteAnimation && characteAnimation->has("die")) return;
    if (figureOf()) blots(*this);
    backToPool();
}

Task monsterStatus::hideMyObjonDead(int delayTime) {
    co_await seconds(float(delayTime));
    const Vec2 at = object().position();
    monsterDrop(at);
    FactroyManager::Despawn(object());
}

// ---- Its end counts ------------------------------------------------------------------------------------------------

// The monsters that appear where this one died. In the row: "monster:count,monster:count".
static void summonAtDeath(const monsterInfo& row, Vec2 at) {
    if (row.deathWhisper.empty()) return;
    FightCtrl& fight = *game.fightCtrl;
    for (const std::string& pair : text::split(row.deathWhisper, ',')) {
        const std::vector<std::string> parts = text::split(pair, ':');
        if (parts.size() < 2) throw Failure("monster " + std::to_string(row.id) + ": deathWhisper \"" + pair + "\"");
        for (int i = Helper::wholeOf(parts[1]); i > 0; --i) fight.freshMonsterOnPostion({}, Helper::wholeOf(parts[0]), at, fight.player.get());
    }
    if (row.XUErhba > 0) fightState.XUErhba += row.XUErhba;  // percent off the armour of bosses
}

static void shieldHero() {
    const Shared<ShieldData> shield(ShieldData(float(roundEven(hero().MaxHP * 0.35f)), 15, AttrType::E_Kill_150Enemy_AddBuff_TianheHudun));
    if (Object* shell = FactroyManager::CreactSkillBullet("tx_zhuangbei_tianhehudun_1", hero().object().position(), 0, true)) {
        shell->moveTo(&hero().object());
        shield->AddShieldVfx(*shell);
    }
    hero().SetShield(shield);
    if (!hero().shields.contains(shield)) shield->RemoveVfx();  // the one it had goes on, with its own
}

// Every 2000th kill strengthens the element of the first of these that is worn.
void Foe::strengthenElement() {
    struct Effect { int worn, buff; };
    for (const Effect& effect : {Effect{AttrType::E_Kill_2000Enemy_AddBuff_FireDamage, BUFF::FireDamage},
                                 Effect{AttrType::E_Kill_2000Enemy_AddBuff_WoodDamage, BUFF::WoodDamage},
                                 Effect{AttrType::E_Kill_2000Enemy_AddBuff_LightningDamage, BUFF::LightningDamage}})
        if (wears(effect.worn)) return give(*hero().buffManager, effect.buff);
}

static bool every(int kills) { return game.curKillNumber % kills == 0; }

void Foe::spoilsOfKill() {
    if (const int art = ShenTongCtrl::hasEquipXinfa(41203) ? 41203 : 41207; ShenTongCtrl::hasEquipXinfa(art))
        give(*hero().buffManager, BUFF::ZHILIAO, ShenTongCtrl::getEquipXinFaAtton(art));
    if (wears(AttrType::E_KillEnemy_AddSwordDamage)) give(*hero().buffManager, BUFF::SwordDamage_one);

    if (gift(Gift::Souls) && every(50)) hero().onKill50Monter();
    if (every(200)) hero().onKill200Monter();  // in place of the talisman's check
    else if (hero().sksys) hero().sksys->checkFuShiOnKillMonster();
}

// A death that is no kill leaves the count of kills as it is, but what happens at every so many of them happens again.
void monsterStatus::countKill() {
    game.fightCtrl->addKill();
    if (isNeedCalKillNumber) ++game.curKillNumber;
    game.fightCtrl->checkPickDropItem();
    Foe::spoilsOfKill();
    if (isNeedCalKillNumber && every(150) && wears(AttrType::E_Kill_150Enemy_AddBuff_TianheHudun)) shieldHero();
    if (isNeedCalKillNumber && every(2000)) Foe::strengthenElement();
}

void monsterStatus::dieEnd() {
    if (std::exchange(fallen, true)) return;
    isDead = true;
    if (skillSystem) skillSystem->removeAllSkill();    // also when it came here without a blow
    HP = std::min(HP, 0.0);
    maxSpeed = 0;
    if (const auto action = dieEndAction) guarded(object(), "dieEndAction", [&] { action(*this); });
    const Vec2 at = object().position();
    guarded(object(), "deathWhisper", [&] { summonAtDeath(*monsterConfig, at); });
    guarded(object(), "monsterDrop", [&] { monsterDrop(at); });
    buffManager->clearAll();
    guarded(object(), "countKill", [&] { countKill(); });
    if (Figure* figure = figureOf()) figure->timeScale = 1;
    if (isBoss()) {
        ++game.curKillBossNumber;
        return endBoss();
    }
    if (isJingYing()) {
        ++game.curJingNumber;
        hero().onKillSmallBossMonter();
    }
    leaveBody();
}

// ---- Bosses --------------------------------------------------------------------------------------------------------

void monsterStatus::endBoss() {
    using namespace StageType;
    const int type = game.fightCtrl->curStage().type;
    if (endsStage(*this)) return showWinEnd();
    if (!game.isInfiModel && type == Tower) return;    // a twin that falls first goes by its dieEndAction
    dissolve();
    if (type == Herbs) return;         // its mode ends the stage
    fallApart(type == Rooms);
    hero().onKillSmallBossMonter();
    if (game.isInfiModel) game.fightCtrl->saveRecoveing();     // his equipment is the player's already: he must not come back and leave it again
}

void monsterStatus::dissolve() {
    if (!characteAnimation) return;
    characteAnimation->DieAnimation();
    characteAnimation->startXiaoRong2();
}

Task monsterStatus::fallApart(bool room) {
    co_await seconds(3.5f);
    if (room) game.fightCtrl->onBossDieInZlDG(*this);
    if (characteAnimation) characteAnimation->resetXiaoRong();
    FactroyManager::Despawn(object());
}

// Time runs slower as long as this lives; also when the fight is left meanwhile. The battle screen sets the time scale to its own
// speed in each step, so that is changed, too.
class SlowMotion {
public:
    SlowMotion(const Ref<FightTopUI>& screen, float scale) : screen(screen), scale(scale) {
        if (screen) usual = std::exchange(screen->gameSpeed, scale);
        Time::setScale(scale);
    }
    ~SlowMotion() {
        if (screen && screen->gameSpeed == scale) screen->gameSpeed = usual;  // else the player has chosen another
        Time::setScale(1);
    }

private:
    const Ref<FightTopUI> screen;
    const float scale;
    float usual = 1;
};

// The scene runs on the battle's controller, since the boss may be gone before it is over.
void monsterStatus::showWinEnd() {
    game.fightCtrl->isWon = true;
    game.fightCtrl->saveRecoveing();   // the result comes seconds later: should the game close before, the win isn't lost
    dissolve();
    run(*game.fightCtrl, [boss = Ref<Object>(object()), points = MAXHP](Component& controller) -> Task {
        using namespace StageType;
        FightCtrl& fight = static_cast<FightCtrl&>(controller);
        const int type = fight.curStage().type;
        const bool road = type == Road || type == Guided;
        const float distance = fight.getCVOrthographicSize();
        Task closer = fight.setCameraDistance(4, 0.03f);
        fight.showFall(boss);
        {
            const SlowMotion slow(fight.topUI, type == Defence ? 1 : type == Tower ? 0.6f : 0.3f);  // a defence goes on
            co_await seconds(2);
        }
        fight.showwinArmature();
        if (type == Tower) {           // there is loot to gather
            closer.stop();
            fight.setCameraDistance(8, 0.03f);
        } else if (type == Defence) {  // the wave may not be over
            closer.stop();
            fight.setCamaraDistanceTween(distance, 0.5f, Ease::OutExpo);
        }
        co_await seconds(road ? 5 : type == Tower ? 15 : 2.5f);

        if (road) fight.showWin(true);
        else if (fight.isNetWorkCopyMap() || type == Tower || type == Defence) {}  // they show their own
        else if (type == Trial) fight.showShiJianWin(true, points);
        else fight.showCopyMapWin(true, points);
        FactroyManager::Despawn(boss);
    });
}
