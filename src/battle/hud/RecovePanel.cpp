/*
 * Reads the saved battle in game.recoveing to fill the panel and to act on the player's answer.
 * Going on copies that record into the running game's state and loads the fight scene, which is
 * also how a won battle reaches its result. Giving up first tells what would be lost, then drops
 * the snapshot.
 */
#include "battle/hud/RecovePanel.h"
#include "battle/flow/FightCtrl.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "core/SceneController.h"
#include "core/pure/Texts.h"
#include "core/widgets/Dialogs.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/Snapshot.h"
#include "state/service/HeroChoice.h"
#include "state/service/StageRules.h"

static const Registered<RecovePanel> entry("RecovePanel");

// Everything the fight needs is put into game before the scene changes. The hero and the treasure
// come from the player's stored choice, not from the saved battle.
static void goOn() {
    const recoveFightStage& saved = game.recoveing;
    const int treasure = myPlayerPrefs::GetInt("selectSkillid");  // chosen for that battle, as is the hero
    game.curHero = SD::hero_Dic.at(chosenHero());
    // A stored id that the skill table doesn't know falls back to kFirstTreasure, as at() needs an
    // existing key.
    game.curSkill = SD::skillInfo_Dic.at(SD::skillInfo_Dic.has(treasure) ? treasure : kFirstTreasure);
    takeUpCounts();
    game.curBronMonsterNumber = saved.curBronMonsterNumber;
    game.selectStageID = saved.stageid;
    game.isInfiModel = saved.isInfiModel;
    game.isFightStop = false;
    game.team.clear();
    SceneController::GoToSceneByName("Main");
}

// Each gain ends with "、", so the last one is cut off by its length in bytes. With 120 copper and
// no stones on the endless road, the question names "铜钱 120" alone.
static std::string askToGiveUp() {
    constexpr float kFirstTile = 300;  // s: the fifth minute, from which on the endless tower pays tiles (InfiWinPanel::settle)
    const recoveFightStage& saved = game.recoveing;
    std::string gains;
    for (const auto& [name, count] : {std::pair{"铜钱", saved.getMoneyCount}, {"灵石", saved.getLinShiCount}, {"积分", saved.isInfiModel ? saved.InfiJifen : 0}})
        if (count > 0) gains += name + (" " + std::to_string(count)) + "、";
    if (saved.isInfiModel && saved.flyTimes >= kFirstTile) gains += "无尽瓦片、";
    if (saved.stageid != kEndlessRoad) gains += "体力 " + std::to_string(kBattleCost) + "、";
    if (gains.empty()) return "确定放弃这一战吗？";
    return "放弃这一战，便失去" + gains.substr(0, gains.size() - std::string_view("、").size()) + "。确定放弃吗？";
}

void RecovePanel::made() {
    btnCanel->onTap([this] {
        // The question may be answered after the panel is gone, so self is tested before it is
        // hidden; the snapshot is dropped in either case.
        const auto giveUp = [self = Ref(this)] {
            forgetSnapshot();
            if (self) self->object().activate(false);
        };
        if (game.recoveing.stageid < 1) return giveUp();  // opened without a battle: nothing is lost
        showConfimPanel(askToGiveUp(), giveUp);
    });
    btnOk->onTap([this] {
        object().activate(false);
        goOn();
    });
}

void RecovePanel::shown() {
    const recoveFightStage& saved = game.recoveing;
    const stage* row = saved.stageid > kLastStage ? SD::stage_Dic.find(saved.stageid) : nullptr;  // off the main road: by its name
    const std::string place = saved.isInfiModel ? "无尽塔" : row ? row->stageName : "关卡" + std::to_string(saved.stageid);
    const bool isWon = hasLostItsBoss();
    txtStageInfo->set(place + (isWon ? "   首领已除，战果待领" : "   战斗时间 " + Helper::getFromFenAndMiao(toInt(saved.flyTimes))));
    btnCanel->object().activate(!isWon);               // nobody throws a win away
    if (isWon) btnOk->label = "领取战果";
}
