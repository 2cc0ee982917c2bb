#pragma once

// Buffs by the id of their row in skillbuff, which describes them. Tables and callers may use other ids too, as plain numbers.
struct BUFF {
    enum Name : int {
        NONE = 0,
        JIANQI = 9,                    // sword qi
        LIUXUE = 10,                   // bleeding
        JIANMO_DEBUFF = 11,            // sword demon's curse
        BINGSHUANG = 1,                // frost
        ZHILIAO = 5,                   // healing
        ZHUOSHAO = 2,                  // burning
        HUODU = 3,                     // fire poison
        ZHONGDU = 12,                  // poison
        YISHANG = 7,                   // easily hurt: more damage by each hit
        BINGDONG = 8,                  // frozen
        ZHANGQI = 14,                  // miasma: slow
        HUOZHONG = 4,                  // fire seed: bursts when fire hits it
        YINGRUO = 15,                  // feeble: harmful buffs come twice
        SHANDIAN = 13,                 // lightning
        XUNLEI = 16,                   // swift thunder
        HONGLIAN = 17,                 // red lotus; fifteen are spent at once
        PILIZHINU = 18,                // thunderbolt's rage
        XIE = 19,                      // blood: takes 1% more damage for each stack
        BOSS_QIANGJIAN = 20, BOSS_YINPI = 21,  // strong bones, hard skin: affixes of bosses
        ZENGSHANG = 22,                // more damage
        XUANYUN = 23,                  // stunned
        LVXING = 24,                   // journey: harder critical hits
        BUFF2021 = 25,                 // eternal day: more damage from the tenth minute on
        BUFFREDUCESPEED = 26,          // slow
        ZHENNU = 27,                   // fury
        MIANSHENG = 43601,             // bound: more damage by qi
        DINGHUN = 43602,               // soul pinned: stunned, and bursts in fire at the end
        JIYUN = 43603,                 // struck senseless
        RONGLIANDIMIAN = 43604,        // molten ground
        XUANYUN2 = 36,                 // stunned, by other means
        NIFENGXING = 37,               // against the wind
        ZHIMING = 38,                  // deadly
        JIANYI = 39,                   // sword intent
        CHAOSHI = 44,                  // damp
        ZHUANZHU = 45,                 // focus
        XUEMO = 46, XUEYIN = 47, WUXUE = 48,  // blood demon, blood seal, no blood: of monsters' skills
        HUSHEN = 49,                   // guarded; a monster under it has its other form
        SUOZU = 50,                    // feet bound
        GANDIAN = 51,                  // shocked
        SHENDULIUXUE = 52,             // deep bleeding
        KUXIU = 53,                    // withering
        BENTING = 54,                  // galloping thunder
        REDUCEHATE = 55,               // takes less damage
        HUDUNYISHANG = 56,             // its shield broke
        FABAOXURUO = 57,               // weak to treasures
        MONSTER_REDUCESPEED3 = 58,     // slow, by treasures
        MONSTER_LAOYING = 59,          // branded by a monster
        TONGGUANG = 60,                // pupil light; counted by the monsters that look
        SUIJIA = 61,                   // armour broken: more damage by sword
        RUOLEI = 62, RUOSHUI = 63, RUOHUO = 64,  // weak to thunder, water, fire
        YIRAN = 65,                    // burns easily
        POJIA = 66,                    // armour pierced: more damage by all
        CHENGMO = 67,                  // silenced
        BIAOJI = 68,                   // marked
        BENGMIE = 69,                  // crumbling: buffs hurt more
        MABI = 70,                     // numb: can't move
        HANYI = 71,                    // chill; ten are spent at once
        SHUIXIATTON = 72, QUANXIATTON = 73,  // more water damage, more of every element
        SHUIXIYISHANG = 74,            // easily hurt by water
        BINGYUZHENGYE = 75,            // jail of ice feathers
        BAOSHANG = 76,                 // harder critical hits
        BINGLENGCIGU = 77,             // cold to the bone
        SHUIMUHUTI = 200,              // cover of water and wood
        WATERZENGYI = 201, FIREZENGYI = 202,  // more water damage, more fire damage
        BUQV = 203,                    // unbowed
        TIANHEDONGJIE = 204,           // sky river frozen
        POJUN = 205,                   // breaker of armies
        ZHISHUI = 206,                 // standing water
        FireDamage = 207, WoodDamage = 208,  // more damage of an element, by killing two thousand
        ChanRao = 209,                 // entangled
        LightningDamage = 210,         // the same for thunder
        LEIYIN = 211,                  // mark of thunder
        SwordDamage_one = 212,         // for the next sword hit
        SwordDamage = 213,             // after sword qi was spent
        JianHun = 214,                 // sword soul
        FireDamage_Jingying = 215,     // by killing elites
        Behit_SpeedUp = 216,           // faster after a hit taken
        TianhePingzhang = 217,         // wall of the sky river
        Immortal = 218,                // keeps the last hit point
        ZhuqueFenTian = 219,           // the red bird burns the sky
        NPC_LEIGUANG = 1001, NPC_BINGWU = 2001, NPC_SHUCONGRUNING = 2002,  // of companions: lightning, ice mist, grove
        NPC_ZHUOHUN = 4001, NPC_JIANZHENG = 5001,                          // burning soul, sword formation
        MONSTER_BATI = 100,            // can't be moved
        PET_MINAI = 101,               // of the pet Minai: the swords of art 40101 hurt a hundredfold
        MONSTER_REDUCE_BOSS = 5002,    // takes a tenth of the damage
        MONSTER_AVOID_BAOSHANG = 5003, // critical hits add at most 200%
        MONSTER_REDUCESPEED = 5004,    // slow
        MONSTER_REDUCESPEED2 = 5009,   // slowed by thorns, more by each stack
        WUQING = 5005,                 // heartless: harder critical hits
        YEHUOYINJI = 5006,             // brand of hell fire: the hero's elements do half the damage
        SHILINGZHISHANG = 5007,        // wound of the spirit eater
        DAO8995HERO = 5008,            // blade spirits of hero 8995: more damage
        MONSTER_REDUCEHATE = 5010,     // takes next to no damage
        YEJI = 221, HUNMO = 222,       // embers, soul demon: of hero 20
    };
};
