#pragma once

void addHubCommands();                 // new, home, give
