/*
 * Shows the current round of the hunt and owns the data that the map, the formation editor and
 * this screen share through `hunt()`. `Init` stores what the server sent, closes the map and the
 * editor, and picks the panel by the round's status. The map is a child that gets its own "Init"
 * each time it is entered; the editor reports changed slots by an event. Claiming a reward ends in
 * a new question for the phase and so in `Init` again.
 */
#include "core/pure/Packed.h"
#include "core/widgets/UI_CommonItem.h"
#include "engine/object/Tween.h"
#include "guild/HuntScreens.h"

// The hunt's main screen: one panel for each phase of a round.

namespace guild {

// Made on the first call and kept until the program ends. It is handed out by reference, so a
// change made by one screen is seen by the others.
GuildActiveNetData& hunt() {
    static GuildActiveNetData data;
    return data;
}

void UpdateRewardInfo(Object& root, const std::string& rewards) {
    // Rewards that can't be read are treated like none: the list is filled with no items and
    // `AnalyzeReward` isn't called.
    const std::string goods = reply::rewards(rewards).value_or("");
    // The last `false`: not marked as received.
    fillList<UI_CommonItem>(root, "UI_CommonItem", goods.empty() ? List<ItemInfo>() : Helper::AnalyzeReward(goods),
                            [](UI_CommonItem& cell, const ItemInfo& item) { cell.InitReward(item.itemId, item.itemCount, false); });
}

namespace {

struct UI_GuildFormationSimpleItem : Button {
    Ref<Image> img_formationIcon;
    Ref<Object> go_lock, go_price;
    Ref<Text> text_price;
    FIELDS_AFTER(Button, img_formationIcon, go_lock, go_price, text_price)

    void Init(const GuildActiveFormationSlotData& slotData, bool forSale) {  // forSale: a closed slot shows its price, not a lock
        // An open slot shows neither lock nor price. A closed one shows exactly one of them: the
        // price if `forSale`, else the lock.
        const bool unlock = slotData.status == 1;
        img_formationIcon->object().activate(slotData.BuffID > 0);
        if (slotData.BuffID > 0) img_formationIcon->setPicture(formationPicture(slotData.BuffID));
        go_lock->activate(!unlock && !forSale);
        go_price->activate(!unlock && forSale);
        text_price->set(std::to_string(slotData.cost));
        // Only an open slot that holds a formation can be tapped, as there is nothing to tell
        // about the others.
        takesTouches = unlock && slotData.BuffID > 0;
        onTap([id = slotData.BuffID] { ShowForamtion(id); });
    }
};

const Deal<> claimed("huntReward", saysYesOrNo, [](const std::string& reply) {
    // `onSuccess` builds a handler, which is called with the reply at once. Goods are received
    // only when the answer carries data.
    onSuccess<GuildActiveGetRewardResponse>([](const auto& answer) { if (answer.data) receive(answer.data->rewardDetails); })(reply);
});

struct UI_GuildActive : GuildScreen<> {
    // Compared directly with `hunt().status`, so the order matters: `InProgress` is 2, `After` 3
    // and `Reward` 4.
    enum Status { Before = 1, InProgress, After, Reward };  // of the round, as the server numbers it
    static constexpr float kFade = 0.5f;
    static constexpr char kPreview[] = "10111:1,10112:1,10113:1,10114:1";  // the coins that the server keeps

    Ref<Object> main, attack, setting, panel_before, panel_inProgress, panel_after, panel_reward, panel_win, panel_lose;
    Ref<Object> root_previewReward_before, root_formation_before, root_previewReward_inProgress, root_formation_inProgress, root_reward;
    Ref<Text> text_startDetailsTime, text_startSimpleTime, text_startActiveTime, text_formationCoin;
    Ref<UI_GuildActiveStageRankItem> topItem;
    Ref<Button> btn_enterMap, btn_formatSetting, btn_getReward, btn_backMain, btn_totalRankInfo;
    FIELDS(main, attack, setting, panel_before, panel_inProgress, panel_after, panel_reward, panel_win, panel_lose,
           root_previewReward_before, root_formation_before, root_previewReward_inProgress, root_formation_inProgress, root_reward,
           text_startDetailsTime, text_startSimpleTime, text_startActiveTime, text_formationCoin, topItem, btn_enterMap,
           btn_formatSetting, btn_getReward, btn_backMain, btn_totalRankInfo)
    static void messages(auto&& on) {
        on("Init", &UI_GuildActive::Init);
        on("cameBack", &UI_GuildActive::cameBack);
        on("OnFormationSlotDataChangeEvent", &UI_GuildActive::showFormations);
    }
    // Turns further taps on the reward away while a claim is under way; `Init` clears it.
    PendingCall claiming;
    bool comesFromMap = false;         // after a fight: the map opens again

