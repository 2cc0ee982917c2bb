#pragma once
#include "battle/flow/FightCtrl.h"
#include "config/StageType.h"
#include "state/service/FirstBattle.h"

// Whatever a newcomer fights first tells him how to play.
inline bool tellsHowToPlay(const FightCtrl& fight) { return fight.curStage().type == StageType::Guided || !foughtFirstBattle(game); }
