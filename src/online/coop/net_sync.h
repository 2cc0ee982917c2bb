#pragma once
#include "online/coop/GameModels.h"

// What keeps the two devices of a co-op battle together. The deal_... functions and startRelive apply what a server told to the
// running battle. They do nothing when there is none, and pass over a boss or player that it lacks.
namespace net_sync {

// Begins the battle of the player's room, or takes him back to it. False: the game lacks the boss's stage, and he leaves the room.
bool enterBattle(const GameModels::BossInfo& boss, bool comesBack = false);
// Who drops out of a battle, or whose game is killed in one, keeps his seat for two minutes: the lobby takes him back.
bool keepsSeat();                                      // the player has such a seat now
std::string lostSeat();                                // why he can't go back to his last battle, told once; empty: he had none
void openBattle(int stage, int copyMap);               // only opens the scene; game.team is set before

// ---- From the room server
void deal_network_sync(const sync_data& sync);
void deal_bossHP_sync(const GameModels::DamageData& data);
void deal_BattleEnded();                               // the boss is dead: the battle is won

// ---- From the team-boss server, which says itself when the fallen come back
void deal_team_sync(const sync_data& sync);
void deal_bossHP_sync(double bossHP, int livesLeft);   // without hit points and lives the boss is dead, and the battle won
void startRelive(const std::string& uid, int seconds, int maxHP);

}  // namespace net_sync
