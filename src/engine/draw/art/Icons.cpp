#include "engine/draw/art/Icons.h"
#include "engine/base/Log.h"
#include "engine/draw/art/Names.h"
#include <filesystem>
#include <mutex>

namespace art {
namespace {

constexpr std::string_view kStandIns[] = {"gourd", "charm", "spirit-stone", "cash"};  // of assets/art/signs, for unknown names

// The package's one large file stays as it is; only where each drawing begins is noted.
struct Package {
    std::string text;
    std::unordered_map<std::string_view, size_t> bodies;   // by name; from the first character of its SVG

    explicit Package(const std::string& artFolder) {
        try {
            text = fileText(artFolder + "/../../node_modules/@iconify-json/game-icons/icons.json");
        } catch (const Failure& failure) {
            Log::once(Log::Level::Error, std::string("icons are missing, simple ones stand in: ") + failure.what());
            return;
        }
        // "name": { "body": "<path .../>" }
        constexpr std::string_view kKey = "\"body\":";
        bodies.reserve(5000);
        for (size_t at = text.find(kKey); at != std::string::npos; at = text.find(kKey, at)) {
            const size_t brace = text.rfind('{', at), last = text.rfind('"', brace), first = text.rfind('"', last - 1);
            at = text.find('"', at + kKey.size()) + 1;
            if (at == 0 || first >= last) break;
            bodies.emplace(std::string_view(text).substr(first + 1, last - first - 1), at);
        }
    }

    std::string body(size_t at) const {                    // up to the closing quote, without backslashes
        std::string out;
        for (; at < text.size() && text[at] != '"'; ++at) {
            if (text[at] == '\\') ++at;
            out += text[at];
        }
        return out;
    }
};

struct Drawings {
    std::string folder;                                    // assets/art, or another one in tests
    std::unordered_map<std::string, std::string> own;      // SVG text by name, from the folder's signs/
    Package package;

    explicit Drawings(const std::string& artFolder) : folder(artFolder), package(artFolder) {
        std::error_code none;
        for (const auto& entry : std::filesystem::directory_iterator(artFolder + "/signs", none)) {
            if (entry.path().extension() != ".svg") continue;
            const std::string text = fileText(entry.path());
            // What stands within <svg>; `open` is 0 when there is no '>'.
            const size_t open = text.find('>') + 1, close = text.rfind("</svg>");
            if (open && close != std::string::npos && open <= close) own[entry.path().stem()] = text.substr(open, close - open);
            else Log::once(Log::Level::Error, entry.path().string() + ": not an <svg>");
        }
    }
};

std::shared_ptr<const Drawings> drawings() {
    static std::mutex lock;
    static std::shared_ptr<const Drawings> opened;
    const std::string now = folder();
    const std::lock_guard hold(lock);
    if (!opened || opened->folder != now) opened = std::make_shared<Drawings>(now);
    return opened;
}

}  // namespace

bool hasIcon(std::string_view name) {
    const auto all = drawings();
    return all->own.contains(std::string(name)) || all->package.bodies.contains(name);
}

std::string iconBody(std::string_view name) {
    const auto all = drawings();
    if (const auto own = all->own.find(std::string(name)); own != all->own.end()) return own->second;
    if (const auto icon = all->package.bodies.find(name); icon != all->package.bodies.end()) return all->package.body(icon->second);
    // Without the package nearly all are missing, and that was told.
    if (!all->package.bodies.empty()) Log::once(Log::Level::Warning, "no icon " + std::string(name));
    if (const auto own = all->own.find(std::string(kStandIns[seedOf(name) % std::size(kStandIns)])); own != all->own.end()) return own->second;
    return "<path fill=\"currentColor\" d=\"M256 40L472 256L256 472L40 256z\"/>";
}

}  // namespace art
