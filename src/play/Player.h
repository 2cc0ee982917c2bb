#pragma once
#include "engine/base/Containers.h"
#include <functional>

// Plays the game by commands, one a line: for scripts (tools/drive) and for tests. Time stands still between commands;
// each frame of a wait is one step long.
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

    static void frame(bool draw = false);              // one step; waits for loads and replies under way
    static void wait(double seconds);                  // of the game's time
    static void waitReal(double seconds);
    static double number(const std::string& word);     // throws when it is none
};
void addScreenCommands();              // tap, type, drag, stick, wait, real, date, tree, log, check, measure, shot, size, scene
void addStateCommands();               // new, print, expect, set
