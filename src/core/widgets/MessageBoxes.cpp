/*
 * Wires the buttons of both boxes: OK closes the box and runs the action that Init stored, while
 * cancel only closes it.
 */
#include "core/widgets/MessageBoxes.h"

static const Registered<messagePanel> messageEntry("messagePanel");
static const Registered<confimPanel> confimEntry("confimPanel");
static const Registered<InFront> frontEntry("InFront");

void messagePanel::made() {
    btnOK->onTap([this] {
        // Taken out first, so that an action which calls Init on this box again keeps its new one.
        const Action action = std::exchange(acFunction, nullptr);
        object().activate(false);
        if (action) action();
    });
}

void messagePanel::Init(std::string tips, Action ac) {
    txtTips->set(std::move(tips));
    acFunction = std::move(ac);
}

void confimPanel::made() {
    messagePanel::made();
    btnCancel->onTap([this] { object().activate(false); });
}
