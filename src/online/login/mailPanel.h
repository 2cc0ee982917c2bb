#pragma once
#include "engine/ui/Controls.h"

struct Answer;

// The player's mail: the list, and one of them open.
class mailPanel : public Component {
public:
    Ref<Object> listContent, none, stale, oneMailPanel, listAwardsContent;
    Ref<Image> taken;
    Ref<Button> btnClose, btnDoing;
    Ref<Text> txtTitle, txtContent, word;              // word: on btnDoing

    static void fields(auto& self, auto&& field) {
        field("listContent", self.listContent);
        field("none", self.none);
        field("stale", self.stale);
        field("oneMailPanel", self.oneMailPanel);
        field("listAwardsContent", self.listAwardsContent);
        field("btnClose", self.btnClose);
        field("btnDoing", self.btnDoing);
        field("txtTitle", self.txtTitle);
        field("txtContent", self.txtContent);
        field("word", self.word);
        field("taken", self.taken);
    }
    void made() override;
    void shown() override;

private:
    void list();
    void listAnew();
    void backToList();
    void changeToOneMailPage();
    void act();
};
