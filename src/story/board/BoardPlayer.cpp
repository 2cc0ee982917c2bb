/*
 * Answers the board's questions about the player from the running game, and applies to him what a
 * story brings: goods, counts, the saved chapter and the next battle.
 */
#include "story/board/BoardPlayer.h"
#include "battle/hero/ShenTongCtrl.h"
#include "config/Stages.h"
#include "core/pure/Packed.h"
#include "state/Counters.h"
#include "state/Player.h"
#include "state/service/Rewards.h"
#include "story/StoryFight.h"
#include "story/board/Model.h"

int BoardPlayer::playerLevel() const { return game.lv; }
int BoardPlayer::artLevel(int art) const { return ShenTongCtrl::getEquipXinfaLv(art); }
bool BoardPlayer::hasGot(int key) const { return getTotalDoNum(game, key) >= 1; }
void BoardPlayer::countGot(int key) { addPerDayDoData(game, key, 1); }  // the day's count and the lifelong one
void BoardPlayer::grant(const std::string& goods) { bringHome(Helper::AnalyzeReward(goods)); }
void BoardPlayer::save(const Shared<chapterData>& chapter) { saveChapterData(game, Model::mapId, chapter); }

// The stage comes from the copymap row. The jump is kept whole in `battleDesc`, in the form that
// Controller::resumeAfterBattle splits to find the line after a win or a loss.
void BoardPlayer::prepareBattle(int copyId, const std::string& expression) {
    prepareStoryFight(copyId, SD::copymap_Dic.at(copyId).stage);
    game.battleDesc = expression;
}
