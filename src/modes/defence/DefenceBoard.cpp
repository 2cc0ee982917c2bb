/*
 * Works out what units cost, yield and show at each level, and keeps the board of cells on which
 * they stand. UnitKind holds a role and an id and looks up the rest in the config tables at each
 * call. A cell turns an art into perks on the shared hero and a skill on its own figure, and takes
 * the perks off the hero's list when the unit goes. Common mind arts instead raise the cells in
 * their range. updateGeZiAttr works those bonuses out anew for the whole board; placing, raising
 * or removing a unit doesn't call it, so it has to follow such a change.
 */
#include "modes/defence/DefenceBoard.h"
#include "battle/flow/FightCtrl.h"
#include "battle/flow/FollowBlood.h"
#include "battle/hero/CharacterArmatureAnimtion.h"
#include "battle/hero/charStatus.h"
#include "battle/skills/simpleSkillSystem2.h"
#include "config/Amounts.h"
#include "config/Modes.h"
#include "config/Perks.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/SceneHelper.h"
#include "core/pure/Packed.h"
#include "core/pure/Texts.h"
#include "core/widgets/Lists.h"
#include "engine/draw/Figure.h"

static const Registered<bmGeZi> cellEntry("bmGeZi");
static const Registered<DefenceBoard> boardEntry("DefenceBoard");

namespace {

const fbshentong& artRow(int id) { return SD::fbshentong_dic.at(id); }
const fbxinfa& mindRow(int id) { return SD::fbxinfa_dic.at(id); }
const fbqita& workerRow(int id) { return SD::fbqita_dic.at(id); }
const entries& perkOf(int mindArt) { return SD::entries_Dic.at(mindRow(mindArt).entriesid); }
// An empty text gives an empty list, which upgradeCost reads as no step to buy.
List<int> numbers(const std::string& list) { return list.empty() ? List<int>() : Helper::getSplitArray(list); }
// The perk that an art brings with that level, from 2.
const entries& stepOf(int art, int level) { return SD::entries_Dic.at(numbers(artRow(art).entriesid2)[level - 2]); }
// Dereferenced unchecked: the hero must be in the battle before a unit is placed, raised or
// removed.
charStatus& hero() { return *game.fightCtrl->chinfo; }

constexpr std::string_view kMarked = "#aa00ac";

// The words with the value, coloured, in place of the mark.
std::string filled(const std::string& words, std::string_view mark, const std::string& value) {
    return text::replaced(words, mark, Helper::getColorName(value, kMarked));
}

}  // namespace

// ---- Kinds

std::string UnitKind::name(int level) const {
    if (const int fused = fusedInto(level)) return SD::skillInfo_Dic.at(fused).name;
    return role == Art ? artRow(id).name : role == MindArt ? mindRow(id).name : workerRow(id).name;
}

// The skill that the art has turned into, or 0. Level 1 is ruled out before stepOf, which would
// read index -1; level 3 reads the second id of entriesid2. A step whose addSkill is the art's own
// id is no fusion.
int UnitKind::fusedInto(int level) const { return role == Art && level > 1 && stepOf(id, level).addSkill != id ? stepOf(id, level).addSkill : 0; }

// For arts from level 2 on, as stepOf is asked without a check.
std::string UnitKind::gain(int level) const {
    const entries& step = stepOf(id, level);
    const bool onlyHarder = !fusedInto(level) && step.upSkill == std::to_string(AttrType::attack);
    // An art that only hits harder is told in these words; all else in the perk's own.
    return onlyHarder ? filled("增加伤害 {0}%", "{0}", step.param1) : wordsOf(step, 1, kMarked);
}

bool UnitKind::isCommon() const { return role == Worker || (role == Art ? artRow(id).isNormal : mindRow(id).isNormal) == 1; }
int UnitKind::cost() const { return Helper::wholeOf(role == Art ? artRow(id).cost1 : role == MindArt ? mindRow(id).cost1 : workerRow(id).cost1); }
// Level 1 yields jichu; level 2 reads the first entry of listUpgradeEffect, level 3 the second.
int UnitKind::income(int level) const { return role != Worker ? 0 : level < 2 ? workerRow(id).jichu : workerRow(id).listUpgradeEffect[level - 2]; }

// Common kinds leave first, so the tables below are asked only for arts and mind arts that have an
// element.
XI UnitKind::element() const {
    if (isCommon()) return XI::NONE;
    return role == Art ? XI(SD::skillInfo_Dic.at(id).element()) : XI(Helper::wholeOf(SD::zongmen_xinfa_dic.at(id).xi));
}

std::string UnitKind::icon(int level) const {
    if (const int fused = fusedInto(level)) return SD::skillInfo_Dic.at(fused).icon;
    if (role == MindArt) return isCommon() ? perkOf(id).icon : SD::zongmen_xinfa_dic.at(id).icon;
    return role == Art ? SD::skillInfo_Dic.at(id).icon : workerRow(id).icon;
}

