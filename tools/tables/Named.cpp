/*
 * Follows values backwards through tokenized C++ text, from a place that uses a name to the
 * literals it can come from. namedAt searches each pattern with findInAll and hands the tokens
 * behind a hit to Flow::follow, which chooses by the shape of the range and comes back to itself
 * through variables, calls and table columns. One Flow serves all places of a request, so they
 * share the literals found and the two sets that stop circles. Files are held by reference and
 * told apart by address, so the list of sources must stay unchanged meanwhile.
 */
#include "tables/Named.h"
#include <set>

namespace {

using Kind = Source::Kind;
using Range = Source::Range;

// Goes by the look of the tokens alone, without types or real scopes. An expression of a shape
// that follow does not know, such as a sum or the result of a call, adds nothing and raises no
// error.
class Flow {
public:
    Flow(const List<Source>& sources, Callers callers) : sources(sources), callers(callers) {}
    Named found;

    // Follows all that this expression may be.
    void follow(const Source& file, Range value) {
        const int first = value.from, length = value.to - value.from;
        // The range is marked before it is followed, so a value that leads back to itself ends
        // here, as does an empty range.
        if (length < 1 || !followed.emplace(&file, value.from, value.to).second) return;
        // Both outcomes are followed, the condition is not. In `a ? "x" : b ? "y" : "z"` the first
        // pass takes "x" and all behind the first ":", which is then split again. The search may
        // run past this range into a later argument, hence the test against value.to.
        if (const int asks = file.until(first, "?"); asks < value.to) {
            const int otherwise = file.until(asks, ":");
            follow(file, {asks + 1, otherwise});
            follow(file, {otherwise + 1, value.to});
        } else if (file.is(first, "{") && file.next(first) == value.to) {
            for (const Range& one : file.listIn(first)) follow(file, one);
        } else if (length == 1 && file.isWord(first)) {
            followVariable(file, first);
        } else if (length == 1 && file[first].kind != Kind::Sign) {
            // Numbers are kept as text, too. When a name comes up again, emplace keeps the place
            // that was found first.
            if (!file[first].text.empty()) found.emplace(file[first].text, file.place(first));
        } else if (length == 3 && file.is(first + 1, "::")) {
            followConstant(file[first + 2].text, [&](const Source& header) { return declares(header, file[first].text); });
        } else if (length == 3 && (file.is(first + 1, ".") || file.is(first + 1, "->"))) {
            followField(file, first, file[first + 2].text);
        }
    }

private:
    // ---- Variables ----

    static bool isDeclared(const Source& file, int at) {
        // `return x` and `else x` look like a type and a name, so they are ruled out.
        const bool afterType = file.is(at - 1, "&") || file.is(at - 1, "*") || (file.isWord(at - 1) && !file.is(at - 1, "return") && !file.is(at - 1, "else"));
        return afterType || (file.is(at - 1, ",") && file.is(at + 1, "=") && file[at].text[0] == 'k');  // kOne = 1, kTwo = 2
    }
    static bool getsValue(const Source& file, int at) { return file.is(at + 1, "=") || file.is(at + 1, ":") || (file.is(at + 1, "[") && file.is(file.next(at + 1), "=")); }
    static const Source::Function* outermost(const Source& file, int at) {
        // Functions are listed by their opening bracket, so the first one that spans the token is
        // the outermost. The span includes the parameters but not the function's own name.
        for (const Source::Function& function : file.functions)
            if (function.at < at && at < function.body.to) return &function;
        return nullptr;
    }

    // Where the variable that is used there was declared last: in its function, else outside of all functions.
    template <class Test>
    static int declaration(const Source& file, int use, Test fits) {
        // Uses come in ascending order, so the last hit wins: a local hides a constant of the same
        // name further up in the file. Locals of other functions are passed over.
        int last = -1;
        for (const int at : file.uses(file[use].text)) {
            if (at >= use || !isDeclared(file, at) || !fits(at)) continue;
            if (const auto* function = outermost(file, at); !function || function == outermost(file, use)) last = at;
        }
        return last;
    }

