#pragma once

// Lays out the model's chosen site, from its record or for the first time, and sets everybody going.
void buildInsideMap();
