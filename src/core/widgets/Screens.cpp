/*
 * Opens screens by name under one layer of the canvas. A screen found there is shown again with
 * whatever state it kept; else it is made from its template, stretched and given a Modal before it
 * joins the layer.
 */
#include "core/widgets/Screens.h"
#include "core/widgets/Window.h"
#include "engine/base/Log.h"
#include "engine/object/Templates.h"
#include "engine/ui/Area.h"

bool hasScreen(std::string_view name) { return Templates::has(name); }

Object* openScreen(std::string_view name, const Component* opener) {
    Object* layer = Object::findInScene("Canvas/uiPre");
    if (!layer) return Log::error("no place here for the screen " + std::string(name)), nullptr;
    Object* screen = layer->find(name);
    if (!screen) {
        if (!hasScreen(name)) return Log::error("there is no screen " + std::string(name)), nullptr;
        screen = Templates::make(name);
        areaOf(*screen).stretch();
        screen->getOrAdd<Modal>();                     // isInFront() goes by the topmost of these
        screen->moveTo(layer, Object::Keep::Local);
    }
    screen->toFront();
    screen->activate(true);
    // Sent at each opening, since a kept screen may have another opener now.
    if (opener) screen->send("openedBy", Ref<Object>(opener->object()));
    return screen;
}
