#pragma once

void addLoginCommands();               // begin, enter
