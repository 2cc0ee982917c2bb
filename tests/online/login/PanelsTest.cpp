/*
 * Runs the windows that ask a server against a recorder, which answers each path with a prepared
 * text and keeps what it was sent. A test prepares the answers, opens a window, taps, and calls
 * settle, which runs frames until no request is open and no deal waits for the disk; results read
 * earlier may still change. What was sent is then fetched with take. The cloud tests share one
 * rule from several sides: a save, here or in the cloud, may not be replaced by a worse or foreign
 * one without the player knowing.
 */
#include "Fixture.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "core/Settings.h"
#include "engine/net/Http.h"
#include "core/widgets/Screens.h"
#include "online/login/panelCloud.h"
#include "online/web/Asking.h"
#include "online/web/Deal.h"
#include "support/Recorder.h"
#include "state/Saves.h"
#include "state/service/CloudUpload.h"
#include "state/service/Rewards.h"
#include "state/records/PlayerData.h"
#include <filesystem>
#include <thread>

// Screens that live by the server's answers.
struct PanelsTest : LoginFixture {
    // An answer holds for its path until another is set, so a test can change the server's mind
    // between two requests.
    Recorder server;

    void SetUp() override {
        LoginFixture::SetUp();
        C::WEB_URL_ROOT = server.root();
        // Both parts of an upload, player and cave, have their answers before he enters, so
        // nothing sent on the way in goes without a reply.
        server.answers("/saveinfo.php", "success");
        server.answers("/dongfu/saveDongFuinfo.php", "success");
        agree();
        enter();
    }
    static void settle() {             // until every request is over
        // This frame lets what was just tapped send its request; without it the loop could find
        // nothing open and end at once.
        step();
        // Requests run in real time, so each round sleeps a little. 20000 rounds of at least 100
        // microseconds give a hung request two seconds or more, after which the test goes on and
        // its checks fail instead of blocking.
        for (int i = 0; i < 20000 && (Http::open() > 0 || AnyDeal::waitsForDisk()); ++i) {
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            Http::frame();
            step();
        }
        // The screens get two more frames to act on the last answers.
        step(2);
    }
    void TearDown() override {
        // Open requests end first, so that none answers into a program that is being closed.
        Http::close();
        LoginFixture::TearDown();
    }
    // Gives the text of a cloud save of the current game with other money. preparData reads the
    // global game, so the sum is swapped in for that moment and then put back.
    static std::string cloudOf(int money) {
        const int own = std::exchange(game.money, money);
        cloudSaver saver;
        saver.preparData();
        game.money = own;
        return cloudSaver::convertToJson(saver);
    }
    // Opens the window and returns it once its own questions to the server are answered. The first
    // settle keeps leftover requests of an earlier step from using the answers meant for this one.
    panelCloud& openCloud(bool download) {
        settle();
        Object& panel = *openScreen("panelCloud");
        panel.send("Init", download);
        settle();
        return panel.need<panelCloud>();
    }
    bool uploads(const char* cloud) {  // whether the game uploads by itself while the cloud has that copy
        server.answers("/getSaveinfo.php", cloud);
        // Earlier requests are thrown away, so what is found below belongs to this upload.
        server.take();
        bool heldBack = false;
        autoSaveClound([&](Upload how) { heldBack = how == Upload::HeldBack; });
        // The callback writes to a local variable, so it must have run before this function
        // returns.
        settle();
        saveWarnings().clear();
        // What the game reports must agree with what the server received.
        EXPECT_EQ(heldBack, server.take("/dongfu/saveDongFuinfo.php").empty());
        return !heldBack;
    }
    void downloadPlayer() {            // a player with 7 coins takes the place of a new one
        // The copy is made from the current game before the new one begins. Whatever a test has
        // put into the game beforehand therefore travels to the cloud and is judged on its way
        // back.
        server.answers("/loadinfo.php", cloudOf(7));
        NewGameStart();
        server.answers("/getSaveinfo.php", "1700000000-1");
        server.answers("/dongfu/loadDongFuinfo.php", "no_dongfu_data");
        openCloud(true).btnDo->tap();
        settle();
    }
};

