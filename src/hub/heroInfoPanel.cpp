/*
 * Fills the pages about the chosen hero while the panel is being made, and afterwards only turns
 * the wheel that picks the page on show. A tap merely notes how many tabs have to pass. From then
 * on frame() turns the wheel a little at a time and moves the front entry of `tabs` to the back
 * whenever one has passed. The order of that list is the shared state: place() takes the positions
 * from it, and showPage() shows the page whose tab is in front.
 */
#include "hub/heroInfoPanel.h"
#include "config/Heroes.h"
#include "config/Skills.h"
#include "engine/object/Time.h"
#include "state/Player.h"
#include "state/service/HeroChoice.h"

const Registered<heroInfoPanel> infoEntry("heroInfoPanel");

namespace {

std::string gold(const std::string& words) { return "<color=#FBE6AE>" + words + "</color>"; }

std::string story(const heroInfo& hero) {              // an advanced form has its first form in `under`
    return hero.desc2 + (hero.under < 1 ? "" : "\n" + gold("进阶专属") + "  解锁之后，便可与" + SD::hero_Dic.at(hero.under).name + "互换。");
}

// A hero's constellation points count from 1; null behind the last.
const mingZuo* pointOf(const heroInfo& hero, int point) { return SD::mingZuo.find(hero.id * 10 + point); }
// isHerounLock is true for a hero the player has, despite its name. Such a hero counts one lit
// point even when none is stored; one he lacks and has no points for counts 0.
int litPoints(const heroInfo& hero) { return std::max(game.dicHeroMingZuo.get(hero.id, 0), isHerounLock(game, hero.id) ? 1 : 0); }

// What he can do, with his first point: it is lit as soon as he is unlocked.
std::string arts(const heroInfo& hero) {
    const mingZuo* first = pointOf(hero, 1);
    // Looks up the point after the last lit one. When all are lit there is none, and the closing
    // hint is left out.
    const bool moreToCome = pointOf(hero, litPoints(hero) + 1);
    return hero.desc + (first ? "\n" + gold(first->name) + "  " + first->desc + (moreToCome ? "\n其余绝技随命座逐一开启。" : "") : "");
}

// Explains words of the points that only other pages explain: buffs and arts, by their ids.
std::string termsIn(const std::string& points) {
    constexpr std::pair<const char*, int> kBuffs[] = {{"剑气", 9}, {"闪电", 13}, {"迅雷", 16}, {"刀灵", 5008}};
    struct Art { const char *word, *otherWord; int skill; };
    constexpr Art kArts[] = {{"御剑", "剑潮", 40101}, {"雷龙", "雷龙", 40501}};
    // A plain search for the bytes, so a word has to stand in the points exactly as the tables
    // above spell it.
    const auto has = [&](const char* word) { return points.find(word) != points.npos; };
    std::string out;
    for (const auto& [word, buff] : kBuffs)
        if (has(word)) out += "\n" + gold(word) + "  " + SD::skillbuff_dic.at(buff).desc;
    // Two words can lead to one art; it is still explained once, under the name from its own row.
    for (const Art& art : kArts)
        if (const skillConfig& skill = SD::skillInfo_Dic.at(art.skill); has(art.word) || has(art.otherWord)) out += "\n" + gold(skill.name) + "  " + describe(game, skill);
    return out.empty() ? out : "\n\n<size=25>" + gold("释义") + "</size>" + out;
}

// Constellation points: those that are lit stand out.
std::string constellations(const heroInfo& hero) {
    std::string out;
    const int lit = litPoints(hero);
    // Rows are keyed by hero id times 10 plus the point, so hero 3 has 31, 32 and so on. The first
    // gap ends the list, so a point behind a gap would not show.
    for (int point = 1; const mingZuo* row = pointOf(hero, point); ++point)
        out += std::string(out.empty() ? "" : "\n") + (point <= lit ? "<color=#FBE6AE>" : "<color=#9FB0AE>") + "<size=25>" + row->name + "</size></color>\n" + row->desc;
    return out.empty() ? "这位角色还没有命座。" : out + termsIn(out);
}

std::string bonds(const heroInfo& first) {             // with the companion, and the forms that are one person
    std::string out = "<color=#FBE6AE><size=25>" + SD::hero_Dic.at(first.companion).name + "</size></color>\n" + first.bond;
    for (const int son : first.sons) out += "\n<color=#FBE6AE>" + SD::hero_Dic.at(son).name + "</color>  " + SD::hero_Dic.at(son).desc;
    return out;
}

}  // namespace

