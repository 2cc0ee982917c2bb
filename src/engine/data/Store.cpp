#include "engine/data/Store.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include <atomic>
#include <cerrno>
#include <condition_variable>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <sys/file.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace {

constexpr char kAside[] = "~";  // ends the names of files that are not complete yet
constexpr char kList[] = "~complete";  // lines "+name" and "-name": files that are complete, and those to remove

struct Job {
    std::string name;
    std::optional<std::string> content;  // none = remove the file
    std::function<std::string(std::string)> seal;  // makes the file's bytes out of the content; may be empty
    bool doubted = false;                // the file may not be what was written last: write it though nothing seems to have changed

    std::optional<std::string> sealed() const { return content && seal ? seal(*content) : content; }
};

struct Descriptor {
    int id;
    ~Descriptor() { if (id >= 0) ::close(id); }
};

[[noreturn]] void failed(const std::string& what) { throw Failure(what + ": " + std::strerror(errno)); }

bool isName(const std::string& name) {  // a plain file name, not a path, and none of the store's own
    return !name.empty() && name != "." && name.size() <= 200 && !name.starts_with(kAside) && !name.ends_with(kAside) &&
           name.find("..") == name.npos && name.find_first_of(std::string_view("/\n\0", 3)) == name.npos;
}

void check(const std::string& name) {
    if (!isName(name)) throw Failure("no file may be called \"" + name + '"');
}

const Job* find(const List<Job>& jobs, const std::string& name) {
    for (const Job& job : jobs)
        if (job.name == name) return &job;
    return nullptr;
}

void replace(List<Job>& jobs, Job job) {
    const Job* old = find(jobs, job.name);
    if (!old) return jobs.add(std::move(job));
    job.doubted |= old->doubted;
    jobs[old - jobs.data()] = std::move(job);
}

void writeFile(const std::string& path, std::string_view content) {
    const Descriptor file{::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600)};
    if (file.id < 0) failed(path);
    while (!content.empty()) {
        const ssize_t written = ::write(file.id, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) failed(path);
        content.remove_prefix(size_t(written));
    }
    if (::fsync(file.id) != 0) failed(path);
}

// Unlike wholeFile() it tells a missing file (none) from one that the disk can't give (throws).
std::optional<std::string> readFile(const std::string& path) {
    const Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    if (file.id < 0 && errno == ENOENT) return {};
    if (file.id < 0) failed(path);
    std::string content;
    for (char part[65536];;) {
        const ssize_t size = ::read(file.id, part, sizeof part);
        if (size < 0 && errno == EINTR) continue;
        if (size < 0) failed(path);
        if (size == 0) return content;
        content.append(part, size_t(size));
    }
}

}  // namespace

