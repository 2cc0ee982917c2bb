#pragma once
#include "engine/base/Basics.h"

// What the attribute tables hold and which element a skill belongs to. The numbers stand in the game's tables and must
// not change; a table may name any other number too, so both types take one:
//
//     hero.addAttr(AttrType::attack, 20);
//     if (hero.getAddAttr(723601) > 0) ...

struct XI {  // element
    enum Name : int { NONE, JIAN, SHUI, HUO, MU, LEI, QI, FUFA, BUFF };  // sword, water, fire, wood, thunder, qi, talisman, buff damage
    static constexpr int kCount = 9;

    constexpr XI(int id = NONE) : id(id) {}
    constexpr operator int() const { return id; }
    friend bool parseValue(std::string_view text, XI& value);

private:
    int id;
};

enum class Chance { Now, Lasting };  // of a critical hit; lasting: without what weapons, stacks and standing still give for seconds

struct skillAtton {  // extra element damage that a bullet carries
    XI xi;
    float atton = 0;  // percent
};

struct AttrType {
    // Effects of equipment begin with E_. A number after ATTR_ is the attribute's own.
    enum Name : int {
        HPRecove = 1,                   // flat regeneration
        MaxHP = 2,                      // hit points, percent
        HPheals = 3,                    // regeneration, percent
        attack = 4,                     // attack, percent
        defense = 5,                    // defence
        critical = 6,                   // chance of a critical hit
        speed = 7,                      // move speed, percent
        ammonumber = 8,                 // more bullets
        ammopass = 9,                   // more targets that a bullet passes through
        ammospeed = 10,                 // bullet speed
        ammotime = 11,                  // bullet time
        beatback = 12,                  // knock-back
        ammorange = 13,                 // bullet range
        cooldown = 14,                  // less cooldown
        getrange = 15,                  // pick-up range, percent
        moneyrate = 16,                 // coins
        exprate = 17,                   // experience
        criticalOnFullofBlood = 18,     // chance of a critical hit at full hit points
        fanghuzhao = 19,                // cover that rises when hit points are low
        lingliLvUpgradeAttackAdd = 20,  // attack by battle levels
        enterFightSelectEntri = 21,     // perks at the start
        reSelectEntries = 22,           // new offers of perks
        addOfflineTime = 23,            // time away that counts
        reduceTiliHuiFuTime = 24,       // faster stamina
        reduceTansuoOneTimes = 25,      // shorter exploring
        HEROCommonCD = 26,              // general cooldown
        SHENBIN_ADD_LIAO = 27,          // divine weapons
        refreshEntriesNumber = 28,      // above 0: one more perk in an offer
        freeRefreshTimes = 29,          // free new offers
        gongfa30 = 30,                  // hit points by constellations
        gongfa31 = 31,                  // attack by constellations
        HPVal = 40,                     // flat hit points
        attackVal = 41,                 // flat attack

        // Effects of equipment
        E_kill200_AddHudun = 50, immuneHateSecond = 51, rateKillNormalMonster = 52, E_kill200_AddHate = 53,
        E_killMinBoss_AddHate_endHate = 54, E_firstEquip_addAttr = 55, E_lastEquip_addAttr = 56,
        E_immuneHateSecond_per_Minute = 57, E_immuneHate_addHate = 58, E_KillMinBoss_addHudun = 59,
        E_hunDun_end_5second_addhate_addSpeed_reduceCD = 60, E_halfHP_Relive = 61, E_halfHP_Relive_end_add1 = 62,
        E_fullHP_Relive = 63, E_fullHP_Relive_end_addAttr = 64, E_kill200_AddReduceCD = 65,
        E_kill200_AddReduceCD2 = 66, E_killMinBoss_AddSpeed = 67, E_KillMinBoss_addReduceCD = 68,
        E_OnDamage_addDefense = 69, E_OnKill_AddHate = 70, E_Move_AddHuoYan = 71,
        E_Move_HuoYan_addHate_addJianSu = 72, E_HP_MORE50_AddHate = 73, E_Kill_Normal_monster = 74,
        E_Hate_BossandJingYin_addHate = 75, E_Hate_HightHP_Monster_addHate = 76, E_Hate_FullHpMonster = 77,
        E_Taozhuang_OnDie_FuHuo = 80, E_Taozhuang_GetAllExp = 81,
        HERO7_SKILL_ADDRATE = 90,       // skills of hero 7

