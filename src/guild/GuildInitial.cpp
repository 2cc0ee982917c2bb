/*
 * Offers a player without a guild two pages, a list of guilds to apply to and a form to found one,
 * and takes him to the guild's main screen once the server says that he is in one. Choosing a tab
 * starts its page through Init, which asks for recommendations or resets the form. Both pages end
 * in EnterGuild, which asks the server for the guild anew instead of relying on the reply to the
 * application or the founding. It can therefore follow a refusal too: without a guild id it leaves
 * the panel as it is.
 */
#include "engine/base/Log.h"
#include "guild/GuildScreens.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Wallet.h"
#include <cmath>

// For a player without a guild: joining one, or founding his own.

namespace guild {
namespace {

// Opens the guild's main screen, and closes the screen that this panel is part of.
void EnterGuild(Component& panel) {
    const auto ask = [&panel](WebAction heard) { MyWebRequest::GetGuildInfo(panel, {.openid = MyWebRequest::GetOpenId()}, std::move(heard)); };
    ::askToShow(panel, ask, onSuccess<GuildInfoResponse>([&panel](const auto& info) {
        if (!info.xianmengID) return;
        panel.object().needAbove<Window>().close();
        init(openScreen("UI_Guild"), GuildData(info));
    }));
}

struct UI_GuildInfoItem : Component {
    Ref<Image> img_flag;
    Ref<Text> text_guildName, text_guildLv, text_condition, text_joinType, text_guildMemberNum;
    FIELDS(img_flag, text_guildName, text_guildLv, text_condition, text_joinType, text_guildMemberNum)

    void Init(const GuildBaseData& data) {
        img_flag->setPicture(flagPicture(data.flagID));
        text_guildName->set(data.name);
        text_guildLv->set(std::to_string(data.level) + "级");
        // levelRequire counts tiers here, the unit that OnClickApplyJoin compares with, not player
        // levels.
        text_condition->set(tierText(data.levelRequire));
        text_joinType->set(GetChangeJoinText(data.joinMethod));
        text_guildMemberNum->set(std::to_string(data.memberCount) + "/5 ");  // the server lets no more than five in
    }
};

struct UI_GuildJoin : Component {
    Ref<ListView> root;
    Ref<Input> input_search;
    Ref<Button> btn_find, btn_fresh, btn_checkPersons, btn_applyJoin;  // checkPersons: shows the members
    Ref<UI_GuildInfoItem> panle_guildInfo;             // the chosen guild at length
    Ref<Image> panel_about;                            // shown while no guild is chosen
    Ref<Text> text_notice, text_freshCD;
    float freshCD = 5;                                 // s between two recommendations
    FIELDS(root, input_search, btn_find, btn_fresh, btn_checkPersons, btn_applyJoin, panle_guildInfo, text_notice, text_freshCD,
           panel_about, freshCD)
    List<GuildBaseData> baseDatas;                     // the recommended ones
    GuildBaseData current;                             // the chosen one
    List<int> applied;                                 // guilds that the player has applied to since the last recommendations
    double freshTime = -1;                             // real time from which the next recommendations may be asked for
    bool isRefreshing = false;                         // the player has asked for new ones: a tip tells when they come
    PendingCall applying;

    void made() override {
        btn_find->pressableIf([this] { return !input_search->text.empty(); }).onTap([this] { OnClickFindGuild(); });
        btn_fresh->onTap([this] { OnClickFresh(); });
        btn_checkPersons->onTap([this] { OnClickCheckPersons(); });
        btn_applyJoin->pressableIf([this] { return !applying; }).onTap([this] { OnClickApplyJoin(); });
        panel_about->visibleIf([this] { return !panle_guildInfo->object().shown(); });
        text_freshCD->shows([this] { return InCd() ? secondsLeft() + "s" : ""; });
        input_search->changed.listen(*this, "emptied", [this](const std::string& typed) {
            if (typed.empty()) showRecommended();
        });
    }
    // Runs whenever the tab is chosen. Within the cooldown it returns early, so switching tabs
    // asks nothing and keeps the list and the chosen guild. forget stands before that check
    // because it is due on every opening.
    void Init() {
        applying.forget();
        if (InCd()) return;
        ShowAllGuilds({}, "仙盟名录尚未送到");
        const auto ask = [this](WebAction heard) { MyWebRequest::GetAllGuildInfo(*this, game.lv, std::move(heard)); };
        askUntilHeard(*this, "guilds", ask, onSuccess<GuildInfosResponse>([this](const auto& found) {
            baseDatas = found.data;
            // The new records bring hasApplied from the server, so the notes kept here start
            // afresh.
            applied.clear();
            // The wait starts with a successful answer, not with the tap, so a failed question may
            // be repeated at once. With freshCD at 5, an answer at 100 s blocks the next question
            // until 105 s.
            freshTime = Time::real() + freshCD;
            showRecommended();
            if (std::exchange(isRefreshing, false)) showTips("刷新成功");
        }));
    }

