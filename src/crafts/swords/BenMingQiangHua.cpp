/*
 * Improves the parts of one finished sword: raises a part's level with fodder, redraws its smelted
 * attributes, swaps it for a loose fragment and shows its destiny. improveSword() opens the screen
 * and hands over the sword through show(), which must run before part() is asked for. `curType`
 * says which part the pages speak of, and showType() draws that part again after an action. The
 * fodder picker is a second component: it works on its own copy of the selection and returns it
 * through `done`.
 */
#include "core/AudioManager.h"
#include "crafts/Filled.h"
#include "crafts/swords/SwordViews.h"
#include "online/web/Asking.h"
#include "online/web/Events.h"
#include "state/GameRuning.h"
#include "state/Saves.h"

using namespace swords;

namespace {

// The choice of fragments that a strengthening may use up.
struct benMingQiangHuaSuiPian : Component {
    Ref<ListView> list;
    Ref<Text> txtSelectExp;
    Ref<Button> btnOk, btnOneKey;
    FIELDS(list, txtSelectExp, btnOk, btnOneKey)
    List<Fragment> offered, selected;
    int needExp = 0;                                   // experience for the next level
    std::function<void(List<Fragment>)> done;

    void made() override {
        txtSelectExp->shows([this] { return filled("经验值 {}/{}{}", expOf(selected), needExp, expOf(selected) > needExp ? "\n多出的会作废" : ""); });
        btnOneKey->onTap([this] { selectEnough(); });
        // Only this button calls `done`; closed in another way, the panel leaves the screen's
        // selection as it was.
        btnOk->onTap([this] { object().activate(false), done(selected); });
    }

    // Locked fragments are offered too, so that they can be seen, but toggle() won't add them.
    // `listHaveSelect` is the screen's present selection, which gives the tiles their first marks.
    void show(int need, int place, List<Fragment> listHaveSelect) {
        needExp = need;
        offered = fodderFor(place);
        selected = std::move(listHaveSelect);
        list->rewind();
        list->fill<benMingSuiPianRander>(offered, [this](benMingSuiPianRander& tile, const Fragment& bm) {
            tile.Init(bm);
            tile.imgSelect->visibleIf([this, bm] { return selected.contains(bm); });
            tile.onTap([this, bm] { toggle(bm); });
        });
    }

    void toggle(const Fragment& bm) {
        if (selected.contains(bm)) selected.remove(bm);
        else if (!bm->islock) selected.add(bm);
    }

    // The worst first, until they suffice. Others that were selected before stay so and don't count.
    void selectEnough() {
        // Counts each fragment as the loop reaches it, whether it was selected before or not. If
        // 100 are needed and the worst give 30, 30 and 50, the sums are 30, 60 and 110, and the
        // third one ends the loop. If all together fall short, all of them end up selected.
        int sum = 0;
        for (const Fragment& bm : stillFodder(offered)) {
            if (!selected.contains(bm)) selected.add(bm);
            if ((sum += rowOf(bm).exp) >= needExp) return;
        }
    }
};

// The five parts of a sword around the pool: one is strengthened, smelted, replaced, or its destiny looked at.
struct BenMingQiangHua : Component {
    List<Ref<benMingSuiPianRander>> listButtons, listSelectButtons;  // the parts; the first of the fodder
    Ref<TabBar> pages, warnFrom;                       // warnFrom: a smelt asks first when it would replace this grade or a better one
    Ref<DetailHead> head;
    Ref<Text> txtMainArr, txtExp, txtSuccessRate, txtMingQiExp, txtHasxilianGuo;
    Ref<Slider> sliderExp;
    Ref<SwordLine> fuArr1, fuArr2, txtTianMingAttr1, txtTianMingAttr2;
    Ref<CostButton> btnQianghua, btnHuanJing;
    Ref<Button> btnlock1, btnlock2, btnTiHuan, btnHelper;
    Ref<Object> destiny, noDestiny, btnHelperTips, mutilSelectPanel;
    FIELDS(listButtons, listSelectButtons, pages, warnFrom, head, txtMainArr, txtExp, txtSuccessRate, txtMingQiExp, txtHasxilianGuo, sliderExp, fuArr1,
           fuArr2, txtTianMingAttr1, txtTianMingAttr2, btnQianghua, btnHuanJing, btnlock1, btnlock2, btnTiHuan, btnHelper, destiny, noDestiny,
           btnHelperTips, mutilSelectPanel)
    Sword feijian;
    Ref<Object> root;                                  // the screen that opened this one
    static constexpr int kStrengthen = 0;              // the page that raises a part
    int curType = 1;                                   // place of the part that is shown
    List<Fragment> listSuiPians;                       // the fodder
    // Which of the shown part's two smelted attributes a smelt must keep; held by the screen only
    // and not saved with the part.
    Locks locks;

