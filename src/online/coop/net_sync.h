#pragma once
#include "online/coop/GameModels.h"

// What keeps the two devices of a co-op battle together. What is missing in the battle, or the battle itself, stays untouched.
namespace net_sync {

bool enterBattle(const GameModels::BossInfo& boss, bool comesBack = false);  // the current room's; false: the game lacks its stage
// Who drops out of a battle, or whose game is killed in one, keeps his seat for two minutes: the lobby takes him back.
bool keepsSeat();
std::string lostSeat();                                // why he can't go back to his last battle, told once; empty: he had none
void openBattle(int stage, int copyMap);               // opens the scene, and leaves the team as it is

// ---- From the room server
void deal_network_sync(const sync_data& sync);
void deal_bossHP_sync(const GameModels::DamageData& data);
void deal_BattleEnded();

// ---- From the team-boss server, which says itself when the fallen come back
void deal_team_sync(const sync_data& sync);
void deal_bossHP_sync(double bossHP, int livesLeft);
void startRelive(const std::string& uid, int seconds, int maxHP);

}  // namespace net_sync
