#include "core/widgets/ScreenKit.h"
#include "online/web/Events.h"

// Tells how long an event still lasts.
struct EventDays : Component {
    int event = 0;
    FIELDS(event)

    void made() override {
        object().need<Text>().shows([this] {
            const int days = OpenEvent::daysLeft.get(event, 0);
            return days > 0 ? "本期剩余 " + std::to_string(days) + "天" : "";
        });
    }
};
static const Registered<EventDays> entry("EventDays");