        // Traits of disciples: percent, where nothing else is said. Numbers from 7001001 on are disciples' abilities (npcShenTong).
        ATTR_MEILI = 112,               // charm; unused
        ATTR_HEZUO_ADD = 113,           // cooperation; unused
        ATTR_HEZUO_DEL = 114,           // unused
        ATTR_115 = 115,                 // faster cultivation, which no trait gives
        ATTR_BAOJI_HATE = 116,          // damage of critical hits; unused
        ATTR_117 = 117,                 // faster cultivation
        ATTR_118 = 118,                 // more from bounties
        ATTR_119 = 119,                 // sword damage under the buff NPC_JIANZHENG
        ATTR_120 = 120,                 // herbs of each kind for a win
        ATTR_121 = 121,                 // pieces of equipment for a win
        ATTR_122 = 122,                 // herbs of each kind for an elite killed
        ATTR_123 = 123,                 // copper for an elite
        ATTR_124 = 124,                 // pieces of equipment for an elite
        ATTR_125 = 125,                 // spirit stones for an elite
        ATTR_126 = 126,                 // less time for bounties
        ATTR_129 = 129,                 // less cooldown of the disciple's abilities
        ATTR_130 = 130,                 // danger in the room dungeon grows faster
        ATTR_131 = 131,                 // danger grows slower
        ATTR_132 = 132,                 // s more cooldown of the disciples' ability 7005001
        ATTR_133 = 133,                 // less favour needed before the disciple fights at the hero's side
        ATTR_136 = 136,                 // chance to learn a craft at a breakthrough
        ATTR_137 = 137,                 // healed by each healing pill or perk, on top of 25
        ATTR_138 = 138,                 // water damage to enemies under NPC_BINGWU
        ATTR_139 = 139,                 // chance of one more point from an orb
        ATTR_143 = 143,                 // more identification jades from the room dungeon
        ATTR_144 = 144,                 // points more favour for each gain in the room dungeon
        ATTR_145 = 145,                 // herbs of each kind for a thousand kills
        ATTR_146 = 146,                 // copper for a thousand kills
        ATTR_147 = 147,                 // pieces of equipment for a thousand kills
        ATTR_148 = 148,                 // spirit stones for a thousand kills
        ATTR_149 = 149,                 // orbs of experience at the start of a fight
        ATTR_151 = 151,                 // chance of a chest with sword fragments for a win
        ATTR_155 = 155,                 // chance to meet somebody in the room dungeon
        ATTR_159 = 159,                 // s more of the cover `fanghuzhao`
        ATTR_160 = 160,                 // less chance to meet somebody in the room dungeon
        ATTR_161 = 161,                 // chance of 5 coins from a boss of the room dungeon
        ATTR_162 = 162,                 // chance of a coin from an ordinary monster there, per mille
        ATTR_163 = 163,                 // chance of a coin from an elite there
        ATTR_167 = 167,                 // less cooldown of the disciples' ability 7001001
        ATTR_169 = 169,                 // points of defence under NPC_JIANZHENG
        ATTR_170 = 170,                 // stacks more of the buff by which thorns slow
        ATTR_171 = 171,                 // less cooldown of 7005001
        ATTR_173 = 173,                 // speed and dodge under NPC_LEIGUANG
        ATTR_174 = 174,                 // enemies more that 7104003 brands anew
        ATTR_175 = 175,                 // above 0: branded enemies keep the brand of 7004001 longer
        ATTR_176 = 176,                 // bushes more of 7003001
        ATTR_177 = 177,                 // s more cooldown of 7001001
        ATTR_178 = 178,                 // s more cooldown of 7004001
        ATTR_179 = 179,                 // s more cooldown of 7002001
        ATTR_180 = 180,                 // s more cooldown of 7003001
        ATTR_181 = 181,                 // s that disciples' abilities last longer
        ATTR_182 = 182,                 // s less cooldown of all these abilities
        ATTR_183 = 183,                 // more cooldown of all these abilities
        ATTR_184 = 184,                 // level from which the disciple may leave, in place of 70
        ATTR_185 = 185,                 // more pieces of one item from bounties

