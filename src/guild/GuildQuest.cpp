#include "config/Guild.h"
#include "core/SceneController.h"
#include "core/pure/Packed.h"
#include "core/widgets/UI_CommonItem.h"
#include "guild/GuildScreens.h"
#include "modes/dungeon/Dungeon.h"
#include "state/Saves.h"

// The guild's quests: bosses that the members fight alone, and whose kills they count together.

namespace guild {
namespace {

constexpr int kKills = 4;              // by the whole guild finish a quest; the server counts them, and has the same figure
constexpr int kFightTime = 300, kInitLevel = 30;  // s; the battle level that the hero begins with

struct UI_GuildQuestItem : Component {
    Ref<Image> img_questBoss, stamp;
    Ref<Text> txtName, txtRealm, text_pregress;
    Ref<Slider> slider_progress;
    Ref<Object> root_reward;
    Ref<Button> btn_attack, btn_getReward;
    FIELDS(img_questBoss, stamp, txtName, txtRealm, text_pregress, slider_progress, root_reward, btn_attack, btn_getReward)

    void Init(const GuildQuestData& data, bool canAttack) {
        const GuildQuestConfig& row = SD::guildQuest_dic.at(data.missionID);
        img_questBoss->setPicture("img_ui_xianmeng_shiwu_bossimg_" + std::to_string(data.missionID));
        txtName->set(SD::stage_Dic.at(row.stageid).stageName);
        txtRealm->set("推荐 " + dungeon::realmName(row.lv));
        text_pregress->set(std::to_string(data.progress) + " / " + std::to_string(kKills));
        slider_progress->set(float(data.progress) / kKills);
        fillList<UI_CommonItem>(*root_reward, "UI_CommonItem", Helper::AnalyzeRandomCountReward(data.rewards), std::mem_fn(&UI_CommonItem::InitRandomCountReward));
        btn_attack->pressable = canAttack;
        btn_getReward->object().activate(data.isUnlocked && !data.isClaimed);
        stamp->object().activate(data.isClaimed);
    }
};

const Deal<> claimed("guildQuest", saysYesOrNo, [](const std::string& reply) {
    onSuccess<GuildQuestCompleteResponse>([](const auto& answer) {
        receive(answer.reward);
        if (answer.mengInfo) own().GuildLevel = answer.mengInfo->level, own().GuildExp = answer.mengInfo->experience;
    })(reply);
});

struct UI_GuildQuest : GuildScreen<> {
    Ref<ListView> list;
    Ref<Text> text_attackNum;
    FIELDS(list, text_attackNum)
    static void messages(auto&& on) { on("Init", &UI_GuildQuest::Init), on("cameBack", &UI_GuildQuest::cameBack); }
    List<GuildQuestData> questDatas;
    bool canAttack = false;            // the player hasn't used up his kill of the day
    PendingCall claiming;

    void Init(GuildAllQuestData board) {
        waiting().hear(board);
        canAttack = board.canChallenge;
        questDatas = std::move(board.missionList);
        std::erase_if(questDatas, [](const GuildQuestData& quest) { return !SD::guildQuest_dic.has(quest.missionID); });
        claiming.forget();
        settleEarlier();
        text_attackNum->set(canAttack ? "1" : "0");
        refresh();
    }
    void cameBack() { openAgain(*this, "btn_quest"); }
    void refresh() {
        list->fill<UI_GuildQuestItem>(questDatas, [this](UI_GuildQuestItem& card, const GuildQuestData& quest) {
            card.Init(quest, canAttack);
            card.btn_attack->onTap([this, quest] { quest.isUnlocked ? askToFight(quest.missionID) : OnClickQuestAttack(quest.missionID); });
            card.btn_getReward->onTap([this, id = quest.missionID] { OnClickGetQuestAttackReward(id); });
        });
    }

    void askToFight(int missionID) {                   // the quest is finished: the day's only kill would not count for it
        showConfimPanel("此事务已完成，再胜不计进度，\n却会用掉今日的次数。\n仍要挑战吗？", [self = Ref(this), missionID] {
            if (self) self->OnClickQuestAttack(missionID);
        });
    }
    void OnClickQuestAttack(int missionID) const {
        const int stage = SD::guildQuest_dic.at(missionID).stageid;
        SceneController::enterBattle(stage, *this);
        game.curcopymapid = stage;     // it has no copy map: the stage stands for one
        game.fightSceneId = 1;         // its maps have no variants
        game.guildData = GuildFightData{own().GuildID, missionID};
        game.fightData = FightData{.initLevel = kInitLevel, .fightTime = kFightTime};
    }
    // Earlier versions only noted under this key which quest's reward was asked for, not what the server drew. If the server has
    // granted it, the player gets the least that it can have been.
    void settleEarlier() {
        constexpr char kClaiming[] = "guildQuestClaiming";
        const int noted = myPlayerPrefs::GetInt(kClaiming);
        if (noted != 0) myPlayerPrefs::SetInt(kClaiming, 0);
        for (const GuildQuestData& quest : questDatas) {
            if (!quest.isClaimed || quest.missionID != noted) continue;
            List<ItemInfo> least;
            for (const auto& [item, fewest, most] : Helper::AnalyzeRandomCountReward(quest.rewards)) least.add({item, fewest});
            receive(Helper::packed(least));
        }
    }
    void askAnew() {
        const auto ask = [this](WebAction heard) { MyWebRequest::GetGuildQuestInfo(*this, own().GuildID, std::move(heard)); };
        askUntilHeard(*this, "quests", ask, onData<GuildAllQuestData>([this](const auto& board) { Init(board); }));
    }
    void OnClickGetQuestAttackReward(int questId) {
        if (claiming.refuses()) return;
        claimed.ask(MyWebRequest::GetGuildQuestCompleteReward(own().GuildID, questId),
                    claiming.until(*this, [this](const std::string&) { askAnew(); }, [this] { askAnew(); }));
    }
};

const Registered<UI_GuildQuest> screenEntry("UI_GuildQuest");
const Registered<UI_GuildQuestItem> cardEntry("UI_GuildQuestItem");

}  // namespace
}  // namespace guild
