#pragma once
#include "state/records/chapterData.h"

// What a visit to the board asks of the player, and does to him. A rehearsal puts a made-up one in his place.
class BoardPlayer {
public:
    virtual ~BoardPlayer() = default;
    virtual int playerLevel() const;
    virtual int artLevel(int art) const;               // 0 unless it is worn
    virtual bool hasGot(int key) const;                // a once-only reward, in his whole life
    virtual void countGot(int key);
    virtual void grant(const std::string& goods);
    virtual void prepareBattle(int copyId, const std::string& expression);
    virtual void save(const Shared<chapterData>& chapter);
};