std::string UnitKind::describe(int level) const {
    if (role == Worker) return filled(workerRow(id).des, "X", std::to_string(income(level)));
    if (role == Art) {
        const int fused = fusedInto(level);
        const skillConfig& skill = SD::skillInfo_Dic.at(fused ? fused : id);
        // A fused art is told in the words of its new skill. The hate is a fraction shown as a
        // percentage: 0.25 becomes 25.
        return filled(filled(fused ? skill.desc : artRow(id).des, "Y", text::format(skill.getHate() * 100, "0")), "X", std::to_string(skill.getCastEffect()));
    }
    if (isCommon()) return "范围内的神通：" + wordsOf(perkOf(id), level, kMarked);
    const List<std::string> values = text::split(SD::zongmen_xinfa_dic.at(id).upgrade, ':');
    // The value follows the level in zongMenData, not the one on the board. With "5:8:12", level 2
    // gives 8; the clamp makes level 9 give 12 and level 0 give 5.
    return filled(mindRow(id).des, "Y", values[std::clamp(game.zongMenData.dicXinFa.get(id, 1) - 1, 0, values.count() - 1)]);
}

// The price of going from this level to the next, or nothing at the top; levels start at 1. The
// steps are capped by what the tables can deliver, so that upgrade finds a perk for each step of
// an art. A common mind art with three costs and a maxGet of 3 has two steps: levels 1 and 2 have
// a price, level 3 has none. Other mind arts can't be raised.
std::optional<int> UnitKind::upgradeCost(int level) const {
    const List<int> costs = numbers(role == Art ? artRow(id).cost2 : role == MindArt ? mindRow(id).cost2 : workerRow(id).cost2);
    int steps = costs.count();
    if (role == Art) steps = std::min(steps, numbers(artRow(id).entriesid2).count());
    if (role == MindArt) steps = isCommon() ? std::min(steps, perkOf(id).maxGet - 1) : 0;
    return level <= steps ? std::optional(costs[level - 1]) : std::nullopt;
}

// Positions for getGeziByFanWei. Level 2 reads the first part of fanweishengji, level 3 the
// second; other units reach no cell.
List<int> UnitKind::range(int level) const {
    if (role != MindArt || !isCommon()) return {};
    return numbers(level < 2 ? mindRow(id).fanwei : text::split(mindRow(id).fanweishengji, '|')[level - 2]);
}

// ---- A cell

simpleSkillSystem2& bmGeZi::skills() const { return npcHero->need<simpleSkillSystem2>(); }
// The role is tested first, so that a cell without an art isn't asked for its figure's skills.
// hasSkill also finds a skill that the art gained by fusing.
bool bmGeZi::casts(int skillid) const { return unit.role == UnitKind::Art && (unit.id == skillid || skills().hasSkill(skillid)); }

// Expects an empty cell, as the old figure and name plate would be overwritten without being given
// back. The fields are set first because the calls below read them.
void bmGeZi::setNpcHero(Object& figure, UnitKind kind) {
    constexpr Vec2 kFeet{0, -0.3f};
    unit = kind, studyLV = 1, npcHero = figure;
    figure.moveTo(&object());
    figure.setLocalPosition(kFeet);
    setHeroDongHua("stand");
    bloodUI = Helper::addPrefabitem("nameRander", *game.fightCtrl->worldCanvas);
    bloodUI->setLocalScale(2.6f);
    // The plate hangs on the world canvas, not on the figure, so it has to follow it and be
    // despawned separately.
    bloodUI->getOrAdd<FollowBlood>().Target = figure;
    showName();
    skills().setCharStatus();
    skills().bBeenSkill = unit.role != UnitKind::Art;
    if (unit.role != UnitKind::Art) return;
    hero().addEntrie(Helper::wholeOf(artRow(unit.id).entriesid1));
    skills().AddSkill(unit.id);
}

// Takes no payment and checks no limit: ask upgradeCost first. The level rises before stepOf,
// which expects the new one.
void bmGeZi::upgrade() {
    ++studyLV;
    if (unit.role == UnitKind::Art) hero().addEntrie(stepOf(unit.id, studyLV).id);
    showName();
}

// Does nothing on an empty cell. The perks of all levels are deleted, reached or not, and unit is
// reset last because its id is needed to find them.
void bmGeZi::DestroyMySelf() {
    if (!npcHero) return;
    setHeroDongHua("stand");                           // the sign of sleep belongs to the cell, which stays
    skills().removeAllSkills();                        // ends them; the next forgets them
    skills().clearSkill();
    // Compared while the wolf still hangs on this figure, so before its children are removed;
    // another figure's wolf is left alone.
    if (hero().animi40901 && hero().animi40901->object().parent() == npcHero.get()) hero().animi40901 = nullptr;  // its wolf goes with it
    Helper::RemoveAllChildrenPool(*npcHero);
    // Its perks are only forgotten: what they added to the skill stays, and helps the same art when it is hired again.
    if (unit.role == UnitKind::Art)
        for (const int perk : numbers(artRow(unit.id).entriesid1 + "," + artRow(unit.id).entriesid2)) hero().deleteEntrie(perk);
    for (Ref<Object>* thing : {&npcHero, &bloodUI}) FactroyManager::Despawn(std::exchange(*thing, nullptr));
    unit = {}, studyLV = 0;
}

