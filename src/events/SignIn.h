#pragma once

void openSignIn();                     // opens the sign-in board that can be claimed today, if there is one
