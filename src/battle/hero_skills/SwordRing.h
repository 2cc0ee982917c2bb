#pragma once
#include "engine/object/Object.h"

class charStatus;

// One step of a ring of upright swords: they turn about their parent, and the first `shown` of them are seen.
void circleSwords(const List<Ref<Object>>& jians, float degreesASecond, int shown);

// True for heroes whose circling swords (40101 and 4010140) wait for their button: those stop no hits. For others each
// stops one and is gone, and a full ring flies off by itself.
bool holdsSwords(const charStatus& hero);
