#pragma once
#include <string>

// A text of a table takes its figures from the values that the rules read:
//   {value}             of its own row
//   {make.effect}       of the row with the same id in that table
//   {make.effect@item}  of the row there that its column `item` names
//   {entries#2}         the second number of a packed value
//   {gives:OrbChance}   the number that follows this name in a packed value
//   {ContinueTime/1000} divided
void fillInFigures();  // in all tables, once all are read; braces that name no value stay
