#include "config/Npc.h"
#include "config/Sect.h"
#include "config/Skills.h"
#include "sect/SectRules.h"
#include "state/GameRuning.h"
#include "state/SaveRules.h"

// What the sect's and the disciples' screens rely on in a save. What a disciple is and knows has its rule in state/SaveRules.cpp.

static const SaveRule<GameRuning> standing([](GameRuning& game) {
    keepIf(game.zongMenData.zhiwei, [](int, int& post) { return bound(post, 0, sect::kTopPost); });
    for (auto [number, loadout] : game.zongMenData.dicEquipGongFa) {
        keepIf(*loadout.dicEquipShentong, hasRowIn(SD::skillInfo_Dic));
        keepIf(*loadout.dicEquipXinFa, hasRowIn(SD::zongmen_xinfa_dic));
    }
});

static const SaveRule<GameRuning> fateCandidates([](GameRuning& game) {
    for (const auto* all : {&game.NPCData.listNpc, &*game.NPCData.listNpcDongFu})
        for (const Shared<npcInfo>& one : *all)
            if (one)
                for (auto [slot, traits] : one->dicCanSelectNitianGaiMing) keepIf(traits, hasRowIn(SD::npc_buff_dic));
});
