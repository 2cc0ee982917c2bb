#include "config/Daily.h"
#include "config/Heroes.h"
#include "engine/object/Scene.h"
#include "hub/YinDao.h"
#include "player/check/Walk.h"
#include "player/journey/Hands.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "state/Saves.h"
#include "state/service/StageRules.h"
#include <ranges>

// The walk over the guide's tasks: a player who taps what the hand points at does each, and gets its reward.

namespace {

using namespace journey;

// A player who has done all tasks before this one, and has spent what they paid.
void stand(int task) {
    Player::run("new");
    Player::run("upload");             // else he would be told of the cloud save of the player before him
    myPlayerPrefs::SetInt("new9999", task > 1);        // the first task is the opening fight: 1, once it is behind him
    for (const auto& [id, row] : SD::yindao_Dic) {
        if (id >= task) continue;
        if (row.type == Asks::Stage && row.value != kFirstBattle) game.curStageID = std::max(game.curStageID, row.value + 1);
        if (row.type == Asks::Star) game.dicGongFa[row.value] = 1;
        if (row.type == Asks::Realm) game.lv = std::max(game.lv, row.value);
        if (row.type == Asks::Sect) game.zongMenData.zmid = row.value;
    }
    game.danyaoSys.curYinDaoId = task;
    Player::run("home");
}

// Wins the battle. Cultivation gathers in the time that one takes: enough for the next breakthrough.
void win() {
    Player::run("end won");
    Player::waitReal(3);
    goHome();
    game.gas += SD::break_Dic.at(game.lv).exp;
}

// What the hand points at. told: the taps so far, for a failure.
Control& nextTap(const std::string& told) {
    Control* next = handsTarget();
    if (Scene::name() != "Stage") goHome(), next = handsTarget();              // the cave has a guide of its own
    if (!next && tap("HeroPanel taskGuide/btn")) next = handsTarget();         // no newcomer any more: the hand comes once he asks for it
    if (!next) throw Failure("the hand points at nothing after" + told);
    return *next;
}

// The player has asked the smiths' sect, which takes nobody in without a token, and its page is still open.
void askTheSmiths() {
    Player::run("open joinZMPanel");
    tap("joinZMPanel listContent/cell" + std::to_string(sect::kSmiths));
    Player::waitReal(0.5);
    tap("joinZMPanel btnAsk");
    Player::waitReal(0.5);
    tap("joinZMPanel btnSkip");
}

// Taps something in the window in front that the hand doesn't mean: one of a few tabs, rows and stars, each once. False: all were seen.
bool looksAside(List<std::string>& seen) {
    Control* window = frontWindow();
    if (!window) return false;
    for (const char* name : {"tab2", "tab4", "listContent/cell2", "cells/cell2", "star2"}) {
        Control* aside = frontmost([name](Control& control) { return isNamed(control.object(), name) && canBePressed(control); }, &window->object());
        if (!aside || seen.contains(aside->object().path())) continue;
        seen.add(aside->object().path());
        return tap(aside);
    }
    return false;
}

void tryTask(const std::string& id) {
    constexpr int kMostTaps = 80;
    const int task = number(id);
    stand(task);
    game.tili = 0;
    if (SD::yindao_Dic.at(task).type == Asks::Sect) askTheSmiths();
    std::string told;
    List<std::string> seen;
    for (int taps = 0; game.danyaoSys.curYinDaoId == task; ++taps) {
        if (looksAside(seen)) {
            told += " (" + seen.back() + ")";
            continue;
        }
        Control& next = nextTap(told);
        told += " " + next.object().name();
        if (taps > kMostTaps) throw Failure("the hand leads on and on:" + told);
        if (game.tili < kBattleCost && (isNamed(next.object(), "selectStagePanel btnAttack") || isNamed(next.object(), "HeroPanel btnInfi"))) {
            game.tili = 20;            // the hand has led him to all that he can do without a battle
            continue;
        }
        if (isNamed(next.object(), "breakPanel btnA")) Player::run("hold breakPanel/btnA 4");
        else tap(&next);
        if (Scene::name() != "Stage" || game.fightCtrl) battleBegins() ? win() : goHome();
    }
}

Ids allTasks() { return idsOf(SD::yindao_Dic.keys()); }

// ---- In a sect: all steps of its guide can be done on the first day, whatever the player buys once the library is open -----

// id: "SECT:KIND", the kind of goods (sect::Offer) on which he spends all his points.
void trySect(const std::string& id) {
    constexpr int kTask = 13, kLibraryStep = 3, kMostTaps = 120;  // the task of home's guide after those that lead into a sect
    const int sect = number(id.substr(0, id.find(':'))), kind = number(id.substr(id.find(':') + 1));
    stand(kTask);
    game.zongMenData.zmid = 0;
    if (const std::string refusal = sect::join(sect); !refusal.empty()) throw Failure(refusal);
    Player::run("open ZMPanel");
    std::string told;
    bool bought = false;
    for (int taps = 0; sect::guide::step() != sect::guide::kDone; ++taps) {
        if (!bought && sect::guide::step() == kLibraryStep) {
            bought = true;
            for (const sect::Offer& offer : sect::libraryOffers(sect, kind))
                while (sect::takeOffer(sect, offer).empty()) {}  // until it is refused
        }
        if (taps == kMostTaps) throw Failure("the hand leads on and on:" + told);
        Control& next = nextTap(told);
        told += " " + next.object().name();
        tap(&next);
    }
}

Ids allSects() {
    Ids ids;
    for (const int sect : std::views::iota(1, sect::kSmiths + 1))
        for (const int kind : {sect::Offer::ShenTong, sect::Offer::XinFa, sect::Offer::Goods}) ids.add(std::to_string(sect) + ":" + std::to_string(kind));
    return ids;
}

const Walks walks{{"guide", allTasks, tryTask}, {"sect", allSects, trySect}};

}  // namespace
