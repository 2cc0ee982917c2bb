#include "core/AudioManager.h"
#include "core/SceneController.h"
#include "engine/ui/Area.h"
#include "engine/ui/Pointer.h"
#include "guild/HuntScreens.h"
#include "modes/dungeon/Dungeon.h"

// The hunt's map: its fates as points, and the panel from which a fight begins.

namespace guild {
namespace {

constexpr int kInitLevel = 60;         // the battle level that the hero begins with
constexpr int kLongFight = 300, kShortFight = 180;  // s, on a fate of type 1 and on the others
constexpr int kTypes = 4;              // of fates; the signs of their difficulty are numbered the other way round

// The map's picture: it follows the finger, but always covers its parent.
struct UI_GuildActiveMapController : DragArea {
    Vec2 initialPointerPosition, initialMapPosition;

    void made() override {
        begun.listen(*this, "drag", [this](Vec2 at) { initialPointerPosition = at, initialMapPosition = object().localPosition(); });
        dragged.listen(*this, "drag", [this](Vec2 at) { put(initialMapPosition + at - initialPointerPosition); });
    }
    void shown() override { put({}); }
    void put(Vec2 wanted) {
        constexpr Vec2 kMargin{200, 80};               // so much of the picture's width and height always stays out of sight
        const Vec2 room = (sizeOf(object()) - kMargin - sizeOf(*object().parent())) / 2;
        const auto within = [](float value, float most) { return most > 0 ? std::clamp(value, -most, most) : 0; };
        object().setLocalPosition({within(wanted.x, room.x), within(wanted.y, room.y)});
    }
};

// A fate's point. It keeps its ranking for a few seconds.
struct UI_GuildActiveAttackModel : Button {
    using Callback = std::function<void(const GuildActiveStageBaseInfo&, const GuildActiveStageRankData&)>;
    Ref<Object> panel_guild;
    Ref<Image> img_stageHead, img_highlight, img_flag;
    Ref<Text> text_name, text_fate;
    FIELDS_AFTER(Button, panel_guild, img_stageHead, img_highlight, img_flag, text_name, text_fate)
    GuildActiveStageBaseInfo baseInfo;
    std::optional<GuildActiveStageRankData> data;
    double triggerTime = 0;                            // engine time: the tap that asked for `data`

    void Init(const GuildActiveStageBaseInfo& info, Callback callback) {
        baseInfo = info;
        data.reset();
        img_stageHead->setPicture(fateHeadPicture(info.bossImgID));
        img_flag->setPicture(flagPicture(info.topGuildFlagID));
        panel_guild->activate(!info.topGuildName.empty());
        text_name->set(info.topGuildName);
        text_fate->set(info.name);
        onTap([this, callback] { tell(callback); });
    }
    void tell(const Callback& callback) {
        constexpr double kKept = 5;                    // s
        if (data && Time::now() - triggerTime < kKept) return callback(baseInfo, *data);
        const auto ask = [this](WebAction heard) { MyWebRequest::GetGuildActiveStageRankInfo(*this, own().GuildID, baseInfo.id, std::move(heard)); };
        ::askToShow(*this, ask, onData<GuildActiveStageRankData>([this, callback, tapped = Time::now()](const auto& ranks) {
            triggerTime = tapped;
            data = ranks;
            callback(baseInfo, ranks);
        }));
    }
};

struct UI_GuildActiveAttack : Component {
    using Points = List<Ref<UI_GuildActiveAttackModel>>;
    static constexpr float kFade = 0.3f;

    Ref<UI_GuildActiveMapController> map;
    Points L_list, M_list, S_list, SS_list;            // of types 1 to 4
    Ref<Button> btn_attack, btn_moreInfo, btn_stageRankInfo, btn_allRankInfo;
    Ref<Text> text_hasTicketNum, text_stageName, text_myRank;
    Ref<Image> img_difficulty, img_StageBoss;
    Ref<Group> panel_info;
    Ref<Object> panel_simpleRank, panel_detailsRank, root_rank, root_stageReward, root_formation, unheard;
    FIELDS(map, L_list, M_list, S_list, SS_list, btn_attack, btn_moreInfo, btn_stageRankInfo, btn_allRankInfo, text_hasTicketNum,
           text_stageName, text_myRank, img_difficulty, img_StageBoss, panel_info, panel_simpleRank, panel_detailsRank, root_rank,
           root_stageReward, root_formation, unheard)
    static void messages(auto&& on) { on("Init", &UI_GuildActiveAttack::Init); }
    std::optional<GuildActiveStageBaseInfo> current;   // the panel, its buttons and the fight all go by this one
    bool isSimple = true;                              // the boss is shown, not the leading guilds

