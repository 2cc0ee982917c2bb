/*
 * Turns the text of a wave entry into its due time and its list of ids.
 */
#include "battle/flow/Waves.h"
#include "core/pure/Packed.h"
#include "engine/base/Text.h"

wave::wave(std::string_view spec, int minute, double HPAtton, int speedAtton, int hateAtton)
    : HPAtton(HPAtton), speedAtton(speedAtton), hateAtton(hateAtton) {
    const size_t colon = spec.find(':');
    const int ms = colon == spec.npos ? 0 : Helper::wholeOf(spec.substr(0, colon));
    // Parts of a second are dropped: "2500:7&8" in minute 1 is due at 62.
    freshSecond = ms / 1000 + 60 * std::max(minute, 0);
    listWave = text::split(spec.substr(colon + 1), '&');  // npos + 1 is the beginning
}
