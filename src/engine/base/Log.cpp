/*
 * Collects messages from several threads in one store behind a mutex. The public calls take the
 * lock, and those that add a line leave the rest to write(), which doesn't lock. Errors are also
 * counted and printed at once, so they outlast the limit on kept lines.
 */
#include "engine/base/Log.h"
#include <algorithm>
#include <cstdio>
#include <deque>
#include <mutex>
#include <unordered_set>

namespace {

constexpr size_t kKept = 2000;         // lines

struct Book {
    std::mutex mutex;
    std::deque<Log::Line> lines;
    std::unordered_set<std::string> saidOnce;
    int errors = 0;
};

Book& book() {
    static Book* const kept = new Book;  // never freed: threads and destructors log until the very end
    return *kept;
}

// The caller must hold the mutex. Line breaks become blanks, so that a message stays one line.
void write(Book& to, Log::Level level, std::string text) {
    std::replace(text.begin(), text.end(), '\n', ' ');
    if (level == Log::Level::Error) {
        ++to.errors;
        std::fprintf(stderr, "%s\n", text.c_str());
    }
    to.lines.push_back({level, std::move(text)});
    if (to.lines.size() > kKept) to.lines.pop_front();
}

void say(Log::Level level, std::string_view text) {
    Book& to = book();
    const std::lock_guard lock(to.mutex);
    write(to, level, std::string(text));
}

}  // namespace

void Log::debug(std::string_view text) { say(Level::Debug, text); }
void Log::warn(std::string_view text) { say(Level::Warning, text); }
void Log::error(std::string_view text) { say(Level::Error, text); }

void Log::once(Level level, std::string_view text) {
    Book& to = book();
    const std::lock_guard lock(to.mutex);
    // Only the text is compared, not the level: what was said once as a warning stays silent as an
    // error.
    if (to.saidOnce.emplace(text).second) write(to, level, std::string(text));
}

void Log::each(const std::function<void(const Line&)>& visit) {
    std::deque<Line> lines;  // a copy, so that the visitor may log
    {
        // The lock must end with this block: the mutex isn't recursive, so a visitor that logs
        // would otherwise block itself.
        Book& from = book();
        const std::lock_guard lock(from.mutex);
        lines = from.lines;
    }
    for (const Line& line : lines) visit(line);
}

int Log::errors() {
    Book& from = book();
    const std::lock_guard lock(from.mutex);
    return from.errors;
}

void Log::clear() {
    Book& to = book();
    const std::lock_guard lock(to.mutex);
    to.lines.clear();
    to.saidOnce.clear();
    to.errors = 0;
}
