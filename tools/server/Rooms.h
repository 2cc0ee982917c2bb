#pragma once
#include <string>
#include <string_view>

// The rooms in which two players fight one boss. They live in memory only; any thread may call them.
namespace rooms {

struct Peer {                          // one connection
    virtual ~Peer() = default;
    // These two never call back into the rooms, which are locked meanwhile.
    virtual void say(std::string message) = 0;
    virtual void close() = 0;
    std::string account;               // the one that the connection named first, and keeps
};

void hear(Peer& peer, std::string_view message);  // what is malformed or not his to do is answered with "error"
void lost(Peer& peer);                 // in a battle his seat is kept for a while

}  // namespace rooms
