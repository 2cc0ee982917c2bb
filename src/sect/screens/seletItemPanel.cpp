/*
 * Runs one panel in two modes, presents for a disciple or food for her. showGifts and showFood
 * call open, which sets the mode and the disciple and then chooses the first tab; that choice runs
 * fresh, and fresh fills the list of the mode. A present is handed over by the tap on its cell,
 * while food is first put into chosen, given an amount and then fed with btnFeed. Both orders go
 * through disciple, whose refusal is shown as a tip and ends the order.
 */
#include "config/C.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "core/widgets/ScreenKit.h"
#include "online/web/MyWebRequest.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleScreens.h"
#include "state/service/CloudUpload.h"

using std::to_string;

namespace {

// The fruit's draw is not to be tried again from an older save, so all goes to the cloud.
Task uploadAfterFruit(Component&) {
    co_await nextFrame();                              // by then an open cave is saved, too
    autoSaveClound([](Upload how) { showTips(how == Upload::Done ? "数据上传到云端成功" : whyNotUploaded(how)); });
}

// Something that can be given.
struct selectItemRanderNpc : Component {
    Ref<itemRander> imgIcon;
    Ref<Text> txtName, txtDesc, txtFit;
    Ref<Button> btnZengSong;
    FIELDS(imgIcon, txtName, txtDesc, txtFit, btnZengSong)

    void init(const needCaiLiao& held, disciple::Fit fit, std::function<void()> give) {
        // In the order of disciple::Fit.
        static const std::string kFits[] = {C::getColor("正合她的境界", "#1F8F4A"), "合她的境界，只添好感", "于她已浅，好感少", C::getColor("境界未到，服之无益", "#C8362E")};
        // Only pills say how they fit; for other kinds the text is cleared, as the cell may have
        // shown a pill before.
        txtFit->set(itemRow(held.ItemId).type == ItemKind::Pill ? kFits[int(fit)] : "");
        imgIcon->init(held.ItemId, held.Count);
        txtName->set(itemRow(held.ItemId).name);
        txtDesc->set(itemRow(held.ItemId).desc);
        btnZengSong->onTap(std::move(give));
    }
};

// Hands a disciple presents, one by one, or feeds her pills and fruit.
struct seletItemPanel : DisciplePanel {
    Ref<TabBar> tabs;                                  // pills, presents
    Ref<Object> gifts, food;
    Ref<ListView> listContentItem, listContent;
    Ref<Text> txtLeftZengSongHaoGanTimes, txtItemDesc, txtInBag;
    Ref<Image> addDanYaoPanel;
    Ref<DetailHead> head;
    Ref<AmountPicker> slidNumber;
    Ref<Button> btnFeed;
    FIELDS(tabs, gifts, food, listContentItem, listContent, txtLeftZengSongHaoGanTimes, txtItemDesc, txtInBag, addDanYaoPanel, head, slidNumber, btnFeed)
    needCaiLiao chosen;

    void made() override {
        txtLeftZengSongHaoGanTimes->shows([] { return "今日还可以赠送礼物次数 " + to_string(npcCtrl::getLeftZengSongTimes()) + "/4"; });  // npcCtrl::kGiftsADay
        addDanYaoPanel->visibleIf([this] { return chosen.ItemId > 0; });
        // Asked anew as chosen changes, so the limit follows the food picked. With nothing picked
        // it is 1.
        slidNumber->upTo([this] { return chosen.ItemId > 0 ? disciple::mostAtOnce(chosen) : 1; });
        btnFeed->onTap([this] { feed(); });
        // A tab can be chosen before open has set a disciple, hence the test. The comma puts both
        // the rewind and the fill under it.
        tabs->onChosen([this](int) { if (thisNpc) listContentItem->rewind(), fresh(); });
    }

    // The order matters: fresh tells the mode by whether gifts is active and reads thisNpc, so
    // both must be set before the tab is chosen at the end.
    void open(bool forGifts, const Shared<npcInfo>& npc, Object& card) {
        object().need<Window>().title = forGifts ? "赠送" : "服用丹药";
        gifts->activate(forGifts);
        tabs->object().activate(forGifts);
        food->activate(!forGifts);
        thisNpc = npc;
        root = card;
        listContent->rewind();
        tabs->choose(0);                               // fills the list, also that of food, which has no tabs
    }

    void fresh() override { gifts->active() ? listGifts() : listFood(); }

