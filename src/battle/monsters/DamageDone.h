#pragma once

// Hit points that the hero's side has taken from enemies since this battle was opened, whatever struck them. The damage
// list on the screen knows only skills and buffs.
inline double damageDone = 0;
