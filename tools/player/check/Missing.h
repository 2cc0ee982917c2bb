#pragma once
#include "tables/MissingRows.h"

// All that code and tables name and that is not there: rows, templates, screens, sounds, scripts, hooks, receivers of
// messages. Needs the tables loaded and every bundle open (AllBundles).
Named missingThings(const List<Source>& sources);

Named screensOf(const List<Source>& sources);          // names of all screens that the code opens
Named skillsToLearn();                                 // ids of the skills that perks, the sect and talismans bring
