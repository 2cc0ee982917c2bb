#include "engine/data/Record.h"
#include "engine/base/Text.h"

namespace record {
namespace {

struct Misplaced : Failure {
    Misplaced(std::string path, std::string reason)
        : Failure(path + ": " + reason), path(std::move(path)), reason(std::move(reason)) {}
    std::string path, reason;
};

}  // namespace

std::string keyText(int64_t key) { return std::to_string(key); }

int64_t keyNumber(std::string_view text) {
    if (const auto key = text::whole(text)) return *key;
    throw Failure("a whole number expected as key");
}

void failedAt(std::string_view step) {
    try {
        throw;
    } catch (const Misplaced& inner) {
        throw Misplaced(std::string(step) + '.' + inner.path, inner.reason);
    } catch (const Failure& inner) {
        throw Misplaced(std::string(step), inner.what());
    }
}

void failedIn(std::string_view where) {
    try {
        throw;
    } catch (const Failure& inner) {
        throw Failure(std::string(where) + ": " + inner.what());
    }
}

}  // namespace record
