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
    struct Places {                                    // from 1; 0: none
        int all = 0, sect = 0;
    };
    void freshRank();                                  // asks for the list anew; replies to earlier questions are dropped
    void freshYesterday();                             // asks for yesterday's place
    void hideYesterday() { ++yesterdayAsked, showYesterday(false); }  // also drops a reply that is on its way
    void tellToday(std::string words) { today = std::move(words); }  // his record; what his place would bring stands below
    static std::string placeText(int place, int named);  // beyond the place `named` it is "100+", also where that is 10

    virtual std::string board() const { return object().name(); }  // the ranking's name in state/service/Rankings.h
    virtual void askRanks(WebAction action) = 0;
    virtual void askMine(WebAction action) { action("[]"); }  // his own row, when he is not in the list; by default there is none
    virtual void askYesterday(WebAction) {}            // his place of yesterday; only where that pays
    virtual GoodsRequest askAward() { return {}; }     // the claim of yesterday's award
    virtual GoodsRequest score(const std::string& name) const = 0;  // the record of today, under that nickname
    virtual std::string whyNoUpload() const = 0;       // the reason, as a tip; empty: there is a record of today to upload
    virtual bool beats(double listed) const = 0;       // today's record is better than this score
    virtual std::string scoreText(const std::string& score) const;  // for the list; by default the score is a time in seconds
    virtual std::string yesterdayText(Places places) const { return "昨日排行  " + placeText(places.all, 10); }
    virtual std::string awardOf(Places) const { return ""; }        // "item:count"; empty: none
    virtual std::string promise(int place) const;      // what this place brings tomorrow
    virtual bool awardIsPoints() const { return false; }            // points are kept by the server: the game grants nothing
    virtual void awarded() {}                          // yesterday's award was claimed
    virtual void listed(bool) {}                       // whether he is in the list that is shown
    virtual bool listPays() const { return true; }     // a place brings an award; else no red dot asks for an upload
    virtual bool mayBeListed() const { return true; }  // false: the list shown is another sect's
    virtual void fight() = 0;                          // enters the challenge

    PendingCall pending;

private:
    void showYesterday(bool there);
    void showRanks(const std::string& reply, int asked);  // asked: the value of ranksAsked that this reply belongs to
    void compare(const std::string& listed);           // notes whether today's record beats that score and waits to be uploaded
    void beginUpload();
    void upload();
    void claim();
    Places yesterday;
    std::string today, tomorrow;                       // lines of txtToday: tellToday's, and promise()
    double shownOn = 0, yesterdayShown = 0;            // UTC ms: when the screen was, and yesterday's place; void after midnight
    int ranksAsked = 0, yesterdayAsked = 0;            // questions so far: only the last one's reply counts
};

int stageOfCopy(int copy);                             // the stage that this copy map plays on
const std::string& bossNameOfCopy(int copy);
