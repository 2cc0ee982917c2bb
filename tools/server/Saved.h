#pragma once
#include "engine/data/Record.h"

// What the server remembers, all in one file.

struct Account {
    std::string name;                  // nickname
    int lv = 0;
    int64_t cloudTime = 0;             // UTC seconds of the last upload; 0: none
    std::string cloud, cave;           // JSON as it was uploaded
    Dict<int, int> signIns;            // by kind: the count reported last
    List<std::string> codes;           // redeemed
    Dict<int, bool> mails;             // opened: claimed
    int copyPoints = 100;              // for entering copies, at copyTime
    int64_t copyTime = 0;              // UTC seconds

    static void fields(auto& self, auto&& field) {
        field("name", self.name); field("lv", self.lv); field("cloudTime", self.cloudTime); field("cloud", self.cloud);
        field("cave", self.cave); field("signIns", self.signIns); field("codes", self.codes); field("mails", self.mails);
        field("copyPoints", self.copyPoints); field("copyTime", self.copyTime);
    }
};

struct Saved {
    Dict<std::string, Account> accounts;

    static void fields(auto& self, auto&& field) { field("accounts", self.accounts); }
};

// A file that can't be read is kept under another name.
Saved readSaved(const std::string& file);
// Written aside, flushed and renamed: a kill at any moment leaves the old or the new file. Throws when it can't.
void writeSaved(const std::string& file, const Saved& saved);
