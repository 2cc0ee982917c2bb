#include "hub/YinDao.h"
#include "config/Daily.h"
#include "config/Stages.h"
#include "hub/StageRules.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"

bool foughtFirstBattle(const GameRuning& game) { return game.curStageID > 1 || myPlayerPrefs::GetInt("new9999") >= 1; }

bool isNewcomer(const GameRuning& game) { return !isCleared(game, kPageStages); }

bool checkYinDaoTask(const GameRuning& game, const yindao& task) {
    enum { Stage = 29, Star, Item, Realm, Sect, Cave };
    constexpr int kFirstBattle = 9999;
    switch (task.type) {
        case Stage: return task.value == kFirstBattle ? foughtFirstBattle(game) : game.curStageID > task.value;
        case Star: return game.dicGongFa.has(task.value);
        case Item: return CaiLiaoCtrl::getCaiLiaoNum(task.value) > 0;
        case Realm: return game.lv >= task.value;
        case Sect: return game.zongMenData.zmid > 0;
        case Cave: return FileDataStorageHelper::isExist(PlayerData::saveString);
        default: return false;
    }
}

JustOpened openedBy(const GameRuning& game, int selectStageId) {
    struct Step {
        int played, reached;           // a win moves both on to the next stage
        JustOpened opened;
    };
    constexpr int kPrologue = 9998;
    static constexpr Step kSteps[] = {
        {3, 3, {"btn_home_shenbing", {}}},
        {4, 4, {"btn_home_tansuo", "btn_home_fangshi"}},
        {11, 11, {"btn_home_zongmen", {}}},
        {20, 20, {"btn_home_story", "btn_home_yaoshoutiaozhan"}},
        {kPrologue, 2, {"btn_home_guanxing", "btn_home_zhuangbei"}},
    };
    const stage* row = SD::stage_Dic.find(selectStageId);
    if (!row) return {};
    for (const Step& step : kSteps)
        if (step.played == selectStageId && step.reached == game.curStageID) return step.opened;
    return row->type == 3 && selectStageId != kPrologue ? JustOpened{"btn_home_liandan", {}} : JustOpened{};  // after the first battle
}
