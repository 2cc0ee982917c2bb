#pragma once
#include "story/board/ShakeCamera.h"
#include "story/board/Steps.h"

// The screen of the story board: dialogue, objects of the box, bag, health and records.
class View : public Component, private BoardStage {
public:
    Ref<Steps> map;
    Ref<ShakeCamera> objCamera;
    // mainWindow: the card that preview() fills; mark: tells that a tap goes on
    Ref<Object> playerObj, eventRecord, grids_objects, mainWindow, grid_eventButtons, records, itemView, items, selectGroup, dialogBox, speaker, mark;
    Ref<Image> image_objPreview, image_playerObj, image_chara1, image_chara2, scene;
    Ref<Text> text_objPreview, text_objName, text_mapName, text_boxName, name_playerObj, text_hp, text_dialogbox, text_speaker;
    Ref<Slider> slider_hp;
    Ref<Button> buttonExit, image_dialogbox;
    FIELDS(map, objCamera, playerObj, eventRecord, grids_objects, mainWindow, grid_eventButtons, records, itemView, items, selectGroup, dialogBox, speaker, mark,
           image_objPreview, image_playerObj, image_chara1, image_chara2, scene, text_objPreview, text_objName, text_mapName, text_boxName,
           name_playerObj, text_hp, text_dialogbox, text_speaker, slider_hp, buttonExit, image_dialogbox)
    std::optional<Controller> visit;
    double wordsAt = 0;                // from then on a tap goes on: all words of the line are there

    void started() override;
    void frame() override;

private:
    void newText(const std::string& text, const std::string& charaPic) override;
    void newRecord(const std::string& message, Colour colour) override;
    void screenShake(float shakeTime) override;
    void fogColor(Colour colour, float time) override { map->fogColor(colour, time); }
    void everySixSeconds(std::function<void()> action) override;
    void goodsGot(const std::string& goods) override;
    void talkClosed() override;
    void battleBegun() override;
    void chapterOver() override;

    Task begin();
    Task setUI();
    void StartTempDia(const std::string& expression);  // on a fresh page; empty: goes on
    void dialogBoxClear();                             // forgets both portraits
    void showPortrait(const std::string& charaPic);
    void listObjects();
    void newSelect();
    void preview(const placedNpcRecord& thing);        // its card, with buttons for what can be done
    void button_items();                               // opens the bag
    void leave();                                      // the chapter begins anew at the next visit

    BoardScript script;
    BoardPlayer player;
    List<std::string> listed;          // names and pictures of the objects shown
    std::string portraits[2];          // pictures on the left and the right; empty: nobody
    double optionsAt = 0;              // from then on a choice shows its options
    int timers = 0;                    // everySixSeconds() calls; each timer needs a name of its own
};
