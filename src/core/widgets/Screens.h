#pragma once
#include "engine/object/Object.h"

// Screens that lie over the home screen. Each is a template, named like the screen; it fills the canvas. Its parent is the
// layer Canvas/uiPre and not the home screen, so what its cells send upwards doesn't reach the home screen.
//
//     openScreen("shopPanel", this);                  // made when it is first opened, later shown again
//     if (Object* panel = openScreen("getTiLiPanel")) panel->send("ShowType", 1);
//
// Close it by switching it off, or destroy it. What it must say to whoever opened it goes to the object that comes with
// the message "openedBy" (a Ref<Object>), after `shown`; screens that report to nobody need not list it.
Object* openScreen(std::string_view name, const Component* opener = nullptr);  // null, and an error, without its template
bool hasScreen(std::string_view name);                 // there is a template of that name
