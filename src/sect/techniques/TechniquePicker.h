#pragma once

class Object;
struct Technique;

enum class ArtList { WearShenTong = 1, WearXinFa = 2, TrainXinFa = 3, Talismans = 4, TrainShenTong = 11 };

// Opens the list of what he has learnt or made, with that art chosen if it stands there, else the first. When it closes,
// root hears "fresh".
void pickTechnique(ArtList list, Object& root, int art = 0);

void showTechniqueTips(const Technique& art);          // of one that he need not know: with its damage in each realm
