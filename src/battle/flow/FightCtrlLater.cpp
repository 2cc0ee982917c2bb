/*
 * Answers the calls of the room dungeon without playing it. Most entry points only log one error
 * through missing. Starting the dungeon or ending it goes through leave, which also clears the
 * battle and loads the scene "Stage"; the hero's death takes the same way by calling onEndZldg.
 */
#include "battle/companions/NpcStatus.h"
#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "engine/base/Log.h"
#include "hub/SceneController.h"
#include "state/Counters.h"
#include "state/Saves.h"

// What belongs to modes that are not built yet. A player who gets there all the same is brought back to the mountain.

static void missing(const char* what) { Log::once(Log::Level::Error, std::string(what) + " is not built yet"); }

static void leave(FightCtrl& fight, const char* what) {
    // Log::once keeps repeated calls from filling the log.
    missing(what);
    fight.clearOnFightEnd();
    SceneController::GoToSceneByName("Stage");
}

// ---- Room dungeon
void FightCtrl::startRooms() { leave(*this, "the room dungeon"); }
void FightCtrl::checkRoom() {}
void FightCtrl::enterZldg(const zldg_stage&, const Shared<npcInfo>&, int, int) { missing("the room dungeon"); }
void FightCtrl::dealZLDGNpcTalk(int) { missing("the room dungeon"); }
void FightCtrl::dealZLDGNpcTalk1400(int) { missing("the room dungeon"); }
void FightCtrl::onNPCDieInZLDG(NpcStatus&) { missing("the room dungeon"); }
void FightCtrl::onCharDieInZLDG() { onEndZldg(false); }
void FightCtrl::onBossDieInZlDG(monsterStatus&) { missing("the room dungeon"); }
void FightCtrl::dropNpc(NpcStatus&) { missing("the room dungeon"); }
// Null means that there is no reward, so a caller has to check before reading it.
const zldg_reward* FightCtrl::getZLDGReward(int) const { return nullptr; }
void FightCtrl::onEndZldg(bool) { leave(*this, "the room dungeon"); }
