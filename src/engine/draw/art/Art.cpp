#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/draw/art/Files.h"
#include "engine/draw/art/Rules.h"
#include "engine/draw/art/Svg.h"

namespace {

Drawing fromFile(const std::string& file) {
    if (file.ends_with(".png")) return {Pixels::load(file), 1, {}};
    const std::string text = art::fileText(file);
    const std::vector<float> box = art::numbers(art::attribute(std::string_view(text).substr(0, text.find('>', text.find("<svg"))), "viewBox"));
    if (box.size() != 4 || !(box[2] >= 1 && box[3] >= 1 && box[2] <= 4096 && box[3] <= 4096)) throw Failure(file + ": no usable viewBox");
    const float density = Art::density;
    return {rasterSvg(text, std::max(1, toInt(box[2] * density)), std::max(1, toInt(box[3] * density))), density, {}};
}

}  // namespace

void Art::open(const std::string& folder) { art::openWords(folder); }

Drawing Art::draw(std::string_view name) {
    if (const std::string file = art::fileOf(name); !file.empty()) {
        try {
            return fromFile(file);
        } catch (const Failure& failure) {
            Log::once(Log::Level::Error, std::string("picture made by rule instead: ") + failure.what());
        }
    }
    try {
        return art::drawByRule(art::Name(name));
    } catch (const std::exception& failure) {
        Log::once(Log::Level::Error, "picture " + std::string(name) + " can't be drawn: " + failure.what());
        return art::standIn(name);
    }
}

void Art::describe(std::string_view name, std::string_view chineseName, int quality) { art::describe(name, chineseName, quality); }
bool Art::byRule(std::string_view name) { return art::fileOf(name).empty(); }
