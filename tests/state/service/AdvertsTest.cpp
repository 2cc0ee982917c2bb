/*
 * Takes rewarded adverts from ShowAD to the reward, on a clock that the tests move by hand. A
 * request is either settled at once with a voucher from the bag, or loaded, shown and paid while
 * pass() runs frames and polls. Told can stand in as the service to make a load fail or hang;
 * otherwise settings.host steers the outcome. Rewards are read from the global game or from the
 * messages Screen collects. Bag, host settings and service are shared by all tests, so the fixture
 * resets them.
 */
#include "support/ServiceTest.h"
#include "core/Settings.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/Counters.h"
#include "state/service/Adverts.h"

namespace {

class Screen : public Component {
public:
    List<int> paid;
    bool broken = false;
    void onAdvert(const AdvertPaid& advert) {
        if (broken) throw Failure("the screen can't take it");
        paid.add(int(advert.type));
    }
    // The advert's message finds its handler through this list, so an object without such a
    // component can't take a reward.
    static void messages(auto&& on) { on("onAdvert", &Screen::onAdvert); }
};

// A service that answers as it is told.
struct Told : RewardedAdverts {
    int fails = 0;                     // the detail of each load's error; 0: it never answers
    int shows = 0;
    void load() override {
        errorCode = fails ? kLoadFailed : 0;
        errorMoreInfoCode = fails;
    }
    void show() override { ++shows; }
};

struct AdvertsTest : ServiceTest {
    Screen& screen = Object::make("screen").add<Screen>();

    AdvertsTest() {
        item(kVoucher, 12);
        game.dicCaiLiao.clear();
        settings.host = {};
        onADSkip();
    }
    ~AdvertsTest() override {
        // Drops a Told left by service(), so that the next test doesn't load from it.
        RewardedAdverts::set(nullptr);
        settings.host = {};
        Loop::clear();
    }
    static void pass(double seconds) {
        // Measured in real time, which Clock::advance moves on even at time scale 0; in scaled
        // time the loop would never end there.
        for (const double end = Time::real() + seconds; Time::real() < end;) {
            Clock::advance(Time::kStep);
            Loop::frame(Time::kStep, false);
            pollAdverts();
        }
    }
    static Told& service() {
        auto told = std::make_unique<Told>();
        // Taken before the move empties told. RewardedAdverts owns the object from then on, so the
        // reference holds until the next set().
        Told& kept = *told;
        RewardedAdverts::set(std::move(told));
        return kept;
    }
    static int vouchers() { return CaiLiaoCtrl::getCaiLiaoNum(kVoucher); }
};

}  // namespace

TEST_F(AdvertsTest, IsLoadedAndSeenBeforeItPays) {
    game.tili = 3;
    ShowAD({ADType::getTili, 5, screen.object()});
    pass(1);
    EXPECT_TRUE(told("广告加载成功,开始展示广告"));
    EXPECT_EQ(game.tili, 3);
    pass(settings.host.advertSeconds);
    EXPECT_EQ(game.tili, 8);
    EXPECT_EQ(game.todayAD, 1);
    EXPECT_FALSE(screen.object().active()) << "its screen closes";
    // Further polling must not pay the same advert twice.
    pass(5);
    EXPECT_EQ(game.tili, 8);
}

TEST_F(AdvertsTest, AFailurePaysNothingAndDoesNotSpoilTheNext) {
    settings.host.advertFails = true;
    ShowAD({ADType::freshShop, 0, screen.object()});
    pass(5);
    EXPECT_TRUE(told("广告加载失败1"));
    EXPECT_TRUE(screen.paid.empty());
    settings.host.advertFails = false;
    ShowAD({ADType::freshShop, 0, screen.object()});
    pass(5);
    EXPECT_EQ(screen.paid, List<int>{int(ADType::freshShop)});
}

TEST_F(AdvertsTest, WhereThereIsNoneAVoucherConsolesTenTimesADay) {
    service().fails = RewardedAdverts::kNoAdvert;
    // The first ten failures bring a voucher each, the eleventh just the error. The request is for
    // vouchers because another type, such as getMoney, would spend those already won.
    for (int i = 0; i < 11; ++i) {
        ShowAD({ADType::getADJuan, 0, screen.object()});
        pass(0.1);
    }
    EXPECT_EQ(vouchers(), 10);
    EXPECT_TRUE(told("广告加载失败,赠送广告券(10/10)"));
    EXPECT_TRUE(told("广告加载失败20005"));
}

