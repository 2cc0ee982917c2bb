#include "Call.h"
#include "engine/base/Text.h"

// Letters to every player or to one, and their gifts: "item:count,...", or for a lottery "item:count:first:last,...", where the lots
// from first to last, of 100, win that. They also tell the redeem codes of Accounts.cpp, which nobody would know otherwise.

namespace {

struct Mail {
    int id;                            // for good: what a player has claimed is noted by it
    std::string title, body, gifts, time = "2026-01-01 08:00:00";
};
const Mail kMails[]{
    {1, "初入仙门",
     "道友，山门已为你打开。此去千山万水，妖魔拦路，先收下这份薄礼：铜钱可换吃食，灵石可问前程。\n"
     "若有疑难，掌灯长老夜夜都在藏经阁。\n"
     "又及：打过第一仗，右上角便有“更多”。把“青云直上”填进其中的兑换码，另有一份心意。",
     "1:5000,2:200"},
    {2, "炼器堂的见面礼",
     "听说山门来了新人，堂里的师兄翻出些木料和心得简，留着日后开辟洞府，莫要推辞。\n"
     "炉底还刻着四个字：“百炼成钢”。师兄说是兑换码，让你去试试。",
     "1000:20,1002:5"},
    {3, "灯会灵签",
     "山下灯会，掌灯长老求来一筒灵签，诸位道友各抽一支。\n"
     "落签无悔，得什么都是缘法。若抽到下签也莫恼，灯下还煮着一锅汤圆。",
     "1:8000:1:50,2:300:51:80,7:3:81:95,1000:60:96:100"},
};
constexpr int kLots = 100;
constexpr int kFirstOwn = 1001;        // id of the first letter to a player himself; the others count on, so none is ever taken away

// The latest first.
List<Mail> mailsOf(const Account& player) {
    List<Mail> all;
    for (int i = player.letters.count() - 1; i >= 0; --i) {
        const Letter& letter = player.letters[i];
        all.add({kFirstOwn + i, letter.title, letter.body, letter.gifts, dateText(letter.sent)});
    }
    for (const Mail& mail : kMails) all.add(mail);
    return all;
}

// The game resolves escapes once before it reads the list, so all of them are doubled.
std::string escapedTwice(const std::string& json) { return text::replaced(json, "\\", "\\\\"); }

// A lottery that was drawn holds the one prize that it gave.
std::string mails(Call& call) {
    const Account& player = call.player("playerId");
    JsonWriter out;
    out.beginArray();
    for (const Mail& mail : mailsOf(player)) {
        out.beginObject();
        const auto add = [&](const char* name, std::string_view value) { out.field(name); out.value(value); };
        add("id", std::to_string(mail.id));
        add("emailTitle", mail.title);
        add("emailBody", mail.body);
        add("sender", "山门");
        add("emailTime", mail.time);
        add("expirationTime", "2099-12-31 23:59:59");
        add("playerId", call.text("playerId"));
        add("gifts", player.lots.get(mail.id, mail.gifts));
        out.endObject();
    }
    out.endArray();
    return escapedTwice(out.text());
}

std::string openedMails(Call& call) {
    JsonWriter out;
    out.beginArray();
    for (const auto& [id, claimed] : call.player("playerId").mails) {
        out.beginObject();
        out.field("mailId"); out.value(std::string_view(std::to_string(id)));
        out.field("playerId"); out.value(std::string_view(call.text("playerId")));
        out.field("attachmentTaken"); out.value(std::string_view(claimed ? "1" : "0"));
        out.endObject();
    }
    out.endArray();
    return escapedTwice(out.text());
}

// The mail that the call names. `reader`: the field with the player's account id, which each call names otherwise.
Mail mail(Call& call, const char* reader) {
    const int id = call.whole("mailId", 1, 1'000'000);
    for (const Mail& mail : mailsOf(call.player(reader)))
        if (mail.id == id) return mail;
    throw Refusal{400, "no such mail"};
}

std::string openMail(Call& call) {
    const int id = mail(call, "id").id;
    if (!call.player("id").mails.has(id)) call.changed("id").mails[id] = false;
    return "ok";
}

bool isLottery(const Mail& mail) { return text::split(text::split(mail.gifts, ',')[0], ':').count() == 4; }

std::string claimMail(Call& call) {
    const Mail claimed = mail(call, "id");
    if (claimed.gifts.empty() || isLottery(claimed)) throw Refusal{400, "nothing to claim"};
    if (call.player("id").mails.get(claimed.id, false)) return "邮件资源不能重复领取";  // the game knows this refusal by these words
    call.changed("id").mails[claimed.id] = true;
    return "suc|" + knownGoods(claimed.gifts);
}

std::string wonBy(int lot, const Mail& lottery) {
    for (const std::string& prize : text::split(lottery.gifts, ',')) {
        const List<std::string> parts = text::split(prize, ':');
        if (lot <= text::whole(parts[3])) return parts[0] + ":" + parts[1];
    }
    throw Failure("nobody wins lot " + std::to_string(lot));
}

std::string drawLot(Call& call) {
    const Mail drawn = mail(call, "playerOpenId");
    if (!isLottery(drawn)) return "no|这封信里没有签可抽";
    if (call.player("playerOpenId").mails.get(drawn.id, false)) return "no|签已抽过，落签无悔";
    const std::string goods = knownGoods(wonBy(std::uniform_int_distribution(1, kLots)(chance()), drawn));
    Account& player = call.changed("playerOpenId");
    player.mails[drawn.id] = true;
    player.lots[drawn.id] = goods;
    return "suc|" + goods;
}

const Endpoints endpoints{
    {"/wemtal/get_mail.php", "", mails},
    {"/wemtal/get_mailReaded.php", "", openedMails},
    {"/wemtal/addReadedMail.php", "", openMail},
    {"/wemtal/addAwardedMark.php", "", claimMail},
    {"/wemtal/choujiang.php", "", drawLot},
};

}  // namespace

void send(const std::string& account, const std::string& title, const std::string& body, const std::string& gifts) {
    accounts.change(account).letters.add({title, body, gifts, now()});
}
