/*
 * Reads JSON into a tree of values and writes JSON into a growing buffer. For reading, RapidJSON
 * walks a private copy of the text and tells Builder of each value; Builder packs finished lists
 * into the tree's memory, and JsonNode looks at the result without copying. Nodes and the texts
 * they return point into the tree, so they must not outlive the JsonText that owns it. The writer
 * appends straight to its buffer, with `used` as the end of what is written and `fresh` telling
 * whether a comma is due.
 */
#include "engine/data/Json.h"
#include "engine/base/Text.h"
#include <charconv>
#include <memory_resource>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <utility>

// ---- Reading ----------------------------------------------------------------------------------------------------

namespace {

constexpr int kDeepest = 200;  // levels: readers of nested records call themselves, so a hostile text must end here

// One value of the tree. `kind` and `fraction` tell which part of the union counts. It needs no
// destructor, so the tree can drop its memory in one go.
struct Value {
    JsonNode::Kind kind = JsonNode::Kind::Null;
    bool truth = false, fraction = false;
    uint32_t count = 0;      // bytes of a text, entries or members
    std::string_view name;   // of a member
    union {
        int64_t whole = 0;
        double real;         // with `fraction`
        const char* text;
        const Value* first;
    };
};

// Told of each value as it is read. A list's entries wait on the stack until its end, then move behind one another.
struct Builder : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
    using Kind = JsonNode::Kind;

    explicit Builder(std::pmr::memory_resource& memory) : memory(memory) {}

    bool Null() { return put(Kind::Null), true; }
    bool Bool(bool truth) { return put(Kind::Bool).truth = truth, true; }
    // The library's own conversion is either not exact or, with full precision, reads outside its tables.
    bool RawNumber(const char* text, unsigned length, bool) {
        Value& value = put(Kind::Number);
        const char* const end = text + length;
        // Only a number read to its very end stays whole: "12" does, while "12.5" and "1e3" stop
        // early and a number beyond 64 bits fails. Those are read again as real.
        if (const auto read = std::from_chars(text, end, value.whole); read.ec == std::errc() && read.ptr == end) return true;
        value.fraction = true;
        value.real = 0;
        if (std::from_chars(text, end, value.real).ec == std::errc()) return true;
        // An out-of-range result leaves `real` at 0, and strtod() only tells which end was passed:
        // 1e-400 stays 0, 1e999 ends the reading. The copy gives strtod() the end mark it needs.
        return std::abs(std::strtod(std::string(text, end).c_str(), nullptr)) < 1;  // too small is 0, too big is refused
    }
    bool String(const char* text, unsigned length, bool) {
        Value& value = put(Kind::Text);
        value.text = text;
        value.count = length;
        return true;
    }
    bool Key(const char* name, unsigned length, bool) {
        // The name takes its place on the stack first, and put() then fills that same place, so a
        // member is one Value like a list's entry.
        stack.emplace_back().name = {name, length};
        named = true;
        return true;
    }
    // The container's own value stays on the stack below its entries. Returning false makes the
    // reader stop with kParseErrorTermination, so level 200 is accepted and level 201 is not.
    bool StartObject() { return put(Kind::Object), ++depth <= kDeepest; }
    bool StartArray() { return put(Kind::Array), ++depth <= kDeepest; }
    bool EndObject(unsigned count) { return close(count); }
    bool EndArray(unsigned count) { return close(count); }

    Value& put(Kind kind) {
        if (!named) stack.emplace_back();
        named = false;
        stack.back().kind = kind;
        return stack.back();
    }
    // Inner lists are already closed, so the top `count` values are exactly this list's entries
    // and the container lies just below. For [1,[2,3]] the inner close moves 2 and 3 away, and the
    // outer one then moves 1 and the inner list. Entries must leave the stack because it moves
    // when it grows, while `first` has to stay valid.
    bool close(unsigned count) {
        auto* const entries = static_cast<Value*>(memory.allocate(count * sizeof(Value), alignof(Value)));
        std::uninitialized_copy(stack.end() - count, stack.end(), entries);
        stack.resize(stack.size() - count);
        stack.back().first = entries;
        stack.back().count = count;
        --depth;
        return true;
    }

