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
    static constexpr int kNoBattle = 100000000;        // game.selectStageID of who comes home from stories or the cave: no stage
    static inline int sceneIndex = -1;                 // of the last switch; -1 = none yet
    static inline std::function<void()> AfterGoToScene;  // runs once, when the next scene is ready to open
    static inline std::function<void()> tellAtHome;    // runs once, when the home screen stands
    static inline std::string door;                    // "a/b": the screens that open over home then; the last gets the message "cameBack"

    // Loads first what the scene needs. A name that is none of the scenes changes nothing; of two requests the later
    // counts. When something can't be loaded, the player is told and stays where he is.
    static void GoToSceneByName(std::string_view name);
    static void GoToSceneByIndex(int index);           // at once; one that does not exist changes nothing
    // Back at home the screen that holds `from` opens again, over those under it. These battles are fought without a co-op team.
    static void visit(std::string_view name, const Component& from);
    static void enterBattle(int stage, const Component& from);
    static void enterCopyMap(int copy, const Component& from);
    static void leaveBattle(std::string_view name = "Stage");  // ends it, and goes there
    static void GoToNextScene();
    static void GoToPrevScene();
};
