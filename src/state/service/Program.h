#pragma once
#include <string>

// What each program that runs the whole game does first and last, while the engine is open.
void openGame(const std::string& assets, const std::string& saves);  // throws Store::InUse while another copy has the saves
void closeGame();                      // closes the engine, too; throws when the last progress could not be saved
