/*
 * Gives an error thrown deep in read() the way to its place, or lets a living Salvage drop the bad
 * value. Each catch on the way out adds its step through leftOutAt() or failedAt(), and failedIn()
 * puts the file's name in front at the end. The number readers ask the same per-thread count
 * whether text will do.
 */
#include "engine/data/Record.h"
#include "engine/base/Text.h"

namespace record {
namespace {

// An error and the way to its place, which grows by a step at the front in each catch that it passes.
struct Misplaced : Failure {
    Misplaced(std::string path, std::string reason)
        : Failure(path + ": " + reason), path(std::move(path)), reason(std::move(reason)) {}
    std::string path, reason;
};

// A count, so that when an inner Salvage ends, an outer one stays in force.
thread_local int salvages = 0;

bool isTextToSalvage(JsonNode node) { return Salvage::on() && node.kind() == JsonNode::Kind::Text; }

}  // namespace

Salvage::Salvage() { ++salvages; }
Salvage::~Salvage() { --salvages; }
bool Salvage::on() { return salvages > 0; }

void leftOutAt(std::string_view step) {
    if (!Salvage::on()) failedAt(step);
}

int64_t wholeIn(JsonNode node) { return isTextToSalvage(node) ? keyNumber(node.text()) : node.whole(); }

double numberIn(JsonNode node) {
    if (!isTextToSalvage(node)) return node.number();
    if (const auto number = text::number(node.text())) return *number;
    throw Failure("a number expected");
}

std::string keyText(int64_t key) { return std::to_string(key); }

int64_t keyNumber(std::string_view text) {
    if (const auto key = text::whole(text)) return *key;
    throw Failure("a whole number expected as key");
}

void failedAt(std::string_view step) {
    try {
        // Needs an exception being handled: without one, this ends the program.
        throw;
    } catch (const Misplaced& inner) {
        // Entry 2 of a field items gives "2: reason" first, then "items.2: reason" here.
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
