#pragma once

class Component;

// Disciples who came on trial leave once their time is over; the server's clock counts.
namespace TrialCards {
void end(Component& asker);
}

struct npcInfo;
void popInRealDongFu(const npcInfo& disciple);         // out of the cave's file
