#pragma once
#include "state/service/FirstBattle.h"

struct yindao;

// What leads a new player on: one task after the other, and a word when a battle has opened something.

struct Asks {                          // what a task wants done: its column `type`
    enum { Stage = 29, Star, Item, Realm, Sect, Cave };
};

bool isNewcomer(const GameRuning& game);               // on the first page of the road
bool checkYinDaoTask(const GameRuning& game, const yindao& task);  // whether it is done

// Ways, as in Lead, to a battle: on the road, and on the endless one, which costs no stamina.
constexpr std::string_view kRoad = "HeroPanel btnAttack,selectStagePanel btnAttack";
constexpr std::string_view kLongRoad = "HeroPanel btnInfi,ConfimPanel btnOK";

// Where a player should tap next.
struct Lead {
    std::string_view way;              // controls as "SCREEN CONTROL": the last in reach comes next (core/widgets/InReach.h); empty: the guide is over
    std::string_view first = {};       // words for what comes first, when that isn't the task that the guide names
    List<int> herbs = {};              // items, when he is to fight for the herbs of a pill
};
int stageWith(const List<int>& herbs);                 // the last open stage of the road that drops any of them; 0: none
std::string herbsAt(int stage, const List<int>& herbs);  // in words: which of them that stage drops, else stageWith(herbs)
Lead leadOf(const yindao& task);                       // to where it is done, or to what brings what it lacks
// From the task that the guide is at, or once it is done to its reward. `helps`: a newcomer goes first to what makes him stronger,
// others are left alone.
Lead nextLead(bool helps = true);

struct JustOpened {                    // names of up to two buttons of the home screen or inner doors; empty: nothing
    std::string_view first, second;
};
JustOpened openedBy(const GameRuning& game, int selectStageId);  // game.selectStageID after that battle
