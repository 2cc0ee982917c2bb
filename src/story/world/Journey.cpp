/*
 * Keeps the story's state on the world map: which places have something to tell, which battles
 * still owe a talk, which nodes of the tree are lit and which presents were taken. Answers are
 * worked out anew from the config tables and the saved dictionaries in `game`, with nothing cached
 * here. Functions that change the state mostly save it themselves, but noteVictory leaves that to
 * its caller. A due talk passes from noteVictory to storyAfterVictory, and victoryTold ends it.
 */
#include "story/world/Journey.h"
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "core/widgets/storyCtrl.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include "story/StoryFight.h"

static constexpr int kRoot = 1;        // the first node, always lit

static bool anyComplete(const List<int>& stories) { return std::ranges::any_of(stories, storyCtrl::hasCompleteStory); }

// "3-12" gives {3, 12}. Both halves are read unconditionally, so a text without the dash must not
// get here.
TileMap::Cell cellOf(const std::string& xy) {
    const List<std::string> parts = text::split(xy, '-');
    return {Helper::wholeOf(parts[0]), Helper::wholeOf(parts[1])};
}

void keepHeroCell(TileMap::Cell cell) {
    game.huanjingdata.storyHeroX = cell.x;
    game.huanjingdata.storyHeroY = cell.y;
    saveHuanJingData();
}

PendingStory pendingAt(int resourceId) {
    const storyResource& place = SD::storyResource_Dic.at(resourceId);
    const int story = storyCtrl::gotoStoryId(resourceId);
    return story < 1 ? PendingStory{} : PendingStory{story, place.taskLevel(story), place.taskTitle(story)};
}

List<int> signpostsOf(int resourceId) {
    const storySonMap* inside = SD::storySonMap_Dic.find(resourceId);
    return inside && SD::storyResource_Dic.at(resourceId).isentermap == 1 ? Helper::getSplitArray(inside->pai) : List<int>{};
}

// The place's own story has precedence. Once one is found the condition stays false, so later
// signposts can't replace it.
PendingStory pendingWithin(int resourceId) {
    PendingStory pending = pendingAt(resourceId);
    for (const int id : signpostsOf(resourceId))
        if (pending.story == 0) pending = pendingAt(id);
    return pending;
}

std::string getPaiZiResourcePng(const storyResource& place) {
    const paiZiResrource* change = SD::paiZiResrource_Dic.find(place.id);
    return change && anyComplete(change->storyids) ? change->ChangePicture : place.png;
}

bool isRevealed(int resourceId) {
    for (const auto& [id, road] : SD::mapRoadPoint_Dic)
        if (road.StoryResrouceIDs.contains(resourceId) && storyCtrl::hasCompleteStory(road.storyid)) return true;
    return false;
}

// A story lifts the fog that is there at first, and brings the one that isn't.
bool isFogShown(const mapFog& fog) { return anyComplete(fog.storyIds) != (fog.defaultShow == 1); }

bool prepareFightOfTalk() {
    const story* last = SD::story_dic.find(game.curSelectTalkId);
    if (!last || last->fight != 1 || last->fightStage < 1) return false;
    prepareStoryFight(kWorldMapFight, last->fightStage);
    return true;
}

// Values of juqingCopyMapGotDic, which holds the fights won by their avoidId: whether the talk after one has been told.
static constexpr int kTold = 1, kToBeTold = 2;

// `first` must be read before the entry is set. A later win over the same foe sets the entry
// again, so its talk falls due again too.
bool noteVictory(int stageId) {
    const stage& fought = SD::stage_Dic.at(stageId);
    auto& won = game.danyaoSys.juqingCopyMapGotDic;
    const bool first = !won.has(fought.avoidId);
    won.set(fought.avoidId, fought.successStory > 0 ? kToBeTold : kTold);
    return first;
}

// A fight without an entry reads as kTold, so stages that were never won owe nothing. With several
// talks due, the order of the stage table decides.
int storyAfterVictory() {
    for (const auto& [id, fought] : SD::stage_Dic)
        if (fought.successStory > 0 && game.danyaoSys.juqingCopyMapGotDic.get(fought.avoidId, kTold) == kToBeTold) return fought.successStory;
    return 0;
}

void victoryTold() {
    for (const int fight : game.danyaoSys.juqingCopyMapGotDic.keys()) game.danyaoSys.juqingCopyMapGotDic.set(fight, kTold);
    SaveDanYaoSystem();
}

bool hasFinsh(int storyPoint) { return storyPoint == kRoot || game.danyaoSys.curLightPaiZiDic.has(storyPoint); }
int litPoints() { return game.danyaoSys.curLightPaiZiDic.count(); }

// Deleting comes before inserting: a story that is in both lists has to survive, and the other
// order would remove it again.
void rewindTo(const StoryPoint& node) {
    for (const int id : Helper::getSplitArray(SD::storyPoint_Dic.at(kRoot).savestoryids)) storyCtrl::deleteStory(id);
    for (const int id : Helper::getSplitArray(node.gobackto)) storyCtrl::insertStory(id);
    if (node.id != kRoot)              // a return to the beginning lists nothing
        for (const int id : game.danyaoSys.storyCompleteDic.keys()) Log::debug("数据库字段:" + std::to_string(id));
    game.danyaoSys.lastHuiSuPaiZiId = node.id;
    keepHeroCell(cellOf(SD::storyResource_Dic.at(node.gotoresource).xy));
    SaveDanYaoSystem();
}

// Presents already taken stay noted in juqingRewardGotDic, so they can't be claimed a second time
// after the nodes are lit again.
void clearStories() {
    game.danyaoSys.storyCompleteDic.clear();
    game.danyaoSys.curLightPaiZiDic.emplace().set(kRoot, 1);
    keepHeroCell({});                  // back to the start: the fog closes over all else
    SaveDanYaoSystem();
}

// A refusal changes nothing and leaves `came` as it was. The tiles are added apart from the row's
// goods, so `came` doesn't mention them, and the panel has to put them in.
StoryClaim claimStoryReward(int id, std::string& came) {
    constexpr int kPainter = 8, kTile = 6, kTilesInstead = 40;  // a hero, an item and its count; storyRewardUI tells both, too
    const juqingreward& row = SD::juqingreward_Dic.at(id);
    if (game.danyaoSys.juqingRewardGotDic.has(id)) return StoryClaim::Taken;
    if (litPoints() < row.value) return StoryClaim::TooEarly;
    const bool bringsHero = row.reward.find(kPainterLetter) != std::string::npos;
    // Decided before addUnLockHero runs, since afterwards the painter would count as one he
    // already had.
    const StoryClaim claim = !bringsHero ? StoryClaim::Goods : isHerounLock(game, kPainter) ? StoryClaim::TilesForHero : StoryClaim::Hero;
    game.danyaoSys.juqingRewardGotDic.set(id, 1);
    if (claim == StoryClaim::Hero) addUnLockHero(game, kPainter);  // the panel announces him
    if (claim == StoryClaim::TilesForHero) addItem(kTile, kTilesInstead, false);
    came = provideRewards(row.reward);
    return claim;
}
