#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

// A padlock that covers a building's button. After unLockStatus() it waits for one more tap, springs open and is gone.
// Templates: zongmenLock1 and zongmenLock2.
class zongmenLock1 : public Button {
public:
    Ref<Object> padlock, rays, chain;
    FIELDS_AFTER(Button, padlock, rays, chain)
    bool unlock_status = false;                        // unlocked, and waiting for its tap

    void setTips(std::string strTip) { strFunction = std::move(strTip); }  // why it is locked; empty: the guide tells ("callGuide")
    void unLockStatus();

    void made() override;
    void poll() override;
    void bend(Affine& place, Paint& paint) const override;

private:
    void tapped();
    float sinceTap() const;                            // s
    std::string strFunction;                           // what a tap tells while it is locked
    double tappedAt = -1000;                           // Time::real()
};