    // A name is tried as a parameter first. If nothing in the file gives it a value, a header's
    // constant and a loop's binding are tried, else its initial value is followed.
    void followVariable(const Source& file, int use) {
        const int declared = declaration(file, use, [&](int at) { return getsValue(file, at); });
        for (int i = file.functions.count() - 1; i >= 0; --i) {  // the innermost first
            const Source::Function& function = file.functions[i];
            // A declaration inside the body hides the parameter. One in front of the body does
            // not: `int n = 5` among the parameters is found as a declaration, too, but there the
            // arguments of the callers count.
            if (use < function.body.from || use >= function.body.to || declared > function.body.from) continue;
            const auto parameter = std::find(function.parameters.begin(), function.parameters.end(), file[use].text);
            if (parameter != function.parameters.end()) return followCalls(file, function, int(parameter - function.parameters.begin()));
        }
        if (declared < 0 && file[use].text[0] == 'k') followConstant(file[use].text, [&](const Source& header) { return file.sees(header); });
        if (declared < 0) return followBinding(file, use);
        // For `kNames[3] = {` with the name at token 10, next(11) gives 14, the "=", and the value
        // begins at 15. Without brackets it begins at 12.
        const int value = (file.is(declared + 1, "[") ? file.next(declared + 1) : declared + 1) + 1;
        if (outermost(file, declared) || file[declared].text[0] == 'k') follow(file, {value, file.until(value, ",")});  // no member: it may be set anywhere
    }

    // for (const auto& [needed, halo] : kHalos)
    void followBinding(const Source& file, int use) {
        for (const int at : file.uses(file[use].text)) {
            const int close = file.until(at, "]");
            if (at >= use || !file.is(close, "]") || !file.is(close + 1, ":") || outermost(file, at) != outermost(file, use)) continue;
            const int table = declaration(file, close + 2, [&](int i) { return file.is(i + 1, "["); });
            // With "[" at token 20, `needed` at 21 gives column 0 and `halo` at 23 gives column 1.
            if (table >= 0) followColumn(file, file.next(table + 1) + 1, {}, (at - file[close].partner) / 2);  // a comma behind each name
        }
    }

    // Needs the "{" or ":" behind the name, so `struct Row;` does not make a file the home of Row.
    // "::" is a token of its own and can't be taken for that ":".
    static bool declares(const Source& file, const std::string& scope) {
        for (const int at : file.uses(scope))
            if (file.is(at + 1, "{") || file.is(at + 1, ":"))
                for (const char* word : {"struct", "class", "namespace", "enum"})
                    if (file.is(at - 1, word)) return true;
        return false;
    }

    // BUFF::JIANQI, or kMoreFlames of a header
    template <class Test>
    void followConstant(const std::string& name, Test isOf) {
        // Each header that fits is followed, not just the first. An enumerator's value ends at its
        // comma, a constant's at its semicolon; an enumerator without "=" adds nothing.
        for (const Source& header : sources)
            for (const int at : header.uses(name))
                if (header.is(at + 1, "=") && header.path.ends_with(".h") && !outermost(header, at) && isOf(header))
                    follow(header, {at + 2, header.until(at + 2, ",")});
    }

    // ---- Parameters ----

    void followCalls(const Source& home, const Source::Function& function, int parameter) {
        // The pair is remembered before the calls are searched, so a function that hands its
        // parameter on to itself is searched only once.
        if (callers == Callers::No || !passing.emplace(&function, parameter).second) return;
        // With `f(file, name)` and `f(file, id)`, parameter 0 is still followed, for it has the
        // same name in both, but parameter 1 is given up.
        for (const Source::Function& overload : home.functions)  // whose calls can't be told from this one's
            if (overload.name == function.name && (parameter >= overload.parameters.count() || overload.parameters[parameter] != function.parameters[parameter])) return;
        // A header announces it, so that other files may call it. A header of another folder counts only for functions of a class: else
        // it announces one of its own that has the same name.
        const bool shared = home.path.ends_with(".h") || std::any_of(sources.begin(), sources.end(), [&](const Source& header) {
            return home.includes.contains(header.path) && announces(header, function.name) && (header.path.starts_with(folderOf(home)) || !scopeOf(home, function.at).empty());
        });
        for (const Source& file : sources)
            for (const int at : file.uses(function.name)) {
                if (&file != &home && !shared) break;
                if (!file.is(at + 1, "(") || !calls(file, at, home, function)) continue;
                // A call that leaves this argument to its default has a shorter list and adds
                // nothing.
                if (const List<Range> arguments = file.listIn(at + 1); parameter < arguments.count()) follow(file, arguments[parameter]);
            }
    }

