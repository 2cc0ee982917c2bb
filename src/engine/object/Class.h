#pragma once
#include "engine/base/Containers.h"
#include "engine/data/FieldList.h"
#include "engine/data/Record.h"
#include "engine/object/Ref.h"
#include <any>
#include <functional>

class Touch;
struct FieldText;

// What the engine knows of a component class: made from the class itself, once.
//
//     class heroUI : public Component {
//         Ref<Text> txtTili;      // bound to the node of that name in the template
//         int rows = 3;           // the template may set it
//         FIELDS(txtTili, rows)
//         static void messages(auto&& on) { on("selectHero", &heroUI::selectHero); }
//     };
//     const Registered<heroUI> entry("heroUI");   // in the source: templates may name the class
struct ClassInfo {
    using Handler = std::function<void(Component&, const std::any&)>;
    struct Message {
        std::string name;
        Handler handle;
    };

    std::string name;                   // that templates know it by; empty when it isn't registered
    const std::type_info* type = nullptr;
    int id = 0;                         // counted from 0, in the order of the classes' first use
    int rank = 0;                       // order in a step: lower first
    // Whether the class has a step(), a frame(), a lateFrame(), a touched() or parted() of its own: others aren't called.
    bool steps = false, frames = false, lateFrames = false, touches = false;
    std::vector<Message> messages;      // that Object::send can bring to it
    std::function<Component*()> make;   // none for a class without a default constructor
    // Sets the template's values on a new component; an unknown or unbound field is reported.
    std::function<void(Component&, FieldText&)> fill;
    std::vector<signed char> kinds;     // by class id: 1 is that class or derived from it, -1 not, 0 not asked yet

    static ClassInfo* named(std::string_view name);  // null when no such class is registered
    void enlist();                      // gives the class its id, and notes its messages
};

template <class T> ClassInfo& classOf();

// Ranks of a step; a class takes another with `static constexpr int rank = Rank::Movers;`.
struct Rank {
    enum : int { Clocks = 0, Controller = 10, Hero = 20, Schedulers = 30, Units = 40, Skills = 50, Movers = 60, Others = 70 };
};
