/*
 * Builds the details page of one disciple, from her name and attributes to the slots of her arts,
 * and carries out the orders given there. fresh is the centre: it binds the buttons, trims her
 * arts and refills the page, and it runs again after a change of fighting, after an art is
 * forgotten and on the message freshNpcInfo. A filled slot holds an Art, a copy of the config row
 * made ready to show, which its taps pass on to tellOf or askToForget. The rules themselves are in
 * disciple, which answers a refused order with a text or with false.
 */
#include "battle/hero/Attributes.h"
#include "config/C.h"
#include "config/Npc.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/widgets/Cells.h"
#include "core/widgets/ScreenKit.h"
#include "engine/base/Text.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/DiscipleScreens.h"
#include "sect/techniques/TechniqueCells.h"
#include "state/Player.h"

using std::to_string;

namespace {

constexpr int kHitPoints = 1;                          // in the disciples' table of attributes; AttrType's 1 is another

// One of a disciple's arts as it is shown; the special disciple's are battle skills.
struct Art {
    // The defaults are what a special disciple's art keeps, as the constructor returns early for
    // her: quality 3, counted as divine, no cooldown.
    int id = 0, quality = 3;
    bool divine = true;
    std::string name, icon, words, cooldown;

    Art(const npcInfo& npc, int id) : id(id) {
        if (npcCtrl::isSpecial(npc)) {
            const npcSkill& skill = SD::npcSkill_Dic.at(id);
            name = skill.name, icon = skill.icon, words = skill.desc;
            return;
        }
        const npcShenTong& row = SD::npcShenTong_Dic.at(id);
        name = row.name, icon = row.icon, words = row.desc;
        quality = getShenTongQuailty(npc, id);
        divine = row.type == 0;
        if (divine) cooldown = "CD " + to_string(row.cd) + "秒";
        int index = 0;
        // The order of the marks is that of the effects: Y takes effect 0, X effect 1, Z effect 2.
        // With effects 12, 30 and 5 a text "Y, X, Z" reads "12, 30, 5", each number coloured.
        for (const char* mark : {"Y", "X", "Z"}) words = text::replaced(words, mark, C::getColor(text::format(getShenTongEffect(npc, id, index++), "F0"), "#aa00ac"));
    }
};

// More of a disciple: her arts and attributes, and whether she fights, breaks through or leaves the cave. It can show a mortal,
// too, though a mortal's card has no button that leads here.
struct npcMoreInfo : DisciplePanel {
    Ref<Image> imgHead;
    Ref<Text> txtName, txtXingGe, txtZongMen, txtJingJie, txtRoot, txtHaoGan, text_yiwangNum, txtArt, howDivine, howMind;
    Ref<TabBar> tabs;
    Ref<Object> listShenTongs, listXinFas;             // slots of arts
    Ref<Object> listContenSX;                          // the main attributes; below, all of them: body, attack, elements
    Ref<Object> listContentAllSX1, listContentAllSX2, listContentAllSX3;
    Ref<Object> tips;                                  // tells of an art, with head and txtArt
    Ref<DetailHead> head;
    Ref<Button> btnJingJieAdd, btn_yiwang, btnFight, btnLeaveDongFu, btnNpcCiTiaoTuJian;
    FIELDS(imgHead, txtName, txtXingGe, txtZongMen, txtJingJie, txtRoot, txtHaoGan, text_yiwangNum, txtArt, howDivine, howMind, tabs, listShenTongs, listXinFas,
           listContenSX, listContentAllSX1, listContentAllSX2, listContentAllSX3, tips, head, btnJingJieAdd, btn_yiwang, btnFight,
           btnLeaveDongFu, btnNpcCiTiaoTuJian)
    static void messages(auto&& on) { on("freshNpcInfo", &npcMoreInfo::fresh); }
    bool isShowYiwang = false;                         // the slots offer to forget

    void shown() override { tabs->choose(0); }

