#pragma once
#include <memory>
#include <string>

// Stands for the game server: keeps what it was sent and answers what the test wants.
class Recorder {
public:
    Recorder();
    ~Recorder();
    std::string root() const;                              // "http://127.0.0.1:PORT"
    std::string take();                                    // "POST /path name=value name=value", decoded; what came last
    std::string take(const std::string& path);             // the same, to that path
    void answers(int status, std::string body);            // from now on
    void answers(const std::string& path, std::string body);  // that path only, with status 200
    void needs(double seconds);                            // it takes so long for each answer

private:
    struct Work;
    std::unique_ptr<Work> work;
};