    void listGifts() {
        const bool pills = tabs->chosen() == 0;
        const List<needCaiLiao> all = disciple::giftsFor(*thisNpc, pills);
        // The other tab is looked up as well, so that an empty page can tell whether there is
        // nothing to give at all or only nothing here.
        listContentItem->whenEmpty = disciple::giftsFor(*thisNpc, !pills).empty() ? "没有可送的东西，礼物可在问道阁兑换" : "这一页空着，可送的在另一页";
        listContentItem->fill<selectItemRanderNpc>(all, [this](selectItemRanderNpc& cell, const needCaiLiao& held) {
            // The id is copied, since held belongs to a list that ends with this function.
            cell.init(held, disciple::fitOf(*thisNpc, held.ItemId), [this, item = held.ItemId] { give(item); });
        });
    }

    void give(int item) {
        const disciple::Gift gift = disciple::give(*thisNpc, item);
        if (!gift.refusal.empty()) return showTips(gift.refusal);
        showTips("与" + thisNpc->name + "好感度 +" + to_string(gift.favour));  // "+-5" for a loss; no gift brings one so far
        if (npcCtrl::isSpecial(*thisNpc)) showNpcEvent(thisNpc, gift.story, &object());
        else showJuQing(gift.story, &object(), {}, thisNpc);
        // Lists the presents again, as the one just given may be used up and the fit of others may
        // have changed.
        fresh();
    }

    void listFood() {
        const List<needCaiLiao> all = disciple::foodFor(*thisNpc);
        txtInBag->object().activate(disciple::leavesFoodInBag(*thisNpc));
        listContent->fill<itemRanderNpc>(all, [this](itemRanderNpc& cell, const needCaiLiao& held) {
            cell.init(held.ItemId, held.Count, &object(), [this](int item, int count) { selectDanYao(item, count); });
            if (!disciple::suits(*thisNpc, held.ItemId)) cell.NotUse();
        });
        // Cleared before the search: if nothing suits her, the early return leaves no food chosen
        // and addDanYaoPanel stays hidden. Otherwise the food picked for an earlier disciple could
        // still be fed.
        chosen = {};
        const auto first = std::ranges::find_if(all, [this](const needCaiLiao& held) { return disciple::suits(*thisNpc, held.ItemId); });
        if (first == all.end()) return;
        selectDanYao(first->ItemId, first->Count);
        // Brings the chosen cell into view: if the first suitable food is fourth in the list, this
        // scrolls to 3.
        listContent->scrollTo(int(first - all.begin()));
    }

    void selectDanYao(int itemid, int itemNum) {
        const Item& item = itemRow(itemid);
        // Set before the picker is touched, because its limit is worked out from chosen.
        chosen = {itemid, itemNum};
        head->show(item.icon, item.colorlevel, item.name, "拥有 " + to_string(itemNum));
        txtItemDesc->set(item.desc);
        // No picker is needed when only one can be taken at once.
        slidNumber->object().activate(disciple::mostAtOnce(chosen) > 1);
        // Proposes the whole number held, say 12, as the amount.
        slidNumber->set(itemNum);
    }

    void feed() {
        // A full copy, taken before feeding, for the gain in gas here and for showGrowth at the
        // end.
        const npcInfo before = *thisNpc;
        const int item = chosen.ItemId;
        if (const std::string refusal = disciple::feed(*thisNpc, item, slidNumber->value()); !refusal.empty()) return showTips(refusal);
        // The gain is the difference of the two states: from 1200 to 1500 it says +300. Food that
        // works in another way leaves gas as it was and gets no such tip.
        if (thisNpc->gas > before.gas) showTips("修为增加+" + to_string(thisNpc->gas - before.gas));
        if (item == disciple::kSkillFruit) uploadAfterFruit(MyWebRequest::instance());  // a task of this panel would end with it
        // The panel closes first, so that the reveal doesn't appear over a list with the old
        // counts.
        object().activate(false);
        showGrowth(before, *thisNpc);
    }
};

const Registered<selectItemRanderNpc> giftEntry("selectItemRanderNpc");
const Registered<seletItemPanel> panelEntry("seletItemPanel");

}  // namespace

void showGifts(const Shared<npcInfo>& npc, Object& card) { openScreen("selectitemPanel")->need<seletItemPanel>().open(true, npc, card); }
void showFood(const Shared<npcInfo>& npc, Object& card) { openScreen("selectitemPanel")->need<seletItemPanel>().open(false, npc, card); }
