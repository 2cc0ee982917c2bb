#pragma once
#include <string>

class Object;

// Shows affixes, ids of bossBuff joined by ",", as icons that explain themselves at a tap. Templates: bossBuffRander, BossBuffTips.
void showBuffs(const std::string& buffs, Object& parent);
