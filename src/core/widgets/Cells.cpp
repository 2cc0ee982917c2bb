/*
 * Fills small cells with pictures and words, some looked up in the tables by id and some handed in
 * by the caller. The Registered entries make the classes known under their names. buffInWords()
 * builds the sentence that buffInfoRander shows. The lookups with at() take it that the id has a
 * row.
 */
#include "core/widgets/Cells.h"
#include "config/Heroes.h"
#include "config/Npc.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Features.h"
#include "engine/base/Text.h"
#include "state/GameRuning.h"

static const Registered<buffRander> buffEntry("buffRander");
static const Registered<buffInfoRander> infoEntry("buffInfoRander");
static const Registered<buffIcon> iconEntry("buffIcon");
static const Registered<BulletRander> bulletEntry("BulletRander");
static const Registered<attrRander> attrEntry("attrRander");
static const Registered<attrAddRander> addEntry("attrAddRander");

void buffRander::made() {
    // The id is read when the press comes, so a cell filled anew by Init() shows the tip of its
    // new buff.
    onDown([this] { features.ShowBuffTips(id); });
}

void buffRander::Init(int id, int num) {
    this->id = id;
    // A buff without an icon keeps the picture that the cell already has.
    if (const std::string& icon = SD::skillbuff_dic.at(id).icon; !icon.empty()) imgBuff->setPicture(icon);
    setNum(num);
}

// The stacks are kept nowhere but in the shown text, so this throws when txtNum holds anything but
// a whole number.
int buffRander::getBuffNum() const { return Helper::wholeOf(txtNum->text); }

std::string buffInWords(int id) {
    // This buff's damage goes by the realm. The text leaves out what the hero's level in a fight makes of it.
    constexpr int kByRealm = 7;
    const skillbuff& row = SD::skillbuff_dic.at(id);
    // With a hate of 150 and a damage of 200 in the realm's row, 150 / 100 * 200 shows 300.
    const int value = id == kByRealm ? toInt(float(row.hate) / 100 * float(SD::break_Dic.at(game.lv).damage)) : row.getHate();
    // The name is part of the text searched, so a Y in it would be replaced as well.
    return text::replaced(row.name + "：" + row.desc, "Y", Helper::getColorName(std::to_string(value), "#FF0000"));
}

void buffInfoRander::Init(int id) {
    this->id = id;
    txtInfo->set(buffInWords(id));
}

void buffIcon::init(int buffid) { buffSpriteRender->picture = Picture(SD::skillbuff_dic.at(buffid).iconhit); }

void BulletRander::init(std::string strname, int num) {
    str1->set(std::move(strname));
    str2->set(std::to_string(num));
}

void attrRander::Init(int attrType, int64_t attrVal) {
    constexpr int kHitPoints = 1;                      // shown without a unit
    // Hit points never reach the table of units; other types need a row there.
    txtNum->set(std::to_string(attrVal) + (attrType == kHitPoints ? "" : SD::npc_buff_type_dic.at(attrType).danwei));
    bk->setPicture("img_npc_more_shuxing_" + std::to_string(attrType));
}

void attrAddRander::Init(std::string a, std::string b) {
    txt->set(std::move(a));
    txtAdd->set(std::move(b));
}
