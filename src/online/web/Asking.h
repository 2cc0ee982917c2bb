#pragma once
#include "core/widgets/Lists.h"
#include "online/web/Deal.h"
#include "online/web/MyWebRequest.h"

// How screens ask the server. A web call that fails never runs its action. These functions tell the player so.
//
// `action` runs with the server's reply. `ask` sends the web call with the action that it is given, and may be called again.

// Covers the screen as showADLoading does, but for kBadLineAfter at most; hideADLoading ends it earlier.
void coverForAWhile();

// Makes an action for one web call: the player sees a tip while he waits, and another when the call fails.
WebAction orTell(Component& screen, WebAction action);
// For what the screen can't do without: it asks every ten seconds until there is a reply, and anew after AnyDeal::settledLate.
// `what` names the question within the screen. With `lost` there are no tips: the screen itself says that it waits, and `lost`
// lets it say that nobody answers.
void askUntilHeard(Component& screen, std::string what, std::function<void(WebAction)> ask, WebAction action, std::function<void()> lost = {});
bool isUnheard(const Object& screen);                  // this screen, or a part of it, tells the player that such a reply is still to come
// For a tap that opens something only once the server has replied. One tap is enough on a bad line, too: it asks for a minute,
// unless the player has gone on to something else.
void askToShow(Component& screen, std::function<void(WebAction)> ask, WebAction show);
void tellStale(Component& screen, const std::string& whose);  // tells that the screen still shows an earlier reply; whose: see askList
// askUntilHeard for a list. While it is empty it says why: there are no rows (whenNone), the reply is still to come, or none
// comes. `whose` names its rows, as in "排行".
void askList(Component& screen, ListView& list, std::string whose, std::string whenNone, std::function<void(WebAction)> ask, WebAction action);
void askRanking(Component& screen, ListView& ranking, std::function<void(WebAction)> ask, WebAction action);

// Keeps a screen from asking the same twice. It is busy until the reply has come or the call seems lost. A deal (Deal.h) that
// seems lost is still paid later.
class PendingCall {
public:
    explicit operator bool() const { return *busy; }
    bool refuses() const;                                          // for a tap: true while busy, and a tip asks for patience
    WebAction orTell(Component& screen, WebAction action);         // the function of that name, for a question
    // For Deal::ask. action: only for the screen, and only while that is there; the deal itself pays. lost: the call seems lost,
    // the screen should ask for the state anew. fee: see DealOptions.
    DealOptions until(Component& screen, WebAction action = {}, std::function<void()> lost = {}, std::string fee = {});
    void forget() { busy = std::make_shared<bool>(false); }        // when the screen is shown anew

private:
    std::shared_ptr<bool> busy = std::make_shared<bool>(false);    // shared with the call, which ends it
    double since = 0;                                              // when the call was made; real time, s
};

inline Component& patientAsker() { return MyWebRequest::instance(); }      // asks for a reply that matters also when the screen has closed
inline constexpr char kNoServer[] = "未能连上服务器", kUnknown[] = "?";  // kUnknown: in place of a figure that the server hasn't told
inline constexpr float kBadLineAfter = 5.5f;           // s; a player who has to wait longer is told kStillWaits
inline constexpr char kStillWaits[] = "网络不畅，仍在等候服务器……";
inline constexpr char kBadReply[] = "网络异常，请稍后再试";
