/*
 * Shows the player's guild and lets him sign in, donate, leave and, by his rank, change or
 * dissolve it. The panels share the record own(): the hall's texts and buttons are functions of
 * it, and the answers from the server write to it. The hall opens the other panels, and some first
 * fetch what they need. Signing in and donating go through deals declared outside the screens,
 * while the other requests are tied to the screen that sends them.
 */
#include "config/Guild.h"
#include "core/pure/Packed.h"
#include "core/widgets/UI_CommonItem.h"
#include "engine/object/Tween.h"
#include "guild/GuildScreens.h"
#include "state/service/CloudUpload.h"
#include "state/service/Wallet.h"

// The guild's hall and its panels: donation, notice, settings and log.

namespace guild {
namespace {

// Joins the offer's id and number into the "id:count" form that the reward parser reads. What it
// can't read becomes an empty string, which callers must check for.
std::string rewardOf(const GuildDonateStatusResponse& offer) { return reply::rewards(offer.rewardItemId + ":" + offer.rewardItemNum).value_or(""); }

constexpr char kDonation[] = "1:30000";  // copper

const Deal<> donated("guildDonation", saysYesOrNo, [](const std::string& reply) {
    paidFor<GuildDonateResponse>(kDonation, reply, [](const auto& answer) {
        showTips(answer.message);
        if (const std::string goods = reply::rewards(answer.rewardDetails).value_or(""); !goods.empty()) showGetItem(provideRewards(goods));
        // Comes after the goods are granted, so that the upload can include them.
        autoSaveClound();
        askAgain();
    });
});
const Deal<> signedIn("guildSignIn", saysYesOrNo, [](const std::string& reply) {
    onSuccess<GuildSignInResponse>([](const auto& done) {
        // Set here at once because the sign-in button, its picture, its caption and its red dot
        // all depend on this flag.
        own().canSignIn = 1;           // in spite of its name: he has signed in today
        if (const auto goods = reply::rewards(done.rewardDetails)) showGetItem(*goods);  // only shown: the server keeps these coins
        askAgain();
    })(reply);
});

struct UI_GuildHall : GuildScreen<> {
    Ref<Text> text_guildName, text_guildLv, text_guildExp, text_leaderName, text_introduction, text_signIn;
    Ref<Image> img_flag, img_signIn;
    Ref<Slider> slider_guildExp;
    Ref<Button> btn_logger, btn_member, btn_signIn, btn_notice, btn_donate, btn_editorInfo, btn_more, btn_dissolve, btn_transfer, btn_exit;
    Ref<RedDot> go_applyRedPoint;
    Ref<Object> panel_more;                            // a strip that slides out, with the last three buttons
    FIELDS(text_guildName, text_guildLv, text_guildExp, text_leaderName, text_signIn, img_flag, img_signIn, slider_guildExp, btn_logger,
           btn_member, btn_signIn, btn_notice, btn_donate, btn_editorInfo, btn_more, btn_dissolve, btn_transfer, btn_exit, go_applyRedPoint,
           panel_more, text_introduction)
    Tween btnMoreTween;
    bool toggle_more = false;                          // the strip is out

