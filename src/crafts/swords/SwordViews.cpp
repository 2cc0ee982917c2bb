/*
 * Draws the fragments and attributes of natal swords, lets the player pick a loose fragment, and
 * asks for consent with a refund on show. A tap on a tile reaches selectSuiPian, which remembers
 * the fragment that the lock and action buttons then work on. The action button hands it to the
 * callback that chooseFragment left in the panel. What a fragment is worth, how it is described
 * and whether it is locked are matters of the swords rules; these classes only ask them and show
 * the answer.
 */
#include "crafts/swords/SwordViews.h"
#include "crafts/Filled.h"
#include "engine/base/Text.h"
#include "equipment/zhuangBeiPanel.h"
#include "state/GameRuning.h"

using namespace swords;

// A null fragment stands for an empty place and gives quality 0, no picture and no text. Each use
// of the fragment below is guarded for that, and a new one needs the same guard.
void benMingSuiPianRander::Init(const Fragment& bm) {
    quality = bm ? rowOf(bm).quality : 0;
    imgIcon->object().activate(bool(bm));
    if (bm) imgIcon->setPicture(rowOf(bm).icon);
    // The condition holds the fragment and reads islock when it is asked, so a lock changed after
    // Init still counts. A fitted fragment shows no lock even if it has one.
    imglock->visibleIf([bm] { return bm && bm->islock && isLoose(bm); });
    txtLv->set(!bm ? "" : isLoose(bm) ? text::cut(rowOf(bm).name, 0, 2) : filled("{}级", bm->lv));
}

// Words and badge are independent: a line with words but grade 0 appears without a badge. txtNone
// is cleared when there are words, or a row used again would keep its old placeholder.
void SwordLine::show(const Line& line, const std::string& whenNone) {
    badge->object().activate(line.grade > 0);
    if (line.grade > 0) badge->setPicture(filled("img_bmfb_ronglianshuxing_value_{}", line.grade));
    txtGrade->set(std::to_string(line.grade));
    txtLine->set(line.words);
    txtNone->set(line.words.empty() ? whenNone : "");
}

namespace {

// Loose fragments with what there is to say of one: those of a place to choose from, or all to look at.
struct BenMingSelectSuiPian : Component {
    Ref<ListView> list;
    Ref<Image> detail;
    Ref<DetailHead> head;
    Ref<Text> txtMainArr, txtTianMing, txtInfo;
    Ref<SwordLine> txtTianMingArr1, txtTianMingArr2;
    Ref<Button> btnDo, btnLock;
    FIELDS(list, detail, head, txtMainArr, txtTianMing, txtInfo, txtTianMingArr1, txtTianMingArr2, btnDo, btnLock)
    Fragment curSelectBm;
    std::function<void(const Fragment&)> chosen;

    void made() override {
        detail->visibleIf([this] { return list->chosen() >= 0; });
        // Selecting the same fragment again rewrites the button's label, which selectSuiPian takes
        // from islock.
        btnLock->onTap([this] { toggleLock(curSelectBm), selectSuiPian(curSelectBm); });
        // The panel closes before the callback runs, so a callback that opens this same panel
        // again doesn't have it closed behind its back.
        btnDo->onTap([this] { object().activate(false), chosen(curSelectBm); });
    }

    void show(List<Fragment> fragments) {
        list->rewind();
        list->fill<benMingSuiPianRander>(std::move(fragments), [](benMingSuiPianRander& tile, const Fragment& bm) { tile.Init(bm); },
                                         [this](const Fragment& bm) { selectSuiPian(bm); });
    }

    void selectSuiPian(Fragment bm) {
        curSelectBm = bm;
        const benmingfabao& row = rowOf(bm);
        head->show(row.icon, row.quality, row.name, row.type <= kPlaces ? "部位：" + BenMingCtrl::getPostionName(row.type) : "");
        txtMainArr->set(mainLine(bm).words);
        txtTianMing->set(bm->id1 >= 1 ? "天命属性" : "");
        txtInfo->set(lore(bm));
        txtTianMingArr1->show(destinyLines(bm)[0]);
        txtTianMingArr2->show(destinyLines(bm)[1]);
        btnLock->label = bm->islock ? "解锁" : "加锁";
    }
};

struct allBenMingSuiPianPanel : Component {
    void shown() override {
        List<Fragment> all;
        // Runs up to kExpOnly, 6, so fragments that only bring experience come last. selectSuiPian
        // names no place for them, because their type is above kPlaces.
        for (int place = 1; place <= kExpOnly; ++place)
            for (const Fragment& fragment : loose(place)) all.add(fragment);
        object().need<BenMingSelectSuiPian>().show(all);
    }
};

struct BenMingFeiJianRander : ItemTile {               // a sword on the equipment screen
    Ref<Image> imgIcon, imgEquiped;
    Ref<Text> txtLv;
    FIELDS_AFTER(ItemTile, imgIcon, imgEquiped, txtLv)
    static void messages(auto&& on) { on("Init", &BenMingFeiJianRander::Init); }

    void Init(SwordOnScreen shown) {
        quality = BenMingCtrl::getQuality(*shown.sword);
        imgIcon->setPicture(pictureOf(shown.sword));
        txtLv->set(std::to_string(BenMingCtrl::getLv(*shown.sword)));
        imgEquiped->object().activate(game.benMingData.equipOnlyid == shown.sword->onlyid);
        nodeBelow(object(), "helps").activate(BenMingCtrl::nextToWear() == shown.sword);
        // The tap comes after Init has returned, so the handler keeps its own copy of the sword
        // and the screen to notify.
        onTap([shown] { shown.root->send("showFeiJianInfo", shown.sword); });
    }
};

const Registered<benMingSuiPianRander> tileEntry("benMingSuiPianRander");
const Registered<SwordLine> lineEntry("SwordLine");
const Registered<BenMingSelectSuiPian> choiceEntry("BenMingSelectSuiPian");
const Registered<allBenMingSuiPianPanel> allEntry("allBenMingSuiPianPanel");
const Registered<BenMingFeiJianRander> swordEntry("BenMingFeiJianRander");

}  // namespace

// Locked fragments are offered as well, since a lock doesn't keep them out of a sword. The panel
// holds one callback, so a new call replaces the former one.
void chooseFragment(int place, std::function<void(const Fragment&)> chosen) {
    auto& panel = openScreen("BenMingSelectSuiPian")->need<BenMingSelectSuiPian>();
    panel.chosen = std::move(chosen);
    panel.show(loose(place));
}

void askWithRefund(const std::string& question, const Refund& refund, std::function<void()> yes) {
    Object& dialog = *openScreen("swordRefundDialog");
    // Counts whole crystals: experience worth two and a half is shown as 2 crystals and the
    // experience of 2, so that both figures in the text agree.
    const int64_t crystals = refund.exp / kExpOfCrystal;
    partOf<Text>(dialog, "words").set(filled("{}，将获得：\n命器结晶 X {}（化作命器经验 {}）\n铜钱 X {}\n灵石 X {}", question, crystals, crystals * kExpOfCrystal,
                                              refund.tongbi, refund.lingshi));
    partOf<Button>(dialog, "btnCancel").onTap([&dialog] { dialog.activate(false); });
    partOf<Button>(dialog, "btnOK").onTap([&dialog, yes] { dialog.activate(false), yes(); });
}