    void fresh() override {
        constexpr int kFarewells = 31041100, kLastFarewells = 31041130;
        const npcInfo& npc = *thisNpc;
        // A refill ends the forgetting mode, so after one art is forgotten the button has to be
        // pressed again for the next.
        isShowYiwang = false;
        btn_yiwang->onTap([this] {
            if (disciple::artsOf(*thisNpc, true).empty() && disciple::artsOf(*thisNpc, false).empty()) return showTips("她还没有神通和心法可以遗忘");
            isShowYiwang = !isShowYiwang;
        });
        btnNpcCiTiaoTuJian->onTap([] { openScreen("NpcGaiMingTuJian_UI"); });
        btnJingJieAdd->onTap([this] { showBreakthrough(thisNpc, object()); });
        partOf<RedDot>(btnJingJieAdd->object(), "rises").visibleIf([this] { return disciple::risesInCave(*thisNpc); });
        btnFight->onTap([this] { toggleFight(); });
        btnLeaveDongFu->onTap([this] { sendFromCave(thisNpc, thisNpc->isQingChuanDiZi ? kLastFarewells : kFarewells, object(), *root); });
        btnJingJieAdd->object().activate(!npc.isInspectCard && !isMortal(npc));
        btnLeaveDongFu->object().activate(npc.isInDongFu && !npc.isInspectCard);
        // One who already fights keeps the button even with less favour, or she could not be sent
        // to rest.
        btnFight->object().activate(npc.haogan >= disciple::kFavourToMoveIn || npc.isFight);  // below favourToFight() she refuses
        btnFight->label = npc.isFight ? "休息" : "出战";
        text_yiwangNum->set("剩余数量：" + to_string(Wallet::owned(disciple::kForgetItem)));
        showWhoSheIs(npc);
        showAttributes(npc);
        // Must come before the slots are read: showSlots cuts its list to the number of slots and
        // would merely hide surplus arts. npc refers to the same disciple, so artsOf below sees
        // what is left.
        disciple::dropSurplusArts(*thisNpc);
        showSlots(*listShenTongs, disciple::artsOf(npc, true), disciple::kAbilitySlots);
        showSlots(*listXinFas, disciple::artsOf(npc, false), disciple::kMindArtSlots);
        howDivine->set(disciple::howToLearn(npc, true));
        howMind->set(disciple::howToLearn(npc, false));
    }

    void showWhoSheIs(const npcInfo& npc) {
        // A null here means that her sect has no row; its name then stays empty.
        const zongmen* sect = SD::zongmen_dic.find(npc.zongmen);
        imgHead->setPicture(faceOf(npc) + ":" + to_string(frameOfGrade(npc.rootId / 10)));
        txtName->set(npc.name);
        txtXingGe->set(npcCtrl::getXingGeName(npc.xingge));
        txtZongMen->set(sect ? sect->name : "");
        // Read again while the page is open, so a breakthrough made on the panel above it shows
        // here, too.
        txtJingJie->shows([npc = thisNpc] { return realmNameOf(*npc); });
        txtRoot->set(rootNameOf(npc));
        txtHaoGan->set(isMortal(npc) ? "忠诚的凡人" : npcCtrl::getLoveName(npc.haogan));
    }

