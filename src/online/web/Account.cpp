/*
 * Turns the server's replies into typed results; one that fits no known form gives the default,
 * which for CloudInfo is Unreachable and not None, so garbled text never passes for an empty
 * cloud.
 */
#include "online/web/Account.h"
#include "engine/base/Text.h"

Answer readDuiHuanMa(std::string_view text) {
    using enum Answer::Kind;
    if (reply::has(text, "no_duihuanma_data")) return {Refused, "兑换码不存在或者已经过期"};
    if (reply::has(text, "have_got_duihuanma_data")) return {Refused, "兑换码已经领取过"};
    if (!reply::succeeded(text)) return {};
    const auto goods = reply::rewards(reply::part(text, 1));
    return goods ? Answer{Goods, *goods} : Answer{};
}

CloudInfo readCloudVersion(std::string_view text) {
    if (reply::has(text, "no_info_data")) return {CloudInfo::State::None};
    const List<std::string> parts = text::split(text, '-');
    if (parts.count() != 2) return {};
    const auto savedAt = text::whole(parts[0]);
    const auto lv = reply::whole(parts[1]);
    // Tests whether both numbers could be read; a level of 0 passes.
    if (!savedAt || !lv) return {};
    return {CloudInfo::State::There, *savedAt, *lv};
}
