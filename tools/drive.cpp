// Plays the real program by a script, off the screen and as fast as it can. Usage: drive FILE (- reads standard input)
// Each player's game is a process of its own, so that `restart` can kill it like a phone does; so is their server.
// tools/player/main.cpp is the other end of the line.
#include "engine/base/ClockFile.h"
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <netinet/in.h>
#include <optional>
#include <sstream>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <utility>
#include <vector>

namespace fs = std::filesystem;
using Failure = std::runtime_error;

namespace {

constexpr double kStartDate = 1767225600000;           // UTC ms: 2026-01-01 08:00 in China
constexpr int kMostPlayers = 9;
volatile std::sig_atomic_t isBrokenOff = 0;            // by Ctrl-C or the like: the run clears up, and ends

// A new, empty folder. It is deleted with this object.
struct Folder {
    fs::path path;

    Folder() {
        std::string name = fs::temp_directory_path() / "drive-XXXXXX";
        if (!mkdtemp(name.data())) throw Failure("no temporary folder");
        path = name;
    }
    Folder(const Folder&) = delete;
    ~Folder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
};

// A program that lies beside this one. It gets orders on its standard input and answers on the descriptor `answersOn`, line by line.
// It is killed with this object, or when the driver dies.
class Process {
public:
    Process(const char* name, std::vector<std::string> options, int answersOn) {
        options.insert(options.begin(), fs::read_symlink("/proc/self/exe").parent_path() / name);
        std::vector<char*> words;
        for (std::string& option : options) words.push_back(option.data());
        words.push_back(nullptr);
        int in[2], out[2];
        if (pipe2(in, O_CLOEXEC) || pipe2(out, O_CLOEXEC) || (id = fork()) < 0) throw Failure(std::string("can't start the ") + name);
        if (id == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            dup2(in[0], 0);
            dup2(out[1], answersOn);
            execv(words[0], words.data());
            _exit(127);
        }
        close(in[0]);
        close(out[1]);
        orders = fdopen(in[1], "w");
        answers = fdopen(out[0], "r");
    }
    Process(const Process&) = delete;
    ~Process() {
        if (id) kill(id, SIGKILL), wait();
        fclose(answers);
    }

    void signal(int number) { kill(id, number); }
    void tell(const std::string& line) {               // whether the program still lives is found out by `hear`
        std::fprintf(orders, "%s\n", line.c_str());
        std::fflush(orders);
    }
    std::optional<std::string> hear() {                // the next line of an answer; none: the program has ended
        std::string line;
        int c = 0;
        while (!isBrokenOff && (c = std::fgetc(answers)) != '\n' && c != EOF) line += char(c);
        if (isBrokenOff) throw Failure("broken off");
        return c == EOF ? std::nullopt : std::optional(line);
    }
    int wait() {                                       // closes the orders, and returns the program's status (waitpid) once it has ended
        fclose(orders);
        int status = 0;
        waitpid(id, &status, 0);
        id = 0;
        return status;
    }

private:
    pid_t id = 0;
    FILE *orders = nullptr, *answers = nullptr;
};

// A port for this run's server alone: no program that asks for any free one gets it, also while the server is off.
class Port {
public:
    Port() {
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        socklen_t size = sizeof address;
        auto* const any = reinterpret_cast<sockaddr*>(&address);
        const int shared = 1;                          // lets the server listen there, too
        if (holder < 0 || setsockopt(holder, SOL_SOCKET, SO_REUSEADDR, &shared, sizeof shared) || bind(holder, any, size) || getsockname(holder, any, &size))
            throw Failure("no free port");
        number = std::to_string(ntohs(address.sin_port));
    }
    Port(const Port&) = delete;
    ~Port() { close(holder); }

