/*
 * Loads bundles behind a progress display and fetches single assets, icons and web texts for
 * callbacks. StartDownLoad() starts the clock that frame() turns into a percentage, while the task
 * itself waits for the bundle. The asset component sends icons and templates through answer(),
 * which remembers the names already served; GetText() goes straight to Http.
 */
#include "core/AssetLoading.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"

static const Registered<DownloadAssetBundle> downloadEntry("DownloadAssetBundle");
static const Registered<AssetDownLoadComponent> assetEntry("AssetDownLoadComponent");

// Either control may be absent. A share of 0.25 is shown as the words, a space and "25%".
void DownloadAssetBundle::show(float share) {
    if (progressBar) progressBar->set(share);
    if (progressTips) progressTips->set(progressBarTips + " " + std::to_string(toInt(share * 100)) + "%");
}

void DownloadAssetBundle::frame() {
    if (flytimes < 0) return;
    constexpr float kFull = 10;        // s
    flytimes += Time::delta();
    show(flytimes / kFull);
}

// The texts are taken by value because the task outlives the call: uriPath is still needed after
// the wait.
Task DownloadAssetBundle::StartDownLoad(std::string uriPath, std::string tips, std::function<void(Bundle)> loadABFinishedAction) {
    progressBarTips = std::move(tips);
    // From 0 on, frame() counts; before the first load the negative value keeps it still.
    flytimes = 0;
    const Bundle bundle = Bundle::open(uriPath);
    // The wait gives false when the bundle's folder is missing, and the action is then left out.
    if (!co_await bundle.loading()) {
        Log::error(uriPath + "/ERROR/there is no such bundle");
        Log::debug("loadAB2:" + uriPath + "失败");
        co_return;
    }
    show(1);
    if (!loadABFinishedAction) co_return;
    Log::debug("loadAB2:" + uriPath + "成功");
    loadABFinishedAction(bundle);
}

// For a known name the callback runs before this returns, so the caller must have everything ready
// for it.
void AssetDownLoadComponent::answer(const std::string& name, std::function<void()> callback) {
    if (known.has(name)) return callback();
    run(*this, [this, name, callback = std::move(callback)](Component&) -> Task {
        co_await nextFrame();
        // Noted only now, not when asked: a second request made before the first answer waits for
        // a frame as well.
        known.set(name, true);
        callback();
    });
}

void AssetDownLoadComponent::GetIconAB(std::string iconName, std::function<void(Picture)> callback) {
    // The prefix keeps an icon apart from a template of the same name in `known`.
    answer("icon " + iconName, [iconName, callback = std::move(callback)] {
        const Picture icon(iconName);
        if (callback) callback(icon);
    });
}

void AssetDownLoadComponent::GetGameObjectAB(Bundle bundle, std::string assetName, std::function<void(const std::string&)> callback) {
    // The bundle is tested when asked, but the template is looked up when the answer is given.
    if (bundle) answer(assetName, [assetName, callback = std::move(callback)] { callback(Templates::has(assetName) ? assetName : std::string()); });
}

void AssetDownLoadComponent::GetText(std::string url, std::function<void(const HttpReply&)> callback) {
    Http::send(*this, {.url = std::move(url), .post = false}, [callback = std::move(callback)](const HttpReply& reply) {
        if (reply.ok) callback(reply);
        else Log::error(reply.error);
    });
}
