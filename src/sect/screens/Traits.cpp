#include "config/Npc.h"
#include "core/widgets/ScreenKit.h"
#include "sect/disciples/Life.h"
#include "sect/screens/DiscipleCells.h"
#include "sect/screens/DiscipleScreens.h"

// A disciple's traits: one of them with its change of fate, and the catalogue of all.

namespace {

struct gaiMingRander : Component {                     // a trait in words
    Ref<Text> buffName, bufDesc;
    FIELDS(buffName, bufDesc)

    void init(int id, const std::string& owner = "她") {
        buffName->set(traitName(id));
        bufDesc->set(traitWords(id, owner, true));
    }
};

// Three views, one at a time: a trait (rootImage); three that were bought to replace it (imgNiTian); the one that was picked of them,
// to be confirmed (imgTiHaun). Template: NiTianGaiMingTips.
struct niTianGaiMingTips : Component {
    Ref<Object> rootImage, imgNiTian, imgTiHaun, listSelButtons;
    Ref<gaiMingRander> shownTrait, oldTrait, newTrait;
    Ref<Text> txtAttr1, txtGaiMingTips, txtTiHuanTips, txtHasItems;
    Ref<CostButton> btnGaiMing, btnAginChange;
    Ref<Button> btnBaoLiu, btnTiHuan, btnClose;
    FIELDS(rootImage, imgNiTian, imgTiHaun, listSelButtons, shownTrait, oldTrait, newTrait, txtAttr1, txtGaiMingTips, txtTiHuanTips, txtHasItems,
           btnGaiMing, btnAginChange, btnBaoLiu, btnTiHuan, btnClose)
    Shared<npcInfo> thisNpc;
    int trait = 0, index = 0;                          // the trait, and its place among her fate changes
    int seleId = 0;                                    // the trait that was picked
    Ref<Object> card;                                  // hears of a change; none: the trait is only read

    void Init(const Shared<npcInfo>& npc, int id, std::string_view title, int slot = 0, Ref<Object> opener = {}) {
        constexpr int kAtBreakthrough = 2, kFixed = 3; // types of traits; from kFixed on none can be changed
        constexpr int kNamedEffect = 100101;           // the one attribute that is told by its name; no trait has it so far
        const npc_buff& row = SD::npc_buff_dic.at(id);
        thisNpc = npc, trait = id, index = slot, card = opener;
        const auto price = [] { return Cost(disciple::kFateItem, disciple::kFatePrice); };
        btnGaiMing->costs([this, price] { return someWait() ? Cost() : price(); }).onTap([this] { someWait() ? showCandidates() : buy(); });
        btnAginChange->costs(price).onTap([this] { buy(); });
        btnBaoLiu->onTap([this] { settle(0); });  // keeps the old one
        btnTiHuan->onTap([this] { settle(seleId), showTips("逆天改命更新成功"); });
        btnClose->visibleIf([this] { return !imgNiTian->active(); }).onTap([this] { imgTiHaun->active() ? showView(*imgNiTian) : object().activate(false); });

        const bool changes = card && row.type < kFixed && !npc->isInspectCard;
        object().need<Window>().title = title;
        btnGaiMing->object().activate(changes);
        setSize(*rootImage, {640, changes ? 420.f : 326.f});
        txtHasItems->object().activate(changes);
        txtHasItems->shows([] { return "持有逆流玉蛹 " + std::to_string(Wallet::owned(disciple::kFateItem)); });
        shownTrait->init(id, npc->name);
        const npc_buff_type* effect = row.effect == kNamedEffect ? SD::npc_buff_type_dic.find(row.effect) : nullptr;
        txtAttr1->set(effect ? effect->name + "·" + std::to_string(row.effectVal) + effect->danwei : npc->isFight ? "" : "战斗中的好处，要她随你出战才有");
        if (card && row.type == kAtBreakthrough && someWait()) showCandidates();  // for other traits btnGaiMing leads there
        else showView(*rootImage);
    }

    // The panel is as large as the view that it shows.
    void showView(Object& view) {
        for (const Ref<Object>& one : {rootImage, imgNiTian, imgTiHaun}) one->activate(one.get() == &view);
        setSize(*view.parent(), sizeOf(view));
    }

    bool someWait() const { return !disciple::candidatesOf(*thisNpc, index).empty(); }  // paid for, but not chosen yet

    void buy() {
        if (const std::string refusal = disciple::buyCandidates(*thisNpc, index); !refusal.empty()) return showTips(refusal);
        showCandidates();
    }

    void showCandidates() {
        txtGaiMingTips->set(traitName(trait) + " 将被替换为以下之一");
        oldTrait->init(trait, thisNpc->name);
        fillList<gaiMingRander>(*listSelButtons, "fateCandidate", disciple::candidatesOf(*thisNpc, index), [this](gaiMingRander& cell, int id) {
            cell.init(id, thisNpc->name);
            partOf<Button>(cell.object(), "btnChoose").onTap([this, id] { choose(id); });
        });
        showView(*imgNiTian);
    }

    void choose(int id) {
        txtTiHuanTips->set("将 " + traitName(trait) + " 替换为");
        newTrait->init(seleId = id, thisNpc->name);
        showView(*imgTiHaun);
    }

    void settle(int chosen) {
        disciple::settleFate(*thisNpc, index, chosen);
        object().activate(false);
        if (card) card->send("freshNpcInfo");
    }
};

struct NpcGaiMingTuJian_UI : Component {
    Ref<ListView> list;
    FIELDS(list)

    void shown() override {
        List<const npc_buff*> drawn = rowsOf(SD::npc_buff_dic);
        std::erase_if(drawn, [](const npc_buff* trait) { return trait->type != 1; });  // the others come only with certain disciples
        list->fill<gaiMingRander>(drawn, [](gaiMingRander& cell, const npc_buff* trait) { cell.init(trait->id); });
    }
};

const Registered<gaiMingRander> wordsEntry("gaiMingRander");
const Registered<niTianGaiMingTips> panelEntry("niTianGaiMingTips");
const Registered<NpcGaiMingTuJian_UI> catalogueEntry("NpcGaiMingTuJian_UI");

niTianGaiMingTips& traitPanel() { return openScreen("NiTianGaiMingTips")->need<niTianGaiMingTips>(); }

}  // namespace

void showTrait(const Shared<npcInfo>& npc, int id, std::string_view title) { traitPanel().Init(npc, id, title); }
void showFateSlot(const Shared<npcInfo>& npc, int slot, Object& card) { traitPanel().Init(npc, npc->listNitianGaiMing.value()[slot], "逆天改命", slot, card); }
