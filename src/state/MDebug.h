#pragma once
#include "engine/base/Containers.h"
#include "engine/base/Log.h"
#include <fstream>

// Log lines that can be switched off, and dumps into text files, for whoever looks for a fault. The game itself calls none of them.
namespace MDebug {

inline bool isOpenDebug = true;

inline void Log(std::string_view mes) { if (isOpenDebug) ::Log::debug(mes); }
inline void LogWarning(std::string_view mes) { if (isOpenDebug) ::Log::warn(mes); }
inline void LogError(std::string_view mes) { if (isOpenDebug) ::Log::error(mes); }

inline void DebugStringArrayToTxt(const List<std::string>& messages, const std::string& path, const std::string& txtName) {
    std::ofstream file(path + "/" + txtName + ".txt");
    for (const std::string& message : messages) file << message << '\n';
    if (!file.flush()) throw Failure("can't write " + path + "/" + txtName + ".txt");
}
inline void DebugStringToTxt(const std::string& message, const std::string& path, const std::string& txtName) {
    DebugStringArrayToTxt({message}, path, txtName);
}

}  // namespace MDebug
