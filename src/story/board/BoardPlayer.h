#pragma once
#include "state/records/chapterData.h"

// What a visit to the board asks of the player, and does to him. A rehearsal puts a made-up one in his place.
class BoardPlayer {
public:
    virtual ~BoardPlayer() = default;
    virtual int playerLevel() const;
    virtual int artLevel(int art) const;               // of a mind art: 1 while it is worn, else 0
    virtual bool hasGot(int key) const;                // a once-only reward, ever; its key is the id of the line that gives it
    virtual void countGot(int key);
    virtual void grant(const std::string& goods);      // "item:count,..."
    virtual void prepareBattle(int copyId, const std::string& expression);  // the jump, which tells how the story goes on after it
    virtual void save(const Shared<chapterData>& chapter);
};
