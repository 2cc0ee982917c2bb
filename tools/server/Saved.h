#pragma once
#include "engine/data/Record.h"

// What the server remembers. Each family of endpoints declares its own records, and they are saved with all others:
//
//     Records<Guild> guilds("guilds");                // by any text: an account id, a number, "board/day"
//     guilds.change(id).notice = call.text("notice");
//
// Changes are made inside atomically(), as every call is: all of them are on the disk when it returns, and none is left
// when it throws. So a rule may refuse at any line. Records are plain values, for they are put back from a copy.

// Ends a call with an HTTP error, or with status 200 and the words that the game knows as a no.
struct Refusal {
    int status;
    std::string reason;
};
[[noreturn]] inline void refuse(std::string words) { throw Refusal{200, std::move(words)}; }

std::string readFile(const std::string& file);         // throws when it can't
void openSaved(const std::string& file);               // what can't be read is kept under another name
void atomically(const std::function<void()>& changes);
void undoBy(std::function<void()> undo);               // for what is kept beside the records: runs when the changes are taken back

// Records of any kind, as the file sees them.
class AnyRecords {
public:
    explicit AnyRecords(const char* name);
    virtual void read(JsonNode node) = 0;              // all of them; none: there are no records
    virtual List<std::string> keys() const = 0;
    virtual void readOne(const std::string& key, JsonNode node) = 0;  // null: it is gone
    virtual void writeOne(const std::string& key, JsonWriter& out) const = 0;
    const char* const name;

protected:
    void noteChange(const std::string& key) const;
};

template <class T>
class Records final : AnyRecords {
public:
    explicit Records(const char* name, int most = 100'000) : AnyRecords(name), most(most) {}

    const Dict<std::string, T>& all() const { return records; }
    const T* find(const std::string& key) const { return records.find(key); }
    const T& get(const std::string& key) const { return records.get(key, fresh); }  // as new when there is none

    T& change(const std::string& key) {                // makes it when there is none
        if (!records.has(key) && records.count() >= most) throw Refusal{503, std::string("too many ") + name};
        remember(key);
        return records[key];
    }
    void remove(std::string key) {
        if (!records.has(key)) return;
        remember(key);
        records.remove(key);
    }

private:
    void remember(const std::string& key) {
        noteChange(key);
        if (const T* before = records.find(key)) undoBy([this, key, before = *before] { records.set(key, before); });
        else undoBy([this, key] { records.remove(key); });
    }
    void read(JsonNode node) override { node ? record::read(node, records) : records.clear(); }
    List<std::string> keys() const override {
        List<std::string> keys;
        for (const auto& [key, record] : records) keys.add(key);
        return keys;
    }
    void readOne(const std::string& key, JsonNode node) override {
        if (node.isNull()) records.remove(key);
        else record::read(node, records[key] = fresh);
    }
    void writeOne(const std::string& key, JsonWriter& out) const override { records.has(key) ? record::write(out, records.at(key)) : out.null(); }

    Dict<std::string, T> records;
    const T fresh{};
    const int most;
};

// A field for long JSON, such as a cloud save. It lies in a file of its own, so that other changes need not write it again.
class FiledJson {
public:
    FiledJson() = default;
    bool empty() const { return file.empty(); }
    std::string load() const;                          // throws when its file can't be read
    void store(const std::string& json);               // "": none
    void take(FiledJson& other);                       // moves it here

    // From a field of a record, which holds the file's name. Earlier servers kept the JSON itself there.
    explicit FiledJson(std::string_view text);
    const std::string& text() const { return file; }

private:
    bool hasFile() const { return !file.empty() && file.find('{') == file.npos; }
    std::string file;
};
