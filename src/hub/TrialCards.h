#pragma once

class Component;

// Disciples who came on trial, by a card from an event's shop (`isInspectCard`), leave once their time is over; the server's clock counts.
namespace TrialCards {
void end(Component& asker);  // asks only while there are any; each answer also saves and uploads, even when nobody leaves
}
