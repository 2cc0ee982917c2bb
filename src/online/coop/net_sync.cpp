#include "online/coop/net_sync.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hero/CoopRoom.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monster_skills/MonsterFuHuoSkill.h"
#include "battle/monster_skills/monsterSkillSystem.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Stages.h"
#include "core/GameManager.h"
#include "core/SceneController.h"
#include "core/pure/Global.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Clock.h"
#include "online/coop/LogicManager.h"
#include "online/coop/TeamBoss.h"
#include "online/coop/netHero.h"
#include "online/web/MyWebRequest.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"

using namespace GameModels;

namespace {

constexpr int kReviveWaits[] = {10, 15, 20};           // s, at a hero's first, second and every later death

LogicManager& client() { return LogicManager::Instance(); }
std::string me() { return MyWebRequest::GetOpenId(); }

Ref<monsterStatus> boss() { return game.fightCtrl ? game.fightCtrl->netWorkBossMonsterStatus : nullptr; }
bool isOver() { return !game.fightCtrl || game.fightCtrl->isWon; }  // a co-op battle sets isWon at any end, also a lost one

// A step, hit points or a boss's skill, whichever server passed it on. False: it is forged, or there is no battle for it.
bool follow(const sync_data& sync) {
    const teamHero* sender = game.team.getMember(sync.fromUID);
    if (isOver() || !sender || !sync.isSound()) return false;
    const Ref<netHero> partner = sender->isNetWorkHero ? game.team.getNeroHero() : nullptr;
    if (sync.sync_type == SYNC_WALK && partner) partner->moveTo(sync.x, sync.y, sync.floatParam);
    if (sync.sync_type == SYNC_HERO_HP && partner) partner->setHp(sync.x, sync.y);
    if (sync.sync_type == SYNC_BOSS_SKILL && game.team.isMaster(sync.fromUID) && boss() && !boss()->isDead) {
        Log::debug("收到网络端BOSS技能：skillid=" + std::to_string(sync.intParam));
        boss()->skillSystem->sendNetWorkSkill(sync.intParam, sync.targetUID, {sync.x, sync.y});
    }
    return true;
}

// A fallen player tells of it more than once: only the first time counts.
bool hasJustFallen(const teamHero& member) {
    if (member.isNetWorkHero) return game.team.netWorkHero && !game.team.netWorkHero->isReviving();
    const charStatus& hero = *game.fightCtrl->chinfo;
    return hero.HP <= 0 && !hero.reliveNumberUI;
}

void showBoss(double hp, float share, int livesLeft) {  // share: of a full bar, 0 to 1. livesLeft: as the server counts them
    monsterStatus& unit = *boss();
    unit.HP = hp;
    game.fightCtrl->freshBossHPSlider(share, unit.HP, unit.MAXHP, unit.buffManager.get(), true);
    MonsterFuHuoSkill* lives = unit.skillSystem->getFuHuoSkill();
    if (lives && lives->leftFuHuoTimes > 0) lives->setLeftFuHuoTimes(float(livesLeft));
}

constexpr char kSeatUntil[] = "coopSeatUntil";         // UTC ms; 0: none
constexpr char kSeatClock[] = "coopSeatClock";         // s on the battle's clock when kSeatUntil was noted
constexpr double kSeatTime = GameModels::kSeatKept * 1000, kNotedEvery = 15'000;  // ms

double seatLeft() { return myPlayerPrefs::GetDouble(kSeatUntil) - Clock::utcNow(); }  // ms; below 0: lost
void noteSeat(float clock) {
    myPlayerPrefs::SetDouble(kSeatUntil, Clock::utcNow() + kSeatTime);
    myPlayerPrefs::SetFloat(kSeatClock, clock);
}
void forgetSeat() { myPlayerPrefs::SetDouble(kSeatUntil, 0); }
// The battle's clock, which went on while he was away. His seat may last somewhat longer than kSeatTime after the last note. A much
// older note is of another battle: he joined this one on another device.
float seatClock() {
    const double away = std::max(kSeatTime - seatLeft(), 0.0);
    return away < 2 * kSeatTime ? myPlayerPrefs::GetFloat(kSeatClock) + float(away / 1000) : 0;
}

// The room as the battle sees it, from the server's start until the battle's scene is gone.
class SharedBattle : public Component, public CoopRoom {
public:
    void begin(const BossInfo& boss, bool comesBack) {
        battle = {.stage = boss.selectStageID, .secondsBefore = comesBack ? seatClock() : 0, .begunAt = Time::real(), .damage = {{}, boss}};
        for (const PlayerInfo& player : client().CurrentRoom->players) {
            const int hero = heroOfAvatar(player.avatar);
            game.team.AddMember({.Uid = player.openid, .name = player.nickname, .heroId = hero, .skinId = hero,
                                 .isMaster = player.isOwner, .isNetWorkHero = player.openid != me()});
        }
        current = this;
    }