// An animation that is already playing isn't started over. The sign of sleep shows with "lay" and
// goes with every other one.
void bmGeZi::setHeroDongHua(std::string_view animation) const {
    Figure* figure = npcHero ? npcHero->get<Figure>() : nullptr;
    if (!figure || figure->playing() == animation) return;
    figure->play(animation, 0);
    object().find("asleep")->activate(animation == "lay");
}

void bmGeZi::showHeroStaIn(bool inside) const {
    render->picture = Picture(inside ? "img_ui_ziyuanben_benming_fight_gezi_select_1" : "img_ui_ziyuanben_benming_fight_gezi_1");
}

// The colours are picked by the role's number, so they must stay in the order of Role.
void bmGeZi::showName() const {
    constexpr Colour kOfRole[] = {Colour::hex(0xFBE6AE), Colour::hex(0x9FF0D8), Colour::hex(0xBFE2FF)};
    Text& name = partOf<Text>(*bloodUI, "name");
    name.set(getName());
    name.style.colour = kOfRole[unit.role];
    partOf<Text>(*bloodUI, "lv").set(std::to_string(studyLV));
}

// ---- The board

void DefenceBoard::made() {
    // The order of the children becomes the cells' index, on which ranges and the precedence of
    // bonuses rest.
    nodeBelow(object(), "cells").eachChild([this](Object& cell) { listBmGeZi.add(cell.need<bmGeZi>()); });
}

bool DefenceBoard::holds(UnitKind kind) const { return std::ranges::any_of(listBmGeZi, [&](auto& cell) { return cell->unit == kind; }); }
int DefenceBoard::count(UnitKind::Role role) const { return int(std::ranges::count_if(listBmGeZi, [&](auto& cell) { return cell->unit.role == role; })); }

int DefenceBoard::getEquipXinFaNumber(XI xi) const {
    return int(std::ranges::count_if(listBmGeZi, [&](auto& cell) { return cell->unit.role == UnitKind::MindArt && !cell->unit.isCommon() && cell->unit.element() == xi; }));
}

// The first cell in board order wins; null if none casts the skill.
bmGeZi* DefenceBoard::getGeZi(int skillid) const {
    for (const Ref<bmGeZi>& cell : listBmGeZi)
        if (cell->casts(skillid)) return cell.get();
    return nullptr;
}

int DefenceBoard::getFuZhuFaBaoAttr(int skillid, AttrType attribute) const {
    const bmGeZi* cell = getGeZi(skillid);
    return cell ? cell->getFuZhuFaBaoAttr(attribute) : 0;
}

int DefenceBoard::getGuideShengTongLV() const {
    int best = 0;
    for (const Ref<bmGeZi>& cell : listBmGeZi)
        if (cell->unit.role == UnitKind::Art) best = std::max(best, cell->studyLV);
    return best;
}

bmGeZi* DefenceBoard::cellAt(Vec2 place) const {
    // Edges count as inside: 1.6 to the side still hits, 1.7 misses. Where two cells meet, the
    // earlier one is taken.
    constexpr Vec2 kHalf{1.6f, 1.3f};                  // from a cell's centre to its edges
    for (const Ref<bmGeZi>& cell : listBmGeZi)
        if (const Vec2 apart = place - cell->object().position(); std::abs(apart.x) <= kHalf.x && std::abs(apart.y) <= kHalf.y) return cell.get();
    return nullptr;
}

// A range that goes past the end of a row goes on in the next one.
List<bmGeZi*> DefenceBoard::getGeziByFanWei(int centre, const List<int>& range) const {
    // Each position picks an offset from fweiCal that is added to the centre's index. From cell 2
    // an offset of 1 gives cell 3, while -3 gives -1, which is off the board and dropped.
    List<bmGeZi*> cells;
    for (const int position : range)
        if (const int index = centre + fweiCal[position]; index >= 0 && index < listBmGeZi.count()) cells.add(listBmGeZi[index].get());
    return cells;
}

// When two mind arts raise the same value, that of the later cell counts.
void DefenceBoard::updateGeZiAttr() {
    // All cells are emptied before any is filled, or bonuses of units that have left would stay.
    for (const Ref<bmGeZi>& cell : listBmGeZi) cell->attrAddDic.clear();
    for (int centre = 0; centre < listBmGeZi.count(); ++centre) {
        const bmGeZi& giver = *listBmGeZi[centre];
        // Only common mind arts have a range, so perkOf isn't asked with the id of another role.
        // Every cell in range gets the value, but the sign below lights up only under arts.
        for (bmGeZi* cell : getGeziByFanWei(centre, giver.unit.range(giver.studyLV)))
            cell->insertFuzhuFaBao(perkOf(giver.unit.id).Herosubtype, gainOf(perkOf(giver.unit.id), giver.studyLV));
    }
    for (const Ref<bmGeZi>& cell : listBmGeZi) cell->supported->activate(cell->unit.role == UnitKind::Art && !cell->attrAddDic.empty());
}
