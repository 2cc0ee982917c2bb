/*
 * Drives the store against a real folder and reads the files back to see what was written. put and
 * remove change at once what get and has answer, while the files follow on flush. New content goes
 * first to a name ending in "~", and the tests use such names to imitate a killed or blocked save.
 * The longest test kills a saving child process again and again and requires one complete round
 * afterwards. The preferences sit on top of the store, so the store is declared first.
 */
#include "engine/data/Store.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "support/TempFolder.h"
#include <csignal>
#include <gtest/gtest.h>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

// Serves as put's third argument, which is applied to the content before it is stored; a reversed
// text shows that it ran.
static std::string reversed(std::string text) { return {text.rbegin(), text.rend()}; }

TEST(Store, SeesWhatWillBeInTheFile) {
    TempFolder folder;
    Store store(folder.path);
    EXPECT_FALSE(store.get("a.txt"));
    store.put("a.txt", "one", reversed);
    EXPECT_EQ(store.get("a.txt"), "eno");
    EXPECT_FALSE(folder.has("a.txt"));
    EXPECT_TRUE(store.flush());
    EXPECT_EQ(folder.read("a.txt"), "eno");
    EXPECT_EQ(store.get("a.txt"), "eno");

    store.remove("a.txt");
    EXPECT_FALSE(store.has("a.txt"));
    EXPECT_FALSE(store.get("a.txt"));
    EXPECT_TRUE(store.flush());
    EXPECT_FALSE(folder.has("a.txt"));
}

TEST(Store, WritesOnlyWhatChanged) {
    TempFolder folder;
    Store store(folder.path);
    store.put("a", "1");
    store.flush();
    // Changes the file behind the store's back: "seen" survives the next flush just when that
    // flush writes nothing.
    folder.write("a", "seen");
    store.put("a", "1");
    store.flush();
    EXPECT_EQ(folder.read("a"), "seen");
    store.put("a", "1", [](std::string text) { return text + "!"; });  // the same content under another key
    store.flush();
    EXPECT_EQ(folder.read("a"), "1!");
}

TEST(Store, RefusesNamesThatLeaveTheFolder) {
    TempFolder folder;
    Store store(folder.path);
    for (const std::string& name : {std::string(""), std::string("../a"), std::string("a/b"), std::string(".."), std::string("a\0b", 3)})
        EXPECT_THROW(store.put(name, ""), Failure) << name;
}

TEST(Store, KeepsUnreadableFilesAside) {
    TempFolder folder;
    folder.write("a", "damaged");
    folder.write("b~", "left by a kill");
    Store store(folder.path);
    EXPECT_FALSE(folder.has("b~"));
    store.keepAside("a");
    EXPECT_FALSE(store.get("a"));
    store.put("a", "damaged too");
    store.keepAside("a");
    store.put("a", "damaged too");
    EXPECT_TRUE(store.flush());
    EXPECT_EQ(folder.read("a.bad"), "damaged");
    EXPECT_EQ(folder.read("a.bad2"), "damaged too");
    EXPECT_EQ(folder.read("a"), "damaged too");

    folder.write("a", "damaged while the game runs");
    // Setting the file aside must also make the store forget what it wrote last, or the equal
    // content below would pass as unchanged and no new file would appear.
    store.keepAside("a");
    store.put("a", "damaged too");                     // the same content as the store wrote last
    store.flush();
    EXPECT_EQ(folder.read("a"), "damaged too");
}

TEST(Store, LeavesAnotherUsersFilesAlone) {
    TempFolder folder;
    folder.write("a", "sound");
    const uid_t user = ::geteuid();
    // Root switches to user 1 below. That user must own the folder, or the first round, which
    // closes just the file, could fail because of the folder instead.
    if (user == 0) ASSERT_EQ(::chown(folder.path.c_str(), 1, ::getegid()), 0);
    for (const std::string& foreign : {folder.path + "a", folder.path}) {
        const auto before = std::filesystem::status(foreign).permissions();
        std::filesystem::permissions(foreign, std::filesystem::perms::none);
        if (user == 0) ASSERT_EQ(::seteuid(1), 0);     // root may read them all
        EXPECT_THROW(Store{folder.path}, Failure) << foreign;
        ASSERT_EQ(::seteuid(user), 0);
        std::filesystem::permissions(foreign, before);
    }
    EXPECT_TRUE(folder.has("a"));
}

TEST(Store, AFolderServesOneStoreAtATime) {
    TempFolder folder;
    {
        Store first(folder.path);
        folder.write("a~", "being written");
        // The second store has to be refused before it clears away any "~" file, since that may be
        // one the first is just writing.
        EXPECT_THROW(Store{folder.path}, Store::InUse);
        EXPECT_TRUE(folder.has("a~"));
    }
    EXPECT_NO_THROW(Store{folder.path});
}

TEST(Store, AFailingDiskKeepsTheOldFilesAndIsTriedAgain) {
    TempFolder folder;
    Store store(folder.path);
    store.put("gold", "100");
    store.put("items", "none");
    ASSERT_TRUE(store.flush());

    Log::clear();
    std::filesystem::create_directory(folder.path + "items~");  // nothing can be written there
    store.put("gold", "0");
    store.put("items", "sword");
    // Two attempts fail but one error is logged. "gold" could have been written, yet no file is
    // replaced until the new contents of all are on the disk, so both stay as they were.
    EXPECT_FALSE(store.flush());
    EXPECT_FALSE(store.flush());
    EXPECT_EQ(Log::errors(), 1);
    EXPECT_EQ(folder.read("gold"), "100");  // never paid without the sword
    EXPECT_EQ(store.get("gold"), "0");

    std::filesystem::remove(folder.path + "items~");
    store.put("other", "1");
    EXPECT_TRUE(store.flush());
    EXPECT_EQ(folder.read("gold") + folder.read("items"), "0sword");
}

