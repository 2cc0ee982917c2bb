#include "cave/helper2.h"
#include "config/Guild.h"
#include "core/pure/Helper.h"
#include "guild/GuildScreens.h"
#include "modes/challenges/CoinShop.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/CaiLiaoCtrl.h"
#include "state/service/CloudUpload.h"
#include "state/service/Wallet.h"

// The guild's main screen with its hall, and the hall's panels.

namespace guild {
namespace {

constexpr char kDonation[] = "1:30000";

// Closes when the player is in no guild any more.
struct GuildScreen : Component {
    void frame() override {
        if (!own().GuildID) object().activate(false);
    }
    void saveSettings(const GuildData& wanted) {
        const GuildEditorRequest request{wanted.GuildID, wanted.GuildNotice, wanted.GuildIntroduction, wanted.GuildJoinType,
                                         wanted.GuildCondition, wanted.GuildFlagIndex};
        MyWebRequest::GuildEditorInfo(*this, request, answered(*this, [this, wanted](const auto& saved) {
            own() = wanted;
            showTips(saved.message);
            object().activate(false);
        }));
    }
};

struct UI_Guild : GuildScreen {
    Ref<Text> text_guildName, text_guildLv, text_guildExp, text_leaderName, text_guildTip;
    Ref<Image> img_flag;
    Ref<Button> btn_signIn, btn_donate, btn_member, btn_logger, btn_notice, btn_editorInfo, btn_transfer, btn_dissolve, btn_exit, btn_shop;
    Ref<Object> go_applyRedPoint, signedStamp;
    FIELDS(text_guildName, text_guildLv, text_guildExp, text_leaderName, text_guildTip, img_flag, btn_signIn, btn_donate, btn_member,
           btn_logger, btn_notice, btn_editorInfo, btn_transfer, btn_dissolve, btn_exit, btn_shop, go_applyRedPoint, signedStamp)
    static void messages(auto&& on) { on("Init", &UI_Guild::Init); }

    void Init(GuildData data) {
        own() = std::move(data);
        object().activate(true);
    }
    void made() override {
        text_guildName->shows([] { return own().GuildName; });
        text_guildLv->shows([] { return "等级 " + std::to_string(own().GuildLevel); });
        text_guildExp->shows(expText);
        text_leaderName->shows([] { return "盟主  " + own().GuildLeaderName; });
        text_guildTip->shows([] { return own().GuildNotice.empty() ? std::string("暂无公告") : own().GuildNotice; });
        btn_signIn->visibleIf([] { return !own().canSignIn; }).onTap([this] { signIn(); });
        btn_donate->onTap([this] { openDonation(); });
        btn_member->onTap([this] { openMembers(false); });
        btn_shop->onTap([this] { openScreen("UI_GuildShop", this); });
        btn_logger->onTap([this] { openScreen("UI_GuildHall_Logger", this); });
        btn_notice->onTap([this] { openScreen("UI_GuildHall_Notice", this); });
        btn_editorInfo->visibleIf(manages).onTap([this] { openScreen("UI_GuildHall_Editor", this); });
        btn_transfer->visibleIf(leads).onTap([this] { openMembers(true); });
        btn_dissolve->visibleIf(leads).onTap([this] {
            showConfimPanel("请确认是否解散当前仙盟，解散会进入24小时的冷却期", [this] {
                MyWebRequest::GuildDissolve(*this, own().GuildID, answered(*this, [](const auto&) { part("已解散该仙盟"); }));
            });
        });
        btn_exit->onTap([this] {
            showConfimPanel("请确认是否退出当前仙盟，退出会进入24小时的冷却期", [this] {
                MyWebRequest::GuildMemberExit(*this, own().GuildID, answered(*this, [](const auto& left) { part(left.message); }));
            });
        });
    }
    void frame() override {
        img_flag->setPicture(flagPicture(own().GuildFlagIndex));
        go_applyRedPoint->activate(own().pendingCount > 0);
        signedStamp->activate(own().canSignIn);
        GuildScreen::frame();
    }

