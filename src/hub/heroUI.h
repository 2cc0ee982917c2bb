#pragma once
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "hub/HubCells.h"
#include "state/service/HeroChoice.h"

struct Feature;
struct GuildInfoResponse;

// The home screen: on the object "HeroPanel" of the scene "Stage". `current()` is none in other scenes.
// Its texts and buttons ask the player's state by themselves; what opens from it stands in HubFeatures.cpp.
class heroUI : public Component {
public:
    static heroUI* current();

    // ---- Anew, after something changed
    void freshUI(bool fromStart = false);              // heroes, treasures and what is chosen; fromStart: unused
    void showSkillList();                              // the treasures to choose from
    void freshTask();                                  // the red marks
    void showGuide() { freshTask(); }                  // the message that comes after a breakthrough
    void showRed();                                    // asks the server how much essence he has, which dungeons cost
    void lookIntoCave();                               // sets caveReadyAt, and lets the residents practise
    static inline double caveReadyAt = INFINITY;       // UTC ms from which something awaits him in the cave, as last seen

    // ---- Heroes and treasures
    void selectHero(int id);                           // shows him; one that he owns stays chosen
    void showHero(int id);                             // he is the hero until home opens again, unless a battle follows
    void selectSkill(int id);
    void onQianDaoSongHero(int heroId);                // a hero just given or bought breaks his lock and is selected; not an advanced form
    void buyCurrentHero();
    void buyCurrentSkill();
    void changeLook();                                 // the hero's next skin

    // ---- What is new, and the guide
    void checkOpenFunction(int selectStageId);         // after a battle: what it has opened
    void openDongFu();                                 // the cave was opened
    void tellRealm();                                  // what the realm just reached has opened
    void checkYinDao();                                // the guide's task, and whether it is done

    void GuildInitial();                               // to found or join one
    void GuildEnter(const GuildInfoResponse& info);
    void showPart(std::string_view name, bool on = true);  // a part of the screen, such as "hleperPanel"

    static void fields(auto& self, auto&& field) {
        field("listHeroContent", self.listHeroContent);
        field("listSkillContent", self.listSkillContent);
        field("curSkillRanderParent", self.curSkillRanderParent);
        field("curSkillRanderParent2", self.curSkillRanderParent2);
        field("UIHeroParent", self.UIHeroParent);
        field("UIShiNvParent", self.UIShiNvParent);
        field("task_ui", self.taskWindow);
    }
    static void messages(auto&& on) {
        on("selectHero", &heroUI::selectHero);
        on("showHero", &heroUI::showHero);
        on("selectSkill", &heroUI::selectSkill);
        on("showSkillList", &heroUI::showSkillList);
        on("freshTask", &heroUI::freshTask);
        on("showGuide", &heroUI::showGuide);
        on("checkOpenFunction", &heroUI::checkOpenFunction);
        on("openDongFu", &heroUI::openDongFu);
        on("tellRealm", &heroUI::tellRealm);
    }
    void made() override;
    void shown() override;
    void started() override;

private:
    template <class T> T& part(std::string_view name) const;  // the component of that node
    void bindFeatures();
    void press(const Feature& feature);
    void showPlayer();
    void showChoice();
    void UIAutoReSize();
    bool narrow = false;                               // the closer arrangement is on
    Dict<std::string, Vec2> wide;                      // what that has replaced
    void askEvents();
    void noteEvents();                                 // how long each lasts, by what the server told last
    void askPasses();
    Task showFigure();
    void showOpened(const List<std::string_view>& features);  // names of buttons or inner doors
    void openTask();
    void claimTask();
    void goToTask();

    Ref<Object> listHeroContent, listSkillContent;
    Ref<Object> curSkillRanderParent, curSkillRanderParent2;  // where the chosen treasure is shown: on home, and in the window of treasures
    Ref<skillIconRander> curSkillRander, curSkillRander2;
    Ref<Object> UIHeroParent, UIShiNvParent;           // where the hero's figure stands, and the maid of one hero
    Ref<Object> taskWindow;
    std::string figure;                                // name of the hero's figure on the screen, with its skin
    Task standing;                                     // puts the next figure there
    bool eventsTold = false;                           // by the server, since the screen was shown
    bool taskDone = false;                             // that of the guide
    List<std::string_view> marked;                     // buttons, see HomeMark
};
