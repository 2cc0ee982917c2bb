/*
 * Shows the sects as banners, then one of them with its master, texts and best techniques, and
 * lets the player join it. A banner's tap arrives as selectZongMeng, which stores the id in
 * curSelZMId; the buttons of the second page and join() all read it from there. Joining goes from
 * askToJoin() through a question or a story to join(), where the rules decide and the sect's own
 * screen opens. The smiths and the immortals have branches of their own along this path. A list of
 * roaming disciples is kept up to date beside it.
 */
#include "config/C.h"
#include "core/widgets/ScreenKit.h"
#include "engine/draw/Figure.h"
#include "sect/Guide.h"
#include "sect/SectRules.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/Libraries.h"
#include "sect/techniques/TechniqueCells.h"
#include "sect/techniques/TechniquePicker.h"
#include "state/Player.h"

using std::to_string;

namespace {

// The four techniques that a sect is known for.
List<Technique> prideOf(int zmid) {
    struct Pride { List<int> shenTong, xinFa; };
    // Built once, at the first call. Any sect that selectZongMeng() can open needs a row, because
    // both loops below look it up with at().
    static const Dict<int, Pride> kPrides{{1, {{40101, 40104}, {41101, 41102}}}, {2, {{40201, 40202}, {41201, 41203}}},
                                          {3, {{40304, 40302}, {41303, 41302}}}, {4, {{40401, 40402}, {41401, 41402}}},
                                          {5, {{40501, 40502}, {41501, 41502}}}, {6, {{40601, 40602}, {41601, 41602}}},
                                          {kImmortals, {{4010140, 4020640, 4030440, 4040340}, {}}}};
    List<Technique> arts;
    for (const int id : kPrides.at(zmid).shenTong) arts.add({Technique::ShenTong, id});
    // The immortals' second list is empty, so this adds nothing for them; their four abilities
    // still make four entries.
    for (const int id : kPrides.at(zmid).xinFa) arts.add({Technique::XinFa, id});
    return arts;
}

// A sect's banner with its master; `own` marks the player's. Template: ZMRander.
struct zmRander : Button {
    Ref<Text> txtName, txtElement;
    Ref<Image> imgBk;
    Ref<Figure> master;
    Ref<Object> own;
    FIELDS_AFTER(Button, txtName, txtElement, imgBk, master, own)

    void Init(const zongmen* row) {
        txtName->set(row->name);
        txtElement->set(C::elementName(row->id));
        // Banner and master are found by the sect's number: sect 3 uses
        // img_zongmen_selectzongmen_3 and master_3.
        imgBk->setPicture("img_zongmen_selectzongmen_" + to_string(row->id));
        master->figure = "master_" + to_string(row->id);
        own->activate(row->id == sect::own());
        // Sects after the smiths are still closed; the list has none so far.
        onTap([this, row] { row->id > sect::kSmiths ? showTips("暂未开放 " + row->name) : object().sendUp("selectZongMeng", row->id); });
    }
};

// The sects side by side, then one of them with its master: to be looked at, or joined.
struct JoinZongMenPanel : Component {
    Ref<Object> ZMListPanel, ZMInfoPanel, listContent, listGongFaContent;
    Ref<Object> listPanelXianjie;                      // a panel with the immortals' sect, which is not among the others
    Ref<Object> roaming;                               // frame of listContentNpc
    Ref<ListView> listContentNpc;                      // disciples without a sect
    Ref<Image> backdrop;
    Ref<Figure> figure;
    Ref<Text> zongmenName, zongMenDesc, zongMenDesc2;
    Ref<Button> btnClose, btnJoin, btnAsk, btnCangJingGe, btnXianjie, btnXianjieInfo;
    Ref<Locked> imaBKXianjie;
    FIELDS(ZMListPanel, ZMInfoPanel, listContent, listGongFaContent, listPanelXianjie, roaming, listContentNpc, backdrop, figure, zongmenName,
           zongMenDesc, zongMenDesc2, btnClose, btnJoin, btnAsk, btnCangJingGe, btnXianjie, btnXianjieInfo, imaBKXianjie)
    static void messages(auto&& on) {
        on("selectZongMeng", &JoinZongMenPanel::selectZongMeng);
        on("selectNpc", &JoinZongMenPanel::selectNpc);
        on("showAllNpc", &JoinZongMenPanel::showAllNpcInJiuJie);
    }
    // The sect on the second page: 0 until one is selected, and kept when the list comes back.
    int curSelZMId = 0;

    void made() override {
        // This button and btnAsk test opposite conditions, so just one of them is there at a time.
        // Whoever already has a sect still sees this one but can't press it.
        btnJoin->visibleIf([this] { return !turnsAway(); }).pressableIf([] { return sect::own() < 1; }).onTap([this] { askToJoin(); });
        btnAsk->visibleIf([this] { return turnsAway(); }).onTap([this] { hearRefusal(); });
        nodeBelow(*ZMListPanel, "welcome").need<Image>().visibleIf(sect::guide::welcomes);
        partOf<RedDot>(btnJoin->object(), "mark").visibleIf(sect::guide::welcomes);
        btnCangJingGe->onTap([this] { showLibrary(curSelZMId); });
        btnXianjie->onTap([this] { listPanelXianjie->activate(true); });
        btnXianjieInfo->onTap([this] { selectZongMeng(kImmortals); });
        // An empty string means unlocked; any other text is the reason for the lock.
        imaBKXianjie->lockedBy([] { return sect::hasAscended() ? "" : "飞升后开放"; });
        // On a sect's page it leads back to the list, on the list it closes the screen.
        btnClose->onTap([this] { ZMInfoPanel->active() ? showList() : object().activate(false); });  // the window's own always closes
    }

