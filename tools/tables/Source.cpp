/*
 * Turns C++ text into tokens and answers questions about them by index. The constructor's passes
 * build on each other: cut makes the tokens, the word index and the includes, pairBrackets links
 * the brackets, and findFunctions needs these links to read parameters and bodies. next, until and
 * listIn use them, too, to jump over nested parts instead of counting depth. Types and templates
 * are not resolved; they stay plain tokens.
 */
#include "tables/Source.h"
#include <cstring>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace {

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool inWord(char c) { return isDigit(c) || c == '_' || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isAny(std::string_view word, std::initializer_list<std::string_view> some) { return std::find(some.begin(), some.end(), word) != some.end(); }

// Behind the next `end`, or the code's own end.
size_t behind(std::string_view code, size_t from, std::string_view end) {
    const size_t at = code.find(end, from);
    return at == code.npos ? code.size() : at + end.size();
}

size_t behindQuotes(std::string_view code, size_t open) {
    // A backslash takes the next character with it: in `"a\"b"` the steps are 1, 2, 4, 5, and the
    // result is 6.
    size_t at = open + 1;
    while (at < code.size() && code[at] != code[open]) at += code[at] == '\\' ? 2 : 1;
    // Quotes that are never closed, or a backslash at the very end, can carry `at` past the code.
    return std::min(at + 1, code.size());
}

}  // namespace

Source::Source(std::string path, std::string_view code) : path(std::move(path)) {
    cut(code);
    pairBrackets();
    findFunctions();
}

Source Source::read(const std::string& folder, const std::string& path) {
    std::ostringstream code;
    // A file that can't be opened gives a Source without tokens, not an exception.
    code << std::ifstream(folder + "/" + path, std::ios::binary).rdbuf();
    return {path, code.str()};
}

List<Source> Source::readAll(const std::string& folder) {
    List<std::string> paths;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (file.path().extension() == ".h" || file.path().extension() == ".cpp") paths.add(file.path());
    // The directory comes in no fixed order; sorting keeps the place that is reported for a name
    // the same on each run.
    std::sort(paths.begin(), paths.end());
    List<Source> all;
    // With "x/src" the path "x/src/battle/A.cpp" becomes "battle/A.cpp", the form that includes
    // are compared with. The folder must come without a slash at its end.
    for (const std::string& path : paths) all.add(read(folder, path.substr(folder.size() + 1)));
    return all;
}

// ---- Reading -----------------------------------------------------------------------------------------------------------

void Source::cut(std::string_view code) {
    const char* const text = code.data();
    int line = 1;
    for (size_t at = 0, end = 0; at < code.size(); at = end) {
        const char first = text[at], second = at + 1 < code.size() ? text[at + 1] : 0;
        // Reads `end` and `line` when it is called, so `end` must be set first. `line` is still
        // the one where the token starts.
        const auto add = [&](Kind kind, size_t quotes = 0) { tokens.push_back({kind, std::string(code.substr(at + quotes, end - at - 2 * quotes)), line}); };
        end = at + 1;
        if (first == '/' && (second == '/' || second == '*')) {
            end = behind(code, at + 2, second == '/' ? "\n" : "*/");
        } else if (first == '#') {
            // Directives leave no tokens, so a macro's content is not seen; only includes in
            // quotes are kept.
            end = behind(code, at, "\n");
            constexpr std::string_view kInclude = "#include \"";
            if (const size_t name = at + kInclude.size(); code.substr(at).starts_with(kInclude))
                includes.emplace_back(code.substr(name, code.find('"', name) - name));
        } else if (first == 'R' && second == '"') {
            // The closing mark repeats what stands before the bracket: `R"x(` ends at `)x"`.
            end = behind(code, at, ")" + std::string(code.substr(at + 2, code.find('(', at) - at - 2)) + "\"");
            add(Kind::Sign);                           // raw texts name nothing
        } else if (first == '"' || first == '\'') {
            // A character keeps its quotes, so '(' does not begin with a bracket and pairBrackets
            // passes it over.
            end = behindQuotes(code, at);
            first == '"' ? add(Kind::Text, 1) : add(Kind::Sign);
        } else if (inWord(first)) {
            while (end < code.size() && (inWord(text[end]) || (isDigit(first) && (text[end] == '.' || text[end] == '\'')))) ++end;
            add(isDigit(first) ? Kind::Number : Kind::Word);
            // Indices are added in ascending order, which searches for the last declaration rely
            // on.
            if (!isDigit(first)) words[tokens.back().text].add(count() - 1);
        } else if (first > ' ') {
            // "==" must not pass for "=", nor "::" for ":". ">>" stays two signs, so that each
            // closes one angle bracket in parametersIn.
            end += (first == ':' && second == ':') || (first == '-' && second == '>') || (second == '=' && std::strchr("=!<>+-*/|", first));
            add(Kind::Sign);
        }
        for (size_t i = at; i < end; ++i) line += text[i] == '\n';
    }
}

