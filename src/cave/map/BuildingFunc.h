#pragma once
#include "cave/map/Things.h"

// What a finished building does. In the building's template it follows the script_build. Unless a derived class says
// otherwise, the player can open its panel, and nobody works there. docs/cave.md tells how one is added.
class BuildingFunc : public Basefunc {
public:
    std::string panel;                                 // name of its template (like=buildingPanel)
    FIELDS(panel)

    script_build& build() const { return object().need<script_build>(); }
    BuildAttribute& record() const { return *build().buildAttribute; }
    const BuiltDongFu& row() const { return build().row(); }
    bool finished() const { return build().buildAttribute && build().finished(); }  // frame() and step() also run before, and must ask
    script_npc* worker() const;                        // who is assigned to it; null: nobody

    virtual void InitAction() {}                       // once: when it is finished, or comes back finished from the save
    virtual void pulledDown() {}                       // the building is gone from the model's list, and about to be destroyed
    virtual std::string fateOfGoods() const { return ""; }  // asked before it is pulled down: what becomes of its products
    virtual void FuncOpenEvent(Object&) {}             // fills the panel just opened; picture, name, help and staffing row are done
    void FuncCloseEvent();                             // closes that panel

    Answer CooperRequire(const script_npc& npc) const override;
    void OpenPanelEvent() override;

    int secondsOfJob() const;                          // since the job's start; never below 0
    bool admits(const script_npc& npc) const;          // she is assigned to it and free to come, and there is room

protected:
    BaseAttribute& progress() const override { return record(); }
    Ref<Object> openPanel;                             // null while it is closed
};
