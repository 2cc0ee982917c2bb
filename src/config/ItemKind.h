#pragma once

// What an item is, as its row's `type` tells: what granting it does.
namespace ItemKind {
enum : int {
    Copper = 1, Stones = 2, Stamina = 3, DivineSense = 4, Cultivation = 5, EndlessTiles = 7, Essence = 18,
    Weapon = 6, Hero = 8, Pet = 10,
    Ingredient = 11, Pill = 12,
    Present = 31,                              // a gift for disciples
    Disciple = 34,                             // a new disciple
    IllusionScore = 36, IllusionStamina = 61,
    DivineAbility = 40, MindArt = 41, TalismanArt = 42,
    Rune = 60, TalismanStone = 62, TalismanPaper = 63,
    SwordFragment = 71, FragmentChest = 77,    // of the natal sword
    CaveGoods = 88,
    ActivityPoints = 98, Pack = 99,
    Reputation = 16, SectPoints = 17,          // in a sect's rewards: of the player's sect
    PointsOfSect = 400, ReputationOfSect = 410,  // + 1 to 6: of that sect
    Material = 200,
    Title = 511, HeroSkin = 512,
    Nothing = 555,
    IdentificationPoints = 65001
};
}
