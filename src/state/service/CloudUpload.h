#pragma once

// Sends what the player has to the game server, after something worth keeping; nobody is told how it went. The cave
// follows once the server has taken the rest. After a loss (saveHasLoss) it leaves a copy in the cloud as it is.
void autoSaveClound();
void postNpcDataToClound();            // the disciples alone
