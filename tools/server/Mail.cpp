#include "Call.h"
#include "engine/base/Text.h"

// Letters to every player, and their gifts.

namespace {

struct Mail {
    int id;
    const char *title, *body, *gifts;
};
constexpr Mail kMails[]{
    {1, "初入仙门",
     "道友，山门已为你打开。此去千山万水，妖魔拦路，先收下这份薄礼：铜钱可换吃食，灵石可问前程。\n"
     "若有疑难，掌灯长老夜夜都在藏经阁。",
     "1:5000,2:200"},
    {2, "炼器堂的谢礼", "前日你帮着搬过一炉玄铁，堂里的师兄一直记着。这些是多出来的料子，莫要推辞。", "1000:20,1002:5"},
};

// The game resolves escapes once before it reads the list, so all of them are doubled.
std::string escapedTwice(const std::string& json) { return text::replaced(json, "\\", "\\\\"); }

std::string mails(Call& call) {
    call.player("playerId");
    JsonWriter out;
    out.beginArray();
    for (const Mail& mail : kMails) {
        out.beginObject();
        const auto add = [&](const char* name, std::string_view value) { out.field(name); out.value(value); };
        add("id", std::to_string(mail.id));
        add("emailTitle", mail.title);
        add("emailBody", mail.body);
        add("sender", "山门");
        add("emailTime", "2026-01-01 08:00:00");
        add("expirationTime", "2099-12-31 23:59:59");
        add("playerId", call.text("playerId"));
        add("gifts", mail.gifts);
        out.endObject();
    }
    out.endArray();
    return escapedTwice(out.take());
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
    return escapedTwice(out.take());
}

const Mail& mail(Call& call) {
    const int id = call.whole("mailId", 1, int(std::size(kMails)));
    return kMails[id - 1];
}

std::string openMail(Call& call) {
    const int id = mail(call).id;
    if (!call.player("id").mails.has(id)) call.changed("id").mails[id] = false;
    return "ok";
}

std::string claimMail(Call& call) {
    const Mail& claimed = mail(call);
    if (call.player("id").mails.get(claimed.id, false)) return "邮件资源不能重复领取";
    call.changed("id").mails[claimed.id] = true;
    return "suc|" + knownGoods(claimed.gifts);
}

std::string lottery(Call& call) {
    mail(call);
    return "no|这封信里没有签可抽";
}

const Endpoints endpoints{
    {"/wemtal/get_mail.php", "", mails},
    {"/wemtal/get_mailReaded.php", "", openedMails},
    {"/wemtal/addReadedMail.php", "", openMail},
    {"/wemtal/addAwardedMark.php", "", claimMail},
    {"/wemtal/choujiang.php", "", lottery},
};

}  // namespace
