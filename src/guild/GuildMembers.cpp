/*
 * Shows the guild's members and, on a panel of its own, those who want to join, and sends the
 * decisions about them to the server. The same screen serves two purposes, chosen by the flag
 * given to Init: managing members, or picking the one who becomes leader. Each decision takes
 * thenRefresh as its answer, which closes the post panel and reads the lists again, so rows are
 * never edited in place. Which buttons show depends on own(), read live, and on the member's
 * record, copied when the list was filled.
 */
#include "cave/helper2.h"
#include "engine/base/Log.h"
#include "guild/GuildScreens.h"
#include "online/web/Ranks.h"

// The hall's list of members, and the applications. After every change both are read anew.

namespace guild {
namespace {

struct UI_GuildHall_Member : GuildScreen<> {
    Ref<ListView> root_member, root_apply;
    Ref<Button> btn_openApply, btn_setUp, btn_setDown;
    Ref<Object> panel_apply, panel_setPosition;
    Ref<Text> text_setPostionDesc, text_setDesc, text_memberNum;
    Ref<RedDot> go_applyRedPoint;
    FIELDS(root_member, root_apply, btn_openApply, btn_setUp, btn_setDown, panel_apply, panel_setPosition, text_setPostionDesc,
           text_setDesc, text_memberNum, go_applyRedPoint)
    static void messages(auto&& on) { on("Init", &UI_GuildHall_Member::Init); }
    bool handingOver = false;                          // the leader chooses his successor
    // Set by OnClickSetPosition before the panel opens; btn_setUp and btn_setDown read it at the
    // tap.
    std::string currentPlayerID;                       // whose post panel_setPosition changes

    void made() override {
        go_applyRedPoint->visibleIf([] { return own().pendingCount > 0; });
        // The panel must be shown before refresh runs, because askLists asks for applicants only
        // while it is.
        btn_openApply->visibleIf([this] { return manages() && !handingOver; }).onTap([this] { panel_apply->activate(true), refresh(); });
        btn_setUp->onTap([this] { MyWebRequest::GuildMemberAppoint(*this, own().GuildID, currentPlayerID, thenRefresh()); });
        btn_setDown->onTap([this] { MyWebRequest::GuildMemberDemote(*this, own().GuildID, currentPlayerID, thenRefresh()); });
    }
    // panel_apply is hidden before refresh, so an opening asks for the members alone. The unknown
    // count is written after ShowAllMembers, which sets that text itself.
    void Init(bool toHandOver) {
        handingOver = toHandOver;
        object().need<Window>().title = handingOver ? "转让盟主" : "仙盟成员";
        panel_apply->activate(false);
        panel_setPosition->activate(false);
        ShowAllMembers({});
        text_memberNum->set("成员 " + std::string(kUnknown) + "/5");  // in place of 0
        refresh();
    }

    void refresh() { askAgain(), askLists(); }         // askAgain: for his own post and the red dot
    void askLists() {
        const auto askMembers = [this](WebAction heard) { MyWebRequest::GetGuildMemberInfo(*this, own().GuildID, std::move(heard)); };
        askList(*this, *root_member, "成员名册", "", askMembers, onSuccess<GuildMemberInfoResponse>([this](const auto& got) { ShowAllMembers(got.data); }));
        if (!panel_apply->shown()) return;
        const auto askApplicants = [this](WebAction heard) { MyWebRequest::GetGuildAppliesInfo(*this, own().GuildID, std::move(heard)); };
        askUntilHeard(*this, "applicants", askApplicants, onSuccess<GuildAppliesResponse>([this](const auto& got) {
            root_apply->fill<Object>(got.data, [this](Object& row, const GuildApplyData& one) { showApplicant(row, one); });
        }));
    }
    // The two outcomes differ on purpose. A success needs refresh, which also renews own(). After
    // a refusal onSuccess calls askAgain itself, so askLists is enough and own() isn't asked for
    // twice.
    WebAction thenRefresh() {
        return answered(*this, [this](const auto& done) {
            showTips(done.message);
            panel_setPosition->activate(false);
            refresh();
            // The handover is done, so the screen has no further use. refresh has run before, so
            // the player's new post is already asked for.
            if (handingOver) object().activate(false);
        }, [this] { panel_setPosition->activate(false), askLists(); });  // the member may have left the guild
    }

