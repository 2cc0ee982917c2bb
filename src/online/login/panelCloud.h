#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "state/Cloud.h"

// Sends the save to the game server, or takes the server's copy in its place.
class panelCloud : public Component {
public:
    Ref<Button> btnClose, btnCloseAll, btnDo, btnCloseConfim, btnOKConfimPanel;
    Ref<Button> btnUndo;               // back to what was there before the last download
    Ref<Text> txtTitle, txt1, txt2, txtTips;
    Ref<Object> confimPanel, TextUploadTips;
    bool isDownLoad = false;

    void Init(bool isDowndLoad);
    FIELDS(btnClose, btnCloseAll, btnDo, btnCloseConfim, btnOKConfimPanel, btnUndo, txtTitle, txt1, txt2, txtTips, confimPanel,
           TextUploadTips)
    static void messages(auto&& on) { on("Init", &panelCloud::Init); }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    void ask();
    void tell(const std::string& reply);
    void showSaves(const std::string& cloud, bool replaces);
    void transfer();
    void confirm();
    void askAfterLoss();
    void upload();
    void download();
    void restore(cloudSaver saved, const std::string& cave);
    void undo();
    void leave();
    void wait();
    void end(const char* tip, bool closes);

    int yunCloudLv = 0;                // of the player in the cloud; 0: no save there
    int64_t yunSavedAt = 0;
    bool isAnothers = false;           // another device has sent the cloud's save since this one last sent or took one
    int iconfimTimes = 0;              // how often he has confirmed to give up a save that has come further
    std::string tips;                  // shown while the panel doesn't wait for the cloud
    bool busy = false;
    double since = 0;                  // when the wait began, real time
};

void addTodayCloundTimes();            // counts the cloud's uses of today