TEST_F(PanelsTest, ADownloadReplacesAllOrNothing) {
    struct Case { const char *name, *snapshot, *cave; bool replaced; };  // no snapshot given: a sound one
    // A broken cave must also stop a sound player from being taken, or the two would no longer
    // belong together. A cloud without any cave is fine, and then the cave on the device goes
    // away.
    for (const Case& c : {Case{"whole", nullptr, "no_dongfu_data", true}, Case{"cut short", R"({"lv":3,"money":7)", "no_dongfu_data", false},
                          Case{"cave broken", nullptr, R"({"MapDatas":)", false}, Case{"none", "no_info_data", "no_dongfu_data", false}}) {
        SCOPED_TRACE(c.name);
        game.money = 100;
        // Each row starts with a cave on the device: a whole download must remove it, a failed one
        // must leave it.
        FileDataStorageHelper::SaveData(PlayerData::saveString, PlayerData{});
        server.answers("/getSaveinfo.php", "1700000000-1");
        server.answers("/loadinfo.php", c.snapshot ? c.snapshot : cloudOf(7));
        server.answers("/dongfu/loadDongFuinfo.php", c.cave);
        panelCloud& panel = openCloud(true);
        panel.btnDo->tap();
        settle();
        EXPECT_EQ(game.money, c.replaced ? 7 : 100);
        EXPECT_EQ(FileDataStorageHelper::isExist(PlayerData::saveString), !c.replaced);
        // The window closes on success only, so that he can try again.
        EXPECT_EQ(panel.object().active(), !c.replaced);
    }
}

TEST_F(PanelsTest, PlayerAndCaveOfADownloadAreOfOneUpload) {
    server.answers("/getSaveinfo.php", "1700000000-1");
    server.answers("/loadinfo.php", cloudOf(7));
    server.answers("/dongfu/loadDongFuinfo.php", "no_dongfu_data");
    // From here the test runs frames by hand and stops as soon as the player's part has been
    // requested, so that the copy changes in the middle of the download.
    openCloud(true).btnDo->tap();
    while (server.take("/loadinfo.php").empty()) Http::frame(), step();
    server.answers("/getSaveinfo.php", "1700000100-1");  // another device sends its own before the cave is asked for
    server.answers("/loadinfo.php", cloudOf(8));
    settle();
    // The 7 came with the older time stamp. Getting 8 shows that the player was fetched again
    // instead of being joined to a cave of another upload.
    EXPECT_EQ(game.money, 8);
}

TEST_F(PanelsTest, TheWindowOfTheCloudSaveWaitsForAServerThatIsAway) {
    server.answers(500, "");
    panelCloud& panel = openCloud(false);
    EXPECT_TRUE(panel.object().active());
    EXPECT_FALSE(panel.btnDo->mayPress()) << "the cloud's save may have come further";
    EXPECT_EQ(panel.txtTips->text, "正在自动重连，请稍候");
    server.answers("/getSaveinfo.php", "1700000000-1");
    // Nothing is tapped here: 150 frames are enough for the window to ask again and free its
    // button.
    for (int i = 0; i < 150; ++i) step();              // it asks again by itself
    settle();
    EXPECT_TRUE(panel.btnDo->mayPress());
    EXPECT_EQ(panel.txtTips->text, "上传后将覆盖云端存档");
}

TEST_F(PanelsTest, TheWindowOfTheCloudSaveDatesWhatIsNotBeingPlayed) {
    constexpr double kPlayed = 1'767'600'000'000;      // 2026-01-05 16:00 in China
    game.bLogined = false;                             // no time is counted on the login screen
    for (const bool download : {true, false})
        for (const int lv : {36, 0}) {
            SCOPED_TRACE((download ? "download, level " : "upload, level ") + std::to_string(lv));
            game.lv = lv, game.lastCalTick = kPlayed;
            // The answer is seconds since 1970, a dash and a level. 1700000000 is 2023/11/15
            // 06:13:20 in China, and level 36 is shown as 元婴六层.
            server.answers("/getSaveinfo.php", "1700000000-36");
            const panelCloud& panel = openCloud(download);
            // What is taken stands first and what it replaces second, so the two texts change
            // places with the direction.
            const std::string &cloud = (download ? panel.txt1 : panel.txt2)->text, &own = (download ? panel.txt2 : panel.txt1)->text;
            EXPECT_TRUE(cloud.ends_with("：元婴六层\n（2023/11/15 06:13:20）")) << cloud;
            // The own save has a date only when a download would replace it; an upload sends the
            // game as it is now. Level 0 counts as no save.
            EXPECT_TRUE(own.ends_with(lv == 0 ? "：无存档" : download ? "：元婴六层\n（2026/01/05 16:00:00）" : "：元婴六层")) << own;
            EXPECT_EQ(panel.txtTips->text.empty(), download && lv == 0) << "there is nothing to replace";
        }
}