void Source::pairBrackets() {
    // One stack serves all three kinds. Angle brackets are left out, as they may be comparisons. A
    // bracket without a counterpart keeps partner -1.
    std::vector<size_t> open;
    for (size_t at = 0; at < tokens.size(); ++at) {
        Token& token = tokens[at];
        if (token.kind != Kind::Sign) continue;
        if (std::strchr("([{", token.text[0])) open.push_back(at);
        if (!std::strchr(")]}", token.text[0]) || open.empty()) continue;
        token.partner = int(open.back());
        tokens[open.back()].partner = int(at);
        open.pop_back();
    }
}

void Source::findFunctions() {
    for (int open = 1; open < count(); ++open) {
        if (tokens[size_t(open)].partner < open || !is(open, "(")) continue;
        int name = open - 1;
        if (is(name, "]") && is((*this)[name].partner - 1, "=")) name = (*this)[name].partner - 2;  // name = [&](...)
        if (!isWord(name)) continue;
        // A body must follow: a declaration goes on with ";" and a constructor with initializers
        // with ":", so neither is recorded.
        int body = next(open);
        while (is(body, "const") || is(body, "override") || is(body, "final") || is(body, "noexcept")) ++body;
        if (name != open - 1 && is(body, "->")) body = until(body, "{");
        if (!is(body, "{") || isAny((*this)[name].text, {"if", "constexpr", "for", "while", "switch", "catch", "requires"})) continue;
        // Outer functions come before the lambdas within them; searches for the outermost or
        // innermost one depend on this order.
        functions.add({(*this)[name].text, name, parametersIn(open), {body, next(body)}});
    }
}

List<std::string> Source::parametersIn(int bracket) const {
    List<std::string> names;
    int angles = 0;                                    // a comma between them parts no parameters
    // `std::map<int, int> m` is cut into two parts: the first leaves `angles` at 1 and is skipped,
    // the second brings it back to 0 and gives `m`.
    for (const Range& one : listIn(bracket)) {
        // The name stands before the "=" of a default. The search for "=" passes commas, so it is
        // held to this part.
        const int end = std::min(one.to, until(one.from, "="));
        for (int at = one.from; at < end; at = next(at)) angles += is(at, "<") - is(at, ">");
        if (angles == 0) names.add((*this)[end - 1].text);
    }
    return names;
}

// ---- Asking ------------------------------------------------------------------------------------------------------------

const Source::Token& Source::operator[](int at) const {
    static const Token none;
    return at >= 0 && at < count() ? tokens[size_t(at)] : none;
}

bool Source::is(int at, std::string_view signOrWord) const {
    const Token& token = (*this)[at];
    // A quoted "{" or "return" is never taken for code.
    return token.kind != Kind::Text && token.text == signOrWord;
}

// From an opening bracket at 5 with its partner at 9 this gives 10, from the closing one at 9 also
// 10; other tokens have partner -1 and give at + 1.
int Source::next(int at) const { return std::max(at, (*this)[at].partner) + 1; }

int Source::until(int at, std::string_view sign) const {
    // Only a closing bracket has its partner before it. It ends the search unless it is the wanted
    // sign itself.
    const auto closes = [this](int i) { return (*this)[i].partner >= 0 && (*this)[i].partner < i; };
    while (at < count() && !is(at, sign) && !is(at, ";") && !closes(at)) at = next(at);
    return at;
}

List<Source::Range> Source::listIn(int bracket) const {
    List<Range> parts;
    // `(a, g(b, c))` gives two parts. Empty brackets give none, and a comma at the end adds no
    // empty part.
    for (int at = bracket + 1; at < (*this)[bracket].partner; at = parts.back().to + 1) parts.add({at, until(at, ",")});
    return parts;
}

const List<int>& Source::uses(const std::string& word) const {
    static const List<int> none;
    const auto found = words.find(word);
    return found == words.end() ? none : found->second;
}

// Only direct includes count, compared as they are written.
bool Source::sees(const Source& other) const { return includes.contains(other.path.substr(0, other.path.rfind('.')) + ".h"); }
