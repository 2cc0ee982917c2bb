#pragma once
#include "core/widgets/Lists.h"
#include "engine/draw/Figure.h"
#include "state/records/npcData.h"

// Small views of a disciple; each cell has a template of its name.

void dressAs(Figure& figure, const npcInfo& npc);      // gives the figure her drawing and dress
std::string faceOf(const npcInfo& npc);                // the name of her portrait, for Image::setPicture()
std::string realmNameOf(const npcInfo& npc);           // "筑基初期"; "凡人"
std::string rootNameOf(const npcInfo& npc);            // "火灵根", in the colour of its tier
std::string traitName(int id);                         // in the colour of its quality; id: row of npc_buff_dic
std::string traitWords(int id, const std::string& owner, bool marked = false);  // what it does; marked: name and value in colour

// A disciple's head, with a heart for each 4000 favour. A tap sends "selectNpc" with her to root.
class npcRander : public Button {
public:
    Ref<Image> imgBk, imgIcon;
    Ref<Text> txtName;
    Ref<RedDot> alertAnimi;                            // she leads the guide, or can break through in the cave
    List<Ref<Object>> listHaoGan;                      // the hearts
    FIELDS_AFTER(Button, imgBk, imgIcon, txtName, alertAnimi, listHaoGan)

    void Init(const Shared<npcInfo>& npc, Ref<Object> root);
};
void listDisciples(ListView& list, List<Shared<npcInfo>> disciples, Object& root);  // fills a list whose cells are npcRander

// A candidate for recruiting. A tap asks whether to take her in. In the cave she moves in at once, and root, the panel with the
// candidates, closes; elsewhere root hears "zhaoShouNpc".
// Templates: npcZhaoHuanRander; npcZhaoHuanRander2, which sets `advanced`.
class npcZhaoHuanRander : public Button {
public:
    Ref<Figure> imgNpcPic;
    Ref<Text> txtNpcName, txtJingJie, txtNpcHaoGan, txtNpcEventName;
    Ref<Button> btnHaoGan;
    Ref<Image> imgNpcHaoGan;
    Ref<Object> imgHaoGanMore, listMingYunNames;       // what favour is good for, opened by btnHaoGan; her experiences
    bool advanced = false;                             // of the high recruitment: better experiences, and only in the cave
    FIELDS_AFTER(Button, imgNpcPic, txtNpcName, txtJingJie, txtNpcHaoGan, txtNpcEventName, btnHaoGan, imgNpcHaoGan, imgHaoGanMore, listMingYunNames, advanced)

    // isInDongFu: the cave is open. attonRand: the seed that she was made with (see npcCtrl.h); it also draws her traits and fate.
    void Init(const Shared<npcInfo>& npc, Ref<Object> root, bool isInDongFu, int attonRand);
};

void listExperiences(Object& row, const Shared<npcInfo>& npc);  // fills the row with a button for each, which tells of it
std::string favourBadge(const npcInfo& npc);           // picture name: indifferent, friendly or hostile
