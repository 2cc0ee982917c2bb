#include "core/widgets/ArtNames.h"
#include "config/Equipment.h"
#include "config/Guild.h"
#include "config/Heroes.h"
#include "config/ItemKind.h"
#include "config/Items.h"
#include "config/Modes.h"
#include "config/Npc.h"
#include "config/Perks.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "config/Talisman.h"
#include "engine/base/Text.h"
#include "engine/draw/Picture.h"

namespace {

void describe(const std::string& picture, const std::string& name, int quality) {
    if (!picture.empty()) Picture::describe(picture, name, quality);
}

// The quality that frames a hero's head tells how he is come by: 3 for copper, 4 by other means, 5 from fragments, 6 as a later form.
int frameOf(const heroInfo& hero) {
    constexpr int kFromFragments = 8000;  // ids above
    if (hero.under >= 1) return 6;
    if (hero.id > kFromFragments) return 5;
    return hero.id == 1 || hero.needMoney > 0 ? 3 : 4;  // 1: the first hero, whom everybody has
}

// Describes the pictures of a table's rows, by the columns that it has.
template <class Row>
void describeAll(const Dict<int, Row>& rows) {
    for (const auto& [id, row] : rows) {
        int quality = 0;
        if constexpr (requires { row.colorlevel; }) quality = row.colorlevel;
        else if constexpr (requires { row.quality; }) quality = row.quality;
        if constexpr (requires { row.icon; }) describe(row.icon, row.name, quality);
        if constexpr (requires { row.icon_info; }) describe(row.icon_info, row.name, quality);
        if constexpr (requires { row.dropIcon; }) describe(row.dropIcon, row.name, quality);
        if constexpr (requires { row.iconhit; }) describe(row.iconhit, row.name, quality);
        if constexpr (requires { row.fufa_icon; }) describe(row.fufa_icon, row.name, quality);
    }
}

}  // namespace

void describeArt() {
    // Where several tables name one picture, the last one tells what it is: items last.
    for (const auto& [id, hero] : SD::hero_Dic) describe(hero.icon, hero.name, frameOf(hero));
    describeAll(SD::skillbuff_dic);
    describeAll(SD::skillbuff_monster_dic);
    describeAll(SD::npcShenTong_Dic);
    describeAll(SD::npcSkill_Dic);
    describeAll(SD::entries_Dic);
    // A perk that brings no skill is shown as a piece of equipment.
    for (const auto& [id, row] : SD::entries_Dic) describe("img_item_zhuangbei_" + std::to_string(id), row.name, 0);
    describeAll(SD::fabaoEntries_Dic);
    for (const auto& [id, row] : SD::skillInfo_Dic) describe(row.icon, text::replaced(row.name, "诀", ""), 0);  // not a book: what it casts
    describeAll(SD::zongmen_fufa);
    describeAll(SD::shenbing_skillInfo_Dic);
    describeAll(SD::zongmen_xinfa_dic);
    describeAll(SD::zongmen_shentong_dic);
    describeAll(SD::fufa_fuwen_Dic);
    describeAll(SD::fufa_fushi_Dic);
    describeAll(SD::zldg_shop_dic);
    describeAll(SD::fbfapai_dic);
    describeAll(SD::fbqita_dic);
    describeAll(SD::make_Dic);
    describeAll(SD::benmingfabao);
    describeAll(SD::zhuangbei_Dic);
    describeAll(SD::Item_Dic);
    for (const auto& [id, row] : SD::guildFormationShop_dic) describe("img_EffectFormation_" + std::to_string(id), row.Name, 0);

    constexpr const char* kSlots[] = {"剑", "甲", "冠", "戒"};  // what equipment of slot 1 to 4 is
    for (int slot = 1; slot <= 4; ++slot) describe("img_equip_type_" + std::to_string(slot), kSlots[slot - 1], 0);
}

void nameArtAfter(const Item& manual) {
    // Of all materials only manuals have a technique's id as their value.
    zongmen_shentong* technique = manual.type == ItemKind::Material ? SD::zongmen_shentong_dic.find(manual.value) : nullptr;
    if (!technique || technique->name == manual.name) return;
    technique->name = manual.name;
    technique->icon += "1";            // a picture of its own
    describe(technique->icon, technique->name, technique->quality);
}
