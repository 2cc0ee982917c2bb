#pragma once
#include "engine/base/Containers.h"

// The items that tables name for a currency.
namespace Currency {
enum : int { Copper = 1, Stones = 2, Stamina = 3, Cultivation = 5, EndlessTiles = 6, SectPoints = 17 };
}

// A price: Cost(Currency::Copper, 300), or a table's "1:300,55001:2". An item named twice needs both; "" is free.
struct Cost {
    struct Part {
        int item = 0;
        int64_t count = 0;
        bool operator==(const Part&) const = default;
    };
    List<Part> parts;                                  // each item once, none with a count of 0; one below 0 stays apart: unpayable

    Cost() = default;
    Cost(int item, int64_t count) { add(item, count); }
    Cost(const std::string& packed);
    Cost(const char* packed) : Cost(std::string(packed)) {}

    Cost& add(int item, int64_t count);
    Cost operator+(const Cost& other) const;
    Cost operator*(int times) const;
    bool operator==(const Cost&) const = default;
};

// The one way to pay. An item is counted where addItem puts it: in a currency, in a sect's points, or in the bag.
// Sect points that name no sect come in each of the five, and are paid with those of the player's own. The cave's store is no part of it.
namespace Wallet {
int64_t owned(int item);                               // how many can be paid
int64_t held(int item);                                // the same, and of what can't pay: weapons, heroes, pets, arts
int lacking(const Cost& cost);                         // the first item that can't be paid, as a count below 0 never can; 0: none
inline bool canPay(const Cost& cost) { return lacking(cost) == 0; }
int timesPayable(const Cost& cost, int most);          // from 0 to `most`
[[nodiscard]] bool pay(const Cost& cost);              // all or nothing; saves
int refusedFor();                                      // what the last payment that was refused in this frame lacked; 0: none was
[[nodiscard]] bool payOrTell(const Cost& cost);        // the same; a tip names what is lacking
}  // namespace Wallet
