#pragma once
#include <functional>
#include <string>
#include <string_view>

// Each message is one line: on the terminal (errors), and in memory for tests and the play driver.
class Log {
public:
    enum class Level { Debug, Warning, Error };
    struct Line {
        Level level;
        std::string text;
    };

    static void debug(std::string_view text);
    static void warn(std::string_view text);
    static void error(std::string_view text);
    static void once(Level level, std::string_view text);              // the same text only the first time
    static void each(const std::function<void(const Line&)>& visit);   // the last 2000 lines
    static int errors();                                               // how many since the start or clear()
    static void clear();                                               // forgets all lines, also which were said once
};