    void made() override {
        text_hasTicketNum->shows([] { return std::to_string(hunt().currentTickets); });
        map->tapped.listen(*this, "bare", [this] { HideInfo(); });
        btn_moreInfo->onTap([this] { InitRankInfo(!isSimple); });
        btn_allRankInfo->onTap([this] { OnClickTotalRankInfo(*this); });
        btn_stageRankInfo->onTap([this] { OnClickGetStageRank(*this, current->id); });
        btn_attack->onTap([this] { OnClickStartAttack(*current); });
    }
    void Init() {
        showSlots(*root_formation, false);
        choose({});
        panel_info->object().activate(false);
        InitRankInfo(true);
        InitStageInfo({});                             // no points until the server has told the fates
        tellUnheard("正在查询……");
        const auto ask = [this](WebAction heard) { MyWebRequest::GetGuildAcitveAllStageInfo(*this, own().GuildID, std::move(heard)); };
        const auto show = onData<GuildActiveAllStageInfo>([this](const auto& all) { tellUnheard(""), InitStageInfo(all.fates); });
        askUntilHeard(*this, "fates", ask, show, [this] { tellUnheard(kNoServer); });
    }
    void tellUnheard(const std::string& words) {       // where the points will stand
        unheard->activate(!words.empty());
        partOf<Text>(*unheard, "words").set(words);
    }

    // Points without a fate are hidden, fates without a point are left out.
    void InitStageInfo(const List<GuildActiveStageBaseInfo>& fates) {
        int type = 0;
        for (const Points* points : {&L_list, &M_list, &S_list, &SS_list}) {
            List<GuildActiveStageBaseInfo> fitting = fates;
            std::erase_if(fitting, [wanted = ++type](const auto& fate) { return fate.type != wanted || !SD::stage_Dic.has(fate.stageID); });
            for (int i = 0; i < points->count(); ++i) {
                UI_GuildActiveAttackModel& point = *(*points)[i];
                point.object().activate(i < fitting.count());
                if (i >= fitting.count()) continue;
                point.Init(fitting[i], [this](const auto& fate, const auto& ranks) { OnClickStageShowInfo(fate, ranks); });
                point.img_highlight->visibleIf([this, id = fitting[i].id] { return current && current->id == id; });
            }
        }
    }
    void InitRankInfo(bool simple) {
        isSimple = simple;
        panel_simpleRank->activate(simple);
        panel_detailsRank->activate(!simple);
        partOf<Image>(btn_moreInfo->object()).setPicture(simple ? "btn_xianmeng_dadian_moreinfo" : "btn_xianmeng_dadian_nomoreinfo");
    }

    void choose(std::optional<GuildActiveStageBaseInfo> fate) {
        current = std::move(fate);
        panel_info->takesTouches = panel_info->blocksTouches = current.has_value();
    }
    void OnClickStageShowInfo(const GuildActiveStageBaseInfo& baseInfo, const GuildActiveStageRankData& ranks) {
        if (!current) fadeIn(panel_info->object(), kFade);
        choose(baseInfo);
        text_stageName->set(ranks.fateName);
        img_difficulty->setPicture("img_xianmeng_qiangdian_lvname_" + std::to_string(kTypes + 1 - baseInfo.type));
        img_StageBoss->setPicture("img_guildActive_fateBg_" + std::to_string(baseInfo.bossImgID));
        UpdateRewardInfo(*root_stageReward, baseInfo.calculatedRewards);
        text_myRank->set(ranks.myGuild && ranks.myGuild->rank > 0 ? std::to_string(ranks.myGuild->rank) : "无");
        showTopGuilds(*root_rank, ranks.topThreeGuilds);
    }
    void HideInfo() {
        if (!current) return;
        choose({});
        AudioManager::PlayUISound("closePanelA");
        fadeTo(panel_info->object(), 0, kFade);
    }

    void OnClickStartAttack(const GuildActiveStageBaseInfo& fate) const {
        if (hunt().currentTickets <= 0) return showTips("围猎挑战次数不足");
        SceneController::enterBattle(fate.stageID, *this);
        game.curcopymapid = fate.stageID;  // it has no copy map: the stage stands for one
        game.fightData = FightData{fate.id, kInitLevel, fate.type == 1 ? kLongFight : kShortFight, formationIds(hunt().buffSummary)};
    }
};

const Registered<UI_GuildActiveMapController> mapEntry("UI_GuildActiveMapController");
const Registered<UI_GuildActiveAttackModel> pointEntry("UI_GuildActiveAttackModel");
const Registered<UI_GuildActiveAttack> panelEntry("UI_GuildActiveAttack");

}  // namespace
}  // namespace guild
