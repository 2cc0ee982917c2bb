#pragma once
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

    static void fields(auto& self, auto&& field) {
        field("btnClose", self.btnClose);
        field("btnCloseAll", self.btnCloseAll);
        field("btnDo", self.btnDo);
        field("btnCloseConfim", self.btnCloseConfim);
        field("btnOKConfimPanel", self.btnOKConfimPanel);
        field("btnUndo", self.btnUndo);
        field("txtTitle", self.txtTitle);
        field("txt1", self.txt1);
        field("txt2", self.txt2);
        field("txtTips", self.txtTips);
        field("confimPanel", self.confimPanel);
        field("TextUploadTips", self.TextUploadTips);
    }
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
    bool isAnothers = false;           // another device has sent it since
    int iconfimTimes = 0;
    std::string tips;                  // while the cloud isn't waited for
    bool busy = false;
    double since = 0;                  // real time
};

void addTodayCloundTimes();            // one more use today
