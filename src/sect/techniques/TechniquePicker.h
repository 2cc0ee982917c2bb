#pragma once

class Object;
struct Technique;

enum class ArtList { WearShenTong, WearXinFa, TrainXinFa, TrainShenTong, Talismans };  // what to pick, and what for

// Opens the list of the techniques that the player has learnt, or of his talismans. art: the id, or a talisman's onlyId, that is
// chosen at first; if it isn't there, the first is. When the list closes, root hears "fresh".
void pickTechnique(ArtList list, Object& root, int art = 0);

void showTechniqueTips(const Technique& art);          // also of one that he hasn't learnt: with its damage in each realm
