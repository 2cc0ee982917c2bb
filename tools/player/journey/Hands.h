#pragma once
#include "core/widgets/InReach.h"
#include "core/widgets/Lists.h"

// How the player of a journey works the screens: he presses what a finger can reach, and takes no for an answer.
namespace journey {

struct Purse { int copper = 0, stones = 0; };
Purse countEarnings();                                 // since the game was started: each rise of what he has, from tap to tap

bool tap(Control* control);
bool tap(std::string_view name);                       // false: it is not in reach
bool follow(const List<std::string_view>& names);  // taps one after the other, as far as they are in reach; "NAME*": as often as it is
bool trade(std::string_view name);                     // a tap; true when it changed what he owns. Its receipt is read
void tradeAll(std::string_view name, int most = 30);   // again and again, as long as it does
void claimAll(std::string_view list, std::string_view button, int most = 30);  // that button in each cell of the list

ListView* listAt(std::string_view name);
Object* cellOf(std::string_view list, int index);      // scrolls it into sight
Object* findCell(std::string_view list, const std::function<bool(Object&)>& wanted);
bool tapIn(Object* cell, std::string_view button = {});  // the cell itself when no button is named

Control* handsTarget();                                // what the guide's hand points at; null: nothing for a while
void readReceipts();                                   // goods, great moments and talks that stand open
void goHome();                                         // by the ways back. Throws where there is none
bool visit(std::string_view button);                   // home, then that button of the home screen
bool battleBegins();                                   // after a tap that may lead into one
bool revive();                                         // taps the advert that revives, in the window of a loss
bool fightItOut(bool revives = false, double longest = 600);  // for so many s, then goes home. True: won

}  // namespace journey