    void made() override {
        client().OnBattleDataSynced.listen(*this, "sync", [this](sync_data sync) {
            if (!battle.fight) return;
            noteVoice(sync.fromUID);
            net_sync::deal_network_sync(sync);
        });
        client().OnDamageUpdated.listen(*this, "damage", [this](DamageData data) {
            battle.damage = std::move(data);
            battle.damageShown = false;
        });
        client().OnBattleEnded.listen(*this, "won", [this](BattleResult) { decide(Outcome::Won); });
        client().onPlayerRemoved.listen(*this, "left", [this](playerRemoveData member) { deleteMember(member.openid); });
        client().onOwnerUpdated.listen(*this, "master", [](playerOwnerUpdataData data) { game.team.updateMasterid(data.newOwner.openid); });
        GameNetwork::NetworkManager::Instance().OnDisconnected.listen(*this, "cut", [this] { decide(Outcome::CutOff); });
    }
    void destroyed() override {
        if (current == this) current = nullptr;
    }

    // What came while the battle was still loading is shown as soon as it can be.
    void frame() override {
        if (current != this || !battle.placed) return;
        if (!battle.fight) return finish();            // the scene is gone
        if (battle.left || isOver()) return;
        if (battle.fight->inited && !std::exchange(battle.apart, true)) stepAside();
        if (boss()) showDamage();
        if (battle.outcome != Outcome::Open && !battle.fight->inited) return;  // the result would lie under the loading screen
        if (battle.outcome == Outcome::CutOff) return noteSeat(clock()), showTips("与服务器的连接已断开"), battle.fight->topUI->showNetFail();
        if (battle.outcome == Outcome::Won) return net_sync::deal_BattleEnded();
        if (seatLeft() < kSeatTime - kNotedEvery) noteSeat(clock());
        // FightCtrl reports at most once a second, and only at a blow: the last blows before a pause are reported here.
        if (Time::real() - battle.reportedAt > 1.5) sendBossReduceHp_netSync(battle.fight->reduceBossHP_PER_SECOND);
        if (Time::real() - battle.walkedAt > 1) tellWhereHeStands();
        isStalled() ? tellOfWaiting() : watchPartner();
    }

    int bossStage() const override { return battle.placed && !battle.fight ? 0 : battle.stage; }
    float secondsBefore() const override { return battle.secondsBefore; }
    List<Member> members() const override {
        List<Member> all;
        for (const auto& [id, member] : game.team.members) all.add({id, member.name, member.heroId});
        return all;
    }
    void placeHeroes() override {
        FightCtrl& fight = *game.fightCtrl;
        battle.fight = game.fightCtrl;
        battle.placed = true;
        if (battle.secondsBefore > 0) battle.secondsBefore += float(Time::real() - battle.begunAt);  // the time that loading took
        battle.echoedAt = battle.partnerAt = Time::real() + kLoading;
        fight.topUI->showNetHeroUI();
        game.team.setMemberGameObject(me(), fight.player);
        const teamHero* partner = game.team.getMember(game.team.getNetWorkHeroUid());
        if (!partner) return;
        fight.netWorkPlayer->setPosition(fight.player->position());
        game.team.setMemberGameObject(partner->Uid, fight.netWorkPlayer);
        game.team.setNetHero(fight.netWorkPlayer->getOrAdd<netHero>());
        game.team.netWorkHero->dress(partner->heroId);
    }

