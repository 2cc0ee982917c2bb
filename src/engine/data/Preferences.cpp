#include "engine/data/Preferences.h"
#include "engine/base/Log.h"
#include "engine/data/Cipher.h"
#include "engine/data/Record.h"
#include "engine/data/Store.h"

namespace {

struct Saved {  // the file: each kind apart, so that a value comes back as what it was
    Dict<std::string, int> ints;
    Dict<std::string, float> floats;
    Dict<std::string, double> doubles;
    Dict<std::string, std::string> texts;

    static void fields(auto& self, auto&& field) {
        field("int", self.ints);
        field("float", self.floats);
        field("double", self.doubles);
        field("text", self.texts);
    }
    Dict<std::string, int>& of(int) { return ints; }
    Dict<std::string, float>& of(float) { return floats; }
    Dict<std::string, double>& of(double) { return doubles; }
    Dict<std::string, std::string>& of(const std::string&) { return texts; }
};

constexpr std::string_view kSum = ",\"sum\":\"";  // the last member: of all that stands before it

std::string withSum(std::string_view start) {
    return std::string(start) + std::string(kSum) + cipher::hex(cipher::sha256(start).substr(0, 8)) + "\"}";
}

struct Read {
    enum Trust {                       // from the least on; what has NoSum or more is sound
        Missing,
        Unreadable,
        WrongSum,                      // or only a part of it could be read
        NoSum,                         // from before there were checksums, or written by hand; beside a Proved one it counts as damaged
        Proved,                        // its checksum is right
    } trust = Missing;
    Saved saved;
};

Read readFrom(Store& store, const std::string& file) {
    const bool there = store.has(file);                // asked first: get() renames a file that it can't read
    const std::optional<std::string> text = store.get(file);
    if (!text) return {there ? Read::Unreadable : Read::Missing};
    try {
        const size_t sum = text->rfind(kSum);
        return {sum == text->npos ? Read::NoSum : withSum(text->substr(0, sum)) == *text ? Read::Proved : Read::WrongSum,
                fromJson<Saved>(*text, file)};
    } catch (const Failure& failure) {
        Log::error(failure.what());
    }
    try {
        const record::Salvage allThatFits;
        return {Read::WrongSum, fromJson<Saved>(*text, file)};
    } catch (const Failure&) {
        return {Read::Unreadable};
    }
}

}  // namespace

// Takes the file that deserves more trust; when both are damaged, the older copy; when that is too, what could be read.
Preferences::Preferences(Store& store, const std::string& name) : store(store), file(name + ".json"), copy(name + ".copy.json"), start(name + ".start.json") {
    const Read first = readFrom(store, file), second = readFrom(store, copy);
    const Read& newer = second.trust > first.trust ? second : first;  // than the copy of keepStart()
    const Read older = newer.trust < Read::NoSum ? readFrom(store, start) : Read{};
    const Read& best = older.trust >= Read::NoSum ? older : newer;
    for (const auto& [key, value] : best.saved.ints) values[key] = value;
    for (const auto& [key, value] : best.saved.floats) values[key] = value;
    for (const auto& [key, value] : best.saved.doubles) values[key] = value;
    for (const auto& [key, value] : best.saved.texts) values[key] = value;

    for (const auto& [path, trust] : {std::pair(file, first.trust), std::pair(copy, second.trust)}) {
        if (trust == Read::Missing || (trust == newer.trust && trust >= Read::NoSum)) continue;
        store.keepAside(path);
        atStart = best.trust >= Read::NoSum ? Found::Mended : Found::Damaged;
    }
    if (older.trust >= Read::NoSum) atStart = Found::Older;
    unsaved = best.trust != Read::Missing;             // both files are written anew, so that both are sound
    frame();
}

void Preferences::copyAside() { store.copyAside(file); }
void Preferences::keepStart() {
    if (const std::optional<std::string> now = store.get(file)) store.put(start, *now);
}
void Preferences::forgetStart() { store.remove(start); }

template <class T>
static const T* holds(const Dict<std::string, std::variant<int, float, double, std::string>>& values, const std::string& key) {
    const auto* value = values.find(key);
    return value ? std::get_if<T>(value) : nullptr;
}

int Preferences::getInt(const std::string& key, int otherwise) const {
    const int* value = holds<int>(values, key);
    return value ? *value : otherwise;
}

float Preferences::getFloat(const std::string& key, float otherwise) const {
    const float* value = holds<float>(values, key);
    return value ? *value : otherwise;
}

double Preferences::getDouble(const std::string& key, double otherwise) const {
    if (const double* value = holds<double>(values, key)) return *value;
    if (const float* value = holds<float>(values, key)) return *value;
    if (const int* value = holds<int>(values, key)) return *value;
    return otherwise;
}

std::string Preferences::getText(const std::string& key, std::string otherwise) const {
    const std::string* value = holds<std::string>(values, key);
    return value ? *value : otherwise;
}

void Preferences::remove(const std::string& key) { unsaved |= values.remove(key); }

void Preferences::set(const std::string& key, Value value) {
    if (const Value* old = values.find(key); old && *old == value) return;
    values.set(key, std::move(value));
    unsaved = true;
}

void Preferences::frame() {
    if (!std::exchange(unsaved, false)) return;
    Saved saved;
    for (auto [key, value] : values)
        std::visit([&, &key = key](const auto& kept) { saved.of(kept)[key] = kept; }, value);
    std::string text = toJson(saved);
    text.pop_back();                                   // the closing brace, which withSum() puts behind the sum
    for (const std::string& path : {file, copy}) store.put(path, text, withSum);
}
