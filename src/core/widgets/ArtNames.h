#pragma once

// Tells the art what the tables' pictures stand for, so that each gets the sign and colour of its thing. Once, after
// the tables were read and before the first picture of them is shown.
void describeArt();

struct Item;
void nameArtAfter(const Item& manual);                  // a sword manual gives its name to the art that it changes; other items do nothing