void heroInfoPanel::made() {
    imgLunPan->eachChild([this](Object& tab) {
        if (!tab.get<Button>()) return;                // the wheel's rim is no tab
        tabs.add(tab);
        tab.need<Button>().onTap([this, tab = Ref<Object>(tab)] { tap(*tab); });
    });
    btnExit->onTap([this] { object().destroy(); });
    // This sets the shared choice as well, so the hero shown here is the chosen one from then on.
    if (!game.curHero) game.curHero = SD::hero_Dic.at(1);
    const heroInfo& hero = *game.curHero;
    const auto set = [this](const char* path, std::string text) { pages->find(path)->need<Text>().set(std::move(text)); };
    object().findBelow("portrait")->need<Image>().setPicture(hero.pic + skinSuffix(game, hero.id));
    set("btn1/name", fullName(hero));
    set("btn1/story", story(hero));
    set("btn1/skill", arts(hero));
    for (const auto& [bonus, value] : {std::pair{"hp", hero.addHp}, {"attack", hero.addAttack}, {"speed", hero.addSpeed}})
        set(("btn1/bonuses/" + std::string(bonus) + "/value").c_str(), "+" + std::to_string(value));
    pages->find("btn2")->getBelow<Text>()->set(constellations(hero));
    // Bond, companion and sons are read from the first form, so the page is the same whichever
    // form is chosen.
    const heroInfo& first = SD::hero_Dic.at(formAt(hero, 0));
    pages->find("btn3")->getBelow<Text>()->set(bonds(first));
    pages->find("btn3/companion")->need<Image>().setPicture(SD::hero_Dic.at(first.companion).pic);
    // frame() does nothing until a tap, so the tabs have to be put in place here.
    place();
    showPage();
}

void heroInfoPanel::tap(Object& tab) {
    // The index is the number of tabs ahead: the third tab has index 2, so two have to pass. The
    // current tab has index 0 and starts nothing.
    if (left == 0) left = tabs.indexOf(tab);
}

void heroInfoPanel::frame() {
    if (left == 0) return;
    turned += kSpeed * Time::delta();
    Object& rim = *imgLunPan->find("rim");
    rim.setLocalAngle(rim.localAngle() - kSpeed * Time::delta());
    // At 40 degrees a second a tab takes 0.3 s for its 12 degrees. Any excess is dropped, so the
    // tabs come to rest exactly on their places.
    if (turned >= kApart) {
        turned = 0;
        tabs.add(tabs[0]);
        tabs.removeAt(0);
        if (--left == 0) showPage();
    }
    place();
}

void heroInfoPanel::place() {
    constexpr float kTop = 168;                        // degrees on the rim, where the current tab stands: the top of what is seen of the wheel
    const float radius = sizeOf(*imgLunPan).x / 2;
    // With nothing turned, tab 1 stands at 168 + 12 = 180 degrees. After 12 degrees it has reached
    // 168, just where index 0 puts it once the list has moved on, so nothing jumps.
    for (int i = 0; i < tabs.count(); ++i) tabs[i]->setLocalPosition(Vec2::towards(kTop + kApart * float(i) - turned) * radius);
}

void heroInfoPanel::showPage() {
    for (int i = 0; i < tabs.count(); ++i) {
        Button& button = tabs[i]->need<Button>();
        button.surface = i == 0 ? "jade" : "paper";
        tabs[i]->setLocalScale(i == 0 ? 1.25f : 1);
        if (Object* page = pages->find(tabs[i]->name())) page->activate(i == 0);
    }
}
