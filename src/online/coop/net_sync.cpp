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
#include "core/pure/Global.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Clock.h"
#include "hub/SceneController.h"
#include "hub/StageRules.h"
#include "online/coop/LogicManager.h"
#include "online/coop/TeamBoss.h"
#include "online/coop/netHero.h"
#include "online/web/MyWebRequest.h"

using namespace GameModels;

namespace {

constexpr int kReviveWaits[] = {10, 15, 20};           // s, by the deaths before

LogicManager& client() { return LogicManager::Instance(); }
std::string me() { return MyWebRequest::GetOpenId(); }

// The room as the battle sees it, from the server's start until the battle's scene is gone.
class SharedBattle : public Component, public CoopRoom {
public:
    void begin(const BossInfo& boss) {
        now = {.stage = boss.selectStageID, .damage = DamageData{{}, boss}};
        for (const PlayerInfo& player : client().CurrentRoom->players) {
            const int hero = heroOfAvatar(player.avatar);
            game.team.AddMember({.Uid = player.openid, .name = player.nickname, .heroId = hero, .skinId = hero,
                                 .isMaster = player.isOwner, .isNetWorkHero = player.openid != me()});
        }
        current = this;
    }

    void made() override {
        client().OnBattleDataSynced.listen(*this, "sync", [this](sync_data sync) { deal_network_sync(sync); });
        client().OnDamageUpdated.listen(*this, "damage", [this](DamageData data) { now.damage = std::move(data); });
        client().OnBattleEnded.listen(*this, "won", [this](BattleResult) { decide(Outcome::Won); });
        client().onPlayerRemoved.listen(*this, "left", [this](playerRemoveData member) { deleteMember(member.openid); });
        client().onOwnerUpdated.listen(*this, "master", [](playerOwnerUpdataData data) { game.team.masterUid = data.newOwner.openid; });
        GameNetwork::NetworkManager::Instance().OnDisconnected.listen(*this, "cut", [this] { decide(Outcome::CutOff); });
    }
    void destroyed() override {
        if (current == this) current = nullptr;
    }

    // What came while the battle was still loading is shown as soon as it can be.
    void frame() override {
        if (current != this || !now.placed) return;
        if (!now.fight) return finish();
        if (now.resultShown) return;
        if (now.damage && boss()) deal_bossHP_sync(*std::exchange(now.damage, std::nullopt));
        if (now.outcome != Outcome::Open) return showResult();
        if (Time::real() - now.reportedAt > 1.5) sendBossReduceHp_netSync(now.fight->reduceBossHP_PER_SECOND);  // the last blows
        if (Time::real() - now.walkedAt > 1) tellWhereHeStands();
    }

    int bossStage() const override { return now.placed && !now.fight ? 0 : now.stage; }
    List<Member> members() const override {
        List<Member> all;
        for (const auto& [id, member] : game.team.members) all.add({id, member.name, member.heroId});
        return all;
    }
    void placeHeroes() override {
        FightCtrl& fight = *game.fightCtrl;
        now.fight = game.fightCtrl;
        now.placed = true;
        fight.topUI->showNetHeroUI();
        if (teamHero* own = game.team.getMember(me())) own->gameHero = fight.player;
        teamHero* partner = game.team.getMember(game.team.netHeroUID);
        if (!partner) return;
        partner->gameHero = fight.netWorkPlayer;
        fight.netWorkPlayer->setPosition(fight.player->position());
        game.team.netWorkHero = fight.netWorkPlayer->getOrAdd<netHero>();
        game.team.netWorkHero->dress(partner->heroId);
    }

    void sendHeroHP_netSync(float hp, float maxhp) override { share({me(), SYNC_HERO_HP, "", hp, maxhp}); }
    void sendWalk_netSync(Vec2 target, float facing) override {
        now.walkedAt = Time::real();
        if (facing != 0) now.facing = facing;
        share({me(), SYNC_WALK, "", target.x, target.y, 0, facing});
    }
    void sendReduceHeroHP_netSync(int lost) override { TeamBoss::Instance().send_NetWrok({me(), SYNC_REDUCE_HERO_HP, "", 0, 0, lost, float(lost)}); }
    bool sendHeroDie(int maxHP) override {
        TeamBoss::Instance().sendHeroDie(maxHP);
        sendHeroHP_netSync(0, float(maxHP));           // its echo starts the countdown
        return true;
    }
    void sendEndFight() override { TeamBoss::Instance().sendEndFight(); }
    void sendBossReduceHp_netSync(double total) override {
        if (now.outcome != Outcome::Open || total <= now.reported) return;
        now.reportedAt = Time::real();
        client().ReportDamage(now.reported = total);
    }
    void pickBossSkill(int skillId) override {
        if (game.team.masterUid != me()) return;
        const Ref<netHero> partner = game.team.netWorkHero;
        const Vec2 own = now.fight->player->position();
        if (skillId == 11) sendBossKill_netSync(11, "", own);
        else if (Global::RDInt(1, 100) > 50 && partner && partner->HP > 0) sendBossKill_netSync(10, game.team.netHeroUID, partner->object().position());
        else if (now.fight->chinfo->HP > 0) sendBossKill_netSync(10, me(), own);
    }
    void LeaveRoom() override {
        now.resultShown = true;
        client().LeaveRoom();
    }

private:
    enum class Outcome { Open, Won, CutOff };

