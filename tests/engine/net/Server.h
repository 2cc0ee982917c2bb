#pragma once
#include <memory>
#include <string>
#include <vector>

// A server on a free port of 127.0.0.1 that behaves, or misbehaves, by the path it is asked for.
//
//     /echo         200: method, then body                  /status/503   that status, with the body "sorry"
//     /slow         answers when release() is called        /large        200 with 17 MB
//     /cut          half of the length it promised          /vanish       closes without an answer
//     /to/ADDRESS   redirects there
//
// A web socket echoes every message in its kind, but "leave CODE REASON" closes, "break" ends the line at once,
// and "burst N" answers with the numbers 1 to N.
class Server {
public:
    explicit Server(bool secure = false);          // with a certificate of its own making for 127.0.0.1
    ~Server();
    std::string http(const std::string& path) const;
    std::string web() const;                       // the address for web sockets
    const std::string& certificateFile() const;
    void release();
    std::vector<std::string> messages() const;     // what web sockets have sent
    int vanished() const;                          // how often /vanish was asked for

private:
    struct Work;
    std::unique_ptr<Work> work;
};
