#include "engine/base/Log.h"
#include "engine/base/Clock.h"
#include <algorithm>
#include <cstdio>
#include <deque>
#include <memory>
#include <mutex>
#include <unordered_set>

namespace {

constexpr size_t kKept = 2000;

struct Book {
    std::mutex mutex;
    std::deque<Log::Line> lines;
    std::unordered_set<std::string> saidOnce;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, &std::fclose};
    int errors = 0;
};

Book& book() {
    static Book* const kept = new Book;  // never freed: threads and destructors log until the very end
    return *kept;
}

void write(Book& to, Log::Level level, std::string text) {
    std::replace(text.begin(), text.end(), '\n', ' ');
    if (level == Log::Level::Error) {
        ++to.errors;
        std::fprintf(stderr, "%s\n", text.c_str());
    }
    if (to.file) {
        const double utc = Clock::utcNow();
        const int64_t seconds = int64_t(utc / 1000) + Clock::zoneMinutes(utc) * 60;
        std::fprintf(to.file.get(), "%02d:%02d:%02d %c %s\n", int(seconds / 3600 % 24), int(seconds / 60 % 60),
                     int(seconds % 60), "DWE"[int(level)], text.c_str());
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
    if (to.saidOnce.emplace(text).second) write(to, level, std::string(text));
}

void Log::toFile(const std::string& path) {
    Book& to = book();
    const std::lock_guard lock(to.mutex);
    to.file.reset(std::fopen(path.c_str(), "w"));
    if (to.file) std::setvbuf(to.file.get(), nullptr, _IOLBF, 0);
    else write(to, Level::Error, "no log file at " + path);
}

void Log::each(const std::function<void(const Line&)>& visit) {
    std::deque<Line> lines;  // a copy, so that the visitor may log
    {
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
