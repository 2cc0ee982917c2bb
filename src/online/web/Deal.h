#pragma once
#include "engine/object/Event.h"
#include "engine/object/Task.h"
#include "online/web/WebCall.h"

// What gives or takes goods is asked once and paid once, whatever becomes of the game and the line:
//
//     const Deal<> levels("passLevels", isAnswer<readPassCardRewards>, [](const std::string& reply) { pays, and tells the player });
//     levels.ask(MyWebRequest::passCardClaim(), {.heard = [this](const std::string&) { ask(); }});
//
// - Each request gets a number. A note of it is on the disk before it is sent, with the fee that was taken and the terms: what
//   the payment must know, as the caller of ask() gave it.
// - The server answers a number that it knows as it did the first time. So the game asks until it has an answer, also after the
//   next start.
// - An answer is only what the deal's reader knows as goods or a refusal, not the error page of something between the two.
// - The payment, the function that the deal was made with, runs in the frame that removes the note. It needs no screen.
// - To ask for the same while there is no answer yet only makes the game try sooner.
// - The cloud's copy, and the saves that a download replaced, lack what was paid after them. That is noted: if one of them
//   becomes the player's save, it is paid the same, and pays the fees.
struct DealOptions {
    std::string fee;                                   // "item:count", taken by ask(); the payment gives it back at a refusal
    // After the payment, for the screen that asked. With it, even an empty one, late goods are told by a tip while another window is open.
    WebAction heard;
    std::function<void()> lost;                        // the first try found no answer; more will follow
    Ref<Component> asker = {};                         // the screen that asks
    std::string about = {};                            // its name, with which tips begin when another screen lies in front; empty: never
};

struct HttpReply;

class AnyDeal {
public:
    static void askAgain();                            // as the player enters: whatever has no answer yet
    static void markUpload(const std::string& mark);   // a copy of the save, known by this mark, is taken for the cloud
    static void uploaded(const std::string& mark);     // the cloud has that copy
    static void downloaded(const std::string& mark, const std::string& took = "");  // it is the player's save now; took: see cloudSaver
    static bool knowsCopy(const std::string& mark);    // whether this device sent the copy of that mark, or took it last
    static bool waitsForDisk();                        // a note is being written. Scripted runs, whose frames take no time, wait for that
    static int unanswered(const GoodsRequest& like);   // how many deals with that address and form have no answer yet

    static inline double doneAt = 0;                   // UTC ms; while it is set, what is asked counts for that moment. 0: for now
    static inline Event<> settledLate;                 // a deal was paid after a failed try or its screen's closing: ask the server anew

    enum class Moment { Noted, Answered, Paid };       // not sent yet; not paid yet; paid, but not saved yet
    static inline std::function<void(Moment)> watch;   // for tests

    AnyDeal(const AnyDeal&) = delete;

protected:
    using Reader = bool (*)(std::string_view reply);   // whether the reply is goods or a refusal, as this deal's server says them
    AnyDeal(const char* name, Reader knows);           // the name stands in saves
    void note(GoodsRequest request, std::string terms, DealOptions options) const;  // takes the fee and begins to ask. terms: JSON
    virtual void pay(const std::string& terms, const std::string& reply) const = 0;
    List<std::string> openTerms() const;               // of this deal's notes without an answer

private:
    struct Note;
    static void noteMissed(const Note& done, const std::string& answer);  // for the cloud's copy and the replaced saves, which lack it
    static void payMissed();                           // pays what a downloaded save, or one that was taken back, lacks
    static List<Note> notes(const std::string& file);
    static void save(const std::string& file, const List<Note>& notes);
    static void append(const std::string& file, const Note& note);
    static std::string askedBefore(const std::string& number);  // the deal before it at the same address, which has its try first; empty: none
    static Task settle(Component& owner, std::string number);   // waits for the disk, asks until it is answered, pays
    static void payOnce(const Note& done, const std::string& answer);
    static std::optional<std::string> answerIn(const HttpReply& reply, const std::string& deal);  // none: the deal stays open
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
