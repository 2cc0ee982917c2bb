#include "core/pure/DatetimeHelper.h"
#include "core/widgets/ScreenKit.h"
#include "online/web/Events.h"

// Tells how long an event still lasts, and closes its screen as the event ends: nothing there would count any more.
struct EventDays : Component {
    int event = 0;                                     // its id, see OpenEvent
    std::string kept;                                  // what can still be spent or claimed when the event comes again; empty: nothing
    FIELDS(event, kept)

    void made() override {
        object().need<Text>().shows([this] {
            const int days = OpenEvent::daysLeft(event);
            if (days == 0) return std::string();
            return "本期剩余 " + (days > 1 ? std::to_string(days) + "天" : DatetimeHelper::inWholeMinutes(OpenEvent::secondsLeftToday()));
        });
    }
    void frame() override {
        if (!OpenEvent::isOver(event)) return;
        Window& screen = object().needAbove<Window>();
        screen.close();
        showMessage("“" + screen.title + "”本期已结束。" + (kept.empty() ? "" : "\n" + kept + "会留到下期。"));
    }
};
static const Registered<EventDays> entry("EventDays");
