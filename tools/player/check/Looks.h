#pragma once
#include "engine/base/Containers.h"

// Tells of what looks like something else: bosses of the road who share a drawing, currencies that share a picture, speakers and things
// of the stories with a wrong or changing picture, and people of the stories who have no figure.
List<std::string> faultsOfLooks();
