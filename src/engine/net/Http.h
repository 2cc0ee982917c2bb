#pragma once
#include "engine/object/Object.h"
#include "engine/object/Task.h"

struct HttpReply {
    bool ok = false;                   // the server answered with a success status
    int status = 0;                    // 0 = no answer
    std::string body;                  // also of an error status
    std::string error;                 // empty when ok; readable, and never holds a part of the address or the body
};

struct HttpRequest {
    std::string url;
    std::vector<std::pair<std::string, std::string>> form;  // of a `post`: sent url-encoded, in this order
    bool post = true;
    double timeout = 0;                // seconds; 0 = none. Real time, also while the game stands still.
};

// Requests run on a thread of their own. A reply always comes on the main thread, never inside the call that asked.
class Http {
public:
    // Calls `answer` with the reply, unless the owner's object was switched off or destroyed meanwhile. An owner that is
    // off sends nothing. So a reply that brings goods needs an owner that stays.
    static void send(Component& owner, HttpRequest request, std::function<void(const HttpReply&)> answer);
    // The same inside a task: `const HttpReply reply = co_await Http::ask(...)`.
    struct Asked {
        std::shared_ptr<HttpReply> reply;
        Wait wait;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<TaskPromise> task) { wait.await_suspend(task); }
        HttpReply await_resume() const { return *reply; }
    };
    static Asked ask(HttpRequest request);

    static void frame();               // hands over the replies that have come
    // The loop calls frame(). A scripted run sets false and calls it between frames: chance must not decide which one hears a reply.
    static inline bool inLoop = true;
    static int open();                 // requests under way; a scripted run waits for them before its clock goes on
    static void close();               // ends all requests: their replies fail with "closed"
};
