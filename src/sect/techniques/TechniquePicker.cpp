/*
 * Shows the lists from which techniques and talismans are picked, and the panel that describes a
 * single technique. pickTechnique() opens a screen and calls Init(), which sets the type that
 * decides nearly everything else: title, tabs, list, and whether the button wears or trains.
 * Choosing a row runs showTips(), which stores the art in chosen, fills the details and calls
 * refresh() to set the button and the red dot. The button acts on chosen through the functions in
 * techniques, and the opener hears "fresh" when the list is hidden.
 */
#include "sect/techniques/TechniquePicker.h"
#include "battle/skills/fufaSkill.h"
#include "config/C.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "core/widgets/Cells.h"
#include "core/widgets/ScreenKit.h"
#include "sect/disciples/npcCtrl.h"
#include "sect/techniques/TechniqueCells.h"
#include "state/GameRuning.h"

namespace {

// All that there is to say of a technique, line by line. Template: techniqueLines.
struct TechniqueLines : Component {
    Ref<Text> txtDesc, shuliandu, shuliandunum, txtTime, txtNext;
    Ref<Slider> Spirit_Slider1;
    Ref<Object> listBuffContent, listShuLianDuContent, progress;
    FIELDS(txtDesc, shuliandu, shuliandunum, txtTime, txtNext, Spirit_Slider1, listBuffContent, listShuLianDuContent, progress)

    // byRealm: lists the damage in each realm, in place of how far the player has mastered the art.
    void show(const Technique& art, bool byRealm) {
        txtDesc->set(art.describe() + art.company());
        fillList<buffInfoRander>(*listBuffContent, "techniqueBuffLine", art.buffs, [](buffInfoRander& line, int id) { line.Init(id); });
        listBuffContent->activate(!art.buffs.empty());
        progress->activate(!byRealm);
        txtNext->object().activate(!byRealm && art.kind == Technique::ShenTong);
        if (!byRealm) showProgress(art);

        // The marked number is a level for a mind art and a realm for an ability. An ability shown
        // without byRealm gets an empty list, which showLines() hides.
        if (art.kind == Technique::XinFa) showLines(masteryLines(art), art.level());
        else showLines(byRealm ? realmLines(art) : List<std::string>(), realmOf(game.lv));
    }

    void showProgress(const Technique& art) {
        // An art that needs no more experience is at its top. The bar must then be set to full
        // directly, since the division below would be by 0; otherwise 250 gathered of 1000 gives
        // 0.25.
        const bool top = art.needExp() == 0;
        shuliandu->set("熟练度：" + C::getXinFaShuLianDu(art.level()));
        shuliandunum->set(top ? "" : art.ripe() ? "去练功房进阶" : std::to_string(art.gathered()) + "/" + std::to_string(art.needExp()));
        Spirit_Slider1->set(top ? 1 : float(art.gathered()) / float(art.needExp()));
        if (art.kind == Technique::ShenTong)
            txtNext->set(top ? "已修至最高境界" : C::getColor("下一重 · " + C::getXinFaShuLianDu(art.level() + 1), "#1F6F62") + "\n" + art.describe(true));
    }

    void showTime(const std::string& words) {
        txtTime->set(words);
        txtTime->object().activate(!words.empty());
    }

    static List<std::string> masteryLines(const Technique& art) {
        List<std::string> lines;
        // The count is read before the line is added, so the first value is labelled as level 1.
        for (const std::string& value : art.valuesByLevel()) lines.add(C::getXinFaShuLianDu(lines.count() + 1) + "：" + value);
        return lines;
    }

    static List<std::string> realmLines(const Technique& art) {
        constexpr int kRealms = 8;
        const skillConfig& skill = SD::skillInfo_Dic.at(SD::zongmen_shentong_dic.at(art.id).skillid);
        List<std::string> lines;
        // The damage look-up counts realms from 0 and the realm's name from 1, hence the + 1 in
        // the label alone.
        for (int realm = 0; realm < kRealms; ++realm)
            lines.add(C::getJinJIeName(realm + 1) + "期：" + std::to_string(skill.getHateByJingjie(realm)) + "伤害");
        return lines;
    }

