#pragma once
#include "engine/object/Object.h"
#include "online/web/Account.h"

// Sends the player and then the cave, both as they are now. The server keeps the two or, if one doesn't come, neither.
enum class Upload {
    Done, Refused, CaveRefused,
    Unheard,                           // no answer
    FoundLoss,                         // the cave's file was damaged; nothing was sent
    HeldBack,                          // only by autoSaveClound
};
const char* whyNotUploaded(Upload how);  // for the player
void uploadSave(Component& asker, std::function<void(Upload)> done);

// Uploads without being asked, after something worth keeping. It holds back after a loss (saveHasLoss) while the cloud has a copy, and
// from one that has come further or that another device has sent since.
void autoSaveClound(std::function<void(Upload)> done = [](Upload) {});
void knowCloudCopy(int64_t savedAt);   // (UTC s) the copy uploaded then is the player's save now, or was made of it
// What the cloud has, and whether another device has sent that since this one last sent or took a copy; none: that wasn't to be heard.
void askCloud(Component& asker, std::function<void(const CloudInfo&, std::optional<bool> isAnothers)> then);
void postNpcDataToClound();            // the disciples alone
