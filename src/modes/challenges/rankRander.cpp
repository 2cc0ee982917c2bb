#include "modes/challenges/rankRander.h"
#include "config/Items.h"
#include "equipment/Titles.h"

static const Registered<rankRander> entry("rankRander");

void rankRander::init(std::string place, std::string name, std::string score, int chenghao) {
    tx1->set(std::move(place));
    tx2->set(std::move(name));
    tx3->set(std::move(score));
    showTitle(SD::Item_Dic.has(chenghao) ? chenghao : 0, *chenghaoParent);
}
