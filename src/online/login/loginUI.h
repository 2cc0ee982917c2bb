#pragma once
#include "core/Bundle.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"

struct StoreAccount;

// The way into the game: on the object "LoginPanel" of the scene "Stage", in front of the home screen, which stays hidden
// until the player enters. Whoever comes home from another scene does not see it.
class loginUI : public Component {
public:
    static constexpr int kLeastVersion = 540;          // older versions of the game can't enter any more

    void enterGame();
    bool ready() const { return isTitleShown; }        // all is loaded, the save too

    void started() override;
    void shown() override;

private:
    template <class T>
    T& part(std::string_view name) const;
    void show(std::string_view name, bool on = true) const;
    void showInTurn(const char* name);                 // a window that nobody asked for: once no other is open
    void onTap(std::string_view name, std::function<void()> action) const;
    Object& home() const;                              // the home screen

    // ---- Loading
    void bindButtons();
    Task load();                                       // the tables, then the bundles
    bool loadTables();                                 // false: a table can't be read
    Task askToRetry();                                 // ends when the player has closed the message
    void addLongTexts();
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
    void enterOldGame();                               // one that has a save
    void tellLastWin();
    void offerFight();                                 // to go on with a battle that was broken off
    void tellAnalytics();
    void nameMasteredArts();

    Bundle homeAB, opened;                             // opened: the bundle that was loaded last; none if that failed
    int partsLoaded = 0;                               // of kPartsToLoad
    bool retry = false, isTitleShown = false;          // retry: the player has closed askToRetry's message
};
