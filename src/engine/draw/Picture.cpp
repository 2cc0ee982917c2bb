#include "engine/draw/Picture.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/draw/Kept.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Shown.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Named.h"
#include "engine/draw/art/Rules.h"
#include "engine/object/Time.h"
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_set>

namespace {

constexpr size_t kHeld = 16 << 20;     // bytes of pixels held beside the atlas; dropped ones are made or read again when it needs them
constexpr int kLevels = 4;             // whole, half, quarter, eighth

using Maker = Pictures::Maker;

// Drawn on whichever thread comes first: a worker, or the main thread when it can't wait.
struct Job {
    std::string name, key;             // key: in the folder of kept pictures
    float density;                     // pixels a canvas unit
    Maker make;
    std::function<void()> work;        // done in place of making a picture
    bool queued = false;               // counts as pending
    enum State : uint8_t { Waiting, Running, Done };
    std::atomic<State> state = Waiting;
    Ready result;
};

struct Entry {
    std::string name;
    float density = 0;                 // of the screen that it was made for; 0 = not made
    Vec2 size;                         // canvas units
    Vec2 pixels;                       // the same in its own pixels
    int longest = 0;                   // pixels, of the part that has colour
    Picture::Margins margins;
    Colour tone{0, 0, 0, 0};
    uint64_t namedIn = 0;              // the last frame in which somebody asked for it by name
    std::shared_ptr<Job> job;
    std::optional<Ready> ready;        // its pixels, as long as there is room to hold them
    std::array<Shown, kLevels> shown;  // its copies in the atlas, whole to eighth
};

struct Registry {
    std::deque<Entry> entries{{}};     // by id; 0 = none
    std::unordered_map<std::string_view, uint32_t> ids;
    std::unordered_map<std::string, std::string> described;  // what else decides the look of a name
    std::vector<std::pair<std::string, Maker>> sources;
    std::deque<Entry*> underWay, holding;                    // with a job, with pixels; the oldest first
    size_t held = 0;                                         // bytes
    bool inBackground = false;
    List<std::shared_ptr<Job>> lacking;                      // in this frame so far
    List<std::string> missing;                               // in the one on the screen
    double heldSince = -1;                                   // when frames began to be held back, s; -1 = they aren't
    bool heldBack = false;                                   // the last frame was
};
Registry& pictures() {                 // names may be looked up before main()
    static Registry all;
    return all;
}

void run(Job& job) {
    try {
        if (job.work) return job.work();
        if (std::optional<Ready> kept = Kept::read(job.key)) {
            job.result = std::move(*kept);
            return;
        }
        job.result = readyOf(job.make(job.name));
        if (job.density == Art::density) Kept::write(job.key, job.result);  // else it was drawn for a screen of another size
    } catch (const std::exception& error) {
        Log::once(Log::Level::Error, "picture " + job.name + ": " + error.what());
        job.result = readyOf(art::standIn(job.name));
    }
}

class Workers {
public:
    void add(std::shared_ptr<Job> job) {
        const std::lock_guard lock(mutex);
        start();
        job->queued = true;
        ++open;
        waiting.push_back(std::move(job));
        wake.notify_one();
    }
    // Begun only while nothing else waits.
    void addAhead(std::deque<std::shared_ptr<Job>> jobs) {
        const std::lock_guard lock(mutex);
        std::ranges::move(jobs, std::back_inserter(ahead));
        start();
        wake.notify_all();
    }
    // Ends the job, here if no worker has begun it.
    void finish(Job& job) {
        std::unique_lock lock(mutex);
        if (job.state == Job::Waiting) {
            job.state = Job::Running;
            lock.unlock();
            run(job);
            lock.lock();
            job.state = Job::Done;
            open -= job.queued;
        }
        done.wait(lock, [&] { return job.state == Job::Done; });
    }
    int pending() {
        const std::lock_guard lock(mutex);
        return open;
    }
    bool allDone(const List<std::shared_ptr<Job>>& jobs, double patience) {
        std::unique_lock lock(mutex);
        return done.wait_for(lock, std::chrono::duration<double>(patience), [&] {
            return std::ranges::all_of(jobs, [](const auto& job) { return job->state == Job::Done; });
        });
    }
    void stop() {
        for (std::jthread& thread : threads) thread.request_stop();
        threads.clear();  // joins; what still waits is drawn when it is needed
    }
    ~Workers() { stop(); }

private:
    void start() {
        if (threads.empty())
            for (unsigned i = 0; i < clamp(std::thread::hardware_concurrency(), 2u, 9u) - 1; ++i)
                threads.emplace_back([this, i](std::stop_token stop) { work(stop, i % 3 == 0); });  // only a third also draws ahead: memory stays low
    }
    void work(std::stop_token stop, bool alsoAhead) {
        std::unique_lock lock(mutex);
        while (wake.wait(lock, stop, [&] { return !waiting.empty() || (alsoAhead && !ahead.empty()); }) && !stop.stop_requested()) {
            std::deque<std::shared_ptr<Job>>& from = waiting.empty() ? ahead : waiting;
            const std::shared_ptr<Job> job = std::move(from.front());
            from.pop_front();
            if (job->state != Job::Waiting) continue;
            job->state = Job::Running;
            lock.unlock();
            run(*job);
            lock.lock();
            job->state = Job::Done;
            open -= job->queued;
            done.notify_all();
        }
    }
    std::mutex mutex;
    std::condition_variable_any wake, done;
    std::deque<std::shared_ptr<Job>> waiting, ahead;
    int open = 0;
    std::vector<std::jthread> threads;
};
Workers& workers() {
    static Workers all;
    return all;
}

std::shared_ptr<Job> jobFor(const std::string& name) {
    auto job = std::make_shared<Job>();
    job->name = name;
    job->density = Art::density;
    const auto more = pictures().described.find(name);
    job->key = name + '|' + (more == pictures().described.end() ? "" : more->second) + '|' + std::to_string(job->density);
    job->make = Art::draw;
    for (const auto& [prefix, make] : pictures().sources)
        if (name.starts_with(prefix)) job->make = make;
    return job;
}

Colour toneOf(const Ready& ready) {
    constexpr int kLooks = 16;         // each way, over the middle half
    float sum[4] = {};
    for (int i = 0; i < kLooks * kLooks; ++i) {
        const int x = ready.width / 4 + ready.width * (i % kLooks) / (2 * kLooks) - ready.left;
        const int y = ready.height / 4 + ready.height * (i / kLooks) / (2 * kLooks) - ready.top;
        if (x < 0 || y < 0 || x >= ready.pixels.width || y >= ready.pixels.height) continue;
        for (int c = 0; c < 4; ++c) sum[c] += float(ready.pixels.at(x, y)[c]);
    }
    if (sum[3] <= 0) return {0, 0, 0, 0};
    return {sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3], sum[3] / (255 * kLooks * kLooks)};
}