    std::pmr::memory_resource& memory;
    std::vector<Value> stack;
    int depth = 0;
    bool named = false;                // the last on the stack is a member that waits for its value
};

const Value& of(const void* value) { return *static_cast<const Value*>(value); }

[[noreturn]] void expected(const char* what) { throw Failure(std::string(what) + " expected"); }

}  // namespace

// It lives on the heap and doesn't move with its JsonText, so pointers into even a very short text
// stay valid.
struct JsonText::Tree {
    std::string text;  // the values point into it
    std::pmr::monotonic_buffer_resource memory;
    Value root;
};

JsonText::JsonText(std::unique_ptr<Tree> tree) : tree(std::move(tree)) {}
JsonText::JsonText(JsonText&&) noexcept = default;
// Defaulted here and not in the header, as destroying a Tree needs its full definition.
JsonText::~JsonText() = default;
JsonNode JsonText::root() const { return JsonNode(&tree->root); }

JsonText JsonText::parse(std::string_view text, std::string_view where) {
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);  // the byte order mark that some editors write
    auto tree = std::make_unique<Tree>();
    tree->text.reserve(text.size() + 4);
    tree->text.append(text).append(4, '\0');           // a letter that is cut short is read to its full length

    using namespace rapidjson;
    Builder builder(tree->memory);
    InsituStringStream stream(tree->text.data());
    // Parsing in situ decodes escapes within the copy, so names and texts can point there. Numbers
    // arrive as raw text for RawNumber().
    ParseResult result = Reader().Parse<kParseInsituFlag | kParseNumbersAsStringsFlag | kParseValidateEncodingFlag>(stream, builder);
    // A zero byte ends the reading: more may stand behind it.
    if (!result.IsError() && stream.Tell() != text.size()) result.Set(kParseErrorDocumentRootNotSingular, stream.Tell());
    if (result.IsError()) {
        // Lines are counted in the caller's text, as the copy has been overwritten by now. The
        // offset may lie in the added zeros, so it is capped.
        const auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(std::min(result.Offset(), text.size())), '\n');
        // Builder stops the reader for two reasons only, and `depth` tells them apart.
        const char* reason = result.Code() != kParseErrorTermination ? GetParseError_En(result.Code())
                             : builder.depth > kDeepest              ? "nested too deep"
                                                                     : "a number is too big";
        throw Failure(std::string(where) + ':' + std::to_string(line) + ": " + reason);
    }
    // One value is left after a complete text: the root.
    tree->root = builder.stack.back();
    return JsonText(std::move(tree));
}

// None means that there is no node, as after a find() without a hit; Null is a null that stands in
// the text.
JsonNode::Kind JsonNode::kind() const { return value ? of(value).kind : Kind::None; }

bool JsonNode::truth() const {
    if (kind() != Kind::Bool) expected("true or false");
    return of(value).truth;
}

int64_t JsonNode::whole() const {
    if (kind() != Kind::Number) expected("a number");
    return of(value).fraction ? toLong(of(value).real) : of(value).whole;
}

double JsonNode::number() const {
    if (kind() != Kind::Number) expected("a number");
    // Whole numbers beyond 2^53 may be rounded here; whole() gives them exactly.
    return of(value).fraction ? of(value).real : double(of(value).whole);
}

std::string_view JsonNode::text() const {
    if (kind() != Kind::Text) expected("a text");
    return {of(value).text, of(value).count};
}

int JsonNode::count() const {
    if (kind() != Kind::Array && kind() != Kind::Object) expected("a list");
    return int(of(value).count);
}

JsonNode JsonNode::operator[](int index) const {
    if (kind() != Kind::Array) expected("a list");
    if (index < 0 || index >= count()) throw Failure("no entry " + std::to_string(index));
    return JsonNode(of(value).first + index);
}

