#pragma once
#include "core/Singleton.h"
#include "engine/object/Event.h"

// Messages by number to whoever listens; a listener that is gone hears nothing more. So far there is one message,
// EventPermeate::kPressed.
class MessageCenter : public Singleton<MessageCenter> {
public:
    using Values = std::vector<std::any>;

    void AddListerner(int id, Component& owner, std::function<void(const Values&)> action) {
        dic[id].listen(owner, std::to_string(++count), std::move(action));
    }
    void Brocast(int id, const Values& vs = {}) {
        if (Event<Values>* event = dic.find(id)) event->raise(vs);
    }

private:
    Dict<int, Event<Values>> dic;
    int count = 0;                     // of listeners so far: each needs a name of its own
};
