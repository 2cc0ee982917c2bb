#include "battle/flow/Landscape.h"
#include "battle/flow/LandscapeView.h"
#include "config/C.h"
#include "config/Equipment.h"
#include "config/Heroes.h"
#include "config/Items.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "config/Stages.h"
#include "config/Story.h"
#include "core/Bundle.h"
#include "core/HeroFigure.h"
#include "core/effects/Effect.h"
#include "engine/base/Text.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Figure.h"
#include "engine/draw/figure/Rig.h"
#include "engine/object/Templates.h"
#include "engine/ui/Controls.h"
#include "state/GameRuning.h"

namespace {

// One thing to be looked at. What it hasn't is empty.
struct Exhibit {
    std::string name, note;            // under it; beside it: the id of its row
    std::string picture, figure, skin;
    std::string effect, map;           // templates
};
using Exhibits = List<Exhibit>;

// Lets `read` look at the template's first component of the kind Part; does nothing when there is no such template or component.
template <class Part, class Read>
void peek(const std::string& name, Read&& read) {
    Object* made = Templates::has(name) ? Templates::make(name) : nullptr;
    if (!made) return;
    if (const Part* part = made->getBelow<Part>()) read(*part);
    made->destroy();
}

Exhibits heroes() {
    constexpr const char* kOtherSkin = "2";            // a hero has one at most beside his usual look, and it has this number
    Exhibits all;
    for (const auto& [id, hero] : SD::hero_Dic) {
        const std::string figure = heroFigure(id), note = std::to_string(id);
        all.add({.name = hero.name, .note = note, .figure = figure});
        if (hasSecondForm(id)) all.add({.name = hero.name + "·化身", .note = note, .figure = figure + "_form2"});
        if (figures::Cast::all().coat(figures::Cast::all().role(figure, {}).drawing, kOtherSkin))
            all.add({.name = hero.name + "·换装", .note = note, .figure = figure, .skin = kOtherSkin});
    }
    return all;
}

Exhibits monsters() {
    Exhibits all;
    for (const auto& [id, monster] : SD::monster_Dic)
        peek<Figure>(text::split(monster.monsterPre, ',')[0], [&](const Figure& figure) {
            all.add({.name = monster.name, .note = std::to_string(id), .figure = figure.figure, .skin = figure.skin});
        });
    return all;
}

// The speakers of the stories, then whoever else is drawn and is neither hero nor monster.
Exhibits others() {
    Exhibits all, known = heroes();
    for (const Exhibit& monster : monsters()) known.add(monster);
    const auto has = [](const Exhibits& list, auto&& fits) { return std::any_of(list.begin(), list.end(), fits); };
    for (const auto* table : {&SD::story_dic, &SD::QLstory_dic})
        for (const auto& [id, step] : *table)
            for (const std::string& speaker : {step.lefthero, step.righthero})
                if (const List<std::string> parts = text::split(speaker, ':'); parts.count() > 1 && !parts[1].empty())
                    if (!has(all, [&](const Exhibit& one) { return one.name == parts[1]; })) all.add({.name = parts[1], .picture = parts[0]});
    for (const figures::Cast::Drawing& drawing : figures::Cast::all().allDrawings())
        if (!has(known, [&](const Exhibit& one) { return figures::Cast::all().role(one.figure, {}).drawing == drawing.name; }))
            all.add({.name = drawing.name, .figure = drawing.name});
    return all;
}

// Each picture once, under the name of the first row that has it.
template <class Table, class Column>
void addIcons(Exhibits& all, const Table& table, Column column) {
    for (const auto& [id, row] : table) {
        const std::string& picture = row.*column;
        if (!picture.empty() && std::none_of(all.begin(), all.end(), [&](const Exhibit& one) { return one.picture == picture; }))
            all.add({.name = row.name, .picture = picture});
    }
}

// Each skill with the effect of what it throws, or else with that of its cast.
Exhibits effects() {
    Exhibits all;
    for (const auto& [id, skill] : SD::skillInfo_Dic) {
        Exhibit one{.name = skill.name, .note = std::to_string(id), .picture = skill.icon};
        for (const std::string& made : {skill.skillPre, text::split(skill.buttlePre, '|')[0]})
            peek<Effect>(made, [&](const Effect&) { one.effect = made; });
        all.add(one);
    }
    return all;
}

Exhibits maps() {
    Exhibits all;
    for (const auto& [id, row] : SD::stage_Dic)
        peek<Landscape>(row.mapPre, [&](const Landscape&) { all.add({.name = row.stageName, .map = row.mapPre}); });
    return all;
}

Exhibits skills() {
    Exhibits all;
    addIcons(all, SD::skillInfo_Dic, &skillConfig::icon);
    addIcons(all, SD::entries_Dic, &entries::icon);
    addIcons(all, SD::npcSkill_Dic, &npcSkill::icon);
    addIcons(all, SD::skillbuff_dic, &skillbuff::icon);
    addIcons(all, SD::skillbuff_monster_dic, &skillbuff::icon);
    return all;
}

Exhibits icons() {
    Exhibits all;
    addIcons(all, SD::hero_Dic, &heroInfo::icon);
    addIcons(all, SD::Item_Dic, &Item::icon);
    addIcons(all, SD::zhuangbei_Dic, &zhuangbei::icon);
    return all;
}

// A page of the gallery that shows all rows of a kind, so many at a time.
class GalleryRows : public Component {
public:
    FIELDS(kind, cell, perPage, cells, before, next, number)
    void made() override {
        before->onTap([this] { turnTo(page - 1); });
        next->onTap([this] { turnTo(page + 1); });
    }
    void started() override { open(); }

private:
    Task open() {
        static const Dict<std::string, Exhibits (*)()> kKinds = {{"heroes", heroes}, {"monsters", monsters}, {"others", others},
                                                                 {"effects", effects}, {"maps", maps}, {"skills", skills}, {"icons", icons}};
        // What a battle keeps open: without it there are no templates of figures, maps and effects to look at.
        static constexpr std::pair<const char*, Bundle GameRuning::*> kBundles[] = {
            {C::AB_MONSTER, &GameRuning::monsterAB}, {C::AB_FIGHTMAP, &GameRuning::fightMapAB}, {C::AB_SKILL, &GameRuning::skillAB}, {C::AB_BULLET, &GameRuning::bulletAB}};
        for (const auto& [path, member] : kBundles) {
            Bundle& bundle = game.*member;
            if (!bundle) bundle = Bundle::open(path);
            co_await bundle.loading();
        }
        exhibits = kKinds.at(kind)();
        turnTo(0);
    }

