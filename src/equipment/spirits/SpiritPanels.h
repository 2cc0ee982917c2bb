#pragma once
#include "equipment/spirits/qLingRander.h"

// The dialogs of the spirit screen. Each shows itself for one spirit, and tells `changed` of what it has done.
class SpiritPanel : public Component {
public:
    void Init(const spirits::Spirit& one, std::function<void()> tell);

protected:
    virtual void fill() = 0;
    void done() { object().activate(false), changed(); }

    spirits::Spirit spirit;
    std::function<void()> changed;
};

// Attack and hit points, as far as its kind has them; with `rises` also those of its next level.
void showSpiritValues(const QILingData& spirit, BeforeAfter& attr1, BeforeAfter& attr2, bool rises);
std::string spiritLevel(int lv);                       // "10级"
