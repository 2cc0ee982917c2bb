#pragma once
#include "core/widgets/InReach.h"
#include "core/widgets/Lists.h"

// How the player of a journey works the screens: he presses only what a finger can reach, and goes on when something isn't there.
// Names of controls and lists are as in core/widgets/InReach.h.
namespace journey {

struct Purse { int copper = 0, stones = 0; };
Purse countEarnings();                                 // since the first call: each rise of what he has, from tap to tap, whatever he has spent

bool tap(Control* control);                            // and waits until a screen has come in. False: null
bool tap(std::string_view name);                       // false: it is not in reach
// Taps one after the other; "NAME*" as often as it is in reach, or not at all. False: another one was not in reach, and the rest is
// left.
bool follow(const List<std::string_view>& names);
bool trade(std::string_view name);                     // a tap; true when it changed what he owns. Its receipt is read
void tradeAll(std::string_view name, int most = 30);   // the same up to so many times, as long as it changes something
void claimAll(std::string_view list, std::string_view button, int most = 30);  // taps that button wherever a cell of the list offers it

ListView* listAt(std::string_view name);
Object* cellOf(std::string_view list, int index);      // from 0; scrolls it into sight. Null: there is none
Object* findCell(std::string_view list, const std::function<bool(Object&)>& wanted);  // the first
bool tapIn(Object* cell, std::string_view button = {});  // the cell itself when no button is named

Control* handsTarget();                                // what the guide's hand points at; null: nothing for a while
void readReceipts();                                   // goods, great moments and talks that stand open
void goHome();                                         // by the ways back. Throws where there is none
bool visit(std::string_view button);                   // goes home, then taps that button of the home screen
bool battleBegins();                                   // after a tap that may lead into one: waits a while for it
bool revive();                                         // taps the advert that revives, in the window of a loss; false: there is none
// Fights for so many s at most, and again after each revival, then goes home. True: won.
bool fightItOut(bool revives = false, double longest = 600);

}  // namespace journey