    static bool announces(const Source& header, const std::string& function) {
        // A return type such as `List<Spot>` ends in ">", which isDeclared does not accept as a
        // type. Calls within the header's inline functions announce nothing.
        for (const int at : header.uses(function))
            if (header.is(at + 1, "(") && (isDeclared(header, at) || header.is(at - 1, ">")) && !outermost(header, at)) return true;
        return false;
    }
    // Without a slash in the path, npos + 1 is 0 and the folder is empty, so each header passes as
    // lying in it.
    static std::string folderOf(const Source& file) { return file.path.substr(0, file.path.rfind('/') + 1); }
    static std::string scopeOf(const Source& file, int name) { return file.is(name - 1, "::") ? file[name - 2].text : ""; }
    static bool defines(const Source& file, const std::string& name) {
        for (const int at : file.uses(name))
            if (std::any_of(file.functions.begin(), file.functions.end(), [&](const auto& function) { return function.at == at; })) return true;
        return false;
    }

    // Without types, a call goes to the function of that name in its own file, else to the only one that it sees, else
    // to the only one there is.
    bool calls(const Source& file, int at, const Source& home, const Source::Function& function) const {
        if (home.is(function.at + 1, "="))             // a lambda
            return &file == &home && outermost(file, at) == outermost(file, function.at) && !file.is(at - 1, ".") && !file.is(at - 1, "->");
        const std::string called = scopeOf(file, at), own = scopeOf(home, function.at);
        // A written scope decides alone: `Rows::find(` means a function defined as `Rows::find`,
        // or one defined without a scope in a file that declares `Rows`.
        if (!called.empty()) return own.empty() ? declares(home, called) : called == own;
        if (defines(file, function.name)) return &file == &home;
        // The caller's file does not define the name here. If a rival does, the call is home's
        // only when the caller sees home and not the rival; seeing both or neither, it is dropped
        // instead of being credited to the wrong function.
        for (const Source& rival : sources)
            if (&rival != &home && defines(rival, function.name) && (file.sees(rival) || !file.sees(home))) return false;
        return true;
    }

    // ---- Rows of constant tables ----

    void followField(const Source& file, int variable, const std::string& field) {
        // Only the type in front of the name is wanted: one token back in `Row row`, two in `const
        // Row& row`. For `auto` no struct is found and the trail ends.
        const int declared = declaration(file, variable, [](int) { return true; });
        if (declared < 0) return;
        const std::string& type = file[declared - (file.isWord(declared - 1) ? 1 : 2)].text;
        const bool own = structIn(file, type) >= 0;
        for (const Source& home : sources) {
            // A struct in the same file goes before those of the same name in files that it sees.
            const int body = (own ? &home == &file : file.sees(home)) ? structIn(home, type) : -1;
            if (body < 0) continue;
            const List<std::string> fields = fieldsOf(home, body);
            const int column = int(std::find(fields.begin(), fields.end(), field) - fields.begin());
            // All arrays of this type are followed, whichever one the variable came from. Other
            // files can fill such arrays only if the struct stands in a header that they see.
            for (const Source& user : sources)
                if (&user == &home || (home.path.ends_with(".h") && user.sees(home)))
                    for (const int at : user.uses(type))
                        if (user.isWord(at + 1) && user.is(at + 2, "[")) followColumn(user, user.next(at + 2) + 1, field, column);
        }
    }

    static int structIn(const Source& file, const std::string& type) {
        for (const int at : file.uses(type))
            if (file.is(at - 1, "struct") && file.is(at + 1, "{")) return at + 1;
        return -1;
    }

