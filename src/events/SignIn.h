#pragma once

void openSignIn();                     // the one that is due today; none: nothing
