/*
 * Starts the server binary with its standard output on a pipe, reads the port from the first line
 * it prints, and points the game's URLs there. The clock file is written before the server starts.
 */
#include "support/ServerProcess.h"
#include "config/C.h"
#include <csignal>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

ServerProcess::ServerProcess(const std::string& folder) : folder(folder), clock(folder + "clock") {
    clock.write(1767225600000);
    start();
}

ServerProcess::~ServerProcess() { stop(SIGTERM); }

void ServerProcess::start() {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], 1);
    posix_spawn_file_actions_addopen(&actions, 2, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclose(&actions, ends[0]);
    std::string words[]{SERVER, "--port", "0", "--state", folder + "server.json", "--clock", folder + "clock"};
    char* arguments[std::size(words) + 1]{};
    for (size_t i = 0; i < std::size(words); ++i) arguments[i] = words[i].data();
    ASSERT_EQ(posix_spawn(&process, SERVER, &actions, nullptr, arguments, environ), 0);
    posix_spawn_file_actions_destroy(&actions);
    // While this copy of the write end stays open, the read below can't see the end of the pipe,
    // and a server that died before its line would hang the test.
    close(ends[1]);
    std::string line;
    for (char c; read(ends[0], &c, 1) == 1 && c != '\n';) line += c;
    close(ends[0]);
    ASSERT_EQ(std::sscanf(line.c_str(), "Ready: http://127.0.0.1:%d", &port), 1) << line;
    C::WEB_URL_ROOT = "http://127.0.0.1:" + std::to_string(port);
    C::GUILD_URL_HOST.clear();
}

void ServerProcess::stop(int signal) {
    if (!process) return;
    kill(process, signal);
    int status = 0;
    // The pid is zeroed here, so a second stop returns early.
    waitpid(std::exchange(process, 0), &status, 0);
    if (signal == SIGTERM) EXPECT_EQ(status, 0) << "the server did not end well";
}
