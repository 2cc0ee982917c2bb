#pragma once
#include "engine/base/Containers.h"

// Every balance of the player's that is below zero, as "dicCaiLiao.3 is -1": none ever should be. The cave's count while it is open.
List<std::string> debts();
