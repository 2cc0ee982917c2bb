#pragma once
#include "engine/object/Object.h"

class charStatus;

// Turns upright swords about their parent for one step, and shows the first so many.
void circleSwords(const List<Ref<Object>>& jians, float degreesASecond, int shown);

// Some heroes keep a full ring of swords for their button: it stops no hits for them.
bool holdsSwords(const charStatus& hero);