    bool InCd() const { return freshTime >= Time::real(); }
    // Rounds to the nearest second: 1.6 s left reads as 2, and 0.3 s as 0 although InCd still
    // holds.
    std::string secondsLeft() const { return std::to_string(std::lrint(freshTime - Time::real())); }
    // Init would return without a word during the cooldown, so the check comes first here.
    // Otherwise isRefreshing would stay set, and a later opening of the tab would show the tip for
    // a refresh.
    void OnClickFresh() {
        if (InCd()) return showTips("刷新冷却:" + secondsLeft() + "秒");
        isRefreshing = true;
        Init();
    }
    // The finds go to the list only. baseDatas stays untouched, so emptying the search box brings
    // the recommendations back without a new question.
    void OnClickFindGuild() {
        const auto ask = [this](WebAction heard) { MyWebRequest::GuildFindByName(*this, input_search->text, std::move(heard)); };
        ::askToShow(*this, ask, onSuccess<GuildInfosResponse>([this](const auto& found) {
            ShowAllGuilds(found.data, "搜索失败，请确认仙盟名称");
        }));
    }
    void showRecommended() { ShowAllGuilds(baseDatas, "暂无可加入仙盟"); }
    // Fills the one list for recommendations and finds alike. The details are hidden first, since
    // the chosen guild may not be among the new rows; panel_about then appears by its own rule in
    // made. current keeps the old guild until a row is tapped.
    void ShowAllGuilds(const List<GuildBaseData>& found, const char* whenNone) {
        panle_guildInfo->object().activate(false);
        root->whenEmpty = whenNone;
        root->rewind();
        root->fill<UI_GuildInfoItem>(found, std::mem_fn(&UI_GuildInfoItem::Init), [this](const GuildBaseData& one) { OnClickOpenGuildInfo(one); });
    }
    void OnClickOpenGuildInfo(const GuildBaseData& data) {
        current = data;
        panle_guildInfo->object().activate(true);
        panle_guildInfo->Init(data);
        text_notice->set(data.introduction);
        // hasApplied is as old as the list, and applied adds what was sent since. The label and
        // surface are only looks: whether the button takes a tap depends on applying, see made.
        const bool waits = data.hasApplied || applied.contains(data.id);
        btn_applyJoin->label = waits ? "已申请" : "申请加入";
        btn_applyJoin->surface = waits ? "paper" : "gold";
    }
    void OnClickCheckPersons() {
        const auto ask = [this, guild = current.id](WebAction heard) { MyWebRequest::GetGuildMemberInfo(*this, guild, std::move(heard)); };
        ::askToShow(*this, ask, onSuccess<GuildMemberInfoResponse>([this](const auto& members) {
            Log::debug("当前查看的公会id:" + std::to_string(current.id));
            if (Object* screen = openScreen("guildVisit", this))
                partOf<ListView>(*screen, "root_member").fill<UI_GuildMemberItem>(members.data, std::mem_fn(&UI_GuildMemberItem::Init));
        }));
    }
    void OnClickApplyJoin() {
        // Levels 1 to 10 give tier 0, 11 to 20 tier 1. At level 30 the result is 29 / 10 = 2, so a
        // guild that asks for tier 3 is out of reach until level 31.
        const int tier = (game.lv - 1) / 10;           // see tierText
        if (tier < current.levelRequire) return showTips("境界不足");
        const GuildJoinRequest request{.openid = MyWebRequest::GetOpenId(), .userName = MyWebRequest::nickname(),
                                       .xianmengID = std::to_string(current.id), .level = std::to_string(game.lv)};
        const auto enter = [this] { EnterGuild(*this); };  // also after a refusal: he may have been admitted meanwhile
        // The id is copied because the player may have chosen another guild by the time the answer
        // comes, and applied must note the one that was asked.
        MyWebRequest::GuildJoin(*this, request, applying.orTell(*this, onSuccess<GuildJoinResponse>([this, enter, guild = current.id](const auto& joined) {
            panle_guildInfo->object().activate(false);
            showTips(joined.message);
            joined.xianmengName.empty() ? applied.add(guild) : enter();  // without a name the application still waits
        }, enter)));
    }
};

constexpr char kFoundingFee[] = "6:200";  // endless tiles

const Deal<> founded("guildFounding", saysYesOrNo, [](const std::string& reply) {
    paidFor(kFoundingFee, reply, [](const auto& made) { showTips(made.message); });
});

struct UI_GuildCreate : Component {
    Ref<GuildForm> form;
    Ref<CostButton> btn_createGuild;
    FIELDS(form, btn_createGuild)
    PendingCall founding;

