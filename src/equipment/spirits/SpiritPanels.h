#pragma once
#include "equipment/spirits/qLingRander.h"

// A dialog of the spirit screen: it changes one spirit.
class SpiritPanel : public Component {
public:
    void Init(const spirits::Spirit& one, std::function<void()> tell);  // shows it; tell: called after each change

protected:
    virtual void fill() = 0;                           // shows `spirit` as it is now
    void done() { object().activate(false), changed(); }

    spirits::Spirit spirit;
    std::function<void()> changed;
};

// Shows attack and hit points, as far as the spirit's kind has them; with `rises` also those of its next level.
void showSpiritValues(const QILingData& spirit, BeforeAfter& attr1, BeforeAfter& attr2, bool rises);
std::string spiritLevel(int lv);                       // "10级"