    void sendHeroHP_netSync(float hp, float maxhp) override { share({me(), SYNC_HERO_HP, "", hp, maxhp}); }
    void sendWalk_netSync(Vec2 target, float facing) override {
        battle.walkedAt = Time::real();
        if (facing != 0) battle.facing = facing;
        share({me(), SYNC_WALK, "", target.x, target.y, 0, facing});
    }
    // This loss, the hero's death and the battle's end go to the team-boss client, which sends them only once it is logged in. The
    // room's own server needs none of them.
    void sendReduceHeroHP_netSync(int lost) override { TeamBoss::Instance().send_NetWrok({me(), SYNC_REDUCE_HERO_HP, "", 0, 0, lost, float(lost)}); }
    bool sendHeroDie(int maxHP) override {
        TeamBoss::Instance().sendHeroDie(maxHP);
        sendHeroHP_netSync(0, float(maxHP));           // the server repeats it to both games; that starts the countdown
        return true;
    }
    void sendEndFight() override { TeamBoss::Instance().sendEndFight(); }
    void sendBossReduceHp_netSync(double total) override {
        if (!isTalking() || total <= battle.reported) return;
        battle.reportedAt = Time::real();
        client().ReportDamage(battle.reported = total);
    }
    void pickBossSkill(int skillId) override {         // 11 breaks out around the master, 10 aims at one of the two
        if (!game.team.bMasterIsMe()) return;
        const Ref<netHero> partner = game.team.netWorkHero;
        const Vec2 own = battle.fight->player->position();
        if (skillId == 11) sendBossKill_netSync(11, "", own);
        else if (Global::RDInt(1, 100) > 50 && partner && partner->HP > 0) sendBossKill_netSync(10, game.team.netHeroUID, partner->object().position());
        else if (battle.fight->chinfo->HP > 0) sendBossKill_netSync(10, me(), own);
    }
    void LeaveRoom() override {
        battle.left = true;
        if (battle.outcome != Outcome::CutOff) forgetSeat();
        if (client().isInBattle()) client().LeaveRoom();
    }

private:
    enum class Outcome { Open, Won, CutOff };
    static constexpr double kSilence = 3;              // s without a word after which a line is bad
    static constexpr double kLoading = 10;             // s more at the start: either game may still be loading the battle

    float clock() const { return battle.secondsBefore + battle.fight->topUI->flytimes; }  // s since the battle began
    bool isTalking() const { return battle.outcome == Outcome::Open && !battle.left; }
    void share(const sync_data& sync) {
        if (isTalking()) client().SyncBattleData(sync);
    }
    // Both heroes begin on the stage's one place.
    void stepAside() {
        constexpr float kAside = 1.2f;
        battle.fight->player->setPosition(battle.fight->player->position() + Vec2{game.team.bMasterIsMe() ? -kAside : kAside, 0});
    }
    // For a partner who has only just come, or come back.
    void tellWhereHeStands() {
        sendWalk_netSync(battle.fight->player->position(), battle.facing);
        sendWalk_netSync(kStopped, 0);
    }

    // The server repeats to both what either says, and each says something every second. So a player who no longer hears
    // himself has a bad line, and a partner who isn't heard while the line is good has lost his own.
    void noteVoice(const std::string& uid) {
        if (uid != me()) return void(battle.partnerAt = Time::real());
        if (isStalled()) battle.partnerAt += Time::real() - battle.echoedAt;  // the partner's words were held up as well
        battle.echoedAt = std::max(battle.echoedAt, Time::real());
    }
    bool isStalled() const { return Time::real() - battle.echoedAt > kSilence; }
    void tellOfWaiting() {
        constexpr double kEvery = 4;                   // s; between two tips the player sees the field
        if (Time::real() - battle.toldAt < kEvery) return;
        battle.toldAt = Time::real();
        showTips("正在等候服务器……");
    }
    void watchPartner() {
        teamHero* partner = game.team.getMember(game.team.getNetWorkHeroUid());
        const bool away = Time::real() - battle.partnerAt > 2 * kSilence;
        if (!partner || std::exchange(partner->isDisConnected, away) == away) return;
        game.team.netWorkHero->setAway(away);
        showTips(shownName(partner->name) + (away ? "掉线了，两分钟内可重回战斗" : "重回战斗"));
    }

    void sendBossKill_netSync(int skillId, const std::string& targetUID, Vec2 at) { share({me(), SYNC_BOSS_SKILL, targetUID, at.x, at.y, skillId}); }

    // Shown once more when the boss has its skill of lives: the skill starts a moment after the boss, with a count of its own.
    void showDamage() {
        const bool hasLives = boss()->skillSystem->getFuHuoSkill();
        if (battle.damageShown && hasLives == battle.livesShown) return;
        battle.damageShown = true;
        battle.livesShown = hasLives;
        net_sync::deal_bossHP_sync(battle.damage);
    }

    void deleteMember(const std::string& uid) {
        const teamHero* member = game.team.getMember(uid);
        if (uid == me() || !member) return;
        showTips(shownName(member->name) + "离开了战斗");
        game.team.deleteMember(uid);
        if (battle.fight) battle.fight->topUI->showNetHeroUI();
    }

