#pragma once
#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "engine/object/Object.h"

using WebForm = std::vector<std::pair<std::string, std::string>>;  // names and values, in the order in which they are sent
using WebAction = std::function<void(const std::string& reply)>;

// What the asker hears when the server can't be reached or refuses.
enum class OnFailure : uint8_t {
    Silence,
    SaysError,  // the text "error"
    GivesBody,  // what the server said, perhaps nothing; "error" in place of words that would read as a success
};

struct WebRules {
    float seconds = 3;             // real time until a call counts as failed, at least 9 on a slow line; 0 = never
    OnFailure onFailure = OnFailure::Silence;
    bool get = false;              // GET, else POST
    bool guildHost = false;        // its path lies on the guild server, not under the root
};

// A call to the game server, described by one line and called like a function:
//
//     MyWebRequest::GetMyRank(*this, [this](const std::string& reply) { ... });
//
// The first argument is the asker: when it is switched off or gone, nothing is asked or heard.
struct WebRequest {
    const char* path;
    const char* form;              // "type=claim openid=@id level=?", see below
    WebRules rules;

    // Each argument comes as a form: that of a record's fields, or of one value without a name.
    void send(Component& asker, const List<WebForm>& arguments, WebAction action) const;
    WebForm filled(const List<WebForm>& arguments) const;  // what is sent
};
std::string webAddress(const std::string& path, bool guildHost);  // the whole URL

// In a form, "?" is the next argument, "*" all fields of the next argument, and "@" a value of the moment of sending:
// @id account, @name nickname, @anyName the same or a random one, @lv the player's level, @title worn, @version of the game, @now date
// and time, @snapshot the save as the cloud keeps it.
template <class... Arguments>
class AnyCall : protected WebRequest {
protected:
    consteval AnyCall(const char* path, const char* form, WebRules rules) : WebRequest{path, form, rules} {
        size_t taken = 0;
        for (const char* c = form; *c; ++c) taken += *c == '?' || *c == '*';
        if (taken != sizeof...(Arguments)) throw "the form does not take the arguments";
    }
    template <class T>
    static WebForm fieldsOf(const T& argument) {
        if constexpr (Record<T>) {
            WebForm fields;
            T::fields(argument, [&](const char* name, const auto& value) { fields.emplace_back(name, textOf(value)); });
            return fields;
        } else {
            return {{"", textOf(argument)}};
        }
    }

private:
    template <class T>
    static std::string textOf(const T& value) {
        if constexpr (std::floating_point<T>) return text::plain(value);
        else if constexpr (std::integral<T>) return std::to_string(value);
        else if constexpr (std::convertible_to<T, std::string>) return value;
        else return toJson(value);
    }
};

// A call that a Deal sends (Deal.h), so that it is asked once and paid once.
struct GoodsRequest {
    std::string path;
    bool guildHost = false;
    WebForm form;
};

template <class... Arguments>
class WebCall : AnyCall<Arguments...> {
public:
    consteval WebCall(const char* path, const char* form, WebRules rules = {}) : AnyCall<Arguments...>(path, form, rules) {}
    void operator()(Component& asker, const Arguments&... arguments, WebAction action = {}) const {
        this->send(asker, {this->fieldsOf(arguments)...}, std::move(action));
    }
    // For a Deal: no goods come of this call, but it too must arrive once, whatever becomes of the line.
    [[nodiscard]] GoodsRequest later(const Arguments&... arguments) const {
        return {this->path, this->rules.guildHost, this->filled({this->fieldsOf(arguments)...})};
    }
};

// A call that gives or takes goods. It sends nothing: a Deal does, by rules of its own, so of `rules` only guildHost counts.
template <class... Arguments>
class GoodsCall : AnyCall<Arguments...> {
public:
    consteval GoodsCall(const char* path, const char* form, WebRules rules = {}) : AnyCall<Arguments...>(path, form, rules) {}
    [[nodiscard]] GoodsRequest operator()(const Arguments&... arguments) const {
        return {this->path, this->rules.guildHost, this->filled({this->fieldsOf(arguments)...})};
    }
};
