#include "engine/object/Task.h"
#include "engine/base/Log.h"
#include "engine/object/Time.h"
#include "engine/object/Guard.h"
#include "engine/object/World.h"

// ---- Pending ----------------------------------------------------------------------------------------------------

namespace {

// Memory for tasks and pendings, kept and used again: once a fight is under way, they allocate none.
class Blocks {
public:
    static constexpr size_t kGrain = 64;               // bytes: sizes are rounded up to whole grains
    static constexpr size_t kKinds = 32;               // sizes in grains below this are kept; larger blocks are not
    void* take(size_t size) {
        const size_t kind = (size + kGrain - 1) / kGrain;
        if (kind >= kKinds) return ::operator new(size);
        auto& list = free[kind];
        if (list.empty()) return ::operator new(kind * kGrain);
        void* block = list.back();
        list.pop_back();
        return block;
    }
    void giveBack(void* block, size_t size) {
        const size_t kind = (size + kGrain - 1) / kGrain;
        kind >= kKinds ? ::operator delete(block) : free[kind].push_back(block);
    }

private:
    std::vector<void*> free[kKinds];
};
Blocks& blocks() {
    static Blocks* blocks = new Blocks;  // outlives whatever still holds one at the end
    return *blocks;
}

bool somethingEnded = false;

std::vector<TaskPromise*> waitingTasks, overTasks;     // overTasks: to be freed

}  // namespace

Pending Pending::open() {
    Pending pending;
    pending.core = new (blocks().take(sizeof(Core))) Core;
    return pending;
}
void Pending::release() {
    if (core && --core->holders == 0) blocks().giveBack(core, sizeof(Core));
}
void Pending::end(State state) const {
    if (!isOpen()) return;
    core->state = state;
    somethingEnded = true;
}

// ---- Tasks ------------------------------------------------------------------------------------------------------

void* TaskPromise::operator new(size_t size) { return blocks().take(size); }
void TaskPromise::operator delete(void* frame, size_t size) { blocks().giveBack(frame, size); }

void TaskPromise::bind(Component& component) {
    if (!component.object().shown()) {
        Log::once(Log::Level::Warning, "a task of a hidden object did not start: " + component.object().path());
        end(false);
        return;
    }
    owner = &component;
    next = component.tasks;
    if (next) next->previous = this;
    component.tasks = this;
}

TaskPromise::~TaskPromise() {
    if (previous) previous->next = next;
    else if (owner) owner->tasks = next;
    if (next) next->previous = previous;
}

Task TaskPromise::get_return_object() {
    Task task(ending);
    task.promise = this;
    return task;
}

TaskPromise::Start TaskPromise::initial_suspend() noexcept {
    if (ended) overTasks.push_back(this);
    return {!ended};
}

std::suspend_always TaskPromise::final_suspend() noexcept {
    end(true);
    overTasks.push_back(this);
    return {};
}

// Logs the exception being caught. A task that was stopped while it ran has no owner any more.
static void report(const TaskPromise& task, const char* what) noexcept {
    task.owner ? World::reportHook(*task.owner, what) : reportError({}, what, nullptr);
}

void TaskPromise::unhandled_exception() noexcept {
    report(*this, "task");
    end(false);
}

void TaskPromise::end(bool done) {
    ended = true;
    done ? ending.finish() : ending.cut();
}

void TaskPromise::wait(Waiting what) {
    if (ended) return overTasks.push_back(this);
    waiting = std::move(what);
    waitingTasks.push_back(this);
}

void Task::stop() {
    if (running()) promise->end(false);
}
void Task::keep(std::shared_ptr<void> thing) {
    // One that was cut short in its first part isn't freed yet: the ends of its variables may still use the thing.
    if (running() || std::count(overTasks.begin(), overTasks.end(), promise)) promise->kept = std::move(thing);
}

void Tasks::stopAll(Component& component) {
    // The tasks leave the owner's list now: they are freed later, when the owner may be gone.
    for (TaskPromise* task = std::exchange(component.tasks, nullptr); task;) {
        TaskPromise* following = task->next;
        task->end(false);
        task->owner = nullptr;
        task->next = task->previous = nullptr;
        task = following;
    }
}
void Component::stopTasks() { Tasks::stopAll(*this); }

namespace {

// Scaled waits end with a step and never between two: what a script does then can't depend on the frame rate.
// 1e-6: sums of steps and frames are rounded.
bool ready(const TaskPromise& task, Tasks::When when) {
    using enum Tasks::When;
    const Waiting& w = task.waiting;
    switch (w.kind) {
        case Waiting::Kind::Frame: return when == InFrame && double(Time::frames()) > w.until;
        case Waiting::Kind::EndOfFrame: return when == EndOfFrame;
        case Waiting::Kind::Scaled: return when == AfterStep && Time::now() + 1e-6 >= w.until;
        case Waiting::Kind::Real: return when == InFrame && Time::real() + 1e-6 >= w.until;
        case Waiting::Kind::Test: return when == InFrame && w.test();
        case Waiting::Kind::Ending: return !w.ending.isOpen();
    }
    return true;
}

// Goes through the tasks in order of their waits; those that wait anew are looked at the next time.
template <class Ready>
void resume(Ready&& isReady) {
    static std::vector<TaskPromise*> looked;           // kept for its memory; a look never happens inside a look
    looked.swap(waitingTasks);
    size_t left = 0;
    for (TaskPromise* task : looked) {
        bool go = false;
        if (task->ended) {
            overTasks.push_back(task);
            continue;
        }
        try { go = isReady(*task); } catch (...) {
            report(*task, "until");
            task->end(false);
            overTasks.push_back(task);
            continue;
        }
        if (!go) {
            looked[left++] = task;
            continue;
        }
        task->handle().resume();
    }
    // Tasks that still wait stand before those that began to wait just now.
    looked.resize(left);
    waitingTasks.insert(waitingTasks.begin(), looked.begin(), looked.end());
    looked.clear();
}

void freeOver() {
    while (!overTasks.empty()) {
        const std::vector<TaskPromise*> over = std::exchange(overTasks, {});
        for (TaskPromise* task : over) task->handle().destroy();
    }
}

}  // namespace

void Tasks::look(When when) {
    resume([&](const TaskPromise& task) { return ready(task, when); });
    resumeEnded();
}

void Tasks::resumeEnded() {
    while (somethingEnded) {
        somethingEnded = false;
        resume([](const TaskPromise& task) { return task.waiting.kind == Waiting::Kind::Ending && !task.waiting.ending.isOpen(); });
    }
    freeOver();
}

void Tasks::clear() {
    for (TaskPromise* task : std::exchange(waitingTasks, {})) {
        task->end(false);
        overTasks.push_back(task);
    }
    freeOver();
}

// ---- Waits ------------------------------------------------------------------------------------------------------

Wait nextFrame() { return {{Waiting::Kind::Frame, double(Time::frames())}}; }
Wait endOfFrame() { return {{Waiting::Kind::EndOfFrame}}; }
Wait seconds(float scaled) { return {{Waiting::Kind::Scaled, Time::now() + scaled}, scaled <= 0}; }
Wait realSeconds(float real) { return {{Waiting::Kind::Real, Time::real() + real}, real <= 0}; }
Wait until(std::function<bool()> test) {
    const bool over = test();
    return {{Waiting::Kind::Test, 0, std::move(test)}, over};
}
Wait operator co_await(const Pending& pending) { return {{Waiting::Kind::Ending, 0, {}, pending}, !pending.isOpen()}; }
Wait operator co_await(const Task& task) { return operator co_await(task.pending()); }
