/*
 * Plays a padlock's two animations from one clock, the seconds since the last tap, with pressable
 * telling them apart. While it is true, a tap rattles the lock and gives the tip or calls the
 * guide. Once unLockStatus() has run, a tap clears it, and poll() and bend() turn, grow and fade
 * the lock until the object is destroyed.
 */
#include "sect/screens/zongmenLock1.h"
#include "core/widgets/Dialogs.h"
#include "engine/object/Time.h"

static const Registered<zongmenLock1> entry("zongmenLock1");

static constexpr float kRattles = 0.4f, kSprings = 0.45f;  // s: a locked one after a tap, an unlocked one as it opens

void zongmenLock1::made() {
    onTap([this] { tapped(); });
}

float zongmenLock1::sinceTap() const { return float(Time::real() - tappedAt); }

void zongmenLock1::unLockStatus() {
    unlock_status = true;
    sound = "get_itemAwardB";
    rays->activate(true);
    chain->activate(false);
}

void zongmenLock1::tapped() {
    tappedAt = Time::real();
    if (unlock_status) pressable = false;
    else if (!strFunction.empty()) showTips(strFunction);
    else object().sendUp("callGuide", Ref<Object>(object()));
}

void zongmenLock1::poll() {
    const float time = sinceTap();
    if (pressable) {                                   // still closed; else it springs open
        // The swing dies away evenly: its reach is 22 at the tap, 11 after 0.2 s and 0 from 0.4 s
        // on.
        padlock->setLocalAngle(time < kRattles ? 22 * std::sin(time * 40) * (1 - time / kRattles) : 0);
        padlock->setLocalScale(unlock_status ? 1.1f + 0.1f * float(std::sin(Time::real() * 6)) : 1);
    } else if (time < kSprings) {
        padlock->setLocalAngle(-60 * time / kSprings);
        padlock->setLocalScale(1.1f + 1.2f * time / kSprings);
    } else {
        object().destroy();
    }
}

void zongmenLock1::bend(Affine&, Paint& paint) const {
    if (!pressable) paint.tint.a *= clamp(1 - sinceTap() / kSprings, 0.f, 1.f);
}
