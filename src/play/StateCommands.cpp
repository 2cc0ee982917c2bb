/*
 * Lets a script start a new game and print or change its fields by path. Other files add printable
 * values of their own through Player::value().
 */
#include "engine/data/FieldPath.h"
#include "play/Player.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

namespace {

std::string newGame(const List<std::string>&) {
    if (accountId().empty()) changeAccountId("00000000-0000-4000-8000-000000000001");
    NewGameStart();
    Player::frame();
    return {};
}

// Made on first use, since other files register values during static initialisation, whose order
// between files is not fixed.
Dict<std::string, std::function<std::string()>>& values() {
    static Dict<std::string, std::function<std::string()>> values;
    return values;
}

std::string print(const List<std::string>& words) {
    // A registered value goes before a field of the same name.
    const auto* read = values().find(words[0]);
    return words[0] + " " + (read ? (*read)() : fieldpath::read(game, words[0]));
}

std::string set(const List<std::string>& words) {
    fieldpath::write(game, words[0], words[1]);
    // Saved at once, then one frame lets the game take up the change.
    saveData();
    Player::frame();
    return {};
}

}  // namespace

void Player::value(const std::string& name, std::function<std::string()> read) { values().set(name, std::move(read)); }

void addStateCommands() {
    Player::add("new", 0, 0, newGame);
    Player::add("print FIELD", 1, 1, print);
    Player::add("set FIELD VALUE", 2, 2, set);
}
