#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "state/Cloud.h"

struct CloudInfo;

// Sends the save to the game server, or takes the server's copy in its place.
class panelCloud : public Component {
public:
    Ref<Button> btnClose, btnCloseAll, btnDo;          // btnDo: uploads or downloads
    Ref<Button> btnUndo;               // back to what was there before the last download
    Ref<Text> txtTitle, txt1, txt2, txtTips;           // txt1, txt2: both saves, first the one that would be copied
    Ref<Object> confimPanel;           // asks before an upload replaces a save of a higher level
    Ref<Button> btnCloseConfim, btnOKConfimPanel;      // its no and yes
    Ref<Object> TextUploadTips;        // how to move to another device
    bool isDownLoad = false;

    void Init(bool isDowndLoad);       // true: the panel downloads; false: it uploads
    FIELDS(btnClose, btnCloseAll, btnDo, btnCloseConfim, btnOKConfimPanel, btnUndo, txtTitle, txt1, txt2, txtTips, confimPanel,
           TextUploadTips)
    static void messages(auto&& on) { on("Init", &panelCloud::Init); }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    void askForInfo();                 // what the cloud has
    void showInfo(const CloudInfo& info);
    void showSaves(const std::string& cloud, bool replaces);  // cloud: its save in words. replaces: btnDo would overwrite a save
    void transfer();                   // btnDo
    void confirm();
    void askAfterLoss();
    void upload();
    void download();
    void restore(cloudSaver saved, const std::string& cave);  // puts them into the player's place. cave: the server's reply
    void undo();
    void leave();
    void wait();                       // for the cloud: btnDo rests, and the screen is covered for a few seconds
    void end(const char* tip, bool closes);

    int yunCloudLv = 0;                // the player's level in the cloud; 0: no save there
    int64_t yunSavedAt = 0;            // when that was uploaded, UTC s
    bool isAnothers = false;           // another device has sent the cloud's save since this one last sent or took one
    int iconfimTimes = 0;              // how often he has confirmed to give up a save that has come further
    std::string tips;                  // shown while the panel doesn't wait for the cloud
    bool busy = false;                 // the panel waits for the cloud
    double since = 0;                  // when the wait began; real time, s
};

void addTodayCloundTimes();            // counts the cloud's uses of today. The count goes into the cloud; nothing limits it
