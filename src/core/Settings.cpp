/*
 * Fills the global settings from a file and then from the environment, so the latter wins where
 * both name a field.
 */
#include "core/Settings.h"
#include "config/C.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include <cstdlib>
#include <fstream>
#include <sstream>

static void read(const std::string& json, const std::string& where) {
    try {
        const JsonText text = JsonText::parse(json, where);
        // Reading goes into a copy. A Failure in either reader skips the assignment at the end, so
        // settings stays whole.
        Settings changed = settings;
        record::read(text.root(), changed);
        C::readSettings(json, where);
        settings = std::move(changed);
    } catch (const Failure& error) {
        Log::error(where + " is left out: " + error.what());
    }
}

void readSettings(const std::string& folder) {
    settings.folder = folder;
    const std::string path = folder + "/settings.json";
    if (std::ifstream file(path); file) {
        std::stringstream text;
        text << file.rdbuf();
        read(text.str(), path);
    }
    if (const char* text = std::getenv("GAME_SETTINGS")) read(text, "GAME_SETTINGS");
}