    void made() override {
        // This text and the next are given functions, so they follow later changes of `hunt()` and
        // of the time.
        text_formationCoin->shows([] { return std::to_string(hunt().mengContribution); });
        text_startDetailsTime->shows([] { return huntStartText(dateOf(hunt().startTime), serverDate()); });
        // "Init" makes the map drop its old points and ask for the fates anew at every entry.
        btn_enterMap->onTap([this] { turn(*main, *attack), attack->send("Init"); });
        btn_backMain->onTap([this] { turn(*attack, *main); });
        btn_formatSetting->onTap([this] { manages() ? fadeIn(*setting, kFade) : showTips("盟主和副盟主可布置阵法"); });
        btn_totalRankInfo->onTap([this] { OnClickTotalRankInfo(*this); });
        btn_getReward->onTap([this] { OnClickGetReward(); });
    }
    void Init(GuildActiveNetData activeNetData) {
        // Must come first: the panels, the slots and the choice of phase below all read `hunt()`.
        hunt() = std::move(activeNetData);
        waiting().hear(hunt());
        claiming.forget();
        attack->activate(false);
        setting->activate(false);
        fadeIn(*main, kFade);
        showFormations();
        // A status of `Reward` without a pending reward falls through to `HandleBefore`, as does a
        // status not named here.
        if (hunt().status == InProgress) HandleInProgress();
        else if (hunt().status == After) showPhase(*panel_after);
        else if (hunt().status == Reward && hunt().pendingReward) HandleReward(*hunt().pendingReward);
        else HandleBefore();
        // Cleared last, because `HandleInProgress` reads it. If it stayed set, each later `Init`
        // during a round would open the map by itself.
        comesFromMap = false;
    }
    void cameBack() { comesFromMap = true, openAgain(*this, "btn_active"); }  // the hunt's button on the guild's main screen

    // A time that can't be read counts as the present, so the texts built from it still have a
    // date.
    static DateTime dateOf(const std::string& time) { return reply::date(time).value_or(serverDate()); }
    static std::string hourOf(const std::string& time) {  // "10:00"
        return DatetimeHelper::sec_to_hms(dateOf(time).ms / 1000).substr(0, 5);
    }
    static void turn(Object& from, Object& to) {
        // `from` is switched off only when its fade has ended, so the two overlap for a moment. It
        // is captured by reference and must outlast the fade.
        fadeTo(from, 0, kFade).then([&from] { from.activate(false); });
        fadeIn(to, kFade);
    }
    void showPhase(Object& panel) {
        // All four are switched off, whichever was on, so that just one phase is visible after a
        // change.
        for (const Ref<Object>& other : {panel_before, panel_inProgress, panel_after, panel_reward}) other->activate(false);
        fadeIn(panel, kFade);
    }
    void showFormations() {
        // Prices are offered only before the hunt and only to those who may arrange formations;
        // during it, closed slots show locks.
        showSlots(*root_formation_before, manages());
        showSlots(*root_formation_inProgress, false);
    }

    void HandleBefore() {
        showPhase(*panel_before);
        text_startSimpleTime->set(GetDateText(dateOf(hunt().startTime)));
        UpdateRewardInfo(*root_previewReward_before, kPreview);
    }
    void HandleInProgress() {
        showPhase(*panel_inProgress);
        text_startActiveTime->set(hourOf(hunt().startTime) + "~" + hourOf(hunt().endTime));
        UpdateRewardInfo(*root_previewReward_inProgress, kPreview);
        // Goes through the button, so returning from a fight takes the same path as a tap: the
        // panels change and the map gets its "Init".
        if (comesFromMap) btn_enterMap->tap();
    }
    void HandleReward(const GuildActiveMyFateRewardData& reward) {
        showPhase(*panel_reward);
        // Rank 1 is the only win; any other value, 0 included, shows the other panel.
        panel_win->activate(reward.rank == 1);
        panel_lose->activate(reward.rank != 1);
        UpdateRewardInfo(*root_reward, reward.rewards);
        // Without the rank: the panels just shown tell it.
        topItem->Init({.fateID = reward.fateID, .fateName = reward.rewardTypeName, .fateBossImgID = reward.fateBossImgID});
    }

    // The next round may be on already, so the phase is asked for again. While no answer comes the reward stays, and a
    // tap on it makes the game try sooner.
    void OnClickGetReward() {
        // Nothing is sent while a claim is under way or when there is no reward, so
        // `pendingReward` can be read below.
        if (claiming.refuses() || !hunt().pendingReward) return;
        claimed.ask(MyWebRequest::GuildActiveGetReward(hunt().pendingReward->roundID), claiming.until(*this, [this](const std::string&) {
            const auto ask = [this](WebAction heard) { MyWebRequest::GetActiveStartStatus(*this, own().GuildID, std::move(heard)); };
            askUntilHeard(*this, "phase", ask, onData<GuildActiveNetData>([this](const auto& now) { Init(now); }));
        }));
    }
};

const Registered<UI_GuildFormationSimpleItem> slotEntry("UI_GuildFormationSimpleItem");
const Registered<UI_GuildActive> screenEntry("UI_GuildActive");

}  // namespace

// Offers a closed slot for sale only if the one before it is open. With open, open, closed, closed
// the third shows its price and the fourth a lock. The first slot has none before it, so it can be
// for sale when closed. This relies on the cells being filled in order.
void showSlots(Object& root, bool forSale) {
    bool preUnlock = true;             // the slot before it is open
    fillList<UI_GuildFormationSimpleItem>(root, "UI_GuildFormationSimpleItem", hunt().buffSummary, [&](auto& cell, const auto& slot) {
        cell.Init(slot, forSale && preUnlock);
        preUnlock = slot.status == 1;
    });
}

}  // namespace guild
