#pragma once
#include "cave/ModelDongFu.h"
#include "core/widgets/ScreenKit.h"

class BuildingFunc;

// Panels of the cave are templates of its bundle, made of the common frames. Each opening makes a new one in place of
// the last of that name. showTips and showConfimPanel work as everywhere.
Object& openCavePanel(std::string_view name);
void closeCavePanel(Object& panel);                    // fades, deaf to taps, and is destroyed; btnClose does the same
void OnClickTip(int subject);                          // help, by a building's Type2; 34 satiety

// The staffing row of a building's panel (like=renzhiRander): who works there, to assign or to release.
class renZhiRander : public Component {
public:
    Ref<Text> name, status;
    Ref<Image> head;
    Ref<Button> btnSelect, btnDelete;
    FIELDS(name, status, head, btnSelect, btnDelete)

    Ref<BuildingFunc> building;
    std::function<void()> changeNpc;                   // after she was assigned or released
    void made() override;

private:
    script_npc* worker() const;
    void choose();
    void changed();
    bool justAssigned = false;                         // since the panel opened: she may then be released from a running job, too
};

// What every card of a resident shows: head, name, realm, job and, of a mortal, her experience (like=residentCard).
void showResident(Object& card, const script_npc& npc);

// A resident's head: the first tap chooses her. A shade drains from it while she is away on a bounty (template UI_NpcHeadIcon).
class UI_NpcHeadIcon : public Button {
public:
    Ref<Image> outside, npcHeadImage;
    Ref<Text> txtRealm;
    FIELDS_AFTER(Button, outside, npcHeadImage, txtRealm)

    void Init(script_npc& npc, std::function<void()> callBack);
    void poll() override;

private:
    Ref<script_npc> curNpc;
    std::function<void()> onClick;
};
