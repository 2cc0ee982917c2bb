#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "equipment/Draws.h"
#include "state/service/Adverts.h"

struct GameRuning;

// What cultivation brought while the game was closed. It is offered until the player takes it, also at later starts.
struct OfflineGain {
    int64_t gas = 0;                   // with what he has not taken yet
    int minutes = 0;                   // that count, with those of what he has not taken yet
    int away = 0;                      // minutes since he was last here
};
OfflineGain creditOffline(GameRuning& game, double now);  // counts the time up to now; the caller saves

class offlineUI : public Component {
public:
    Ref<Button> btnA, btnB, btnGetAll;                 // take it; an advert triples it; take that
    Ref<Text> txtOfflineTimes, txtSanBeiTips, txtGas, txtNeed, txtLimit;
    Ref<Slider> slider;

    void show(int64_t gas, int offlineMin, int away = 0);
    void OnADEnd();
    void onAdvert(const AdvertPaid& paid);
    FIELDS(btnA, btnB, btnGetAll, txtOfflineTimes, txtSanBeiTips, txtGas, txtNeed, txtLimit, slider)
    static void messages(auto&& on) { on("onAdvert", &offlineUI::onAdvert); }
    void made() override;
    void shown() override;

private:
    void pay();
    void take(const char* tip);
    int64_t gain = 0;                  // 0: taken
};

// Adverts for a piece of equipment, a better one, or copper, as often as at the draws.
class rewardPanel : public Component {
public:
    Ref<Object> first, second, third;                  // offers
    Ref<Text> note;                                    // where equipment is worn; later with which screen he shares them
    Ref<Button> btnClose;
    FIELDS(first, second, third, note, btnClose)

    static constexpr int kCopper = 6000;
    void ADEnd(const AdvertPaid& paid);

    static void messages(auto&& on) { on("onAdvert", &rewardPanel::ADEnd); }
    void made() override;
    void shown() override;

private:
    void findEquipment(Draws::Forge forge);            // now and then one better
};
