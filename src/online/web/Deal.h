#pragma once
#include "engine/object/Event.h"
#include "engine/object/Task.h"
#include "online/web/WebCall.h"

// What gives or takes goods is asked once and paid once, whatever becomes of the game and the line:
//
//     const Deal<> levels("passLevels", isAnswer<readPassCardRewards>, [](const std::string& reply) { pays, and tells the player });
//     levels.ask(MyWebRequest::passCardClaim(), {.heard = [this](const std::string&) { ask(); }});
//
// Each request gets a number. It is on the disk, with the fee that was taken for it and the terms that its payment needs,
// before it is sent. The server answers a number that it knows as it did the first time. So the game may ask until it hears
// an answer, also after the next start. That is what the deal's reader knows for goods or a refusal: a gateway that speaks in
// the server's place ends nothing. The payment runs in the frame that strikes the note, and needs no screen. To ask for the
// same again meanwhile only hastens it. What was paid since is noted for the cloud's copy and for the saves that a download
// replaced; whichever of them comes into the player's place is paid it, too, and pays its fee.
struct DealOptions {
    std::string fee;                                   // "item:count"; a payment that hears a refusal gives it back
    WebAction heard;                                   // after the payment, for the screen that asked
    std::function<void()> lost;                        // the server could not be asked; that will be tried again
    Ref<Component> asker = {};                         // the screen that asks
    std::string about = {};                            // its name, with which tips begin when another screen lies in front
};

struct HttpReply;

class AnyDeal {
public:
    static void askAgain();                            // as the player enters: whatever has no answer yet
    static void markUpload(const std::string& mark);   // a snapshot with this mark is taken for the cloud
    static void uploaded(const std::string& mark);     // the cloud has that snapshot
    static void downloaded(const std::string& mark, const std::string& took = "");  // it has taken the player's place; took: see cloudSaver
    static bool waitsForDisk();                        // a script has to wait, too: its frames take no time, but writing does
    static int unanswered(const GoodsRequest& like);   // how many calls of that address, with the same form

    static inline double doneAt = 0;                   // UTC ms; while it is set, what is asked counts for that moment. 0: for now
    static inline Event<> settledLate;                 // a deal was paid after a failed try or its screen's closing: ask the server anew

    enum class Moment { Noted, Answered, Paid };       // not sent yet; not paid yet; paid, but not saved yet
    static inline std::function<void(Moment)> watch;   // for tests

    AnyDeal(const AnyDeal&) = delete;

protected:
    using Reader = bool (*)(std::string_view reply);   // whether the reply is goods or a refusal, as this deal's server says them
    AnyDeal(const char* name, Reader knows);           // the name stands in saves
    void note(GoodsRequest request, std::string terms, DealOptions options) const;
    virtual void pay(const std::string& terms, const std::string& reply) const = 0;
    List<std::string> openTerms() const;

private:
    struct Note;
    static void noteMissed(const Note& done, const std::string& answer);  // for the cloud's copy and the replaced saves, which lack it
    static void payMissed();                           // what the save that has taken the player's place lacks
    static List<Note> notes(const std::string& file);
    static void save(const std::string& file, const List<Note>& notes);
    static void append(const std::string& file, const Note& note);
    static std::string askedBefore(const std::string& number);  // the open deal at the same address that has its try first; empty: none
    static Task settle(Component& owner, std::string number);   // waits for the disk, asks until it is answered, pays
    static void payOnce(const Note& done, const std::string& answer);
    static std::optional<std::string> answerIn(const HttpReply& reply, const std::string& deal);
    const char* const name;
    const Reader knows;
};

template <class Terms = void>
class Deal : AnyDeal {
public:
    using Payment = std::function<void(const Terms& terms, const std::string& reply)>;
    Deal(const char* name, Reader knows, Payment payment) : AnyDeal(name, knows), payment(std::move(payment)) {}
    void ask(GoodsRequest request, const Terms& terms, DealOptions options = {}) const { note(std::move(request), toJson(terms), std::move(options)); }
    List<Terms> open() const {                         // those without an answer yet
        List<Terms> all;
        for (const std::string& terms : openTerms()) all.add(fromJson<Terms>(terms, "terms"));
        return all;
    }

private:
    void pay(const std::string& terms, const std::string& reply) const override { payment(fromJson<Terms>(terms, "terms"), reply); }
    const Payment payment;
};

template <>
class Deal<void> : AnyDeal {
public:
    using Payment = std::function<void(const std::string& reply)>;
    Deal(const char* name, Reader knows, Payment payment) : AnyDeal(name, knows), payment(std::move(payment)) {}
    void ask(GoodsRequest request, DealOptions options = {}) const { note(std::move(request), "", std::move(options)); }

private:
    void pay(const std::string&, const std::string& reply) const override { payment(reply); }
    const Payment payment;
};