    void made() override {
        // From here on the widgets get functions rather than values. They read own() anew, so code
        // that changes the record doesn't have to update each widget as well.
        text_guildName->shows([] { return own().GuildName; });
        text_leaderName->shows([] { return own().GuildLeaderName; });
        text_introduction->shows([] { return own().GuildIntroduction.empty() ? std::string("暂无简介") : own().GuildIntroduction; });
        text_guildLv->shows([] { return "等级 " + std::to_string(own().GuildLevel); });
        text_guildExp->shows([] { return std::to_string(exp()) + "/" + std::to_string(expNeeded()); });
        slider_guildExp->shows([] { return float(exp()) / float(expNeeded()); });
        img_flag->shows([] { return flagPicture(own().GuildFlagIndex); });
        img_signIn->shows([] { return own().canSignIn ? "btn_xianmeng_dadian_qiandao_2" : "btn_xianmeng_dadian_qiandao"; });
        text_signIn->shows([] { return own().canSignIn ? "已签到" : "签到"; });
        go_applyRedPoint->visibleIf([] { return own().pendingCount > 0; });

        btn_signIn->pressableIf([] { return !own().canSignIn; }).onTap([this] { OnClickSignIn(); });
        partOf<RedDot>(btn_signIn->object(), "due").visibleIf([] { return !own().canSignIn; });
        btn_donate->onTap([this] { openDonation(); });
        btn_member->onTap([this] { init(openScreen("UI_GuildHall_Member", this), false); });  // false: not to hand over the leadership
        btn_logger->onTap([this] { openScreen("UI_GuildHall_Logger", this); });
        btn_notice->onTap([this] { openScreen("UI_GuildHall_Notice", this); });
        btn_editorInfo->visibleIf(manages).onTap([this] { openScreen("UI_GuildHall_Editor", this); });
        btn_more->onTap([this] { OnClickMore(); });
        btn_transfer->visibleIf(leads).onTap([this] { init(openScreen("UI_GuildHall_Member", this), true); });
        btn_dissolve->visibleIf(leads).onTap([this] { dissolve(); });
        btn_exit->onTap([this] { leave(); });
    }
    void shown() override {
        // A slide still under way would go on moving the strip after it is put back, so it is
        // stopped first. The position and toggle_more must be reset together, or the next tap
        // would move the strip the wrong way.
        btnMoreTween.stop();
        toggle_more = false;
        panel_more->setLocalPosition({});
        askAgain();
    }

    static int expNeeded() {                           // for the next level; at the top level the bar is full
        const auto* row = SD::guildExp_dic.find(own().GuildLevel);
        // Without a row for the level, the experience itself is the goal: 500 shows as 500/500.
        // The minimum of 1 keeps the slider from dividing by zero when there is no experience yet.
        return row ? row->exp : std::max(1, own().GuildExp);
    }
    // Capped for display: 1200 where 1000 are needed shows as 1000/1000, and the slider stays at
    // 1.
    static int exp() { return std::min(own().GuildExp, expNeeded()); }

    void OnClickMore() {
        constexpr float kOut = -360, kSeconds = 0.5f;
        // Taps during the slide are dropped, so the flag is flipped once for each full movement
        // between 0 and -360.
        if (btnMoreTween.running()) return;
        toggle_more = !toggle_more;
        btnMoreTween = moveXTo(*panel_more, toggle_more ? kOut : 0, kSeconds);
    }
    void OnClickSignIn() { signedIn.ask(MyWebRequest::GuildSign(own().GuildID), PendingCall().until(*this)); }
    void openDonation() {
        // The panel is opened from within the answer, so its Init always has an offer to show.
        askToShow(*this, MyWebRequest::GetGuildDonateInfo, onSuccess<GuildDonateStatusResponse>([this](const auto& offer) {
            init(openScreen("UI_GuildHall_Donate", this), offer);
        }));
    }

