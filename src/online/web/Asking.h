#pragma once
#include "core/widgets/Lists.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"

// How screens ask the server. A call that fails brings no answer; with these the player is told so.

// Covers the screen as showADLoading does, but lets go of it when the answer is long in coming; hideADLoading ends it.
void coverForAWhile();

// For a screen's own question: a tip while it has to wait, and another when it is lost.
WebAction orTell(Component& screen, WebAction action);
// The same for what the screen can't do without: it is asked for until it has come, and again after a deal that had to wait
// for the line. `what` names the question. With `lost` there are no tips: the screen itself says that it waits, or that nobody
// answers.
void askUntilHeard(Component& screen, std::string what, std::function<void(WebAction)> ask, WebAction action, std::function<void()> lost = {});
bool isUnheard(const Object& screen);                  // the last question of this screen, or of a part of it, found no answer
// For what a tap shows only once the server has told it: that one tap is enough, on a bad line too. It is asked for until
// it has come, for a minute, unless the player has gone on to something else.
void askToShow(Component& screen, std::function<void(WebAction)> ask, WebAction show);
void tellStale(Component& screen, const std::string& whose);  // tells that the screen still shows an earlier answer
// For a list. While it is empty it says why: there are no rows, the answer is still to come, or none comes. `whose` names
// its rows, as in "排行".
void askList(Component& screen, ListView& list, std::string whose, std::string whenNone, std::function<void(WebAction)> ask, WebAction action);
void askRanking(Component& screen, ListView& ranking, std::function<void(WebAction)> ask, WebAction action);

// Keeps a screen from asking twice. While a deal is pending it takes no other; when the deal seems lost it does, and `lost`
// asks for the state anew. The deal is paid all the same: `action` is for the screen alone, and runs only while that is there.
class PendingCall {
public:
    explicit operator bool() const { return *busy; }
    bool refuses() const;                                          // for a tap: while a deal is pending the player is told to wait
    WebAction orTell(Component& screen, WebAction action);         // for a question that must not be asked twice
    DealOptions until(Component& screen, WebAction action = {}, std::function<void()> lost = {}, std::string fee = {});  // for Deal::ask
    void forget() { busy = std::make_shared<bool>(false); }        // when the screen is shown anew

private:
    std::shared_ptr<bool> busy = std::make_shared<bool>(false);
    double since = 0;                                              // real time
};

inline Component& patientAsker() { return MyWebRequest::instance(); }      // hears an answer though the screen that asked has closed
inline constexpr char kNoServer[] = "未能连上服务器", kUnknown[] = "?";  // kUnknown: in place of a figure that the server hasn't told
inline constexpr float kBadLineAfter = 5.5f;           // s; a player who has to wait longer is told kStillWaits
inline constexpr char kStillWaits[] = "网络不畅，仍在等候服务器……";
inline constexpr char kBadReply[] = "网络异常，请稍后再试";
