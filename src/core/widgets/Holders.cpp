/*
 * Registers five components of Holders.h under their own class names; UpdateableComponent, no
 * Component itself, gets no entry.
 */
#include "core/widgets/Holders.h"

static const Registered<buffFlag> flagEntry("buffFlag");
static const Registered<Buff_Fu> fuEntry("Buff_Fu");
static const Registered<msgTips> msgEntry("msgTips");
static const Registered<KeyboardTest> keyboardEntry("KeyboardTest");
static const Registered<ClickableInputField> inputEntry("ClickableInputField");
