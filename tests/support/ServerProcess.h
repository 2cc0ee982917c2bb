#pragma once
#include "engine/base/ClockFile.h"

// The real server in a process of its own, on a free port; the game's web calls go to it. It keeps "server.json" in the
// folder, and its clock stands at 2026-01-01 08:00 in China until it is moved.
class ServerProcess {
public:
    explicit ServerProcess(const std::string& folder);  // with a "/" at its end
    ~ServerProcess();
    void restart(int signal) { stop(signal), start(); }
    void pass(double seconds) { clock.write(clock.read() + seconds * 1000); }
    int port = 0;

private:
    void start();
    void stop(int signal);
    std::string folder;
    ClockFile clock;
    pid_t process = 0;
};
