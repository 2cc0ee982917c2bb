#include "modes/challenges/rankRander.h"
#include "config/Items.h"
#include "core/widgets/Lists.h"
#include "engine/ui/Area.h"
#include "equipment/Titles.h"

static const Registered<rankRander> entry("rankRander");

void rankRander::init(std::string place, std::string name, std::string score, int chenghao) {
    const bool titled = SD::Item_Dic.has(chenghao);
    const int longestName = titled && !tx2->wrap ? 7 : 12;  // letters; more would be too small to read. A name that wraps has two lines
    constexpr float kTitleLetters = 18;                // size on the screen: the title's art is scaled down, its words are not
    const bool honoured = place == "1" || place == "2" || place == "3";
    Image& medal = partOf<Image>(object(), "medal");
    medal.object().activate(honoured);
    if (honoured) medal.setPicture("img_rank_medal_" + place);
    tx1->style.colour = Colour::hex(honoured ? 0x2A1C08 : 0xF2CE72);
    tx1->set(std::move(place));
    tx2->object().area->size.x = titled ? 136 : 256;  // without a title its place is the name's, too
    tx2->set(text::length(name) > longestName ? text::cut(name, 0, longestName - 1) + "…" : name);
    tx3->set(std::move(score));
    showTitle(titled ? chenghao : 0, *chenghaoParent);
    chenghaoParent->eachChild([this](Object& title) { partOf<Text>(title, "name").style.size = kTitleLetters / chenghaoParent->localScale().x; });
}