// Whether a picture can be drawn at once: its pixels are there, or a copy of some size is in the atlas.
bool atHand(const Entry& entry) {
    return entry.ready || std::ranges::any_of(entry.shown, [](const Shown& shown) { return Atlas::holds(shown.place); });
}

void makeAnew(Entry& entry) {
    if (entry.job && entry.job->density == Art::density) return;
    entry.job = jobFor(entry.name);
    workers().add(entry.job);
    pictures().underWay.push_back(&entry);
}
void startDrawing(Entry& entry) {
    if (entry.density != Art::density || !atHand(entry)) makeAnew(entry);
}

void hold(Entry& entry, Ready ready) {
    Registry& all = pictures();
    const auto drop = [&](Entry& old) {
        all.held -= old.ready->pixels.rgba.size();
        old.ready.reset();
        all.holding.erase(std::ranges::find(all.holding, &old));
    };
    if (entry.ready) drop(entry);
    all.held += ready.pixels.rgba.size();
    while (all.held > kHeld && !all.holding.empty()) drop(*all.holding.front());
    entry.ready = std::move(ready);
    all.holding.push_back(&entry);
}

// Makes a picture's pixels, and waits for them.
void fetch(Entry& entry) {
    if (!entry.job || entry.job->density != Art::density) entry.job = jobFor(entry.name);
    workers().finish(*entry.job);
    if (entry.density != entry.job->density) entry.shown = {};
    entry.density = entry.job->density;
    hold(entry, std::move(entry.job->result));
    entry.job = nullptr;
    entry.pixels = {float(entry.ready->width), float(entry.ready->height)};
    entry.longest = std::max(entry.ready->pixels.width, entry.ready->pixels.height);
    entry.size = entry.pixels / entry.ready->density;
    entry.margins = entry.ready->margins;
    entry.tone = toneOf(*entry.ready);
}