    void turnTo(int wanted) {
        const int pages = std::max(1, (exhibits.count() + perPage - 1) / perPage);
        page = (wanted + pages) % pages;
        number->set(std::to_string(page + 1) + " / " + std::to_string(pages));
        cells->eachChild([](Object& old) { old.destroy(); });
        for (int i = page * perPage; i < std::min(exhibits.count(), (page + 1) * perPage); ++i) show(exhibits[i]);
    }

    void show(const Exhibit& exhibit) {
        Object& one = *Templates::make(cell);
        one.find("name")->need<Text>().set(exhibit.name);
        one.find("picture")->need<Image>().setPicture(exhibit.picture);
        if (Object* note = one.find("note")) note->need<Text>().set(exhibit.note);
        if (Figure* figure = one.getBelow<Figure>()) {
            figure->object().activate(!exhibit.figure.empty());
            figure->figure = exhibit.figure, figure->skin = exhibit.skin;
            if (!exhibit.figure.empty()) figure->height *= shareThatFits(exhibit.figure);
        }
        if (Effect* effect = one.getBelow<Effect>()) {
            effect->object().activate(!exhibit.effect.empty());
            peek<Effect>(exhibit.effect, [&](const Effect& recipe) { playLike(*effect, recipe); });
        }
        Templates::wake(one, cells.get(), {});
        if (LandscapeView* view = one.getBelow<LandscapeView>()) view->show(exhibit.map);
    }

    // Silent, again and again, and no wider than its cell.
    static void playLike(Effect& effect, const Effect& recipe) {
        constexpr float kWidest = 3.6f, kAgain = 1.2f;         // units; s from one strike to the next
        effect.form = recipe.form, effect.body = recipe.body, effect.of = recipe.of;
        effect.grandeur = recipe.grandeur, effect.count = recipe.count;
        effect.width = std::min(recipe.width, kWidest), effect.again = kAgain;
        effect.trail = false, effect.sound = "none";
    }

    // Long beasts stand lower, so that they keep to their cell.
    static float shareThatFits(const std::string& figure) {
        const Rect box = FigureSvg::of(figures::Cast::all().role(figure, {}).drawing).box;
        return std::min(1.0f, box.height / box.width);
    }

    std::string kind, cell;            // key of kKinds; template for one exhibit
    int perPage = 1, page = 0;         // page: from 0
    Ref<Object> cells;                 // layout of the open page
    Ref<Button> before, next;
    Ref<Text> number;                  // "1 / 12"
    Exhibits exhibits;
};

const Registered<GalleryRows> rowsEntry("GalleryRows");

}  // namespace
