#pragma once

// Sends what the player has to the game server, after something worth keeping; nobody is told how it went. The cave
// follows once the server has taken the rest.
void autoSaveClound();
void postNpcDataToClound();            // the disciples alone
