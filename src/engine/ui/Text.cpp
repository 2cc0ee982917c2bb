#include "engine/base/Assets.h"
#include "engine/base/Text.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/RichText.h"
#include "engine/object/Guard.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Ground.h"
#include <sstream>
#include <unordered_set>

namespace {

struct Letter {
    std::string_view bytes;
    char32_t code = 0;
    uint16_t run = 0;                  // which of the text's runs it belongs to
    bool joined = false;               // with the next one, in a term or as a number with its unit
    float width = 0;                   // canvas units, as all lengths here
};

// ---- Where a line may end ---------------------------------------------------------------------------------------

bool isOneOf(char32_t letter, std::u32string_view all) { return all.find(letter) != all.npos; }
bool neverFirst(char32_t letter) { return isOneOf(letter, U"，。、；：？！）】》〉」』”’…—～·％%,.;:?!)]}>"); }
bool neverLast(char32_t letter) { return isOneOf(letter, U"（【《〈「『“‘([{<￥$"); }
// Words and numbers of other scripts stay whole; quotes, dashes and dots from U+2000 on stand between Chinese letters.
bool inWord(char32_t letter) { return letter > ' ' && letter < 0x2000 && letter != U'·'; }

constexpr size_t kLongestTerm = 4;     // letters
std::u32string lettersOf(std::string_view word) {
    std::u32string letters;
    for (size_t at = 0; at < word.size();) letters += text::next(word, at);
    return letters;
}
const std::unordered_set<std::u32string>& terms() {  // Chinese words that no line should part
    static const std::unordered_set<std::u32string> all = [] {
        std::unordered_set<std::u32string> read;
        std::istringstream lines(wholeFile(assetFolder() + "/terms.txt").value_or(""));
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line[0] == '#' ? "" : line);
            for (std::string word; words >> word;) read.insert(lettersOf(word));
        }
        return read;
    }();
    return all;
}

bool isChinese(char32_t letter) { return letter >= 0x4E00 && letter < 0xA000; }
bool isNumber(char32_t letter) { return (letter >= '0' && letter <= '9') || isOneOf(letter, U"一二两三四五六七八九十百千万半几每"); }

// Marks the letters that should stay with the next one: terms, the longest first, and numbers with the unit behind them.
void joinTerms(std::vector<Letter>& letters) {
    std::u32string term;
    for (size_t i = 0; i < letters.size();) {
        if (!isChinese(letters[i].code)) {
            letters[i].joined = isNumber(letters[i].code) && i + 1 < letters.size() && isChinese(letters[i + 1].code);
            ++i;
            continue;
        }
        term.clear();
        for (size_t k = i; k < letters.size() && term.size() < kLongestTerm; ++k) term += letters[k].code;
        while (term.size() > 1 && !terms().contains(term)) term.pop_back();
        for (size_t k = 1; k < term.size(); ++k) letters[i + k - 1].joined = true;
        i += term.size();
        const bool counts = term.size() == 1 && isNumber(term[0]);
        if (counts && i < letters.size()) letters[i - 1].joined = isChinese(letters[i].code);
    }
}

bool mayEndAfter(const std::vector<Letter>& letters, size_t i) {
    if (i + 1 >= letters.size()) return true;
    const char32_t here = letters[i].code, next = letters[i + 1].code;
    if (next == '\n') return true;
    if (next == ' ' || neverLast(here) || letters[i].joined) return false;
    if (here == ' ') return true;
    return !neverFirst(next) && !(inWord(here) && inWord(next));
}

// The index after the last letter of the line that begins at `from` and is at most so wide. A word longer than a line is cut.
size_t endOfLine(const std::vector<Letter>& letters, size_t from, float most) {
    float width = 0;
    size_t fitting = from, i = from;
    for (; i < letters.size() && letters[i].code != '\n'; ++i) {
        width += letters[i].width;
        if (width > most + 0.01f && letters[i].code != ' ') return fitting > from ? fitting : std::max(i, from + 1);
        if (mayEndAfter(letters, i)) fitting = i + 1;
    }
    return i;
}

