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

// The records are kept in two equal files, so that a damaged one can be replaced by the other. The first line tells how many
// records follow, one a line; each line ends with a tab and its checksum. A call writes a file below kShort anew. To a longer
// one it adds a line [[kind, key, record], ...] of what it changed, until those lines are longer than the rest.
std::string stateFile;
std::string copyFile() { return stateFile + ".copy"; }
size_t wholeSize = 0, addedSize = 0;   // bytes: of the file as last written anew (0: it must be), and of the lines added since
constexpr size_t kShort = 32 << 10;    // bytes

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

void flushTo(const fs::path& file, int openFlags, std::string_view text) {
    const Descriptor out{::open(file.c_str(), O_WRONLY | O_CLOEXEC | openFlags, 0600)};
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

void removeFile(const fs::path& file) {                // failing does no harm: a file that stays only takes room
    std::error_code ignored;
    fs::remove(file, ignored);
}

// Where the text of a FiledJson lies.
fs::path filed(const std::string& name) { return fs::path(stateFile + ".files") / fs::path(name).filename(); }

// ---- Lines -----------------------------------------------------------------------------------------------------------

std::string withSum(std::string_view json) {
    return std::string(json) + '\t' + cipher::hex(cipher::sha256(json).substr(0, 4)) + '\n';
}

// Takes a line as it stands in the file, without its end. Earlier servers wrote no checksums.
bool isSound(std::string_view line) {
    if (const size_t tab = line.find('\t'); tab != line.npos) return withSum(line.substr(0, tab)) == std::string(line) + '\n';
    try {
        return JsonText::parse(line, stateFile), true;
    } catch (const Failure&) {
        return false;
    }
}

// One of the two files, as it was found.
struct Found {
    List<std::string> lines;           // the sound ones, without their checksums
    int lost = 0;                      // damaged lines, and missing ones

    // This file has the other's lines and more: the other has lost its end, which no count and no checksum tells.
    bool goesOnAfter(const Found& other) const {
        return lines.count() > other.lines.count() && std::equal(other.lines.begin(), other.lines.end(), lines.begin());
    }
};

Found findLines(const std::string& path) {
    if (!fs::exists(path)) return {.lost = 1};
    Found found;
    std::string text = readFile(path);
    if (text.find('\n') == text.npos) text += '\n';    // the one line of an earlier server
    // A last line without its end was cut off by a kill, and its call was never answered.
    for (size_t start = 0, end; (end = text.find('\n', start)) != text.npos; start = end + 1) {
        const std::string_view line(text.data() + start, end - start);
        if (isSound(line)) found.lines.emplace_back(line.substr(0, line.find('\t')));
        else ++found.lost;
    }
    if (found.lines.empty()) return {.lost = std::max(1, found.lost)};
    const JsonText first = JsonText::parse(found.lines[0], path);  // the number of records; an earlier server's file has none
    if (first.root().kind() == JsonNode::Kind::Number)
        found.lost += std::max(0, narrow<int>(first.root().whole()) + 1 - found.lines.count() - found.lost);
    return found;
}

void readLine(const std::string& line) {
    const JsonText json = JsonText::parse(line, stateFile);
    const JsonNode root = json.root();
    if (root.kind() == JsonNode::Kind::Object)         // all records of an earlier server
        for (AnyRecords* kind : kinds()) kind->read(root.find(kind->name));
    else if (root.kind() == JsonNode::Kind::Array)
        for (int i = 0; i < root.count(); ++i)
            for (AnyRecords* kind : kinds())
                if (root[i][0].text() == kind->name) kind->readOne(std::string(root[i][1].text()), root[i][2]);
}

std::string lineOf(const std::set<std::pair<const AnyRecords*, std::string>>& changed) {
    JsonWriter out;
    out.beginArray();
    for (const auto& [kind, key] : changed) {
        out.beginArray();
        out.value(std::string_view(kind->name));
        out.value(std::string_view(key));
        kind->writeOne(key, out);
        out.endArray();
    }
    out.endArray();
    return withSum(out.text());
}

// A call counts once the file has it. A copy that can't follow is written anew with the next call.
void alsoToCopy(const std::function<void()>& write) {
    try {
        write();
    } catch (const Failure& failure) {
        std::cerr << failure.what() << '\n';
        wholeSize = 0;
    }
}

void writeAll() {
    int count = 0;
    std::string records;
    for (const AnyRecords* kind : kinds())
        for (const std::string& key : kind->keys()) records += lineOf({{kind, key}}), ++count;
    const std::string all = withSum(std::to_string(count)) + records;
    writeFile(stateFile, all);
    wholeSize = all.size(), addedSize = 0;
    alsoToCopy([&] { writeFile(copyFile(), all); });
}

void writeChanges() {
    if (wholeSize < kShort || addedSize > wholeSize) return writeAll();
    const std::string line = lineOf(work->changed);
    const size_t whole = std::exchange(wholeSize, 0);  // after a failure nothing is added to what may be half a line
    flushTo(stateFile, O_APPEND, line);
    wholeSize = whole, addedSize += line.size();
    alsoToCopy([&] { flushTo(copyFile(), O_APPEND, line); });
}

std::string keepAside(const std::string& file) {
    std::string aside = file + ".bad";
    for (int i = 2; fs::exists(aside); ++i) aside = file + ".bad" + std::to_string(i);
    fs::copy_file(file, aside);
    return aside;
}

// Files of long texts that the records name.
std::set<std::string>& namedFiles() {
    static std::set<std::string> names;
    return names;
}

// Long texts that no record names were left by a kill, and go. After a loss they may be all that is left of a record: they are
// kept as .bad.
void clearFiles(bool afterLoss) {
    std::error_code none;
    for (const fs::directory_entry& entry : fs::directory_iterator(stateFile + ".files", none)) {
        const fs::path& path = entry.path();
        if (namedFiles().contains(path.filename()) || path.extension() == ".bad") continue;
        if (afterLoss) fs::rename(path, path.string() + ".bad", none);
        else removeFile(path);
    }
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
    if (!fs::exists(file) && !fs::exists(copyFile())) return;
    const Found first = findLines(file), copy = findLines(copyFile());
    const bool takesCopy = copy.lost < first.lost || (copy.lost == first.lost && copy.goesOnAfter(first));
    const Found& best = takesCopy ? copy : first;
    int lost = best.lost;              // for good: of the better file
    for (const std::string& line : best.lines) {
        try {
            readLine(line);
        } catch (const Failure& failure) {
            std::cerr << failure.what() << '\n';
            ++lost;
        }
    }
    for (const auto& [path, found] : {std::pair(file, &first), std::pair(copyFile(), &copy)})
        if (fs::exists(path) && (found->lost || (lost && found == &best)))
            std::cerr << path << " is damaged and kept as " << keepAside(path) << "; " << lost << " of its lines are lost\n";
    clearFiles(lost > 0);
    if (lost || first.lost || copy.lost || takesCopy) writeAll();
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

FiledJson::FiledJson(std::string_view text) : file(text) { namedFiles().insert(file); }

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

void FiledJson::take(FiledJson& other) {
    if (hasFile()) workUnderWay().replaced.add(filed(file));
    file = std::exchange(other.file, "");
}
