#pragma once
#include <string>

// Types of the font library.
struct FT_LibraryRec_;
struct FT_FaceRec_;

// Where the faces of words and of numbers lie; empty when they are not installed.
std::string fileOfWords();
std::string fileOfNumbers();

// Opens a font. Its file is mapped into memory once, for all faces and threads. Null when it can't be read.
FT_FaceRec_* openFace(FT_LibraryRec_* library, const std::string& file);