    // marked: the line of the player's present level or realm, from 1.
    void showLines(const List<std::string>& lines, int marked) {
        fillList<shuLianDuRander>(*listShuLianDuContent, "shulianduInfoRander", lines,
                                  [&](shuLianDuRander& line, const std::string& words) { line.init(words, --marked == 0); });
        listShuLianDuContent->activate(!lines.empty());
    }
};

void showHead(DetailHead& head, const Technique& art) {
    const std::string kind = C::elementName(art.xi) + (art.kind == Technique::ShenTong ? "神通" : "心法"), cooldown = art.cooldown();
    head.show(art.icon, frameOfGrade(art.quality), art.name, gradeName(art.quality) + " · " + kind + (cooldown.empty() ? "" : "\n" + cooldown), true);
}

// A learnt technique in the list. Template: equipShentongRander.
struct equipShenTongRander : Component {
    Ref<gongFaRander> icon;
    Ref<Text> txtName, txt_xinFa_shuliandu, txtGrade;
    Ref<Image> imgHasEquiped;
    FIELDS(icon, txtName, txt_xinFa_shuliandu, txtGrade, imgHasEquiped)

    void Init(const Technique& art) {
        icon->show(art);
        txtName->set(art.name);
        txtGrade->set(gradeName(art.quality) + " · " + C::elementName(art.xi));
        txt_xinFa_shuliandu->set("熟练度：" + C::getXinFaShuLianDu(art.level()));
        // The condition keeps its own copy of the art, and worn() reads the player's records each
        // time, so the mark follows a change without the row being filled again.
        imgHasEquiped->visibleIf([art] { return art.worn(); });
    }
};

bool isTraining(ArtList list) { return list == ArtList::TrainXinFa || list == ArtList::TrainShenTong; }

// The list from which a technique is put on or into training, or a talisman is put on.
struct selecGongFaPanel : Component {
    Ref<TabBar> buttonSelectType;                      // by element; the first shows all
    Ref<ListView> listContent, listTalismans;
    Ref<Image> detail;
    Ref<DetailHead> head;
    Ref<TechniqueLines> lines;
    Ref<Button> btnEquip;
    FIELDS(buttonSelectType, listContent, listTalismans, detail, head, lines, btnEquip)
    ArtList type = ArtList::WearShenTong;
    Ref<Object> root;                                  // hears "fresh" when the list closes
    Technique chosen;
    int next = 0;                                      // what he should put on or train, marked with a red dot; 0: nothing

    bool trains() const { return isTraining(type); }
    int kind() const { return type == ArtList::WearShenTong || type == ArtList::TrainShenTong ? Technique::ShenTong : Technique::XinFa; }

    void made() override {
        buttonSelectType->onChosen([this](int) { listTechniques(); });
        // A tab without arts has no chosen row, so the details, which would still tell of an
        // earlier art, are hidden.
        detail->visibleIf([this] { return listContent->object().active() && listContent->chosen() >= 0; });
        partOf<RedDot>(btnEquip->object(), "helps").visibleIf([this] { return next > 0 && chosen.id == next; });
        btnEquip->onTap([this] { trains() ? train() : askToToggle(); });
    }

    void hidden() override {
        if (root) root->send("fresh");
    }

    void Init(ArtList list, Object& opener, int art) {
        // The type must be set first, as kind(), trains() and refresh() depend on it. The list
        // must be filled before choose(), which picks a row by its index.
        type = list;
        root = opener;
        const bool talismans = type == ArtList::Talismans;
        object().need<Window>().title = talismans ? "符法" : kind() == Technique::ShenTong ? "神通" : "心法";
        buttonSelectType->object().activate(!talismans);
        listContent->object().activate(!talismans);
        listTalismans->object().activate(talismans);
        if (talismans) return listMadeTalismans(art);
        listTechniques();
        // The wanted art may be of another element than the open tab. Tab 0 holds all elements, so
        // the second try finds any learnt art of this kind.
        if (art > 0 && !choose(art)) buttonSelectType->choose(0), choose(art);
    }

    bool choose(int art) {                             // false: it isn't in the present tab
        // Repeats the query that filled the list in order to turn an id into a row index. The
        // order depends on what is worn, so the index fits only while nothing has been put on or
        // taken off since the filling.
        const List<Technique> arts = techniques::learntOf(kind(), buttonSelectType->chosen());
        const auto found = std::ranges::find(arts, art, &Technique::id);
        if (found != arts.end()) listContent->choose(int(found - arts.begin()));
        return found != arts.end();
    }

    void listTechniques() {
        listContent->rewind();
        // toggle() calls refresh() and not this method, so a row keeps its place while the player
        // puts arts on and off.
        listContent->fill<equipShenTongRander>(techniques::learntOf(kind(), buttonSelectType->chosen()),
                                               [this](equipShenTongRander& cell, const Technique& art) { showRow(cell, art); },
                                               [this](const Technique& art) { showTips(art); });
    }

