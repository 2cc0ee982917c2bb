#pragma once
#include <functional>
#include <string_view>

class Object;

// Logs the error under way, once for each class, hook and text, with the object's path. Called in a catch.
void reportError(std::string_view who, std::string_view hook, const Object* where) noexcept;

// An error inside ends only this call.
template <class Call>
bool guarded(const Object& where, std::string_view what, Call&& call) {
    try {
        call();
        return true;
    } catch (...) {
        reportError({}, what, &where);
        return false;
    }
}
