#include "battle/flow/FightCtrl.h"
#include "battle/hero/CharacterInput.h"
#include "battle/hero/FightState.h"
#include "battle/hero/ModeBonuses.h"
#include "battle/hero/charStatus.h"
#include "battle/hud/FightTopUI.h"
#include "battle/monsters/monsterStatus.h"
#include "config/Heroes.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/GameObjectPool.h"
#include "core/widgets/Talk.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/object/Scene.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "player/Errand.h"
#include "player/OpenBattle.h"
#include "player/Player.h"
#include "state/Saves.h"
#include "state/service/HeroChoice.h"
#include "state/service/StageRules.h"

// The battle, played by a script.

int enemiesInView() {
    const Rect view = Camera::main()->view();
    return int(std::ranges::count_if(battle().findScreenRangMonter(0), [&](const Ref<Object>& one) { return one->shown() && view.contains(one->position()); }));
}

namespace {

// ---- fight STAGE: enters the battle, free of charge ------------------------------------------------------------------

std::string fight(const List<std::string>& words) {
    constexpr double kLongest = 60;    // s until the battle has begun
    if (game.lv < 1) throw Failure("there is no player; begin with `new`");
    const int stage = Player::whole(words[0]);
    if (!SD::stage_Dic.has(stage)) throw Failure("there is no stage " + words[0]);
    const int copyMap = game.curcopymapid;
    beginBattle(game, stage);
    game.curcopymapid = copyMap;       // a script may have set it for this battle
    if (game.fightCtrl) game.fightCtrl->clearOnFightEnd();     // as every way out of a battle does
    if (!game.curHero) game.curHero = SD::hero_Dic.at(std::max(1, myPlayerPrefs::GetInt("selectHeroid")));
    if (!game.curSkill) game.curSkill = SD::skillInfo_Dic.at(std::max(kFirstTreasure, myPlayerPrefs::GetInt("selectSkillid")));
    Scene::open("Main");
    Player::frame();
    for (const double end = Time::real() + kLongest; !battle().inited; Player::frame())
        if (Time::real() > end) throw Failure("the battle does not begin; `log` tells why");
    return {};
}

// ---- auto SECONDS: the hero plays by itself ----------------------------------------------------------------------------

// How good a place is to stand at: far from enemies, near what lies about and the errand's place, inside the map.
float worth(Vec2 at, const List<Object*>& drops, const Errand& errand) {
    constexpr float kSafe = 3.5f, kSeen = 8;           // units: enemies count when they are nearer, and so do things to pick up
    float sum = 0;
    for (const Ref<Object>& enemy : battleField.targets)
        if (enemy) {
            const float near = kSafe - (enemy->position() - at).length();
            if (near > 0) sum -= near * near;
        }
    float nearest = kSeen;
    for (const Object* drop : drops) nearest = std::min(nearest, (drop->position() - at).length());
    if (battleField.map && !battleField.map->contains(at)) sum -= 20;
    if (errand.place) sum -= 0.5f * (*errand.place - at).length();
    return sum - nearest * 0.8f;
}

Vec2 bestWay(const charStatus& hero, const Errand& errand) {
    constexpr int kWays = 16;          // directions that he weighs
    constexpr float kAhead[] = {0.6f, 0.15f};          // s of walking to the places that he weighs: the far one may lie behind a near drop
    constexpr float kThere = 0.3f;     // units from the errand's place at which he has reached it
    const Vec2 here = hero.object().position();
    if (NatalBoard::current) return errand.place ? (*errand.place - here).unit() : Vec2{};  // nothing hurts him in the defence
    if (errand.place && errand.haste == Errand::Straight) return (*errand.place - here).length() > kThere ? (*errand.place - here).unit() : Vec2{};
    const List<Object*> drops = errand.place && errand.haste == Errand::Urgent ? List<Object*>{} : GameObjectPool::instance->FindActiveObject("itemDrop");
    Vec2 best;
    float most = worth(here, drops, errand);
    for (int i = 0; i < kWays; ++i) {
        const Vec2 way = Vec2::towards(360.0f * float(i) / kWays);
        for (const float ahead : kAhead)
            if (const float value = worth(here + way * hero.getSpeed() * ahead, drops, errand); value > most) most = value, best = way;
    }
    return best;
}

// The button that takes a perk (`which`: its card, from 0), a chest's goods or the first trial; null: nothing is offered.
Button* offered(int which = 0) {
    const Object* asked = battle().topUI->zijiSelectEntriesPanel.get();  // opens by the button of a level that waited
    const Object* picker = asked && asked->shown() ? asked : Object::findInScene("Canvas/selectUI");
    const Object* chest = Object::findInScene("Canvas/baoXiangUI");
    const Object* trials = battle().topUI->qingTongZaiTask.get();
    const Object* button = nullptr;
    if (picker && picker->shown()) {
        Object* cards = picker->findBelow("listContent");
        int shown = 0;
        if (cards) cards->eachChild([&](Object& card) { shown += card.shown(); });
        button = shown > 0 ? cards->child(which % shown)->findBelow("btnOk") : nullptr;
    } else if (chest && chest->shown()) {
        button = chest->findBelow("btnA");
    } else if (trials && trials->shown()) {
        button = trials->findBelow("btn");
    }
    return button ? &button->need<Button>() : nullptr;
}

}  // namespace