    Ref<monsterStatus> boss() const { return now.fight ? now.fight->netWorkBossMonsterStatus : nullptr; }
    void share(const sync_data& sync) {
        if (now.outcome == Outcome::Open && !now.resultShown) client().SyncBattleData(sync);
    }
    // For a partner who has only just come, or come back.
    void tellWhereHeStands() {
        sendWalk_netSync(now.fight->player->position(), now.facing);
        sendWalk_netSync(kStopped, 0);
    }
    void sendBossKill_netSync(int skillId, const std::string& targetUID, Vec2 at) { share({me(), SYNC_BOSS_SKILL, targetUID, at.x, at.y, skillId}); }

    void deal_network_sync(const sync_data& sync) {
        teamHero* sender = game.team.getMember(sync.fromUID);
        if (!now.fight || !sender || !sync.finite()) return;
        const Ref<netHero> partner = sender->isNetWorkHero ? game.team.netWorkHero : nullptr;
        if (sync.sync_type == SYNC_WALK && partner) partner->moveTo(sync.x, sync.y, sync.floatParam);
        if (sync.sync_type == SYNC_HERO_HP && partner) partner->setHp(sync.x, sync.y);
        if (sync.sync_type == SYNC_HERO_HP && sync.x <= 0) {
            if (partner && !partner->isReviving()) partner->toNetWorkRelive(nextWait(*sender), toInt(sync.y));
            charStatus& hero = *now.fight->chinfo;
            if (!sender->isNetWorkHero && hero.HP <= 0 && !hero.reliveNumberUI) hero.toNetWorkRelive(nextWait(*sender), toInt(sync.y));
        }
        if (sync.sync_type == SYNC_BOSS_SKILL && sync.fromUID == game.team.masterUid && boss() && !boss()->isDead) {
            Log::debug("收到网络端BOSS技能：skillid=" + std::to_string(sync.intParam));
            boss()->skillSystem->sendNetWorkSkill(sync.intParam, sync.targetUID, {sync.x, sync.y});
        }
    }
    static int nextWait(teamHero& member) { return kReviveWaits[std::min(member.reliveTimes++, 2)]; }

    void deal_bossHP_sync(const DamageData& data) {
        const std::optional<double> hp = text::number(data.boss.currentHp);
        if (!hp || !std::isfinite(*hp)) return;
        monsterStatus& unit = *boss();
        unit.HP = *hp;
        now.fight->freshBossHPSlider(data.boss.currentBarHpPercent / 100, unit.HP, unit.MAXHP, unit.buffManager.get(), true);
        if (MonsterFuHuoSkill* lives = unit.skillSystem->getFuHuoSkill(); lives && lives->leftFuHuoTimes > 0)
            lives->setLeftFuHuoTimes(float(data.boss.totalHpBars - data.boss.currentHpBar + 1));
        for (const PlayerDamage& player : data.players) now.fight->topUI->updateNetHeroHP(player.openid, player.damage);
    }

    void deleteMember(const std::string& uid) {
        if (uid != game.team.netHeroUID) return;
        if (game.team.netWorkHero) game.team.netWorkHero->object().activate(false);
        game.team.members.remove(uid);
        game.team.netHeroUID.clear();
        game.team.netWorkHero = nullptr;
        if (now.fight) now.fight->topUI->showNetHeroUI();
    }

    void decide(Outcome outcome) {
        if (now.outcome == Outcome::Open) now.outcome = outcome;
    }
    void showResult() {
        now.resultShown = now.fight->isWon = true;     // either way the hero can't fall any more
        if (now.outcome == Outcome::Won) {
            if (boss()) boss()->setDie();
            return now.fight->topUI->showNetSuccess();
        }
        showTips("与服务器的连接已断开");
        now.fight->topUI->showNetFail();
        Time::setScale(0);
    }
    // However the scene was left, the seat is given up and the next battle is the player's own.
    void finish() {
        if (client().CurrentBoss) client().LeaveRoom();
        game.team = {};
        current = nullptr;
    }

    struct Battle {
        int stage = 0;
        std::optional<DamageData> damage;              // the server's last word, until it is shown
        Ref<FightCtrl> fight;
        bool placed = false, resultShown = false;
        Outcome outcome = Outcome::Open;
        double reported = 0, reportedAt = 0, walkedAt = 0;
        float facing = -1;
    } now;
};
const Registered<SharedBattle> entry("SharedBattle");

}  // namespace

void net_sync::enterBattle(const BossInfo& boss) {
    if (!client().CurrentRoom || !SD::stage_Dic.has(boss.selectStageID) || !SD::copymap_Dic.has(boss.curcopyMapId)) return client().LeaveRoom();
    game.team = {};
    GameManager::instance->object().getOrAdd<SharedBattle>().begin(boss);
    openBattle(boss.selectStageID, boss.curcopyMapId);
}

void net_sync::openBattle(int stage, int copyMap) {
    AudioManager::PlayUISound("pickItem");
    beginBattle(game, stage);
    game.curcopymapid = copyMap;
    game.enterCopyMapTick = Clock::utcNow();
    SceneController::GoToSceneByName("Main");
}
