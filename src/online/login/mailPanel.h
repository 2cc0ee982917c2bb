#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

struct Answer;

// The player's mail: the list, or one letter.
class mailPanel : public Component {
public:
    Ref<Object> listContent, none, stale, oneMailPanel, listAwardsContent;
    Ref<Image> taken;
    Ref<Button> btnClose, btnDoing;
    Ref<Text> txtTitle, txtContent, word;              // word: on btnDoing
    FIELDS(listContent, none, stale, oneMailPanel, listAwardsContent, btnClose, btnDoing, txtTitle, txtContent, word, taken)
    void made() override;
    void shown() override;

private:
    void list();
    void listAnew();
    void backToList();
    void changeToOneMailPage();
    void act();
};
