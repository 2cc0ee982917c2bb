#pragma once
#include "engine/base/Containers.h"

// What the columns of a table may hold, told as "column form; column form". A "!" behind the column: never empty. Here stand the
// columns that are packed, name a row or are never empty.
//
//     n, f, t       a whole number, a number, any text
//     item          the id of a row of that table; item/zhuangbei: of one of them; item~: or none ("" or 0), within a list. A
//                   column that holds a single entry may be 0 or below without it
//     item:n        fields joined by ":"; n?: may be left out; &n: several joined by "&"
//     item:n ,      entries separated by ","
//     item:n , |    groups of such entries separated by "|"
//     item :&       entries separated by ":" or "&"
//     f ,9          just nine entries
struct TableForms {
    const char* tables;   // those that share the forms
    const char* columns;
};
const List<TableForms>& tableForms();
