#include "Saved.h"
#include "engine/data/Cipher.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <unistd.h>
#include <utility>

namespace fs = std::filesystem;

namespace {

// The file's first line holds all records. While that is short every call writes it anew. Else a call adds a line
// [[kind, key, record], ...] of what it changed, until those lines are as long as the first.
std::string stateFile;
size_t wholeSize = 0, addedSize = 0;
constexpr size_t kShort = 32 << 10;

List<AnyRecords*>& kinds() {
    static List<AnyRecords*> kinds;
    return kinds;
}

// What atomically() has done so far.
struct Work {
    List<std::function<void()>> undos;
    std::set<std::pair<const AnyRecords*, std::string>> changed;
    List<fs::path> replaced;           // files that go once the rest is saved
};
std::optional<Work> work;

Work& workUnderWay() {
    if (!work) throw Failure("records are changed only inside atomically()");
    return *work;
}

// ---- Files -----------------------------------------------------------------------------------------------------------

struct Descriptor {
    int id;
    ~Descriptor() { if (id >= 0) ::close(id); }
};

Failure cantWrite(const fs::path& file) { return Failure("can't write " + file.string() + ": " + std::strerror(errno)); }

void flushTo(const fs::path& file, int how, std::string_view text) {
    const Descriptor out{::open(file.c_str(), O_WRONLY | O_CLOEXEC | how, 0600)};
    if (out.id < 0) throw cantWrite(file);
    while (!text.empty()) {
        const ssize_t written = ::write(out.id, text.data(), text.size());
        if (written > 0) text.remove_prefix(size_t(written));
        else if (errno != EINTR) throw cantWrite(file);
    }
    if (::fdatasync(out.id) != 0) throw cantWrite(file);
}

// Written aside, flushed and renamed: a kill at any moment leaves the old or the new file.
void writeFile(const fs::path& file, const std::string& text) {
    const std::string aside = file.string() + ".new";
    flushTo(aside, O_CREAT | O_TRUNC, text);
    if (::rename(aside.c_str(), file.c_str()) != 0) throw cantWrite(file);
    const Descriptor folder{::open(fs::absolute(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (folder.id >= 0) ::fsync(folder.id);
}

void removeFile(const fs::path& file) {                // one that stays only takes room
    std::error_code ignored;
    fs::remove(file, ignored);
}

fs::path filed(const std::string& name) { return fs::path(stateFile + ".files") / fs::path(name).filename(); }

void readChanges(JsonNode changes) {
    for (int i = 0; i < changes.count(); ++i)
        for (AnyRecords* kind : kinds())
            if (changes[i][0].text() == kind->name) kind->readOne(std::string(changes[i][1].text()), changes[i][2]);
}

// A last line without its end was cut off by a kill, and its call was never answered.
void readAll() {
    const std::string file = readFile(stateFile);
    const std::string_view text = file;
    size_t end = text.find('\n');
    const JsonText json = JsonText::parse(text.substr(0, end), stateFile);
    for (AnyRecords* kind : kinds()) kind->read(json.root().find(kind->name));
    if (end == text.npos) return;
    const size_t first = end + 1;
    for (size_t start = first; (end = text.find('\n', start)) != text.npos; start = end + 1)
        readChanges(JsonText::parse(text.substr(start, end - start), stateFile).root());
    if (text.ends_with('\n')) wholeSize = first, addedSize = text.size() - first;
}

void writeAll() {
    JsonWriter out;
    out.beginObject();
    for (const AnyRecords* kind : kinds()) {
        out.field(kind->name);
        kind->write(out);
    }
    out.endObject();
    const std::string line = out.take() + '\n';
    writeFile(stateFile, line);
    wholeSize = line.size(), addedSize = 0;
}

void writeChanges() {
    if (wholeSize < kShort || addedSize > wholeSize) return writeAll();
    JsonWriter out;
    out.beginArray();
    for (const auto& [kind, key] : work->changed) {
        out.beginArray();
        out.value(std::string_view(kind->name));
        out.value(std::string_view(key));
        kind->writeOne(key, out);
        out.endArray();
    }
    out.endArray();
    const std::string line = out.take() + '\n';
    const size_t whole = std::exchange(wholeSize, 0);  // after a failure nothing is added to what may be half a line
    flushTo(stateFile, O_APPEND, line);
    wholeSize = whole, addedSize += line.size();
}

}  // namespace

std::string readFile(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw Failure("can't read " + file);
    return {std::istreambuf_iterator<char>(in), {}};
}

// ---- Records ---------------------------------------------------------------------------------------------------------

AnyRecords::AnyRecords(const char* name) : name(name) { kinds().add(this); }
void AnyRecords::noteChange(const std::string& key) const { workUnderWay().changed.emplace(this, key); }
void undoBy(std::function<void()> undo) { workUnderWay().undos.add(std::move(undo)); }

void openSaved(const std::string& file) {
    List<std::string> names;
    for (const AnyRecords* kind : kinds()) {
        if (names.contains(kind->name)) throw Failure(std::string("two kinds of records are called ") + kind->name);
        names.add(kind->name);
    }
    stateFile = file;
    if (!fs::exists(file)) return;
    try {
        readAll();
    } catch (const Failure& failure) {
        for (AnyRecords* kind : kinds()) kind->read({});
        std::string aside = file + ".bad";
        for (int i = 2; fs::exists(aside); ++i) aside = file + ".bad" + std::to_string(i);
        fs::rename(file, aside);
        std::cerr << "The server starts anew; its file is kept as " << aside << " (" << failure.what() << ")\n";
    }
}

void atomically(const std::function<void()>& changes) {
    if (work) return changes();                        // as a part of the outer one
    work.emplace();
    try {
        changes();
        if (!work->changed.empty()) writeChanges();
    } catch (...) {
        for (; !work->undos.empty(); work->undos.pop_back()) work->undos.back()();
        work.reset();
        throw;
    }
    for (const fs::path& file : work->replaced) removeFile(file);
    work.reset();
}

// ---- Long texts: a new one gets a new file, which counts once the records that name it are saved -------------------------

std::string FiledJson::load() const { return hasFile() ? readFile(filed(file)) : file; }

void FiledJson::store(const std::string& json) {
    Work& now = workUnderWay();
    if (hasFile()) now.replaced.add(filed(file));
    file = json.empty() ? "" : cipher::guid() + ".json";
    if (file.empty()) return;
    const fs::path path = filed(file);
    now.undos.add([path] { removeFile(path), removeFile(path.string() + ".new"); });
    fs::create_directories(path.parent_path());
    writeFile(path, json);
}
