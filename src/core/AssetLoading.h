#pragma once
#include "core/Bundle.h"
#include "engine/data/FieldList.h"
#include "engine/draw/Picture.h"
#include "engine/net/Http.h"
#include "engine/ui/Controls.h"

// Loads bundles on the start screen, one at a time. The percentage only tells the time: ten seconds are 100 %. It counts
// on past that, and after the load.
class DownloadAssetBundle : public Component {
public:
    // The action gets the bundle; when there is none it is not called, and the log says why.
    Task StartDownLoad(std::string uriPath, std::string progressBarTips, std::function<void(Bundle)> loadABFinishedAction);
    FIELDS(progressBar, progressTips)
    void frame() override;

private:
    void show(float share);            // 0..1 in the bar, percent in the words
    Ref<Slider> progressBar;           // on the login screen it shows how many parts are loaded instead: see loginUI
    Ref<Text> progressTips;
    std::string progressBarTips;       // words before the percentage
    float flytimes = -1;               // s since the load began; below 0: none yet
};

// Single assets in the background: the first answer comes in a later frame, the next ones of the same name at once.
// The game itself asks for none so far.
class AssetDownLoadComponent : public Component {
public:
    void GetIconAB(std::string iconName, std::function<void(Picture)> callback);
    // The name under which the template can be made, empty when no open bundle has it. While `bundle` isn't open no answer comes.
    void GetGameObjectAB(Bundle bundle, std::string assetName, std::function<void(const std::string&)> callback);
    void GetText(std::string url, std::function<void(const HttpReply&)> callback);  // a web page; a failure is only logged

private:
    void answer(const std::string& name, std::function<void()> callback);
    Dict<std::string, bool> known;     // keys: names that were answered once
};
