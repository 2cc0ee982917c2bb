#pragma once

class Object;
struct Technique;

enum class ArtList { WearShenTong, WearXinFa, TrainXinFa, TrainShenTong, Talismans };  // what to pick, and what for

// Opens the list of the techniques that the player has learnt, or of his talismans. When it closes, root hears "fresh".
// art: the id that is chosen at first; if it isn't there, the first is. Of a talisman the onlyId: it is brought into sight.
void pickTechnique(ArtList list, Object& root, int art = 0);

void showTechniqueTips(const Technique& art);          // also of one that he hasn't learnt: with its damage in each realm
