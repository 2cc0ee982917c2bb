#pragma once
#include <string>

// The points that yesterday's place brings in an event.
void payMayDayPlace(const std::string& account, int place);
void payNewYearPlace(const std::string& account, int place);
