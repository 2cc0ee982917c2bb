#include "guild/GuildCopyManager.h"
#include "battle/flow/Places.h"
#include "battle/flow/TileScene.h"
#include "battle/monsters/monsterStatus.h"
#include "core/pure/Texts.h"
#include "guild/GuildScreens.h"
#include "modes/dungeon/Dungeon.h"

using namespace dungeon;

void GuildCopyManager::Init(int fightSceneId) {
    constexpr int kWithoutTerms = 180;                 // s, for a battle that no screen of the hunt began
    GuildBonus::Init(fightSceneId);
    fight().guildCopyManager = this;
    fightData = game.fightData ? *game.fightData : FightData{.fightTime = kWithoutTerms};
    for (const int id : fightData.attackFormationIds) formationData.HandleEffectFormation(FormationType(id));
    fight().flyTimes += formationData.mingzuoTime.GetValue();

    const stage& row = fight().curStage();
    const Ref<Object>& bossPoint = object().need<TileScene>().bossPoint;
    fight().player->setPosition(heroStart(row));
    Object* boss = fight().freshMonsterOnPostion({}, row.bossid, bossPoint ? bossPoint->position() : bossStart(row), fight().player.get());
    if (!boss) throw Failure("the hunt has no boss");
    bossStatus = boss->need<monsterStatus>();
    bossStatus->OnDamageEvent.listen(*this, "hunt", [this](double damage) { BossStatus_OnDamageEvent(damage); });

    fightTime = fightData.fightTime;
    running = true;
    hud().ShowGuildFightInfo();
    hud().UpdateGuildFightTime(float(fightTime));
    showScore();
}

void GuildCopyManager::BossStatus_OnDamageEvent(double damage) {
    totalDamage += damage;
    bossStatus->HP = bossStatus->MAXHP;
    if (fight().flyTimes - lastUpdateTime > 1) showScore();  // once a second
}

void GuildCopyManager::showScore() {
    lastUpdateTime = fight().flyTimes;
    hud().UpdateGuildFightDamage(totalDamage * GetAttackRatio(), GetAttackRatio());
}

// The time also runs while a fallen hero lies there: who falls as it ends has held out. The result of a loss stops it.
void GuildCopyManager::step() {
    if (!running || game.isFightStop) return;
    fightTime -= Time::kStep;
    hud().UpdateGuildFightTime(float(std::max(0.0, fightTime)));
    if (fightTime <= 0) upload();
}

static Ref<GuildCopyManager> scored;   // the fight whose score was sent last
static const Deal<> fateFought("huntFight", saysYesOrNo, GuildCopyManager::receive);

void GuildCopyManager::receive(const std::string& text) {
    const auto answer = reply::record<GuildActiveFightResponse>(text);
    const std::string goods = answer && answer->success() && answer->data ? reply::rewards(answer->data->rewardInfo).value_or("") : "";
    showTips(answer ? answer->message : kBadReply);
    if (!scored || scored->isEnd) return goods.empty() ? void() : guild::receive(goods);
    scored->isHeard = true;
    scored->fightReward = goods;
    if (answer && answer->error()) scored->refusal = answer->message;
    scored->end();
}

// The result opens with the reply, or without one after a while. Spoils that come later than that are still granted.
void GuildCopyManager::upload() {
    running = false;
    fight().isWon = true;              // whatever the score
    const double score = totalDamage * GetAttackRatio();
    Log::debug("total:" + text::plain(totalDamage) + "  final:" + text::plain(score));
    scored = Ref(this);
    fateFought.ask(MyWebRequest::UploadGuildActiveStageDamageInfo(fightData.fateId, score, GetBuffInfo(fightData.attackFormationIds)),
                   PendingCall().until(*this, {}, [this] { end(); }));
}

void GuildCopyManager::end() {
    isEnd = true;
    fight().showCopyMapWin(true, totalDamage);  // in place of the boss's hit points, see CopyMapEnd
}

namespace {

// The time left and the score, on the battle screen.
struct UI_GuildFightInfo : Component {
    Ref<Text> text_damage, text_time;
    FIELDS(text_damage, text_time)
    static void messages(auto&& on) { on("UpdateTime", &UI_GuildFightInfo::UpdateTime), on("UpdateDamage", &UI_GuildFightInfo::UpdateDamage); }

    void UpdateTime(float gameTime) { text_time->set("剩余时间:" + DatetimeHelper::sec_to_hms(toInt(gameTime))); }
    void UpdateDamage(FightTopUI::GuildDamage score) {
        text_damage->set(GetTotalDamageInfo(score.damage) + "  (×" + Helper::figure(score.scale * 100) + "%)");
    }
};

const Registered<GuildCopyManager> managerEntry("GuildCopyManager");
const Registered<UI_GuildFightInfo> infoEntry("UI_GuildFightInfo");

}  // namespace