    void shown() override {
        List<const zongmen*> sects = rowsOf(SD::zongmen_dic);
        std::erase_if(sects, [](const zongmen* row) { return row->id == kImmortals; });
        fillList<zmRander>(*listContent, "ZMRander", sects, [](zmRander& cell, const zongmen* row) { cell.Init(row); });
        // Returns to the list in case a sect's page was left open the last time.
        showList();
        showAllNpcInJiuJie();
    }

    void showList() { showPage(false, "bg_sect_clouds"); }

    // Shows either the list or a sect's page. The immortals' panel is put away in both cases, so
    // choosing their sect from it also closes it.
    void showPage(bool info, const std::string& picture) {
        ZMListPanel->activate(!info);
        ZMInfoPanel->activate(info);
        listPanelXianjie->activate(false);
        backdrop->setPicture(picture);
    }

    void showAllNpcInJiuJie() {
        listDisciples(*listContentNpc, npcCtrl::roamers(), object());
        // Has to follow the filling, as it counts the rows: without roamers the empty frame would
        // stay on the screen.
        roaming->activate(listContentNpc->count() > 0);
    }

    // This object goes along as the opener: the card sends showAllNpc when it closes, and the list
    // is drawn anew without whoever has left it.
    void selectNpc(const Shared<npcInfo>& npc) { showNpcInfo(npc, &object()); }

    void selectZongMeng(int id) {
        // The id is stored before the page appears, because turnsAway() and the buttons go by it.
        const zongmen& row = SD::zongmen_dic.at(curSelZMId = id);
        showPage(true, "img_zongmen_bg_" + to_string(id));
        figure->figure = "master_" + to_string(id);
        zongmenName->set(row.name);
        zongMenDesc->set(row.desc);
        zongMenDesc2->set(row.desc2);
        fillList(*listGongFaContent, "sectPride", prideOf(id), [](Object& cell, const Technique& art) {
            gongFaRander& icon = partOf<gongFaRander>(cell, "icon");
            icon.show(art);
            // The handler keeps its own copy of the technique, as the list from prideOf() is gone
            // once the cells are filled.
            icon.onTap([art] { showTechniqueTips(art); });
            // 甲·乙 is shown as 甲. Without the dot find() returns npos, and substr() then keeps the
            // whole name.
            partOf<Text>(cell, "txtName").set(art.name.substr(0, art.name.find("·")));  // the immortals' names all end alike
        });
    }

    // The smiths take only who has their token, which he keeps. To others btnAsk stands in place of btnJoin, as the guide's hand points
    // to btnJoin whenever it is there.
    bool turnsAway() const { return curSelZMId == sect::kSmiths && sect::whyNotJoin(curSelZMId).empty() && !sect::hasSmithsToken(); }

    void hearRefusal() {
        constexpr int kTurnedAway = 31031000, kTurnedAwayAgain = 31032000;
        // With a count of 0 the first story plays; once it has been counted, the shorter way is
        // the second one at each later tap.
        showJuQing(getJuQingEventDoTimes(game, kTurnedAway) < 1 ? kTurnedAway : kTurnedAwayAgain, &object());
    }

    void askToJoin() {
        constexpr int kAdmitted = 31033000;
        // join() puts the same question to the rules and shows their refusal, so this early return
        // joins nothing.
        if (!sect::whyNotJoin(curSelZMId).empty()) return join();  // tells why not
        if (curSelZMId != sect::kSmiths) {
            const std::string name = SD::zongmen_dic.at(curSelZMId).name;
            const std::string terms = curSelZMId == kImmortals
                ? "此处没有职位，练功每秒熟练度始终是" + to_string(C::getLianGongFangSpeed(1)) + "。"
                : "贡献、声望与职位各归其宗，日后改投别派，须从头攒起，练功也随之变慢。";
            // The player may close the screen before answering, hence the Ref and the test. join()
            // goes by the sect that is selected at the moment of the answer.
            return showConfimPanel("确定拜入" + name + "吗？\n" + terms, [self = Ref<JoinZongMenPanel>(this)] {
                if (self) self->join();
            });
        }
        showJuQing(kAdmitted, &object(), [this] { join(); });  // this talk stands in place of the question
    }

    void join() {
        // sect::join() both decides and carries out. After a refusal the screen stays open on the
        // same sect; otherwise it gives way to the sect's own.
        if (const std::string refusal = sect::join(curSelZMId); !refusal.empty()) return showTips(refusal);
        object().activate(false);
        openScreen("ZMPanel");
        showTips("加入宗门成功");
    }
};

const Registered<zmRander> bannerEntry("zmRander");
const Registered<JoinZongMenPanel> screenEntry("JoinZongMenPanel");

}  // namespace
