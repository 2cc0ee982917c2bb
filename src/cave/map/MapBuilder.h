#pragma once
#include "cave/ModelDongFu.h"

// The map builder: lays out the model's chosen site, from its record or for the first time, and sets everybody going.
// `travellers` are the residents as they left another site in this visit.
void controllerInsideMap(const List<Shared<NpcAttribute>>& travellers);
