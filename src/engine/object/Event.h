#pragma once
#include "engine/object/Guard.h"
#include "engine/object/Object.h"

// Something others may listen to. A listener is kept under its owner and a name: the same pair again replaces
// the old one. It survives its owner's switching off and ends when the owner is destroyed or taken anew from its pool.
// An event that belongs to a pooled object also forgets the listeners from outside that object once it is taken anew.
// Listeners may come and go during a raise: removed ones are skipped, new ones wait for the next raise.
template <class... Arguments>
class Event {
public:
    using Action = std::function<void(Arguments...)>;

    Event() : home(Object::inMaking()) {}
    Event(const Event&) = delete;
    Event& operator=(const Event&) = delete;

    void listen(Object& owner, std::string_view name, Action action) {
        drop(owner, name);
        const bool inside = home && &owner.top() == &home->top();
        listeners.push_back(std::make_shared<Listener>(
            Listener{owner, home ? home->useNumber() : 0, inside, std::string(name), std::move(action)}));
    }
    void listen(Component& owner, std::string_view name, Action action) { listen(owner.object(), name, std::move(action)); }
    void drop(Object& owner, std::string_view name) {
        for (const auto& l : listeners) l->ended |= l->owner == &owner && l->name == name;  // a raise under way skips it
        std::erase_if(listeners, [&](const auto& l) { return !holds(*l); });
    }
    void drop(Component& owner, std::string_view name) { drop(owner.object(), name); }
    void dropAll() {
        for (const auto& listener : listeners) listener->ended = true;
        listeners.clear();
    }
    bool empty() const {
        return std::none_of(listeners.begin(), listeners.end(), [&](const auto& l) { return holds(*l); });
    }

    // An error in one listener is logged and ends only that one's call.
    void raise(Arguments... arguments) {
        if (listeners.empty()) return;
        const auto told = listeners;
        for (const auto& listener : told)
            if (holds(*listener)) guarded(*listener->owner, listener->name, [&] { listener->action(arguments...); });
    }

private:
    struct Listener {
        Ref<Object> owner;
        uint32_t homeUse;  // the event's home was in this use (Object::useNumber) when the listener came
        bool inside;       // owner and event belong to one tree, which is taken anew as a whole: the listener stays
        std::string name;
        Action action;
        bool ended = false;
    };
    bool holds(const Listener& l) const {              // it still listens
        if (l.ended || !l.owner) return false;
        return l.inside || (l.owner.sameUse() && (!home || home->useNumber() == l.homeUse));
    }

    Ref<Object> home;      // the object whose component has this event as a field; none for events of the whole program
    std::vector<std::shared_ptr<Listener>> listeners;
};
