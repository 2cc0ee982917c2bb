#pragma once
#include "state/records/Shared.h"
#include <functional>
#include <string>

class Object;
struct npcInfo;

// What every feature may show, from anywhere. Where the open scene has no such panel the call does nothing but log.

void showTips(std::string tips);                       // a line that rises and goes; the next one takes its place
void showTipsUntilRead(const std::string& tips);       // later tips stand below it until it has been read; one with the same first line takes its place
void showSuccess(std::string tips);                    // showTips() with the sound of growth
float secondsToRead(int letters, float least);         // how long a tip stays: long enough also for who fights meanwhile
bool showGetItem(const std::string& awards);           // "item:count,..."; shows only, grants nothing. False: no panel
void showItmTips(int itemid, int num);                 // num: told in the cave alone
void ShowEquip(int equipId);
void ShowForamtion(int formationId);                   // a guild formation
void showFaBaoTips(int id);                            // a perk of the battle
void showConfimPanel(std::string str, std::function<void()> ac);  // yes runs the action
void showMessage(std::string str, std::function<void()> ac = {});
void showADLoading();                                  // covers the screen, asking for patience
void hideADLoading();

// ---- Dialogues. They open below root, or on the scene's canvas when that is null, and pause the game.
using TalkAction = std::function<void()>;
// `ac` runs at its end, `cancelled` in place of that when it breaks off because the player can't pay. npc: whom he talks to.
// eventid: row of eventTable_dic; below 1 `ac` runs at once. startStoryId: the first step, a row of the story table.
// isInPool: the panel comes from a pool. bskip: the player may skip the talk.
void showJuQing(int eventid, Object* root, TalkAction ac = {}, Shared<npcInfo> npc = {}, bool isInPool = true, TalkAction cancelled = {});
void showNpcEvent(Shared<npcInfo> npc, int startStoryId, Object* root, TalkAction ac = {}, bool bskip = false, TalkAction cancelled = {});

struct NpcInfoWanted {                                 // what the disciple's screen gets as its message "Init"
    Shared<npcInfo> npc;
    Object* root;
};
void showNpcInfo(Shared<npcInfo> npc, Object* root, float scale = 1);

// ---- Bundles on demand: the action runs once the bundle is there, at once when it is; never when there is none.
void loadJuQingAB(TalkAction ac);                      // dialogues
void loadStoryAB(TalkAction ac);                       // story board
void loadFuFaAB(TalkAction ac);                        // talismans
void loadSelectHeroAB(TalkAction callback = {});       // hero screen and panels; loads them anew each time

// ---- Things made ahead
void startPreLoadMap();                                // of the stage the player has reached
void createFightNumPool();
void createItemDropPool();
