#pragma once
#include <functional>

// Told when typed letters find no room in a field of so many; who shows tips sets it.
inline std::function<void(int limit)> onTypedTooMuch;