    static bool leads() { return own().playerPosition == kLeader; }
    static void part(const std::string& words) { showTips(words), own() = {}; }
    static std::string expText() {
        const auto* row = SD::guildExp_dic.find(own().GuildLevel);
        return row ? "经验  " + std::to_string(std::min<int>(own().GuildExp, row->exp)) + "/" + std::to_string(row->exp) : "";
    }
    void signIn() {
        MyWebRequest::GuildSign(*this, own().GuildID, answered<GuildSignInResponse>(*this, [](const auto& done) {
            own().canSignIn = 1;
            if (const auto goods = reply::rewards(done.rewardDetails)) showGetItem(*goods);  // the server keeps them
            askAgain();
        }));
    }
    void openDonation() {
        MyWebRequest::GetGuildDonateInfo(*this, own().GuildID, answered<GuildDonateStatusResponse>(*this, [this](const auto& offer) {
            if (Object* screen = openScreen("UI_GuildHall_Donate", this)) screen->send("Init", offer);
        }));
    }
    void openMembers(bool handingOver) {
        if (Object* screen = openScreen("UI_GuildHall_Member", this)) screen->send("Init", handingOver);
    }
};

struct UI_GuildHall_Donate : GuildScreen {
    Ref<Object> item;
    Ref<CostButton> btn_Donate;
    Ref<Button> btn_HasDonate;
    FIELDS(item, btn_Donate, btn_HasDonate)
    static void messages(auto&& on) { on("Init", &UI_GuildHall_Donate::Init); }
    bool canDonate = false;
    PendingCall giving;

    void made() override {
        btn_Donate->costs([] { return Cost(kDonation); }).visibleIf([this] { return canDonate; }).onTap([this] { donate(); });
        btn_HasDonate->visibleIf([this] { return !canDonate; }).onTap([] { showTips("今日已捐赠"); });
    }
    void Init(GuildDonateStatusResponse offer) {
        canDonate = offer.canDonate;
        giving.forget();
        Helper::showItems(reply::rewards(offer.rewardItemId + ":" + offer.rewardItemNum).value_or(""), *item);
    }
    void donate() {
        if (giving) return;
        if (!Wallet::canPay(Cost(kDonation))) return showTips("铜钱不足");
        MyWebRequest::GuildDonate(patientAsker(), own().GuildID, giving.until(*this,
            onSuccess<GuildDonateResponse>([self = Ref<UI_GuildHall_Donate>(this)](const auto& given) {
                const auto goods = reply::rewards(given.rewardDetails);
                if (!goods) return showTips(kBadReply);
                if (!Wallet::pay(Cost(kDonation))) return showTips("铜钱不足");
                for (const auto& [id, count] : Helper::AnalyzeReward(*goods)) CaiLiaoCtrl::addCaiLiao(id, count);
                saveData();
                autoSaveClound();
                if (self) self->object().activate(false);
                showTips(given.message);
                showGetItem(*goods);
                askAgain();
            })));
    }
};

struct UI_GuildHall_Notice : GuildScreen {
    Ref<Input> input_notice;
    Ref<Text> words;
    Ref<Button> btn_submit;
    FIELDS(input_notice, words, btn_submit)

    void made() override {
        words->shows([this] { return input_notice->text; });
        input_notice->visibleIf(manages);
        btn_submit->visibleIf(manages).onTap([this] {
            GuildData wanted = own();
            wanted.GuildNotice = input_notice->text;
            saveSettings(wanted);
        });
    }
    void shown() override { input_notice->set(own().GuildNotice); }
};

struct UI_GuildHall_Editor : GuildScreen {
    Ref<GuildForm> form;
    Ref<Button> btn_modifierGuild;
    FIELDS(form, btn_modifierGuild)

    void made() override {
        btn_modifierGuild->onTap([this] {
            GuildData wanted = own();
            wanted.GuildIntroduction = form->input_notice->text;
            wanted.GuildJoinType = form->tabs_join->chosen();
            wanted.GuildCondition = form->tabs_condition->chosen();
            wanted.GuildFlagIndex = form->flag;
            saveSettings(wanted);
        });
    }
    void shown() override { form->show(own()); }
};

struct UI_GuildHall_Member : GuildScreen {
    Ref<TabBar> tabs;
    Ref<ListView> list, applies;
    FIELDS(tabs, list, applies)
    static void messages(auto&& on) { on("Init", &UI_GuildHall_Member::Init); }
    bool handingOver = false;