    std::string number;

private:
    const int holder = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

struct Player {
    std::optional<Folder> saves{std::in_place};
    std::optional<Folder> art;                         // an empty cache of pictures, after `live cold`
    bool live = false;                                 // `live`: drawn, and in real time
    std::optional<Process> game;                       // none: it starts with his next command
    bool knowsCompany = false;                         // his game was told that others play, too, and waits for them in each frame
    bool isDoomed = false;                             // `doom`: this game is going to kill itself, in his own turn

    void freshFolder() {
        game.reset();
        saves.emplace();
    }
    // Damages a saved file as a bad storage does: some bytes in its middle are others.
    void damage(const std::string& name) const {
        std::fstream file(saves->path / name, std::ios::in | std::ios::out | std::ios::binary);
        if (!file) throw Failure("there is no saved file " + name);
        file.seekp(std::streamoff(fs::file_size(saves->path / name) / 2));
        file << "damaged!";
    }
};

// One run of a script.
class Run {
public:
    Run() {
        clock.write(kStartDate);
        startServer();
    }

    std::string play(const std::string& line) {
        static const std::map<std::string, std::string (Run::*)(std::istringstream&)> kOwn{
            {"new", &Run::beginAnew},   {"load", &Run::load},           {"live", &Run::goLive},
            {"restart", &Run::restart}, {"player", &Run::choosePlayer}, {"server", &Run::orderServer}};
        std::istringstream words(line);
        std::string command;
        words >> command;
        if (const auto own = kOwn.find(command); own != kOwn.end()) return (this->*own->second)(words);
        const std::string said = ask(line);
        if (command == "doom") players[seat].isDoomed = true;
        return said;
    }

    // Lets the games close by themselves, so that they can tell what they left behind.
    void end() {
        for (auto& [number, player] : players)
            if (player.game && player.game->wait()) throw Failure("the game did not close properly");
    }

private:
    bool serverIsSlow = false;
    int hoursAhead = 0;                // by which the server's clock is ahead of the players'

    std::string beginAnew(std::istringstream&) {
        players[seat].freshFolder();
        if (players.size() == 1) clock.write(kStartDate);  // others would be thrown back in time
        return ask("new");
    }

    std::string load(std::istringstream& words) {
        std::string folder;
        if (words >> folder; !fs::is_directory(folder)) throw Failure("there is no folder " + folder);
        players[seat].freshFolder();
        fs::copy(folder, players[seat].saves->path, fs::copy_options::recursive);
        return ask("home");
    }

    std::string goLive(std::istringstream& words) {
        Player& player = players[seat];
        std::string how;
        if (words >> how; !how.empty() && how != "cold") throw Failure("usage: live [cold]");
        if (player.game) ask("flush");
        player.game.reset();
        player.live = true;
        if (!how.empty()) player.art.emplace();
        return ask("begin");
    }

    std::string restart(std::istringstream& words) {
        Player& player = players[seat];
        if (player.game) ask("flush");
        player.game.reset();
        if (player.isDoomed) throw Failure("the game was doomed, and is alive");
        for (std::string file; words >> file;) player.damage(file);
        return ask("begin");
    }

    std::string choosePlayer(std::istringstream& words) {
        if (!(words >> seat) || seat < 1 || seat > kMostPlayers) throw Failure("usage: player 1.." + std::to_string(kMostPlayers));
        return {};
    }

    std::string orderServer(std::istringstream& words) {
        std::string how;
        if (words >> how; how != "on" && how != "off" && how != "slow" && how != "deaf" && how != "replaced" && how != "ahead")
            throw Failure("usage: server on|off|slow|deaf|replaced|ahead");
        if (how == "ahead") hoursAhead = 24, server.reset();
        if (how == "off") server.reset();
        else if (!server) startServer();
        // What these signals do: tools/server/main.cpp.
        if (how == "deaf" || how == "replaced") return server->signal(how == "deaf" ? SIGUSR1 : SIGUSR2), "";
        if (server) server->signal(how == "slow" ? SIGSTOP : SIGCONT);
        if (std::exchange(serverIsSlow, how == "slow") == (how == "slow")) return {};
        for (auto& [number, each] : players)
            if (each.game) ask(*each.game, serverIsSlow ? "awaitReplies no" : "awaitReplies yes");
        return {};
    }

