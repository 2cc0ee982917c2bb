#pragma once

struct HeroAttributes;

int dodgeChance(const HeroAttributes& hero);           // percent, at most 50; also outside a battle