// The width at which a paragraph leaves no odd letter on its last line, nor a centred one a short line: as many lines, but
// narrower ones. A centred paragraph gets the narrowest, so that all its lines are of one length.
float evenWidth(const std::vector<Letter>& letters, size_t from, float most, bool centred) {
    constexpr float kStep = 0.04f;                     // share of the full width
    const float least = centred ? 0.4f * most : 2.6f * letters[from].width;  // of the last line: two letters and a stop
    float last = 0;                                    // width of the last line, as linesOf() found it
    const auto linesOf = [&](float width) {
        int lines = 0;
        for (size_t at = from; at < letters.size() && letters[at].code != '\n'; ++lines) {
            const size_t end = endOfLine(letters, at, width);
            for (last = 0; at < end; ++at) last += letters[at].width;
        }
        return lines;
    };
    const int lines = linesOf(most);
    if (lines < 2 || last >= least) return most;
    float width = most;
    while (width > most / 2 && (centred || last < least) && linesOf(width - kStep * most) == lines) width -= kStep * most;
    return width;
}

bool same(const TextStyle& a, const TextStyle& b) {  // in every field
    return a.size == b.size && a.colour == b.colour && a.foot == b.foot && a.rim == b.rim && a.rimWidth == b.rimWidth && a.numbers == b.numbers;
}

}  // namespace

// ---- Layout -----------------------------------------------------------------------------------------------------

struct Text::Laid {
    struct Piece {                     // of one line and one style
        std::string_view text;
        uint16_t run;
        float x, width;                // from the line's start
        int letters;
    };
    struct Line {
        size_t from, to;               // of pieces
        float width = 0, height = 0;
        int letters = 0;               // with those that show nothing at its end
    };

    // What it was made from.
    std::string text;
    TextStyle style;
    Vec2 box;
    bool wrap = true, shrink = false, centred = false;
    float lead = 0;

    std::vector<TextRun> runs;         // views of `text`
    std::vector<Colour> given;         // the runs' colours as the text names them
    std::vector<Piece> pieces;
    std::vector<Line> lines;
    Vec2 size;
    int letters = 0;
    const Object* parent = nullptr;    // under which the colours were chosen
    uint64_t colouredAt = 0;           // frame number + 1; 0: not yet

    bool isOf(const Text& now, Vec2 area) const {
        return area == box && now.wrap == wrap && now.shrink == shrink && (now.align == Align::Middle) == centred && now.lead == lead && same(now.style, style) && now.text == text;
    }
    void make(float scale);            // scale: of the letters
    void fit();                        // makes it, with smaller letters if it should shrink
    // Plain white, with no rim: its colour is chosen by what it stands on.
    bool isBare() const { return style.colour.withAlpha(1) == kWhite && style.rimWidth <= 0 && style.foot.a <= 0; }
    void colour(const Text& owner);
    // Where the first line's top and a line's left edge are, from the middle of a box of that height or width.
    float top(Stand stand, float height) const {
        return stand == Stand::Top ? height / 2 : stand == Stand::Bottom ? size.y - height / 2 : size.y / 2;
    }
    static float left(Align align, float width, float lineWidth) {
        return align == Align::Left ? -width / 2 : align == Align::Right ? width / 2 - lineWidth : -lineWidth / 2;
    }
};

