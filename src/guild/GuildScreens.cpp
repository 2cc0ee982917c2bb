/*
 * Holds the single copy of the player's guild and of its waiting rewards, and renews both from the
 * server. Screens read these through own() and waiting(), so a renewal reaches them without being
 * passed along. The rest is what several screens share: granting goods, the form for founding and
 * editing, and the line for a member.
 */
#include "guild/GuildScreens.h"
#include "cave/helper2.h"
#include "core/pure/Packed.h"
#include "core/widgets/UI_CommonItem.h"
#include "engine/object/Tween.h"
#include "modes/copy/CopyMapRules.h"
#include "state/Saves.h"
#include "state/service/Rewards.h"
#include <ranges>

namespace guild {

static const Registered<GuildForm> formEntry("GuildForm");
static const Registered<UI_GuildMemberItem> memberEntry("UI_GuildMemberItem");

// Built at the first call, so it can be used whatever the order in which the files' static objects
// are set up. Callers change the data through the reference.
GuildData& own() {
    static GuildData data;
    return data;
}

// A missing or refused reply is passed over in silence: own() keeps its old value and then doesn't
// run. After a success then finds the new data in place.
void askAgain(std::function<void()> then) {
    MyWebRequest::GetGuildInfo(patientAsker(), {.openid = MyWebRequest::GetOpenId()}, [then](const std::string& text) {
        const auto info = reply::record<GuildInfoResponse>(text);
        if (!info || !info->success()) return;
        const Object* screen = Object::findInScene("Canvas/uiPre/UI_Guild");
        // Must come before the assignment, because it compares the old GuildID with the new one.
        if (own().GuildID && !info->xianmengID && screen && screen->shown()) showTips("你已不在该仙盟中");
        own() = GuildData(*info);
        if (then) then();
    });
}

void Waiting::hear(const GuildAllQuestData& board) {
    // Worked out from the whole board each time, so the mark goes once the last finished quest is
    // claimed; an empty board gives false.
    quest = std::ranges::any_of(board.missionList, [](const GuildQuestData& one) { return one.isUnlocked && !one.isClaimed; });
}

Waiting& waiting() {
    static Waiting rewards;
    return rewards;
}

void askWhatWaits() {
    // The id for both questions comes from own(), so they wait until it is renewed. Each answer
    // sets only its own flag, and they may come in either order.
    askAgain([] {
        if (!own().GuildID) return;
        MyWebRequest::GetGuildQuestInfo(patientAsker(), own().GuildID, onData<GuildAllQuestData>([](const auto& board) { waiting().hear(board); }));
        MyWebRequest::GetActiveStartStatus(patientAsker(), own().GuildID, onData<GuildActiveNetData>([](const auto& round) { waiting().hear(round); }));
    });
}

DateTime serverDate() { return DatetimeHelper::GetDateTime(DatetimeHelper::GetUtcMilliseconds()); }

void fadeIn(Object& panel, float seconds) {
    panel.activate(true);
    panel.getOrAdd<Group>().alpha = 0;
    fadeTo(panel, 1, seconds);
}

void receive(const std::string& goods) {
    constexpr int kFirstCoin = 10111, kLastCoin = 10114;
    const auto sound = reply::rewards(goods);
    // Nothing is granted or saved when the text can't be read.
    if (!sound) return showTips(kBadReply);
    List<ItemInfo> came;
    for (const ItemInfo& one : Helper::AnalyzeReward(*sound)) {
        // Both ends count: item 10113 is only listed for showing, while item 6 goes through
        // addFound, and what that returns is shown.
        const bool isCoin = one.itemId >= kFirstCoin && one.itemId <= kLastCoin;  // kept by the server
        for (const ItemInfo& found : isCoin ? List<ItemInfo>{one} : addFound({one})) came.add(found);
    }
    saveData();
    if (!showPaidLater(came)) showGetItem(Helper::packed(came));  // a battle's result that is still open shows them itself
}

// A button that tells the rules, which stand in its template.
struct GuildHelp : Button {
    std::string words;
    FIELDS_AFTER(Button, words)

