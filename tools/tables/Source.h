#pragma once
#include "engine/base/Containers.h"

// A file of the game's own code, cut into tokens: just enough of the language to follow names through it.
class Source {
public:
    enum class Kind : uint8_t { Sign, Word, Number, Text };
    struct Token {
        Kind kind = Kind::Sign;
        std::string text;              // of a Text without its quotes
        int line = 0;
        int partner = -1;              // of a bracket: the other one
    };
    struct Range {
        int from = 0, to = 0;          // tokens; `to` is behind the last
    };
    struct Function {                  // also a lambda that has a name
        std::string name;
        int at = 0;                    // the token of its name
        List<std::string> parameters;
        Range body;
    };

    Source(std::string path, std::string_view code);
    static Source read(const std::string& folder, const std::string& path);
    static List<Source> readAll(const std::string& folder);  // every .h and .cpp below it

    std::string path;
    List<std::string> includes;
    List<Function> functions;

    int count() const { return int(tokens.size()); }
    const Token& operator[](int at) const;             // beyond the ends: an empty sign
    bool is(int at, std::string_view signOrWord) const;
    bool isWord(int at) const { return (*this)[at].kind == Kind::Word; }
    int next(int at) const;                            // steps over a pair of brackets
    int until(int at, std::string_view sign) const;    // the next such sign on this level, else the level's or statement's end
    List<Range> listIn(int bracket) const;             // what stands between its commas
    const List<int>& uses(const std::string& word) const;
    bool sees(const Source& other) const;              // it includes the other one, or the other one's header
    std::string place(int at) const { return path + ":" + std::to_string((*this)[at].line); }

private:
    void cut(std::string_view code);
    void pairBrackets();
    void findFunctions();
    List<std::string> parametersIn(int bracket) const;

    std::vector<Token> tokens;
    std::unordered_map<std::string, List<int>> words;
};
