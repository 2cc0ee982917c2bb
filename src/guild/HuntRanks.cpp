/*
 * Shows rankings on demand: the server is asked first, and a window opens only once there is data,
 * which goes to its `Init`. A row in the list of the guild's own fates leads on to that fate's
 * ranking through `OnClickGetStageRank`, which the map's panel calls as well. `showTopGuilds`
 * likewise fills the leading guilds for both. Damage travels as a string of digits and becomes a
 * number only to be shown or compared with zero.
 */
#include "guild/HuntScreens.h"
#include <span>

// The hunt's rankings: of the player's guild over all fates, and of one fate.

namespace guild {

constexpr int kListed = 3;             // guilds of a fate

// Digits that can't be read count as no damage.
static double damageOf(const std::string& digits) { return text::number(digits).value_or(0); }

// rank: empty for a guild that hasn't fought there.
static void showGuild(Object& row, const std::string& rank, const std::string& name, const std::string& damage) {
    partOf<Text>(row, "text_rank").set(rank);
    partOf<Text>(row, "text_guildName").set(name);
    // Without a rank the damage isn't looked at, so a caller may leave it empty.
    partOf<Text>(row, "text_totalDamage").set(rank.empty() ? "暂无排名" : GetTotalDamageInfo(damageOf(damage)));
}

void showTopGuilds(Object& root, const List<GuildActiveTopThreeInfo>& guilds) {
    // At most `kListed` rows: of five guilds the first three are shown, of two both. The order is
    // that of the list, and the rank is taken from the data, not from the position.
    fillList(root, "UI_GuildActiveGuildRankItem", std::span(guilds.data(), std::min(guilds.count(), kListed)), [](Object& row, const auto& one) {
        showGuild(row, std::to_string(one.rank), one.guildName, one.totalDamage);
    });
}

void OnClickGetStageRank(Component& asker, int stageId) {
    // `asker` is captured by reference, so it must still exist whenever `ask` is run. The id is
    // copied.
    const auto ask = [&asker, stageId](WebAction heard) { MyWebRequest::GetGuildActiveStageRankInfo(asker, own().GuildID, stageId, std::move(heard)); };
    ::askToShow(asker, ask, onData<GuildActiveStageRankData>([](const auto& ranks) { init(openScreen("UI_GuildActiveStageRankInfo"), ranks); }));
}

void OnClickTotalRankInfo(Component& asker) {
    askToShow(asker, MyWebRequest::GetGuildActiveMyGuildAllRankInfo, onData<GuildActiveMyGuildRankData>([](const auto& all) {
        init(openScreen("UI_GuildActiveTotalRankInfo"), all);
    }));
}

void UI_GuildActiveStageRankItem::Init(const GuildActiveMyGuildStageInfo& stageInfo) {
    text_stageName->set(stageInfo.fateName);
    img_stageHead->setPicture(fateHeadPicture(stageInfo.fateBossImgID));
    img_topRank->object().activate(stageInfo.rank == 1);
    // Only the id is kept for the tap, which comes after this call, when `stageInfo` may be gone.
    onTap([this, stageId = stageInfo.fateID] { OnClickGetStageRank(*this, stageId); });
}

namespace {

struct UI_GuildActiveTotalRankInfo : GuildScreen<> {
    Ref<Object> root_stageItem, null_tip;
    FIELDS(root_stageItem, null_tip)
    static void messages(auto&& on) { on("Init", &UI_GuildActiveTotalRankInfo::Init); }

    void Init(GuildActiveMyGuildRankData data) {
        // Without any fates the tip stands in for the empty list.
        null_tip->activate(data.fateDamages.empty());
        fillList<UI_GuildActiveStageRankItem>(*root_stageItem, "UI_GuildActiveStageItem", data.fateDamages, std::mem_fn(&UI_GuildActiveStageRankItem::Init));
    }
};

struct UI_GuildActiveStageRankInfo : GuildScreen<> {
    Ref<ListView> root_memberRank;
    Ref<Object> root_guildRank, myGuildRank;
    Ref<Text> text_stageName;
    FIELDS(root_memberRank, root_guildRank, myGuildRank, text_stageName)
    static void messages(auto&& on) { on("Init", &UI_GuildActiveStageRankInfo::Init); }

    void Init(GuildActiveStageRankData data) {
        // When the answer has nothing on the player's guild, a default value takes its place, so
        // the lines below need no check of their own.
        const GuildActiveMyRankData mine = data.myGuild.value_or(GuildActiveMyRankData{});
        text_stageName->set(data.fateName);
        InitMemberRankInfo(mine.members);
        showTopGuilds(*root_guildRank, data.topThreeGuilds);
        // Rank 0 gives the row without a ranking, 2 gives "2", and 7 gives "3+", as it lies beyond
        // the guilds listed above.
        if (mine.rank < 1) showGuild(*myGuildRank, "", "", "");
        else showGuild(*myGuildRank, mine.rank > kListed ? "3+" : std::to_string(mine.rank), mine.guildName, mine.totalDamage);
    }
    // Takes its own copy of the list, because it removes the members without damage before filling
    // the rows. An unreadable damage counts as 0 and removes the member, too.
    void InitMemberRankInfo(List<GuildActiveMyMemberData> members) {
        std::erase_if(members, [](const GuildActiveMyMemberData& one) { return damageOf(one.maxDamage) == 0; });
        root_memberRank->fill<Object>(members, [](Object& row, const GuildActiveMyMemberData& one) {
            partOf<Text>(row, "text_memberName").set(one.userName);
            partOf<Text>(row, "text_damage").set(GetTotalDamageInfo(damageOf(one.maxDamage)));
        });
    }
};

const Registered<UI_GuildActiveStageRankItem> itemEntry("UI_GuildActiveStageRankItem");
const Registered<UI_GuildActiveTotalRankInfo> totalEntry("UI_GuildActiveTotalRankInfo");
const Registered<UI_GuildActiveStageRankInfo> stageEntry("UI_GuildActiveStageRankInfo");

}  // namespace
}  // namespace guild