    Fragment part() const { return feijian->dicSuiPian.at(curType); }
    int getNeedTipsQuality() const { return 4 + warnFrom->chosen(); }  // the tabs are grades 4 to 6

    void made() override {
        btnHelper->onTap([this] { btnHelperTips->activate(true); });
        txtMingQiExp->shows([] { return filled("命器经验 {}", game.benMingData.benmingExp); });
    }

    void shown() override {
        // The player's essence, which dungeons cost, and a number of fruits (洗炼果) that is only shown: nothing here gives or takes them.
        MyWebRequest::getCopy(*this, [this](const std::string& reply) {
            const auto points = readPoints(reply);
            // A reply that can't be read leaves the saved number and the text as they were.
            if (!points) return;
            game.danyaoSys.curJiTuiDian = points->first, SaveDanYaoSystem();
            txtHasxilianGuo->set(points->second > 0 ? filled("洗炼果 {}", points->second) : "");
            AudioManager::PlayUISound("breakA");
        });
    }

    // The opener may still show the sword as it was before the changes made here.
    void hidden() override {
        if (root) root->send("fresh");
    }

    // Binds the controls here, not in made(): they ask for the sword in each frame.
    void show(const Sword& fj, Object& opener) {
        feijian = fj;
        root = opener;
        bindParts();
        bindActions();
        pages->choose(0);
        warnFrom->choose(0);
        // Comes last because it draws the new sword's first part, and clears locks and fodder that
        // may be left from the sword shown before.
        choosePart(1);
    }

    void bindParts() {
        for (int place = 1; place <= kPlaces; ++place) {
            listButtons[place - 1]->onTap([this, place] { choosePart(place); });
            listButtons[place - 1]->imgSelect->visibleIf([this, place] { return curType == place; });
        }
        // The slots show only the beginning of the selection; each of them opens the same picker
        // for the whole of it.
        for (const auto& slot : listSelectButtons) slot->onTap([this] { chooseFodder(); });
        txtMainArr->shows([this] { return mainLine(part(), pages->chosen() == kStrengthen).words; });
    }

    void bindActions() {
        btnQianghua->costs([this] { return strengthenCost(part()); }).onTap([this] { askToStrengthen(); }).pressableIf([this] { return part()->lv < kTopLevel; });
        // With both attributes locked a smelt would cost its tools and change neither, so the
        // button can't be pressed then.
        btnHuanJing->costs([this] { return smeltCost(locks); }).onTap([this] { askToSmelt(); }).pressableIf([this] { return !locks.first || !locks.second; });
        btnlock1->onTap([this] { locks.first = !locks.first, showFuShuXing(); });
        btnlock2->onTap([this] { locks.second = !locks.second, showFuShuXing(); });
        btnTiHuan->onTap([this] {
            // Asked before the choice opens; replacePart() asks again before it changes anything.
            if (!canBeReplaced(part())) return showTips("红色部位暂时不能替换");
            chooseFragment(curType, [this](const Fragment& bm) { selectSuiPianDo(bm); });
        });
    }

    // The choice of a replacement lies over this screen, and fodder may be locked there.
    void frame() override {
        // stillFodder() only takes away, so equal counts mean the same list, and texts and slots
        // aren't rebuilt in each frame. Before show() the list is empty, so this doesn't ask for a
        // sword that isn't there yet.
        if (stillFodder(listSuiPians).count() != listSuiPians.count()) selectSuiPian(stillFodder(listSuiPians));
    }

    void choosePart(int place) {
        curType = place;
        // Fodder is picked by place and a lock speaks of one part's attributes, so neither may be
        // carried over to another part.
        locks = {};
        listSuiPians.clear();
        showType();
    }

    void showType() {
        for (int place = 1; place <= kPlaces; ++place) listButtons[place - 1]->Init(feijian->dicSuiPian.at(place));
        const benmingfabao& row = rowOf(part());
        head->show(row.icon, row.quality, row.name, filled("等级 {}", part()->lv));
        txtSuccessRate->set(filled("强化成功率 {}%", BenMingCtrl::getStrengthRate(part()->lv)));
        // After a strengthening the used fragments are no longer loose and fall out here; after
        // one that was refused for lack of money they are still loose and stay selected. A
        // replacement that was itself among the fodder drops out the same way.
        selectSuiPian(stillFodder(listSuiPians));
        showFuShuXing();
        showTianMing();
    }

    // ---- Strengthening