    void made() override {
        onTap([this] {
            if (Object* screen = openScreen("guildHelp", this)) partOf<Text>(*screen, "words").set(words);
        });
    }
};
static const Registered<GuildHelp> helpEntry("GuildHelp");

// ---- The form

// Cuts off what was typed beyond the limit; true when there was some.
static bool cut(Input& input, int longest) {
    // With a limit of 5, six characters give true and the first five stay.
    const bool over = text::length(input.text) > longest;
    input.set(text::cut(input.text, 0, longest));
    return over;
}

void GuildForm::made() {
    constexpr int kLongestName = 5, kLongestIntroduction = 40, kHighestTier = 7;  // the server refuses more
    input_guildName->changed.listen(*this, "limit", [this](const std::string&) {
        // Cut first, so that canUseName judges what remains. The tip for the length wins:
        // "ab<cdef" becomes "ab<cd" and is called too long, and only the next change names the
        // forbidden sign.
        const bool over = cut(*input_guildName, kLongestName);
        text_nameTip->set(GetNameWarnTip(over ? 0 : 1));  // too long, or forbidden signs
        text_nameTip->object().activate(over || !canUseName());
    });
    input_notice->changed.listen(*this, "limit", [this](const std::string&) { text_noticeTip->object().activate(cut(*input_notice, kLongestIntroduction)); });
    // Added in order from 0, so an option's place is its tier; founding relies on this when it
    // sends the chosen place times ten.
    for (int tier = 0; tier <= kHighestTier; ++tier) drop_condition->options.add(tierText(tier));
    // There are just two ways of joining, so both arrows do the same: 0 becomes 1, and 1 becomes
    // 0.
    for (const Ref<Button>& arrow : {btn_changeJoin_left, btn_changeJoin_right}) arrow->onTap([this] { index_join = !index_join; });
    text_changeJoin->shows([this] { return GetChangeJoinText(index_join); });
    btn_changeIcon->onTap([this] { panel_changeIcon->activate(true); });
    fillList<UI_CommonItem>(*root_Img, "UI_CommonItem", std::views::iota(1, kFlags + 1), [this](UI_CommonItem& cell, int flag) {
        cell.InitFlag(flag, [this](int picked) { UpdateSelectIcon(picked); });
    });
}

void GuildForm::show(const GuildData& data) {
    drop_condition->set(data.GuildCondition);
    index_join = data.GuildJoinType != 0;
    input_guildName->set(data.GuildName);
    // The name can be typed only while founding; a guild that exists keeps its name.
    input_guildName->editable = !data.GuildID;
    input_notice->set(data.GuildIntroduction);
    // Hidden after the texts are set, so that a tip raised by setting them doesn't stay.
    for (Object* part : {&text_nameTip->object(), &text_noticeTip->object(), panel_changeIcon.get()}) part->activate(false);
    // Flags count from 1, so a record without one, with 0, starts with the first.
    UpdateSelectIcon(std::max(1, data.GuildFlagIndex));
}

// Keeps the number, both pictures and the highlight in step, so change the flag through here and
// not by index_flag alone. Every cell is told the number, the one chosen before included.
void GuildForm::UpdateSelectIcon(int flag) {
    index_flag = flag;
    img_guildIcon->setPicture(flagPicture(flag));
    currentImg->setPicture(flagPicture(flag));
    root_Img->eachChild([flag](Object& cell) { cell.need<UI_CommonItem>().ItemHighlight(flag); });
}

void UI_GuildMemberItem::Init(const GuildMemberData& data) {
    // The clamp keeps the picture's name within the known posts even if the server sends another
    // number.
    img_post->setPicture("guild_post_" + std::to_string(std::clamp(data.status, kLeader, kMember)));
    text_playerPosition->set(GetMemberPosition(data.status));
    text_playerName->set(data.userName);
    text_playerJingjie->set(helper2::ConvertRankIdToRankName(data.Level));
    text_playerStatus->set(GetMemberStatus(data.lastTime, serverDate()));
}

}  // namespace guild