TEST_F(PanelsTest, ASoundCloudSaveIsTakenWithoutAQuestion) {
    addZhuangBei(SD::zhuangbei_Dic.keys()[0], 1, 0, 1);  // one that has been numbered
    downloadPlayer();
    // The money has changed with no box confirmed in between.
    EXPECT_EQ(game.money, 7);
}

TEST_F(PanelsTest, ACloudSaveThatDoesNotFitIsOnlyTakenMendedAndOnRequest) {
    // These must be set before downloadPlayer, which copies the current game into the cloud's
    // answer.
    game.dicGongFa[18] = 99;
    game.strShenBinEquip = "junk";
    game.strOpenHero = "1,x";
    downloadPlayer();
    // The new game's 0 shows that nothing is replaced before he confirms.
    EXPECT_EQ(game.money, 0);
    tap(*Object::findInScene("Canvas/ConfimPanel"), "btnOK");
    EXPECT_EQ(game.money, 7);
    EXPECT_EQ(game.strOpenHero, "1");
    // An empty text means that nothing is left to mend: the download was mended before it was
    // taken.
    EXPECT_EQ(fitToTables(game), "");
}

TEST_F(PanelsTest, WhatDownloadsReplacedComesBackWithItsCave) {
    game.money = 100;
    FileDataStorageHelper::SaveData(PlayerData::saveString, PlayerData{.PlayerTechRank = 2});
    server.answers("/getSaveinfo.php", "1700000000-1");
    server.answers("/dongfu/loadDongFuinfo.php", "no_dongfu_data");
    for (const int cloud : {7, 8}) {                   // he downloads twice, the second time by mistake
        server.answers("/loadinfo.php", cloudOf(cloud));
        openCloud(true).btnDo->tap();
        settle();
        ASSERT_EQ(game.money, cloud);
    }
    // The replaced saves go round in a ring. After 100 gave way to 7 and 7 to 8, undoing brings
    // back 7, then 100, then 8, and begins again with 7 and 100.
    for (const int money : {7, 100, 8, 7, 100}) {
        tap(openCloud(true).object(), "btnUndo");
        tap(*Object::findInScene("Canvas/ConfimPanel"), "btnOK");
        EXPECT_EQ(game.money, money);
        const auto cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString);
        // Rank 2 belongs to the save with 100 coins. The two downloads had no cave, so with them
        // none may be left over from another save.
        EXPECT_EQ(cave ? cave->PlayerTechRank : 0, money == 100 ? 2 : 0);
    }
}

TEST_F(PanelsTest, ACaveLostToDamageIsToldAndDoesNotEmptyTheClouds) {
    // Waiting saves are written first, since one written later would replace the damaged file.
    flushSaves();
    folder.write("PlayerData.txt", "aes_12");
    server.answers("/getSaveinfo.php", "1700000000-1");
    autoSaveClound();
    settle();
    // No cave was sent: an upload now would put an empty one over the copy in the cloud.
    EXPECT_EQ(server.take("/dongfu/saveDongFuinfo.php"), "");
    EXPECT_TRUE(Object::findInScene("Canvas/MessagePanel")->shown());
}

TEST_F(PanelsTest, AnUploadSendsPlayerAndCaveOfOneMoment) {
    const auto keepCave = [](int rank) { FileDataStorageHelper::SaveData(PlayerData::saveString, PlayerData{.PlayerTechRank = rank}); };
    keepCave(2);
    // The cloud holds nothing, so the tap meets no question and the upload begins at once.
    server.answers("/getSaveinfo.php", "no_info_data");
    openCloud(false).btnDo->tap();
    keepCave(3);                                       // the game goes on
    settle();
    const std::string sent = server.take("/dongfu/saveDongFuinfo.php");
    // Rank 3 was saved before the requests ran, so finding 2 shows that the cave is copied at the
    // tap and not when its turn to be sent comes.
    EXPECT_NE(sent.find("\"PlayerTechRank\":2,"), sent.npos) << sent;
}

