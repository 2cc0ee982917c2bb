/*
 * Lists the owned weapons by kind and lets the player act on the chosen one. `chosen` drives the
 * buttons, the question and the details. After a change, showAllShenBin reads the bag anew and
 * finds the choice again, since a copy may have turned into fragments or the reverse. A reset
 * takes a detour: the button starts an advert, and onADEnd does the work once that reports back.
 * An opener sends the kind before the copy to select, because the search covers the current tab
 * alone.
 */
#include "battle/hero/shenBinCtrl.h"
#include "config/Skills.h"
#include "core/widgets/WearButton.h"
#include "state/service/Adverts.h"
#include "weapons/WeaponView.h"

using namespace weapons;
using std::to_string;

namespace {

// The bag of divine weapons: wear, raise, sell fragments, reset.
class beiBaoPanel : public Component {
public:
    Ref<TabBar> tabs;                                  // tab n shows kind n
    Ref<ListView> list;
    Ref<Image> detail;
    Ref<Button> btnA, btnB, btnSell, btnJiangJI, btnSellOk, btnJiangJiOK, btnHelper;  // A wears or takes off, B raises, JiangJI resets
    Ref<Object> confirm;                               // asks before a sale or a reset
    Ref<Text> txtQuestion;
    Ref<AmountPicker> amount;
    FIELDS(tabs, list, detail, btnA, btnB, btnSell, btnJiangJI, btnSellOk, btnJiangJiOK, btnHelper, confirm, txtQuestion, amount)
    static void messages(auto&& on) {
        on("openedBy", &beiBaoPanel::setRoot);
        on("setShowType", &beiBaoPanel::setShowType);
        on("setSelect", &beiBaoPanel::setSelect);
        on("refreshFromUpgrade", &beiBaoPanel::showAllShenBin);
        on("onAdvert", &beiBaoPanel::onADEnd);
    }

    void made() override {
        bindSense(object());
        tabs->onChosen([this](int) { refresh(); });
        detail->visibleIf([this] { return list->count() > 0; });
        btnSell->visibleIf([this] { return !chosen.copy; }).onTap([this] { askToSell(); });
        // The test for a copy comes first, since isRaised needs one.
        btnJiangJI->visibleIf([this] { return bool(chosen.copy); }).pressableIf([this] { return chosen.copy && isRaised(*chosen.copy); }).onTap([this] { ask(false); });
        btnA->onTap([this] { wearOrTakeOff(); });
        btnB->onTap([this] { upgrade(); });
        // The dot leaves the list once its entry is chosen and moves to the button that does what
        // is advised: this one to wear, the next to raise.
        partOf<RedDot>(btnA->object(), "helps").visibleIf([this] { return isSame(chosen, helpful) && !mayRaise; });
        partOf<RedDot>(btnB->object(), "helps").visibleIf([this] { return isSame(chosen, helpful) && mayRaise; });
        amount->upTo([this] { return chosen.num; });
        txtQuestion->shows([this] { return chosen.copy ? wordsOfReset() : wordsOfSale(); });
        btnSellOk->onTap([this] { sellFragments(); });
        btnJiangJiOK->onTap([this] {
            if (!chosen.copy) return showTips("该神兵无法降级");
            // Passes the onlyid and not the copy, as the answer comes later and the choice may
            // have changed by then.
            ShowAD({.type = ADType::resetShenBin, .val = chosen.copy->onlyid, .asker = object()});
        });
    }
    void shown() override { refresh(); }
    void hidden() override {
        // Otherwise the question would still be open when the bag is shown again.
        confirm->activate(false);
        if (root) root->send("refresh");
    }

    void setRoot(Ref<Object> opener) { root = opener; }
    void setShowType(int type) { tabs->choose(type); }
    void setSelect(int onlyid) { choose([&](const Entry& entry) { return entry.copy && entry.copy->onlyid == onlyid; }); }

private:
    // Fragments have no copy, so two entries of them match by item, whatever their number. That
    // keeps the choice on them after a partial sale.
    static bool isSame(const Entry& a, const Entry& b) { return a.itemid == b.itemid && a.copy == b.copy; }

    // Picks the first entry that fits; with none, the list is left as it is and the answer is
    // false.
    bool choose(auto fits) {
        const auto found = std::ranges::find_if(entries, fits);
        if (found != entries.end()) list->choose(int(found - entries.begin()));
        return found != entries.end();
    }

    void refresh() {
        // Forgets the old choice first, so that showAllShenBin doesn't bring it back on another
        // tab.
        chosen = {};
        list->rewind();
        showAllShenBin();
        choose([this](const Entry& entry) { return isSame(entry, helpful); });
    }

