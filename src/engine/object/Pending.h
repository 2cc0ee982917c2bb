#pragma once
#include <cstdint>
#include <utility>

// Something that will end: a task, a tween, an animation, a load, a reply. It ends done, or cut short.
// Whoever waits for it goes on soon after, never inside the call that ended it.
class Pending {
public:
    enum class State : uint8_t { Open, Done, Cut };

    Pending() = default;                       // nothing to wait for: already done
    static Pending open();                     // a new one, which its maker ends by finish() or cut()
    Pending(const Pending& o) : core(o.core) { hold(); }
    Pending(Pending&& o) noexcept : core(std::exchange(o.core, nullptr)) {}
    Pending& operator=(Pending o) noexcept { std::swap(core, o.core); return *this; }
    ~Pending() { release(); }

    State state() const { return core ? core->state : State::Done; }
    bool isOpen() const { return state() == State::Open; }
    void finish() const { end(State::Done); }
    void cut() const { end(State::Cut); }

private:
    struct Core {                              // shared by all copies
        uint32_t holders = 1;
        State state = State::Open;
    };
    void hold() const { if (core) ++core->holders; }
    void release();
    void end(State state) const;
    Core* core = nullptr;                      // none: already done
};
