#include "cave/helper2.h"
#include "cave/map/BuildingFunc.h"
#include "cave/map/script_npc.h"
#include "cave/rules/GuideTask.h"
#include "cave/screens/CavePanel.h"
#include "config/Items.h"
#include "core/pure/Global.h"
#include "sect/disciples/Life.h"
#include "state/Player.h"

using std::to_string;

namespace {

constexpr int kBountiesADay = 5, kRicherBounties = 118, kExtraFateItems = 185;  // the last two are attributes

// The easiest bounty of each type is put up.
void renewBounties(PlayerData& cave) {
    if (cave.OfferCreateTime.isSet() && cave.OfferCreateTime.utc() >= LocalTime::today().utc()) return;
    cave.OfferIdToday.clear();
    cave.OfferLeftNumToday = kBountiesADay, cave.OfferCreateTime = LocalTime::now();
    for (int type = 1; type <= kBountiesADay; ++type) {
        const OfferDongFu* easiest = nullptr;
        for (const auto& [id, row] : SD::OfferDic)
            if (row.Type == type && (!easiest || row.RequireNpcRank < easiest->RequireNpcRank)) easiest = &row;
        if (easiest) cave.OfferIdToday.add(easiest->Id);
    }
    model().SavePlayerData();
}

// The hardest of its type that she is fit for.
const OfferDongFu& upgraded(const OfferDongFu& listed, const npcInfo& npc) {
    const OfferDongFu* best = nullptr;
    for (const auto& [id, row] : SD::OfferDic)
        if (row.Type == listed.Type && row.RequireNpcRank <= npc.lv && (!best || row.RequireNpcRank > best->RequireNpcRank)) best = &row;
    return best ? *best : listed;
}

int amountFor(const rateItemDrop& award, const npcInfo& npc) {
    const int amount = toInt((float(GetNpcAttrValue(npc, kRicherBounties)) / 100 + 1) * float(award.itemNum));
    return amount + (award.itemId == disciple::kFateItem ? GetNpcAttrValue(npc, kExtraFateItems) : 0);
}

List<Ref<script_npc>> fitFor(const OfferDongFu& bounty) {
    List<Ref<script_npc>> fit;
    for (const auto& npc : model().NpcTempList)
        if (npc->npcAttribute->NpcType == cave::kCultivator && npc->disciple()->lv >= bounty.RequireNpcRank && !npc->disciple()->isInspectCard) fit.add(npc);
    std::ranges::sort(fit, {}, [](const auto& npc) { return std::pair(-npc->disciple()->lv, npc->disciple()->id); });
    return fit;
}

// The bounty board. A bounty pays as the resident sets out; she is then away for its time.
class offerFunc : public BuildingFunc {
    const OfferDongFu* curOffer = nullptr;
    Ref<script_npc> curSelectNpc;

    std::string StateInfoText() const override { return "在这查看今天的悬赏"; }
    Answer CooperRequire(const script_npc& npc) const override {
        return finished() && npc.isAway() && npc.WorkTarget() == &object() ? TakesWorker : BuildingFunc::CooperRequire(npc);
    }
    void EventAfter(script_npc& npc) override {
        if (!npc.isAway()) return;
        npc.setWorkTarget(nullptr);
        npc.path->StartNewPath(helper2::GetSpace(object().position(), 10, 15), [&npc] { npc.FindAvailableWork(false); });  // which hides her
    }

    void FuncOpenEvent(Object& opened) override {
        renewBounties(model().data);
        partOf<Text>(opened, "offerCount").shows([] { return "今日派遣次数：" + to_string(model().data.OfferLeftNumToday) + "/5"; });
        partOf<Button>(opened, "confirmBtn").onTap([this] { dispatch(); });
        listBounties();
    }

    void listBounties() {
        List<const OfferDongFu*> bounties;
        for (const int id : model().data.OfferIdToday)
            if (model().data.OfferLeftNumToday > 0 && SD::OfferDic.has(id)) bounties.add(&SD::OfferDic.at(id));
        nodeBelow(*openPanel, "infoPanel").activate(!bounties.empty());
        ListView& list = partOf<ListView>(*openPanel, "list");
        list.rewind();
        list.fill(bounties, [](Object& cell, const OfferDongFu* bounty) {
            partOf<Text>(cell, "slotName").set(bounty->Name);
            partOf<Text>(cell, "slotLimit").set("实力要求  " + helper2::ConvertRankIdToRankName(bounty->RequireNpcRank));
            for (const rateItemDrop& award : bounty->AwardList) Helper::AddItem(award.itemId, award.itemNum, nodeBelow(cell, "slotRewards"));
        }, [this](const OfferDongFu* const& bounty) { curOffer = bounty, choose(nullptr); });
    }

    void choose(script_npc* npc) {
        curSelectNpc = npc;
        const OfferDongFu& shown = npc ? upgraded(*curOffer, *npc->disciple()) : *curOffer;
        partOf<Text>(*openPanel, "offerName").set(shown.Name);
        partOf<Text>(*openPanel, "offerDes").set(shown.Desc);
        partOf<Text>(*openPanel, "offerLimit").set((npc ? "当前任务难度  " : "实力要求  ") + helper2::ConvertRankIdToRankName(shown.RequireNpcRank));
        partOf<Text>(*openPanel, "who").set(npc ? npc->npcAttribute->Name + "将外出约" + to_string(curOffer->RequireTime) + "分钟" : "选择一位修士");
        fillList<itemRander>(nodeBelow(*openPanel, "rewardRoot"), "itemRander", shown.AwardList, [npc](itemRander& tile, const rateItemDrop& award) {
            tile.init(award.itemId, npc ? amountFor(award, *npc->disciple()) : award.itemNum);
            tile.showRandom(award.itemRate);
        });
        partOf<ListView>(*openPanel, "npcRoot").fill<UI_NpcHeadIcon>(fitFor(*curOffer), [this](UI_NpcHeadIcon& head, const Ref<script_npc>& one) {
            if (one) head.Init(*one, [this, one] { choose(one == curSelectNpc ? nullptr : one.get()); });
        });
    }

    void dispatch() {
        PlayerData& cave = model().data;
        if (!curSelectNpc || curSelectNpc->isAway()) return showTips("请至少派遣一位修士出行");
        if (!cave.OfferIdToday.remove(curOffer->Id)) return;
        script_npc& npc = *curSelectNpc;
        --cave.OfferLeftNumToday;
        cave::reportTask(cave::kBountyTask);
        for (const rateItemDrop& award : upgraded(*curOffer, *npc.disciple()).AwardList) {
            if (Global::RDInt(1, 100) > award.itemRate) continue;
            const int amount = amountFor(award, *npc.disciple());
            if (award.itemId == disciple::kFateItem) CaiLiaoCtrl::addCaiLiao(award.itemId, amount);
            else script_item::drop(award.itemId, amount, object().position());
        }
        npc.NewEmoji("xuanshang");
        npc.npcAttribute->SetOutTime = LocalTime::now(), npc.npcAttribute->OfferId = curOffer->Id;
        npc.setWorkTarget(&object());
        curSelectNpc = nullptr;
        model().SavePlayerData();
        showTips("恭喜，成功完成悬赏目标！修士将陆续返回," + itemRow(disciple::kFateItem).name + "将直接进入储物袋。");
        listBounties();
    }
};

const Registered<offerFunc> entry("offerFunc");

}  // namespace
