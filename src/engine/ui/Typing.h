#pragma once
#include <functional>

// Called when typed letters are cut off, because a text field takes no more than `limit` UTF-16 units. The game sets it to show a tip.
inline std::function<void(int limit)> onTypedTooMuch;
