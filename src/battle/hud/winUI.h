#pragma once
#include "battle/flow/ResultWindow.h"
#include "core/pure/Goods.h"
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"
#include "engine/ui/Controls.h"
#include "state/records/SortKeys.h"
#include "state/service/Adverts.h"

struct stage;

// The end of a stage of the main road. Its first face tells how it went and offers an advert: three times the copper of a
// win, or another life. The second shows what was gained and leads back to the mountain.
class winUI : public ResultWindow {
public:
    // ---- First face
    Ref<Button> btnA, btnB;                            // take; advert
    Ref<Image> imgWin;
    Ref<Object> imgKill, imgTime;                      // of a win
    Ref<Text> money, killnum, totalTime;
    Ref<Object> lostTips;                              // of a loss
    Ref<Text> reliveTime;
    Ref<Image> rootimage;

    // ---- Second face
    Ref<Object> resultPanel;
    Ref<Button> btnExit;
    Ref<Text> money2, killnum2, totalTime2;
    Ref<Object> listContent, dropItemContent;          // perks that are new; what was found
    Ref<Object> newPart;                               // around the new ones

    bool isWin = false;
    int pickMoney = 0, kills = 0;                      // copper and kills shown on the first face
    List<sortIteminfo> listOtherItem;                  // what the hero's powers added
    bool isSanBei = false;                             // the advert for three times the copper was watched

    void Init(bool isWin);
    void showOpen(bool isWin);
    void dropItem();
    void ADEnd(const AdvertPaid& paid);
    void open(const FightResult& result) override;
    FIELDS(btnA, btnB, imgWin, imgKill, imgTime, money, killnum, totalTime, lostTips, reliveTime, rootimage, resultPanel, btnExit, money2,
           killnum2, totalTime2, listContent, dropItemContent, newPart)
    static void messages(auto&& on) { on("onAdvert", &winUI::ADEnd); }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    enum class State { Closed, Told, Settled, Left };  // a fight is paid for once, whatever comes late
    void enter();
    void dress();
    void fitGains();
    void tellWin();
    void tellLoss();
    void take();
    void watchAdvert();
    void exit();
    void pay(int times);
    void drawDrops();
    void noteOwed() const;
    void revive();
    void showNewPerks();
    State state = State::Closed;
    const stage* fought = nullptr;
    bool opensStage = false;                           // this win lets him go on to the next
    List<ItemInfo> drawn, granted;                     // drops by chance: the second face grants them
};
