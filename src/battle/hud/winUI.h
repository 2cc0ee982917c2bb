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
    Ref<Object> lostTips;                              // advice after a loss; after a win, that a chest waits
    Ref<Text> reliveTime;                              // revivals left after a loss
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
    bool isSanBei = false;                             // the advert for three times the copper was watched; exit() is still to pay that

    void Init(bool isWin);                             // fills the first face
    void showOpen(bool isWin);                         // opens the second
    void dropItem();                                   // grants and lists what was found
    void ADEnd(const AdvertPaid& paid);                // the advert was watched
    void open(const FightResult& result) override;
    FIELDS(btnA, btnB, imgWin, imgKill, imgTime, money, killnum, totalTime, lostTips, reliveTime, rootimage, resultPanel, btnExit, money2,
           killnum2, totalTime2, listContent, dropItemContent, newPart)
    static void messages(auto&& on) { on("onAdvert", &winUI::ADEnd); }
    void made() override;
    void shown() override;
    void hidden() override;

private:
    // Told: the first face is open; Settled: the second. Each step is taken once, so a fight is paid for once, whatever comes late.
    enum class State { Closed, Told, Settled, Left };
    void dress();                                      // pictures of a win or a loss
    void fitGains();                                   // sizes the list of what was found
    void tellWin();
    void tellLoss();
    void take();                                       // btnA
    void watchAdvert();                                // btnB
    void exit();                                       // btnExit
    void pay(int times);                               // the fight's copper so many times, its stones and kills once
    void drawDrops();
    void noteOwed() const;                             // saves what the player is still to get or to read, in case the game ends here
    void revive();
    void showNewPerks();
    State state = State::Closed;
    const stage* fought = nullptr;
    bool opensStage = false;                           // this win lets him go on to the next
    List<ItemInfo> drawn, granted;                     // drops by chance, before and after the second face has granted them
};