// After the screen's size has changed, the picture as it was drawn for the former size serves until it is drawn anew, which
// begins here. So does a copy of another size until the pixels are read back.
bool formerServes(Entry& entry) {
    if (!Pictures::mayLag || entry.density == 0 || (entry.density == Art::density && entry.ready)) return false;
    makeAnew(entry);
    return entry.job->state != Job::Done;
}

Entry& known(Entry& entry) {           // makes its size, margins and tone known
    if (entry.density != Art::density && !formerServes(entry)) fetch(entry);
    return entry;
}
Entry& known(uint32_t id) { return id ? known(pictures().entries[id]) : pictures().entries[0]; }

// What worker threads have drawn may never be shown: it, too, must count among what is held.
void takeFinished() {
    for (std::deque<Entry*>& all = pictures().underWay; !all.empty(); all.pop_front()) {
        const Job* job = all.front()->job.get();
        if (job && job->state != Job::Done) return;
        if (job && job->density == Art::density) fetch(*all.front());
    }
}

bool isOpaque(const Pixels& pixels) {
    constexpr int kStep = 4;           // a smaller gap would go unseen
    for (int y = 0; y < pixels.height; y += kStep)
        for (int x = 0; x < pixels.width; x += kStep)
            if (pixels.at(x, y)[3] < 255) return false;
    return true;
}

void place(Entry& entry, int level) {
    if (!entry.ready) fetch(entry);
    const Ready& ready = *entry.ready;
    const int by = 1 << level;
    const Vec2 solid{float(ready.pixels.width), float(ready.pixels.height)};
    entry.shown[size_t(level)] = {
        .place = Atlas::put(level ? shrunk(ready.pixels, by) : ready.pixels),
        .solid = {float(ready.left) / entry.pixels.x, 1 - (float(ready.top) + solid.y) / entry.pixels.y,
                  solid.x / entry.pixels.x, solid.y / entry.pixels.y},
        .texels = solid / float(by),
        .opaque = isOpaque(ready.pixels)};
    takeFinished();                    // only now: it may drop the pixels of any other
}

}  // namespace

const Shown& shownOf(const Picture& picture, float width, float height) {
    Entry& entry = known(picture.id);
    // Smoothing looks at four texels: of more than two to a pixel each way some would be left out. A little early, as the
    // world at its usual size is just above that, and a smaller copy is read faster.
    float share = std::max(width / entry.pixels.x, height / entry.pixels.y);
    int level = 0;
    for (; level + 1 < kLevels && share < 0.55f; ++level) share *= 2;
    // Larger than a page: that has a border of 2 texels to hold, too, and a smaller copy is rounded up by 1.
    while (level + 1 < kLevels && entry.longest >> level > Atlas::side() - 3) ++level;
    const Shown& shown = entry.shown[size_t(level)];
    if (Atlas::holds(shown.place)) return shown;
    if (formerServes(entry))
        for (const Shown& other : entry.shown)
            if (Atlas::holds(other.place)) return other;
    place(entry, level);
    return shown;
}

Picture::Picture(std::string_view name) {
    if (name.empty()) return;
    const auto known = pictures().ids.find(name);
    if (known != pictures().ids.end()) {
        id = known->second;
    } else {
        id = uint32_t(pictures().entries.size());
        pictures().entries.emplace_back().name = name;
        pictures().ids.emplace(pictures().entries.back().name, id);  // the key is the entry's own text
    }
    Entry& entry = pictures().entries[id];
    entry.namedIn = Time::frames();
    if (pictures().inBackground) startDrawing(entry);
}

const std::string& Picture::name() const { return pictures().entries[id].name; }
Vec2 Picture::size() const { return known(id).size; }
Picture::Margins Picture::margins() const { return known(id).margins; }
Colour Picture::tone() const { return known(id).tone; }

void Picture::describe(std::string_view name, std::string_view chineseName, int quality) {
    Art::describe(name, chineseName, quality);
    std::string more = std::string(chineseName) + '/' + std::to_string(quality);
    std::string& before = pictures().described[std::string(name)];
    if (before == more) return;
    before = std::move(more);
    Pictures::forget(name);
}

