#include "engine/draw/art/Names.h"
#include "engine/base/Assets.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include <mutex>
#include <shared_mutex>
#include <sstream>

namespace art {
namespace {

struct Word { std::string label, icon; };
struct Words {
    std::string folder;
    std::unordered_map<std::string, Word> tokens;      // "bag": 行囊, knapsack
    std::unordered_map<std::string, std::string> signs;  // 剑: broadsword
};
std::shared_mutex lock;                                // of the two below
std::shared_ptr<const Words> words;
struct Told { std::string chineseName; int quality; };
std::unordered_map<std::string, Told> told;            // by describe(), of each picture's name

std::shared_ptr<const Words> readWords(const std::string& folder) {
    auto read = std::make_shared<Words>();
    read->folder = folder;
    try {
        std::istringstream lines(fileText(folder + "/words.txt"));
        for (std::string line; std::getline(lines, line);) {
            std::istringstream parts(line);
            std::string first, second, third;
            if (!(parts >> first >> second) || first[0] == '#') continue;
            // Three parts are a token, its label and icon; two a character and its icon.
            if (parts >> third) read->tokens[first] = {second, third == "-" ? "" : third};
            else read->signs[first] = second;
        }
    } catch (const Failure& failure) {
        Log::once(Log::Level::Error, failure.what());
    }
    return read;
}

std::shared_ptr<const Words> currentWords() {
    {
        const std::shared_lock hold(lock);
        if (words) return words;
    }
    openWords("assets/art");
    const std::shared_lock hold(lock);
    return words;
}

// The last character that has a sign tells what a thing is: 青冥剑 is a sword.
std::string signOf(std::string_view chineseName, const Words& known) {
    std::string icon;
    for (size_t at = 0; at < chineseName.size();) {
        const size_t from = at;
        text::next(chineseName, at);
        if (const auto sign = known.signs.find(std::string(chineseName.substr(from, at - from))); sign != known.signs.end()) icon = sign->second;
    }
    return icon;
}

bool isDigit(char c) { return c >= '0' && c <= '9'; }

std::string withoutDigits(std::string token) {
    while (!token.empty() && isDigit(token.back())) token.pop_back();
    return token;
}

// "GetReward" holds the words "get" and "reward".
void addToken(List<std::string>& tokens, const std::string& token) {
    const std::string bare = withoutDigits(token);
    if (bare.empty()) return;                          // digits alone, too many for a number
    std::string part;
    for (const char c : bare) {
        if (c >= 'A' && c <= 'Z' && !part.empty()) {
            tokens.add(part);
            part.clear();
        }
        part += c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
    }
    tokens.add(part);
}

// After a character that doesn't fit, the last '*' takes one more and the rest is tried again.
bool matches(std::string_view name, std::string_view pattern) {
    size_t at = 0, star = std::string_view::npos, back = 0, i = 0;
    while (at < name.size()) {
        if (i < pattern.size() && pattern[i] == '*') {
            star = i++;
            back = at;
        } else if (i < pattern.size() && pattern[i] == name[at]) {
            ++i, ++at;
        } else if (star != std::string_view::npos) {
            i = star + 1;
            at = ++back;
        } else {
            return false;
        }
    }
    while (i < pattern.size() && pattern[i] == '*') ++i;
    return i == pattern.size();
}

}  // namespace

Name::Name(std::string_view name) : full(name), seed(seedOf(name)) {
    const std::shared_ptr<const Words> known = currentWords();
    bool numbered = false;
    for (const std::string& token : text::split(name, '_')) {
        if (const auto whole = text::whole(token)) {
            number = narrow<int>(*whole);
            numbered = true;
        } else if (!token.empty()) {
            addToken(tokens, token);
        }
    }
    // "speedup3": a number at the end of the whole name counts when none stands alone.
    if (const std::string bare = withoutDigits(full); !numbered && bare.size() < full.size())
        number = narrow<int>(text::whole(std::string_view(full).substr(bare.size())).value_or(1));
    number = std::max(number, 0);                      // code may have added a -1
    for (const std::string& token : tokens)
        if (const auto word = known->tokens.find(token); word != known->tokens.end()) {
            this->word = word->second.label;
            if (!word->second.icon.empty()) icon = word->second.icon;
        }
    const std::shared_lock hold(lock);
    if (const auto row = told.find(full); row != told.end()) {
        described = true;
        quality = clamp(row->second.quality, 0, 7);
        // A thing's own name tells best what it is; words.txt has what to write on a button.
        if (const std::string sign = signOf(row->second.chineseName, *known); !sign.empty()) icon = sign;
        if (word.empty()) word = row->second.chineseName;
    }
}

bool Name::hasAny(std::initializer_list<std::string_view> any) const {
    return std::any_of(any.begin(), any.end(), [this](std::string_view token) { return has(token); });
}

bool fits(std::string_view name, std::string_view patterns) {
    for (size_t from = 0; from < patterns.size();) {
        const size_t to = std::min(patterns.find(' ', from), patterns.size());
        if (to > from && matches(name, patterns.substr(from, to - from))) return true;
        from = to + 1;
    }
    return false;
}

uint32_t seedOf(std::string_view text) {
    uint32_t seed = uint32_t(Random::hash(text));      // its low bits alone say too little
    seed = (seed ^ seed >> 16) * 0x45D9F3Bu;
    return seed ^ seed >> 15;
}

std::string fileText(const std::string& file) {
    std::optional<std::string> text = wholeFile(file);
    if (!text) throw Failure(file + ": not found");
    return std::move(*text);
}

void openWords(const std::string& artFolder) {
    std::shared_ptr<const Words> read = readWords(artFolder);
    const std::unique_lock hold(lock);
    words = std::move(read);
}

std::string folder() { return currentWords()->folder; }

void describe(std::string_view name, std::string_view chineseName, int quality) {
    const std::unique_lock hold(lock);
    told.insert_or_assign(std::string(name), Told{std::string(chineseName), quality});
}

}  // namespace art
