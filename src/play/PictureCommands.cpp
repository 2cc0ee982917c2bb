#include "engine/draw/Pictures.h"
#include "play/Player.h"

// lag: the next battles draw their pictures in the background, as they do in a window. `print waited` names the pictures
// that a frame of the battle waited for all the same.
static std::string waited() {
    std::string names;
    for (const std::string& name : Pictures::waitedFor()) names += (names.empty() ? "" : " ") + name;
    return names.empty() ? "none" : names;
}

[[maybe_unused]] static const bool known = [] {
    Player::add("lag", 0, 0, [](const List<std::string>&) { return Pictures::mayLag = true, std::string(); });
    Player::value("waited", waited);
    return true;
}();