TEST_F(PanelsTest, OnlyThePlayerReplacesACloudCopyThatMayBeWorthMore) {
    const std::pair<const char*, std::function<void()>> doubts[]{
        {"a record was lost", [&] {
             // The waiting saves go to disk first, then one record is damaged and everything is
             // loaded again. Warnings and log are cleared, so that only the knowledge of the loss
             // remains.
             flushSaves();
             folder.write("zhuangbeiData.txt", "aes_12");
             ASSERT_TRUE(LoadGameData());
             saveWarnings().clear();
             Log::clear();
         }},
        {"another account", [] { changeAccountId(accountId() + "x"); }}};
    for (const auto& [doubt, begin] : doubts) {
        SCOPED_TRACE(doubt);
        begin();
        EXPECT_FALSE(uploads("1700000000-1"));
        // The same upload by hand asks first. His yes ends the doubt, and from then on the game
        // uploads by itself again.
        openCloud(false).btnDo->tap();
        EXPECT_TRUE(saveHasLoss());
        tap(*Object::findInScene("Canvas/ConfimPanel"), "btnOK");
        settle();
        EXPECT_TRUE(uploads("1700000000-1"));
        // The doubt was settled by that answer, so it is raised anew for the case of an empty
        // cloud.
        begin();
        EXPECT_TRUE(uploads("no_info_data")) << "there is no copy to spare";
    }
    // The number after the dash is the level in the cloud: 5 against his own 5 is replaced, 6 is
    // not.
    game.lv = 5;
    EXPECT_TRUE(uploads("1700000000-5"));
    EXPECT_FALSE(uploads("1700000000-6")) << "another device has come further";
}

TEST_F(PanelsTest, AnAutomaticUploadReplacesNoCopyOfAnotherDevice) {
    constexpr char kOwn[] = "1700000000-1", kAnothers[] = "1700000100-1";  // of one realm
    // Shows which copy the game takes for the one it knows. The foreign one is tried first, so the
    // refusal must also leave the known one as it was.
    const auto knows = [&](const char* known, const char* other) {
        EXPECT_FALSE(uploads(other));
        EXPECT_TRUE(uploads(known));
    };
    EXPECT_TRUE(uploads(kOwn)) << "an older game has noted none";
    knows(kOwn, kAnothers);
    server.answers("/getSaveinfo.php", kAnothers);
    panelCloud& panel = openCloud(false);
    EXPECT_NE(panel.txtTips->text.find("另一台设备"), std::string::npos);
    panel.btnDo->tap();
    settle();
    // He was warned and uploaded by hand, so the other device's stamp is now the known one and the
    // former has become foreign.
    knows(kAnothers, kOwn);
    downloadPlayer();
    knows(kOwn, kAnothers);
    server.answers("/dongfu/saveDongFuinfo.php", "");  // of what is sent from here on the game never hears
    // Gives a cloud save that carries the given mark. The game keeps the mark of its own upload
    // under kMark, and by finding it in the cloud's copy it can recognise an upload whose reply
    // was lost.
    const auto marked = [](const std::string& mark) {
        cloudSaver copy;
        copy.preparData();
        copy.mark = mark;
        return cloudSaver::convertToJson(copy);
    };
    const std::string before = myPlayerPrefs::GetString(cloudSaver::kMark);
    EXPECT_TRUE(uploads(kOwn));
    server.answers("/loadinfo.php", marked(before));
    EXPECT_TRUE(uploads(kOwn)) << "the former copy is still there";
    // The mark is read again, as the upload in between may have set another.
    server.answers("/loadinfo.php", marked(myPlayerPrefs::GetString(cloudSaver::kMark)));
    EXPECT_TRUE(uploads(kAnothers)) << "its own has arrived, though the reply did not";
    server.answers("/loadinfo.php", marked("elsewhere"));
    EXPECT_FALSE(uploads(kAnothers)) << "what another device was paid would be lost";
    EXPECT_NE(openCloud(false).txtTips->text.find("另一台设备"), std::string::npos) << "nor does he replace it unwarned";
}

