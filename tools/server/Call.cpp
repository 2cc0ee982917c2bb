#include "Call.h"
#include "engine/base/Text.h"

constexpr size_t kMostFields = 40, kMostAccounts = 1000;

static int digit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    c |= 32;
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
        if (c == 0 || (c == 0xFFFD && text.compare(from, 3, "\xEF\xBF\xBD") != 0)) throw Refusal{400, "no text"};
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

const Account& Call::player(std::string_view field) const {
    static const Account unknown;
    const Account* account = saved.accounts.find(id(field));
    return account ? *account : unknown;
}

Account& Call::changed(std::string_view field) {
    const std::string& id = this->id(field);
    if (!saved.accounts.has(id) && saved.accounts.size() >= kMostAccounts) throw Refusal{503, "too many accounts"};
    anyChange = true;
    return saved.accounts[id];
}