bool takeCard(int which) {
    Button* card = offered(which);
    if (Button& levels = *battle().topUI->btnLingLiPengFa; !card && levels.object().shown()) card = &levels;  // a level that waits for him
    if (card) card->tap();
    return card;
}

std::string toldOfBattle() {
    const FightCtrl& fight = battle();
    const charStatus& hero = *fight.chinfo;
    int choices = 0;
    std::string treasures;
    for (const auto& [id, times] : hero.selectEntriesDic) {
        const entries& perk = SD::entries_Dic.at(id);
        choices += times;
        if (perk.type == PerkKind::GivesSkill) treasures += " " + perk.name;
    }
    return (fight.result.empty() ? "running for " : fight.result + " after ") + text::format(fight.flyTimes, "F0") + " s, level " + std::to_string(hero.lv) +
           ", kills " + std::to_string(game.curKillNumber) + ", choices " + std::to_string(choices) + ", treasures" + treasures;
}

bool endTalk() {
    for (const char* panel : {"TalkPanel", "TalkPanelNpc"}) {
        const Object* open = Object::findInScene(panel);
        const Talk* talk = open ? open->get<Talk>() : nullptr;
        if (!talk) continue;
        for (const Ref<Button>& way : {talk->btnSkip, talk->btnNext, talk->btnCloseAll})
            if (way && way->object().shown()) return way->tap(), true;
    }
    return false;
}

namespace {

// A finger on the errand's control. It lets go now and then, for a hold does one step of work.
class Finger {
public:
    void keepOn(const Ref<Button>& wanted) {
        constexpr double kLongest = 1.5;   // s
        if (held && (held.get() != wanted.get() || Time::now() - since > kLongest)) letGo();
        if (!wanted) return;
        if (!held) held = wanted, since = Time::now(), held->press({});
        held->hold({});
    }
    void letGo() {
        if (const Ref<Button> button = std::exchange(held, nullptr)) button->lift({}, false);
    }

private:
    Ref<Button> held;
    double since = 0;
};

std::string play(const List<std::string>& words, bool moves) {  // words: seconds, and "choice" to stop where something is offered
    const bool stopsAtChoice = words.count() > 1;
    constexpr int kFramesOfOneWay = 5;                 // then he looks for a better one
    battle();                                          // it may be left meanwhile, but must be there now
    Vec2 way;
    Finger finger;
    int frames = 0;
    for (const double end = Time::real() + Player::number(words[0]); Time::real() < end && game.fightCtrl && battle().result.empty(); Player::frame()) {
        if (stopsAtChoice && offered()) break;
        if (takeCard()) continue;
        const Errand errand = moves ? dungeonErrand() : Errand{};
        finger.keepOn(errand.hold);
        if (errand.tap) {
            const bool leaves = errand.tap.get() == battle().topUI->btnExitCollect.get();  // out of the herb valley, which has no result
            errand.tap->tap();
            if (leaves) return {};
            continue;
        }
        if (endTalk()) continue;
        CharacterInput& input = battle().player->need<CharacterInput>();
        if (moves && frames++ % kFramesOfOneWay == 0) way = bestWay(*battle().chinfo, errand);
        if (way == Vec2{} || errand.hold) input.JoystickMoveEnd();
        else input.JoystickMove(way);
    }
    finger.letGo();
    if (game.fightCtrl) game.fightCtrl->player->need<CharacterInput>().JoystickMoveEnd();
    return {};
}

std::string fall(const List<std::string>&) {           // what may save the hero still does
    charStatus& hero = *battle().chinfo;
    hero.HP = 0;
    hero.freshHPSlider();
    hero.onDie();
    return {};
}

[[maybe_unused]] const bool known = [] {
    Player::add("fight STAGE", 1, 1, fight);
    Player::add("fall", 0, 0, fall);
    Player::add("auto SECONDS [choice]", 1, 2, [](const List<std::string>& words) { return play(words, true); });
    Player::add("still SECONDS", 1, 1, [](const List<std::string>& words) { return play(words, false); });
    Player::value("HP", [] { return text::plain(battle().chinfo->HP); });
    Player::value("damage", [] { return battle(), text::format(fightState.damageDone, "F0"); });
    Player::value("flyTimes", [] { return text::plain(battle().flyTimes); });
    Player::value("enemiesInView", [] { return std::to_string(enemiesInView()); });
    Player::value("result", [] { return battle().result.empty() ? "running" : battle().result; });
    return true;
}();

}  // namespace