void Text::Laid::make(float scale) {
    TextStyle scaled = style;
    scaled.size *= scale;
    runs.clear(), given.clear(), pieces.clear(), lines.clear();
    size = {};
    readRuns(text, scaled, runs);

    std::vector<Letter> all;
    for (size_t r = 0; r < runs.size(); ++r) {
        TextRun& run = runs[r];
        if (scale != 1 && run.style.size != scaled.size) run.style.size *= scale;  // set by a <size> tag
        given.push_back(run.style.colour);
        for (size_t at = 0; at < run.text.size();) {
            const size_t from = at;
            const char32_t code = text::next(run.text, at);
            const std::string_view bytes = run.text.substr(from, at - from);
            all.push_back({bytes, code, uint16_t(r), false, code == '\n' ? 0 : Batch::measure(bytes, run.style).x});
        }
    }
    letters = int(all.size());
    if (wrap && box.x > 0) joinTerms(all);

    const float most = wrap && box.x > 0 ? box.x : std::numeric_limits<float>::max();
    float width = most;
    size_t at = 0;
    do {
        if (at == 0 || all[at - 1].code == '\n') width = at < all.size() ? evenWidth(all, at, most, centred) : most;
        const size_t end = endOfLine(all, at, width);
        Line line{pieces.size(), pieces.size()};
        float x = 0;
        for (size_t i = at; i < end; ++i) {
            const Letter& letter = all[i];
            Piece* last = pieces.size() > line.from ? &pieces.back() : nullptr;
            if (last && last->run == letter.run) {
                last->text = {last->text.data(), last->text.size() + letter.bytes.size()};
                last->width += letter.width;
                ++last->letters;
            } else {
                pieces.push_back({letter.bytes, letter.run, x, letter.width, 1});
            }
            x += letter.width;
            if (letter.code != ' ') line.width = x;
            line.height = std::max(line.height, runs[letter.run].style.size * lead);
        }
        if (at == end) line.height = scaled.size * lead;
        const bool broken = end < all.size() && all[end].code == '\n';
        line.to = pieces.size();
        line.letters = int(end - at) + broken;
        size = {std::max(size.x, line.width), size.y + line.height};
        lines.push_back(line);
        at = end + broken;
        // A line feed at the very end begins one more, empty line.
        if (broken && at == all.size()) lines.push_back({pieces.size(), pieces.size(), 0, scaled.size * lead, 0}), size.y += scaled.size * lead;
    } while (at < all.size());
    colouredAt = 0;
}

void Text::Laid::fit() {
    make(1);
    if (!shrink || box.x <= 0) return;
    constexpr float kOver = 0.5f;      // so little too large still fits
    // A single line may be higher than its box: what stands out is the air above and below its letters.
    for (int percent = 95; percent >= 50; percent -= 5) {
        if (size.x <= box.x + kOver && (box.y <= 0 || lines.size() == 1 || size.y <= box.y + kOver)) return;
        make(float(percent) / 100);
    }
}

// Own colours stand; those of tags keep their hue and are made legible; words without a colour take the ground's.
void Text::Laid::colour(const Text& owner) {
    constexpr uint64_t kLookAgain = 8; // frames: what lies behind may change its picture
    const Object* above = owner.object().parent();
    const uint64_t now = Time::frames() + 1;
    if (colouredAt && parent == above && now < colouredAt + kLookAgain) return;
    parent = above;
    colouredAt = now;

    const bool bare = isBare();
    if (!bare && std::ranges::all_of(given, [&](const Colour& colour) { return colour == style.colour; })) return;  // no colour tags
    Ground ground = groundUnder(owner.object());
    if (Pictures::lacking()) colouredAt = 0;           // perhaps the ground's own picture: look again in the next frame
    TextStyle own = style;
    if (bare) setWordColour(own, ground);
    const bool rimmed = !bare && style.rimWidth > 0;   // the rim is what its tags are read against
    // Against a rim or scenery, dark words count as if on paper, light ones as if on ink.
    if (rimmed || ground == Ground::Scenery) ground = own.colour.r + own.colour.g + own.colour.b < 1.2f ? Ground::Paper : Ground::Ink;
    for (size_t i = 0; i < runs.size(); ++i) {
        TextStyle& run = runs[i].style;
        const bool coloured = given[i] != style.colour, bold = run.rimWidth > 0 && run.rim == run.colour;  // <b>
        if (coloured && run.foot.a > 0) continue;  // damage digits (<sprite=N>) keep their own
        if (bare && !bold) run.rim = own.rim, run.rimWidth = own.rimWidth;
        run.colour = coloured ? legible(given[i], ground) : own.colour;
        if (bold) run.rim = run.colour;
    }
}

const Text::Laid& Text::laid() const {
    const Vec2 box = givenSize(object());
    if (layout && layout->isOf(*this, box)) return *layout;
    if (!layout) layout = std::make_unique<Laid>();
    layout->text = text;
    layout->style = style;
    layout->box = box;
    layout->wrap = wrap;
    layout->shrink = shrink;
    layout->centred = align == Align::Middle;
    layout->lead = lead;
    layout->fit();
    return *layout;
}

