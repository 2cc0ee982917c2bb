#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

// What stands between the bracket at `open` and its end.
static std::string_view bracketed(std::string_view code, size_t open) {
    size_t end = open + 1;
    for (int depth = 1; depth > 0 && end < code.size(); ++end) depth += code[end] == '(' ? 1 : code[end] == ')' ? -1 : 0;
    return code.substr(open, end - open);
}

// A question that is asked only once may be lost: then the player has to tap again.
TEST(Asking, NoScreenOpensByAnAnswerThatIsAskedForOnlyOnce) {
    int questions = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (file.path().extension() != ".cpp") continue;
        std::stringstream text;
        text << std::ifstream(file.path()).rdbuf();
        const std::string code = text.str();
        for (const std::string_view once : {"orTell(", "answered(", "answered<"})
            for (size_t at = code.find(once); at != code.npos; at = code.find(once, at + 1)) {
                const std::string_view answer = bracketed(code, code.find('(', at));
                ++questions;
                EXPECT_EQ(answer.find("openScreen("), answer.npos) << file.path() << " wants askToShow: " << answer.substr(0, 160);
            }
    }
    EXPECT_GT(questions, 5);
}
