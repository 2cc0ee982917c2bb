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
        HPRecove = 1,  // flat regeneration
        MaxHP = 2,  // hit points, percent
        HPheals = 3,  // regeneration, percent
        attack = 4,  // attack, percent
        defense = 5,  // defence
        critical = 6,  // chance of a critical hit
        speed = 7,  // move speed, percent
        ammonumber = 8,  // more bullets
        ammopass = 9,  // more targets that a bullet passes through
        ammospeed = 10,  // bullet speed
        ammotime = 11,  // bullet time
        beatback = 12,  // knock-back
        ammorange = 13,  // bullet range
        cooldown = 14,  // less cooldown
        getrange = 15,  // pick-up range, percent
        moneyrate = 16,  // coins
        exprate = 17,  // experience
        criticalOnFullofBlood = 18,  // chance of a critical hit at full hit points
        fanghuzhao = 19,  // cover that rises when hit points are low
        lingliLvUpgradeAttackAdd = 20,  // attack by battle levels
        enterFightSelectEntri = 21,  // perks at the start
        reSelectEntries = 22,  // new offers of perks
        addOfflineTime = 23,  // time away that counts
        reduceTiliHuiFuTime = 24,  // faster stamina
        reduceTansuoOneTimes = 25,  // shorter exploring
        HEROCommonCD = 26,  // general cooldown
        SHENBIN_ADD_LIAO = 27,  // divine weapons
        refreshEntriesNumber = 28,  // above 0: one more perk in an offer
        freeRefreshTimes = 29,  // free new offers
        gongfa30 = 30,  // hit points by constellations
        gongfa31 = 31,  // attack by constellations
        HPVal = 40,  // flat hit points
        attackVal = 41,  // flat attack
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
        HERO7_SKILL_ADDRATE = 90,  // skills of hero 7
        ATTR_MEILI = 112,  // charm
        ATTR_HEZUO_ADD = 113,  // cooperation
        ATTR_HEZUO_DEL = 114, ATTR_115 = 115,
        ATTR_BAOJI_HATE = 116,  // damage of critical hits
        ATTR_117 = 117, ATTR_118 = 118, ATTR_119 = 119, ATTR_120 = 120, ATTR_121 = 121, ATTR_122 = 122,
        ATTR_123 = 123, ATTR_124 = 124, ATTR_125 = 125, ATTR_126 = 126, ATTR_129 = 129, ATTR_130 = 130,
        ATTR_131 = 131, ATTR_132 = 132, ATTR_133 = 133, ATTR_136 = 136,
        ATTR_137 = 137,  // more healed by the healing perk
        ATTR_138 = 138, ATTR_139 = 139, ATTR_143 = 143, ATTR_144 = 144, ATTR_145 = 145, ATTR_146 = 146,
        ATTR_147 = 147, ATTR_148 = 148, ATTR_149 = 149, ATTR_151 = 151, ATTR_155 = 155, ATTR_159 = 159,
        ATTR_160 = 160, ATTR_161 = 161, ATTR_162 = 162, ATTR_163 = 163, ATTR_167 = 167,
        ATTR_169 = 169,  // defence under the companion's buff 5001
        ATTR_170 = 170, ATTR_171 = 171,
        ATTR_173 = 173,  // speed and dodge under buff 1001
        ATTR_174 = 174, ATTR_175 = 175, ATTR_176 = 176, ATTR_177 = 177, ATTR_178 = 178, ATTR_179 = 179,
        ATTR_180 = 180, ATTR_181 = 181, ATTR_182 = 182, ATTR_183 = 183, ATTR_184 = 184, ATTR_185 = 185,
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
        ATTR_2020 = 2020,  // element damage, percent: qi
        ATTR_2021 = 2021,  // sword
        ATTR_2022 = 2022,  // fire
        ATTR_2023 = 2023,  // water
        ATTR_2024 = 2024,  // wood
        ATTR_2025 = 2025,  // thunder
        ATTR_2040 = 2040,  // chance of a critical hit by element, the same order
        ATTR_2041 = 2041, ATTR_2042 = 2042, ATTR_2043 = 2043, ATTR_2044 = 2044, ATTR_2045 = 2045,
        ATTR_NEWFABAO_ADDZHUOSHAO = 3001, ATTR_NEWFABAO_ADDBAOZHARANGE = 3002, ATTR_NEWFABAO_ADDBINGSHUANG = 3003,
        ATTR_NEWFABAO_ADDLIUXUEONRATE = 3004, ATTR_NEWFABAO_ADDFLYTIME = 3005, ATTR_NEWFABAO_ADDFLYSPEED = 3006,
        ATTR_NEWFABAO_ADDFLYENDADDHUDUN = 3007, ATTR_NEWFABAO_ADDXUANBINGTIME = 3008,
        ATTR_NEWFABAO_ADDCDREDUCE = 3008,  // the same key
        ATTR_3201 = 3201,  // damage of critical hits, percent
        ATTR_3202 = 3202, ATTR_72101 = 72101, ATTR_72102 = 72102, ATTR_72103 = 72103, ATTR_72201 = 72201,
        ATTR_72202 = 72202, ATTR_72301 = 72301, ATTR_72401 = 72401, ATTR_72501 = 72501, ATTR_74011 = 74011,
        ATTR_74021 = 74021, ATTR_74031 = 74031, ATTR_74041 = 74041, ATTR_74051 = 74051, ATTR_74061 = 74061,
        ATTR_74071 = 74071, ATTR_74081 = 74081, ATTR_74091 = 74091, ATTR_74121 = 74121, ATTR_QI_ADD = 80100,
        ATTR_JIAN_ADD = 80101, ATTR_SHUI_ADD = 80102, ATTR_HUO_ADD = 80103, ATTR_MU_ADD = 80104,
        ATTR_LEI_ADD = 80105, ATTR_QI_DEL = 80106, ATTR_JIAN_DEL = 80107, ATTR_SHUI_DEL = 80108,
        ATTR_HUO_DEL = 80109, ATTR_MU_DEL = 80110, ATTR_LEI_DEL = 80111,
        HPhealsVal = 300003,  // flat regeneration, added last
        ATTR_712101 = 712101,  // critical damage of one element for 50 of its chance: sword
        ATTR_712201 = 712201,  // water
        ATTR_712301 = 712301,  // fire
        ATTR_712401 = 712401,  // wood
        ATTR_712501 = 712501,  // thunder
        ATTR_719942 = 719942, ATTR_719947 = 719947, ATTR_719952 = 719952, ATTR_722101 = 722101, ATTR_722103 = 722103,
        ATTR_722201 = 722201, ATTR_722203 = 722203, ATTR_722205 = 722205, ATTR_722301 = 722301, ATTR_722303 = 722303,
        ATTR_722304 = 722304, ATTR_722401 = 722401, ATTR_722403 = 722403, ATTR_722501 = 722501, ATTR_722503 = 722503,
        ATTR_723601 = 723601, ATTR_723603 = 723603, ATTR_729910 = 729910, ATTR_729939 = 729939, ATTR_729942 = 729942,
        ATTR_729947 = 729947, ATTR_729952 = 729952, ATTR_732101 = 732101, ATTR_732201 = 732201, ATTR_732301 = 732301,
        ATTR_732401 = 732401, ATTR_732501 = 732501, ATTR_739903 = 739903, ATTR_739904 = 739904, ATTR_739910 = 739910,
        ATTR_739912 = 739912, ATTR_739914 = 739914, ATTR_739915 = 739915, ATTR_739916 = 739916, ATTR_739924 = 739924,
        ATTR_739928 = 739928, ATTR_739938 = 739938, ATTR_739943 = 739943, ATTR_739947 = 739947, ATTR_739952 = 739952,
        ATTR_742101 = 742101, ATTR_742201 = 742201, ATTR_742301 = 742301, ATTR_742401 = 742401, ATTR_742501 = 742501,
        ATTR_743601 = 743601, ATTR_749801 = 749801, ATTR_749802 = 749802, ATTR_749803 = 749803, ATTR_749804 = 749804,
        ATTR_749805 = 749805, ATTR_749901 = 749901, ATTR_749903 = 749903, ATTR_749904 = 749904, ATTR_749910 = 749910,
        ATTR_749920 = 749920,
        ATTR_749921 = 749921,  // second look of the wolf companion
        ATTR_749930 = 749930, ATTR_749938 = 749938,
        ATTR_752101 = 752101,  // of the natal sword: whole, also where its row counts in tenths
        ATTR_752201 = 752201, ATTR_752301 = 752301, ATTR_752401 = 752401, ATTR_752501 = 752501, ATTR_753101 = 753101,
        ATTR_759901 = 759901, ATTR_759910 = 759910, ATTR_759916 = 759916, ATTR_759938 = 759938, ATTR_759940 = 759940,
        ATTR_759947 = 759947,
        baseHP = 1000001,  // hit points of the equipment
        baseAttack = 1000002,  // attack of the equipment
        ATTR_7399522 = 7399522, ATTR_7499100 = 7499100, ATTR_7499391 = 7499391, ATTR_7499491 = 7499491,
        addMaxHP = 30000002,  // flat hit points, added last
    };

    constexpr AttrType(int id) : id(id) {}
    constexpr operator int() const { return id; }

private:
    int id;
};
