#pragma once

// Tells the art what the tables' pictures stand for, so that each gets the sign and colour of its thing. Once, after
// the tables were read and before the first picture of them is shown.
void describeArt();

struct Item;
void nameArtAfter(const Item& manual);                  // a sword manual raises a technique to a higher form, which then bears its name; other items do nothing
