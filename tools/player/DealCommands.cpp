#include "online/web/Deal.h"
#include "online/web/Events.h"
#include "online/web/Guild.h"
#include "online/web/MyWebRequest.h"
#include "player/Player.h"
#include "state/Cloud.h"
#include "state/Saves.h"
#include "state/records/PlayerData.h"
#include "state/service/CloudUpload.h"
#include <csignal>

// For tools/deals and tools/wins: ends the game in the midst of a deal, sends the cloud save, and tells all that the player has,
// here and on the server.

namespace {

std::string doom(const List<std::string>& words) {
    using enum AnyDeal::Moment;
    const Dict<std::string, AnyDeal::Moment> moments{{"noted", Noted}, {"answered", Answered}, {"paid", Paid}};
    if (!moments.has(words[0])) throw Failure("usage: doom noted|answered|paid");
    AnyDeal::watch = [last = moments.at(words[0])](AnyDeal::Moment moment) { if (moment == last) std::raise(SIGKILL); };
    return {};
}

// Sends the save to the cloud as it is now, or as it is when the next deal is noted.
std::string upload(const List<std::string>& words) {
    if (!words.empty() && words[0] != "noted") throw Failure("usage: upload, or upload noted");
    const auto send = [] { uploadSave(MyWebRequest::instance(), [](Upload how) { how == Upload::Done ? settleLoss() : Log::error(whyNotUploaded(how)); }); };
    if (words.empty()) send(), Player::waitReal(1);     // so that a `restart` behind it loses nothing
    else AnyDeal::watch = [send, sent = false](AnyDeal::Moment moment) mutable { if (moment == AnyDeal::Moment::Noted && !std::exchange(sent, true)) send(); };
    return {};
}

// Adds a line to `told` for each value in the node: its path, which begins with `place`, and the value.
void list(const std::string& place, JsonNode node, std::string& told) {
    using enum JsonNode::Kind;
    if (node.kind() == Object) node.members([&](std::string_view name, JsonNode value) { list(place + "." + std::string(name), value, told); });
    else if (node.kind() == Array) for (int i = 0; i < node.count(); ++i) list(place + "." + std::to_string(i), node[i], told);
    else if (node.kind() == Number) told += place + " " + text::plain(node.number()) + "\n";
    else if (node.kind() == Bool) told += place + " " + std::to_string(node.truth()) + "\n";
    else told += place + " " + std::string(node.kind() == Text ? node.text() : "") + "\n";
}

// What the server says to that call; "(silence)" when nothing has come three frames later.
template <class Call, class... Arguments>
std::string replyOf(const Call& call, const Arguments&... arguments) {
    const auto reply = std::make_shared<std::string>("(silence)");  // shared: the answer may come after the return
    call(MyWebRequest::instance(), arguments..., [reply](const std::string& text) { *reply = text; });
    for (int i = 0; i < 3; ++i) Player::frame();
    return *reply;
}

std::string questsOf(int guild) {                      // leaves out the time of the answer, which differs each time
    const auto answer = reply::record<GuildQuestResponse>(replyOf(MyWebRequest::GetGuildQuestInfo, guild));
    return answer && answer->data ? std::to_string(answer->data->canChallenge) + toJson(answer->data->missionList) : "unknown";
}

// tools/deals and tools/wins compare these lines, and leave some out by how they begin.
std::string belongings(const List<std::string>&) {
    using Web = MyWebRequest;
    cloudSaver player;
    player.preparData();
    std::string told;
    list("player", JsonText::parse(toJson(player), "player").root(), told);
    if (const auto cave = FileDataStorageHelper::LoadData<PlayerData>(PlayerData::saveString))
        for (const auto& held : cave->ItemInStoreList) told += "cave." + std::to_string(held->Id) + " " + std::to_string(held->Num) + "\n";
    const auto info = reply::record<GuildInfoResponse>(replyOf(Web::GetGuildInfo, GuildInfoRequest{.openid = Web::GetOpenId()}));
    const int guild = info ? info->xianmengID : 0;
    // Points, purchases and progress that the server keeps for him: what a new GoodsCall changes there is to be read here, too.
    for (const auto& [name, reply] : std::initializer_list<std::pair<const char*, std::string>>{
             {"essence", replyOf(Web::getCopy)},
             {"May Day", replyOf(Web::get51BOSSINFO)}, {"May Day's shop", replyOf(Web::get51BOSSBuyLimit)},
             {"New Year", replyOf(Web::year2026Operator, int(Year2026::Read), 0)},
             {"season pass", replyOf(Web::passCardOperator, int(PassCardOrder::Read), 0)},
             {"trial", replyOf(Web::shiJianOperator, int(ShiJian::Read), 0, 0, 0, 0, 0)},
             {"trial's points", replyOf(Web::shiJianOperator, int(ShiJian::Points), 0, 0, 0, 0, 0)},
             {"trial's shop", replyOf(Web::shiJianOperator, int(ShiJian::BuyCounts), 0, 0, 0, 0, 0)},
             {"endless tower", replyOf(Web::GetInfiShopInfo)}, {"endless map", replyOf(Web::get_zls_pass_level)},
             {"guild", guild ? std::to_string(info->xianmengExperience) : "none"},
             {"guild's shop", guild ? replyOf(Web::GetGuildShopInfo, guild) : "none"},
             {"guild's quests", guild ? questsOf(guild) : "none"}})
        told += std::string(name) + " " + reply + "\n";
    return told;
}

[[maybe_unused]] const bool known = [] {
    Player::add("doom noted|answered|paid", 1, 1, doom);
    Player::add("upload [noted]", 0, 1, upload);
    Player::add("belongings", 0, 0, belongings);
    return true;
}();

}  // namespace
