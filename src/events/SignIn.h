#pragma once

void openSignIn();                     // the one that is due today; none: nothing
int monthDay(int signIns);             // the day of the table that so many sign-ins have reached
