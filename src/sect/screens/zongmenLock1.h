#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// A padlock over a building, which takes its taps. Once it is unlocked it waits for one more, springs open and is gone.
// Templates: zongmenLock1 and zongmenLock2.
class zongmenLock1 : public Button {
public:
    Ref<Object> padlock, rays, chain;
    FIELDS_AFTER(Button, padlock, rays, chain)
    bool unlock_status = false;                        // unlocked, and waiting for its tap

    void setTips(std::string strTip) { strFunction = std::move(strTip); }
    void unLockStatus();

    void made() override;
    void poll() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    void tapped();
    float sinceTap() const;
    std::string strFunction;                           // what a tap tells while it is locked
    double tappedAt = -1000;                           // real time
};
