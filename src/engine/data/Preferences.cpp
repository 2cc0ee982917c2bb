#include "engine/data/Preferences.h"
#include "engine/base/Log.h"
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

}  // namespace

Preferences::Preferences(Store& store, std::string file) : store(store), file(std::move(file)) {
    const std::optional<std::string> text = store.get(this->file);
    if (!text) return;
    try {
        const Saved saved = fromJson<Saved>(*text, this->file);
        for (auto [key, value] : saved.ints) values[key] = value;
        for (auto [key, value] : saved.floats) values[key] = value;
        for (auto [key, value] : saved.doubles) values[key] = value;
        for (auto [key, value] : saved.texts) values[key] = value;
    } catch (const Failure& failure) {
        Log::error(failure.what());
        store.keepAside(this->file);
    }
}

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

void Preferences::remove(const std::string& key) { changed |= values.remove(key); }

void Preferences::set(const std::string& key, Value value) {
    if (const Value* old = values.find(key); old && *old == value) return;
    values.set(key, std::move(value));
    changed = true;
}

void Preferences::frame() {
    if (!changed) return;
    changed = false;
    Saved saved;
    for (auto [key, value] : values)
        std::visit([&, &key = key](const auto& kept) { saved.of(kept)[key] = kept; }, value);
    store.put(file, toJson(saved));
}