struct Store::Writer {
    explicit Writer(const std::string& root) : root(root), folder{::open(root.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)} {
        // No other error of the lock, such as that of a disk without locks, keeps the game from starting.
        if (::flock(folder.id, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) throw InUse("another copy has the folder " + root);
        refuseForeign();
        clearUp();
        thread = std::thread([this] { run(); });
    }
    ~Writer() {
        {
            const std::lock_guard lock(mutex);
            ending = true;
        }
        changed.notify_all();
        thread.join();
    }

    void run() {
        std::unique_lock lock(mutex);
        for (;;) {
            changed.wait(lock, [&] { return done != asked || ending; });
            if (done == asked) return;
            const uint64_t round = asked;
            writing = std::exchange(ready, {});
            lock.unlock();
            const bool written = writing.empty() || writeAll();
            lock.lock();
            refused = !written;
            if (!written)
                for (Job& job : writing)
                    if (!find(ready, job.name)) ready.add(std::move(job));  // tried again with the next frame's files
            writing.clear();
            done = round;
            changed.notify_all();
        }
    }

    // What this user may not read, such as the files of a start as root, is sound: get() would put it aside like damaged ones.
    void refuseForeign() const {
        const auto refuse = [](const std::string& path) { if (::eaccess(path.c_str(), R_OK) != 0 && errno == EACCES) failed(path); };
        refuse(root);
        std::error_code error;
        for (const auto& entry : std::filesystem::directory_iterator(root, error))
            if (entry.is_regular_file(error)) refuse(entry.path());
    }

    // What a kill left: complete files take their places, the others go.
    void clearUp() {
        try {
            listed = readFile(root + kList).value_or("");
            finishListed();
            for (const auto& entry : std::filesystem::directory_iterator(root))
                if (entry.path().native().ends_with(kAside)) ::unlink(entry.path().c_str());
        } catch (const std::exception& error) {
            Log::error("can't use the folder " + root + ": " + error.what());
        }
    }

    // False when the disk refuses.
    bool writeAll() {
        try {
            finishListed();
            std::string list;
            for (const Job& job : writing) list += writeAside(job);
            if (list.empty()) return true;
            writeFile(aside(kList), list);
            ::fsync(folder.id);                      // what the list names is there before the list
            if (::rename(aside(kList).c_str(), (root + kList).c_str()) != 0) failed(root + kList);
            listed = list;                           // from here on the frame counts
            finishListed();
            return true;
        } catch (const Failure& error) {
            Log::once(Log::Level::Error, std::string("can't save ") + error.what());
            for (const Job& job : writing) onDisk.erase(job.name);
            return false;
        }
    }

    // Gives the job's line of the list; none when there is nothing to do.
    std::string writeAside(const Job& job) {
        if (job.doubted || !job.content) onDisk.erase(job.name);
        if (!job.content) return '-' + job.name + '\n';
        std::string content;
        try {
            content = *job.sealed();
        } catch (const std::exception& error) {      // this content never can be, so the others don't wait for it
            Log::once(Log::Level::Error, "can't save " + job.name + ": " + error.what());
            dropped = true;
            return {};
        }
        const size_t hash = std::hash<std::string>()(content);
        if (std::exchange(onDisk[job.name], hash) == hash) return {};
        writeFile(aside(job.name), content);
        return '+' + job.name + '\n';
    }

    // The list may have been begun before: a file that is not there any more is done.
    void finishListed() {
        if (listed.empty()) return;
        ::fsync(folder.id);                          // and the list before the first file takes its place
        for (const std::string& line : text::split(listed, '\n')) {
            if (line.empty() || !isName(line.substr(1))) continue;
            const std::string name = line.substr(1), path = root + name;
            const int result = line[0] == '+' ? ::rename(aside(name).c_str(), path.c_str()) : line[0] == '-' ? ::unlink(path.c_str()) : 0;
            if (result != 0 && errno != ENOENT) failed(path);
        }
        ::fsync(folder.id);
        if (::unlink((root + kList).c_str()) != 0 && errno != ENOENT) failed(root + kList);
        ::fsync(folder.id);                          // an old list must never meet the next frame's unfinished files
        listed.clear();
    }

    std::string aside(const std::string& name) const { return root + name + kAside; }

    const std::string root;
    const Descriptor folder;                         // holds the lock
    std::string listed;                              // the list on the disk, until it is finished
    List<Job> thisFrame;                             // the main thread's own
    std::unordered_map<std::string, size_t> onDisk;  // hashes of what was written; the writer's own while it is at work
    std::atomic<bool> dropped = false;               // a content that could not be sealed

    std::mutex mutex;                                // guards what follows
    std::condition_variable changed;
    List<Job> ready, writing;                        // the newest content of each file; what the writer is at (it only reads it)
    uint64_t asked = 0, done = 0;                    // rounds: how often files were handed over, and up to which they are dealt with
    bool ending = false;
    std::atomic<bool> refused = false;               // the last round; failing() reads it without the mutex

    std::thread thread;
};

Store::Store(std::string folder) : root(std::move(folder)) {
    if (!root.ends_with('/')) root += '/';
    std::error_code error;
    std::filesystem::create_directories(root, error);
    writer = std::make_unique<Writer>(root);
}

Store::~Store() { flush(); }

void Store::put(const std::string& name, std::string content, std::function<std::string(std::string)> seal) {
    check(name);
    replace(writer->thisFrame, {name, std::move(content), std::move(seal)});
}

void Store::remove(const std::string& name) {
    check(name);
    replace(writer->thisFrame, {name, {}, {}});
}

std::optional<std::string> Store::get(const std::string& name) {
    check(name);
    if (const Job* job = find(writer->thisFrame, name)) return job->sealed();
    {
        const std::lock_guard lock(writer->mutex);
        for (const List<Job>* jobs : {&writer->ready, &writer->writing})
            if (const Job* job = find(*jobs, name)) return job->sealed();
    }
    try {
        return readFile(root + name);
    } catch (const Failure& error) {
        Log::error(std::string("can't read ") + error.what());
        flush();                                     // the writer rests after it
        ::rename((root + name).c_str(), (root + freeNameBeside(name)).c_str());
        writer->onDisk.erase(name);
        return {};
    }
}

bool Store::has(const std::string& name) {
    check(name);
    if (const Job* job = find(writer->thisFrame, name)) return job->content.has_value();
    const std::lock_guard lock(writer->mutex);
    for (const List<Job>* jobs : {&writer->ready, &writer->writing})
        if (const Job* job = find(*jobs, name)) return job->content.has_value();
    std::error_code error;
    return std::filesystem::exists(root + name, error);
}

std::string Store::freeNameBeside(const std::string& name) {
    std::string kept = name + ".bad";
    for (int i = 2; has(kept); ++i) kept = name + ".bad" + std::to_string(i);
    return kept;
}

void Store::copyAside(const std::string& name) {
    const std::optional<std::string> content = get(name);
    if (!content) return;
    const std::string kept = freeNameBeside(name);
    Log::warn(name + " is kept as " + root + kept);
    put(kept, *content);
}

void Store::keepAside(const std::string& name) {
    copyAside(name);
    replace(writer->thisFrame, {.name = name, .doubted = true});
}

bool Store::changed() const { return !writer->thisFrame.empty(); }
bool Store::failing() const { return writer->refused; }
uint64_t Store::round() const { return writer->asked; }  // only this thread changes it
bool Store::holds(uint64_t round) const {
    const std::lock_guard lock(writer->mutex);
    return writer->done >= round && !writer->refused;  // a refused round is done too, but its files still wait
}

void Store::frame() {
    if (writer->thisFrame.empty()) return;
    {
        const std::lock_guard lock(writer->mutex);
        for (Job& job : writer->thisFrame) replace(writer->ready, std::move(job));
        ++writer->asked;
    }
    writer->thisFrame.clear();
    writer->changed.notify_all();
}

bool Store::flush() {
    frame();
    std::unique_lock lock(writer->mutex);
    const uint64_t round = ++writer->asked;  // tries again what failed before
    writer->changed.notify_all();
    writer->changed.wait(lock, [&] { return writer->done >= round; });
    return !writer->dropped.exchange(false) && writer->ready.empty();
}
