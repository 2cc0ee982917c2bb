#include "story/board/Utilities.h"
#include "engine/base/Log.h"
#include "engine/object/Pending.h"
#include "story/board/Controller.h"

static const Registered<boxAB> entry("boxAB");

Bundle helper::ABLoadAll(Object& owner, const std::string& ABName) {
    const Bundle bundle = Bundle::open("assets/" + ABName);
    bundle.loading().then(owner, [ABName](bool open) { if (open) Log::debug("读取AB包完成,名字：" + ABName); });
    return bundle;
}

// "next" is the only action of a visit that takes no argument.
std::function<void()> helper::getActionFromName(Controller& visit, const std::string& name) {
    if (name == "next") return [&visit] { visit.next(); };
    Log::debug("找不到名为 " + name + " 的方法");
    return nullptr;
}

bool helper::IsAllDigits(std::string_view input) { return !input.empty() && input.find_first_not_of("0123456789") == input.npos; }
