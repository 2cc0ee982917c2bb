#include "online/web/Mail.h"
#include "core/pure/Packed.h"
#include "core/widgets/Dialogs.h"
#include "online/web/Asking.h"
#include "state/Saves.h"
#include <charconv>

namespace {

constexpr WebRules kPatient{.seconds = 0, .onFailure = OnFailure::SaysError};  // without a time limit
constexpr char kFailed[] = "error";

constexpr WebCall<> getMails{"/wemtal/get_mail.php", "playerId=@id", kPatient};
constexpr WebCall<> getReadedMails{"/wemtal/get_mailReaded.php", "playerId=@id", kPatient};
constexpr WebCall<std::string> markReaded{"/wemtal/addReadedMail.php", "id=@id mailId=?", kPatient};
constexpr GoodsCall<std::string> claimGifts{"/wemtal/addAwardedMark.php", "id=@id mailId=?"};
constexpr GoodsCall<std::string> drawLottery{"/wemtal/choujiang.php", "mailId=? playerOpenId=@id"};

// ---- Escapes

std::optional<uint32_t> number(std::string_view digits, int base) {
    uint32_t value = 0;
    const char* end = digits.data() + digits.size();
    if (digits.empty() || std::from_chars(digits.data(), end, value, base).ptr != end) return {};
    return value;
}

// A UTF-16 unit as JSON writes it: that way halves of a pair find each other, and control characters may stand in texts.
void addUnit(std::string& out, uint32_t unit) {
    if (unit >= 0x20 && unit < 0x7F) {
        out += char(unit);
        return;
    }
    char escape[8];
    std::snprintf(escape, sizeof escape, "\\u%04X", unit & 0xFFFF);
    out += escape;
}

// Resolves the escapes of regular expressions, which these lists may hold: \u4E2D \x41 \101 \cA \n and so on. None when there is
// one of no meaning.
std::optional<std::string> unescaped(std::string_view text) {
    constexpr std::string_view kLetters = "abefnrtv", kUnits = "\a\b\x1B\f\n\r\t\v";
    std::string out;
    out.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        if (text[at] != '\\') {
            out += text[at++];
            continue;
        }
        if (++at == text.size()) return {};
        const char c = text[at++];
        if (const size_t letter = kLetters.find(c); letter != kLetters.npos) {
            addUnit(out, uint32_t(kUnits[letter]));
        } else if (c == 'u' || c == 'x') {
            const size_t length = c == 'u' ? 4 : 2;
            const auto unit = text.size() - at < length ? std::nullopt : number(text.substr(at, length), 16);
            if (!unit) return {};
            addUnit(out, *unit);
            at += length;
        } else if (c >= '0' && c <= '7') {
            const size_t end = std::min(text.find_first_not_of("01234567", at), std::min(text.size(), at + 2));
            addUnit(out, *number(text.substr(at - 1, end - at + 1), 8));
            at = end;
        } else if (c == 'c' && at < text.size() && std::isalpha(uint8_t(text[at]))) {
            addUnit(out, uint32_t(text[at++] & 0x1F));
        } else if (std::isalnum(uint8_t(c)) || c == '_') {
            return {};
        } else {
            out += c;
        }
    }
    return out;
}

// Lists come with or without escaped quotes. Unescaping breaks some of the latter: they are read as they came.
template <class T>
std::optional<List<T>> readList(std::string_view text) {
    if (const auto plain = unescaped(text))
        if (auto list = reply::mapped<List<T>>(*plain)) return list;
    return reply::mapped<List<T>>(text);
}

}  // namespace

std::optional<List<MailData>> readMails(std::string_view text) { return readList<MailData>(text); }
std::optional<List<ReadedMail>> readReadedMails(std::string_view text) { return readList<ReadedMail>(text); }

static Answer goodsOf(std::string_view text) {
    const auto goods = reply::rewards(reply::part(text, 1));
    return goods ? Answer{Answer::Kind::Goods, *goods} : Answer{};
}

Answer readMailClaim(std::string_view text) {
    constexpr char kTaken[] = "邮件资源不能重复领取";  // the server's exact words
    if (reply::has(text, "suc|")) return goodsOf(text);
    return reply::has(text, kTaken) ? Answer{Answer::Kind::Refused, kTaken} : Answer{};
}

Answer readMailLottery(std::string_view text) {
    if (reply::has(text, "suc|")) return goodsOf(text);
    return reply::has(text, "no|") ? Answer{Answer::Kind::Refused, reply::part(text, 1)} : Answer{};
}

// ---- The player's mail --------------------------------------------------------------------------------------------

bool ServerMail::isGotAward(const std::string& id) const {
    const ReadedMail* mail = readedMailDictionary.find(id);
    return mail && mail->attachmentTaken == "1";
}

bool ServerMail::giftsWait(const std::string& id) const {
    return !mailDataDictionary.at(id).gifts.empty() && !isGotAward(id) && !drawn.contains(id);
}

bool ServerMail::anyWaits() const {
    return std::ranges::any_of(mailDataDictionary.keys(), [this](const std::string& id) { return waits(id); });
}

