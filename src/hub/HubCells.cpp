/*
 * Fills lists with cells for heroes and skills, sells what is locked, and lays out and animates
 * buttons. fillWith() builds each cell from a template and gives it its id; a tap then sends that
 * id upwards as a message, so the cells needn't know the screen they are in. A purchase goes from
 * askForHero() through askToBuy() to buyHero(), and is saved before the caller hears of it.
 */
#include "hub/HubCells.h"
#include "config/Items.h"
#include "config/Skills.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "state/Player.h"
#include "state/Saves.h"
#include "state/service/HeroChoice.h"
#include "state/service/Wallet.h"

const Registered<heroIconRander> heroCell("heroIconRander");
const Registered<skillIconRander> skillCell("skillIconRander");
const Registered<MedalRow> medalRow("MedalRow");
const Registered<Beckon> beckon("Beckon");

void ChoiceCell::showUnlockAnimi(std::function<void()> call) {
    constexpr int kGold = 5;                           // quality
    constexpr float kSeconds = 1;
    // Comes before the early return, so that a hidden cell loses its lock as well.
    lockIcon->activate(false);
    if (!object().shown()) {
        if (call) call();
        return;
    }
    armature->object().activate(true);
    armature->play(kGold, 1, kSeconds - Burst::kEnds);  // from its middle on, so that it ends in time
    after(kSeconds, [this, call = std::move(call)] {
        armature->object().activate(false);
        if (call) call();
    });
}

void heroIconRander::made() {
    onTap([this] { object().sendUp("selectHero", id); });
}
void heroIconRander::init(int heroid) {
    id = heroid;
    icon->setPicture(SD::hero_Dic.at(id).icon);
    if (Object* name = object().find("name")) name->need<Text>().set(SD::hero_Dic.at(id).name);
    // isHerounLock() is true for a hero who is already unlocked, hence the negation.
    lockIcon->activate(!isHerounLock(game, id));
    // Heroes are compared by address, so heroToChoose() has to point into SD::hero_Dic, too.
    object().find("helps")->need<RedDot>().visibleIf([&hero = SD::hero_Dic.at(heroid)] { return heroToChoose(game) == &hero; });
}

void skillIconRander::made() {
    onTap([this] { object().sendUp("selectSkill", id); });
}
void skillIconRander::init(int skillid) {
    id = skillid;
    icon->setPicture(SD::skillInfo_Dic.at(id).icon);
    lockIcon->activate(!isSkillunLock(game, id));
}

template <class Cell>
void fillWith(Object& list, const List<int>& ids, const char* like) {
    list.eachChild([](Object& old) { old.destroy(); });
    for (const int id : ids) {
        Object* cell = Templates::make(like);
        if (!cell) throw Failure(std::string("there is no template ") + like);
        cell->rename(std::to_string(id));
        cell->need<Cell>().init(id);
        cell->moveTo(&list, Object::Keep::Local);
    }
}
// The template's body is in this file only, so a further kind of cell needs its own line here to
// link.
template void fillWith<heroIconRander>(Object&, const List<int>&, const char*);
template void fillWith<skillIconRander>(Object&, const List<int>&, const char*);

List<int> heroesToChoose(bool advancedToo) {
    List<int> ids;
    for (const auto& [id, hero] : SD::hero_Dic)
        if (advancedToo || hero.under < 1) ids.add(id);
    return ids;
}

void askToBuy(const std::string& name, int currency, int amount, std::function<void()> buy) {
    // Who can't pay goes straight on to `buy`, whose refusal is then what he reads.
    if (!Wallet::canPay({currency, amount})) return buy();
    showConfimPanel("花费" + std::to_string(amount) + SD::Item_Dic.at(currency).name + "，解锁" + name + "？", std::move(buy));
}

void askForHero(const heroInfo& hero, std::function<void(int id)> bought) {
    const HeroPrice price = priceOf(hero);
    askToBuy(hero.name, price.kind == HeroPrice::Tiles ? Currency::EndlessTiles : Currency::Copper, price.amount, [bought, id = hero.id] {
        if (const std::string refusal = buyHero(game, id); !refusal.empty()) return showTips(refusal);
        saveData();
        bought(id);
    });
}

// ---- Round buttons -----------------------------------------------------------------------------------------------------

void MedalRow::lay() {
    constexpr float kRadius = 37, kShare = 0.44f;      // of a button's face; of the way to the next one
    const Vec2 room = sizeOf(object());
    // In a room 376 wide with most = 5, the step shrinks from 94 to 75.2 and the faces to 75.2 *
    // 0.44 / 37, about 0.89. At the full step of 94 the share would be above 1 and is capped.
    const float step = most > 0 ? std::min(pitch.x, room.x / float(most)) : pitch.x;
    const float face = std::min(1.f, step * kShare / kRadius);
    int index = 0;
    object().eachChild([&](Object& button) {
        if (!button.active()) return;
        // Whole-number division fills a column before the next begins: with rows = 3, the button
        // of index 4 gets column 1.5 and row 1.5, the middle of the second place in the second
        // column. `rows` must be at least 1.
        const float column = float(index / rows) + 0.5f, row = float(index % rows) + 0.5f;
        ++index;
        const Vec2 place = rows == 1 ? Vec2{column * step - room.x / 2, 0} : Vec2{room.x / 2 - column * step, room.y / 2 - row * pitch.y};
        if (Object* picture = button.find("face"); picture && most > 0) picture->setLocalScale(face);
        Area& area = areaOf(button);
        if (area.position == place) return;
        area.position = place;
        button.areaChanged();
    });
}

void Beckon::bend(Affine& place, Paint&) const {
    constexpr float kSeconds = 0.8f, kWay = 10;
    // The remainder is taken in double before the cast, since a float would lose the fractions of
    // a second once the clock runs high. One swing takes 0.8 s.
    const float swing = std::sin(float(std::fmod(Time::real(), double(kSeconds))) / kSeconds * 6.2831853f);
    place.tx += swing * kWay * way.x;
    place.ty += swing * kWay * way.y;
}
