#pragma once
#include "core/Bundle.h"
#include "engine/object/Task.h"

class Text;

// Marks a part of a skill that clearSkillButtle leaves alone, whatever its name says.
class deleteZhuxianJianButtle : public Component {};

bool isPadUI();                                        // the screen is less wide than 2:1
void logScreenSize();

// Small steps that many screens and skills share. A Task ends early when its owner goes.
namespace Helper {

// The action gets the bundle; when there is none it is not called, and the log says why.
Task WebRequestLoadAB2(Component& owner, std::string uriPath, std::function<void(Bundle)> loadABFinishedAction);
Task DelayToInvoke(Component& owner, std::function<void()> action, float delaySeconds);  // scaled seconds

void RemoveAllChildren(Object& parent);                // destroys them
void RemoveAllChildrenPool(Object& parent);            // back to the pool
Object* addPrefabitem(std::string_view prefabName, Object& parent);  // a pooled cell, at 0 and of size 1
void clearSkillButtle(Object& skillPre);               // what was put under a skill goes back to the pool

void showAddHpFx(Object& parent);                      // a short effect: healed
void showAddFeiJian(Object& parent);                   // the same: a flying sword gained
void IncreaseAnim(Text& text, int type, int startValue, int targetValue);  // counts up in 0.8 real seconds; type 1: with a "+", 2: without

}  // namespace Helper
