#pragma once
#include <functional>
#include <string>

// What `rich` gives beyond level, goods and gear. A feature adds its part from a file of its own in this folder:
//
//     const Riches disciples("disciples", [] { ... });
//
// The parts are given after those of Rich.cpp, in the order of their names; then all is saved.
struct Riches {
    Riches(const std::string& name, std::function<void()> give);
};