ServerMail::Action ServerMail::action() const {
    const MailData* mail = mailDataDictionary.find(curReadingMail);
    if (!mail) return Action::None;
    if (asked.contains(curReadingMail)) return Action::Wait;
    if (drawn.contains(curReadingMail)) return Action::Close;
    if (isGotAward(curReadingMail) || mail->gifts.empty()) return Action::None;
    const int parts = text::split(text::split(mail->gifts, ',')[0], ':').count();
    return parts == 2 ? Action::Claim : parts == 4 ? Action::Lottery : Action::None;
}

List<ItemInfo> ServerMail::gifts() const {
    List<ItemInfo> gifts;
    const MailData* mail = mailDataDictionary.find(curReadingMail);
    for (const std::string& entry : text::split(mail ? mail->gifts : "", ',')) {
        const List<std::string> parts = text::split(entry, ':');
        const auto item = reply::whole(parts[0]), count = parts.count() > 1 ? reply::whole(parts[1]) : std::nullopt;
        if (item && count) gifts.add({*item, *count});
    }
    return gifts;
}

// The preference in which earlier versions noted a claim until its answer came; 0: no claim is open.
static std::string noteOf(const std::string& mail) { return "mailClaimAsked" + mail; }

static void receive(const Answer& answer) {
    if (answer.kind == Answer::Kind::Refused) showTips(answer.text);
    if (answer.kind != Answer::Kind::Goods) return;
    showGetItem(ServerMail::provideRewards(answer.text));
}
static const Deal<std::string> claimed("mailClaim", isAnswer<readMailClaim>, [](const std::string& mail, const std::string& reply) {
    const Answer answer = readMailClaim(reply);
    myPlayerPrefs::SetInt(noteOf(mail), 0);
    if (answer.kind == Answer::Kind::Goods) serverMail.readedMailDictionary[mail] = {.mailId = mail, .attachmentTaken = "1"};
    receive(answer);
});
static const Deal<> lotDrawn("mailLottery", isAnswer<readMailLottery>, [](const std::string& reply) { receive(readMailLottery(reply)); });

void ServerMail::GetMailData(Component& screen, std::function<void()> then) {
    // A claim without an answer still bars its mail's button. The terms of a lottery don't name its mail: that can be asked for again,
    // which only makes the game try sooner (Deal.h).
    std::erase_if(asked, [open = claimed.open()](const std::string& id) { return !open.contains(id); });
    getMails(screen, [this, screen = Ref<Component>(screen), then = std::move(then)](const std::string& text) {
        const auto mails = text == kFailed ? std::nullopt : readMails(text);
        reached = mails.has_value();
        if (mails) {
            mailDataDictionary = {};
            for (const MailData& mail : *mails) mailDataDictionary.set(mail.id, mail);
        }
        getReaded(*screen, then);
    });
}

void ServerMail::getReaded(Component& screen, std::function<void()> then) {
    getReadedMails(screen, [this, then = std::move(then)](const std::string& text) {
        const auto mails = text == kFailed ? std::nullopt : readReadedMails(text);
        if (mails && !mails->empty()) {                // an empty list leaves what is known
            readedMailDictionary = {};
            for (const ReadedMail& mail : *mails) readedMailDictionary.set(mail.mailId, mail);
        }
        then();
    });
}

void ServerMail::addReadedMail(Component& screen, std::function<void()> then) {
    drawn.remove(curReadingMail);                      // its "close" button goes once the mail is opened again
    markReaded(screen, curReadingMail, [this, screen = Ref<Component>(screen), then = std::move(then)](const std::string& text) {
        if (text != kFailed) getReaded(*screen, then);
    });
}

std::string ServerMail::takeUnheardGifts() {
    std::string goods;
    for (const auto& [id, mail] : mailDataDictionary) {
        if (myPlayerPrefs::GetInt(noteOf(id)) == 0 || !isGotAward(id)) continue;
        myPlayerPrefs::SetInt(noteOf(id), 0);
        if (reply::rewards(mail.gifts)) Helper::append(goods, mail.gifts);
    }
    return goods.empty() ? goods : provideRewards(goods);
}

// Keeps a drawn mail as the server will tell it from now on: claimed, and holding the one prize.
void ServerMail::noteDrawn(const std::string& id, const Answer& answer) {
    drawn.add(id);
    if (answer.kind != Answer::Kind::Goods) return;
    readedMailDictionary[id] = {.mailId = id, .attachmentTaken = "1"};
    mailDataDictionary[id].gifts = answer.text;
}

void ServerMail::ask(Component& screen, Action wanted, std::function<void()> then) {
    if (action() != wanted) return;
    const std::string id = curReadingMail;
    asked.add(id);
    // Nobody keeps this PendingCall: `asked` holds the button back.
    DealOptions options = PendingCall().until(screen, [then = std::move(then)](const std::string&) { then(); });
    options.heard = [this, id, wanted, told = options.heard](const std::string& reply) {
        asked.remove(id);
        if (wanted == Action::Lottery) noteDrawn(id, readMailLottery(reply));
        told(reply);
    };
    if (wanted == Action::Claim) claimed.ask(claimGifts(id), id, std::move(options));
    else lotDrawn.ask(drawLottery(id), std::move(options));
}
