#include "guild/GuildScreens.h"
#include "hub/HubFeatures.h"
#include "modes/challenges/CoinShop.h"
#include "state/service/CloudUpload.h"

// The guild's main screen, and its shop.

namespace guild {
namespace {

// The start of the notice; the hall shows all of it.
std::string noticeInBrief() {
    constexpr int kFitting = 72;                       // characters
    const std::string& notice = own().GuildNotice;
    return notice.empty() ? "暂无公告" : text::length(notice) > kFitting ? text::cut(notice, 0, kFitting) + "……" : notice;
}

// The player can still sign in today, or applications wait.
bool hallWaits() { return !own().canSignIn || own().pendingCount > 0; }

const HomeMarks marks{{"btn_guild", [] { return own().GuildID && (hallWaits() || waiting().quest || waiting().hunt); },
                       [](Component&) { askWhatWaits(); }}};

struct UI_Guild : GuildScreen<> {
    Ref<Button> btn_quest, btn_hall, btn_active, btn_shop;  // active: the hunt
    Ref<Text> text_guildName, text_guildLv, text_guildTip;
    Ref<Image> img_flag;
    Ref<RedDot> hallMark, questMark, huntMark;
    FIELDS(btn_quest, btn_hall, btn_active, btn_shop, text_guildName, text_guildLv, text_guildTip, img_flag, hallMark, questMark, huntMark)
    static void messages(auto&& on) { on("Init", &UI_Guild::Init); }

    void made() override {
        text_guildName->shows([] { return own().GuildName; });
        text_guildLv->shows([] { return "等级 " + std::to_string(own().GuildLevel); });
        text_guildTip->shows(noticeInBrief);
        img_flag->shows([] { return flagPicture(own().GuildFlagIndex); });
        hallMark->visibleIf(hallWaits);
        questMark->visibleIf([] { return waiting().quest; });
        huntMark->visibleIf([] { return waiting().hunt; });
        btn_quest->onTap([this] { OnClickQuest(); });
        btn_hall->onTap([this] { openScreen("UI_GuildHall", this); });
        btn_active->onTap([this] { OnClickActive(); });
        btn_shop->onTap([this] { OnClickShop(); });
    }
    void shown() override { askWhatWaits(); }
    void Init(GuildData data) {
        own() = std::move(data);
    }
    void OnClickQuest() {
        askToShow(*this, MyWebRequest::GetGuildQuestInfo, onData<GuildAllQuestData>([this](const auto& board) {
            init(openScreen("UI_GuildQuest", this), board);
        }));
    }
    void OnClickActive() {
        askToShow(*this, MyWebRequest::GetActiveStartStatus, onData<GuildActiveNetData>([this](const auto& hunt) {
            init(openScreen("UI_GuildActive", this), hunt);
        }));
    }
    void OnClickShop() {                               // the shop opens only when the server answers, and then asks for its offers itself
        askToShow(*this, MyWebRequest::GetGuildShopInfo, onSuccess([this](const auto&) { openScreen("UI_GuildShop", this); }));
    }
};

constexpr int kMerit = 10113;                          // item: the coin of the shop's first tab; the next item is that of the second

struct UI_GuildShop : GuildScreen<CoinShop> {
    void askForOffers(WebAction action) override { MyWebRequest::GetGuildShopInfo(*this, own().GuildID, action); }
    GoodsRequest askToBuy(int offer, int count) const override { return MyWebRequest::BuyGuildShopItem(own().GuildID, offer, count); }
    void bought(bool done) override { done ? autoSaveClound() : askAgain(); }  // refused: he may be in the guild no more
    int firstCoin() const override { return kMerit; }
};

const Registered<UI_Guild> mainEntry("UI_Guild");
const Registered<UI_GuildShop> shopEntry("UI_GuildShop");

}  // namespace
}  // namespace guild