    // The choice stays with its copy, or goes to the fragments that the copy became.
    void showAllShenBin() {
        // Kept aside, because selecting a cell overwrites `chosen`.
        const Entry before = chosen;
        // Must run before the bag is read. A copy that `upgrade` made of fragments and that was
        // never raised goes back to them here when the upgrade screen closes.
        foldBack();
        entries = bag(tabs->chosen());
        list->whenEmpty = (tabs->chosen() == ALL ? "" : "尚无" + nameOfKind(tabs->chosen()) + "，") + "可在探索内寻找神兵";
        helpful = nextHelp();
        // nextHelp offers something to raise when there is nothing to wear, so this tells which
        // advice `helpful` is.
        mayRaise = nextToWear().itemid == 0;
        const auto show = [this](shengBinRander& cell, const Entry& entry) {
            cell.init(entry);
            partOf<RedDot>(cell.object(), "helps").visibleIf([this, entry] { return isSame(entry, helpful) && !isSame(entry, chosen); });
        };
        list->fill<shengBinRander>(entries, show, [this](const Entry& entry) { onSelectShenBin(entry); });
        // Looks for the same copy first. If it is gone, or fragments were chosen, the search goes
        // on by item among the fragments.
        if (!choose([&](const Entry& entry) { return before.copy && entry.copy == before.copy; }))
            choose([&](const Entry& entry) { return !entry.copy && entry.itemid == before.itemid; });
    }

    void onSelectShenBin(const Entry& entry) {
        chosen = entry;
        showWorn(*btnA, isWorn());
        detail->object().need<WeaponDetails>().show(entry);
    }
    bool isWorn() const { return chosen.copy && chosen.copy->index > 0; }

    // Fragments become a new copy of level 1, also when the player wears one of that weapon.
    void upgrade() {
        // Read before bind fills chosen.copy, after which fragments could no longer be told from a
        // copy.
        const Shared<shengbinLV> worn = chosen.copy ? nullptr : shenBinCtrl::getEquipSameShenBin(chosen.itemid);
        chosen.copy = bind(chosen);
        openUpgrade(*chosen.copy, *this);
        if (worn) showTips("这是另一件，佩着的那件有" + to_string(worn->lv) + "级");
    }

    void wearOrTakeOff() {
        // Taken before `wear`, which may put the new copy in the place of this one.
        const Shared<shengbinLV> same = shenBinCtrl::getEquipSameShenBin(chosen.itemid);
        std::string news;
        if (isWorn()) {
            const int before = countWorn();
            takeOff(*chosen.copy);
            // Taking off a weapon that brings slots can drop others too. From 5 worn to 3, less
            // the one he took off, leaves 1 to report.
            if (const int more = before - countWorn() - 1; more > 0) news = "栏位随之减少，另有" + to_string(more) + "件神兵一同卸下";
        } else if (const std::string refusal = wear(chosen); !refusal.empty()) {
            if (refusal == kLacksSense) shakeScale(btnHelper->object(), 0.3f, 0.3f);  // it tells how to gain sense
            return showTips(refusal);
        } else {
            // Fragments became a new copy in `wear`, so it is looked up by item; the choice then
            // follows it in the refreshed bag.
            chosen.copy = shenBinCtrl::getEquipSameShenBin(chosen.itemid);
            if (same && same->lv > chosen.copy->lv) news = "换下的那件有" + to_string(same->lv) + "级，可再换回";
        }
        if (!news.empty()) showTips(news);
        showAllShenBin();
    }

    // Widened before the multiplication: 50000 fragments at 50000 each pass the range of an int.
    int64_t price() const { return int64_t(rowOf(chosen.itemid).sell) * amount->value(); }
    std::string wordsOfSale() const {
        const int item = chosen.itemid, count = amount->value();
        // Losing the weapon altogether is the graver loss, so it is tested first and hides the
        // other warning.
        const char* loss = wouldSellOut(item, count) ? "\n售出后，便不再拥有此神兵" : temperingWants(item, count) ? "\n淬炼你的这件神兵，还要用到它们" : "";
        return "出售此碎片可得灵石 " + to_string(price()) + "\n确定出售此神兵碎片吗？" + loss;
    }
    // Reads through chosen.copy, so it may be called for a copy only; txtQuestion checks that.
    std::string wordsOfReset() const { return "确定将该神兵降级？\n降级将重置神兵，并返还神兵碎片\n" + wordsOf(refundOf(*chosen.copy)); }
    static std::string wordsOf(const Refund& refund) { return "碎片 +" + to_string(refund.fragments) + " 灵石 +" + to_string(refund.stones); }

    void ask(bool selling) {
        amount->object().activate(selling);
        btnSellOk->object().activate(selling);
        btnJiangJiOK->object().activate(!selling);
        confirm->activate(true);
    }
    void askToSell() {
        // Proposes all fragments; the picker lets him lower the number.
        amount->set(chosen.num);
        ask(true);
    }

    void sellFragments() {
        // Worked out before the sale, as the refresh afterwards may change the choice and the
        // amount. A refusal leaves the question open.
        const std::string paid = to_string(price());
        if (const std::string refusal = sell(chosen.itemid, amount->value()); !refusal.empty()) return showTips(refusal);
        showTips("获得灵石 " + paid);
        confirm->activate(false);
        showAllShenBin();
    }

    // For the copy that was asked for, whatever is chosen by now.
    void onADEnd(AdvertPaid paid) {
        // Found again by its onlyid; it may have gone while the advert ran.
        const Shared<shengbinLV> copy = shenBinCtrl::getShenBin(paid.val);
        if (!copy) return showTips("该神兵无法降级");
        showTips(wordsOf(reset(*copy)));
        confirm->activate(false);
        showAllShenBin();
    }

    List<Entry> entries;
    Entry chosen, helpful;                             // helpful: has a red dot; once it is chosen, its button has it
    bool mayRaise = false;                             // the dot tells to raise it, not to wear it
    Ref<Object> root;
};
const Registered<beiBaoPanel> entry("beiBaoPanel");

}  // namespace
