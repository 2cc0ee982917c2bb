/*
 * Holds bundles open by matching the folders under templates against the tokens of config/C.h. The
 * constructor starts one recursive search, which opens what the constants name and notes loose
 * files; the destructor unloads what that search had to open.
 */
#include "player/check/AllBundles.h"
#include "player/Player.h"
#include "player/check/ProjectFile.h"
#include <filesystem>

AllBundles::AllBundles() { open(Source::read(projectFile("src"), "config/C.h"), {}); }

AllBundles::~AllBundles() {
    for (Bundle& bundle : opened) bundle.unload();
}

static bool hasText(const Source& file, const std::string& text) {
    for (int at = 0; at < file.count(); ++at)
        if (file[at].text == text) return true;
    return false;
}

void AllBundles::open(const Source& constants, const std::string& folder) {
    for (const auto& entry : std::filesystem::directory_iterator(Bundle::assets + "/templates/" + folder)) {
        const std::string name = folder + entry.path().filename().string();
        // The name carries its parent folders, so this skips just the topmost builtin.
        if (name == "builtin") continue;               // always there
        if (!entry.is_directory()) {
            strays.add(name);
        } else if (!hasText(constants, "assets/" + name)) {
            // No constant names this folder, so bundles may lie deeper.
            open(constants, name + "/");
        } else if (const Bundle bundle = Bundle::open("assets/" + name); !bundle) {
            opened.add(bundle);
            while (!bundle) Player::frame();
        }
    }
}
