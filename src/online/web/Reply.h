#pragma once
#include "core/pure/DatetimeHelper.h"
#include "engine/data/Record.h"

// What the server says is never trusted: a reply that is cut short or of another form than expected reads as none, and
// whoever asked changes nothing then. Such replies are logged without their text.
// JSON is read in one of three ways: record(), byKey() or mapped(). The file of a reply's record tells which.
namespace reply {

void unreadable(std::string_view what);  // logs that the reply is not `what`

// Names and kinds exactly; members that are missing or that the record does not know are no fault.
template <class T>
std::optional<T> record(std::string_view text) {
    try {
        return fromJson<T>(text, "reply");
    } catch (const Failure&) {
        return unreadable("a record"), std::nullopt;
    }
}

// ---- Values through their text: a number may come as a text, and the other way round.

enum class Names { Exact, AnyCase };   // AnyCase also allows members to be missing

// The member of that name; an empty node when there is none. The functions below throw a Failure when the value doesn't fit.
JsonNode member(JsonNode object, std::string_view name, Names names);
void read(JsonNode node, Names names, std::string& value);
void read(JsonNode node, Names names, int64_t& value);
void read(JsonNode node, Names names, int& value);
void read(JsonNode node, Names names, bool& value);

template <class T>
void read(JsonNode node, Names names, List<T>& list) {
    for (int i = 0; i < node.count(); ++i) read(node[i], names, list.emplace_back());
}
template <Record T>
void read(JsonNode node, Names names, T& value) {
    bool whole = true;
    T::fields(value, [&](const char* name, auto& field) {
        if (const JsonNode found = member(node, name, names)) read(found, names, field);
        else whole = false;
    });
    if (whole || names == Names::AnyCase) return;
    if constexpr (requires { value.status; })
        if (value.status != "success") return;  // a refusal says no more than why
    throw Failure("a member is missing");
}
template <class T>
std::optional<T> read(std::string_view text, Names names) {
    try {
        T value{};
        const JsonText json = JsonText::parse(text, "reply");
        read(json.root(), names, value);
        return value;
    } catch (const Failure&) {
        return unreadable("an object"), std::nullopt;
    }
}

// Names exactly, none may be missing; but what refuses (a status other than "success") needs only say so.
template <class T>
std::optional<T> byKey(std::string_view text) { return read<T>(text, Names::Exact); }
// Names in any case, any may be missing.
template <class T>
std::optional<T> mapped(std::string_view text) { return read<T>(text, Names::AnyCase); }

// ---- Plain texts

bool has(std::string_view text, std::string_view mark);                           // `mark` stands somewhere in the text
bool succeeded(std::string_view text);                                            // "success", but not "unsuccessful"
std::optional<int> whole(std::string_view text);                                  // the text is one whole number, which may be negative
std::optional<std::pair<int, int>> two(std::string_view text, char between);      // "60|4" with '|' between
std::optional<DateTime> date(std::string_view text);                              // "2026-01-05 08:30:00", "2026/1/5"
std::string part(std::string_view text, int index);                               // of a text split at "|", from 0; empty when missing

// "item:count,item:count" as it can be granted: every item is known and every count sensible, else there is none at all.
std::optional<std::string> rewards(std::string_view text);

}  // namespace reply

// What the reply to a claim brings: goods, a refusal for the player to read, or nothing that the game knows.
struct Answer {
    enum class Kind { Nothing, Goods, Refused };
    Kind kind = Kind::Nothing;
    std::string text;  // the goods, packed, or the refusal's words
    bool operator==(const Answer&) const = default;
};

// For deals (Deal.h): whether that function, such as readPassCard, can read the reply.
template <auto read>
bool isAnswer(std::string_view text) {
    if constexpr (std::same_as<decltype(read(text)), Answer>) return read(text).kind != Answer::Kind::Nothing;
    else return read(text).has_value();
}

// So begins the server's answer to a call that it will never take, however often it is sent. It tells such an answer from the
// error page of something between the two.
inline constexpr char kNeverTaken[] = "refused: ";
