#include "engine/data/Store.h"
#include "engine/base/Log.h"
#include <atomic>
#include <cerrno>
#include <condition_variable>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <thread>
#include <unistd.h>
#include <utility>

namespace {

constexpr char kAside[] = "~";  // ends the names of files that are not complete yet

struct Job {
    std::string name;
    std::optional<std::string> content;  // none = remove the file
    std::function<std::string(std::string)> seal;

    std::optional<std::string> sealed() const { return content && seal ? seal(*content) : content; }
};

struct Descriptor {
    int id;
    ~Descriptor() { if (id >= 0) ::close(id); }
};

[[noreturn]] void failed(const std::string& what) { throw Failure(what + ": " + std::strerror(errno)); }

void check(const std::string& name) {
    if (name.empty() || name == "." || name.size() > 200 || name.ends_with(kAside) || name.find('/') != std::string::npos ||
        name.find("..") != std::string::npos || name.find('\0') != std::string::npos)
        throw Failure("no file may be called \"" + name + '"');
}

const Job* find(const List<Job>& jobs, const std::string& name) {
    for (const Job& job : jobs)
        if (job.name == name) return &job;
    return nullptr;
}

void replace(List<Job>& jobs, Job job) {
    if (const Job* old = find(jobs, job.name)) jobs[old - jobs.data()] = std::move(job);
    else jobs.add(std::move(job));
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
    explicit Writer(const std::string& root) : root(root), thread([this] { run(); }) {}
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
            List<Job> left = writeAll();
            lock.lock();
            for (Job& job : left)
                if (!find(ready, job.name)) ready.add(std::move(job));  // tried again with the next frame's files
            writing.clear();
            done = round;
            changed.notify_all();
        }
    }

    // All files are complete on the disk before the first one is replaced. Gives back what the disk refused.
    List<Job> writeAll() {
        struct Complete {
            const Job* job;
            size_t hash;
        };
        List<Complete> complete;
        for (const Job& job : writing) {
            std::optional<std::string> content;
            try {
                content = job.sealed();
            } catch (const std::exception& error) {  // it will never work, so the others don't wait for it
                Log::once(Log::Level::Error, "can't save " + job.name + ": " + error.what());
                dropped = true;
                continue;
            }
            const size_t hash = content ? std::hash<std::string>()(*content) : 0;
            if (const auto old = onDisk.find(job.name); content && old != onDisk.end() && old->second == hash) continue;
            try {
                if (content) writeFile(aside(job.name), *content);
            } catch (const Failure& error) {
                Log::once(Log::Level::Error, std::string("can't save ") + error.what());
                return writing;
            }
            complete.add({&job, hash});
        }

        List<Job> left;
        for (const auto& [job, hash] : complete) {
            const std::string path = root + job->name;
            const bool replaced = job->content ? ::rename(aside(job->name).c_str(), path.c_str()) == 0
                                               : ::unlink(path.c_str()) == 0 || errno == ENOENT;
            onDisk.erase(job->name);
            if (replaced && job->content) onDisk[job->name] = hash;
            if (replaced) continue;
            Log::once(Log::Level::Error, "can't replace " + path + ": " + std::strerror(errno));
            left.add(*job);
        }
        if (!complete.empty()) {
            const Descriptor folder{::open(root.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
            if (folder.id >= 0) ::fsync(folder.id);
        }
        return left;
    }

    std::string aside(const std::string& name) const { return root + name + kAside; }

    const std::string root;
    List<Job> thisFrame;                             // the main thread's own
    std::unordered_map<std::string, size_t> onDisk;  // hashes of what was written; the writer's own while it is at work

    std::mutex mutex;                                // guards what follows
    std::condition_variable changed;
    List<Job> ready, writing;                        // the newest content of each file; what the writer is at (it only reads it)
    uint64_t asked = 0, done = 0;                    // rounds
    bool ending = false;
    std::atomic<bool> dropped = false;               // a content that could not be sealed

    std::thread thread;
};

Store::Store(std::string folder) : root(std::move(folder)) {
    if (!root.ends_with('/')) root += '/';
    std::error_code error;
    std::filesystem::create_directories(root, error);
    for (const auto& entry : std::filesystem::directory_iterator(root, error))
        if (entry.path().native().ends_with(kAside)) std::filesystem::remove(entry.path(), error);
    if (error) Log::error("can't use the folder " + root + ": " + error.message());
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
        keepAside(name);
        return {};
    }
}

bool Store::has(const std::string& name) {
    check(name);
    if (const Job* job = find(writer->thisFrame, name)) return job->content.has_value();
    const std::lock_guard lock(writer->mutex);
    for (const List<Job>* jobs : {&writer->ready, &writer->writing})
        if (const Job* job = find(*jobs, name)) return job->content.has_value();
    return std::filesystem::exists(root + name);
}

void Store::keepAside(const std::string& name) {
    check(name);
    flush();
    std::string kept = root + name + ".bad";
    for (int i = 2; std::filesystem::exists(kept); ++i) kept = root + name + ".bad" + std::to_string(i);
    if (::rename((root + name).c_str(), kept.c_str()) == 0) Log::warn(name + " is kept as " + kept);
    writer->onDisk.erase(name);  // the writer rests after a flush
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
