#include "Call.h"
#include "engine/base/Text.h"
#include "engine/data/FieldList.h"

constexpr size_t kMostFields = 40;

std::mt19937& chance() {
    static std::mt19937 chance{std::random_device()()};
    return chance;
}

static int digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;                           // the small letter
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    throw Refusal{400, "no url-encoded form"};
}

static std::string decoded(std::string_view part) {
    std::string text;
    text.reserve(part.size());
    for (size_t i = 0; i < part.size(); ++i) {
        if (part[i] != '%') {
            text += part[i] == '+' ? ' ' : part[i];
            continue;
        }
        if (part.size() - i < 3) throw Refusal{400, "no url-encoded form"};
        text += char(digit(part[i + 1]) << 4 | digit(part[i + 2]));
        i += 2;
    }
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        const char32_t c = text::next(text, at);
        const bool isBroken = c == 0xFFFD && text.compare(from, 3, "\xEF\xBF\xBD") != 0;  // so bytes read that are no UTF-8
        if (c == 0 || isBroken) throw Refusal{400, "no text"};
    }
    return text;
}

Form readForm(std::string_view body) {
    Form form;
    while (!body.empty()) {
        const std::string_view field = body.substr(0, body.find('&'));
        body.remove_prefix(std::min(field.size() + 1, body.size()));
        const size_t cut = field.find('=');
        if (cut == field.npos || form.size() == kMostFields) throw Refusal{400, "no url-encoded form"};
        if (!form.emplace(decoded(field.substr(0, cut)), decoded(field.substr(cut + 1))).second)
            throw Refusal{400, "a field comes twice"};
    }
    return form;
}

const std::string& Call::text(std::string_view field, size_t longest) const {
    const auto found = form.find(field);
    if (found == form.end()) throw Refusal{400, "a field is missing"};
    if (found->second.size() > longest) throw Refusal{413, "a field is too long"};
    return found->second;
}

int Call::whole(std::string_view field, int least, int greatest) const {
    const auto number = text::whole(text(field));
    if (!number || *number < least || *number > greatest) throw Refusal{400, "a number is missing or out of range"};
    return int(*number);
}

const std::string& Call::id(std::string_view field) const {
    const std::string& id = text(field, 128);
    if (id.empty() || std::any_of(id.begin(), id.end(), [](char c) { return c <= ' ' || c > '~'; }))
        throw Refusal{400, "no account id"};
    return id;
}

int64_t Call::momentOfTap() const {
    constexpr double kLongestWay = 600;                // s; the game soon asks again, but its first call counts, however late that arrives
    const auto secondsIn = [this](std::string_view field) {  // a deal's number is SECONDS-ID, its clock SECONDS
        const std::string_view words = has(field) ? text(field, 64) : std::string_view();
        return double(text::whole(words.substr(0, words.find('-'))).value_or(0));
    };
    const double made = secondsIn("dealNumber"), sent = secondsIn("dealClock");  // both by the player's clock, which may be wrong
    // A clock that is only a little behind is right, and the call was on its way: perhaps over midnight.
    const double behind = sent > 0 ? double(now()) - sent : 0;
    return toLong(behind >= 0 && behind <= kLongestWay ? made : made + behind);
}

// ---- Endpoints -------------------------------------------------------------------------------------------------------

static std::multimap<std::pair<std::string_view, std::string_view>, Endpoint>& byPathAndType() {
    static std::multimap<std::pair<std::string_view, std::string_view>, Endpoint> endpoints;
    return endpoints;
}

Endpoints::Endpoints(std::initializer_list<Endpoint> family) {
    for (const Endpoint& endpoint : family) byPathAndType().insert({{endpoint.path, endpoint.type}, endpoint});
}

static std::string nameOf(const Endpoint& endpoint) {
    return endpoint.path + (*endpoint.type ? std::string(", type ") + endpoint.type : "");
}

void Endpoints::check() {
    for (const auto& [key, endpoint] : byPathAndType())
        if (byPathAndType().count(key) > 1) throw Failure("two endpoints answer " + nameOf(endpoint));
}

static const Endpoint& endpointOf(std::string_view path, const Form& form) {
    if (path.starts_with("//")) path.remove_prefix(1);  // the game asks the tower's shop with two slashes
    const auto given = form.find("type");
    for (const std::string_view type : {given == form.end() ? std::string_view() : given->second, std::string_view()})
        if (const auto found = byPathAndType().find({path, type}); found != byPathAndType().end()) return found->second;
    throw Refusal{404, "no such endpoint"};
}

// ---- A call that gives or takes goods carries a number. It is done once; asked again, it hears what was said then.

struct Said {
    std::string number, words;
    FIELDS(number, words)
};
static Records<List<Said>> said("answers");            // the last ones, by account

static std::string answerOnce(const Endpoint& endpoint, Call& call) {
    constexpr int kKept = 200;                         // another device may ask for much before this one comes back
    const std::string& number = call.text("dealNumber", 64);
    const std::string& account = call.id(call.has("openid") ? "openid" : call.has("playerOpenId") ? "playerOpenId" : "id");
    for (const Said& one : said.get(account))
        if (one.number == number) return one.words;
    const auto keep = [&](const std::string& words) {
        List<Said>& kept = said.change(account);
        kept.add({number, words});
        if (kept.count() > kKept) kept.removeAt(0);
    };
    std::string words;
    try {
        atomically([&] { keep(words = endpoint.answer(call)); });
    } catch (const Refusal& refusal) {                 // a no is an answer, too
        if (refusal.status != 200) throw;
        atomically([&] { keep(words = refusal.reason); });
    }
    return words;
}

std::string answer(std::string_view path, const Form& form) {
    const Endpoint& endpoint = endpointOf(path, form);
    Call call(form);
    if (call.has("dealNumber")) return answerOnce(endpoint, call);
    std::string words;
    atomically([&] { words = endpoint.answer(call); });
    return words;
}