    void showRow(equipShenTongRander& cell, const Technique& art) {
        cell.Init(art);
        // The chosen row bears no dot, because the dot is then on the button.
        partOf<RedDot>(cell.object(), "helps").visibleIf([this, art] { return art.id == next && art.id != chosen.id; });
    }

    static List<Shared<oneFu>> usableTalismans() {
        // Works on a copy, so erasing the talismans without a core rune leaves the player's own
        // list as it is. Filling and scrolling both use this method, which keeps their indices
        // alike.
        List<Shared<oneFu>> usable = game.danyaoSys.lstFuFa;
        std::erase_if(usable, [](const Shared<oneFu>& talisman) { return fufaSkill::coreRune(*talisman) < 1; });
        return usable;
    }

    void listMadeTalismans(int first) {                // their cells belong to the talismans' own screens
        listTalismans->fill(usableTalismans(), [](Object& row, const Shared<oneFu>& talisman) { row.send("Init", talisman); });
        // Set here so that frame() sees no change at its first run; otherwise it would at once
        // scroll away from the talisman asked for in first.
        next = techniques::nextTalisman();
        bringIntoSight(first > 0 ? first : next);
    }

    void bringIntoSight(int talisman) {
        const List<Shared<oneFu>> usable = usableTalismans();
        const auto found = std::ranges::find(usable, talisman, [](const Shared<oneFu>& one) { return one->onlyId; });
        if (found != usable.end()) listTalismans->scrollTo(int(found - usable.begin()));
    }

    void frame() override {                            // scrolls when the red dot has moved to another talisman
        if (type != ArtList::Talismans) return;
        // exchange() stores the new id and returns the old one, so the list scrolls once for each
        // change and the player can scroll freely in between.
        if (const int now = techniques::nextTalisman(); std::exchange(next, now) != now) bringIntoSight(now);
    }

    void showTips(const Technique& art) {
        chosen = art;
        showHead(*head, art);
        lines->show(art, false);
        lines->showTime(trains() ? techniques::untilPerfect(art) : "");
        refresh();
    }

    void refresh() {
        const std::optional<Technique> toTrain = trains() ? techniques::nextToTrain() : std::nullopt;
        // The art to train next may be of the other kind. This list can't show it, so next becomes
        // 0 and no dot appears.
        next = !trains() ? techniques::nextToWear(kind()) : toTrain && toTrain->kind == kind() ? toTrain->id : 0;
        const bool takesOff = !trains() && chosen.worn();
        const bool perfect = trains() && chosen.needExp() == 0;
        btnEquip->pressable = !perfect;
        // The order of the cases matters: a perfect art can't be trained further, and only a list
        // for wearing can offer to take one off.
        btnEquip->label = perfect ? "已圆满" : trains() ? "练功" : takesOff ? "卸下" : "装备";
        btnEquip->surface = takesOff ? "paper" : "jade";
    }

    void askToToggle() {
        const std::string question = techniques::questionBefore(chosen);
        if (question.empty()) return toggle();
        // The answer comes later, when this panel may be gone, so the callback holds a Ref and
        // checks it before use.
        showConfimPanel(question, [self = Ref<selecGongFaPanel>(this)] { if (self) self->toggle(); });
    }

    void toggle() {
        // An empty tip means that the art was put on; refusals and removals return words. The ::
        // is needed because the member showTips() hides the free function.
        if (const std::string tip = techniques::toggle(chosen); !tip.empty()) ::showTips(tip);
        refresh();
    }

    void train() {
        // The art goes into training before the list closes, so the opener already finds the new
        // state when it hears "fresh".
        techniques::train(chosen);
        object().activate(false);
    }
};

struct shentongTipsPanel : Component {
    Ref<DetailHead> head;
    Ref<TechniqueLines> lines;
    FIELDS(head, lines)

    void showTips(const Technique& art) {
        showHead(*head, art);
        lines->show(art, true);
    }
};

const Registered<TechniqueLines> linesEntry("TechniqueLines");
const Registered<equipShenTongRander> cellEntry("equipShenTongRander");
const Registered<selecGongFaPanel> pickerEntry("selecGongFaPanel");
const Registered<shentongTipsPanel> tipsEntry("shentongTipsPanel");

}  // namespace

// The list for training is a screen with a name of its own, as the guide's hand points to selectGongFaPanel, for arts to wear.
void pickTechnique(ArtList list, Object& root, int art) {
    Object* screen = isTraining(list) ? openScreen("trainGongFaPanel") : openScreen("selectGongFaPanel");
    screen->need<selecGongFaPanel>().Init(list, root, art);
}

void showTechniqueTips(const Technique& art) { openScreen("shentongTipsPanel")->need<shentongTipsPanel>().showTips(art); }