    void made() override { btn_createGuild->costs([] { return Cost(kFoundingFee); }).onTap([this] { OnClickCreateGuild(); }); }
    void Init() {
        founding.forget();
        GuildData blank;
        // show overwrites the realm from the record it gets, so the choice has to be copied into
        // the blank one first.
        blank.GuildCondition = form->drop_condition->chosen;  // the realm chosen last stays
        form->show(blank);
    }
    // Nothing is sent until all checks pass. An empty name needs its own check, because canUseName
    // only looks for forbidden signs and finds none in it. The button, the test, the deal and the
    // refund share kFoundingFee, so they stay equal if the amount changes.
    void OnClickCreateGuild() {
        const std::string name = form->input_guildName->text;
        if (founding.refuses()) return;
        if (!Wallet::canPay(Cost(kFoundingFee))) return showTips("无尽瓦片数量不足");
        if (name.empty()) return showTips("名称不能为空");
        if (!form->canUseName()) return showTips("名称不合规");
        // This call gives the realm that applicants need as ten times its number, the call for the settings as the number.
        const GuildCreateRequest request{
            .flagId = std::to_string(form->index_flag), .introduction = form->input_notice->text,
            .joinMethod = std::to_string(form->index_join), .level = std::to_string(game.lv),
            .levelRequire = std::to_string(form->drop_condition->chosen * 10), .name = name, .openid = MyWebRequest::GetOpenId()};
        // Gets the raw reply and reads it again only to see whether the founding succeeded; the
        // message is shown by the handler of founded.
        const auto enter = [this](const std::string& text) {
            if (const auto made = reply::record<BaseResponse>(text); made && made->success()) EnterGuild(*this);
        };
        founded.ask(MyWebRequest::GuildCreate(request), founding.until(*this, enter, [this] { EnterGuild(*this); }, kFoundingFee));
    }
};

struct UI_GuildInitial : Component {
    Ref<TabBar> tabs;
    Ref<UI_GuildJoin> join;
    Ref<UI_GuildCreate> create;
    FIELDS(tabs, join, create)
    static void messages(auto&& on) { on("Init", &UI_GuildInitial::Init); }

    void made() override { tabs->onChosen([this](int tab) { tab ? create->Init() : join->Init(); }); }
    void Init() {
        // Emptied before a page begins: while own() has no GuildID, a refusal on these pages
        // doesn't make onSuccess call askAgain.
        own() = {};
        tabs->choose(tabs->chosen());                  // begins the open page anew
    }
};

const Registered<UI_GuildInitial> initialEntry("UI_GuildInitial");
const Registered<UI_GuildJoin> joinEntry("UI_GuildJoin");
const Registered<UI_GuildCreate> createEntry("UI_GuildCreate");
const Registered<UI_GuildInfoItem> rowEntry("UI_GuildInfoItem");

}  // namespace
}  // namespace guild
