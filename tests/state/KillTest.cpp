#include "state/records/PlayerData.h"
#include "support/StateTest.h"
#include <csignal>
#include <poll.h>
#include <random>
#include <sys/inotify.h>
#include <sys/wait.h>
#include <unistd.h>

// The game is killed in the middle of actions that change several files.

using namespace FileDataStorageHelper;
using KillTest = StateTest;

constexpr int kHerb = 7;

// Every action moves the same count on in the preferences, two records and the cave; each says in its own way that it saves.
[[noreturn]] static void actUntilKilled(const std::string& folder) {
    openSaves(folder);
    LoadGameData();
    for (PlayerData cave = *LoadData<PlayerData>(PlayerData::saveString);;) {
        const int action = game.dicCaiLiao[kHerb] = game.NPCData.zengSongTimes = cave.nutritiveValue = ++game.money;
        if (action % 3 == 0) {
            saveAlso([&] { SaveData(PlayerData::saveString, cave); });
            SaveCaiLiao();
        } else {
            SaveData(PlayerData::saveString, cave);
            action % 3 == 1 ? saveData() : saveNpcData(false);
        }
        if (action % 2) SaveData("odd", action);
        else DeleteSavedData("odd");
        saveFrame();
        if (action % 4 == 0) flushSaves();
        saveAlso({});
    }
}

// Waits until so many files were closed, renamed or removed.
static void awaitFileEvents(int watch, int count) {
    for (char events[4096]; count > 0;) {
        pollfd ready{watch, POLLIN};
        ASSERT_EQ(poll(&ready, 1, 60'000), 1) << "nothing is saved";
        const ssize_t size = read(watch, events, sizeof events);
        for (ssize_t at = 0; at < size; --count) at += ssize_t(sizeof(inotify_event) + reinterpret_cast<inotify_event*>(events + at)->len);
    }
}

// Kills come wherever the machine has let the child run to; that some come between two renames must not hang on it.
static void awaitRenames(int watch, pid_t child, const TempFolder& folder) {
    for (int tries = 0; tries < 100'000; ++tries) {
        ASSERT_NO_FATAL_FAILURE(awaitFileEvents(watch, 1));
        ::kill(child, SIGSTOP);
        waitpid(child, nullptr, WUNTRACED);
        if (folder.has("~complete")) return;
        ::kill(child, SIGCONT);
    }
    FAIL() << "no stop came between two renames";
}

TEST_F(KillTest, TheNextStartFindsAllOfAnActionOrNone) {
    play([] { SaveData(PlayerData::saveString, PlayerData{.nutritiveValue = 0}); });
    const int watch = inotify_init1(IN_NONBLOCK);
    ASSERT_GE(inotify_add_watch(watch, folder->path.c_str(), IN_CLOSE_WRITE | IN_MOVED_TO | IN_DELETE), 0);
    std::mt19937 random(1);
    int done = 0, amongRenames = 0;
    for (int kill = 0; kill < 200; ++kill) {
        closeSaves();
        for (char events[4096]; read(watch, events, sizeof events) > 0;) {}
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) actUntilKilled(folder->path);
        if (kill % 10 == 0) awaitRenames(watch, child, *folder);
        else awaitFileEvents(watch, 1 + int(random() % 40));
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        amongRenames += folder->has("~complete");

        game = {};
        openSaves(folder->path);
        ASSERT_TRUE(LoadGameData());
        ASSERT_GE(game.money, done) << "a saved action is gone";
        done = game.money;
        ASSERT_EQ(game.dicCaiLiao.get(kHerb, 0), done);
        ASSERT_EQ(game.NPCData.zengSongTimes, done);
        ASSERT_EQ(LoadData<PlayerData>(PlayerData::saveString)->nutritiveValue, done);
        ASSERT_EQ(isExist("odd"), done % 2 == 1);
        ASSERT_TRUE(saveWarnings().empty());
    }
    close(watch);
    EXPECT_GT(done, 0);
    EXPECT_GE(amongRenames, 20);
    std::printf("%d actions, %d kills among the renames\n", done, amongRenames);
}
