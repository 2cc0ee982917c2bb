#pragma once

// Column `type` of the stages: how a battle begins, goes on and ends.
namespace StageType {
enum { Road = 1, BossMap, Guided, Rooms = 6, Tower, Defence, Herbs, Trial, GuildBoss };
}
