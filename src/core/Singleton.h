#pragma once
#include <functional>
#include <memory>
#include <vector>

// One instance of a class for the whole program, made when it is first asked for.
template <class T>
class Singleton {
public:
    static T& Instance() {
        static T instance;
        return instance;
    }
};

// Small records that come and go by the thousand. The pool owns them all; the one stored last comes out first, as it was left.
// The game itself has none so far.
// ResetAction is run on each that comes out again, OnetimeInitAction on each new one.
template <class T>
class ObjectPool {
public:
    using Action = std::function<void(T&)>;

    explicit ObjectPool(int initialBufferSize = 0, Action ResetAction = {}, Action OnetimeInitAction = {})
        : reset(std::move(ResetAction)), init(std::move(OnetimeInitAction)) {
        idle.reserve(size_t(initialBufferSize));       // room alone: none is made ahead
    }
    T* New() {
        if (idle.empty()) {
            T* made = all.emplace_back(std::make_unique<T>()).get();
            if (init) init(*made);
            return made;
        }
        T* record = idle.back();
        idle.pop_back();
        if (reset) reset(*record);
        return record;
    }
    void Store(T* record) { idle.push_back(record); }  // gives back what New gave, once

private:
    std::vector<std::unique_ptr<T>> all;
    std::vector<T*> idle;
    Action reset, init;
};
