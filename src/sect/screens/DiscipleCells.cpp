/*
 * Fills the small views of a disciple: a head for lists and a card for a candidate. Helper
 * functions turn her record into picture names, dress and coloured texts, and both cells build on
 * them. The card also completes her record: it draws the experiences and the fate that she still
 * lacks before it shows them. A tap on a head sends a message to its root; a tap on a card
 * recruits her after a confirmation.
 */
#include "sect/screens/DiscipleCells.h"
#include "config/C.h"
#include "config/Heroes.h"
#include "config/Npc.h"
#include "core/widgets/Dialogs.h"
#include "engine/base/Text.h"
#include "engine/draw/Figure.h"
#include "sect/Guide.h"
#include "sect/disciples/Life.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/screens/DiscipleScreens.h"

using std::to_string;

static const Registered<npcRander> headEntry("npcRander");
static const Registered<npcZhaoHuanRander> candidateEntry("npcZhaoHuanRander");

static std::string drawingOf(const npcInfo& npc) { return isMortal(npc) ? "farmwife" : "npc_" + to_string(npc.npcpic); }

static std::string dressOf(const npcInfo& npc) {
    constexpr const char* kDresses[] = {"", "2", "3", "8", "7"};  // mortals share one drawing
    // Her id picks the dress, so she keeps it: id 7 gives 7 % 5 = 2, dress "3". The cast to
    // unsigned keeps the index in range for a negative id too.
    return isMortal(npc) ? kDresses[unsigned(npc.id) % std::size(kDresses)] : "";
}

void dressAs(Figure& figure, const npcInfo& npc) { figure.figure = drawingOf(npc), figure.skin = dressOf(npc); }
std::string faceOf(const npcInfo& npc) { return "face:" + drawingOf(npc) + ":" + dressOf(npc); }
std::string realmNameOf(const npcInfo& npc) { return isMortal(npc) ? "凡人" : SD::break_Dic.at(npc.lv).name; }
std::string favourBadge(const npcInfo& npc) { return "img_npc_haogan_" + to_string(disciple::getHaoGanIndex(npc)); }

std::string rootNameOf(const npcInfo& npc) {
    constexpr const char* kElements[] = {"剑灵根", "水灵根", "火灵根", "木灵根", "雷灵根"};
    constexpr const char* kTiers[] = {"#8f8c89", "#4282c4", "#ed9414"};
    // 23 splits into element 3 and tier 2, which is 火灵根 in #4282c4. A value such as 0 gives an
    // empty text instead of an index outside the arrays.
    const int element = npc.rootId % 10, tier = npc.rootId / 10;
    return element < 1 || element > 5 || tier < 1 || tier > 3 ? "" : C::getColor(kElements[element - 1], kTiers[tier - 1]);
}

std::string traitName(int id) { return C::getNiTianColor(SD::npc_buff_dic.at(id).value, SD::npc_buff_dic.at(id).name); }

std::string traitWords(int id, const std::string& owner, bool marked) {
    const npc_buff& trait = SD::npc_buff_dic.at(id);
    const auto mark = [=](const std::string& words) { return marked ? C::getColor(words, "#aa00ac") : words; };
    // The owner's name goes in last, so a Y in it isn't taken for the placeholder of the value.
    return text::replaced(text::replaced(trait.desc, "Y", mark(to_string(trait.effectVal))), "%t", mark(owner));
}

void npcRander::Init(const Shared<npcInfo>& npc, Ref<Object> root) {
    constexpr int kHeart = 4000;
    // Friend, foe, neither. On purpose 100 is neither here, but friendly in favourBadge().
    imgBk->setPicture("img_npc_head_bg_" + to_string(npc->haogan > 100 ? 2 : npc->haogan < -100 ? 3 : 1));
    imgIcon->setPicture(faceOf(*npc));
    txtName->set(npc->name);
    alertAnimi->visibleIf([npc] { return sect::guide::leads(*npc) || disciple::risesInCave(*npc); });
    // Heart i needs 4000 x (i + 1): favour 8000 lights the first two, 7999 just one.
    for (int i = 0; i < listHaoGan.count(); ++i) listHaoGan[i]->activate(npc->haogan >= kHeart * (i + 1));
    onTap([npc, root] { if (root) root->send("selectNpc", npc); });
}

void listDisciples(ListView& list, List<Shared<npcInfo>> disciples, Object& root) {
    list.fill<npcRander>(std::move(disciples), [root = Ref<Object>(root)](npcRander& cell, const Shared<npcInfo>& npc) { cell.Init(npc, root); });
}

void listExperiences(Object& row, const Shared<npcInfo>& npc) {
    fillList<Button>(row, "npcExperience", npc->listJingLi.value_or(List<int>()), [&](Button& button, int id) {
        partOf<Text>(button.object(), "name").set(traitName(id));
        button.onTap([npc, id] { if (!npc->isInspectCard) showTrait(npc, id, "经历"); });  // not of one on trial
    });
}

void npcZhaoHuanRander::Init(const Shared<npcInfo>& npc, Ref<Object> root, bool isInDongFu, int attonRand) {
    const bool mortal = isMortal(*npc);
    // Drawn only while absent, so showing the same candidate again keeps what she has. A list that
    // is present but empty counts as drawn.
    if (!mortal && !npc->listJingLi) npcCtrl::createNiTianGaiMingForZhaoMu(*npc, attonRand, advanced);
    if (!mortal && npc->npc_eventId < 1) npcCtrl::createMingYunZhaoHuan(*npc, attonRand);
    // Must follow the draw, which gives a new candidate her fate. Without a row the text for it
    // stays empty.
    const npc_eventTable* fate = SD::npc_eventTable_Dic.find(npc->npc_eventId);

    dressAs(*imgNpcPic, *npc);
    if (mortal) imgNpcPic->object().setLocalPosition({0, -200}), imgNpcPic->object().setLocalScale(1.6f);  // no fate and no past fill her card
    txtNpcName->set(npc->name);
    txtJingJie->set(realmNameOf(*npc) + (mortal ? "" : " · " + rootNameOf(*npc)));
    txtNpcHaoGan->set("好感 " + to_string(npc->haogan));
    imgNpcHaoGan->setPicture(favourBadge(*npc));
    txtNpcEventName->set(fate ? "命运 · " + fate->name : "");
    listExperiences(*listMingYunNames, npc);
    btnHaoGan->object().activate(!mortal);
    btnHaoGan->onTap([this] { imgHaoGanMore->activate(!imgHaoGanMore->active()); });

    // Holds copies and no pointer to the cell, for the answer may come when the cell is gone.
    // Recruiting comes first; without a root just the news of it is skipped.
    const auto takeIn = [=, advanced = advanced] {
        if (!disciple::recruit(npc, advanced) || !root) return;
        isInDongFu ? root->activate(false) : root->send("zhaoShouNpc");
    };
    // Outside the cave a card of the high recruitment doesn't react to a tap.
    onTap([=, this] { if (isInDongFu || !advanced) showConfimPanel("确定招收 " + npc->name + " 为亲传弟子？", takeIn); });
}
