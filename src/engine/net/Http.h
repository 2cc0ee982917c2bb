#pragma once
#include "engine/object/Object.h"
#include "engine/object/Task.h"

struct HttpReply {
    bool ok = false;                   // the server answered with a success status
    int status = 0;                    // 0 = no answer
    std::string body;                  // also of an error status
    std::string error;                 // readable, without the address's query and without the body
};

struct HttpRequest {
    std::string url;
    std::vector<std::pair<std::string, std::string>> form;  // sent url-encoded, in this order
    bool post = true;
    double timeout = 0;                // seconds; 0 = none. Real time, also while the game stands still.
};

// Requests run beside the game; a reply never comes inside the call that asked, always on the main thread.
class Http {
public:
    // A task of the owner: without a call once the owner was switched off, gone or taken anew; none is sent for an
    // owner that is off. Goods are granted by a long-lived owner.
    static void send(Component& owner, HttpRequest request, std::function<void(const HttpReply&)> answer);
    // For long-lived services, and in tasks: `const HttpReply reply = co_await Http::ask(...)`.
    struct Asked {
        std::shared_ptr<HttpReply> reply;
        Wait wait;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<TaskPromise> task) { wait.await_suspend(task); }
        HttpReply await_resume() const { return *reply; }
    };
    static Asked ask(HttpRequest request);

    static void frame();               // hands over what has come
    static inline bool inLoop = true;  // the loop calls frame(); a script does so between frames, whatever the network's pace
    static int open();                 // requests under way; a stepped clock waits for them
    static void close();
};
