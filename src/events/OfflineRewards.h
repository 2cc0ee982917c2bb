#pragma once
#include "engine/data/FieldList.h"
#include "engine/ui/Controls.h"
#include "equipment/Draws.h"
#include "state/service/Adverts.h"

struct GameRuning;

// What cultivation brought while the game was closed: by the realm and pills. The cave's spirit arrays, which count while it is
// open, bring nothing then. It is offered until the player takes it, also at later starts.
struct OfflineGain {
    int64_t gas = 0;                   // cultivation, with what earlier times brought and he has not taken yet
    int minutes = 0;                   // that brought it: not more than the limit each time
    int away = 0;                      // all minutes since he was last here
};
OfflineGain creditOffline(GameRuning& game, double now);  // counts the time up to now (UTC ms); the caller saves

// The window that offers it.
class offlineUI : public Component {
public:
    Ref<Button> btnA, btnB, btnGetAll;                 // takes it; triples it for an advert; closes the window after that
    Ref<Text> txtOfflineTimes, txtSanBeiTips, txtGas, txtLimit;
    Ref<Text> txtNeed;                                 // the gain / the most of one time away without pills, and the minutes' percentage
    Ref<Slider> slider;                                // the minutes' share of the limit

    void show(int64_t gas, int offlineMin, int away = 0);  // as in OfflineGain
    void OnADEnd();                                    // triples the gain and pays it
    void onAdvert(const AdvertPaid& paid);
    FIELDS(btnA, btnB, btnGetAll, txtOfflineTimes, txtSanBeiTips, txtGas, txtNeed, txtLimit, slider)
    static void messages(auto&& on) { on("onAdvert", &offlineUI::onAdvert); }
    void made() override;
    void shown() override;

private:
    void pay();
    void take(const char* tip);        // pays, unless the advert did, and closes the window
    int64_t offered = 0;               // cultivation on offer; 0: none, or taken
};

// The screen that gives a green or an orange piece of equipment, or copper, for an advert. It shares its times with the draws.
class rewardPanel : public Component {
public:
    Ref<Object> first, second, third;                  // the offers: green, orange, copper
    Ref<Text> note;                                    // for newcomers where equipment is worn, later that the draws share these times
    Ref<Button> btnClose;
    FIELDS(first, second, third, note, btnClose)

    static constexpr int kCopper = 6000;               // for an advert
    void ADEnd(const AdvertPaid& paid);                // grants what the advert was for

    static void messages(auto&& on) { on("onAdvert", &rewardPanel::ADEnd); }
    void made() override;
    void shown() override;

private:
    void findEquipment(Draws::Forge forge);            // one piece in twenty is of the next quality
};
