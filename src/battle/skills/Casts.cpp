#include "battle/skills/Casts.h"
#include "engine/base/Containers.h"
#include "state/Player.h"
#include "state/service/CaiLiaoCtrl.h"

using R = CastRule;

static const Dict<int, CastRule> kRules = {
    // ---- Base skills
    {1, {.lift = 1}},
    {3, {.place = R::OnCaster}},
    {4, {.lift = 1}},
    {8, {.lift = 3}},
    {10, {.lift = 0.8f}},
    {11, {.lift = 1}},
    {21, {.place = R::OnCaster}},
    // ---- Fused skills
    {101, {.lift = 0.9f}},
    {301, {.place = R::OnCaster}},
    {801, {.lift = 0.8f}},
    {1001, {.lift = 2.5f}},
    // The second way to fuse. 40683, 40684 and 40686 enter none of the codex.
    {40681, {.codex = 401}},
    {40682, {.codex = 1301}},
    {40685, {.codex = 1701}},
    {40686, {.lift = 2.5f}},
    // ---- Treasures
    {10101, {.lift = 0.9f}},
    {10102, {.lift = 0.9f}},
    {10103, {.lift = 0.9f}},
    {50101, {.place = R::InView}},
    {50102, {.lift = 2}},
    {70101, {.lift = 3}},
    {80101, {.lift = 0.8f}},
    {80102, {.lift = 0.8f}},
    {90101, {.lift = 0.9f}},
    {90102, {.lift = 0.9f}},
    {90103, {.lift = 0.9f}},
    {110101, {.lift = 0.9f}},
    {150102, {.lift = 0.9f}},
    {150103, {.lift = 0.9f}},
    // ---- Of single heroes
    {7701, {.lift = 1}},
    {8001, {.place = R::Nowhere, .told = R::Never, .inert = true}},     // hero 8's talisman: the battle's start casts it
    // ---- Divine abilities
    {40101, {.skillPre = "shenBin110"}},
    {40102, {.lift = 1}},
    {40104, {.lift = 1}},
    {40108, {.lift = 1, .told = R::Removed | R::AllRemoved}},  // its auras outlast the cast
    {40201, {.lift = 3}},
    {40202, {.place = R::OnCaster}},
    {40305, {.lift = 0.4f}},
    {40601, {.lift = 1}},
    {40602, {.lift = 1}},
    {40603, {.lift = 1}},
    {40604, {.lift = 1}},
    {4010140, {.skillPre = "shenBin4010140"}},
    {4040340, {.told = R::Expired}},   // taken away, its fighters don't burst
};

const CastRule& castRule(int skillid) {
    static const CastRule common;
    return kRules.get(skillid, common);
}

const char* waveBulletOf(int skillid) {
    constexpr int kKeepsake = 917;     // item
    if (isLiFuPet(game) || CaiLiaoCtrl::getCaiLiaoNum(kKeepsake) >= 1) return "bullet_110_2_red";
    return skillid == 40101 ? "bullet_110_2" : "bullet_40101_fs";
}
