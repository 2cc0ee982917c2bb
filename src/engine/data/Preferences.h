#pragma once
#include "engine/base/Containers.h"
#include <variant>

class Store;

// Small values under text keys, in one file. A key holds one value; a read of another kind gives the default.
class Preferences {
public:
    explicit Preferences(Store& store, std::string file = "preferences.json");

    void setInt(const std::string& key, int value) { set(key, value); }
    void setFloat(const std::string& key, float value) { set(key, value); }
    void setDouble(const std::string& key, double value) { set(key, value); }
    void setText(const std::string& key, std::string value) { set(key, std::move(value)); }
    int getInt(const std::string& key, int otherwise = 0) const;
    float getFloat(const std::string& key, float otherwise = 0) const;
    double getDouble(const std::string& key, double otherwise = 0) const;  // a whole or single-precision value too
    std::string getText(const std::string& key, std::string otherwise = {}) const;
    bool has(const std::string& key) const { return values.has(key); }
    void remove(const std::string& key);

    void frame();                                      // puts the file when something changed

private:
    using Value = std::variant<int, float, double, std::string>;
    void set(const std::string& key, Value value);
    Store& store;
    std::string file;
    Dict<std::string, Value> values;
    bool changed = false;
};
