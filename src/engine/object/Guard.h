#pragma once
#include <functional>
#include <string_view>

class Object;

// Logs the exception that is being caught, once for each `who`, `hook` and text, with the object's path. Called in a catch.
// `who`: a class or "loop", may be empty. `hook`: the function that failed. `where`: may be null.
void reportError(std::string_view who, std::string_view hook, const Object* where) noexcept;

// Calls `call`. An exception in it is logged with the name `what`, and the answer is false.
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
