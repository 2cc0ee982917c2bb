#pragma once
#include "engine/base/Containers.h"
#include "engine/base/Log.h"

// The errors among the lines that the log still holds.
inline List<std::string> loggedErrors() {
    List<std::string> errors;
    Log::each([&](const Log::Line& line) {
        if (line.level == Log::Level::Error) errors.add(line.text);
    });
    return errors;
}