    void ShowAllMembers(const List<GuildMemberData>& members) {
        text_memberNum->set("成员 " + std::to_string(members.count()) + "/5");  // the server lets no more than five in
        root_member->fill<UI_GuildMemberItem>(members, [this](UI_GuildMemberItem& row, const GuildMemberData& one) {
            // Members are known by rankMark of their id, so the player's own id is converted
            // before the comparison. His own row gets no buttons, and while handing over the other
            // rows offer only the transfer.
            const bool another = one.userID != rankMark(MyWebRequest::GetOpenId()), managing = another && !handingOver;
            row.Init(one);
            row.btn_SetPosition->visibleIf([managing] { return managing && leads(); }).onTap([this, one] { OnClickSetPosition(one); });
            // A lower number is a higher post, and only those strictly below the player can be
            // removed: a deputy sees the button on plain members, but not on the leader or another
            // deputy.
            row.btn_Kick->visibleIf([managing, one] { return managing && one.status > own().playerPosition; }).onTap([this, one] { OnClickKick(one); });
            row.btn_transfer->visibleIf([this, another] { return another && handingOver; }).onTap([this, one] { OnClickTransfer(one); });
        });
    }
    void OnClickSetPosition(const GuildMemberData& member) {
        currentPlayerID = member.userID;
        panel_setPosition->activate(true);
        text_setPostionDesc->set(member.userName + " 当前职位为 " + GetMemberPosition(member.status));
        text_setDesc->set("将 " + member.userName + " 的职位设置为");
        // Exactly one of the two buttons shows: a plain member can only be raised, a deputy only
        // lowered.
        btn_setUp->object().activate(member.status == kMember);
        btn_setDown->object().activate(member.status != kMember);
    }
    void OnClickKick(const GuildMemberData& member) {
        // The id is copied, since the list may have been filled anew before the player confirms.
        showConfimPanel("请确认是否驱逐该成员：" + member.userName, [this, playerId = member.userID] {
            Log::debug("驱逐:" + playerId);
            MyWebRequest::GuildMemberKick(*this, own().GuildID, playerId, thenRefresh());
        });
    }
    void OnClickTransfer(const GuildMemberData& member) {
        showConfimPanel("请确认是否转让盟主给该成员：" + member.userName,
                        [this, playerId = member.userID] { MyWebRequest::GuildMemberTransfer(*this, own().GuildID, playerId, thenRefresh()); });
    }

    void showApplicant(Object& row, const GuildApplyData& one) {
        partOf<Text>(row, "text_playerName").set(one.userName);
        partOf<Text>(row, "text_playerJingjie").set(helper2::ConvertRankIdToRankName(one.Level));
        // Each row carries its own applicant's id, so a tap doesn't depend on the row's place in
        // the list.
        partOf<Button>(row, "btn_no").onTap([this, id = one.userID] { decide(id, "reject"); });
        partOf<Button>(row, "btn_yes").onTap([this, id = one.userID] { decide(id, "agree"); });
    }
    // Leaves panel_apply open, so the refresh that follows a success also reads the applicants
    // again and several can be decided in a row.
    void decide(const std::string& id, const char* action) {
        MyWebRequest::GuildApplyHandle(
            *this, {.openid = MyWebRequest::GetOpenId(), .xianmengID = own().GuildID, .applicantID = id, .action = action}, thenRefresh());
    }
};

const Registered<UI_GuildHall_Member> entry("UI_GuildHall_Member");

}  // namespace
}  // namespace guild
