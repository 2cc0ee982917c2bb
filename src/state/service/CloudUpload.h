#pragma once
#include "engine/object/Object.h"

// Sends the player and then the cave, both as they are now. The server keeps the two or, if one doesn't come, neither.
enum class Upload { Done, Refused, CaveRefused, Unheard, FoundLoss };  // FoundLoss: the cave was damaged; nothing was sent
const char* whyNotUploaded(Upload how);  // for the first three that fail
void uploadSave(Component& asker, std::function<void(Upload)> done);

// The same after something worth keeping; nobody is told how it went. After a loss (saveHasLoss) it leaves a copy in the
// cloud as it is, and always one that has come further or that another device has sent since.
void autoSaveClound();
void knowCloudCopy(int64_t savedAt);   // it has taken the player's place
void postNpcDataToClound();            // the disciples alone
