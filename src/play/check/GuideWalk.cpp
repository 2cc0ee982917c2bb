#include "config/Daily.h"
#include "config/Heroes.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "hub/YinDao.h"
#include "play/OpenBattle.h"
#include "play/check/Walk.h"
#include "play/journey/Hands.h"
#include "state/Saves.h"

// The guide: who taps nothing but what the hand points at does each of its tasks, and takes the reward.

namespace {

using namespace journey;

// A player who has done all tasks before this one, and has spent what they paid.
void stand(int task) {
    enum { Stage = 29, Star, Item, Realm, Sect };
    Player::run("new");
    myPlayerPrefs::SetInt("new9999", task > 1);
    for (const auto& [id, row] : SD::yindao_Dic) {
        if (id >= task) continue;
        if (row.type == Stage && row.value < 100) game.curStageID = std::max(game.curStageID, row.value + 1);
        if (row.type == Star) game.dicGongFa[row.value] = 1;
        if (row.type == Realm) game.lv = std::max(game.lv, row.value);
        if (row.type == Sect) game.zongMenData.zmid = row.value;
    }
    game.danyaoSys.curYinDaoId = task;
    Player::run("home");
}

// What a battle brings: the win, and the time in which cultivation gathers.
void win() {
    Player::run("end won");
    Player::waitReal(3);
    goHome();
    game.gas += SD::break_Dic.at(game.lv).exp;
    game.tili = 20;
}

Control& nextTap(const std::string& told) {
    Control* next = handsTarget();
    if (Scene::name() != "Stage") goHome(), next = handsTarget();              // the cave has a guide of its own
    if (!next && tap("HeroPanel taskGuide/btn")) next = handsTarget();         // no newcomer any more: he asks for the way
    if (!next) throw Failure("the hand points at nothing after" + told);
    return *next;
}

void tryTask(const std::string& id) {
    constexpr int kMostTaps = 80;
    const int task = number(id);
    stand(task);
    std::string told;
    for (int taps = 0; game.danyaoSys.curYinDaoId == task; ++taps) {
        Control& next = nextTap(told);
        told += " " + next.object().name();
        if (taps > kMostTaps) throw Failure("the hand leads on and on:" + told);
        tap(&next);
        if (Scene::name() != "Stage" || game.fightCtrl) battleBegins() ? win() : goHome();
    }
}

Ids allTasks() { return idsOf(SD::yindao_Dic.keys()); }

const Walks walks{{"guide", allTasks, tryTask}};

}  // namespace
