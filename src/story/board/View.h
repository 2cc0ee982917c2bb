#pragma once
#include "story/board/Steps.h"

// The screen of the story board: dialogue, objects of the box, bag, health and records.
class View : public Component, private BoardStage {
public:
    Ref<Steps> map;
    Ref<Object> objCamera, grids_objects, mainWindow, grid_eventButtons, records, itemView, items, selectGroup, dialogBox, speaker;
    Ref<Image> image_objPreview, image_playerObj, image_chara1, image_chara2;
    Ref<Text> text_objPreview, text_objName, text_mapName, text_boxName, name_playerObj, text_hp, text_dialogbox, text_speaker;
    Ref<Slider> slider_hp;
    Ref<Button> button_exit, image_dialogbox;
    FIELDS(map, objCamera, grids_objects, mainWindow, grid_eventButtons, records, itemView, items, selectGroup, dialogBox, speaker,
           image_objPreview, image_playerObj, image_chara1, image_chara2, text_objPreview, text_objName, text_mapName, text_boxName,
           name_playerObj, text_hp, text_dialogbox, text_speaker, slider_hp, button_exit, image_dialogbox)
    std::optional<Controller> visit;

    void started() override;
    void frame() override;

private:
    void newText(const std::string& text, const std::string& charaPic) override;
    void newRecord(const std::string& message, Colour colour) override;
    void screenShake(float strength) override;
    void everySixSeconds(std::function<void()> action) override;
    void goodsGot(const std::string& goods) override;
    void talkClosed() override;
    void battleBegun() override;
    void chapterOver() override;

    void showPortrait(const std::string& charaPic);
    void listObjects();
    void listOptions();
    void preview(const Controller::Standing& thing);
    void button_items();
    void leave();

    List<const chara*> listed;
    std::string portraits[2];
    double typedFrom = 0;
    int timers = 0;
};
