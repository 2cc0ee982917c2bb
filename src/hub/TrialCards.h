#pragma once

class Component;

// Disciples who came on trial leave once their time is over; the server's clock counts.
namespace TrialCards {
void end(Component& asker);
}
