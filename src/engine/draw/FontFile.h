#pragma once
#include <string>

struct FT_LibraryRec_;
struct FT_FaceRec_;

// Opens a font from a copy in memory, which all its faces share: a mapped file that is cut while the game runs would end
// it with a bus error. Null when it can't be read. For any thread.
FT_FaceRec_* openFace(FT_LibraryRec_* library, const std::string& file);