bool parseValue(std::string_view text, Picture& picture) {
    picture = Picture(text);
    return true;
}

void Pictures::source(std::string_view prefix, Maker make) {
    std::erase_if(pictures().sources, [&](const auto& source) { return source.first == prefix; });
    pictures().sources.emplace_back(prefix, std::move(make));
}

void Pictures::prefetch(const List<std::string>& names) {
    for (const std::string& name : names)
        if (const Picture picture(name); picture) startDrawing(pictures().entries[picture.id]);
}

void Pictures::doAhead(const List<std::function<void()>>& works) {
    std::deque<std::shared_ptr<Job>> jobs;
    for (const std::function<void()>& work : works) jobs.emplace_back(std::make_shared<Job>())->work = work;
    workers().addAhead(std::move(jobs));
}

void Pictures::drawAhead() {
    List<std::function<void()>> works;
    std::unordered_set<std::string> known{""};
    const auto add = [&](const std::string& name) {
        if (!known.insert(name).second) return;
        works.add([job = jobFor(name)] {
            if (job->density == Art::density && Kept::hasRoom() && !Kept::has(job->key)) run(*job);
            job->result = {};          // only its file was wanted
        });
    };
    for (const Entry& entry : pictures().entries) add(entry.name);  // the next screen's, as that is made already
    for (const List<std::string>& names : {art::allNamed(), art::pictureNames()}) std::ranges::for_each(names, add);
    for (const auto& [name, more] : pictures().described) add(name);
    doAhead(works);
}

void Pictures::inBackground(bool on) {
    pictures().inBackground = on && mayLag;
    for (Entry& entry : pictures().entries)  // a scene is made before any of it can ask for this
        if (pictures().inBackground && !entry.name.empty() && entry.namedIn == Time::frames()) startDrawing(entry);
}

bool Pictures::inBackground() { return pictures().inBackground; }

bool Pictures::ready(const Picture& picture) {
    Entry& entry = pictures().entries[picture.id];
    if (!picture) return false;
    if (!mayLag || (entry.density == Art::density && atHand(entry))) return true;
    makeAnew(entry);
    if (entry.job->state == Job::Done || (atHand(entry) && formerServes(entry))) return true;
    pictures().lacking.add(entry.job);
    return false;
}

void Pictures::await(std::string name, std::function<void()> work) {
    const auto job = std::make_shared<Job>();
    job->name = std::move(name);
    job->work = std::move(work);
    workers().add(job);
    pictures().lacking.add(job);
}

bool Pictures::lacking() { return !pictures().lacking.empty(); }

bool Pictures::waitBriefly() {
    constexpr double kMoment = 0.008;  // seconds: most are only read back
    List<std::shared_ptr<Job>>& lacking = pictures().lacking;
    if (lacking.empty() || pictures().inBackground || !workers().allDone(lacking, kMoment)) return false;
    return lacking.clear(), true;
}

bool Pictures::holdBack() {
    constexpr double kPatience = 10;   // seconds: only for a picture that never comes
    Registry& all = pictures();
    const double now = Clock::realSeconds();
    if (all.lacking.empty() || all.inBackground) all.heldSince = -1;
    else if (all.heldSince < 0) all.heldSince = now;
    all.heldBack = all.heldSince >= 0 && now - all.heldSince < kPatience;
    if (!all.heldBack) all.missing.clear();
    for (const std::shared_ptr<Job>& job : std::exchange(all.lacking, {}))
        if (!all.heldBack && !all.inBackground) all.missing.add(job->name);
    return all.heldBack;
}

bool Pictures::heldBack() { return pictures().heldBack; }

const List<std::string>& Pictures::missing() { return pictures().missing; }

bool Pictures::lagging() { return pictures().inBackground && pending() > 0; }

void Pictures::keepIn(const std::string& folder) { Kept::in(folder); }
void Pictures::stop() { workers().stop(); }
int Pictures::pending() { return workers().pending(); }

void Pictures::forget(std::string_view name) {
    const auto at = pictures().ids.find(name);
    if (at == pictures().ids.end()) return;
    Entry& entry = pictures().entries[at->second];
    entry.job = nullptr;
    entry.density = 0;
}
