#pragma once

void showLibrary(int zmid);                            // the techniques and goods that a sect offers for its points; zmid: the sect
