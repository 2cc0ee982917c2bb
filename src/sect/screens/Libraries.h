#pragma once

void showLibrary(int zmid);                            // that sect's scriptures, paid with its points
