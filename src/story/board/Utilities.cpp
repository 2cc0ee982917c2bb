/*
 * Opens asset folders by name, turns an action's name into a function and tests strings for
 * digits.
 */
#include "story/board/Utilities.h"
#include "core/Bundle.h"
#include "engine/base/Log.h"
#include "story/board/Controller.h"

static const Registered<boxAB> entry("boxAB");

Task helper::ABLoadAll(Component&, std::string ABName) {
    if (co_await Bundle::open("assets/" + ABName).loading()) Log::debug("读取AB包完成,名字：" + ABName);
}

// "next" is the only action of a visit that takes no argument.
std::function<void()> helper::getActionFromName(Controller& visit, const std::string& name) {
    // The function refers to visit and must not outlive it. Other names give an empty function, to
    // be tested before the call.
    if (name == "next") return [&visit] { visit.next(); };
    Log::debug("找不到名为 " + name + " 的方法");
    return nullptr;
}

// Signs fail too: "-5" gives false.
bool helper::IsAllDigits(std::string_view input) { return !input.empty() && input.find_first_not_of("0123456789") == input.npos; }
