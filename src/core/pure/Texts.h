#pragma once
#include "engine/base/Basics.h"

// Short texts that screens show.
namespace Helper {

std::string getFromFenAndMiao(int sectonds);          // "125:07"
std::string getFromShiAndFenAndMiao(int sectonds);    // "25时00分00秒"
std::string progress(int64_t have, int64_t need);     // "150/200(75%)"; from ten times the need on "2000/200(999%+)"
std::string figure(double value);                     // "1.5": at most two decimals, as sums of floats leave more
std::string getColorName(std::string_view strNeedColor, std::string_view strColor);  // the words in a colour, "#FF0000"
std::string getColorName(int npcid, std::string_view strNeedColor, std::string_view strColor);  // also a link, with a disciple's id
std::string formatRankName(std::string_view strSource);  // its first six characters
Colour GetColorByHex(std::string_view hexNumber);        // transparent black when it is no colour
bool IsMulOverflow(int64_t a, int64_t b);

}  // namespace Helper
