#pragma once
#include "guild/Formations.h"
#include "guild/GuildScreens.h"

// What the screens of the hunt share. A stage of the hunt is a "fate".

namespace guild {

GuildActiveNetData& hunt();                            // as the server last told it

void showSlots(Object& root, bool forSale);            // the guild's formations; forSale: with the next slot's price
void UpdateRewardInfo(Object& root, const std::string& rewards);
void showTopGuilds(Object& root, const List<GuildActiveTopThreeInfo>& guilds);

void OnClickGetStageRank(Component& asker, int stageId);  // these two ask, and open a ranking
void OnClickTotalRankInfo(Component& asker);

// A fate in a ranking; a tap opens its own.
struct UI_GuildActiveStageRankItem : Button {
    Ref<Image> img_stageHead, img_topRank;
    Ref<Text> text_stageName;
    FIELDS_AFTER(Button, img_stageHead, img_topRank, text_stageName)

    void Init(const GuildActiveMyGuildStageInfo& stageInfo);
};

}  // namespace guild
