#pragma once
#include "engine/object/Object.h"

class charStatus;

// One step of a ring of upright swords: they turn about their parent, and the first `shown` of them are seen.
void circleSwords(const List<Ref<Object>>& jians, float degreesASecond, int shown);

// True for heroes who keep a full ring of swords, to send it by their button: it stops no hits for them.
bool holdsSwords(const charStatus& hero);
