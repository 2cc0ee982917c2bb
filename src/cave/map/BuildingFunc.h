#pragma once
#include "cave/map/Things.h"

// What a finished building does; it stands behind the script_build of its template. By itself it offers the player
// the template `panel` (like=buildingPanel) and takes no workers. docs/cave.md tells how one is added.
class BuildingFunc : public Basefunc {
public:
    std::string panel;
    FIELDS_AFTER(Basefunc, panel)

    script_build& build() const { return object().need<script_build>(); }
    BuildAttribute& record() const { return *build().buildAttribute; }
    const BuiltDongFu& row() const { return build().row(); }
    bool finished() const { return build().buildAttribute && build().finished(); }  // frame() and step() must ask
    script_npc* worker() const;                        // who is assigned to it; null: nobody

    virtual void InitAction() {}                       // once: as it is finished, or as a finished one is back from the save
    virtual void pulledDown() {}                       // it has left the model's list
    virtual std::string fateOfGoods() const { return ""; }  // a line on what lies ready in it, for who pulls it down
    virtual void FuncOpenEvent(Object&) {}             // its new panel, with picture, name, help and staffing row filled in
    void FuncCloseEvent();

    Answer CooperRequire(const script_npc& npc) const override;
    void OpenPanelEvent() override;

    int secondsOfJob() const;                          // since startTime; never below 0
    bool admits(const script_npc& npc) const;          // the assigned one, free to come, while there is room

protected:
    BaseAttribute& progress() const override { return record(); }
    Ref<Object> openPanel;
};
