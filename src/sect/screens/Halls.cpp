/*
 * Each hall turns taps into calls on the sect's rules and shows what these return. A donation is
 * checked first and booked second, with an advert in between for one of the two kinds. A promotion
 * is a single call whose empty answer means success. The council hall sets its texts in shown(),
 * so a promotion runs that again, while the donation hall binds its texts to functions that read
 * the state. The rows of the post list reach the hall by a message sent upward, and leaving and
 * resigning share one confirmation that closes the hall.
 */
#include "config/C.h"
#include "core/pure/Texts.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Figure.h"
#include "sect/SectRules.h"
#include "sect/techniques/Techniques.h"
#include "state/GameRuning.h"
#include "state/Sect.h"
#include "state/service/Adverts.h"

// The donation hall, the council hall and the refining room.

using sect::Donation;
using std::to_string;

namespace {

// Copper is donated within the tap; the other kind takes two steps, as the donation waits for the
// message that the advert was paid.
struct JuanZengUI : Component {
    Ref<CostButton> btn1;
    Ref<Button> btn2;
    Ref<Text> txtTimes1, txtTime2, hint;
    FIELDS(btn1, btn2, txtTimes1, txtTime2, hint)
    static void messages(auto&& on) { on("onAdvert", &JuanZengUI::ADJuanZengEnd); }

    void made() override {
        hint->shows([] { return sect::hasHigherPost() ? "贡献可换功法，声望可晋职位" : "贡献可换功法"; });
        txtTimes1->shows([] { return timesLeft(Donation::Copper); });
        txtTime2->shows([] { return timesLeft(Donation::Advert); });
        // allows() stands first, so a refused tap shows its reason and never reaches donate().
        btn1->costs([] { return Cost(Currency::Copper, sect::kDonatedCopper); }).onTap([] { if (allows(Donation::Copper)) donate(Donation::Copper); });
        // The tap only asks for the advert and hands over this object; the donation itself is
        // booked in ADJuanZengEnd(). Checking before the advert keeps the player from watching one
        // when the rules refuse the donation.
        btn2->onTap([this] { if (allows(Donation::Advert)) ShowAD({ADType::ADZongMengJuanZeng, 0, object()}); });
    }

    void ADJuanZengEnd(const AdvertPaid&) { donate(Donation::Advert); }

    // Counts what is left, not what was given: after two of five donations it ends in 3/5.
    static std::string timesLeft(Donation kind) { return "捐献次数  " + to_string(sect::donationsLeft(kind)) + "/5"; }  // sect::kDonationsADay

    void frame() override {                            // only looks grey: a press still tells why not
        btn1->surface = sect::donationsLeft(Donation::Copper) > 0 ? "gold" : "grey";
        btn2->surface = sect::donationsLeft(Donation::Advert) > 0 ? "jade" : "grey";
    }

    // Besides answering, it shows the refusal as a tip, so it belongs in tap handlers and not in
    // frame().
    static bool allows(Donation kind) {
        const std::string refusal = sect::whyNotDonate(kind);
        if (!refusal.empty()) showTips(refusal);
        return refusal.empty();
    }

    // Expects that allows() has passed for this kind, as it reports success without a check of its
    // own.
    static void donate(Donation kind) {
        sect::donate(kind);
        showTips("捐献成功 贡献+" + to_string(sect::worthOf(kind)));
    }
};

// A post above the player's; only the next one can be asked for. Template: ZhiWeiRander.
struct zhiweiRander : Component {
    Ref<Button> btnButton;
    Ref<Text> txtZhiWeiName, txtCost, txtRoom;
    FIELDS(btnButton, txtZhiWeiName, txtCost, txtRoom)

    void Init(int zw) {
        // With post 2 held, the row of post 3 gets the request title, the price and the button;
        // the row of post 4 shows just its name and its training room.
        const bool next = zw == sect::post() + 1;
        txtZhiWeiName->set(next ? "申请为 【" + sect::postName(zw) + "】" : sect::postName(zw));
        const int cost = C::getNeedShengWang(zw);
        const std::string price = "消耗声望 " + to_string(cost);
        // Reputation equal to the cost is enough: at a cost of 500, 499 turns the price red and
        // 500 leaves it plain. The button stays in both cases, and sect::promote() gives the
        // refusal.
        txtCost->set(!next ? "" : getShenWanng(game, sect::own()) < cost ? Helper::getColorName(price, "#FF0000") : price);
        // Training rooms and their speeds count from 1, posts from 0.
        txtRoom->set(C::getLianGongFang(zw + 1) + "练功，每秒熟练度 +" + to_string(C::getLianGongFangSpeed(zw + 1)));
        btnButton->object().activate(next);
        // The message carries no post, and sect::promote() takes none either. This works because
        // the button is active on the next post's row alone.
        btnButton->onTap([this] { object().sendUp("shenQingZhiWei"); });
    }
};

struct CouncilHall : Component {
    Ref<Figure> master;
    Ref<Text> txtCurZhiWei, txtShengWang2;
    Ref<ListView> listZhiWeiContent;
    Ref<Object> zhiweiInfo, noPosts;
    Ref<Button> btnLeaveZong, btnResign, btnOtherZong;
    FIELDS(master, txtCurZhiWei, txtShengWang2, listZhiWeiContent, zhiweiInfo, noPosts, btnLeaveZong, btnResign, btnOtherZong)
    static void messages(auto&& on) { on("shenQingZhiWei", &CouncilHall::shenQingZhiWei); }

