#pragma once
#include "engine/base/Basics.h"
#include "engine/base/Containers.h"
#include <functional>

// Plays the game by commands, one a line: for scripts (tools/drive) and for tests. Time stands still between commands.
// A file of commands in this folder makes them known by itself:
//
//     [[maybe_unused]] const bool known = [] {
//         Player::add("give ITEM COUNT", 2, 2, give);
//         return true;
//     }();
class Player {
public:
    // A command's words after its name; what it returns is printed. A failure throws, with one line of reason.
    using Action = std::function<std::string(const List<std::string>& words)>;
    struct Command {
        std::string usage;             // "wait SECONDS"
        int least, most;               // words
        Action act;
    };
    static void add(std::string usage, int least, int most, Action act);
    static std::string run(std::string_view line);
    static void value(const std::string& name, std::function<std::string()> read);  // `print` knows it, beside the player's state

    static void frame(bool draw = false);              // first waits for what is under way on the network
    static void wait(double seconds);                  // of the game's time
    static void waitReal(double seconds);
    static double number(const std::string& word);     // throws when it is none
    static int whole(const std::string& word);

    // One finger, at places of the screen in pixels.
    static void press(Vec2 spot, double seconds = 0);
    static void drag(Vec2 from, Vec2 to, double seconds = 0);

    static double frameSeconds;                        // one step, until `frames` says otherwise
    static inline int seat = 1;                        // which player of a script this process is; it tells his account
    static inline std::function<void()> clockMoved;    // in each frame, before the game's part of it
};
