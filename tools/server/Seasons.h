#pragma once
#include "online/web/Events.h"

// When the events are open: assets/server/calendar.json. One round follows another (also before the date in that file, on which
// one begins), and in each round an event has its days. One that is left out never opens.

using Event = OpenEvent::Id;

void loadSeasons(const std::string& file);             // throws when it can't be read or breaks a rule
List<OpenEvent> openEvents();
bool isOpen(Event event);
void needOpen(Event event);                            // refuses the call when the event is closed
int thisRound();                                       // the first day of the round that is on, as dayOf() counts
int daysLeft(Event event);                             // today included

// The event's own number of today, for its ranking: only days on which it is open are counted. So from its end until the first
// day of its next opening "yesterday" is its last day, whose places are still paid.
int openDay(Event event);
