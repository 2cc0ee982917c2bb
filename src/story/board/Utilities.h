#pragma once
#include "engine/data/FieldList.h"
#include "engine/object/Task.h"

// Components and records of the story board. The game itself uses none of them so far.

class Controller;

struct boxAB : Component {             // on a box: the name of a picture or template of the board's bundle
    std::string abResourceName;
    FIELDS(abResourceName)
    const std::string& getResourceName() const { return abResourceName; }
};

struct battleRecord {                  // how a fight went, and whether the player has been told
    std::string battleName, result;
    bool readed = false;
    FIELDS(battleName, result, readed)
};

namespace helper {
Task ABLoadAll(Component& owner, std::string ABName);  // opens a folder of templates, "ab_shiyaocun"
std::function<void()> getActionFromName(Controller& visit, const std::string& name);  // none when there is no such action
bool IsAllDigits(std::string_view input);
}
