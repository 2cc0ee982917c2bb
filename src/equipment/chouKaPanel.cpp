/*
 * Ties the buttons and labels of the draw screen to functions that tell limits, waiting times and
 * stocks. A tap either draws at once, as the free explore and the talisman forges do, or asks for
 * an advert; then the draw waits for onAdvert(), which picks it by the ADType that was sent. Finds
 * and forged pieces appear as tiles in a reveal, digging and vouchers as a burst of light.
 */
#include "core/widgets/ScreenKit.h"
#include "equipment/Draws.h"
#include "state/Counters.h"
#include "state/GameRuning.h"
#include "state/service/Adverts.h"

namespace {

using namespace Draws;

// The screen of the draws: exploring, digging, forging, and vouchers for adverts.
struct chouKaPanel : Component {
    Ref<Button> btnChouKaOne, btnChouKa, btnMoney;     // free explore, ten explores, dig
    Ref<Button> btnFu1, btnFu2, btnADFu1, btnADFu2;    // forges: by talismans, by advert
    Ref<Button> btnADJuan;                             // advert for vouchers
    Ref<Text> txtTime, txtTenLeft, txtMoneyTime, txtFu1, txtFu2, txtADFu1, txtADFu2, txtADCount;
    Ref<Text> txtNextVouchers, imgNoADTimes;           // what the next advert brings; that there is none today
    Ref<RedDot> tanSuoRed1;
    Ref<Burst> coinBurst, voucherBurst;
    FIELDS(btnChouKaOne, btnChouKa, btnMoney, btnFu1, btnFu2, btnADFu1, btnADFu2, btnADJuan, txtTime, txtTenLeft, txtMoneyTime, txtFu1,
           txtFu2, txtADFu1, txtADFu2, txtADCount, txtNextVouchers, imgNoADTimes, tanSuoRed1, coinBurst, voucherBurst)

    static void messages(auto&& on) { on("onAdvert", &chouKaPanel::onAdvert); }

    void made() override {
        bindExploring();
        bindForge(Forge::Green, *btnFu1, *txtFu1, *btnADFu1, *txtADFu1);
        bindForge(Forge::Orange, *btnFu2, *txtFu2, *btnADFu2, *txtADFu2);
        bindVouchers();
    }

    void bindExploring() {
        // Button, waiting time and red dot ask the same function, so they agree on when the free
        // explore is ready.
        btnChouKaOne->pressableIf([] { return secondsToExplore() == 0; }).onTap([] { showFinds(exploreFree()); });
        txtTime->shows([] { return waitText(secondsToExplore()); });
        tanSuoRed1->visibleIf([] { return secondsToExplore() == 0; });
        btnChouKa->onTap([this] {
            // The number in the tip is plain text, while the test asks tenExploresLeft(): a
            // changed limit needs a changed tip.
            if (tenExploresLeft() < 1) return showTips("每日限制200次10连探索");
            askAdvert(ADType::chouka);
            addChouKaNum(game);                        // counts as a draw, whatever becomes of the advert
        });
        txtTenLeft->shows([] { return leftToday(tenExploresLeft()); });
        btnMoney->pressableIf([] { return secondsToDig() == 0; }).onTap([this] { askAdvert(ADType::reward3); });
        txtMoneyTime->shows([] { return waitText(secondsToDig()); });
    }

    // Both forges share this code. The lambdas outlive the call, so they hold `forge` and `green`
    // by value and none of the references.
    void bindForge(Forge forge, Button& byTalisman, Text& talismans, Button& byAdvert, Text& adverts) {
        const bool green = forge == Forge::Green;
        talismans.shows([forge] { return std::to_string(Wallet::owned(talismanOf(forge))); });
        partOf<RedDot>(byTalisman.object(), "helps").visibleIf([forge] { return talismanWaits(forge); });
        adverts.shows([forge] { return leftToday(advertForgesLeft(forge)); });
        byTalisman.onTap([forge, green] {
            // Forges first and takes an empty result to mean too few talismans, so the stock needs
            // no test of its own.
            const List<getZhuangBeiInfo> pieces = forgeByTalismans(forge);
            pieces.empty() ? showTips(green ? "绿色锻造符不足" : "橙色锻造符不足") : showForged(pieces);
        });
        byAdvert.onTap([this, forge, green] {
            if (advertForgesLeft(forge) < 1) return showTips(green ? "每日限制25次看广告初级锻造" : "每日限制25次看广告高级锻造");
            // onAdvert() turns these types back into a forge, so the pairing must be the same
            // there.
            askAdvert(green ? ADType::reward1 : ADType::reward2);
        });
    }

    void bindVouchers() {
        txtADCount->shows([] { return "持有 " + std::to_string(Wallet::owned(kVoucher)); });
        btnADJuan->visibleIf([] { return !vouchersToCome().empty(); }).onTap([this] { askAdvert(ADType::getADJuan); });
        imgNoADTimes->visibleIf([] { return vouchersToCome().empty(); });
        // The place of the first 2 is the number of adverts before the double one: {1, 1, 2} reads
        // as 1 voucher now and 2 more adverts until then. The empty list has to leave first, as
        // coming[0] needs an entry.
        txtNextVouchers->shows([]() -> std::string {
            const List<int> coming = vouchersToCome();
            if (coming.empty()) return "";
            // There is always a double one to come: the day's last advert brings two.
            const std::string now = "本次可得" + std::to_string(coming[0]) + "张";
            return coming[0] > 1 ? now : now + "，再看" + std::to_string(coming.indexOf(2)) + "次后可得双份";
        });
    }

    void askAdvert(ADType type) { ShowAD({type, 0, object()}); }

    // Runs also when the screen was closed meanwhile. Vouchers are paid already: they only get their burst of light.
    void onAdvert(AdvertPaid paid) {
        constexpr int kGold = 5;                       // the quality whose colour the light has
        // The draw is made here, not at the tap, so an advert that is never reported draws
        // nothing. ADType::getADJuan falls to the default.
        switch (paid.type) {
            case ADType::chouka: return showFinds(exploreTen());
            case ADType::reward1: return showForged({forgeByAdvert(Forge::Green)});
            case ADType::reward2: return showForged({forgeByAdvert(Forge::Orange)});
            case ADType::reward3:
                dig();
                return coinBurst->play(kGold, 1, Burst::kAtOnce);
            default: return voucherBurst->play(kGold, 1, Burst::kAtOnce);
        }
    }

    static void showFinds(const List<int>& items) {
        Reveal reveal{.title = "探索所得"};
        for (const int item : items) reveal.tiles.add(tileOfItem(item, 1));
        if (!items.empty()) showReveal(std::move(reveal));
    }

    static void showForged(const List<getZhuangBeiInfo>& pieces) {
        Reveal reveal{.title = "锻造出炉"};
        for (const getZhuangBeiInfo& piece : pieces) reveal.tiles.add(tileOfEquipment(piece.id, piece.quality));
        // Needs no test for an empty list: the talisman tap has dealt with that, and an advert
        // brings one piece.
        showReveal(std::move(reveal));
    }
};

const Registered<chouKaPanel> entry("chouKaPanel");

}  // namespace
