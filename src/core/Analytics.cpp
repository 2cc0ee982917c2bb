/*
 * Stands in for the statistics service with one local object: reports become lines of the debug
 * log, and the settings decide whether the service seems to answer.
 */
#include "core/Analytics.h"
#include "core/Settings.h"
#include "engine/base/Log.h"

namespace {

class StandIn : public Analytics {
    void event(const std::string& name, int value, const Facts& facts) override {
        // An event "won" with value 1 and the fact hero = 5 becomes the line "won 1 hero=5".
        std::string line = name + " " + std::to_string(value);
        for (const auto& [fact, what] : facts) line += " " + fact + "=" + what;
        Log::debug(line);
    }
    void levelPassed(const std::string& stage) override { Log::debug("level passed: " + stage); }
    void start() override {
        // Thrown before anything is logged; account() does the same, so callers of both must be
        // ready for a Failure.
        if (!settings.analytics.answers) throw Failure("the analytics service does not answer");
        Log::debug("analytics: channel " + settings.analytics.channel);
    }
    void account(bool isNew, const Facts&) override {
        if (!settings.analytics.answers) throw Failure("the analytics service does not answer");
        Log::debug(isNew ? "registered" : "logged in");
    }
    std::string deviceId() override { return "desktop"; }
};

}  // namespace

Analytics& Analytics::get() {
    static StandIn service;
    return service;
}