    void startServer() {
        server.emplace("server", std::vector<std::string>{"--port", port.number, "--state", shared.path / "server.json", "--clock", clockPath,
                                                         "--ahead", std::to_string(hoursAhead), "--seed", "1"}, 1);
        if (!server->hear()) throw Failure("the server does not start");
    }

    // Gives a command to the player whose turn it is, and returns what it says.
    std::string ask(const std::string& line) {
        Player& player = players[seat];
        if (!player.game) {
            // The common cache outlives the run: the next need not draw all pictures again.
            const fs::path art = player.art ? player.art->path : fs::temp_directory_path() / "xianxia-art";
            std::vector<std::string> options{clockPath, player.saves->path, art, "http://127.0.0.1:" + port.number, std::to_string(seat)};
            if (player.live) options.push_back("live");
            player.game.emplace("player", std::move(options), 3);
            player.knowsCompany = player.isDoomed = false;
            if (serverIsSlow) ask(*player.game, "awaitReplies no");
        }
        if (players.size() > 1 && !std::exchange(player.knowsCompany, true)) ask(*player.game, "company");
        return ask(*player.game, line);
    }

    // tools/player/main.cpp tells what the answers mean.
    std::string ask(Process& game, const std::string& line) {
        game.tell(line);
        std::string said;
        while (const std::optional<std::string> answer = game.hear()) {
            if (answer == "ok") return said;
            const std::string text = answer->substr(2);
            if (answer->starts_with('!')) throw Failure(text);
            if (answer->starts_with('=')) said += text + "\n";
            else letOthersFollow(text), game.tell("");
        }
        const int status = game.wait();
        Player& player = players[seat];
        if (&game == &*player.game && WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL && player.isDoomed)
            return player.game.reset(), ask("begin");
        throw Failure(WIFSIGNALED(status) ? std::string("the game crashed: ") + strsignal(WTERMSIG(status)) : "the game ended by itself");
    }

    void letOthersFollow(const std::string& seconds) {  // through a frame of that length
        for (auto& [number, player] : players) {
            if (number == seat || !player.game) continue;
            try {
                ask(*player.game, "follow " + seconds);
            } catch (const Failure& failure) {
                throw Failure("player " + std::to_string(number) + ": " + failure.what());
            }
        }
    }

    Folder shared;                     // holds the clock and what the server keeps
    const std::string clockPath = shared.path / "clock";
    ClockFile clock{clockPath};
    const Port port;
    std::optional<Process> server;
    std::map<int, Player> players;
    int seat = 1;                      // whose turn it is
};

}  // namespace

int main(int count, char** words) {
    if (count != 2) return std::fprintf(stderr, "usage: drive FILE   (- reads standard input)\n"), 2;
    std::signal(SIGPIPE, SIG_IGN);
    struct sigaction breakOff{};                       // unlike that of `signal` it also ends the wait in `hear`
    breakOff.sa_handler = [](int) { isBrokenOff = 1; };
    for (const int number : {SIGINT, SIGTERM}) sigaction(number, &breakOff, nullptr);
    std::ifstream file;
    if (std::strcmp(words[1], "-")) {
        file.open(words[1]);
        if (!file) return std::fprintf(stderr, "there is no file %s\n", words[1]), 2;
    }
    std::istream& script = file.is_open() ? file : std::cin;
    int number = 0;
    try {
        Run run;
        for (std::string line; std::getline(script, line);) {
            ++number;
            if (line.find_first_not_of(" \t\r") == line.npos || line[line.find_first_not_of(" \t\r")] == '#') continue;
            std::cout << run.play(line) << std::flush;
        }
        if (isBrokenOff) throw Failure("broken off");  // while it waited for a line
        run.end();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "line %d: %s\n", number, error.what());
        return 1;
    }
}