        // More effects of equipment
        E_KillEnemyWithBingshuang_AddBuffToPlayer_Liao = 201,
        E_HitEnemyBingDong_AddBuffToAroundEnemy_Bingshuang = 202, E_PlayerBehit_AddBuff_Shuimuhuti = 203,
        E_PlayerBuhit_RestorePercentHp = 204, E_Move_AddShuiHen = 205, E_PlayerBehit_AddBuff_ShuiShang = 206,
        E_WaterDamage_AddBuff_Zhishui = 207, E_Kill_Normal_monster_AddBuff_FireZengyi = 208,
        E_Kill_2000Enemy_AddBuff_FireDamage = 209, E_PlayerBehit_Rebound_AddBuff_Zhuoshao = 210,
        E_Yandao_TrackNearestEnemy = 211, E_Penyan_Around = 212, E_PenyanHit_AddBuff_Zhuoshao = 213,
        E_FireDamage_AddBuff_Yishang = 214, E_KillEnemyWithZhuoshao_RestorePercentHp = 215,
        E_Kill_Normal_monster_RestorePercentHp = 216, E_Kill_2000Enemy_AddBuff_WoodDamage = 217,
        E_PerSecond_RestorePercentHp = 218, E_AddDefense_AddWoodDamage = 219, E_Move_AddMuHen = 220,
        E_AddWoodDamage_AddSpeed = 221, E_WoodDamage_AddBuff_Huozhong = 222,
        E_HitEnemy_AddBuff_Chaorao_Zhongdu_RestoreHp = 223, E_Kill_2000Enemy_AddBuff_LightningDamage = 224,
        E_OnRemoveBuffXunlei_AddBuff_Mabi = 225, E_BuffXulei_AddDuration = 226, E_BuffXulei_ReduceThreshold = 227,
        E_Move_AddLeiHen = 228, E_AddLightningDamage = 229, E_LightningDamage_Addbuff_LeiYin = 230,
        E_LeiYin_HitAroundEnemy = 231, E_Tick_AddSwordResistDamage = 232, E_SwordDamage_ExtraDamage = 233,
        E_SwordSkill_ReduceCD = 234, E_SwordDamage_AddBuff_Liuxue = 235, E_SwordSkill_ExtraSpeed = 236,
        E_KillEnemy_AddSwordDamage = 237, E_SwordDamage_AddBuff_JianHun = 238,
        E_RemoveBuffJianqi_AddBuff_SwordDamage = 239, E_500HpToDamage = 240,
        E_30LowHp_AddHpRecover_AddBuff_BuQv = 241, E_PlayerBehit_AddShield = 242, E_MaxHP_AddMoveSpeed = 244,
        E_PlayerBehit_RestorePercentHp = 245, E_HitEnemy_RestoreTargetPercentHp = 246, E_PlayerDie_Fuhuo = 247,
        E_Kill_Normal_monster_CreateFireDamage = 248, E_Kill_Jingying_monster_AddFireDamage = 249,
        E_PlayerBehit_ReboundDamage_AddBuff_Zhuoshao = 250, E_AddToBossDamage_AddCriDamage = 251,
        E_Tick_AddShield = 252, E_PlayerBehit_AddMoveSpeed = 253, E_CriToBoss_FireBoom = 254,
        E_PlayerDie_Fuhuo_RestoreHp50 = 255, E_Kill_150Enemy_AddBuff_TianheHudun = 256,
        E_HasShield_AddWaterDamage = 257, E_PlayerBehit_AddObject_TianhePingzhang = 258,
        E_AddDefense_AddButtleSpeed = 259, E_HitEnemy_AddBuff_TianheDongjie = 260, E_Taozhuang_DamageToWater = 401,
        E_Taozhuang_DamageToFire = 402, E_Taozhuang_DamageToWood = 403, E_Taozhuang_DamageToLightning = 404,
        E_Taozhuang_DamageToSword = 405, E_Taozhuang_GetDamageToAddHp = 406, E_Taozhuang_FireEffect = 407,
        E_Taozhuang_WaterEffect = 408, E_killMinBoss_AddHate_endHate2 = 541, E_Kill_Normal_monster2 = 741,
        E_Hate_BossandJingYin_addHate2 = 751,

        // Elements and critical hits, percent
        ATTR_2020 = 2020,               // damage of qi
        ATTR_2021 = 2021,               // of sword
        ATTR_2022 = 2022,               // of fire
        ATTR_2023 = 2023,               // of water
        ATTR_2024 = 2024,               // of wood
        ATTR_2025 = 2025,               // of thunder
        ATTR_2040 = 2040,               // chance of a critical hit of qi
        ATTR_2041 = 2041,               // of sword
        ATTR_2042 = 2042,               // of fire
        ATTR_2043 = 2043,               // of water
        ATTR_2044 = 2044,               // of wood
        ATTR_2045 = 2045,               // of thunder
        ATTR_3201 = 3201,               // damage of critical hits
        ATTR_3202 = 3202,               // unused

