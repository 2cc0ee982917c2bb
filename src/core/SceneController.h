#pragma once
#include <functional>
#include <string>
#include <string_view>

class Component;

// The one way from scene to scene. Each switch leads over the scene "Loading" and happens at the end of a frame.
//
//     SceneController::GoToSceneByName("Main");       // a battle, by game.selectStageID
//     SceneController::GoToSceneByName("Stage");      // home
class SceneController {
public:
    static constexpr std::string_view sceneNames[] = {
        "Stage",                       // login and home screen
        "Main",                        // every battle
        "1",                           // story board
        "0",                           // cave
        "story",                       // map of the stories
    };
    static constexpr int kScenes = int(std::size(sceneNames));
    static constexpr std::string_view LoadingSceneName = "Loading";
    static constexpr int kNoBattle = 100000000;        // what game.selectStageID is set to on the way home from stories or the cave
    static inline int sceneIndex = -1;                 // place in sceneNames of the last scene asked for; -1 = none yet
    static inline std::function<void()> AfterGoToScene;  // runs once, when the next scene is ready to open
    static inline std::function<void()> tellAtHome;    // runs once, when the home screen is shown
    // Screens that open when home is next shown, as "lower/upper"; the upper one gets the message "cameBack".
    static inline std::string door;

    // Loads first what the scene needs. A name that is none of the scenes changes nothing; of two requests the later
    // counts. When something can't be loaded, the player is told and stays where he is.
    static void GoToSceneByName(std::string_view name);
    static void GoToSceneByIndex(int index);           // at once; one that does not exist changes nothing
    // The next three note in `door` the screen that holds `from`, so that it opens again at home. enterBattle (stage: its id) and
    // enterCopyMap (copy: id in copymap_Dic) begin a battle without a co-op team.
    static void visit(std::string_view name, const Component& from);
    static void enterBattle(int stage, const Component& from);
    static void enterCopyMap(int copy, const Component& from);
    static void leaveBattle(std::string_view name = "Stage");  // ends the battle, and goes to that scene
    static void GoToNextScene();                       // in the order of sceneNames
    static void GoToPrevScene();
};
