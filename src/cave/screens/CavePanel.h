#pragma once
#include "cave/ModelDongFu.h"
#include "core/widgets/ScreenKit.h"

class BuildingFunc;

// Panels of the cave are templates of its bundle, made of the common frames. Each opening makes a new one in place of
// the last of that name. showTips and showConfimPanel work as everywhere.
Object& openCavePanel(std::string_view name);
void closeCavePanel(Object& panel);                    // fades it, deaf to taps, and destroys it; its btnClose does the same
constexpr int kSatietyHelp = 34, kJobsHelp = 103, kWorkLevelHelp = 107;  // subjects of the help; that of a building is its Type2
void OnClickTip(int subject);                          // opens the help's pages on it, if there are any

// The staffing row of a building's panel (like=renzhiRander): who works there, to assign or to release.
class renZhiRander : public Component {
public:
    Ref<Text> name, status;
    Ref<Image> head;
    Ref<Button> btnSelect, btnDelete;
    FIELDS(name, status, head, btnSelect, btnDelete)

    Ref<BuildingFunc> building;                        // set by BuildingFunc as the panel opens
    std::function<void()> changeNpc;                   // called after a resident was assigned or released; may be empty
    void made() override;

private:
    script_npc* worker() const;                        // null: nobody is assigned
    void choose();                                     // opens the list of residents to assign one
    void changed();
    bool justAssigned = false;                         // in this panel: that resident may be released even from a running job
};

// Fills what every card of a resident shows: head, name, realm, job and, of a mortal, her work experience (like=residentCard).
void showResident(Object& card, const script_npc& npc);

// A resident's head on the bounty board. A shade drains from it while she is away on a bounty (template UI_NpcHeadIcon).
class UI_NpcHeadIcon : public Button {
public:
    Ref<Image> outside, npcHeadImage;                  // outside: the shade
    Ref<Text> txtRealm;
    FIELDS_AFTER(Button, outside, npcHeadImage, txtRealm)

    void Init(script_npc& npc, std::function<void()> callBack);  // callBack: runs once, at the first tap while she is at home
    void poll() override;

private:
    Ref<script_npc> curNpc;
    std::function<void()> onClick;
};