        // Of one treasure: `getSkillAddAttr`
        ATTR_NEWFABAO_ADDZHUOSHAO = 3001,               // stacks of burning
        ATTR_NEWFABAO_ADDBAOZHARANGE = 3002,            // range of explosions; unused
        ATTR_NEWFABAO_ADDBINGSHUANG = 3003,             // stacks of frost
        ATTR_NEWFABAO_ADDLIUXUEONRATE = 3004,           // chance of bleeding
        ATTR_NEWFABAO_ADDFLYTIME = 3005,                // longer flight with the wind escapes, percent
        ATTR_NEWFABAO_ADDFLYSPEED = 3006,               // their speed, percent
        ATTR_NEWFABAO_ADDFLYENDADDHUDUN = 3007,         // shield at their end, percent of the hit points
        ATTR_NEWFABAO_ADDXUANBINGTIME = 3008,           // enemies stay frozen longer, percent
        ATTR_NEWFABAO_ADDCDREDUCE = 3008,               // less cooldown of 1401, percent: the same number

        // Parts of the natal sword: percent, where nothing else is said. 401xx to 409xx are arts (zongmen_shentong), 411xx to 416xx
        // mind arts (zongmen_xinfa). Some also let an art be the first treasure: HeroChoice.cpp.
        ATTR_72101 = 72101,             // chance of one more bleeding by 40102
        ATTR_72102 = 72102,             // by 40104 and 40903
        ATTR_72103 = 72103,             // by any of them, if its own one is missing
        ATTR_72201 = 72201,             // chance that freezing costs no frost
        ATTR_72202 = 72202,             // chance that a hit doesn't break the ice
        ATTR_72301 = 72301,             // chance that a burst of fire comes twice
        ATTR_72401 = 72401,             // chance of one more poison by miasma
        ATTR_72501 = 72501,             // thunder damage to enemies nearby
        ATTR_74011 = 74011,             // chance of one more sword qi by mind arts
        ATTR_74021 = 74021,             // more effect of the mind arts 41102 and 41105
        ATTR_74031 = 74031,             // of 41103 and 41106
        ATTR_74041 = 74041,             // of 41107
        ATTR_74051 = 74051,             // of 41204
        ATTR_74061 = 74061,             // of 41301 and 41304
        ATTR_74071 = 74071,             // damage of bursts of fire
        ATTR_74081 = 74081,             // YISHANG lasts longer
        ATTR_74091 = 74091,             // more effect of 41307
        ATTR_74121 = 74121,             // sword damage for each 50 bleedings, without sword qi

        // Disciples again, percent
        ATTR_QI_ADD = 80100,            // damage of qi
        ATTR_JIAN_ADD = 80101,          // of sword
        ATTR_SHUI_ADD = 80102,          // of water
        ATTR_HUO_ADD = 80103,           // of fire
        ATTR_MU_ADD = 80104,            // of wood
        ATTR_LEI_ADD = 80105,           // of thunder
        ATTR_QI_DEL = 80106,            // less damage taken, in the same order; only shown
        ATTR_JIAN_DEL = 80107,
        ATTR_SHUI_DEL = 80108,
        ATTR_HUO_DEL = 80109,
        ATTR_MU_DEL = 80110,
        ATTR_LEI_DEL = 80111,

