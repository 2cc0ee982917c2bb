#pragma once
#include "guild/Formations.h"
#include "guild/GuildScreens.h"

// What the screens of the hunt share. A stage of the hunt is a "fate".

namespace guild {

GuildActiveNetData& hunt();                            // the round, as the server last told it

// These fill the list `root`, in place of what it held.
void showSlots(Object& root, bool forSale);            // the guild's formations; forSale: with the price of the next slot to open
void UpdateRewardInfo(Object& root, const std::string& rewards);  // "item:count,item:count"
void showTopGuilds(Object& root, const List<GuildActiveTopThreeInfo>& guilds);

// These ask the server, and open a ranking.
void OnClickGetStageRank(Component& asker, int stageId);  // of one fate, by its id: the guilds, and the members of the player's own
void OnClickTotalRankInfo(Component& asker);           // the fates on which the player's guild has fought

// A fate in a list; a tap opens its ranking.
struct UI_GuildActiveStageRankItem : Button {
    Ref<Image> img_stageHead, img_topRank;
    Ref<Text> text_stageName;
    FIELDS_AFTER(Button, img_stageHead, img_topRank, text_stageName)

    void Init(const GuildActiveMyGuildStageInfo& stageInfo);
};

}  // namespace guild
