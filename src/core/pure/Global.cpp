/*
 * Draws random numbers either from the shared generator, which every draw moves on, or from a
 * fresh one seeded by account and attonId, which keeps no state between calls.
 */
#include "core/pure/Global.h"
#include "core/pure/Packed.h"
#include "core/pure/Picks.h"
#include "core/pure/Texts.h"
#include "engine/base/Text.h"
#include "engine/data/Cipher.h"

namespace Global {

int RDInt(int min, int max) { return Random::shared().whole(min, max); }
float RDFloat(float min, float max) { return Random::shared().real(min, max); }

int RDInt2(int min, int max, int attonId) {
    if (min >= max) return max;
    // Unsigned, so the sum of the seeds may wrap. whole() counts both ends, hence max - 1.
    return Random(uint32_t(getRandomSeedByUserGuid()) + uint32_t(attonId)).whole(min, max - 1);
}

float RDFloat2(float min, float max, int attonId) {
    return float(RDInt2(toInt(min * 100), toInt(max * 100), attonId)) * 0.01f;
}

int getRandomSeedByUserGuid() { return Random::hash(accountId); }
int GetRandomSeedbyGuid() { return Random::hash(cipher::guid()); }

int RDOne(std::string_view str) { return Helper::wholeOf(Helper::randOneString(str)); }

int RDInt(std::string_view str) {
    const auto ends = text::split(str, ':');
    return RDInt(Helper::wholeOf(ends[0]), Helper::wholeOf(ends[1]));
}

bool ProbabilityCompter(int probability) {
    const int roll = RDInt(0, 99);
    // 30 hits on rolls 71 to 99, 29 of them; 50 hits on 0 to 50, 51 of them. So 1 never hits and
    // 99 always does.
    return probability < 50 ? roll > 100 - probability : roll <= probability;
}

std::string GetMinuteTime(float time) {
    if (time <= 0) return "0:00";    // one digit; all others have two
    const int seconds = toInt(time);
    return seconds >= 3600 ? "59:59" : Helper::getFromFenAndMiao(seconds);
}

}  // namespace Global
