/*
 * Shows the first num markers and spreads them evenly around the point straight above, working
 * only when the number has changed.
 */
#include "battle/hero/fx_buff_60.h"

static const Registered<fx_buff_60> entry("fx_buff_60");

void fx_buff_60::fresh(int num) {
    if (num == curNum) return;
    curNum = num;
    const float spread = interval * float(num - 1);
    for (int i = 0; i < fxList.count(); ++i) {
        Object& marker = *fxList[i];
        marker.activate(i < num);
        if (i >= num) continue;
        // Three markers 10 degrees apart spread over 20 and stand at -10, 0 and 10; a single one
        // would divide by zero.
        const float angle = num == 1 ? 0 : spread * (float(i) / float(num - 1) - 0.5f);  // from straight up, clockwise
        marker.setLocalPosition(Vec2::towards(90 - angle) * radius);
        marker.setLocalAngle(-angle);
    }
}
