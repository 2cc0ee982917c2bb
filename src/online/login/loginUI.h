#pragma once
#include "core/Bundle.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

struct StoreAccount;

// The way into the game: on the object "LoginPanel" of the scene "Stage", in front of the home screen, which stays hidden
// until the player enters. Whoever comes home from another scene does not see it.
class loginUI : public Component {
public:
    static constexpr int kLeastVersion = 540;          // the oldest version of the game that the server still speaks with

    void enterGame();
    bool ready() const { return isTitleShown; }        // all is loaded

    void started() override;
    void shown() override;

private:
    template <class T>
    T& part(std::string_view name) const;
    void show(std::string_view name, bool on = true) const;
    void showInTurn(const char* name);                 // a window that nobody asked for
    void onTap(std::string_view name, std::function<void()> action) const;
    Object& home() const;

    // ---- Loading
    void bindButtons();
    Task load();
    bool loadTables();
    Task askToRetry();
    void dress();
    void loaded();
    void showTitle();
    void askForUpdate();
    void lookForCloudSave();

    // ---- The channel that this copy came by, and its store
    void InitAndrion();
    void InitTapTapSDK();
    void showTapTapLogin();
    void take(const StoreAccount& account);

    // ---- Entering
    void enterOldGame();
    void tellLastWin();
    void offerFight();
    void tellAnalytics();
    void nameMasteredArts();

    Bundle homeAB, opened;
    int partsLoaded = 0;
    bool retry = false, isTitleShown = false;
};
