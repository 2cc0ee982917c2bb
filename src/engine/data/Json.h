#pragma once
#include "engine/base/Containers.h"
#include <functional>

// A view into a parsed text; good as long as its JsonText lives.
class JsonNode {
public:
    enum class Kind { None, Null, Bool, Number, Text, Array, Object };  // None = there is no such member

    JsonNode() = default;
    explicit JsonNode(const void* value) : value(value) {}  // a Value, which only Json.cpp knows

    Kind kind() const;
    explicit operator bool() const { return value != nullptr; }
    bool isNull() const { return kind() == Kind::Null; }

    bool truth() const;             // a wrong kind throws in all four
    int64_t whole() const;          // a fraction is cut off, out of range stops at the ends
    double number() const;
    std::string_view text() const;

    int count() const;                                 // entries of an array or members of an object
    JsonNode operator[](int index) const;              // of an array; throws when there is none
    JsonNode find(std::string_view member) const;      // none when it is missing, or when this is null
    void members(const std::function<void(std::string_view name, JsonNode value)>& visit) const;

private:
    const void* value = nullptr;
    mutable uint32_t next = 0;  // where the next member asked for will stand: mostly behind the last one
};

class JsonText {
public:
    // Throws a Failure "where:line: reason" when the text is not JSON or nested deeper than 200.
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
    JsonWriter();
    JsonWriter(const JsonWriter&) = delete;
    ~JsonWriter();

    void beginObject() { separate(); put('{'); fresh = true; }
    void endObject() { put('}'); fresh = false; }
    void beginArray() { separate(); put('['); fresh = true; }
    void endArray() { put(']'); fresh = false; }
    void key(std::string_view name);
    void field(std::string_view name);   // a key that needs no escapes: faster
    void null() { separate(); put("null"); }
    void value(bool truth) { separate(); put(truth ? "true" : "false"); }
    void value(int64_t whole);
    void value(float number);   // shortest text that reads back as the same number, whole ones as "1.0"; not finite = null
    void value(double number);
    void value(std::string_view text);

    std::string text() const { return out.substr(0, used); }

private:
    char* room(size_t bytes) {  // where the next bytes go
        if (out.size() - used < bytes) out.resize((used + bytes) * 2);
        return out.data() + used;
    }
    void put(char c) { *room(1) = c; ++used; }
    void put(std::string_view text) { text.copy(room(text.size()), text.size()); used += text.size(); }
    void separate() {           // a comma, unless this comes first or behind a key
        if (!fresh) put(',');
        fresh = false;
    }
    template <class Number> void digits(Number number);
    template <class Number> void real(Number number);
    void quoted(std::string_view text);

    std::string out;  // longer than what is used; handed on from writer to writer, so that big saves find it warm
    size_t used = 0;
    bool fresh = true;          // the next entry or value needs no comma before it
};