        // The natal sword again, as above
        ATTR_712101 = 712101,           // critical damage of one element for 100 of its chance: sword
        ATTR_712201 = 712201,           // water
        ATTR_712301 = 712301,           // fire
        ATTR_712401 = 712401,           // wood
        ATTR_712501 = 712501,           // thunder
        ATTR_719942 = 719942,           // factor of all damage; for thunder 8.88 times as much
        ATTR_719947 = 719947,           // attack, with 400 critical chance
        ATTR_719952 = 719952,           // attack, with 888 more
        ATTR_722101 = 722101,           // critical chance of 40104 and 40602 against those who bleed
        ATTR_722103 = 722103,           // chance that 40106 becomes a heavy blow
        ATTR_722201 = 722201,           // damage of bursting ice
        ATTR_722203 = 722203,           // damage of 40201 for each 4 frosts
        ATTR_722205 = 722205,           // damage of 40207 for each 100 frosts
        ATTR_722301 = 722301,           // fire damage for each 100 burns
        ATTR_722303 = 722303,           // damage of 40304 for each second that it has burnt
        ATTR_722304 = 722304,           // unused
        ATTR_722401 = 722401,           // damage that summons nearby take over
        ATTR_722403 = 722403,           // shots of 40404 bounce; that much more cooldown
        ATTR_722501 = 722501,           // damage of 40501 for each enemy on the field
        ATTR_722503 = 722503,           // thunder damage to enemies nearby
        ATTR_723601 = 723601,           // shots more of 40601
        ATTR_723603 = 723603,           // shorter pauses of 40603
        ATTR_729910 = 729910,           // damage of arts, only beside 759910 or 759947
        ATTR_729939 = 729939,           // critical damage; swords of 40101 gather each second
        ATTR_729942 = 729942,           // critical damage; brings 40501, with three times its damage
        ATTR_729947 = 729947,           // critical damage, with 400 range
        ATTR_729952 = 729952,           // critical damage, with 888 sword damage
        ATTR_732101 = 732101,           // regeneration in 10 of 60 s
        ATTR_732201 = 732201,           // being hit freezes enemies around, so much farther; like the next three at most every 30 s
        ATTR_732301 = 732301,           // gives them stacks of burning
        ATTR_732401 = 732401,           // gives them stacks of poison
        ATTR_732501 = 732501,           // gives the hero stacks of lightning, and 20 speed for 5 s
        ATTR_739903 = 739903,           // attack; 40501 hurts twice as much
        ATTR_739904 = 739904,           // unused
        ATTR_739910 = 739910,           // water damage, only beside 759910
        ATTR_739912 = 739912,           // chance of orbs
        ATTR_739914 = 739914,           // cooldown of arts
        ATTR_739915 = 739915,           // the same
        ATTR_739916 = 739916,           // damage to strong enemies
        ATTR_739924 = 739924,           // chance of orbs
        ATTR_739928 = 739928,           // critical chance
        ATTR_739938 = 739938,           // s that burning lasts longer; each burn adds critical damage
        ATTR_739943 = 739943,           // factor of sword damage; bosses take more sword qi
        ATTR_739947 = 739947,           // damage of bleeding for each 100 bleedings
        ATTR_739952 = 739952,           // sword qi a second more by 41101
        ATTR_742101 = 742101,           // chance that sword qi isn't spent
        ATTR_742201 = 742201,           // more effect of 41202
        ATTR_742301 = 742301,           // damage of burning and of bursts of fire for each 100 burns
        ATTR_742401 = 742401,           // chance of one more state by 41401
        ATTR_742501 = 742501,           // thunder damage under XUNLEI
        ATTR_743601 = 743601,           // jumps more of the lightning of 40602
        ATTR_749801 = 749801,           // damage to elites and bosses
        ATTR_749802 = 749802,           // the same
        ATTR_749803 = 749803,           // the same
        ATTR_749804 = 749804,           // the same
        ATTR_749805 = 749805,           // the same
        ATTR_749901 = 749901,           // damage of 40402
        ATTR_749903 = 749903,           // attack; levels gather until the player presses a button
        ATTR_749904 = 749904,           // attack
        ATTR_749910 = 749910,           // cap of a factor: one hero's water and wood damage doubles with the minutes
        ATTR_749920 = 749920,           // attack; swords of 40101 wait for the player to send them
        ATTR_749921 = 749921,           // damage to strong enemies; second look of the wolf companion
        ATTR_749930 = 749930,           // damage to elites and bosses
        ATTR_749938 = 749938,           // damage to enemies in a field of thunder
        ATTR_752101 = 752101,           // critical chance of sword for each sword qi; whole, also where its row counts in tenths
        ATTR_752201 = 752201,           // water damage for each 100 healings
        ATTR_752301 = 752301,           // damage of burning for each 100 burns
        ATTR_752401 = 752401,           // wood damage for each 100 poisons
        ATTR_752501 = 752501,           // attack; 50 dodge under XUNLEI
        ATTR_753101 = 753101,           // damage of bleeding for each 150 bleedings
        ATTR_759901 = 759901,           // damage of 40501
        ATTR_759910 = 759910,           // attack; damage doubles each minute
        ATTR_759916 = 759916,           // damage of arts
        ATTR_759938 = 759938,           // chance to strike twice
        ATTR_759940 = 759940,           // more sword qi's force for each sword of 40104
        ATTR_759947 = 759947,           // damage of arts, with 400 defence
        ATTR_7399522 = 7399522,         // chance to strike twice
        ATTR_7499100 = 7499100,         // damage of arts, only beside 759910; arts last 300 longer
        ATTR_7499391 = 7499391,         // damage to elites and bosses; 888 thunder damage
        ATTR_7499491 = 7499491,         // damage to elites and bosses

        // Flat
        HPhealsVal = 300003,            // regeneration, added last
        baseHP = 1000001,               // hit points of the equipment
        baseAttack = 1000002,           // attack of the equipment
        addMaxHP = 30000002,            // hit points, added last
    };

    constexpr AttrType(int id) : id(id) {}
    constexpr operator int() const { return id; }

private:
    int id;
};