    void made() override {
        tabs->markIf(1, [] { return own().pendingCount > 0; });
        tabs->visibleIf([this] { return manages() && !handingOver; });
    }
    void Init(bool toHandOver) {
        handingOver = toHandOver;
        tabs->choose(0);
        refresh();
    }
    void refresh() {
        askAgain([self = Ref<UI_GuildHall_Member>(this)] {
            if (self && own().GuildID) self->askForLists();
        });
    }
    void askForLists() {
        MyWebRequest::GetGuildMemberInfo(*this, own().GuildID, answered<GuildMemberInfoResponse>(*this, [this](const auto& got) {
            list->fill<Object>(got.data, [this](Object& row, const GuildMemberData& one) { showMember(row, one); });
        }));
        if (!manages()) return;
        MyWebRequest::GetGuildAppliesInfo(*this, own().GuildID, answered<GuildAppliesResponse>(*this, [this](const auto& got) {
            applies->fill<Object>(got.data, [this](Object& row, const GuildApplyData& one) { showApplicant(row, one); });
        }));
    }
    WebAction thenRefresh() {
        return answered(*this, [this](const auto& done) {
            showTips(done.message);
            refresh();
            if (handingOver) object().activate(false);
        });
    }
    // A row's button, which asks before it makes its call about that member.
    void offer(Object& row, const char* name, bool allowed, const std::string& question, const auto& call, const std::string& id) {
        nodeBelow(row, name).activate(allowed);
        partOf<Button>(row, name).onTap([this, question, &call, id] {
            showConfimPanel(question, [this, &call, id] { call(*this, own().GuildID, id, thenRefresh()); });
        });
    }
    void showMember(Object& row, const GuildMemberData& one) {
        showMemberLine(row, one);
        const bool below = one.status > own().playerPosition, plain = one.status == kMember;
        offer(row, "btn_SetPosition", below && !handingOver && own().playerPosition == kLeader,
              one.userName + " 当前职位为 " + postName(one.status) + "\n将 " + one.userName + " 的职位设置为 " + postName(plain ? kDeputy : kMember),
              plain ? MyWebRequest::GuildMemberAppoint : MyWebRequest::GuildMemberDemote, one.userID);
        offer(row, "btn_Kick", below && !handingOver, "请确认是否驱逐该成员", MyWebRequest::GuildMemberKick, one.userID);
        offer(row, "btn_transfer", below && handingOver, "请确认是否转让盟主给该成员", MyWebRequest::GuildMemberTransfer, one.userID);
    }
    void showApplicant(Object& row, const GuildApplyData& one) {
        partOf<Text>(row, "text_playerName").set(one.userName);
        partOf<Text>(row, "text_playerJingjie").set(helper2::ConvertRankIdToRankName(one.Level));
        partOf<Button>(row, "btn_no").onTap([this, id = one.userID] { decide(id, "reject"); });
        partOf<Button>(row, "btn_yes").onTap([this, id = one.userID] { decide(id, "agree"); });
    }
    void decide(const std::string& id, const char* action) {
        MyWebRequest::GuildApplyHandle(
            *this, {.openid = MyWebRequest::GetOpenId(), .xianmengID = own().GuildID, .applicantID = id, .action = action}, thenRefresh());
    }
};

struct UI_GuildHall_Logger : GuildScreen {
    Ref<Object> root;
    FIELDS(root)

    static std::string GetAction(const GuildLogData& entry) {
        const int type = int(entry.logType);
        const auto* row = SD::guildLog_dic.find(type);
        if (!row) return "";
        const std::string words = text::replaced(row->LogMessage, "Y", type >= 8 ? "副盟主" : std::to_string(entry.exp));
        return "[" + entry.UploadTime.substr(entry.UploadTime.find(' ') + 1) + "]:<color=" + row->DisplayStyle + ">" +
               text::replaced(words, "X", entry.memberName) + "</color>";  // the name last: it may hold a Y
    }
    void shown() override {
        MyWebRequest::GetGuildLoggerInfo(*this, own().GuildID, answered<GuildLoggerResponse>(*this, [this](const auto& log) {
            fillList<Object>(*root, "UI_GuildLogItem", mergedByDay(log.data), [](Object& row, const GuildMergedLogData& day) {
                std::string lines = std::to_string(day.DateTime.month()) + "月" + std::to_string(day.DateTime.day()) + "日";
                for (const GuildLogData& entry : day.datas) lines += "\n" + GetAction(entry);
                partOf<Text>(row).set(lines);
            });
        }));
    }
};

struct UI_GuildShop : CoinShop {
    void askForOffers(WebAction action) override { MyWebRequest::GetGuildShopInfo(*this, own().GuildID, action); }
    void askToBuy(int offer, int count, WebAction action) override {
        MyWebRequest::BuyGuildShopItem(patientAsker(), own().GuildID, offer, count, action);
    }
    std::string coinName(int tab) const override { return tab ? "仙盟玉令" : "仙盟贡献"; }
};

const Registered<UI_GuildShop> shopEntry("UI_GuildShop");
const Registered<UI_Guild> mainEntry("UI_Guild");
const Registered<UI_GuildHall_Donate> donateEntry("UI_GuildHall_Donate");
const Registered<UI_GuildHall_Notice> noticeEntry("UI_GuildHall_Notice");
const Registered<UI_GuildHall_Editor> editorEntry("UI_GuildHall_Editor");
const Registered<UI_GuildHall_Member> memberEntry("UI_GuildHall_Member");
const Registered<UI_GuildHall_Logger> loggerEntry("UI_GuildHall_Logger");

}  // namespace
}  // namespace guild