    void decide(Outcome outcome) {
        if (battle.outcome == Outcome::Open) battle.outcome = outcome;
    }
    // However the scene was left, the next battle is the player's own. Only who was cut off keeps his seat.
    void finish() {
        LeaveRoom();
        game.team = {};
        current = nullptr;
    }

    struct Battle {
        int stage = 0;
        float secondsBefore = 0;       // see CoopRoom
        double begunAt = 0;            // real time, s
        DamageData damage;             // as the server last told it
        bool damageShown = false, livesShown = false;      // see showDamage
        Ref<FightCtrl> fight;          // none before its scene is there, and once that is gone
        bool placed = false;           // the heroes are on the field
        bool apart = false;            // they have stepped aside from each other
        bool left = false;             // this player has left
        Outcome outcome = Outcome::Open;
        double reported = 0;           // damage told to the server
        // Moments in real time, s. When this game last told the server damage, and a step of the hero; last heard its own
        // messages repeated, and the partner's; last showed the tip that it waits for the server.
        double reportedAt = 0, walkedAt = 0, echoedAt = 0, partnerAt = 0, toldAt = 0;
        float facing = -1;             // of the hero; below 0: right
    } battle;
};
const Registered<SharedBattle> entry("SharedBattle");

}  // namespace

bool net_sync::enterBattle(const BossInfo& boss, bool comesBack) {
    if (!client().IsInRoom() || !SD::stage_Dic.has(boss.selectStageID) || !SD::copymap_Dic.has(boss.curcopyMapId)) {
        client().LeaveRoom();
        return false;
    }
    game.team = {};
    GameManager::instance->object().getOrAdd<SharedBattle>().begin(boss, comesBack);
    openBattle(boss.selectStageID, boss.curcopyMapId);
    return true;
}

bool net_sync::keepsSeat() { return seatLeft() > 0; }
std::string net_sync::lostSeat() {
    if (!myPlayerPrefs::GetDouble(kSeatUntil)) return "";
    const bool late = !keepsSeat();
    forgetSeat();
    return late ? "离开太久，先前的战斗不能再回去了" : "先前的战斗已经结束";
}

void net_sync::openBattle(int stage, int copyMap) {
    AudioManager::PlayUISound("pickItem");
    beginBattle(game, stage);
    game.curcopymapid = copyMap;
    game.enterCopyMapTick = Clock::utcNow();
    SceneController::GoToSceneByName("Main");
}

// ---- From the room server

void net_sync::deal_network_sync(const sync_data& sync) {
    if (!follow(sync) || sync.sync_type != SYNC_HERO_HP || sync.x > 0) return;
    teamHero& member = *game.team.getMember(sync.fromUID);
    if (hasJustFallen(member)) startRelive(member.Uid, kReviveWaits[std::min(member.reliveTimes++, 2)], toInt(sync.y));
}

void net_sync::deal_bossHP_sync(const DamageData& data) {
    const std::optional<double> hp = text::number(data.boss.currentHp);
    if (!boss() || !hp || !std::isfinite(*hp)) return;
    const int barsLeft = data.boss.totalHpBars - data.boss.currentHpBar + 1;  // with the one that is being emptied
    showBoss(*hp, data.boss.currentBarHpPercent / 100, barsLeft);
    for (const PlayerDamage& player : data.players) game.fightCtrl->topUI->updateNetHeroHP(player.openid, player.damage);
}

void net_sync::deal_BattleEnded() {
    if (isOver()) return;
    if (boss()) boss()->setDie();
    game.fightCtrl->topUI->showNetSuccess();
}

// ---- From the team-boss server

void net_sync::deal_team_sync(const sync_data& sync) {
    if (follow(sync) && sync.sync_type == SYNC_BOSS_HP && sync.fromUID != me() && boss()) boss()->HP = std::trunc(sync.floatParam);
}

void net_sync::deal_bossHP_sync(double bossHP, int livesLeft) {
    if (isOver() || !boss()) return;
    showBoss(std::trunc(bossHP), float(std::trunc(bossHP) / boss()->MAXHP), livesLeft);
    if (bossHP <= 0 && livesLeft < 1) deal_BattleEnded();
}

void net_sync::startRelive(const std::string& uid, int seconds, int maxHP) {
    if (isOver() || !game.fightCtrl->chinfo) return;
    if (uid == me()) return game.fightCtrl->chinfo->toNetWorkRelive(seconds, maxHP);
    const teamHero* member = game.team.getMember(uid);
    if (netHero* partner = member && member->gameHero ? member->gameHero->get<netHero>() : nullptr) partner->toNetWorkRelive(seconds, maxHP);
}
