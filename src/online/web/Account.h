#pragma once
#include "engine/data/FieldList.h"
#include "online/web/Reply.h"

// What the account's and the cloud save's replies say.

// What a redeem code brings. A refusal's text is the tip to show.
Answer readDuiHuanMa(std::string_view text);

struct CloudInfo {                     // the account's save in the cloud; None: there is none
    enum class State { Unreachable, None, There } state = State::Unreachable;
    int64_t savedAt = 0;               // UTC seconds
    int lv = 0;                        // of the player at that time
    bool operator==(const CloudInfo&) const = default;
};
CloudInfo readCloudVersion(std::string_view text);  // "1767600000-31": savedAt and lv

struct ChannelAccount {                // another channel's answer to a sign-in
    std::string error;                 // a number; "0": none
    std::string errcode, errmsg;       // not read
    std::string unionid;               // the account id, once the dashes are taken out
    FIELDS(error, errcode, errmsg, unionid)
};
