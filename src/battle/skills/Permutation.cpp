/*
 * Works out the angles of rings and fans, and makes a bullet for each. The three makers differ
 * only in whose side the bullets are on and in which setBullet readies them; the angles and the
 * loop are shared.
 */
#include "battle/skills/Permutation.h"
#include "battle/companions/NpcStatus.h"
#include "battle/monsters/monsterStatus.h"
#include "battle/skills/BulletSetting.h"
#include "config/Skills.h"
#include "core/FactroyManager.h"
#include "core/pure/Global.h"
#include "engine/base/Log.h"

List<float> Permutation::BulletPermutation360Data(int count, float width, bool isSector) {
    if (count == 0 || (count >= 2 && width == 0)) Log::error("子弹数量，或者子弹间隙为0");
    const int half = count / 2;
    // Here the count is 0 or 1. A single bullet of a fan goes straight ahead, one of a ring
    // anywhere.
    if (half == 0) return {count == 1 && !isSector ? float(Global::RDInt(0, 359)) : 0};
    // A fan has one gap fewer than bullets: 3 over 60 degrees stand 30 apart, at -30, 0 and 30. A
    // ring has as many gaps as bullets, so that the last doesn't fall on the first: 4 over 360
    // stand 90 apart, at 135, 45, -45 and -135.
    const float gap = width / float(isSector ? count - 1 : count);
    List<float> angles;
    for (int i = -half; i <= half; ++i) {
        if (count % 2 != 0) angles.add(float(i) * gap);
        else if (i != 0) angles.add(-(float(i) + (i < 0 ? 0.5f : -0.5f)) * gap);  // none in the middle: half a gap to either side
    }
    return angles;
}

// Ready is called only for bullets that were made. If the factory gives none for an angle, that
// one is left out and the others still fly.
template <class Ready>
static void lay(const std::string& bullet, Object& parent, const List<float>& angles, bool isPlayer, Ready&& ready) {
    for (const float angle : angles)
        if (Object* made = FactroyManager::CreactSkillBullet(bullet, &parent, parent.position(), angle, isPlayer)) ready(*made);
}

void Permutation::BulletPermutation360Instan(const skillConfig& skill, Object& parent, int count, float width, bool isSector,
                                             bool isPlayer) {
    lay(skill.buttlePre, parent, BulletPermutation360Data(count, width, isSector), isPlayer,
        [&](Object& bullet) { BulletSetting::setBullet(bullet, skill); });
}

void Permutation::BulletPermutation360InstanNPC(NpcStatus& npc, const npcSkill& skill, Object& parent, int count, float width,
                                                bool isSector, bool) {
    lay(skill.buttlePre, parent, BulletPermutation360Data(count, width, isSector), npc.isPet(),
        [&](Object& bullet) {
            bullet.setLocalScale(1);   // the hero may have shot it before, larger
            BulletSetting::setBullet(bullet, npc, skill);
        });
}

void Permutation::BulletPermutation360Instan_Monster(monsterStatus& monster, const monsterSkill& skill, Object& parent, int count,
                                                     float width, bool isSector) {
    lay(skill.buttlePre, parent, BulletPermutation360Data(count, width, isSector), false,
        [&](Object& bullet) { BulletSetting::setBullet(bullet, skill, monster, 0); });
}
