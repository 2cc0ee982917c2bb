#pragma once
#include "core/widgets/Lists.h"
#include "engine/draw/Figure.h"
#include "state/records/npcData.h"

// Small views of a disciple; each cell has a template of its name.

void dressAs(Figure& figure, const npcInfo& npc);
std::string faceOf(const npcInfo& npc);                // a picture
std::string realmNameOf(const npcInfo& npc);           // "筑基初期"; "凡人"
std::string rootNameOf(const npcInfo& npc);            // "火灵根", in the colour of its tier
std::string traitName(int id);                         // in the colour of its quality
std::string traitWords(int id, const std::string& owner, bool marked = false);  // marked: name and value stand out

// A disciple's head, with a heart for each 4000 favour. A tap sends "selectNpc" with her to root.
class npcRander : public Button {
public:
    Ref<Image> imgBk, imgIcon;
    Ref<Text> txtName;
    Ref<RedDot> alertAnimi;                            // she leads the guide, or can break through in the cave
    List<Ref<Object>> listHaoGan;
    FIELDS_AFTER(Button, imgBk, imgIcon, txtName, alertAnimi, listHaoGan)

    void Init(const Shared<npcInfo>& npc, Ref<Object> root);
};
void listDisciples(ListView& list, List<Shared<npcInfo>> disciples, Object& root);  // a list with cell=npcRander

// A candidate, 300 x 500. A tap asks whether to take her in; then the open cave houses her and root is closed,
// or, outside it, root hears "zhaoShouNpc".
class npcZhaoHuanRander : public Button {
public:
    Ref<Figure> imgNpcPic;
    Ref<Text> txtNpcName, txtJingJie, txtNpcHaoGan, txtNpcEventName;
    Ref<Button> btnHaoGan;
    Ref<Image> imgNpcHaoGan;
    Ref<Object> imgHaoGanMore, listMingYunNames;
    bool advanced = false;                             // of the high recruitment: better experiences, and only in the cave
    FIELDS_AFTER(Button, imgNpcPic, txtNpcName, txtJingJie, txtNpcHaoGan, txtNpcEventName, btnHaoGan, imgNpcHaoGan, imgHaoGanMore, listMingYunNames, advanced)

    void Init(const Shared<npcInfo>& npcif, Ref<Object> root, bool isInDongFu, int attonRand);
};
using npcZhaoHuanRander2 = npcZhaoHuanRander;          // its template sets `advanced`

void listExperiences(Object& row, const Shared<npcInfo>& npc);  // a button for each, which tells of it
std::string favourBadge(const npcInfo& npc);           // a picture
