#pragma once
#include "engine/object/Object.h"
#include "engine/object/Pending.h"
#include <coroutine>
#include <optional>

// A function that waits. It belongs to a component: the object it is a member of, or its first parameter.
//
//     Task DeploySkill() {
//         co_await seconds(0.5f);
//         if (!co_await play("s1_1")) co_return;   // false: cut short
//     }
//
// The part before the first wait runs inside the starting call. When the owner's object goes off or is destroyed
// the task ends: one that is running goes on to its next wait. Take parameters by value; no lambda that captures
// may be a task itself: `run(owner, [..](Component&) -> Task {..})` keeps it.
class Task {
public:
    using promise_type = TaskPromise;

    Task() = default;
    explicit Task(Pending ending) : ending(std::move(ending)) {}
    bool running() const { return ending.isOpen(); }
    void stop();                                   // it ends at its next wait, cut short
    void keep(std::shared_ptr<void> thing);        // keeps a thing alive as long as the task runs
    const Pending& pending() const { return ending; }

private:
    friend struct TaskPromise;
    Pending ending;
    TaskPromise* promise = nullptr;                // freed once it no longer runs
};

// What a task waits for until the next look at it.
struct Waiting {
    enum class Kind : uint8_t { Frame, EndOfFrame, Scaled, Real, Test, Ending };
    Kind kind = Kind::Frame;
    double until = 0;                              // Scaled, Real: seconds on that clock. Frame: the frame after this number
    std::function<bool()> test;                    // of Test
    Pending ending;                                // of Ending
};

// What the compiler keeps beside a task's function until it ends. Names such as get_return_object are the language's.
struct TaskPromise {
    template <class First, class... Others>
    explicit TaskPromise(First& first, Others&... others) { bindFirst(first, others...); }
    ~TaskPromise();

    Task get_return_object();
    struct Start {                                 // a task of an object that is off never begins
        bool mayRun;
        bool await_ready() const noexcept { return mayRun; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const noexcept {}
    };
    Start initial_suspend() noexcept;
    std::suspend_always final_suspend() noexcept;
    void return_void() noexcept {}
    void unhandled_exception() noexcept;           // logged; the task ends cut short

    static void* operator new(size_t size);        // memory is used again: once a fight is under way, tasks allocate none
    static void operator delete(void* frame, size_t size);

    template <class First, class... Others>
    void bindFirst(First& first, Others&... others) {  // a member function's object, or a lambda's first parameter
        if constexpr (std::is_base_of_v<Component, std::remove_cv_t<First>>) bind(const_cast<std::remove_cv_t<First>&>(first));
        else bindFirst(others...);
    }
    void bind(Component& owner);
    void wait(Waiting waiting);
    void end(bool done);                           // false: cut short
    std::coroutine_handle<TaskPromise> handle() { return std::coroutine_handle<TaskPromise>::from_promise(*this); }

    Component* owner = nullptr;
    TaskPromise *next = nullptr, *previous = nullptr;  // in the owner's list of tasks
    Pending ending = Pending::open();
    Waiting waiting;
    std::shared_ptr<void> kept;                    // see Task::keep
    bool ended = false;                            // goes no further than its next wait
};

// ---- Waits
struct Wait {
    Waiting waiting;
    bool over = false;                             // nothing to wait for: goes on at once

    bool await_ready() const noexcept { return over; }
    void await_suspend(std::coroutine_handle<TaskPromise> task) { task.promise().wait(waiting); }
    bool await_resume() const noexcept { return waiting.ending.state() != Pending::State::Cut; }
};
Wait nextFrame();
Wait endOfFrame();                                 // after layout, before drawing
Wait seconds(float scaled);                        // of game time; 0 or less: goes on at once
Wait realSeconds(float real);                      // also while the game stands still
Wait until(std::function<bool()> test);            // asks now, then once a frame
Wait operator co_await(const Pending& pending);    // true = done, false = cut short
Wait operator co_await(const Task& task);

// Starts a task made of a lambda, which may capture: it is kept as long as the task runs.
template <class Body>
Task run(Component& owner, Body body) {
    const auto kept = std::make_shared<Body>(std::move(body));
    Task task = (*kept)(owner);
    task.keep(kept);
    return task;
}
