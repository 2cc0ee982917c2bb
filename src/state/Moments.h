#pragma once

struct GameRuning;
struct PlayerData;

// A device whose clock was far ahead for a while leaves moments behind that won't pass for years: free draws, stamina,
// furnaces, chores, the cave's jobs and its merchant would wait for them. At a start, and as another save takes the player's
// place, they become now. The ends of what is running stay, and so does up to when the inner view, a disciple's practice and
// the cave were paid: that time would be paid again. The player's own cultivation and the training room do become now: of the
// one an absence pays only some hours, of the other no more than one art can take.
void bringBackMoments(GameRuning& game);
bool bringBackMoments(PlayerData& cave);               // true: something changed
