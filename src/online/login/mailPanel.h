#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"

struct Answer;

// The player's mail: the list, or one letter.
class mailPanel : public Component {
public:
    Ref<Object> listContent, oneMailPanel, listAwardsContent;  // the list; the open letter and its gifts
    Ref<Object> none, stale;           // notes on the list: it is empty; it is an earlier one, for the server doesn't answer
    Ref<Image> taken;                  // mark: the open letter's gifts have been claimed
    Ref<Button> btnClose, btnDoing;
    Ref<Text> txtTitle, txtContent, word;              // word: on btnDoing
    FIELDS(listContent, none, stale, oneMailPanel, listAwardsContent, btnClose, btnDoing, txtTitle, txtContent, word, taken)
    void made() override;
    void shown() override;

private:
    void showList();
    void refreshList();                // but not while a letter is open
    void backToList();
    void changeToOneMailPage();
    void act();                        // btnDoing: claims the gifts, draws the lot or goes back
};
