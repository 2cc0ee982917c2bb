/*
 * Shows the day's bounties, lets the player pick a resident for one of them, and pays the reward
 * as she is sent. Picking a bounty sets curOffer and clears the resident; picking a resident
 * redraws the details with the tier, the amounts and the time that hold for her. On confirmation
 * the reward is handed out, her departure is written down and the board becomes her work target.
 * That target is what lets her in to read the notice, after which she takes a path to the edge of
 * the map.
 */
#include "cave/helper2.h"
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/screens/CavePanel.h"
#include "cave/trade/Bounties.h"
#include "config/C.h"
#include "core/pure/ArrayHelper.h"
#include "core/pure/Global.h"
#include "sect/disciples/Life.h"
#include "state/service/CaiLiaoCtrl.h"

using std::to_string;

namespace {

// Residents who can be sent, but nobody on trial; the highest level first. Who is away is listed, too: her head tells how long.
List<Ref<script_npc>> fitFor(const OfferDongFu& offer) {
    List<Ref<script_npc>> fit;
    // The type is tested first, so the disciple record is read for cultivators only.
    for (const auto& npc : model().NpcTempList)
        if (npc->npcAttribute->NpcType == cave::kCultivator && npc->disciple()->lv >= offer.RequireNpcRank && !npc->disciple()->isInspectCard) fit.add(npc);
    // The key is negated to turn an ascending sort round: levels 12 and 30 become -12 and -30, and
    // 30 comes first.
    ArrayHelper::OrderBy(fit, [](const auto& npc) { return -npc->disciple()->lv; });
    return fit;
}

// The bounty board. A bounty pays as the resident sets out; she is then away for its time.
class offerFunc : public BuildingFunc {
    // Points into the bounty table; null until a bounty is picked in the list. RefreshOfferInfo()
    // reads it without a test, so it must be set before that call.
    const OfferDongFu* curOffer = nullptr;
    Ref<script_npc> curSelectNpc;                      // who would be sent

    std::string StateInfoText() const override { return "在这查看今天的悬赏"; }
    // The board takes no workers but who has just been sent out, and comes to read the notice.
    Answer CooperRequire(const script_npc& npc) const override {
        // OnClickConfirm() made the board her target. For anyone else the base class answers as
        // for other buildings.
        return finished() && npc.isAway() && npc.WorkTarget() == &object() ? TakesWorker : BuildingFunc::CooperRequire(npc);
    }
    // The resident reads the notice for two seconds, then flies out of the valley.
    void EventAfter(script_npc& npc) override {
        // Much can happen in two seconds, so she is held by a reference, and it is tested again
        // that she exists, is away and still has the board as her target.
        after(2, [this, sent = Ref(npc)] {
            if (!sent || !sent->isAway() || sent->WorkTarget() != &object()) return;
            // The goal is the right edge at roughly the board's height: with the board at y = 10
            // it lies between 2 and 18, so that not everyone leaves at the same point.
            const Vec2 edge{model().kGround.x, object().position().y + Global::RDFloat(-8, 8)};
            sent->path->StartNewPath(edge, [sent] { sent->FindAvailableWork(false); });  // which hides her
        });
    }

    void FuncOpenEvent(Object& opened) override {
        // Comes before the listing, which reads the day's ids. The data is saved only if something
        // was renewed.
        if (bounty::renew(model().data)) model().SavePlayerData();
        partOf<Text>(opened, "offerCount").shows([] { return "今日派遣次数：" + to_string(model().data.OfferLeftNumToday) + "/5"; });
        partOf<Button>(opened, "confirmBtn").onTap([this] { OnClickConfirm(); });
        listBounties();
    }

    void listBounties() {
        List<const OfferDongFu*> bounties;
        // An id that the table lacks is reported and skipped, so the other bounties still show.
        // Once the day's number is used up nothing is added, and the closing note takes the place
        // of the details.
        for (const int id : model().data.OfferIdToday)
            if (!SD::OfferDic.has(id)) showTips("数据异常:任务id:" + to_string(id));
            else if (model().data.OfferLeftNumToday > 0) bounties.add(&SD::OfferDic.at(id));
        nodeBelow(*openPanel, "infoPanel").activate(!bounties.empty());
        nodeBelow(*openPanel, "endTip").activate(bounties.empty());
        ListView& list = partOf<ListView>(*openPanel, "list");
        list.rewind();
        list.fill(bounties, [](Object& cell, const OfferDongFu* offer) {
            partOf<Text>(cell, "slotName").set(offer->Name);
            partOf<Text>(cell, "slotLimit").set("实力要求  " + helper2::ConvertRankIdToRankName(offer->RequireNpcRank));
            for (const rateItemDrop& award : offer->AwardList) Helper::AddItem(award.itemId, award.itemNum, nodeBelow(cell, "slotRewards"));
        }, [this](const OfferDongFu* const& offer) { curOffer = offer, RefreshOfferInfo(nullptr); });
    }

