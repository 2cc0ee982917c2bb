#include "core/widgets/TextTest.h"
#include "engine/base/Text.h"
#include "engine/draw/RichText.h"

static const Registered<TextTest> entry("TextTest");

namespace {

enum class Kind { Other, Digit, Mark };                // marks: symbols and punctuation

Kind kindOf(char32_t c) {
    if (c >= '0' && c <= '9') return Kind::Digit;
    struct Range { char32_t from, to; };
    constexpr Range kMarks[] = {{0x21, 0x2F}, {0x3A, 0x40}, {0x5B, 0x60}, {0x7B, 0x7E}, {0xA1, 0xBF}, {0xD7, 0xD7}, {0xF7, 0xF7}, {0x2010, 0x205E},
                                {0x20A0, 0x20BF}, {0x2100, 0x27BF}, {0x3001, 0x3004}, {0x3008, 0x3020}, {0xFF01, 0xFF0F}, {0xFF1A, 0xFF20}, {0xFF3B, 0xFF40}, {0xFF5B, 0xFF65}, {0xFFE0, 0xFFE6}};
    const bool mark = std::any_of(std::begin(kMarks), std::end(kMarks), [c](Range r) { return c >= r.from && c <= r.to; });
    return mark ? Kind::Mark : Kind::Other;
}

// A run is a row of digits and marks, such as "12.5%". The rest: what of it follows the character that did not fit;
// after a mark it ends before the next digit.
struct Rest {
    size_t end;                        // after its last character
    float width = 0;
    int count = 0;
};
Rest restOf(const std::vector<MeasuredLetter>& letters, size_t at) {
    const bool number = kindOf(letters[at].code) == Kind::Digit;
    Rest rest{at + 1};
    for (size_t i = at + 1; i < letters.size(); ++i) {
        const MeasuredLetter& letter = letters[i];
        if (letter.width <= 0) {
            rest.end = i + 1;
            if (letter.code == '\n') return rest;
            continue;
        }
        const Kind kind = kindOf(letter.code);
        if (kind == Kind::Other || (kind == Kind::Digit && !number)) return rest;
        rest = {i + 1, rest.width + letter.width, rest.count + 1};
    }
    return rest;
}

}  // namespace

std::string brokenLines(const std::vector<MeasuredLetter>& letters, float lineWidth, int DiffNum) {
    constexpr size_t kNone = std::string::npos;
    std::string all;
    float width = 0, runWidth = 0;     // of the line, and of the run it ends with
    size_t run = kNone, before = 0;    // where in `all` that run, and the character before it, begin
    size_t last = 0;                   // where the last character with a width begins; after a break or a run, where the next one will
    float lastWidth = 0, beforeWidth = 0;  // of the characters at `last` and at `before`
    const auto put = [&](size_t from, size_t to) {
        for (size_t i = from; i < to; ++i) all += letters[i].bytes;
    };
    for (size_t i = 0; i < letters.size(); ++i) {
        const MeasuredLetter& letter = letters[i];
        if (letter.width <= 0) {
            all += letter.bytes;
            if (letter.code == '\n') {
                width = lastWidth = 0;
                run = kNone;
                last = all.size();
            }
            continue;
        }
        const Kind kind = kindOf(letter.code);
        if (kind == Kind::Other) run = kNone;
        else if (run == kNone) run = all.size(), before = last, beforeWidth = lastWidth, runWidth = 0;
        runWidth += letter.width;
        last = all.size();
        lastWidth = letter.width;
        if (width <= 0 || width + letter.width <= lineWidth) {
            all += letter.bytes;
            width += letter.width;
            continue;
        }
        if (kind == Kind::Other) {
            all += '\n';
            last = all.size();
            all += letter.bytes;
            width = letter.width;
            continue;
        }
        const Rest rest = restOf(letters, i);
        const bool endsLine = letters[rest.end - 1].code == '\n';
        if (DiffNum >= 1 && rest.count <= DiffNum - 1) {  // short enough to stand out of its line
            put(i, rest.end);
            if (!endsLine && rest.end < letters.size()) all += '\n';
            width = 0, run = kNone;
        } else {
            // A mark takes the character before it along, so that it does not begin the line.
            const bool number = kind == Kind::Digit;
            const size_t at = number ? run : before;
            if (at > 0 && all[at - 1] != '\n') all.insert(at, "\n");
            put(i, rest.end);
            width = endsLine ? 0 : runWidth + rest.width + (number ? 0 : beforeWidth);
            run = kNone;
        }
        last = all.size();
        lastWidth = 0;
        i = rest.end - 1;
    }
    return all;
}

void TextTest::made() {
    if (!m_CompText) m_CompText = object().get<Text>();
    m_CompText->wrap = true;
}

void TextTest::SetTextContent(std::string content) {
    m_CompText->set(std::move(content));
    if (!UseWrapCondition) return;
    m_CompText->wrap = true;
    breaking.stop();
    if (object().shown()) breaking = breakLines();
}

Task TextTest::breakLines() {
    co_await endOfFrame();             // laid out by then
    const std::string content = m_CompText->text;
    constexpr int kShort = 2;          // characters of a text that is left alone
    if (text::length(content) <= kShort || m_CompText->lines() < 2) co_return;
    // A TextRun is a piece of one style. They are views of the text: what lies between them are tags.
    std::vector<TextRun> runs;
    readRuns(content, m_CompText->style, runs);
    std::vector<MeasuredLetter> letters;
    size_t at = 0;
    const auto tagsUntil = [&](size_t end) {
        if (end > at) letters.push_back({std::string_view(content).substr(at, end - at)});
        at = end;
    };
    for (const TextRun& run : runs) {
        if (run.text.data() < content.data() || run.text.data() >= content.data() + content.size()) continue;  // stands for a picture, and is no part of the text
        tagsUntil(size_t(run.text.data() - content.data()));
        for (const size_t end = at + run.text.size(); at < end;) {
            const size_t from = at;
            const char32_t code = text::next(content, at);
            const std::string_view bytes = std::string_view(content).substr(from, at - from);
            letters.push_back({bytes, code, code == '\n' ? 0 : Batch::measure(bytes, run.style).x});
        }
    }
    tagsUntil(content.size());
    m_CompText->wrap = false;
    m_CompText->set(brokenLines(letters, givenSize(m_CompText->object()).x, DiffNum));
}
