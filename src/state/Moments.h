#pragma once

struct GameRuning;
struct PlayerData;

// A device whose clock was far ahead for a while leaves moments behind that won't pass for years: free draws, stamina,
// furnaces, chores, the cave's jobs and its merchant would wait for them. They become now. The ends of what is running stay,
// and so does what is paid up to a moment.
void bringBackMoments(GameRuning& game);
bool bringBackMoments(PlayerData& cave);               // true: something changed
