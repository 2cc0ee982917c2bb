/*
 * Looks up a name among the registered readers or the fields of game, then prints it, compares it
 * with a wanted value or writes the field. Values are compared as text unless the wanted one
 * begins with > or <.
 */
#include "engine/base/Log.h"
#include "player/FieldPath.h"
#include "player/Player.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

// Commands that read and set the player's state, or read another value that has a name here.

namespace {

// Built at the first call, so initializers in other files can register values whatever order they
// run in.
Dict<std::string, std::function<std::string()>>& values() {
    static Dict<std::string, std::function<std::string()>> values;
    return values;
}

std::string valueOf(const std::string& name) {
    const auto* read = values().find(name);
    // A registered name wins over a field of the same name.
    return read ? (*read)() : fieldpath::read(game, name);
}

std::string print(const List<std::string>& words) { return words[0] + " " + valueOf(words[0]); }

std::string expect(const List<std::string>& words) {   // VALUE, or >NUMBER or <NUMBER
    const std::string value = valueOf(words[0]);
    const std::string& wanted = words[1];
    // Called for > and < alone, so other values needn't be numbers. For 70 against >69 it gives 1,
    // which passes.
    const auto difference = [&] { return Player::number(value) - Player::number(wanted.substr(1)); };
    const bool met = wanted[0] == '>' ? difference() > 0 : wanted[0] == '<' ? difference() < 0 : value == wanted;
    if (!met) throw Failure(words[0] + " is " + value + ", not " + wanted);
    return {};
}

std::string set(const List<std::string>& words) {
    fieldpath::write(game, words[0], words[1]);
    saveData();
    Player::frame();
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("print FIELD", 1, 1, print);
    Player::add("expect FIELD VALUE", 2, 2, expect);
    Player::add("set FIELD VALUE", 2, 2, set);
    return true;
}();

}  // namespace

void Player::value(const std::string& name, std::function<std::string()> read) {
    // The later reader still replaces the earlier one.
    if (values().has(name)) Log::error("the value " + name + " is registered twice");
    values().set(name, std::move(read));
}
