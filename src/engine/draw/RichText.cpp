#include "engine/draw/RichText.h"
#include "engine/base/Text.h"
#include "engine/draw/Font.h"

namespace {

// The sheet of damage digits: four rows of ten, then a sign for each row.
struct Row {
    Colour colour, foot, rim;
    float size;                        // times the text's own
    const char* sign;
};
constexpr Row kRows[] = {
    {Colour::hex(0xFFFFFF), Colour::hex(0xDFE9EA), Colour::hex(0x0D181D), 1, ""},          // damage
    {Colour::hex(0xFFF3B0), Colour::hex(0xFF9A2E), Colour::hex(0x6B1717), 1.6f, ""},       // critical damage
    {Colour::hex(0xC8F2A8), Colour::hex(0x56B046), Colour::hex(0x12301A), 1, "+"},         // healing
    {Colour::hex(0xB5D6FF), Colour::hex(0x4FA6F0), Colour::hex(0x10264A), 1, "+"},         // spirit power
};

bool sameWord(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return (x >= 'A' && x <= 'Z' ? x + 32 : x) == y; });
}

std::string_view unquoted(std::string_view value) {
    value = text::trimmed(value);
    if (value.size() >= 2 && (value.front() == '"' || value.front() == '\'') && value.back() == value.front()) value = value.substr(1, value.size() - 2);
    return value;
}

class Reader {
public:
    Reader(std::string_view tagged, const TextStyle& style, std::vector<TextRun>& runs) : rest(tagged), runs(runs) {
        runs.clear();
        open.clear();
        open.push_back({{}, style});
    }

    void read() {
        while (!rest.empty()) {
            const size_t end = rest.find('>');
            if (rest[0] == '<' && end != std::string_view::npos && tag(rest.substr(1, end - 1))) {
                rest.remove_prefix(end + 1);
                continue;
            }
            const size_t next = std::min(rest.find('<', 1), rest.size());
            put(rest.substr(0, next), open.back().style);
            rest.remove_prefix(next);
        }
    }

private:
    struct Open {
        std::string_view tag;          // lower case
        TextStyle style;
    };

    void put(std::string_view text, const TextStyle& style) {
        if (text.empty()) return;
        // A "<" that began no tag split the text: join it again.
        if (!runs.empty() && joins && runs.back().text.data() + runs.back().text.size() == text.data())
            runs.back().text = {runs.back().text.data(), runs.back().text.size() + text.size()};
        else runs.push_back({text, style});
        joins = true;
    }

    // False when it is no tag.
    bool tag(std::string_view inside) {
        if (!inside.empty() && inside[0] == '/') return close(inside.substr(1));
        const size_t equals = inside.find('=');
        const std::string_view name = text::trimmed(inside.substr(0, equals));
        const std::string_view value = equals == std::string_view::npos ? "" : unquoted(inside.substr(equals + 1));
        Open next = open.back();
        if (sameWord(name, "color")) {
            next.tag = "color";
            const Colour colour = Colour::parse(value);
            if (colour.a <= 0) return false;
            if (next.style.rim == next.style.colour) next.style.rim = colour;  // a <b> around it gave a rim of the letters' colour
            next.style.colour = colour;
            next.style.foot.a = 0;     // one plain colour: it runs into no other downwards
        } else if (sameWord(name, "size")) {
            next.tag = "size";
            const std::optional<double> size = text::number(value);
            if (!size || *size <= 0) return false;
            next.style.size = float(*size);
        } else if (sameWord(name, "b")) {
            next.tag = "b";
            // The faces are bold as they are: a thin rim of the same colour thickens them.
            if (next.style.rimWidth <= 0) next.style.rim = next.style.colour, next.style.rimWidth = next.style.size * 0.02f;
        } else if (sameWord(name, "a href")) {
            next.tag = "a";
        } else if (sameWord(name, "sprite")) {
            const std::optional<int64_t> number = text::whole(value);
            return number && sprite(*number);
        } else {
            return false;
        }
        open.push_back(next);
        joins = false;
        return true;
    }

    bool close(std::string_view name) {
        for (size_t i = open.size(); i-- > 1;) {
            if (!sameWord(name, open[i].tag)) continue;
            open.erase(open.begin() + std::ptrdiff_t(i), open.end());
            joins = false;
            return true;
        }
        return false;
    }

    bool sprite(int64_t number) {
        if (number < 0 || number >= 44) return false;
        const Row& row = kRows[number < 40 ? number / 10 : number - 40];
        TextStyle style = open.back().style;
        style.colour = row.colour * style.colour;
        style.foot = row.foot * open.back().style.colour;
        style.rim = row.rim;
        style.size *= row.size;
        style.rimWidth = style.size * 0.09f;
        style.numbers = true;
        put(number < 40 ? std::string_view("0123456789").substr(size_t(number % 10), 1) : row.sign, style);
        joins = false;
        return true;
    }

    static inline std::vector<Open> open;  // kept for its memory
    std::string_view rest;
    std::vector<TextRun>& runs;
    bool joins = false;                // the last run may go on: no tag stood behind it
};

// Calls `each` for every piece between line ends, and `end` after each line.
template <class Each, class End>
void walkLines(const std::vector<TextRun>& runs, Each&& each, End&& end) {
    for (const TextRun& run : runs) {
        std::string_view rest = run.text;
        for (size_t at; (at = rest.find('\n')) != std::string_view::npos; rest.remove_prefix(at + 1)) {
            each(rest.substr(0, at), run.style);
            end();
        }
        each(rest, run.style);
    }
    end();
}

constexpr float kLead = 1.2f;          // from line to line, in sizes of the largest letters

}  // namespace

void readRuns(std::string_view tagged, const TextStyle& style, std::vector<TextRun>& runs) { Reader(tagged, style, runs).read(); }

Vec2 measureTagged(std::string_view tagged, const TextStyle& style) {
    static std::vector<TextRun> runs;
    readRuns(tagged, style, runs);
    Vec2 all;
    float width = 0, height = 0;
    walkLines(runs, [&](std::string_view text, const TextStyle& style) {
        width += Batch::measure(text, style).x;
        height = std::max(height, style.size);
    }, [&] {
        all.x = std::max(all.x, std::exchange(width, 0.f));
        all.y += std::exchange(height, 0.f) * kLead;
    });
    return all;
}

void drawTagged(Batch& batch, std::string_view tagged, const Affine& at, Vec2 pivot, const TextStyle& style, const Paint& paint) {
    // Without the room between lines: the same place if the pivot is in the middle, else up to 0.1 sizes off.
    if (tagged.find_first_of("<\n") == std::string_view::npos) return batch.text(tagged, at, pivot, style, paint);
    static std::vector<TextRun> runs;
    struct Piece { std::string_view text; TextStyle style; float x; };
    static std::vector<Piece> line;
    const float whole = measureTagged(tagged, style).y;
    readRuns(tagged, style, runs);
    line.clear();
    float y = whole * (1 - pivot.y), width = 0, height = 0;
    walkLines(runs, [&](std::string_view text, const TextStyle& style) {
        line.push_back({text, style, width});
        width += Batch::measure(text, style).x;
        height = std::max(height, style.size);
    }, [&] {
        // The line lies in the middle of its room, and letters of all sizes stand on one foot line.
        const float foot = y - height * (kLead + 1) / 2;
        for (const Piece& piece : line)
            batch.text(piece.text, at * Affine{1, 0, 0, 1, piece.x - width * pivot.x, foot + Font::kFoot * (height - piece.style.size)}, {0, 0}, piece.style, paint);
        line.clear();
        y -= height * kLead;
        width = height = 0;
    });
}