TEST_F(AdvertsTest, ALoadThatNeverEndsIsGivenUpAlsoWhileTheGameStandsStill) {
    Told& silent = service();
    Time::setScale(0);
    ShowAD({ADType::getMoney, 100, screen.object()});
    // The limit lies between 14 and 16 seconds. The second request is turned away and must not
    // start the wait anew, or the 2 seconds after it wouldn't reach the limit.
    pass(14);
    ShowAD({ADType::getMoney, 100, screen.object()});
    EXPECT_TRUE(told("广告加载中"));
    pass(2);
    Time::setScale(1);
    EXPECT_TRUE(told("广告加载超时，请重试00"));
    EXPECT_EQ(silent.shows, 0);
}

TEST_F(AdvertsTest, AVoucherStandsForAnAdvertButNotForMoreVouchers) {
    game.dicCaiLiao = {{kVoucher, 3}};
    const int money = game.money;
    ShowAD({ADType::getMoney, 2000, screen.object()});
    EXPECT_EQ(game.money, money + 2000);
    EXPECT_EQ(vouchers(), 2);
    EXPECT_TRUE(told("消耗免广告卷,剩余2"));
    // A request for vouchers leaves the 2 held alone and goes through a real advert, so the third
    // comes after the wait.
    ShowAD({ADType::getADJuan, 0, screen.object()});
    EXPECT_EQ(vouchers(), 2);
    pass(5);
    EXPECT_EQ(vouchers(), 3);
}

TEST_F(AdvertsTest, ADoubleTapSpendsOneVoucher) {
    game.dicCaiLiao = {{kVoucher, 5}};
    const auto tap = [&](ADType type) { ShowAD({type, 0, screen.object()}); };
    tap(ADType::freshShop);
    // Within 0.3 seconds the same type is ignored, while another type is served at once: 5, 4, 4,
    // 3. After a further second the same type counts again, which leaves 2.
    pass(0.3);
    tap(ADType::freshShop);
    EXPECT_EQ(vouchers(), 4);
    EXPECT_EQ(screen.paid.count(), 1);
    tap(ADType::resetShenBin);
    EXPECT_EQ(vouchers(), 3) << "another button";
    pass(1);
    tap(ADType::resetShenBin);
    EXPECT_EQ(vouchers(), 2);
}

// Three ways to give nothing: the handler throws, the screen is inactive, the object has no
// handler. In each the voucher stays and the advert counters don't move; the last request shows
// that the same voucher still works.
TEST_F(AdvertsTest, AVoucherComesBackWhenNothingWasGiven) {
    game.dicCaiLiao = {{kVoucher, 1}};
    screen.broken = true;
    ShowAD({ADType::freshShop, 0, screen.object()});
    EXPECT_EQ(vouchers(), 1);
    screen.object().activate(false);
    screen.broken = false;
    ShowAD({ADType::freshShop, 0, screen.object()});
    EXPECT_EQ(vouchers(), 1) << "it is closed";
    ShowAD({ADType::chouka, 0, Object::make("deaf")});
    EXPECT_EQ(vouchers(), 1);
    EXPECT_EQ(getTodayDoNum(game, DayCounter::AdvertDraws), 0);
    EXPECT_EQ(game.totalAD, 0);
    screen.object().activate(true);
    ShowAD({ADType::freshShop, 0, screen.object()});
    EXPECT_EQ(vouchers(), 0);
    EXPECT_EQ(screen.paid.count(), 1);
}

TEST_F(AdvertsTest, VouchersComeAlsoWhenTheirScreenHasGone) {
    ShowAD({.type = ADType::getADJuan});
    // No frames are run: the success is reported directly, and with no object to tell, the voucher
    // must still reach the bag.
    EXPECT_TRUE(onADSuccess());
    EXPECT_EQ(vouchers(), 1);
}

TEST_F(AdvertsTest, TheSixthForVouchersBringsTwo) {
    // Four are already counted today, so the first success is the fifth and brings 1, the second
    // is the sixth and brings 2, 3 in all.
    setPerDayDoData(game, DayCounter::AdvertVouchers, 4);
    for (const int held : {1, 3}) {
        ShowAD({ADType::getADJuan, 0, screen.object()});
        EXPECT_TRUE(onADSuccess());
        EXPECT_EQ(vouchers(), held);
    }
}
