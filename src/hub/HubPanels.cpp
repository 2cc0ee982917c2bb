/*
 * Binds the small panels of the home screen to the state of the game. In made() the panels tie
 * their taps, and texts or button states that change are handed over as functions instead of fixed
 * values. The advert panel turns on one value, `type`, which its buttons and texts read. A redeem
 * code goes out from redeem(); `redeemed` pays out the answer, while the panel's own callbacks
 * only free the button and close the panel.
 */
#include "hub/HubPanels.h"
#include "config/Skills.h"
#include "core/AudioManager.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "equipment/Draws.h"
#include "online/web/Account.h"
#include "online/web/Asking.h"
#include "online/web/MyWebRequest.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/Saves.h"
#include "state/service/Accrual.h"
#include "state/service/Adverts.h"
#include "state/service/CloudUpload.h"
#include "state/service/Rewards.h"
#include "state/service/StageRules.h"

const Registered<getTiLiUI> staminaPanel("getTiLiUI");
const Registered<DuiHuanMaPanel> codePanel("DuiHuanMaPanel");
const Registered<TuJianPanel> codexPanel("TuJianPanel");
const Registered<CbllbPanel> giftPanel("CbllbPanel");
const Registered<helperRule> helpButton("helperRule");

// ---- Stamina ---------------------------------------------------------------------------------------------------------

void getTiLiUI::made() {
    btnA->onTap([this] { object().activate(false); });
    constexpr int kTili = 5, kMoney = 2000;            // what an advert pays; ShowType tells it
    // Stamina never waits; any other type goes by the seconds until the next dig. The button and
    // txtWait share this function, so the button can be pressed just when the wait is 0.
    const auto wait = [this] { return type == Stamina ? 0 : Draws::secondsToDig(); };
    btnB->pressableIf([wait] { return wait() == 0; });
    btnB->onTap([this] { ShowAD({type == Stamina ? ADType::getTili : ADType::getMoney, type == Stamina ? kTili : kMoney, object()}); });
    txtWait->shows([wait] { return Draws::waitText(wait()); });
    txtRefill->shows([this] { return type == Stamina ? "体力每" + DatetimeHelper::HumanizeTimeString(getTiliCD(game) / 1000) + "自行恢复1点，至20点为止\n此时可走“长路”，它不耗体力" : ""; });
}
void getTiLiUI::shown() { AudioManager::PlayUISound("OpenUI"); }

void getTiLiUI::ShowType(int type) {
    // The wait, the advert's kind and amount and the refill line read this when they are asked, so
    // nothing has to be bound anew here.
    this->type = type;
    if (type != Stamina && type != Copper) return;     // the words stay
    txtTitle->set(type == Stamina ? "获得体力" : "获得铜钱");
    txtInfo->set(type == Stamina ? "体力 +5" : "看广告获得2000铜币");
}

// ---- Redeem codes ------------------------------------------------------------------------------------------------------

static const Deal<> redeemed("redeemCode", isAnswer<readDuiHuanMa>, [](const std::string& reply) {
    const Answer answer = readDuiHuanMa(reply);
    if (answer.kind == Answer::Kind::Refused) return showTips(answer.text);
    if (answer.kind != Answer::Kind::Goods) return;
    // The player is shown what provideRewards() reports, not the text of the answer.
    const std::string came = provideRewards(answer.text);
    Log::debug("兑换码奖励：" + came);
    showTips("兑换码领取成功");
    showGetItem(came);
    autoSaveClound();
});

void DuiHuanMaPanel::made() {
    btnDuiHuanMaOk->onTap([this] { redeem(); });
    btnCloseDuiHuanMa->onTap([this] { object().activate(false); });
}
void DuiHuanMaPanel::shown() {
    btnDuiHuanMaOk->pressable = true;
    txtInputDuiHuanMa->set("");
}

void DuiHuanMaPanel::redeem() {
    const std::string code(text::trimmed(txtInputDuiHuanMa->text));
    if (code.empty()) return showTips("请输入兑换码");
    // Locked until one of the two callbacks below runs, so that a second tap can't send the code
    // again. A blank code has returned before this and leaves the button free.
    btnDuiHuanMaOk->pressable = false;
    redeemed.ask(MyWebRequest::PostDuiHuanMa(code), PendingCall().until(*this, [this](const std::string& reply) {
        btnDuiHuanMaOk->pressable = true;
        // A refused code leaves the panel open, with the input still there to be corrected.
        if (readDuiHuanMa(reply).kind != Answer::Kind::Refused) object().activate(false);
    }, [this] { btnDuiHuanMaOk->pressable = true; }));
}

// ---- Fused treasures ----------------------------------------------------------------------------------------------------

// The first stage whose battles offer the fusion into this treasure; 0: all do.
static int firstStageOfForm(int skill) {
    for (const auto& [id, perk] : SD::entries_Dic)
        if (perk.addSkill == skill) return firstStageOf(perk);
    return 0;
}

void TuJianPanel::made() {
    btnCloseTuJian->onTap([this] { object().activate(false); });
    for (const auto& [id, skill] : SD::skillInfo_Dic) {
        if (skill.ishecheng != 1) continue;
        Object* cell = Templates::make("tuJianCell");
        cell->findBelow("icon")->need<Image>().setPicture(skill.icon);
        // Both values are copied into the function, as it outlives this turn of the loop. With
        // first = 12, the name carries “第12关起” while curStageID is 11 or less, and stands alone
        // from 12 on.
        cell->findBelow("name")->need<Text>().shows([name = skill.name, first = firstStageOfForm(id)] {
            return game.curStageID < first ? name + " 第" + std::to_string(first) + "关起" : name;
        });
        cell->findBelow("desc")->need<Text>().set(skill.desc);
        cell->moveTo(content.get(), Object::Keep::Local);
    }
}

// ---- Gift ------------------------------------------------------------------------------------------------------------------

void CbllbPanel::made() {
    constexpr int kVouchers = 5;
    btnClose->onTap([this] { object().activate(false); });
    btnGet->onTap([this] {
        // The 5 in this text is written out, so it has to change along with kVouchers.
        showTips("获得广告券*5");
        addPerDayDoData(game, DayCounter::HomeGifts, 1);
        addItem(kVoucher, kVouchers, true);
        object().activate(false);
    });
}

// ---- Help --------------------------------------------------------------------------------------------------------------------

void helperRule::made() {
    Object* tips = object().findBelow("tips");
    // The box must exist, as the tap needs it; a btnclose inside it is optional, since a second
    // tap on the button hides the box as well.
    if (!tips) throw Failure("a help button without its box");
    object().need<Button>().onTap([tips = Ref<Object>(tips)] { tips->activate(!tips->active()); });
    if (Object* close = tips->find("btnclose")) close->need<Button>().onTap([tips = Ref<Object>(tips)] { tips->activate(false); });
}
