// Plays the real program by a script, off the screen and as fast as it can. Usage: drive FILE (- reads standard input)
// The game runs as a process of its own, so that `restart` can kill it like a phone does.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

struct Game {
    fs::path program, saves;
    pid_t process = 0;
    FILE *orders = nullptr, *answers = nullptr;
    std::string date;                  // UTC milliseconds; none = the fixed start date

    void start() {
        int in[2], out[2];
        if (pipe(in) || pipe(out)) throw std::runtime_error("no pipe to the game");
        process = fork();
        if (process == 0) {
            dup2(in[0], 0);
            dup2(out[1], 3);
            for (int end : {in[0], in[1], out[0], out[1]})
                if (end > 3) close(end);
            std::string savesOption = "--saves=" + saves.string(), dateOption = "--date=" + date;
            execl(program.c_str(), program.c_str(), "--script", savesOption.c_str(), dateOption.c_str(), nullptr);
            _exit(127);
        }
        close(in[0]);
        close(out[1]);
        orders = fdopen(in[1], "w");
        answers = fdopen(out[0], "r");
    }
    void kill() {
        if (!process) return;
        ::kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        fclose(orders);
        fclose(answers);
        process = 0;
    }
    // Lets it close by itself, so that it can tell what it left behind.
    void end() {
        if (!process) return;
        fclose(orders);
        int status = 0;
        waitpid(process, &status, 0);
        fclose(answers);
        process = 0;
        if (status) throw std::runtime_error("the game did not close properly");
    }
    void freshFolder() {
        char name[] = "/tmp/drive-XXXXXX";
        if (!mkdtemp(name)) throw std::runtime_error("no folder for the saves");
        if (!saves.empty()) fs::remove_all(saves);
        saves = name;
    }
    // As a bad storage does it: some bytes in its middle are others.
    void damage(const std::string& name) {
        std::fstream file(saves / name, std::ios::in | std::ios::out | std::ios::binary);
        if (!file) throw std::runtime_error("there is no saved file " + name);
        file.seekp(std::streamoff(fs::file_size(saves / name) / 2));
        file << "damaged!";
    }
    // Sends a command; prints or returns what it says. Throws with its one line of reason.
    std::string ask(const std::string& line) {
        if (!process) start();
        if (std::fprintf(orders, "%s\n", line.c_str()) < 0 || std::fflush(orders)) throw std::runtime_error("the game ended by itself");
        std::string said;
        struct Line {
            char* text = nullptr;
            size_t room = 0;
            ~Line() { std::free(text); }
        } read;
        for (ssize_t length; (length = getline(&read.text, &read.room, answers)) > 0;) {
            const std::string answer(read.text, size_t(length) - (read.text[length - 1] == '\n'));
            if (answer == "ok") return said;
            if (answer[0] == '!') throw std::runtime_error(answer.substr(2));
            said += answer.substr(2) + "\n";
        }
        int status = 0;
        waitpid(process, &status, 0);
        process = 0;
        throw std::runtime_error(WIFSIGNALED(status) ? std::string("the game crashed: ") + strsignal(WTERMSIG(status)) : "the game ended by itself");
    }
};

std::string play(Game& game, const std::string& line) {
    std::istringstream words(line);
    std::string command, folder;
    words >> command;
    if (command == "new") {
        game.kill();
        game.freshFolder();
        game.date.clear();
    } else if (command == "load") {
        words >> folder;
        if (!fs::is_directory(folder)) throw std::runtime_error("there is no folder " + folder);
        game.kill();
        game.freshFolder();
        fs::copy(folder, game.saves, fs::copy_options::recursive);
        return game.ask("begin") + game.ask("home");
    } else if (command == "restart") {
        game.date = game.ask("now");
        game.date.pop_back();
        game.kill();
        for (std::string file; words >> file;) game.damage(file);
        return game.ask("begin");
    }
    return game.ask(line);
}

}  // namespace

int main(int count, char** words) {
    if (count != 2) return std::fprintf(stderr, "usage: drive FILE   (- reads standard input)\n"), 2;
    std::signal(SIGPIPE, SIG_IGN);
    std::ifstream file;
    if (std::strcmp(words[1], "-")) {
        file.open(words[1]);
        if (!file) return std::fprintf(stderr, "there is no file %s\n", words[1]), 2;
    }
    std::istream& script = file.is_open() ? file : std::cin;
    Game game;
    game.program = fs::read_symlink("/proc/self/exe").parent_path() / "game";
    int result = 0, number = 0;
    try {
        game.freshFolder();
        for (std::string line; std::getline(script, line);) {
            ++number;
            if (line.find_first_not_of(" \t\r") == line.npos || line[line.find_first_not_of(" \t\r")] == '#') continue;
            std::cout << play(game, line) << std::flush;
        }
        game.end();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "line %d: %s\n", number, error.what());
        result = 1;
    }
    game.kill();
    fs::remove_all(game.saves);
    return result;
}