    static constexpr char kBarred[] = "\n24小时内，你不能创建或加入仙盟";  // what the waiting time in the questions means
    static std::string whatFollows() {                 // what becomes of rewards that he hasn't claimed
        const Waiting& rewards = waiting();
        const std::string quest = rewards.quest ? "事务奖励寄到邮箱" : "", hunt = rewards.hunt ? "围猎奖励入新盟可领" : "";
        // With both kinds waiting, the two phrases follow "未领的", joined by a comma. With one there
        // is no comma, and with none the result is empty, so the question gets no stray line.
        return quest.empty() && hunt.empty() ? "" : "\n未领的" + quest + (quest.empty() || hunt.empty() ? "" : "，") + hunt;
    }
    static void forgetGuild(const std::string& words) { showTips(words), own() = {}; }  // without a guild its screens close
    void dissolve() {
        showConfimPanel("请确认是否解散当前仙盟，解散会进入24小时的冷却期\n仙盟连同等级、阵法即刻消失" + whatFollows() + kBarred, [this] {
            // The record is emptied in the answer and not at the tap, so the guild's screens stay
            // while the request is on its way.
            MyWebRequest::GuildDissolve(*this, own().GuildID, answered(*this, [](const auto&) { forgetGuild("已解散该仙盟"); }));
        });
    }
    void leave() {
        // A member can go straight to the question. For a leader the current number of members
        // decides, so it is asked of the server first: with 2 he must hand over the leadership,
        // while with 1 he is alone and is told that the guild vanishes with him.
        if (!leads()) return confirmLeaving("\n你即刻离开仙盟");
        askToShow(*this, MyWebRequest::GetGuildMemberInfo, onSuccess<GuildMemberInfoResponse>([this](const auto& members) {
            members.data.count() > 1 ? showTips("请先转让盟主之位") : confirmLeaving("\n仙盟即刻消失");
        }));
    }
    void confirmLeaving(const std::string& atOnce) {
        showConfimPanel("请确认是否退出当前仙盟，退出会进入24小时的冷却期" + atOnce + whatFollows() + kBarred, [this] {
            MyWebRequest::GuildMemberExit(*this, own().GuildID, answered(*this, [](const auto& left) { forgetGuild(left.message); }));
        });
    }
};

// Offers one donation, as the hall's request described it. canDonate picks which of the two
// buttons is seen, and giving tracks the request under way, so that a second tap doesn't send
// another.
struct UI_GuildHall_Donate : GuildScreen<> {
    Ref<UI_CommonItem> item;                           // what a donation earns
    Ref<CostButton> btn_Donate;
    Ref<Button> btn_HasDonate;
    Ref<Text> words;
    FIELDS(item, btn_Donate, btn_HasDonate, words)
    static void messages(auto&& on) { on("Init", &UI_GuildHall_Donate::Init); }
    bool canDonate = false;
    PendingCall giving;

    void made() override {
        btn_Donate->costs([] { return Cost(kDonation); }).visibleIf([this] { return canDonate; }).onTap([this] { OnClickDonate(); });
        btn_HasDonate->visibleIf([this] { return !canDonate; }).onTap([] { showTips("今日已捐赠"); });
    }
    void Init(GuildDonateStatusResponse offer) {
        canDonate = offer.canDonate;
        if (!offer.message.empty()) words->set(offer.message);
        // Closing only deactivates the panel, so a call from an earlier opening is forgotten
        // before the new offer is used.
        giving.forget();
        if (const std::string goods = rewardOf(offer); !goods.empty()) {
            // Taking the first entry is enough, since rewardOf builds the list from a single id
            // and number. The check for an empty string must come before it.
            const auto [id, count] = Helper::AnalyzeReward(goods)[0];
            item->InitReward(id, count, false);        // false: not received yet
        }
    }
    void OnClickDonate() {
        if (giving.refuses()) return;
        // Only checks that he can pay. Nothing is taken here: the fee is handed to paidFor when
        // the reply is dealt with.
        if (!Wallet::canPay(Cost(kDonation))) return showTips("铜钱不足");
        const auto close = [this] { object().activate(false); };
        // Both callbacks close the panel: the one for a reply, and the one for when none has come
        // in time.
        donated.ask(MyWebRequest::GuildDonate(own().GuildID), giving.until(*this, [close](const std::string&) { close(); }, close, kDonation));
    }
};

// Notice and settings go to the server in one call. So save() first asks what the server has now, and applies `change` to that:
// what another member has changed meanwhile stays.
struct SettingsPanel : GuildScreen<> {
    void save(std::function<void(GuildData&)> change) {
        MyWebRequest::GetGuildInfo(*this, {.openid = MyWebRequest::GetOpenId()}, answered<GuildInfoResponse>(*this, [this, change](const auto& now) {
            GuildData wanted(now);
            change(wanted);
            send(wanted);
        }));
    }

private:
    void send(const GuildData& wanted) {
        // The request carries all the editable values, even if only one has changed. That is why
        // `wanted` must start as a full record and not just hold the new value.
        const GuildEditorRequest request{wanted.GuildID, wanted.GuildNotice, wanted.GuildIntroduction, wanted.GuildJoinType,
                                         wanted.GuildCondition, wanted.GuildFlagIndex};
        MyWebRequest::GuildEditorInfo(*this, request, answered(*this, [this, wanted](const auto& saved) {
            // Written only in the answer, so the screens don't show a change that is still on its
            // way.
            own() = wanted;
            showTips(saved.message);
            object().activate(false);
        }));
    }
};

// All members read the notice in `words`. The input and the button appear only for those who
// manage the guild.
struct UI_GuildHall_Notice : SettingsPanel {
    Ref<Input> input_notice;
    Ref<Text> words;
    Ref<Button> btn_submit;
    FIELDS(input_notice, words, btn_submit)

