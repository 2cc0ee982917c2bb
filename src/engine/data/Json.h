#pragma once
#include "engine/base/Containers.h"
#include <functional>

// A view into a parsed text; good as long as its JsonText lives.
class JsonNode {
public:
    enum class Kind { None, Null, Bool, Number, Text, Array, Object };  // None = there is no such member

    JsonNode() = default;
    explicit JsonNode(const void* value) : value(value) {}

    Kind kind() const;
    explicit operator bool() const { return value != nullptr; }
    bool isNull() const { return kind() == Kind::Null; }

    bool truth() const;             // a wrong kind throws in all four
    int64_t whole() const;          // a fraction is cut off, out of range stops at the ends
    double number() const;
    std::string_view text() const;

    int count() const;                                 // entries of an array or members of an object
    JsonNode operator[](int index) const;              // of an array; throws when there is none
    JsonNode find(std::string_view member) const;      // none when it is missing
    void members(const std::function<void(std::string_view name, JsonNode value)>& visit) const;

private:
    const void* value = nullptr;
};

class JsonText {
public:
    // Throws a Failure "where:line: reason" when the text is not JSON.
    static JsonText parse(std::string_view text, std::string_view where);
    JsonText(JsonText&&) noexcept;
    ~JsonText();
    JsonNode root() const;

private:
    struct Tree;
    explicit JsonText(std::unique_ptr<Tree> tree);
    std::unique_ptr<Tree> tree;
};

// Writes without indentation, members in the order given.
class JsonWriter {
public:
    void beginObject() { separate(); out += '{'; fresh = true; }
    void endObject() { out += '}'; fresh = false; }
    void beginArray() { separate(); out += '['; fresh = true; }
    void endArray() { out += ']'; fresh = false; }
    void key(std::string_view name);
    void null() { separate(); out += "null"; }
    void value(bool truth) { separate(); out += truth ? "true" : "false"; }
    void value(int64_t whole);
    void value(uint64_t whole);
    void value(float number);   // shortest text that reads back as the same number; not finite = null
    void value(double number);
    void value(std::string_view text);

    std::string take() { return std::move(out); }

private:
    void separate() {
        if (!fresh) out += ',';
        fresh = false;
    }
    void quoted(std::string_view text);
    std::string out;
    bool fresh = true;
};
