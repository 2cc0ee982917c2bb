#pragma once
#include "tables/MissingRows.h"

// All that code and tables name and that is not there: rows, templates, screens, sounds, scripts, hooks, receivers of
// messages. For the running game, with every bundle open.
Named missingThings(const List<Source>& sources);

Named screensOf(const List<Source>& sources);          // all that the code opens
Named skillsToLearn();                                 // by perks, from the sect, on talismans