// A missing or null object gives an empty node, so calls can be chained. The search starts behind
// the last hit and goes round once, so members asked for in the text's order take one comparison
// each. With a, b, c: after a, `next` is 1; c is found at 2 and sets it to 3, which wraps to 0 for
// the next search.
JsonNode JsonNode::find(std::string_view member) const {
    if (!value || isNull()) return {};
    if (kind() != Kind::Object) expected("an object");
    const Value& object = of(value);
    for (uint32_t i = 0, at = next; i < object.count; ++i, ++at) {
        if (at >= object.count) at = 0;
        if (object.first[at].name != member) continue;
        next = at + 1;
        return JsonNode(object.first + at);
    }
    return {};
}

void JsonNode::members(const std::function<void(std::string_view, JsonNode)>& visit) const {
    if (!value || isNull()) return;
    if (kind() != Kind::Object) expected("an object");
    const Value& object = of(value);
    for (uint32_t i = 0; i < object.count; ++i) visit(object.first[i].name, JsonNode(object.first + i));
}

// ---- Writing ----------------------------------------------------------------------------------------------------

static thread_local std::string spare;  // the longest room of a finished writer, for the next one

// Taking `spare` leaves it empty, so a second writer alive on the same thread gets a buffer of its
// own.
JsonWriter::JsonWriter() : out(std::exchange(spare, {})) {}
JsonWriter::~JsonWriter() { if (out.size() > spare.size()) spare.swap(out); }

template <class Number>
void JsonWriter::digits(Number number) {
    // 32 characters hold any 64-bit whole number (at most 20) and the shortest form of any double
    // (at most 24).
    char* const to = room(32);
    used += size_t(std::to_chars(to, to + 32, number).ptr - to);
}

template <class Number>
void JsonWriter::real(Number number) {
    separate();
    // JSON has no infinity or NaN.
    if (!std::isfinite(number)) return put("null");
    // Below 1e15 a real without a fraction fits int64_t and is written as 3.0, which reads back as
    // real. The others take the shortest form that reads back the same.
    if (std::abs(number) >= Number(1e15) || number != std::trunc(number)) return digits(number);
    digits(int64_t(number));
    put(".0");
}

void JsonWriter::value(int64_t whole) { separate(); digits(whole); }
// Kept as float: 0.1f is written as 0.1, where a double would show 0.10000000149011612.
void JsonWriter::value(float number) { real(number); }
void JsonWriter::value(double number) { real(number); }
void JsonWriter::value(std::string_view text) { separate(); quoted(text); }

void JsonWriter::key(std::string_view name) {
    separate();
    quoted(name);
    put(':');
    fresh = true;                      // no comma before the value
}

// A quicker key(): the name is copied without escapes, so it must hold no quotes, backslashes or
// control characters. The 4 extra places are for the comma, two quotes and the colon.
void JsonWriter::field(std::string_view name) {
    char* to = room(name.size() + 4);
    if (!fresh) *to++ = ',';
    *to++ = '"';
    to += name.copy(to, name.size());
    *to++ = '"';
    *to++ = ':';
    used = size_t(to - out.data());
    fresh = true;
}

void JsonWriter::quoted(std::string_view text) {
    const auto plain = [](uint8_t c) { return c >= ' ' && c < 0x80 && c != '"' && c != '\\'; };
    put('"');
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        while (at < text.size() && plain(text[at])) ++at;
        // Plain characters go out in one run; only the one that ended it is looked at below.
        put(text.substr(from, at - from));
        if (at == text.size()) break;

        const size_t start = at;
        const char32_t c = text::next(text, at);
        if (c >= 0x80) {
            // A character from 0x80 on takes at least two bytes in UTF-8, so a single one is bad
            // and becomes U+FFFD.
            put(at - start > 1 ? text.substr(start, at - start) : "\xEF\xBF\xBD");  // a bad byte would make the whole text unreadable
        } else if (c == '"' || c == '\\') {
            put('\\');
            put(char(c));
        } else if (const size_t known = std::string_view("\n\t\r\b\f").find(char(c)); known != std::string_view::npos) {
            put('\\');
            // Both strings must keep the same order, as the place in one picks the letter in the
            // other.
            put("ntrbf"[known]);
        } else {
            put("\\u00");
            put("01"[c >> 4]);
            put("0123456789abcdef"[c & 15]);
        }
    }
    put('"');
}
