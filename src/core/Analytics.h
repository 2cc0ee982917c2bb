#pragma once
#include "engine/base/Containers.h"
#include <memory>

// Statistics for the publisher. A computer has no such service: there the log hears what it would have been told.
class Analytics {
public:
    using Facts = List<std::pair<std::string, std::string>>;
    virtual ~Analytics() = default;
    virtual void event(const std::string& name, int value, const Facts& facts) = 0;
    virtual void levelPassed(const std::string& stage) = 0;
    virtual void start() {}            // once the player has agreed; also counts time in the background
    virtual void account(bool isNew, const Facts& profile) { (void)isNew, (void)profile; }  // entered the game
    virtual std::string deviceId() { return {}; }

    static Analytics& get();
    static void set(std::unique_ptr<Analytics> service);
};