TEST(Store, AContentThatCannotBeSealedStopsOnlyItself) {
    TempFolder folder;
    Store store(folder.path);
    store.put("a", "old");
    store.flush();
    store.put("a", "new", [](std::string) -> std::string { throw Failure("a bad key"); });
    store.put("b", "new");
    // The first flush reports the failed content and drops it, so the second has nothing left to
    // fail on; "a" keeps its old content and "b" is written.
    EXPECT_FALSE(store.flush());
    EXPECT_TRUE(store.flush());
    EXPECT_EQ(folder.read("a") + folder.read("b"), "oldnew");
}

// ---- Kills at any moment ----

static constexpr int kFiles = 4;

// Round 3, file 2 gives "3 ", then 3 * 7919 % 20000 + 2 = 3759 times the letter d, then " end".
// The leading number tells atoi the round, and the rest betrays a content that was cut short or
// mixed.
static std::string contentOf(int round, int file) {
    std::string content = std::to_string(round) + ' ';
    content.resize(content.size() + size_t(round * 7919 % 20000 + file), char('a' + round % 26));
    return content + " end";
}

static void putAll(Store& store, int round) {
    for (int file = 0; file < kFiles; ++file) store.put(std::to_string(file), contentOf(round, file));
}

// Runs in the forked child until it is killed. The byte is sent once the store is open, so that
// the kill falls into the saving and not into the start.
[[noreturn]] static void saveUntilKilled(const std::string& folder, int round, int ready) {
    Store store(folder);
    if (::write(ready, "", 1) != 1) _exit(1);
    for (;; ++round) {
        putAll(store, round);
        store.frame();
        if (round % 3 == 0) store.flush();
    }
}

TEST(Store, AKillAtAnyMomentLeavesCompleteFilesOfOneFrame) {
    TempFolder folder("/dev/shm");  // a memory disk where there is one: more frames between two kills
    { Store store(folder.path); putAll(store, 0); }
    std::mt19937 random(std::random_device{}());
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    int saved = 0, unfinished = 0, mixed = 0;
    for (int kill = 0; kill < 200; ++kill) {
        const pid_t child = fork();
        ASSERT_GE(child, 0);
        if (child == 0) saveUntilKilled(folder.path, saved + 1, ready[1]);
        char byte;
        ASSERT_EQ(::read(ready[0], &byte, 1), 1);
        usleep(random() % 1500);
        ::kill(child, SIGKILL);
        waitpid(child, nullptr, 0);

        // Both counts are taken from the bare files, before the store below opens and puts the
        // folder in order. Different rounds in the first and last file mean that the kill came
        // between two replacements.
        for (int file = 0; file < kFiles; ++file) unfinished += folder.has(std::to_string(file) + '~');
        mixed += std::atoi(folder.read("0").c_str()) != std::atoi(folder.read(std::to_string(kFiles - 1)).c_str());

        Store store(folder.path);
        const int round = std::atoi(store.get("0")->c_str());
        for (int file = 0; file < kFiles; ++file) ASSERT_EQ(store.get(std::to_string(file)), contentOf(round, file));
        // The round may be the old one, when the kill came before a new save was complete, but a
        // lower one would mean that saved data was lost.
        ASSERT_GE(round, saved) << "a saved file fell back";
        saved = round;
    }
    EXPECT_GT(saved, 0);
    EXPECT_GT(unfinished, 0) << "no kill came while a file was being written";
    std::printf("%d frames, %d files unfinished, %d times between two files\n", saved, unfinished, mixed);
}

// ---- Preferences ----

TEST(Preferences, KeepEachKindThroughTheFile) {
    TempFolder folder;
    {
        Store store(folder.path);
        Preferences preferences(store);
        preferences.setInt("level", 0);
        preferences.setFloat("volume", 0.1f);
        // A float has steps of 131072 at this size, so the half survives just if the value is kept
        // as a double.
        preferences.setDouble("time", 1.7e12 + 0.5);
        preferences.setText("UUID", "甲\"乙\"");
        preferences.setText("gas", "12");
        preferences.setFloat("gas", 2);  // a key holds one value
        preferences.setInt("gone", 1);
        preferences.remove("gone");
        preferences.frame();
    }
    Store store(folder.path);
    const Preferences preferences(store);
    EXPECT_EQ(preferences.getInt("level", 7), 0);
    EXPECT_EQ(preferences.getFloat("volume"), 0.1f);
    EXPECT_EQ(preferences.getDouble("time"), 1.7e12 + 0.5);
    EXPECT_EQ(preferences.getText("UUID"), "甲\"乙\"");
    EXPECT_EQ(preferences.getText("gas", "none"), "none");
    EXPECT_EQ(preferences.getInt("gas", -1), -1);  // another kind
    EXPECT_EQ(preferences.getDouble("gas"), 2);
    EXPECT_FALSE(preferences.has("gone"));
}

TEST(Preferences, ADamagedFileIsKept) {
    TempFolder folder;
    folder.write("preferences.json", "{\"int\":{\"a\"");
    Store store(folder.path);
    Preferences preferences(store);
    EXPECT_EQ(preferences.getInt("a", 5), 5);
    preferences.setInt("a", 1);
    preferences.frame();
    store.flush();
    EXPECT_EQ(folder.read("preferences.json.bad"), "{\"int\":{\"a\"");
}