    // npc: who would be sent, and sees the tier that she would do; null: nobody is chosen.
    void RefreshOfferInfo(script_npc* npc) {
        // Passing null is how a choice is undone; the texts and amounts then fall back to those of
        // the bounty itself.
        curSelectNpc = npc;
        const OfferDongFu& shown = npc ? bounty::upgraded(*curOffer, *npc->disciple()) : *curOffer;
        partOf<Text>(*openPanel, "offerName").set(shown.Name);
        partOf<Text>(*openPanel, "offerDes").set(shown.Desc);
        const std::string limit = (npc ? "当前任务难度  " : "实力要求  ") + helper2::ConvertRankIdToRankName(shown.RequireNpcRank);
        // Whether anyone fits is judged by the bounty as listed, not by the raised tier shown for
        // her: the tier describes what she would do, not who may go. The line turns red when
        // nobody fits.
        partOf<Text>(*openPanel, "offerLimit").set(fitFor(*curOffer).empty() ? C::getColor(limit, "#B0342A") : limit);
        partOf<Text>(*openPanel, "who").set(npc ? npc->npcAttribute->Name + "外出约" + to_string(bounty::minutesAway(*curOffer, *npc->disciple())) + "分钟，酬劳先付" : "选择一位修士");
        fillList<itemRander>(nodeBelow(*openPanel, "rewardRoot"), "itemRander", shown.AwardList, [npc](itemRander& tile, const rateItemDrop& award) {
            tile.init(award.itemId, npc ? bounty::amountFor(award, *npc->disciple()) : award.itemNum);
            tile.showRandom(award.itemRate);
        });
        for (const char* node : {"who", "confirmBtn"}) nodeBelow(*openPanel, node).activate(!fitFor(*curOffer).empty());
        // A tap on the chosen head undoes the choice. The redraw that follows also moves the mark,
        // which is added only to the head of curSelectNpc.
        partOf<ListView>(*openPanel, "npcRoot").fill<UI_NpcHeadIcon>(fitFor(*curOffer), [this](UI_NpcHeadIcon& head, const Ref<script_npc>& one) {
            if (one) head.Init(*one, [this, one] { RefreshOfferInfo(one == curSelectNpc ? nullptr : one.get()); });
            if (one && one == curSelectNpc) addCell("chosenHead", head.object());
        });
    }

    void OnClickConfirm() {
        // Residents who are away are listed too and can be tapped, so they must be turned down
        // here. A chosen resident also means that curOffer is set.
        if (!curSelectNpc || curSelectNpc->isAway()) return showTips("请至少派遣一位修士出行");
        script_npc& npc = *curSelectNpc;
        const std::optional<cave::Goods> rewardList = bounty::take(model().data, *curOffer, *npc.disciple());
        // Without a reward the bounty was not taken, and nobody is sent.
        if (!rewardList) return;
        cave::reportTask(cave::kBountyTask);
        // The fate item is credited at once; the other goods are dropped at the board to be picked
        // up.
        for (const auto [item, amount] : *rewardList)
            if (item == disciple::kFateItem) CaiLiaoCtrl::addCaiLiao(item, amount);
            else script_item::drop(item, amount, object().position());
        npc.NewEmoji("xuanshang");
        // The time and the bounty's id are written down before the board becomes her target, since
        // CooperRequire() admits her only if she counts as away.
        npc.npcAttribute->SetOutTime = LocalTime::now(), npc.npcAttribute->OfferId = curOffer->Id;
        npc.setWorkTarget(&object());
        // Cleared so that a second tap does not send her again. The save comes after this, so that
        // it holds both the payment and her departure.
        curSelectNpc = nullptr;
        model().SavePlayerData();
        showTips("已领命出发！酬劳先付，逆流玉蛹将直接进入储物袋");
        listBounties();
    }
};

const Registered<offerFunc> entry("offerFunc");

}  // namespace
