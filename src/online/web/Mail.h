#pragma once
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"
#include "state/service/Rewards.h"

class Component;

struct MailData {
    std::string id, emailTitle, emailBody, sender, emailTime, expirationTime, playerId;
    std::string gifts;                 // "item:count,..."; or "item:count:first:last,...": a lottery, and the lots that win each prize
    FIELDS(id, emailTitle, emailBody, sender, emailTime, expirationTime, playerId, gifts)
};

struct ReadedMail {                    // a mail that the player opened
    std::string mailId, playerId;
    std::string attachmentTaken;       // "1": claimed
    FIELDS(mailId, playerId, attachmentTaken)
};

// The player's mail as the server last told it: the server alone keeps what was read and claimed. The mail screen shows it.
// The calls run `then` once the server has answered, if the screen is still there.
class ServerMail {
public:
    Dict<std::string, MailData> mailDataDictionary;      // in the server's order
    Dict<std::string, ReadedMail> readedMailDictionary;
    std::string curReadingMail;                          // the mail that is open
    bool reached = false;                                // the server told its list when it was last asked

    bool isReaded(const std::string& id) const { return readedMailDictionary.has(id); }
    bool isGotAward(const std::string& id) const;

    bool giftsWait(const std::string& id) const;         // to be claimed or drawn
    bool waits(const std::string& id) const { return !isReaded(id) || giftsWait(id); }
    bool anyWaits() const;

    // What the button of the open mail does. Close: its lot was drawn, or refused, just now. Wait: the server is being asked for its gifts.
    enum class Action { None, Claim, Lottery, Close, Wait };
    Action action() const;
    List<ItemInfo> gifts() const;                        // of the open mail

    void GetMailData(Component& screen, std::function<void()> then);      // asks for all mail; runs `then` also without an answer
    void addReadedMail(Component& screen, std::function<void()> then);    // marks the open mail as read
    // These take the open mail's gifts, or draw its lot, and tell the player what comes of it; `then` is for the screen, which
    // may show another mail by now.
    void addAwardedMark(Component& screen, std::function<void()> then = [] {}) { ask(screen, Action::Claim, std::move(then)); }
    void SendLotteryRequest(Component& screen, std::function<void()> then = [] {}) { ask(screen, Action::Lottery, std::move(then)); }

    // Grants what the server gave for claims whose answers an earlier version lost, and tells it; empty: nothing.
    std::string takeUnheardGifts();

    static inline std::function<std::string(const std::string& rewards)> provideRewards = ::provideRewards;  // tests put their own here

private:
    void ask(Component& screen, Action wanted, std::function<void()> then);
    void noteDrawn(const std::string& id, const Answer& answer);
    void getReaded(Component& screen, std::function<void()> then);        // asks which mails were read and claimed
    List<std::string> asked;                             // mails whose gifts the server is being asked for
    List<std::string> drawn;                             // lotteries drawn since their mail was last opened
};
inline ServerMail serverMail;

// The lists may come escaped as a whole: \" in place of each ".
std::optional<List<MailData>> readMails(std::string_view text);
std::optional<List<ReadedMail>> readReadedMails(std::string_view text);
Answer readMailClaim(std::string_view text);
Answer readMailLottery(std::string_view text);
