/*
 * Checks rules of the guild: how times, damage and log entries are worded, how formations move
 * between slots, how a noted shop purchase is settled, and from which guild level cells open. The
 * time texts get the present moment passed in, and the other tests fill the slots, offers or cells
 * themselves, so the expected values follow from the numbers given here.
 */
#include "guild/FormationCells.h"
#include "guild/Formations.h"
#include "guild/GuildTexts.h"
#include "modes/challenges/CoinShop.h"
#include "state/service/Wallet.h"
#include "support/HubFixture.h"

namespace {

using namespace guild;
using GuildRules = HubFixture;

TEST(GuildTexts, TellTimesAndDamage) {
    const DateTime now = DateTime::of(2026, 3, 6, 1);
    // Days are counted by the calendar: two hours ago is yesterday because midnight lies between,
    // and 4 days and 13 hours make 5.
    EXPECT_EQ(GetMemberStatus("2026-03-05 23:00:00", now), "昨天");
    EXPECT_EQ(GetMemberStatus("2026-03-01 12:00:00", now), "已5天未登录");
    EXPECT_EQ(huntStartText(DateTime::of(2026, 3, 6, 6, 30), now), "5小时30分后开始围猎");
    EXPECT_EQ(huntStartText(DateTime::of(2026, 3, 7, 3), now), "1天后开始围猎");
    EXPECT_EQ(huntStartText({now.ms + 1}, now), "0小时1分后开始围猎");
    EXPECT_EQ(huntStartText(now, now), "围猎到点即开，请重新打开此页");
    struct Case { double damage; const char* text; };
    for (const Case& c : {Case{0, "0"}, {288, "288"}, {123456789, "12345.7万"}, {3e9, "300000.0万"}, {2e12, "20000.0亿"}, {3e16, "3.0京"}})
        EXPECT_EQ(GetTotalDamageInfo(c.damage), c.text);
    // Tries the powers of ten from 1 to 10^17, so that no unit sets in too early and gives a text
    // such as 0.1万.
    for (double damage = 1; damage < 1e18; damage *= 10) EXPECT_NE(GetTotalDamageInfo(damage)[0], '0') << damage;
}

TEST_F(GuildRules, ANameInTheLogIsNeitherReplacedNorATag) {
    // The angle brackets are dropped from the name, so it can't open a tag, while its X and Y come
    // through untouched.
    EXPECT_EQ(GetAction({.UploadTime = "2026-03-05 08:09:10", .memberName = "<b>XY", .logType = GuildLogType::quest, .exp = 120}),
              "[08:09:10]:<color=#C9F5E8>bXY为仙盟出力，仙盟经验增加120</color>");
    EXPECT_EQ(GetAction({.UploadTime = "2026-03-05 08:09:10", .logType = GuildLogType(10)}), "");
}

TEST(Formations, MoveBetweenOpenSlots) {
    FormationSlots slots{{.BuffID = 5, .status = 1}, {.status = 1}, {}, {}};
    EXPECT_EQ(placeFormation(slots, 1, 5), "");
    EXPECT_EQ(placeFormation(slots, 2, 5), "请先解锁阵盘槽位");
    EXPECT_EQ(placeFormation(slots, 3, 5), "请先解锁上一个阵盘槽位");
    EXPECT_EQ(formationIds(slots), (List<int>{0, 5, 0, 0}));
}

TEST_F(GuildRules, APurchaseThatAnEarlierVersionNotedIsHandedOverOnce) {
    CoinShop& screen = openScreen("UI_GuildShop")->need<CoinShop>();
    screen.shop = {{.id = 5, .itemID = Currency::Copper, .purchased = 1, .stackSize = 10}, {.id = 6, .itemID = Currency::Copper, .purchased = 2, .stackSize = 100}};
    const int money = game.money;
    // The shop shows 2 purchases of offer 6. The note with 3 pays nothing; the one with 2 pays 2
    // stacks of 100, the 200 below. Settling twice shows that a note is used up the first time.
    for (const char* note : {"6:3:1:1767225600000", "6:2:2:1767225600000"}) {  // not made; made
        myPlayerPrefs::SetString("UI_GuildShop", note);
        screen.settleEarlier(), screen.settleEarlier();
    }
    EXPECT_EQ(game.money, money + 200);
}

TEST_F(GuildRules, TheGuildsLevelLocksFormationCells) {
    auto& slot = addCell("UI_GuildFormationSettingItem", hub().object()).need<UI_GuildFormationSettingItem>();
    // The slot opens at level 3, the offer below at 4. Each is initialised just under that level
    // and then at it, so Init also has to take off a lock that it set before.
    slot.Init(2, 7, 2, {}, {}, {});
    EXPECT_TRUE(slot.go_lock->shown() && !slot.btn_replace->object().shown());
    EXPECT_EQ(slot.text_tip->text, "需要宗门等级3");
    slot.Init(2, 7, 3, {}, {}, {});
    EXPECT_TRUE(!slot.go_lock->shown() && slot.btn_replace->object().shown());

    auto& offer = addCell("UI_GuildFormationShopItem", hub().object()).need<UI_GuildFormationShopItem>();
    offer.Init(11, 3, {});
    EXPECT_FALSE(offer.pressable);
    offer.Init(11, 4, {});
    EXPECT_TRUE(offer.pressable);
}

}  // namespace