    static List<std::string> fieldsOf(const Source& file, int body) {
        List<std::string> fields;
        bool named = false;                            // the rest up to "," or ";" is its value
        // In `int id = 0, next; void (*act)(int);` the "=" names `id`, the comma ends its value,
        // the ";" names `next`, and "(" before "*" names `act`. The last ";" adds nothing, as
        // `named` is still set. The order must stay that of the declaration, for the index serves
        // as the column.
        for (int at = body + 1; at < file[body].partner; at = file.next(at)) {
            const bool ends = file.is(at, ",") || file.is(at, ";");
            int name = -1;
            if (!named && file.is(at, "(") && file.is(at + 1, "*")) name = at + 2;  // void (*name)(...)
            else if (!named && (ends || file.is(at, "=") || file.is(at, "["))) name = at - 1;
            if (name >= 0) fields.add(file[name].text);
            named = !ends && (named || name >= 0);
        }
        return fields;
    }

    void followColumn(const Source& file, int table, const std::string& field, int column) {
        if (!file.is(table, "{")) return;
        for (const Range& row : file.listIn(table)) {
            if (!file.is(row.from, "{")) continue;
            // Cells count by position, but `.id = 3` counts by its field, and its value stands
            // three tokens behind the start of the cell.
            const List<Range> cells = file.listIn(row.from);
            for (int i = 0; i < cells.count(); ++i)
                if (!file.is(cells[i].from, ".")) i == column ? follow(file, cells[i]) : void();
                else if (file.is(cells[i].from + 1, field)) follow(file, {cells[i].from + 3, cells[i].to});
        }
    }

    const List<Source>& sources;
    const Callers callers;
    // Values and parameters that were followed already: calls may go in a circle.
    std::set<std::tuple<const Source*, int, int>> followed;
    std::set<std::pair<const Source::Function*, int>> passing;
};

// The field stands in a row of the rules of damage, and not of some other record that has such a field.
bool isFieldOfRule(const Source& file, int dot) {
    // A "{" or "," before the dot marks a field in a braced row; the assignment `rule.weapon = x`
    // has a word there and is passed over.
    return (file.is(dot - 1, "{") || file.is(dot - 1, ",")) && file.path.starts_with("battle/") && !file.uses("Rule").empty();
}

}  // namespace

List<int> findTokens(const Source& file, const Source& pattern) {
    // The pattern is compared only around this word, not at each token. A pattern without a word
    // finds nothing.
    int word = -1;                                     // the rarest one leads
    for (int i = 0; i < pattern.count(); ++i)
        if (pattern.isWord(i) && (word < 0 || file.uses(pattern[i].text).size() < file.uses(pattern[word].text).size())) word = i;
    List<int> found;
    // If `make` leads in `Templates::make(`, it is token 2 of the pattern, so a use at 50 is
    // compared from 48 on. A start before the file's first token reads as an empty sign and fails.
    for (const int at : file.uses(pattern[word].text)) {
        int same = 0;
        while (same < pattern.count() && file.is(at - word + same, pattern[same].text)) ++same;
        if (same == pattern.count()) found.add(at - word);
    }
    return found;
}

List<Spot> findInAll(const List<Source>& sources, const std::string& pattern) {
    // The pattern is cut like the code itself, so its spacing does not matter.
    const Source tokens({}, pattern);
    const bool isField = tokens.is(0, ".") && tokens.is(2, "=");
    List<Spot> found;
    for (const Source& file : sources)
        for (const int at : findTokens(file, tokens))
            if (!isField || isFieldOfRule(file, at)) found.push_back({file, at});
    if (found.empty()) throw Failure("a check reads \"" + pattern + "\" in the code, where it no longer stands: name there what has taken its place");
    return found;
}

Named namedAt(const List<Source>& sources, const List<std::string>& places, Callers callers) {
    Flow flow(sources, callers);
    for (const std::string& place : places) {
        // `Templates::make(` is four tokens long, so a hit at 48 is followed from 52 up to the
        // next comma on that level or the closing bracket.
        const int length = Source({}, place).count();
        for (const auto& [file, at] : findInAll(sources, place)) flow.follow(file, {at + length, file.until(at + length, ",")});
    }
    // A member is not moved out by a plain return; without std::move the map would be copied.
    return std::move(flow.found);
}
