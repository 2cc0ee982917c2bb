#pragma once
#include "engine/base/Containers.h"

// Great bosses of the road who look alike; people of the stories whom nobody is cast as, or whose plate shows another face.
List<std::string> faultsOfLooks();