    void showAttributes(const npcInfo& npc) {
        using A = AttrType;
        const Dict<int, int> sums = disciple::traitSums(npc);
        // attributes is taken by value, so it can be emptied for a mortal, whose lists then get no
        // cells.
        const auto list = [&](Object& parent, List<int> attributes) {
            if (isMortal(npc)) attributes.clear();
            fillList<attrRander>(parent, "npcAttribute", attributes, [&](attrRander& cell, int id) {
                // Hit points are worked out by their own function and not taken from the sums. An
                // attribute that no trait touches shows 0.
                cell.Init(id, id == kHitPoints ? disciple::hitPoints(npc) : sums.get(id, 0));
                partOf<Text>(cell.object(), "txtName").set(SD::npc_buff_type_dic.at(id).name);
            });
        };
        list(*listContenSX, {kHitPoints, A::critical, A::ammopass, A::defense, A::cooldown, A::ammonumber});
        list(*listContentAllSX1, {kHitPoints, A::HPheals, A::defense, A::speed});
        list(*listContentAllSX2, {A::critical, A::cooldown, A::ammonumber, A::ammopass, A::ammorange, A::ammospeed, A::ammotime});
        List<int> elements;
        // Runs over the values themselves, both ends included, so the elements' attributes must
        // stay consecutive in AttrType. A value put between these two appears here as well and is
        // looked up in npc_buff_type_dic for its name.
        for (int id = A::ATTR_QI_ADD; id <= A::ATTR_LEI_DEL; ++id) elements.add(id);
        list(*listContentAllSX3, elements);
    }

    void showSlots(Object& row, List<int> arts, int slots) {
        // Brings the list to exactly the number of slots, with 0 for an empty one: arts {7, 9} in
        // 4 slots become {7, 9, 0, 0}. The 0 is what the cell below tests, so no art may have that
        // id.
        arts.resize(slots);
        fillList(row, "npcArtSlot", arts, [this](Object& slot, int id) {
            if (id == 0) return;
            const Art art(*thisNpc, id);
            gongFaRander& icon = partOf<gongFaRander>(slot, "btn");
            icon.object().activate(true);
            icon.show(art.icon, frameOfGrade(art.quality));
            // art is captured by copy, because the one built for this cell ends with the function
            // that fills it.
            icon.onTap([this, art] { tellOf(art); });
            partOf<Text>(slot, "txtName").set(art.name);
            // isShowYiwang is asked again while the page is shown, so btn_yiwang only has to flip
            // it and no slot is refilled.
            partOf<Button>(slot, "yiwang").visibleIf([this] { return isShowYiwang; }).onTap([this, art] { askToForget(art); });
        });
    }

    void tellOf(const Art& art) {
        tips->activate(true);
        head->show(art.icon, frameOfGrade(art.quality), art.name, gradeName(art.quality) + (art.divine ? "神通  " : "心法") + art.cooldown, true);
        txtArt->set(art.words);
    }

    void askToForget(const Art& art) {
        // Asked before the question, so that she isn't asked to confirm what can't be paid for. It
        // counts on forget to refuse without the item and to give the reason.
        if (!Wallet::canPay({disciple::kForgetItem, 1})) return showTips(disciple::forget(*thisNpc, art.id));  // tells what is lacking
        const char* question = art.divine ? "确定要删除这个神通吗，确认后不可恢复" : "确定要删除这个心法吗，确认后不可恢复";
        // The answer comes later, when the page may be closed or show another disciple. npc and id
        // therefore fix what is forgotten, and page is tested before it is refreshed.
        showConfimPanel(question, [page = Ref<npcMoreInfo>(this), npc = thisNpc, id = art.id] {
            if (const std::string refusal = disciple::forget(*npc, id); !refusal.empty()) return showTips(refusal);
            if (page) page->fresh();
        });
    }

    void toggleFight() {
        constexpr int kAgrees = 31041070, kRefuses = 31041100;  // she refuses in the words of a farewell
        // On a refusal nothing on the page has changed, so it ends here without fresh. She also
        // says which favour she wants before she fights.
        if (!disciple::toggleFight(*thisNpc)) return sayOneOf(kRefuses, thisNpc, object(), tellFavour(disciple::favourToFight(*thisNpc)));
        // Only going to fight gets an answer; being sent to rest is silent.
        if (thisNpc->isFight) sayOneOf(kAgrees, thisNpc, object());
        fresh();
    }
};

const Registered<npcMoreInfo> entry("npcMoreInfo");

}  // namespace

void showDetails(const Shared<npcInfo>& npc, Object& card) { openScreen("npcMoreInfo")->need<npcMoreInfo>().Init(npc, card); }
