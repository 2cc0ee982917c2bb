#pragma once
#include <string_view>

// What would help most against the stage that was just lost.
std::string_view adviceAfterLoss();
