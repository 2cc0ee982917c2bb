/*
 * Fills the small technique cells from a Technique or from a talisman's core rune. The Init
 * methods look up a row and hand its icon and the frame of its grade to gongFaRander::show(),
 * while gradeOf() is the one source of a grade's frame, name and colour.
 */
#include "sect/techniques/TechniqueCells.h"
#include "battle/skills/fufaSkill.h"
#include "config/C.h"
#include "config/Talisman.h"
#include "state/Progress.h"

static const Registered<gongFaRander> either("gongFaRander");
static const Registered<shenTongRander> ability("shenTongRander");
static const Registered<xinFaRander> mindArt("xinFaRander");
static const Registered<fuFaRander> talisman("fuFaRander");
static const Registered<shuLianDuRander> levelLine("shuLianDuRander");

namespace {

struct Grade {
    int frame;
    const char *name, *colour;
};

const Grade& gradeOf(int quality) {
    static constexpr Grade kGrades[] = {{2, "人阶", "#56B046"}, {3, "地阶", "#3C7FE6"}, {4, "天阶", "#B14CE0"}, {6, "仙阶", "#E5402F"}};
    // Quality counts from 1 and the table from 0. A quality outside 1 to 4 takes the nearest
    // grade: 0 gives frame 2, and 9 gives frame 6.
    return kGrades[std::clamp<int>(quality, 1, std::size(kGrades)) - 1];
}

}  // namespace

int frameOfGrade(int quality) { return gradeOf(quality).frame; }
std::string gradeName(int quality) { return C::getColor(gradeOf(quality).name, gradeOf(quality).colour); }

void gongFaRander::show(std::string_view icon, int frame) {
    imgIcon->setPicture(icon);
    quality = frame;                                   // the tile's, not the art's own
    isArt = true;
}

std::string fuFaRander::Init(int onlyId) {
    const Shared<oneFu> made = getFuFaByOnlyId(game, onlyId);
    const fufa_fuwen* core = made ? SD::fufa_fuwen_Dic.find(fufaSkill::coreRune(*made)) : nullptr;
    // Set both ways, so a cell that was hidden for want of a core rune shows again when it is
    // reused.
    object().activate(core != nullptr);
    if (!core) return {};
    show(core->fufa_icon, frameOfGrade(core->quality));
    return core->name;
}

void shuLianDuRander::init(std::string str, bool isSlect) {
    txt->set(std::move(str));
    Image_select->activate(isSlect);
}
