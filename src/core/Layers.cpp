#include "core/Layers.h"

// Bullets never meet bullets of their own side: there are thousands. What shall catch them stands on Default.
void defineLayers() {
    const List<std::string> names = {"Default", "UI", "Player", "Monster", "PlayerSkill", "EnemySkill", "Enemy", "Interact", "Obstacle",
                                     "MapBack", "fishpond", "kongqiqiang", "zl_caiji", "PurificationWall", "fog", "feet"};
    if (names.count() != On::Count) throw Failure("each layer needs its name");
    Contacts::setLayers(names, {
        {On::Player, On::Default}, {On::Player, On::Monster}, {On::Player, On::EnemySkill},
        {On::Player, On::PlayerSkill},                         // pieces of a hostile formation (FormationHazards.h) are made on his side
        {On::Player, On::Interact}, {On::Player, On::Obstacle}, {On::Player, On::kongqiqiang}, {On::Player, On::PurificationWall},
        {On::feet, On::Default}, {On::feet, On::Interact}, {On::feet, On::Obstacle}, {On::feet, On::kongqiqiang},
        {On::Monster, On::Default}, {On::Monster, On::Interact}, {On::Monster, On::PlayerSkill},
        {On::Monster, On::EnemySkill},                         // thorns of a hostile disciple
        {On::PlayerSkill, On::Default}, {On::PlayerSkill, On::Interact}, {On::PlayerSkill, On::Obstacle},
        {On::PlayerSkill, On::PurificationWall},
        {On::PlayerSkill, On::EnemySkill},                     // thorns stop bullets
        {On::EnemySkill, On::Default}, {On::EnemySkill, On::Interact}, {On::EnemySkill, On::Obstacle},
    });
}