    void made() override {
        btnOtherZong->onTap([] { openScreen("joinZMPanel"); });
        btnLeaveZong->onTap([this] {
            // Worked out at the tap, so the question names the chore, bounty and speed as they
            // stand then.
            const std::string ends = whatEnds();
            askToLeave(ends.empty() ? "确定离开宗门吗？" : "离开宗门后，" + ends, sect::leave);
        });
        btnResign->visibleIf([] { return sect::post() > 0; }).onTap([this] {
            // What earlier promotions cost comes back and what is unspent is lost. With 120
            // unspent the question names the 120; with 0 that clause is dropped.
            const int unspent = getShenWanng(game, sect::own());
            const std::string lost = unspent > 0 ? "，尚未使用的" + to_string(unspent) + "全部作废" : "";
            askToLeave("辞去职位并离开宗门：本宗声望将为历次晋升所耗的" + to_string(sect::reputationAfterResigning()) + lost + "；" + whatEnds(),
                       sect::resign);
        });
    }

    void shown() override {
        master->figure = "master_" + to_string(std::max(sect::own(), 1));  // only scripts open it without a sect
        zhiweiInfo->activate(sect::own() != kImmortals);
        noPosts->activate(sect::own() == kImmortals);
        txtCurZhiWei->set("当前职位 " + sect::postName(sect::post()));
        txtShengWang2->set(to_string(getShenWanng(game, sect::own())));
        List<int> above;
        // Starts one above the present post, so the first row is the one that can be asked for. At
        // the top post the list is empty.
        for (int post = sect::post() + 1; post <= sect::kTopPost; ++post) above.add(post);
        listZhiWeiContent->fill<zhiweiRander>(above, [](zhiweiRander& row, int post) { row.Init(post); });
    }

    void shenQingZhiWei() {
        // The call both checks and promotes. A refusal leaves the hall as it was.
        if (const std::string refusal = sect::promote(); !refusal.empty()) return showTips(refusal);
        // Read after the promotion, so this is the new post. Rooms count one higher than posts,
        // hence the old post's room has the number of the new post: rising from 0 to 1 compares
        // the speeds of rooms 1 and 2.
        const int post = sect::post();
        shown();
        showReveal({.title = "晋升成功", .picture = "btn_zongmen_yishiting", .caption = sect::postName(post),
                    .numbers = {{"练功速度", C::getLianGongFangSpeed(post), C::getLianGongFangSpeed(post + 1)}}});
    }

    // What ends, or is settled, as the player leaves; empty: nothing. Whoever has a post always practises more slowly afterwards.
    static std::string whatEnds() {
        std::string all;
        const auto add = [&all](const std::string& one) { all += (all.empty() ? "" : "，") + one; };
        if (sect::runningChore()) add(sect::choreWaits() ? "已完成的内务即刻结算" : "当前宗门内务将被中断");
        if (sect::bountyWaits()) add("已完成而未领赏的悬赏将作废");
        // Room 1 belongs to post 0, the speed that is left after leaving. The clause is added only
        // if that is slower than now.
        const int now = techniques::trainingSpeed(), after = C::getLianGongFangSpeed(1);
        if (now > after) add("练功每秒熟练度由" + to_string(now) + "降为" + to_string(after));
        return all;
    }

    void askToLeave(std::string question, std::string (*leave)()) {
        // The answer comes later, so the hall is held by a Ref and tested before it is closed. An
        // empty result of leave() means there is nothing to tell.
        showConfimPanel(std::move(question), [hall = Ref<Object>(object()), leave] {
            if (const std::string gains = leave(); !gains.empty()) showTips(gains);
            if (hall) hall->activate(false);
        });
    }
};

// Leads to the natal treasure's screens.
struct zongmenLianQi : Component {
    Ref<Button> btnHeCheng, btnAllSuiPian;
    FIELDS(btnHeCheng, btnAllSuiPian)

    void made() override {
        btnHeCheng->onTap([this] { openScreen("benMingHechengPanel", this); });
        btnAllSuiPian->onTap([this] { openScreen("suiPianPanel", this); });
    }
};

const Registered<JuanZengUI> donationEntry("JuanZengUI");
const Registered<zhiweiRander> postEntry("zhiweiRander");
const Registered<CouncilHall> councilEntry("CouncilHall");
const Registered<zongmenLianQi> refiningEntry("zongmenLianQi");

}  // namespace
