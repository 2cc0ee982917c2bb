#pragma once
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <stdexcept>
#include <string>
#include <unistd.h>

// One time for several processes: a file that holds milliseconds since 1970 (UTC) as text. The games that a script plays
// share it with their server.
class ClockFile {
public:
    explicit ClockFile(const std::string& path) : file(::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
        if (file < 0) throw std::runtime_error("can't open the clock " + path);
    }
    ClockFile(const ClockFile&) = delete;
    ~ClockFile() { ::close(file); }

    double read() const {
        char text[kWidth + 1]{};
        if (::pread(file, text, kWidth, 0) <= 0) throw std::runtime_error("the clock's file holds no time");
        return std::strtod(text, nullptr);
    }
    void write(double utc) {
        char text[kWidth + 1];
        std::snprintf(text, sizeof text, "%*.4f", kWidth, utc);
        if (::pwrite(file, text, kWidth, 0) != kWidth) throw std::runtime_error("can't set the clock's file");
    }

private:
    static constexpr int kWidth = 24;  // always the same, so that one write replaces all of it
    int file;
};