    void made() override {
        words->shows([] { return own().GuildNotice.empty() ? std::string("暂无公告") : own().GuildNotice; });
        input_notice->visibleIf(manages);
        btn_submit->visibleIf(manages).onTap([this] { OnClickSubmit(); });
    }
    // Each opening starts from the current notice, so text that was typed but not submitted is
    // dropped.
    void shown() override { input_notice->set(own().GuildNotice); }
    void OnClickSubmit() {
        // The text is copied at the tap, because `change` runs later, when the server's current
        // settings have arrived. What is typed in between doesn't get in.
        save([notice = input_notice->text](GuildData& wanted) { wanted.GuildNotice = notice; });
    }
};

struct UI_GuildHall_Editor : SettingsPanel {
    Ref<GuildForm> form;
    Ref<Button> btn_modifierGuild;
    FIELDS(form, btn_modifierGuild)

    void made() override { btn_modifierGuild->onTap([this] { OnClickModifierGuild(); }); }
    void shown() override { form->show(own()); }
    void OnClickModifierGuild() {
        // Checked before save(), so that a text that fails sends no request at all.
        if (!form->canUseNotice()) return showTips("公告不合规");
        save([this](GuildData& wanted) {
            // In this form input_notice holds the introduction. GuildNotice isn't touched and goes
            // back as the server just gave it.
            wanted.GuildIntroduction = form->input_notice->text;
            wanted.GuildJoinType = form->index_join;
            wanted.GuildCondition = form->drop_condition->chosen;
            wanted.GuildFlagIndex = form->index_flag;
        });
    }
};

struct UI_GuildHall_Logger : GuildScreen<> {
    Ref<Object> root;
    Ref<Text> txtNone;
    FIELDS(root, txtNone)

    static std::string GetContentText(const List<GuildLogData>& entries) {
        std::string lines;
        // Compares addresses, not contents, to find the first entry, so two equal entries still
        // get a line break between them. Entries A and B give "A\nB", and an empty list gives an
        // empty string.
        for (const GuildLogData& entry : entries) lines += (&entry == &entries.front() ? "" : "\n") + GetAction(entry);
        return lines;
    }
    void shown() override {
        // Rows from an earlier opening stay in view while the log is asked for again. The waiting
        // text is only for an empty list.
        if (!root->childCount()) txtNone->set("正在查询……");
        const auto ask = [this](WebAction heard) { MyWebRequest::GetGuildLoggerInfo(*this, own().GuildID, std::move(heard)); };
        askUntilHeard(*this, "log", ask, onSuccess<GuildLoggerResponse>([this](const auto& log) {
            txtNone->set(log.data.empty() ? "暂无日志" : "");
            // One row for each day, with that day's entries as lines of a single text.
            fillList<Object>(*root, "UI_GuildLogItem", mergedByDay(log.data), [](Object& row, const GuildMergedLogData& day) {
                partOf<Text>(row, "text_date").set(GetDateText(day.DateTime));
                // Without an answer, old rows are kept and marked as stale. If there are none, the
                // text says that the server can't be reached.
                partOf<Text>(row, "text_content").set(GetContentText(day.datas));
            });
        }), [this] { root->childCount() ? tellStale(*this, "日志") : txtNone->set(kNoServer); });
    }
};

const Registered<UI_GuildHall> hallEntry("UI_GuildHall");
// This name and the three below are those that the hall passes to openScreen, so they have to be
// changed in both places.
const Registered<UI_GuildHall_Donate> donateEntry("UI_GuildHall_Donate");
const Registered<UI_GuildHall_Notice> noticeEntry("UI_GuildHall_Notice");
const Registered<UI_GuildHall_Editor> editorEntry("UI_GuildHall_Editor");
const Registered<UI_GuildHall_Logger> loggerEntry("UI_GuildHall_Logger");

}  // namespace
}  // namespace guild
