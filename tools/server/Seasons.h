#pragma once
#include "online/web/Events.h"

// When the events are open: assets/server/calendar.json. From its date on one round follows another, and in each round
// an event has its days. One that is left out never opens.

enum class Event { MayDay = 1, BossTrial = 4, NewYear = 5 };  // those whose rules go by their days

void loadSeasons(const std::string& file);             // throws when it can't be read or breaks a rule
List<OpenEvent> openEvents();
bool isOpen(Event event);
void needOpen(Event event);                            // refuses the call
int thisRound();                                       // the first day of the round that is on
int daysLeft(Event event);                             // today included

// Numbers only the days on which it is open, so that its last day is the yesterday of its next opening.
int openDay(Event event);