TEST_F(PanelsTest, AnOldAccountOnANewDeviceIsToldOfItsCloudSave) {
    close();
    // The saves are deleted while the program is closed, so that the next start finds an empty
    // folder, as on a new device.
    for (const auto& file : std::filesystem::directory_iterator(folder.path)) std::filesystem::remove(file);
    settings.host.channel = "taptap";
    start();
    // The recorder's address is set after the start and before he agrees, so that the question
    // about the cloud save reaches it.
    C::WEB_URL_ROOT = server.root();
    server.answers("/getSaveinfo.php", "1700000000-30");
    agree();
    pass(2);
    settle();
    const Object& box = *Object::findInScene("Canvas/MessagePanel");
    ASSERT_TRUE(box.shown());
    EXPECT_TRUE(box.findBelow("txtTips")->need<Text>().text.starts_with("此账号在云端有存档（" + SD::break_Dic.at(30).name));
}

TEST_F(PanelsTest, AnAccountThatFindsAnothersGameOnTheDeviceIsToldOfItsCloudSave) {
    settings.host.channel = "taptap";
    // The store names another account than the one played on this device, so the cloud must be
    // asked although there is a save here.
    settings.store = {.account = "another", .seconds = 5};
    server.answers("/getSaveinfo.php", "1700000000-30");
    restart(1);
    C::WEB_URL_ROOT = server.root();
    // This is as long as the store was told to take over its answer.
    pass(5);
    settle();
    const Object& box = *Object::findInScene("Canvas/MessagePanel");
    ASSERT_TRUE(box.shown());
    EXPECT_TRUE(box.findBelow("txtTips")->need<Text>().text.starts_with("云端有此账号的另一份存档（" + SD::break_Dic.at(30).name));
}

TEST_F(PanelsTest, ASaveThatHasComeFurtherIsOverwrittenAfterElevenAnswers) {
    server.answers("/getSaveinfo.php", "1700000000-12");
    panelCloud& panel = openCloud(false);
    // What was sent so far is dropped, so that the cave found at the end comes from this window.
    server.take();
    panel.btnDo->tap();
    // The cloud's level 12 is far above his own, so one yes is not enough: after ten the box is
    // still open and nothing has been sent, and the eleventh starts the upload.
    for (int answer = 1; answer <= 10; ++answer) panel.btnOKConfimPanel->tap();
    settle();
    EXPECT_TRUE(panel.confimPanel->active());
    EXPECT_EQ(server.take("/dongfu/saveDongFuinfo.php"), "");
    panel.btnOKConfimPanel->tap();
    settle();
    EXPECT_NE(server.take("/dongfu/saveDongFuinfo.php"), "");
    EXPECT_FALSE(panel.object().active());
}

TEST_F(PanelsTest, APassOpensAtTheFirstLevelThatWaits) {
    // Two rewards of each kind are taken here, and 28 levels are claimed in the answer below. The
    // lists must open at what comes next, cell 3 and cell 29, although levels 40 and 38 have been
    // reached.
    server.answers("/passCard/passCard.php", R"([{"level":40,"leftExp":0,"todayExp":0,"buyType":1,"gotRewards":"2,2"}])");
    server.answers("/ZLS/Api/api_zls.php", R"({"status":"success","level":38,"currentLevelPoints":0,"claimedLevel":28})");
    for (const auto& [screen, first, ready] : {std::tuple{"TongXingZheng_UI", "cell3", "ready1"}, {"zlsPassPanel", "cell29", "ready"}}) {
        SCOPED_TRACE(screen);
        settle();
        Object& panel = *openScreen(screen);
        settle();
        const Object* cell = panel.findBelow(first);
        ASSERT_TRUE(cell);
        EXPECT_TRUE(cell->findBelow(ready)->shown());
    }
}