    void chooseFodder() {
        mutilSelectPanel->activate(true);
        auto& panel = mutilSelectPanel->need<benMingQiangHuaSuiPian>();
        panel.done = [this](List<Fragment> chosen) { selectSuiPian(std::move(chosen)); };
        panel.show(expNeeded(part()), curType, listSuiPians);
    }

    void selectSuiPian(List<Fragment> listSelectSuiPian) {
        listSuiPians = std::move(listSelectSuiPian);
        // Widened before the addition, since the pool and the fodder are both int.
        const int64_t has = int64_t(game.benMingData.benmingExp) + expOf(listSuiPians);
        const int need = expNeeded(part());
        txtExp->set(filled("{}/{}", has, need));
        // expNeeded() is 0 at the top level, and the test keeps it from becoming a divisor. With
        // more than is needed the ratio passes 1: 600 of 400 gives 1.5.
        sliderExp->set(need > 0 ? float(has) / float(need) : 0);
        for (int i = 0; i < listSelectButtons.count(); ++i) listSelectButtons[i]->Init(i < listSuiPians.count() ? listSuiPians[i] : Fragment());
    }

    // The button that picks fodder by itself takes as many fragments as are needed, finer ones too: those are asked for.
    void askToStrengthen() {
        List<Fragment> finer = listSuiPians;
        // Works on a copy, so the selection itself stays whole. For a part of quality 3, fragments
        // from quality 4 up remain.
        std::erase_if(finer, [this](const Fragment& bm) { return rowOf(bm).quality <= rowOf(part()).quality; });
        // When the money is short there is nothing to confirm: strengthen() then uses up nothing
        // and returns the words for what is lacking.
        if (finer.empty() || !Wallet::canPay(strengthenCost(part()))) return strengthenPart();
        const std::string names = rowOf(finer.back()).name + (finer.count() > 1 ? filled("等{}枚", finer.count()) : "");
        showConfimPanel(names + "，品质高过此处所用的，强化后便没有了。仍要用来强化吗？", [this] { strengthenPart(); });
    }
    void strengthenPart() {
        showTips(strengthen(part(), listSuiPians));
        showType();
    }

    // ---- Smelting, destiny and replacing

    void showFuShuXing() {
        const auto showSlot = [](SwordLine& slot, Button& lock, const Line& line, bool locked) {
            slot.show(line, "熔炼后获得副属性");
            // An empty slot has nothing to keep, so its lock button goes away.
            lock.object().activate(!line.words.empty());
            lock.label = locked ? "已锁" : "锁定";
            lock.surface = locked ? "red" : "paper";
        };
        showSlot(*fuArr1, *btnlock1, smeltedLines(part())[0], locks.first);
        showSlot(*fuArr2, *btnlock2, smeltedLines(part())[1], locks.second);
    }

    void askToSmelt() {
        if (!smeltRisks(part(), locks, getNeedTipsQuality())) return doHuanJing();
        showConfimPanel("有未锁定的高阶副属性，熔炼后将被替换。是否继续？", [this] { doHuanJing(); });
    }

    // The locks stay as they are afterwards, so the same attribute can be kept through several
    // smelts in a row. Words come back only from a smelt that couldn't be paid for; one that
    // worked shows itself in the new lines.
    void doHuanJing() {
        if (const std::string tip = smelt(part(), locks); !tip.empty()) showTips(tip);
        showType();
    }

    void showTianMing() {
        destiny->activate(curType == kDestinyPlace);
        noDestiny->activate(curType != kDestinyPlace);
        const List<Line> lines = destinyLines(part());
        // destinyLines() gives two lines even for a part without destiny, so both indexes exist.
        txtTianMingAttr1->show(lines[0], "此剑骨未带天命");
        txtTianMingAttr2->show(lines[1]);
    }

    void selectSuiPianDo(const Fragment& bm) {
        // The refund shown is reckoned from the old part now; replacePart() works it out again
        // when it pays.
        askWithRefund(filled("是否确认将 {} 替换成 {}\n{} 将被销毁", rowOf(part()).name, rowOf(bm).name, rowOf(part()).name), refundOfPart(part()), [this, bm] {
            // The locks need no reset, because the new part takes over the smelted attributes slot
            // by slot.
            if (replacePart(feijian, bm)) showSuccess("本命法宝部位替换成功");
            showType();
        });
    }
};

const Registered<benMingQiangHuaSuiPian> fodderEntry("benMingQiangHuaSuiPian");
const Registered<BenMingQiangHua> entry("BenMingQiangHua");

}  // namespace

void improveSword(const Sword& sword, Object& root) { openScreen("benMingQiangHuaPanel")->need<BenMingQiangHua>().show(sword, root); }
