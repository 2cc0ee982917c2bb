/*
 * Gathers shapes as SVG text in canvas units and makes pixels of them only when flush() runs.
 * Shapes append to `body`, gradients to `defs`, and words join a queue already measured in pixels.
 * lay(), cut() and done() flush first, so that they work on all that was drawn before them. Within
 * one flush the shapes go down first and the words on top, whatever the order of the calls.
 */
#include "engine/draw/art/Sheet.h"
#include "engine/base/Text.h"
#include "engine/draw/art/FigureSvg.h"
#include "engine/draw/art/Icons.h"

namespace art {

// Whole pixels, rounded up; the 0.01 forgives what rounding has added.
Sheet::Sheet(float width, float height, float density)
    : width(width), height(height), scale(clamp(density, 0.25f, 4.0f)),
      pixels(std::max(1, toInt(std::ceil(width * scale - 0.01f))), std::max(1, toInt(std::ceil(height * scale - 0.01f)))) {}

// The ids count up and `defs` outlives a flush, so the url() returned stays good for later shapes
// on this sheet. Another sheet counts from q0 again, so the name means nothing there.
std::string Sheet::gradient(std::string_view kind, std::string_view place, Stops stops) {
    const std::string id = markup("q", gradients++);
    defs += markup('<', kind, " id=\"", id, "\" ", place, '>');
    int at = 0;
    for (const std::string_view stop : stops) {
        const size_t slash = std::min(stop.find('/'), stop.size());
        // Three stops give the offsets 0, 0.5 and 1. A lone stop is divided by 1, not by 0, and
        // lands at 0.
        defs += markup("<stop offset=\"", float(at++) / float(std::max<size_t>(stops.size() - 1, 1)), "\" stop-color=\"", stop.substr(0, slash),
                       "\" stop-opacity=\"", slash < stop.size() ? stop.substr(slash + 1) : "1", "\"/>");
    }
    defs += markup("</", kind, '>');
    return "url(#" + id + ")";
}

std::string Sheet::linear(Stops stops, Run run) {
    return gradient("linearGradient", run == Run::Down     ? "x1=\"0%\" y1=\"0%\" x2=\"0%\" y2=\"100%\""
                                      : run == Run::Across ? "x1=\"0%\" y1=\"0%\" x2=\"100%\" y2=\"0%\""
                                                           : "x1=\"0%\" y1=\"0%\" x2=\"100%\" y2=\"100%\"", stops);
}
std::string Sheet::radial(Stops stops) { return gradient("radialGradient", "cx=\"50%\" cy=\"50%\" r=\"50%\"", stops); }

namespace {

// The rest of a shape's tag, from the end of its last measure on.
std::string paint(const Look& look) {
    std::string out = markup("\" fill=\"", look.fill, '"');
    if (look.line > 0) out += markup(" stroke=\"", look.stroke, "\" stroke-width=\"", look.line, '"');
    if (look.alpha < 1) out += markup(" opacity=\"", look.alpha, '"');
    if (look.round) out += " stroke-linecap=\"round\" stroke-linejoin=\"round\"";
    return out + "/>";
}

}  // namespace

void Sheet::box(float x, float y, float w, float h, float round, const Look& look) {
    body += markup("<rect x=\"", x, "\" y=\"", y, "\" width=\"", w, "\" height=\"", h, "\" rx=\"", std::min(round, std::min(w, h) / 2), paint(look));
}
void Sheet::oval(float x, float y, float radiusX, float radiusY, const Look& look) {
    body += markup("<ellipse cx=\"", x, "\" cy=\"", y, "\" rx=\"", radiusX, "\" ry=\"", radiusY, paint(look));
}
void Sheet::shape(std::string_view path, const Look& look) { body += markup("<path d=\"", path, paint(look)); }
void Sheet::raw(std::string_view svgText) { body += svgText; }
// `draw` runs at once, between the two tags. It must not call lay(), cut() or done(): their flush
// would render and clear a body whose group is still open. Words are queued elsewhere, so the
// transform does not move them.
void Sheet::group(std::string_view transform, const std::function<void()>& draw) {
    body += markup("<g transform=\"", transform, "\">");
    draw();
    body += "</g>";
}

void Sheet::icon(std::string_view name, float x, float y, float size, std::string_view fill, std::string_view rim, float rimWidth) {
    const std::string drawing = iconBody(name);
    // Icons are 512 wide. Their scale needs more than the two decimals of markup().
    body += markup("<g transform=\"translate(", x - size / 2, ' ', y - size / 2, ") scale(") + std::to_string(size / 512) + ")\">";
    if (!rim.empty()) body += FigureSvg::silhouette(drawing, rim, rimWidth * 2);  // half of a line lies inside
    body += text::replaced(drawing, "currentColor", fill) + "</g>";
}

void Sheet::words(float x, float y, std::string_view text, Writing writing) {
    writing.size *= scale;
    writing.rimWidth *= scale;
    waiting.push_back({Vec2{x, y} * scale, std::string(text), writing});
}

void Sheet::flush() {
    if (!body.empty()) {
        // Taken from the pixels, not from `width`: 100.5 units at scale 1 make 101 pixels, and a
        // view of 100.5 would stretch the shapes a little.
        const float w = float(pixels.width) / scale, h = float(pixels.height) / scale;
        const Pixels drawn = rasterSvg(markup("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 ", w, ' ', h, "\" width=\"", w, "\" height=\"", h,
                                              "\"><defs>", defs, "</defs>", body, "</svg>"), pixels.width, pixels.height, 1);
        if (blank) pixels = drawn;
        else pixels.lay(drawn, 0, 0);
        blank = false;
        body.clear();
    }
    for (const Waiting& one : waiting) write(pixels, one.text, one.middle, one.writing);
    // Has to come before the clear: words alone also end the blank state, or the next flush would
    // replace them.
    blank = blank && waiting.empty();
    waiting.clear();
}

void Sheet::lay(const Pixels& image, float x, float y) {
    flush();
    pixels.lay(image, toInt(std::lround(x * scale)), toInt(std::lround(y * scale)));
    blank = false;
}

void Sheet::cut(const Pixels& mask) {
    flush();
    // The mask lies pixel on pixel from the upper left corner, and its alpha multiplies ours: 200
    // under 128 becomes 100. What lies beyond the mask goes to 0.
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) {
            uint8_t& alpha = pixels.at(x, y)[3];
            const int kept = x < mask.width && y < mask.height ? mask.at(x, y)[3] : 0;
            alpha = uint8_t(alpha * kept / 255);
        }
}

Drawing Sheet::done(Picture::Margins margins) {
    flush();
    return {std::move(pixels), scale, margins};
}

}  // namespace art