TEST_F(PanelsTest, MailIsOpenedAndClaimedOnce) {
    server.answers("/wemtal/get_mail.php", R"([{"id":"1","emailTitle":"谢礼","emailBody":"短","gifts":"1:100,2:5"},{"id":"2","emailTitle":"谢礼","emailBody":"短","gifts":"1:100"}])");
    server.answers("/wemtal/get_mailReaded.php", "[]");
    server.answers("/wemtal/addReadedMail.php", "ok");
    server.answers("/wemtal/addAwardedMark.php", "suc|1:100,2:5");
    settle();
    Object& panel = *openScreen("MailPanel");
    settle();
    Object* cell = panel.findBelow("mail1");
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->find("content")->need<Text>().text, "短...");
    tap(*cell, "background");
    settle();
    ASSERT_TRUE(panel.find("oneMailPanel")->active());
    const int before = game.money;
    // Three taps come before the answer and one after it, but the 100 coins are paid once.
    for (int i = 0; i < 3; ++i) tap(panel, "btnDoing");
    settle();
    tap(panel, "btnDoing");
    settle();
    EXPECT_EQ(game.money, before + 100);
    EXPECT_FALSE(panel.findBelow("btnDoing")->active());

    tap(panel, "btnClose");
    tap(*panel.findBelow("mail2"), "background");
    settle();
    tap(panel, "btnDoing");
    tap(panel, "btnClose");                            // he is back at the list before the answer comes
    // The mark stays until the server has answered, and must then go even though the letter is
    // already closed.
    EXPECT_TRUE(panel.findBelow("mail2")->findBelow("mark")->active());
    settle();
    EXPECT_FALSE(panel.findBelow("mail2")->findBelow("mark")->active());
}

TEST_F(PanelsTest, ADrawnLetterIsClaimedAndHoldsTheOnePrize) {
    // Each gift has four numbers where those of a plain letter have two. Such a letter is claimed
    // through choujiang.php, whose answer names the one prize that was drawn.
    server.answers("/wemtal/get_mail.php", R"([{"id":"3","emailTitle":"灵签","emailBody":"短","gifts":"1:100:1:50,2:5:51:100"}])");
    server.answers("/wemtal/get_mailReaded.php", "[]");
    server.answers("/wemtal/addReadedMail.php", "ok");
    server.answers("/wemtal/choujiang.php", "suc|2:5");
    settle();
    Object& panel = *openScreen("MailPanel");
    settle();
    // The first opening shows both gifts and the button. After the claim, and at the second
    // opening, only the prize is left and there is nothing to tap.
    for (const int prizes : {2, 1}) {
        tap(*panel.findBelow("mail3"), "background");
        settle();
        EXPECT_EQ(panel.findBelow("listAwardsContent")->childCount(), prizes);
        EXPECT_EQ(panel.findBelow("btnDoing")->active(), prizes == 2);
        if (prizes == 2) tap(panel, "btnDoing");
        settle();
        EXPECT_EQ(panel.findBelow("listAwardsContent")->childCount(), 1);
        tap(panel, "btnClose");
        EXPECT_EQ(panel.findBelow("mail3")->find("ImageGot")->need<Image>().picture.name(), "img_qiandao_yilingqu");
    }
}

// The button is off while the request is under way, so that one code isn't sent twice, and comes
// back after kBadLineAfter seconds although the server has given no proper answer.
TEST_F(PanelsTest, AnotherCodeCanBeTriedWhileOneHasNoAnswer) {
    server.answers(502, "");
    Object& box = *openScreen("PanelDuiHuanMa");
    box.findBelow("txtInputDuiHuanMa")->need<Input>().set("青云直上");
    tap(box, "btnDuiHuanMaOk");
    const Button& redeems = box.findBelow("btnDuiHuanMaOk")->need<Button>();
    EXPECT_FALSE(redeems.pressable);
    pass(kBadLineAfter + 2);
    EXPECT_TRUE(redeems.pressable);
    EXPECT_TRUE(box.shown());
}

TEST_F(LoginFixture, TheLoginScreensOwnRedeemButtonIsHiddenAndOpensTheBox) {
    agree();
    EXPECT_FALSE(shows("btnDuiHuanMa"));
    // The screen keeps this button hidden, so the test turns it on to reach what it does.
    screen().findBelow("btnDuiHuanMa")->activate(true);
    tap(screen(), "btnDuiHuanMa");
    ASSERT_TRUE(panel("PanelDuiHuanMa"));
    // Nothing was typed, so he is asked for a code.
    tap(*panel("PanelDuiHuanMa"), "btnDuiHuanMaOk");
    EXPECT_EQ(tip(), "请输入兑换码");
}
