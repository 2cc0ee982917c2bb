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
        int least, most;               // how many words may follow the name; the last of `most` may hold blanks
        Action act;
    };
    static void add(std::string usage, int least, int most, Action act);
    static std::string run(std::string_view line);     // returns what the command tells; nothing for a remark
    static void value(const std::string& name, std::function<std::string()> read);  // for `print` and `expect`

    static void frame(bool draw = false);              // first waits for what is under way on the network
    static void wait(double seconds);                  // of the game's time, which a pause stops
    static void waitReal(double seconds);              // also while the game is paused
    static constexpr double kRounding = 1e-6;          // s by which steps may miss the end of a wait: one more would be too many
    static double number(const std::string& word);     // throws when it is none
    static int whole(const std::string& word);         // the same, without its decimals

    // One finger, at places of the screen in pixels. It stays so many seconds: on the spot, or where it was dragged to.
    static void press(Vec2 spot, double seconds = 0);
    static void drag(Vec2 from, Vec2 to, double seconds = 0);

    static double frameSeconds;                        // length of a frame: one step of the game, until `frames` says otherwise
    static inline int seat = 1;                        // which player of a script this process is; it tells his account
    static inline std::function<void()> clockMoved;    // called in each frame, after the clock and before the game
};
