#include "Calendar.h"
#include "Call.h"
#include "config/Items.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "online/web/Ranks.h"

// What every game asks as it starts, redeem codes and sign-ins.

constexpr int kMostAccounts = 1000;    // each may keep saves of several MB in the cloud
Records<Account> accounts("accounts", kMostAccounts);

std::string knownGoods(const std::string& goods) {
    for (const ItemInfo& part : Helper::AnalyzeReward(goods))
        if (!SD::Item_Dic.has(part.itemId)) throw Failure("there is no item " + std::to_string(part.itemId) + " to give");
    return goods;
}

namespace {

struct Code {
    const char *code, *gifts, *earlier = "";           // an earlier name still works, but each player gets the gifts once
};
constexpr Code kCodes[]{{"青云直上", "1:8888,2:88"}, {"百炼成钢", "2:66,1000:30", "XIANYUAN666"}};

constexpr char kNewestVersion[] = "540";               // of the game (HostSettings::version); an older one asks its player to update

std::string newestVersion(Call&) { return kNewestVersion; }
std::string serverTime(Call&) { return dateText(now()); }

// The game knows both refusals by these words (online/web/Account.cpp).
std::string redeem(Call& call) {
    const std::string& typed = call.text("DUIHUANMA");
    const Code* code = std::find_if(std::begin(kCodes), std::end(kCodes), [&](const Code& c) { return !typed.empty() && (typed == c.code || typed == c.earlier); });
    if (code == std::end(kCodes)) return "no_duihuanma_data";
    const List<std::string>& redeemed = call.player().codes;
    if (redeemed.contains(code->code) || redeemed.contains(code->earlier)) return "have_got_duihuanma_data";
    call.changed().codes.add(code->code);
    return "success|" + knownGoods(code->gifts);
}

std::string signIn(Call& call) {
    const int kind = call.whole("qianDaoType", 1, 2), count = call.whole("qiandaoNum", 0, 100000);
    call.changed().signIns[kind] = count;
    return "success";
}

// Only the channel's own service can tell whose code it is.
std::string channelAccount(Call&) { throw Refusal{501, "this server is joined to no channel"}; }

const Endpoints endpoints{
    {"/TapTap/checkUpdate.php", "", newestVersion},
    {"/51Boss/serverTime.php", "", serverTime},
    {"/DuiHuanMa.php", "", redeem},
    {"/data/qiandao.php", "", signIn},
    {"/IOS/get_IOSVersion296.php", "", newestVersion},
    {"/douyin/douyinOpenId.php", "", channelAccount},
    {"/WX/WXOpenId.php", "", channelAccount},
};

}  // namespace

std::string withoutBlanks(std::string_view text) {
    constexpr std::pair<char32_t, char32_t> kBlanks[] = {{0, ' '}, {0x7F, 0xA0}, {0xAD, 0xAD}, {0x2000, 0x200F}, {0x2028, 0x202F},
                                                         {0x205F, 0x206F}, {0x3000, 0x3000}, {0x3164, 0x3164}, {0xFEFF, 0xFEFF}};
    std::string seen;
    for (size_t at = 0; at < text.size();) {
        const size_t from = at;
        const char32_t c = text::next(text, at);
        if (std::ranges::none_of(kBlanks, [c](const auto& range) { return c >= range.first && c <= range.second; })) seen += text.substr(from, at - from);
    }
    return seen;
}

std::string publicName(std::string nickname, const std::string& account) {
    constexpr int kLongest = 12, kDigits = 4;
    std::erase_if(nickname, [](unsigned char c) { return c < ' ' || c == '<' || c == '>'; });
    if (!withoutBlanks(nickname).empty()) return text::cut(nickname, 0, kLongest);
    const std::string mark = rankMark(account);
    return "道友" + mark.substr(mark.size() - std::min<size_t>(kDigits, mark.size()));
}
