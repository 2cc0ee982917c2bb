/*
 * Opens template folders as bundles, one a frame, and takes them away again. Bundle::open() only
 * queues a path and returns a number; loadNext(), run by the main loop, later loads the folder or
 * cuts the pending, which wakes whoever waits on loading(). Bundles of one path share one Opening,
 * so unloading through one closes it for the others too.
 */
#include "core/Bundle.h"
#include "core/GameObjectPool.h"
#include "engine/object/Loop.h"
#include "engine/object/Pending.h"
#include "engine/object/Templates.h"
#include <filesystem>

namespace {

// Waiting while `pending` is open, loaded while `open` is true; with neither, the load failed or
// the bundle was unloaded.
struct Opening {
    std::string path;
    Pending pending;
    bool open = false;
};
// Entries are never erased, since that would shift the places that existing Bundles refer to.
std::vector<Opening> openings;         // a Bundle's number is its place here + 1

std::string nameOf(std::string_view path) {
    // Both "assets/ui" and "ui" give "ui".
    constexpr std::string_view kAssets = "assets/";
    return std::string(path.starts_with(kAssets) ? path.substr(kAssets.size()) : path);
}

// Loads one bundle a frame, so that a loading screen goes on moving.
void loadNext() {
    const auto next = std::find_if(openings.begin(), openings.end(), [](const Opening& o) { return o.pending.isOpen(); });
    if (next == openings.end()) return;
    const std::string name = nameOf(next->path), folder = Bundle::assets + "/templates/" + name;
    if (!std::filesystem::is_directory(folder)) return next->pending.cut();
    Templates::addFolder(folder, name);
    // Set before finish(), so that whoever is woken by it finds the bundle open.
    next->open = true;
    next->pending.finish();
}

}  // namespace

Bundle Bundle::open(std::string_view path) {
    // The static makes the first call, and no later one, hook loadNext() into the loop.
    static const bool joined = (Loop::on(Phase::Loads, "bundles", loadNext), true);
    (void)joined;
    Bundle bundle;
    // Failed and unloaded entries do not match, so opening such a path again queues a fresh try.
    const auto known = std::find_if(openings.begin(), openings.end(), [&](const Opening& o) { return o.path == path && (o.open || o.pending.isOpen()); });
    // Worked out before push_back(), which may invalidate `known`. With three openings an unknown
    // path gets 3 + 1 = 4, the place 3 that is filled next.
    bundle.number = int(known - openings.begin()) + 1;  // for an unknown path: that of the opening added below
    if (known == openings.end()) openings.push_back({std::string(path), Pending::open()});
    return bundle;
}

Pending Bundle::loading() const { return number ? openings.at(size_t(number - 1)).pending : Pending(); }
Bundle::operator bool() const { return number && openings.at(size_t(number - 1)).open; }

void Bundle::unload() {
    if (!number) return;
    Opening& opening = openings.at(size_t(number - 1));
    // A bundle still waiting is thereby passed over by loadNext().
    opening.pending.cut();
    number = 0;
    // Nothing was loaded, or another Bundle has already unloaded it: there are no templates to
    // remove.
    if (!std::exchange(opening.open, false)) return;
    const std::string name = nameOf(opening.path);
    // The pools are cleared first, while the bundle's template names can still be listed.
    if (GameObjectPool::instance)
        for (const std::string& made : Templates::names(name)) GameObjectPool::instance->Clear(made);
    Templates::dropBundle(name);
}
