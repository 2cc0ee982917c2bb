#pragma once
#include "core/widgets/ScreenKit.h"
#include "modes/challenges/BossStand.h"
#include "modes/challenges/rankRander.h"
#include "online/web/Asking.h"

// What all challenges with a daily ranking share: the list, the own place, the upload under a nickname, yesterday's
// award and the rules. Template: rankedFrame.
class RankedScreen : public Component {
public:
    Ref<ListView> ranks;
    Ref<rankRander> myRankRander;
    Ref<Text> txtYesterDayMyRank, txtToday;
    Ref<Object> yesterRankAwardPanel, rewardContent, createNickNamePanel, rulePanel;
    Ref<Input> inputNickname;
    Ref<Button> btnPost, btnGetYesterDayAwards, btnRand, btnConfigNickName, btnRule, btnAttack;
    FIELDS(ranks, myRankRander, txtYesterDayMyRank, txtToday, yesterRankAwardPanel, rewardContent, createNickNamePanel, rulePanel,
           inputNickname, btnPost, btnGetYesterDayAwards, btnRand, btnConfigNickName, btnRule, btnAttack)

    void made() override;
    void shown() override;
    void frame() override;                             // at midnight all begins anew, on the same page

protected:
    struct Places {
        int all = 0, sect = 0;
    };
    void freshRank();                                  // replies to an earlier choice of board are dropped
    void freshYesterday();
    void hideYesterday() { ++yesterdayAsked, showYesterday(false); }
    void tellToday(std::string words) { today = std::move(words); }  // his record; what his place would bring stands below
    static std::string placeText(int place, int named);  // beyond `named` it is "100+"

    virtual std::string board() const { return object().name(); }  // the ranking's name in state/service/Rankings.h
    virtual void askRanks(WebAction action) = 0;
    virtual void askMine(WebAction action) { action("[]"); }  // when he is not in the list
    virtual void askYesterday(WebAction) {}            // only where yesterday pays
    virtual GoodsRequest askAward() { return {}; }
    virtual GoodsRequest score(const std::string& name) const = 0;  // the record of today, under that nickname
    virtual std::string whyNoUpload() const = 0;       // empty: there is a record of today
    virtual bool beats(double listed) const = 0;       // today's record is better than this score
    virtual std::string scoreText(const std::string& score) const;  // of seconds
    virtual std::string yesterdayText(Places places) const { return "昨日排行  " + placeText(places.all, 10); }
    virtual std::string awardOf(Places) const { return ""; }        // goods; may be none
    virtual std::string promise(int place) const;      // what this place brings tomorrow
    virtual bool awardIsPoints() const { return false; }            // the server keeps them
    virtual void awarded() {}
    virtual void listed(bool) {}                       // whether he is in the list that is shown
    virtual bool listPays() const { return true; }     // else nothing urges him to upload
    virtual bool mayBeListed() const { return true; }  // the list shown is not another sect's
    virtual void fight() = 0;

    PendingCall pending;

private:
    void showYesterday(bool there);
    void showRanks(const std::string& reply, int asked);
    void compare(const std::string& listed);           // today's record with that score
    void beginUpload();
    void upload();
    void claim();
    Places yesterday;
    std::string today, tomorrow;
    double shownOn = 0, yesterdayShown = 0;            // UTC ms: at midnight it is another day
    int ranksAsked = 0, yesterdayAsked = 0;
};

int stageOfCopy(int copy);
const std::string& bossNameOfCopy(int copy);
