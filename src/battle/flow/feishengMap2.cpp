#include "battle/flow/FightCtrl.h"
#include "battle/hud/FightTopUI.h"
#include "core/FactroyManager.h"
#include "core/widgets/Lists.h"
#include "engine/ui/Area.h"
#include "state/GameRuning.h"

// The second ascension map: who climbs high enough has won. An arrow shows the way, and a line how much of it is left.
class feishengMap2 : public Component {
    static constexpr float kSummit = 372;            // height of the dais below the gate, in the map's template
    bool isWin = false;
    Ref<Object> arrow;

public:
    void shown() override {
        if (!game.fightCtrl) return;
        arrow = FactroyManager::CreactUIPrefab("tx_fight_feisheng_2_arrow");
        if (!arrow) return;
        arrow->moveTo(&game.fightCtrl->topUI->object(), Object::Keep::Local);
        arrow->setLocalScale(1);
        areaOf(*arrow).position = {};
        arrow->areaChanged();
    }
    void hidden() override {
        FactroyManager::Despawn(arrow);
        arrow = nullptr;
    }
    void step() override {
        if (isWin || !game.fightCtrl) return;
        const float left = kSummit - game.fightCtrl->player->position().y;
        if (arrow) partOf<Text>(*arrow, "left").set("距天门 " + std::to_string(toInt(std::ceil(left))) + "丈");
        if (left > 0) return;
        isWin = true;
        game.fightCtrl->showCopyMapWin(true, 1);       // no boss, yet 1 hit point; the result of an ascension tells of no damage
    }
};
static const Registered<feishengMap2> entry("feishengMap2");
