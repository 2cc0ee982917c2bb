#include "core/widgets/Dialogs.h"
#include "engine/object/Loop.h"
#include "engine/object/Object.h"

// The scene of a game that finds its saves in use: it says so, and ends.
class SecondCopy : public Component {
public:
    void started() override { showMessage("游戏已经在运行。\n请回到已打开的窗口，本窗口将关闭。", Loop::quit); }
};

static const Registered<SecondCopy> entry("SecondCopy");
