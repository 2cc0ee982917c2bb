/*
 * Formats times, progress, figures and tagged words for display, and checks products of two
 * int64_t values before they are made. The functions work from their arguments alone and keep no
 * state.
 */
#include "core/pure/Texts.h"
#include "engine/base/Text.h"

namespace Helper {

static std::string two(int number) { return text::format(number, "00"); }

// Minutes do not carry over into hours, so they may take more than two digits.
std::string getFromFenAndMiao(int sectonds) { return two(sectonds / 60) + ":" + two(sectonds % 60); }

std::string getFromShiAndFenAndMiao(int sectonds) {
    // For 3725 seconds: 3725 / 3600 is 1, the remaining 125 / 60 is 2, and 3725 % 60 is 5.
    return std::to_string(sectonds / 3600) + "时" + two(sectonds % 3600 / 60) + "分" + two(sectonds % 60) + "秒";
}

std::string figure(double value) { return text::format(value, "0.##"); }

std::string progress(int64_t have, int64_t need) {
    constexpr int kMost = 999;
    // A need of 0 or less counts as 1, which avoids a division by zero: 3 of 0 shows 300%.
    const int percent = toInt(float(have) / float(std::max<int64_t>(need, 1)) * 100);
    return std::to_string(have) + "/" + std::to_string(need) + "(" + std::to_string(std::min(percent, kMost)) + (percent > kMost ? "%+)" : "%)");
}

std::string getColorName(std::string_view strNeedColor, std::string_view strColor) {
    return "<color=" + std::string(strColor) + ">" + std::string(strNeedColor) + "</color>";
}

std::string getColorName(int npcid, std::string_view strNeedColor, std::string_view strColor) {
    return "<a href=" + std::to_string(npcid) + ">" + getColorName(strNeedColor, strColor) + "</a>";
}

std::string formatRankName(std::string_view strSource) { return text::cut(strSource, 0, 6); }
Colour GetColorByHex(std::string_view hexNumber) { return Colour::parse(hexNumber); }

// Careful: the largest products that would just fit count as too large, too.
bool IsMulOverflow(int64_t a, int64_t b) {
    // Also keeps a b of 0 from becoming the divisor below.
    if (a == 0 || b == 0) return false;
    // Negating in uint64_t gives the size of the lowest int64_t too, whose negation does not fit
    // in int64_t.
    const auto size = [](int64_t n) { return n < 0 ? 0 - uint64_t(n) : uint64_t(n); };
    return size(a) >= uint64_t(std::numeric_limits<int64_t>::max()) / size(b);
}

}  // namespace Helper
