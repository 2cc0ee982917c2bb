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
    Dict<int, int> signIns;            // days signed in, as the game last reported, by board: 1 daily, 2 monthly. Nothing reads them
    List<std::string> codes;           // redeemed
    Dict<int, bool> mails;             // the mails that he has opened, by id: whether he has claimed their gifts
    Dict<int, std::string> lots;       // what the lottery of a mail gave, by the mail's id
    List<Letter> letters;              // to him alone
    int copyPoints = 100;              // essence as it was at copyTime; a new player has the most (kMostCopyPoints in Copies.cpp)
    int64_t copyTime = 0;              // UTC seconds
    FIELDS(name, lv, cloudTime, cloud, cave, disciples, signIns, codes, mails, lots, letters, copyPoints, copyTime)
};

extern Records<Account> accounts;
void send(const std::string& account, const std::string& title, const std::string& body, const std::string& gifts);  // a letter

// A nickname as others are shown it: one short line without tags. Who has none gets a number, to tell him from the next.
std::string publicName(std::string nickname, const std::string& account);

std::string withoutBlanks(std::string_view text);      // also without all other characters that can't be seen

// Returns the goods, "item:count,item:count", as they are. Throws when the game's tables lack one of the items: the claim is then
// taken back with all else that the call has changed.
std::string knownGoods(const std::string& goods);
