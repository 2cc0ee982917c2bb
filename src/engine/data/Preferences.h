#pragma once
#include "engine/base/Containers.h"
#include <variant>

class Store;

// Small values under text keys. A key holds one value; a read of another kind gives the default.
// They lie on the disk twice, as "name.json" and "name.copy.json", each with a checksum. A damaged file is kept aside.
// "name.start.json" is an older copy, which keepStart() makes, for when neither of them can be read.
class Preferences {
public:
    enum class Found {
        Sound,     // or nothing yet
        Mended,    // one of the two files was damaged, the other sound
        Older,     // neither was sound: the values are those of keepStart()
        Damaged,   // nothing was sound: the values are what could be read
    };

    explicit Preferences(Store& store, const std::string& name = "preferences");
    Found found() const { return atStart; }            // how the files were when this was made

    void setInt(const std::string& key, int value) { set(key, value); }
    void setFloat(const std::string& key, float value) { set(key, value); }
    void setDouble(const std::string& key, double value) { set(key, value); }
    void setText(const std::string& key, std::string value) { set(key, std::move(value)); }
    int getInt(const std::string& key, int otherwise = 0) const;
    float getFloat(const std::string& key, float otherwise = 0) const;
    double getDouble(const std::string& key, double otherwise = 0) const;  // an int or a float too: a double holds each exactly
    std::string getText(const std::string& key, std::string otherwise = {}) const;
    bool has(const std::string& key) const { return values.has(key); }
    void remove(const std::string& key);

    void copyAside();                                  // keeps the file as it is now beside it, as "name.json.bad"
    void keepStart();                                  // copies the file as it is now to "name.start.json"
    void forgetStart();                                // removes that copy
    bool changed() const { return unsaved; }           // since the last frame()
    void frame();                                      // hands both files to the store when something changed

private:
    using Value = std::variant<int, float, double, std::string>;
    void set(const std::string& key, Value value);
    Store& store;
    std::string file, copy, start;
    Found atStart = Found::Sound;
    Dict<std::string, Value> values;
    bool unsaved = false;
};