// ---- Text -------------------------------------------------------------------------------------------------------

Text::Text() = default;
Text::~Text() = default;

// A text without a size grows away from the side that it is aligned to.
void Text::made() {
    Area& area = areaOf(object());
    if (area.size.x == 0 && area.anchorLow.x == area.anchorHigh.x && area.pivot.x == 0.5f)
        area.pivot.x = align == Align::Left ? 0 : align == Align::Right ? 1 : 0.5f;
    if (area.size.y == 0 && area.anchorLow.y == area.anchorHigh.y && area.pivot.y == 0.5f)
        area.pivot.y = stand == Stand::Bottom ? 0 : stand == Stand::Top ? 1 : 0.5f;
}

Text& Text::shows(std::function<std::string()> newSource) {
    source = std::move(newSource);
    return *this;
}
void Text::poll() {
    if (source) text = source();
}

int Text::lines() const { return text.empty() ? 0 : int(laid().lines.size()); }
Vec2 Text::measured() const { return text.empty() ? Vec2{} : laid().size; }
Vec2 Text::wanted() const { return measured(); }
Rect Text::ink() const {
    const Rect box = rectOf(object());
    const Vec2 size = measured() * std::abs(object().worldScale().y / object().needAbove<Canvas>().object().worldScale().y);
    const float air = size.y / float(std::max(lines(), 1)) * (1 - 1 / lead);  // between two lines
    const Vec2 side{float(align) / 2, 1 - float(stand) / 2};                  // 0 = left or bottom, 1 = right or top
    return {box.x + (box.width - size.x) * side.x, box.y + (box.height - size.y) * side.y + air / 2, size.x, size.y - air};
}
int Text::letters() const { return text.empty() ? 0 : laid().letters; }
float Text::widthOf(std::string_view part) const { return Batch::measure(part, style).x; }

std::string Text::line(int index) const {
    const Laid& now = laid();
    std::string all;
    if (index < 0 || index >= int(now.lines.size())) return all;
    for (size_t i = now.lines[size_t(index)].from; i < now.lines[size_t(index)].to; ++i) all += now.pieces[i].text;
    return all;
}

void Text::drawOn(Batch& batch, const Affine& at, Vec2 size, const Paint& inherited) {
    if (text.empty() || !visible) return;
    laid();                            // anew, if anything has changed
    layout->colour(*this);
    const Laid& now = *layout;
    if (onUnsuitedWords && now.isBare()) {
        const Ground ground = groundUnder(object());
        if (!std::ranges::all_of(now.runs, [&](const TextRun& run) { return isLegible(run.style, ground); })) onUnsuitedWords(object().path() + " \"" + text + "\"");
    }
    float top = now.top(stand, size.y);
    int left = visible < 0 ? now.letters : visible;
    for (const Laid::Line& line : now.lines) {
        if (left <= 0) return;
        const float start = Laid::left(align, size.x, line.width);
        int inLine = left;
        for (size_t i = line.from; i < line.to && inLine > 0; ++i) {
            const Laid::Piece& piece = now.pieces[i];
            std::string_view shown = piece.text;
            if (inLine < piece.letters) {
                size_t end = 0;
                for (int n = 0; n < inLine; ++n) text::next(shown, end);
                shown = shown.substr(0, end);
            }
            inLine -= piece.letters;
            const Affine place = at * Affine{1, 0, 0, 1, start + piece.x, top - line.height / 2};
            batch.text(shown, place, {0, 0.5f}, now.runs[piece.run].style, inherited);
        }
        left -= line.letters;
        top -= line.height;
    }
}

bool nameToValue(std::string_view text, Text::Align& align) {
    using enum Text::Align;
    if (text == "left") align = Left;
    else if (text == "middle" || text == "centre") align = Middle;
    else if (text == "right") align = Right;
    else return false;
    return true;
}

bool nameToValue(std::string_view text, Text::Stand& stand) {
    using enum Text::Stand;
    if (text == "top") stand = Top;
    else if (text == "middle" || text == "centre") stand = Middle;
    else if (text == "bottom") stand = Bottom;
    else return false;
    return true;
}

const Registered<Text> textEntry("Text");
