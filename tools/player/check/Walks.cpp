#include "battle/flow/FightCtrl.h"
#include "battle/hero/FightState.h"
#include "battle/hero/charStatus.h"
#include "battle/hero/newFabaoSkill.h"
#include "battle/hero/shenBinCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "battle/skills/Roster.h"
#include "battle/skills/simpleSkillSystem2.h"
#include "config/Heroes.h"
#include "config/Perks.h"
#include "config/Skills.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"
#include "engine/object/Templates.h"
#include "engine/object/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Pointer.h"
#include "modes/defence/benmingCopyManager.h"
#include "player/check/AllBundles.h"
#include "player/check/Arena.h"
#include "player/check/Flaws.h"
#include "player/check/Missing.h"
#include "player/check/Walk.h"
#include "weapons/WeaponRules.h"

// The walks over screens and over all that the hero can have.

namespace {

// ---- Screens: each opens, looks right and closes by taps ---------------------------------------------------------------

// Looks at a screen as it opens, and on each of its tabs.
void expectNoFlaws(const Ref<Object>& screen) {
    lookOnTabs(*screen, 0.3f, [] {
        if (const List<std::string> flaws = flawsOnScreen(); !flaws.empty()) throw Failure("at " + text::plain(Canvas::screenSize().x) + ", " + flaws[0]);
        return false;
    });
}

// The button that leaves a screen. Where it asks whether the player means to, he does: wayOut() would take the answer no.
const Button* leave() {
    const Object* question = Object::findInScene("Canvas/ConfimPanel");
    return question && question->shown() ? question->findBelow("btnOK")->get<Button>() : wayOut();
}

void visitScreen(const std::string& name) {
    constexpr int kMostTaps = 4;
    Player::run("open " + name);
    const Ref<Object> screen = Object::findInScene("Canvas/uiPre/" + name);
    if (!screen) throw Failure("does not stay open");
    expectNoFlaws(screen);
    for (int taps = 0; screen && screen->shown(); ++taps) {
        const Button* button = taps < kMostTaps ? leave() : nullptr;
        if (!button) throw Failure("can't be closed");
        Player::run("tap " + button->object().path());
        Player::waitReal(0.4);
    }
}

void tryScreen(const std::string& name) {
    const AllBundles bundles;
    for (const char* size : {"size 1280 720", "size 1600 720", "size 1024 768"}) {
        Player::run(size);
        visitScreen(name);
    }
}

// Parts of other screens must open alone, too, without an error.
Ids allPanels() {
    Player::run("rich");               // the home screen loads them
    return Templates::names("ui/prefad");
}
void tryPanel(const std::string& name) {
    Player::run("open " + name);
    Player::run("home");
}

// ---- Heroes: each fights at full constellation and presses its button --------------------------------------------------

void tryHero(const std::string& id) {
    Player::run("hero " + id + " full");
    Arena arena;
    arena.playUntilSomethingHappens(10);
    if (Button& button = *game.fightCtrl->topUI->btnHeroSkill1; button.object().shown()) {
        button.pressable = true;
        Player::run("tap " + button.object().path());
    }
    arena.play(3);
}

// ---- Skills and perks --------------------------------------------------------------------------------------------------

constexpr double kPatience = 18;       // s until something must have happened; the wall of ice takes 16

// Skills with a script, and those that can be learnt and so should have one.
Ids allSkills() {
    List<int> ids = Roster::ids();
    for (const auto& [id, place] : skillsToLearn()) ids.add(number(id));
    std::erase(ids, 0);                // of perks that add none
    return idsOf(ids);
}

void finish(Arena& arena) {
    arena.playUntilSomethingHappens(kPatience);
    arena.play(1);
    arena.forgetSkills();
    arena.expectNothingLeft();
}

void trySkill(const std::string& id) {
    Arena arena;
    arena.forgetSkills();
    arena.watch();
    if (SD::skillInfo_Dic.at(number(id)).ContinueTime == 0) {  // such a skill is cast once, and stands for the whole battle
        castSkill(number(id), arena.hero().object().position());
        return arena.playUntilSomethingHappens(kPatience);
    }
    arena.hero().sksys->AddSkill(number(id));
    finish(arena);
}

void take(const entries& perk) { game.fightCtrl->selectEntrieBaoXiang(&perk, nullptr, nullptr); }

// Gives the hero the perks and the skill that a perk builds on.
void prepare(Arena& arena, const entries& perk) {
    if (!perk.need.empty())
        for (const int id : Helper::getSplitArray(perk.need))
            if (const entries* needed = SD::entries_Dic.find(id); needed && arena.hero().GetEntrieGetCount(id) == 0) {
                prepare(arena, *needed);
                take(*needed);
            }
    if (perk.entriesType == 0 && perk.type == PerkKind::ImprovesSkill && arena.hero().sksys->getSkillList().empty())
        arena.hero().sksys->AddSkill(perk.addSkill);
    arena.play(0.1);
}

// A plain perk changes a number of the hero's, or a skill that then has to do something.
void tryPlainPerk(Arena& arena, const entries& perk) {
    simpleSkillSystem& skills = *arena.hero().sksys;
    const List<int> known = skills.getSkillList();
    const std::string values = valuesOf(arena.hero());
    const float HP = arena.hero().HP;
    take(perk);
    const bool changed = valuesOf(arena.hero()) != values || arena.hero().HP > HP;
    for (const int skill : known) skills.killRuningSkill(skill);  // a treasure fuses only between two casts
    arena.play(0.5);
    if (skills.getSkillList() != known) return arena.watch(), finish(arena);
    if (!changed) throw Failure("does nothing");
}

// What a treasure's skill does after these steps: ids of fabaoEntries.
List<double> workOf(int skill, const List<int>& steps) {
    return workIn([&](Arena& arena) {
        arena.hero().sksys->AddSkill(skill);
        for (const int id : steps) arena.hero().addPoSkillFabaoEntries(id);
    });
}

// A treasure's first step must serve each form that it is offered for: the plain one (0), and those that second steps give it.
void expectUse(const entries& perk) {
    static std::map<int, List<double>> without;        // what the treasure does without the step: by form, else by skill
    List<int> forms{0};
    for (const auto& [id, other] : SD::fabaoEntries_Dic)
        if (other.type == 2 && other.need == perk.need) forms.add(id);
    std::string idle;
    for (const int form : forms) {
        if (Helper::getSplitArray(perk.notFor).contains(form)) continue;
        List<int> steps;
        if (form) steps.add(form);
        List<double>& before = without[form ? form : perk.addSkill];
        if (before.empty()) before = workOf(perk.addSkill, steps);
        for (int i = 0; i < perk.maxGet; ++i) steps.add(perk.id);
        const auto serves = [&] { return differ(workOf(perk.addSkill, steps), before); };  // asked twice: chance may hide a small help
        if (!serves() && !serves()) idle += " " + (form ? SD::fabaoEntries_Dic.at(form).name : SD::skillInfo_Dic.at(perk.addSkill).name);
    }
    if (!idle.empty()) throw Failure("does nothing for" + idle);
}

// After a treasure's second step it still strikes, also when a first form has made way.
void trySecondStep(Arena& arena, const entries& perk) {
    take(perk);
    arena.play(6);                     // a first form may stay for 5 s
    arena.watch();
    finish(arena);
}

// The third step adds a skill of its own, which is cast here without its long wait.
void tryThirdStep(Arena& arena, const entries& perk) {
    arena.forgetSkills();
    arena.play(3);                     // what they have let loose is over then
    take(perk);
    arena.watch();
    newFabaoSkill& treasures = *arena.hero().fabaoExSys;
    for (const fabaoExSkill& skill : treasures.takeSkills()) {
        treasures.doSkill(skill.skillid);
        if (treasures.getFaZhengIsDoing(skill.skillid)) return arena.expectNothingLeft();  // a formation: rules ask for it
    }
    finish(arena);
}

void tryPerk(const std::string& id) {
    const entries& perk = SD::entries_Dic.has(number(id)) ? SD::entries_Dic.at(number(id)) : SD::fabaoEntries_Dic.at(number(id));
    Arena arena;
    arena.forgetSkills();
    prepare(arena, perk);
    const int step = perk.entriesType == 0 ? 0 : perk.type;                    // of a treasure; 0: a plain perk
    constexpr void (*kTries[])(Arena&, const entries&) = {tryPlainPerk, tryPlainPerk, trySecondStep, tryThirdStep};
    kTries[step](arena, perk);
    if (step == 1) expectUse(perk);
}

Ids allPerks() {
    List<int> ids = SD::entries_Dic.keys();
    for (const int id : SD::fabaoEntries_Dic.keys()) ids.add(id);
    return idsOf(ids);
}

// ---- Weapons -----------------------------------------------------------------------------------------------------------

constexpr int kPlainWeapon = 116;      // a dash: the main one beside a weapon that can't be it

void wear(int main, int second) {      // weapon ids; second 0: none
    if (game.fightCtrl) Player::run("home");
    game.strShenBinEquip = weapons::kNoSlots;
    game.dicShenBin.clear();
    game.addShenshi = 100'000;         // divine sense enough for any weapon
    Player::run("weapon " + std::to_string(main));
    if (second) Player::run("weapon " + std::to_string(second) + " 2");
}

void fire(Arena& arena) {
    arena.forgetSkills();
    arena.play(0.1);
    arena.watch();
    Button& button = *game.fightCtrl->topUI->btnShenBing;
    if (!button.object().shown()) throw Failure("has no button");
    const Vec2 from = arena.hero().object().position();
    const float HP = arena.hero().HP;
    button.pressable = true;
    button.tap();                      // heals or moves him at once, or does something within a while
    if (arena.hero().HP <= HP && (arena.hero().object().position() - from).length() < 1) arena.playUntilSomethingHappens(kPatience);
}

std::string valuesWith(int second) {
    wear(kPlainWeapon, second);
    Arena arena;
    fire(arena);
    const std::string values = valuesOf(arena.hero());
    arena.play(1);
    return values;
}

// Whether rules ask for a weapon, also by a list of ids that one goes through. Smaller numbers mean too many other things.
bool rulesAskFor(const std::string& weapon) {
    constexpr int kTelling = 300;
    static const Named asked = weaponsOfRules(sources());
    if (asked.contains(weapon)) return true;
    for (const Source& file : sources())
        if (number(weapon) > kTelling && file.path.starts_with("battle/") && file.path.ends_with(".cpp"))
            for (int at = 0; at < file.count(); ++at)
                if (file.is(at, weapon)) return true;
    return false;
}

// A weapon that works beside the main weapon may wait for a rare moment: it is enough that a rule asks for it.
void tryWeapon(const std::string& id) {
    if (SD::shenbing_skillInfo_Dic.at(number(id)).type != weapons::MIAN) {
        static const std::string plain = valuesWith(0);
        if (valuesWith(number(id)) == plain && !rulesAskFor(id)) throw Failure("does nothing: no value of the hero changes, and no rule asks for it");
        return;
    }
    wear(number(id), 0);
    Arena arena;
    fire(arena);
    arena.play(shenBinCtrl::getMianContinueMiao());
    if (SD::shenbing_skillInfo_Dic.at(number(id)).hate > 0 && !fightState.dicWeaponHateRecode.has(number(id))) throw Failure("has no line in the damage list");
    arena.expectNothingLeft();
}

// ---- Arts of the treasure's defence ------------------------------------------------------------------------------------

Ids allArts() {
    List<int> ids = simpleSkillSystem2::castable();
    for (const int id : SD::fbshentong_dic.keys()) ids.add(id);
    return idsOf(ids);
}

// A unit before the middle of the wall must reach those behind it, with the hero far away. What the shop does not offer
// is taught to a worker, who casts nothing of his own.
void tryArt(const std::string& id) {
    constexpr int kDefence = 30326, kAnswersHits = 40103;  // a stage; an art
    constexpr double kLongest = 40;    // s; those that strike at random take their time
    game.fightSceneId = 1;             // the first layer
    Arena arena(kDefence, [](int i) { return Vec2{18 + 1.5f * float(i % 9), 15.8f + 1.3f * float(i / 9)}; });
    benmingCopyManager& defence = *game.fightCtrl->benmingCopyScene;
    const bool offered = SD::fbshentong_dic.has(number(id));
    Player::run("stand cell2");
    arena.play(0.1);
    arena.forgetSkills();
    if (const std::string refusal = defence.build(offered ? UnitKind{UnitKind::Art, number(id)} : UnitKind{UnitKind::Worker, 1}); !refusal.empty()) throw Failure(refusal);
    bmGeZi& cell = *defence.curBMGeZi;
    simpleSkillSystem2& skills = cell.npcHero->need<simpleSkillSystem2>();
    if (!offered) skills.bBeenSkill = false, skills.AddSkill(number(id));
    Player::run("stand yardLow");
    arena.watch();
    for (const double end = Time::real() + kLongest; !arena.enemyWasReached(); arena.play(0.2)) {
        if (Time::real() > end) throw Failure("reaches nobody");
        if (number(id) == kAnswersHits && arena.hero().shentong111) arena.hero().shentong111->doSkill();  // nothing hits him here
    }
    defence.remove(cell);
    arena.expectNothingLeft();
}

const Walks walks{
    {"screen", allScreens, tryScreen, {"new", "rich"}},
    {"panel", allPanels, tryPanel, {"rich"}},
    {"hero", [] { return idsOf(SD::hero_Dic.keys()); }, tryHero},
    {"skill", allSkills, trySkill},
    {"perk", allPerks, tryPerk},
    {"art", allArts, tryArt},
    {"weapon", [] { return idsOf(SD::shenbing_skillInfo_Dic.keys()); }, tryWeapon},
};

}  // namespace

Button* wayOut() {
    Button* found = nullptr;
    Object::findInScene("Canvas")->eachBelow<Button>([&](Button& button) {
        const std::string& name = button.object().name();
        const bool closes = name.find("lose") != name.npos;    // "Close" and "close"
        const bool leaves = button.sound == "closePanelA" || closes || name == "btnBack" || name == "btnSkip";
        if ((leaves || (!found && name == "btnA")) && Pointer::refusal(button).empty()) found = &button;
    }, false);
    return found;
}
