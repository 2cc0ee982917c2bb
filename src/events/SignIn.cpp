#include "events/SignIn.h"
#include "config/Daily.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "state/GameRuning.h"
#include "state/service/Daily.h"
#include "state/service/Rewards.h"

void openSignIn() {
    if (canQianDao()) openScreen("PanelQianDao");
    else if (canQianDaoMonth()) openScreen("PanelQianDaoMonth");
}

namespace {

std::string dayName(const qiandao& day, bool tomorrow) { return "第" + std::to_string(day.id) + "天" + (tomorrow ? "·明日可领" : ""); }

void showDue(Button& button, bool due) {
    button.surface = due ? "gold" : "grey";
    button.label = due ? "签到" : "今日已签到";
}

// due: asked again once there is room, as the day may have been claimed meanwhile. sign: counts the sign-in.
void claim(Component& screen, const qiandao& day, bool (*due)(), void (*sign)()) {
    whenRoomFor(Helper::AnalyzeReward(day.reward), [=, &day, screen = Ref(screen)] {
        if (!due()) return;
        sign();
        if (screen) screen->object().activate(false);
        showGetItem(provideRewards(day.reward));
    });
}

// A day on either board, and its presents.
struct qiandaoMonthRander : Component {
    Ref<Text> txtDay;
    Ref<Object> listContent, mark, ring;  // the presents; shown once claimed; shown while it can be claimed
    FIELDS(txtDay, listContent, mark, ring)

    void Init(std::string words, const qiandao& day, bool claimed, bool due) {
        txtDay->set(std::move(words));
        Helper::showItems(day.reward, *listContent);
        mark->activate(claimed);
        ring->activate(due);
    }
};

struct SignInPanel : Component {
    Ref<ListView> list;
    Ref<Button> btnQianDao;
    FIELDS(list, btnQianDao)

    void made() override { btnQianDao->onTap([this] { signIn(); }); }
    virtual void signIn() = 0;
};

// The board of a newcomer's first five days.
struct QianDaoPanel : SignInPanel {
    void shown() override {
        showDue(*btnQianDao, canQianDao());
        list->fill<qiandaoMonthRander>(rowsOf(SD::qiandao_Dic), [](qiandaoMonthRander& cell, const qiandao* day) {
            const bool next = day->id == game.qiandaoNum + 1;
            cell.Init(dayName(*day, next && !canQianDao()), *day, day->id <= game.qiandaoNum, next && canQianDao());
        });
    }

    void signIn() override {
        if (!canQianDao()) return showTips("今日已经签到过");
        claim(*this, SD::qiandao_Dic.at(game.qiandaoNum + 1), canQianDao, QianDao);
    }
};

// The month's board.
struct QianDaoMonthPanel : SignInPanel {
    void shown() override {
        const bool due = canQianDaoMonth();
        showDue(*btnQianDao, due);
        // On purpose day 1 comes twice in a row after day 30. The second time it is reached already, and yet the coming one. Only
        // this board colours the days reached.
        const int reached = monthDay(game.qiandaoMonthNum), coming = monthDay(game.qiandaoMonthNum + 1);
        list->fill<qiandaoMonthRander>(rowsOf(SD::qiandao_month), [=](qiandaoMonthRander& cell, const qiandao* day) {
            const bool next = day->id == coming;
            cell.Init(Helper::getColorName(dayName(*day, next && !due), day->id <= reached ? "#FF0000" : "#000000"), *day,
                      !next && day->id <= reached, next && due);
        });
        list->scrollTo(coming - 1);
    }

    void signIn() override {
        if (!canQianDaoMonth()) return showTips("今日已经签到过");
        claim(*this, SD::qiandao_month.at(monthDay(game.qiandaoMonthNum + 1)), canQianDaoMonth, QianDaoMonth);
    }
};

const Registered<qiandaoMonthRander> dayCell("qiandaoMonthRander");
const Registered<QianDaoPanel> firstDays("QianDaoPanel");
const Registered<QianDaoMonthPanel> laterDays("QianDaoMonthPanel");

}  // namespace
