#include "Saved.h"
#include "engine/data/Cipher.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

std::string stateFile;

List<AnyRecords*>& kinds() {
    static List<AnyRecords*> kinds;
    return kinds;
}

// What atomically() has done so far.
struct Work {
    List<std::function<void()>> undos;
    List<fs::path> replaced;           // files that go once the rest is saved
};
std::optional<Work> work;

Work& workUnderWay() {
    if (!work) throw Failure("records are changed only inside atomically()");
    return *work;
}

// ---- Files -----------------------------------------------------------------------------------------------------------

std::string readFile(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw Failure("can't read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

// Written aside, flushed and renamed: a kill at any moment leaves the old or the new file.
void writeFile(const fs::path& file, const std::string& text) {
    const auto check = [&](bool done) {
        if (!done) throw Failure("can't write " + file.string() + ": " + std::strerror(errno));
    };
    struct Descriptor {
        int id;
        ~Descriptor() { if (id >= 0) ::close(id); }
    };
    const std::string aside = file.string() + ".new";
    {
        const Descriptor out{::open(aside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
        check(out.id >= 0);
        for (size_t at = 0; at < text.size();) {
            const ssize_t written = ::write(out.id, text.data() + at, text.size() - at);
            check(written > 0 || errno == EINTR);
            if (written > 0) at += size_t(written);
        }
        check(::fsync(out.id) == 0);
    }
    check(::rename(aside.c_str(), file.c_str()) == 0);
    const Descriptor folder{::open(fs::absolute(file).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (folder.id >= 0) ::fsync(folder.id);
}

void removeFile(const fs::path& file) {                // one that stays only takes room
    std::error_code ignored;
    fs::remove(file, ignored);
}

fs::path filed(const std::string& name) { return fs::path(stateFile + ".files") / fs::path(name).filename(); }

void readAll() {
    const JsonText json = JsonText::parse(readFile(stateFile), stateFile);
    for (AnyRecords* kind : kinds()) kind->read(json.root().find(kind->name));
}

void writeAll() {
    JsonWriter out;
    out.beginObject();
    for (const AnyRecords* kind : kinds()) {
        out.field(kind->name);
        kind->write(out);
    }
    out.endObject();
    writeFile(stateFile, out.take());
}

}  // namespace

// ---- Records ---------------------------------------------------------------------------------------------------------

AnyRecords::AnyRecords(const char* name) : name(name) { kinds().add(this); }
void AnyRecords::undoBy(std::function<void()> undo) { workUnderWay().undos.add(std::move(undo)); }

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
        if (!work->undos.empty()) writeAll();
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
