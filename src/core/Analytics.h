#pragma once
#include "engine/base/Containers.h"

// Statistics for the publisher. A computer has no such service: what it would be told is written to the log.
class Analytics {
public:
    using Facts = List<std::pair<std::string, std::string>>;
    virtual ~Analytics() = default;
    virtual void event(const std::string& name, int value, const Facts& facts) = 0;  // value: 1 a stage won, 2 lost, 3 an advert asked for
    virtual void levelPassed(const std::string& stage) = 0;
    virtual void start() = 0;          // once the player has accepted the terms; it shall count the time in the background, too
    virtual void account(bool isNew, const Facts& profile) = 0;  // enters the game; isNew: first time
    virtual std::string deviceId() = 0;

    static Analytics& get();
};
