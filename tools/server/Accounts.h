#pragma once
#include "Saved.h"
#include "engine/data/FieldList.h"

// A letter to one player.
struct Letter {
    std::string title, body, gifts;    // "item:count,...", or nothing
    int64_t sent = 0;                  // UTC seconds
    FIELDS(title, body, gifts, sent)
};

// A player, by his account id. A new family of calls keeps what it knows of him in records of its own, by the same id.
struct Account {
    std::string name;                  // nickname
    int lv = 0;
    int64_t cloudTime = 0;             // UTC seconds of the last upload; 0: none
    FiledJson cloud, cave, disciples;  // as they were uploaded
    Dict<int, int> signIns;            // by kind: the count reported last
    List<std::string> codes;           // redeemed
    Dict<int, bool> mails;             // opened: claimed
    Dict<int, std::string> lots;       // what the lottery of a mail gave
    List<Letter> letters;              // to him alone
    int copyPoints = 100;              // for entering copies, at copyTime
    int64_t copyTime = 0;              // UTC seconds
    FIELDS(name, lv, cloudTime, cloud, cave, disciples, signIns, codes, mails, lots, letters, copyPoints, copyTime)
};

extern Records<Account> accounts;
void send(const std::string& account, const std::string& title, const std::string& body, const std::string& gifts);

// A nickname as others are shown it: one short line without tags. Who has none gets a number, to tell him from the next.
std::string publicName(std::string nickname, const std::string& account);

std::string withoutBlanks(std::string_view text);      // and without whatever else shows as nothing

// "item:count,item:count", as it is; throws when the game's tables lack one of the items, before a claim is used up for it.
std::string knownGoods(const std::string& goods);
