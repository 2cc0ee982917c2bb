#include "engine/draw/figure/Look.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/art/Svg.h"

namespace figures {

namespace {

// Pictures of figures are named "figure:DRAWING|SKIN|TALL|WHAT|WHICH": WHAT is a motion, of which WHICH is the frame,
// or "rim" or "body", then WHICH is the part. All share one shadow.
constexpr std::string_view kPrefix = "figure:", kShadow = "figure:shadow";

// Width of the ink around the whole, in canvas units. Around each part it is half as wide.
float rimOf(float tall) { return std::max(2.0f, 0.2f * std::sqrt(tall)); }

struct Inks { float scale, rim, inner; };              // pixels a drawing unit; widths in drawing units
Inks inksOf(const Rig& rig, float tall, float density) {
    const float unit = tall / rig.tall;
    return {unit * density, rimOf(tall) / unit, rimOf(tall) / unit / 2};
}

// A box grown by the ink, and out to whole pixels of density 1: the same at every density, so that the picture fits where it
// is drawn.
Rect covered(const Rect& box, const Rig& rig, float tall) {
    const Inks inks = inksOf(rig, tall, 1);
    const float margin = inks.rim + 1 / inks.scale;
    const auto out = [&](float length) { return std::ceil((length + 2 * margin) * inks.scale) / inks.scale; };
    return {box.x - margin, box.y - margin, out(box.width), out(box.height)};
}

Pixels raster(const FigureSvg& figure, std::string_view body, const Rect& box, float scale) {
    const auto pixels = [&](float length) { return std::max(1, toInt(std::round(length * scale))); };
    return rasterSvg(figure.document(body, box), pixels(box.width), pixels(box.height));
}

// A part as it is drawn, on its thin rim. Its own line is measured against that of still pictures.
std::string coloured(const Rig& rig, const FigureSvg::Part& part, const Inks& inks) {
    const float line = part.line >= 0 ? inks.inner * part.line / FigureSvg::Inking().inner : inks.inner;
    return FigureSvg::silhouette(part.body, rig.ink, 2 * line) + part.body;
}

// An endless motion's last frame leads to its first; another's is its end.
float phaseOf(const Motion& motion, int frame) { return float(frame) / float(motion.endless ? Look::kFrames : Look::kFrames - 1); }

// The whole figure in one stance.
Pixels drawPosed(const Rig& rig, std::string_view skin, const Rig::Stance& stance, float tall, float density) {
    const FigureSvg figure = FigureSvg::of(rig.drawing, skin);
    const Inks inks = inksOf(rig, tall, density);
    std::vector<Affine> places;
    rig.place(stance, places);
    std::string rims, bodies;
    for (size_t i = 0; i < places.size(); ++i) {
        const Affine& at = places[i];
        char open[160];
        std::snprintf(open, sizeof open, "<g transform=\"matrix(%.4f %.4f %.4f %.4f %.2f %.2f)\">", at.a, at.b, at.c, at.d, at.tx, at.ty);
        rims += open + FigureSvg::silhouette(figure.parts[i].body, rig.ink, 2 * inks.rim) + "</g>";
        bodies += open + coloured(rig, figure.parts[i], inks) + "</g>";
    }
    return raster(figure, rims + bodies, covered(rig.bounds(places), rig, tall), inks.scale);
}

Drawing draw(std::string_view name) {
    if (name == kShadow)
        return {.pixels = rasterSvg(R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-100 -28 200 56" width="200" height="56">)"
                                    R"(<ellipse cx="0" cy="0" rx="99" ry="27" fill="#0E2A2C" opacity="0.42"/></svg>)", 200, 56)};
    const List<std::string> fields = text::split(name.substr(kPrefix.size()), '|');
    const Rig& rig = Rig::of(fields[0]);
    const float tall = float(text::number(fields[2]).value_or(100)), density = Art::density;
    Drawing drawing;
    drawing.density = density;
    if (fields[3] == "rim" || fields[3] == "body") {
        const FigureSvg figure = FigureSvg::of(fields[0], fields[1]);
        const FigureSvg::Part* part = figure.find(fields[4]);
        if (!part) throw Failure("no such part: " + std::string(name));
        const Inks inks = inksOf(rig, tall, density);
        const std::string body = fields[3] == "rim" ? FigureSvg::silhouette(part->body, rig.ink, 2 * inks.rim) : coloured(rig, *part, inks);
        drawing.pixels = raster(figure, body, covered(rig.parts[size_t(rig.find(part->id))].box, rig, tall), inks.scale);
        return drawing;
    }
    const Motion& motion = Motions::all().motion(rig.family, fields[3]);
    Rig::Stance stance;
    rig.stand(rig.moves(motion), phaseOf(motion, int(text::whole(fields[4]).value_or(0))), stance);
    drawing.pixels = drawPosed(rig, fields[1], stance, tall, density);
    return drawing;
}

// From now on pictures of figures are drawn here.
void openSource() {
    static const bool opened = (Pictures::source(kPrefix, draw), true);
    (void)opened;
}

}  // namespace

Look& Look::of(std::string_view figure, std::string_view skin) {
    static std::unordered_map<std::string, std::unique_ptr<Look>> looks;
    std::unique_ptr<Look>& look = looks[std::string(figure) + "|" + std::string(skin)];
    if (!look) {
        openSource();
        const Cast::Role role = Cast::all().role(figure, skin);
        auto made = std::make_unique<Look>();
        made->figure = figure;
        made->skin = role.skin;
        made->rig = &Rig::of(role.drawing);
        look = std::move(made);
    }
    return *look;
}

const Look::Clip& Look::clip(std::string_view animation) {
    const std::string name(animation);
    if (const auto known = clips.find(name); known != clips.end()) return known->second;
    Clip clip{Motions::all().animation(rig->family, figure, name), {}};
    clip.moves = rig->moves(*clip.animation.motion);
    return clips.emplace(name, std::move(clip)).first->second;
}

Look::Sheet& Look::sheet(int tall) {
    for (const auto& sheet : sheets)
        if (sheet->tall == tall) return *sheet;
    sheets.push_back(std::make_unique<Sheet>(Sheet{tall, {}, {}, {}}));
    return *sheets.back();
}

Look::Piece Look::piece(int tall, std::string_view what, std::string_view which, const Rect& box) const {
    return {Picture(art::markup(kPrefix, rig->drawing, '|', skin, '|', tall, '|', what, '|', which)),
            covered(box, *rig, float(tall))};
}

const Look::Sheet& Look::parts(int tall) {
    Sheet& sheet = this->sheet(tall);
    if (!sheet.rims.empty()) return sheet;
    List<std::string> names;
    for (const Rig::Part& part : rig->parts) {
        names.add(sheet.rims.emplace_back(piece(tall, "rim", part.id, part.box)).picture.name());
        names.add(sheet.bodies.emplace_back(piece(tall, "body", part.id, part.box)).picture.name());
    }
    Pictures::prefetch(names);
    return sheet;
}

const Look::Piece& Look::shadow() const {
    static const Piece shadow{Picture(kShadow), {-1, -0.28f, 2, 0.56f}};
    return shadow;
}

const std::vector<Look::Piece>& Look::frames(int tall, const Clip& clip) {
    const Motion& motion = *clip.animation.motion;
    std::vector<Piece>& frames = sheet(tall).frames[&motion];
    if (!frames.empty()) return frames;
    List<std::string> names;
    Rig::Stance stance;
    std::vector<Affine> places;
    for (int i = 0; i < kFrames; ++i) {
        rig->stand(clip.moves, phaseOf(motion, i), stance);
        rig->place(stance, places);
        frames.push_back(piece(tall, motion.name, std::to_string(i), rig->bounds(places)));
        names.add(frames.back().picture.name());
    }
    Pictures::prefetch(names);
    return frames;
}

}  // namespace figures
